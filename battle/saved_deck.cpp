#include "battle/saved_deck.h"

#include "battle/base/kinds.h"
#include "battle/board/character.h"
#include "core/playerinfo.h"
#include "engine/date.h"
#include "engine/format.h"
#include "net/server_clock.h"

namespace {

using RuneImage = BattleManager::RuneImage;
constexpr std::array colours{RuneImage::Red, RuneImage::Yellow, RuneImage::Blue};  // in the order of the saved text

}  // namespace

std::optional<SavedDeck> SavedDeck::load(int slot) {
  const auto* text = playerinfo::inventory_Punitive.find(slot);
  if (!text) return {};
  auto saved = record::read<wire::SavedDeck>(*text, '&');
  if (saved.date == saved.never) return {};
  SavedDeck deck{.date = saved.date, .dice = saved.dice, .tiles = saved.tiles};
  for (const auto& [tile, colour, attack, critical, speed] : saved.runes)
    if (tile >= 0 && tile < board::tiles && colour >= 0 && colour < int(colours.size()))
      deck.runes.push_back({tile, colours[size_t(colour)], attack, critical, speed});
  if (const auto* special = playerinfo::inventory_Punitive_SpecialAblilty.find(slot))
    record::parse(*special, saved.abilities);
  deck.combo = saved.abilities[0];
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
    if (!side.showsRune(int(tile)) || deck.runes.size() == wire::SavedDeck().runes.size()) continue;
    const auto& bonus = side.runeOf(colour);
    deck.runes.push_back({int(tile), colour, bonus.AtkBonus, bonus.CriDmgBonus, bonus.AtkSpdBonus});
  }
  return deck;
}

const SavedDeck::Die* SavedDeck::find(int kind) const {
  const auto found = std::ranges::find(dice, kind, &Die::kind);
  return found == dice.end() ? nullptr : &*found;
}

std::string SavedDeck::text() const {
  wire::SavedDeck saved{.date = date, .dice = {dice}, .tiles = {tiles}, .abilities = {{combo}}};
  for (size_t i = 0; i < runes.size(); ++i) {
    const auto& [tile, colour, attack, critical, speed] = runes[i];
    saved.runes[i] = {tile, int(std::ranges::find(colours, colour) - colours.begin()), attack, critical, speed};
  }
  return record::write(saved, '&');
}
