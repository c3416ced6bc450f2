// Computer players: opponents in duels and partners in co-op. They are townsfolk, but about as strong as the player for this
// battle.
#include "engine/date.h"
#include "engine/format.h"
#include "server/coop.h"
#include "server/fights.h"
#include "server/goods.h"
#include "server/runes.h"
#include "server/set_up.h"
#include "server/standing.h"
#include "server/townsfolk.h"
#include "wire/set_up.h"

namespace server {
namespace {

constexpr int maxLevel = 20, awakened = 5;  // the highest level; the grade of awakened dice

bool isPartner(const Request& request) { return request.number(0, 1, 2) == 2; }  // in co-op

// Draws a die that is about as strong as the player's own. It has the same or a similar rarity, so that the levels are
// similar, too. If all such dice start at a higher level, the rarity may differ more.
Row drawLike(Request& request, const Row& own, int stronger, std::set<int>& drawn) {
  const Content& content = request.world.content;
  const int ahead = rarityLevelBonus(content, own[Dice::id]), strength = std::max(strengthOf(content, own) + stronger, 1);
  const bool isAwakened = content.number(diceTemplate_::grade, parseInt(own[Dice::id])) == awakened;
  const auto kindIn = [&](int row) {
    const int form = isAwakened ? awakenedForm(content, row) : 0;
    return std::to_string(form > 0 ? form : row);
  };
  const auto levelOf = [&](const std::string& kind) {
    return std::min(strength - rarityLevelBonus(content, kind), maxLevel);
  };
  int row = 0;
  for (int maxDifference = 2; row == 0 && maxDifference <= maxLevel; maxDifference += 3)
    row = drawRow(request, diceTemplate_::rate, [&](int other) {
      const std::string kind = kindIn(other);
      return content.cell(diceTemplate_::use, other) == "1" && !drawn.contains(other) &&
             std::abs(rarityLevelBonus(content, kind) - ahead) <= maxDifference &&
             levelOf(kind) >= initialClass(content, kind);
    });
  drawn.insert(row);
  return {kindIn(row), "", std::to_string(levelOf(kindIn(row)))};
}

std::vector<Row> drawDeck(Request& request) {
  const int lead = isPartner(request) ? 0 : opponentsLead(request.account);
  std::vector<Row> owned = currentDeck(request.account);
  owned.resize(5, Row{"1", "", "1"});
  std::set<int> drawn;
  std::vector<Row> deck;
  for (const Row& own : owned)  // the lead is in fifths of a level, so some dice get one level more than others
    deck.push_back(drawLike(request, own, int(std::floor(double(lead + std::ssize(deck)) / 5)), drawn));
  std::ranges::shuffle(deck, request.world.random);
  return deck;
}

// Returns the small runes of the player's current page. The computer player uses the same ones.
std::string runes(const Account& account) {
  const std::string open = item(account[Text::runePlaneData], size_t(currentRunePage(account)), '&');
  std::string page;
  for (const auto colour : split(open, '*')) {
    std::string group(colour);
    setItem(group, 0, "0");  // removes the big rune
    addItem(page, '*', group);
  }
  return page;
}

// A third of the dice that have skins wear one, but only if the player owns any skin.
int drawSkin(Request& request, const Row& die) {
  const auto skins = split(request.world.content.cell(diceTemplate_::SkinIndex, parseInt(die[Dice::id])), '#');
  if (request.account.skins.rows.empty() || request.world.randomBelow(3) > 0) return 0;
  return readInt(skins[size_t(request.world.randomBelow(int(skins.size())))]).value_or(0);
}

wire::ComputerPlayer profile(Request& request, const Account& person) {
  const Account& account = request.account;
  const Content& content = request.world.content;
  const wire::SetUp own = setUpOf(account, content);  // both have the same skin and big-rune bonuses
  const int64_t trophies = std::max<int64_t>(account[Number::trophy] + request.world.randomBelow(41) - 20, 0);
  const bool hall = request.world.randomBelow(2) == 1;
  const auto deck = drawDeck(request);
  wire::ComputerPlayer computer{
      .id = person.id,
      .nickname = person[Text::nickname],
      .grade = int(account[Number::grade]),
      .trophy = std::to_string(trophies),
      .castle = hall ? "1" : "0",
      // A bit more or less than the player's own.
      .criticalDamage = std::to_string(criticalDamage(account) * (98 + request.world.randomBelow(5)) / 100),
      .runePlanes = runes(account),
      .combatPower = std::to_string(combatPower(account, content) - deckPower(currentDeck(account), content) +
                                    deckPower(deck, content)),
      .castleLevel = std::to_string(account[hall ? Number::greatHallLv : Number::castleLv]),
      .masteries = account[Text::MasteryData].empty() ? "####" : account[Text::MasteryData]};
  for (size_t slot = 0; slot < deck.size(); ++slot) {
    computer.skins[slot] = own.skins[slot];
    computer.skins[slot].index = drawSkin(request, deck[slot]);
    computer.dice[slot] = {parseInt(deck[slot][Dice::id]), parseInt(deck[slot][Dice::diceClass]), computer.skins[slot]};
  }
  const int battles = 10 + request.world.randomBelow(90);
  computer.won = battles * (35 + request.world.randomBelow(30)) / 100;
  computer.lost = battles - computer.won;
  computer.skills = own.skills;
  computer.bigRunes = own.bigRunes;
  computer.skinTotals.assign(own.skinTotals.begin(), own.skinTotals.end());
  return computer;
}

void FindAI(Request& request) {
  if (isPartner(request)) openFight(request, Fight::coop, diceOfTheWeekInDeck(request, request.now / dayMs));
  else openFight(request, Fight::duel);
  createTownsfolk(request.world);
  const auto person = request.world.accounts.load(similarTownsperson(request.world, request.account[Number::trophy]));
  request.show(BT_::EnterPVP_AI, "", record::write(profile(request, person.value()), '^'));
}

const Answers answers{{Totalpacket_type::FindAI, FindAI}};

}  // namespace
}  // namespace server
