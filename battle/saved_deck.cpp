#include "battle/saved_deck.h"

#include "battle/base/kinds.h"
#include "battle/board/character.h"
#include "core/playerinfo.h"
#include "engine/date.h"
#include "engine/format.h"
#include "net/central_manager.h"

namespace {

using RuneImage = BattleManager::RuneImage;
constexpr std::array colours{RuneImage::Red, RuneImage::Yellow, RuneImage::Blue};  // as the text numbers them
constexpr size_t mostRunes = 3;
constexpr std::string_view never = "2020-01-01", noRune = "-1#0#0#0#0";

// Entries of numbers: 12#7#2*31#5#0
std::vector<std::vector<int>> entriesOf(const std::string& text, size_t count, size_t fields) {
  std::vector<std::vector<int>> entries;
  for (const auto entry : split(text, '*')) {
    auto& numbers = entries.emplace_back();
    for (const auto field : split(entry, '#')) numbers.push_back(readInt(field).value_or(0));
    numbers.resize(fields);
  }
  if (entries.size() < count) throw std::runtime_error("a saved deck lacks entries: " + text);
  return entries;
}

}  // namespace

std::optional<SavedDeck> SavedDeck::in(int place) {
  using Part = playerinfo::ST_Inventory_Punitive;
  const auto* saved = playerinfo::inventory_Punitive.find(place);
  if (!saved || (*saved)[Part::saveDate] == never) return {};
  SavedDeck deck{.date = (*saved)[Part::saveDate]};
  const auto dice = entriesOf((*saved)[Part::deckDiceInfo], 5, 3),
             tiles = entriesOf((*saved)[Part::summonDiceInfo], board::tiles, 2);
  for (size_t i = 0; i < 5; ++i) deck.dice[i] = {dice[i][0], dice[i][1], dice[i][2]};
  for (size_t i = 0; i < board::tiles; ++i) deck.tiles[i] = {tiles[i][0], tiles[i][1]};
  for (const auto& rune : entriesOf((*saved)[Part::runeInfo], 0, 5))
    if (rune[0] >= 0 && rune[0] < board::tiles && rune[1] >= 0 && rune[1] < int(colours.size()))
      deck.runes.push_back({rune[0], colours[size_t(rune[1])], rune[2], rune[3], rune[4]});
  if (const auto* special = playerinfo::inventory_Punitive_SpecialAblilty.find(place))
    deck.combo = readInt(split(*special, '#')[0]).value_or(0);
  return deck;
}

SavedDeck SavedDeck::of(player& side) {
  SavedDeck deck{.date = formatDate(GameManager::GetDatetimeNow(), "yyyy-MM-dd")};
  for (size_t i = 0; i < 5; ++i) {
    const auto& die = side.deck_character[i];
    if (!die) continue;
    deck.dice[i] = {die->id, die->diceClass, die->powUplevel};
    if (isKenji(dicekind(die->id))) deck.combo = side.Kenji_ComboCount;
  }
  for (size_t tile = 0; tile < board::tiles; ++tile) {
    const auto& die = side.tile_character[tile];
    if (!die) continue;
    deck.tiles[tile] = {die->id, die->stargrade};
    const auto colour = RuneImage(side.TileRuneInfoArray[tile].type);
    if (colour == RuneImage() || deck.runes.size() == mostRunes) continue;
    const auto& bonus = side.runeOf(colour);
    deck.runes.push_back({int(tile), colour, bonus.AtkBonus, bonus.CriDmgBonus, bonus.AtkSpdBonus});
  }
  return deck;
}

const SavedDeck::Die* SavedDeck::model(int kind) const {
  const auto found = std::ranges::find(dice, kind, &Die::kind);
  return found == dice.end() ? nullptr : &*found;
}

std::string SavedDeck::text() const {
  std::vector<std::string> ofDice, ofTiles, ofRunes;
  for (const Die& die : dice) ofDice.push_back(formatText("{0}#{1}#{2}", die.kind, die.diceClass, die.power));
  for (const Placed& die : tiles) ofTiles.push_back(die.kind ? formatText("{0}#{1}", die.kind, die.stars) : "0#0");
  for (const Rune& rune : runes)
    ofRunes.push_back(formatText("{0}#{1}#{2}#{3}#{4}", rune.tile, std::ranges::find(colours, rune.colour) - colours.begin(),
                                 rune.attack, rune.critical, rune.speed));
  ofRunes.resize(mostRunes, std::string(noRune));
  return formatText("{0}&{1}&{2}&{3}&{4}#0#0#0#0#0#0#0#0#0", date, join(ofDice, '*'), join(ofTiles, '*'), join(ofRunes, '*'),
                    combo);
}
