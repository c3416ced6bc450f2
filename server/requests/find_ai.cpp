// Computer players: opponents of the single battle, partners in co-op. They are the town's own people, for this battle about
// as strong as the player.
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

constexpr int strongest = 20, legendary = 4, awakened = 5;  // the highest level; grades

struct Die {
  std::string kind;
  int64_t level;
};

bool isPartner(const Request& request) { return request.number(0, 1, 2) == 2; }  // in co-op

// Five times the average of its dice. Who raises one of them and leaves the others as they were doesn't meet beginners.
double deckStrength(const Account& account, const Content& content) {
  constexpr double mostBelowBest = 8;  // levels
  double sum = 0, best = 0;
  for (const Row& die : currentDeck(account)) {
    const double strength = strengthOf(content, die);
    sum += strength;
    best = std::max(best, strength);
  }
  return std::max(sum, 5 * (best - mostBelowBest));
}

// Together about as strong as the player's own, with as many awakened dice, and only dice that can have such a level; the
// strongest decks meet legendary ones.
std::vector<Die> drawDeck(Request& request) {
  const Content& content = request.world.content;
  const int lead = isPartner(request) ? 0 : opponentsLead(request.account);
  const double strength = std::max(deckStrength(request.account, content) + lead, 5.0);
  const auto levelOf = [&](int kind, int64_t part) {
    return int64_t(std::floor((strength + double(part)) / 5 - levelsAhead(content, std::to_string(kind))));
  };
  const auto fits = [&](int kind) {
    const int64_t level = levelOf(kind, 0);
    const bool isHighest = content.number(diceTemplate_::grade, kind) >= legendary;
    return (level <= strongest || isHighest) && level >= firstClass(content, std::to_string(kind));
  };
  std::set<int> kinds;
  while (kinds.size() < 5) {
    const int kind = drawRow(request, diceTemplate_::rate, [&](int row) {
      return content.cell(diceTemplate_::use, row) == "1" && !kinds.contains(row) && fits(row);
    });
    if (kind == 0) break;
    kinds.insert(kind);
  }
  for (int starter = 1; kinds.size() < 5; ++starter) kinds.insert(starter);
  auto awakenedLeft = std::ranges::count_if(currentDeck(request.account), [&](const Row& die) {
    return content.number(diceTemplate_::grade, parseInt(die[Dice::id])) == awakened;
  });
  std::vector<Die> deck;
  for (int kind : kinds) {
    const int form = awakenedForm(content, kind);
    if (form > 0 && fits(form) && awakenedLeft-- > 0) kind = form;
    deck.push_back({std::to_string(kind), std::min<int64_t>(levelOf(kind, std::ssize(deck)), strongest)});
  }
  return deck;
}

// The small runes of the player's open page, which the computer player wears as well.
std::string runes(const Account& account) {
  const std::string open = item(account[Text::runePlaneData], size_t(currentRunePage(account)), '&');
  std::string page;
  for (const auto colour : split(open, '*')) {
    std::string group(colour);
    setItem(group, 0, "0");  // the place of the big one
    addItem(page, '*', group);
  }
  return page;
}

// A third of the dice that have skins show one, once the player knows them.
int drawSkin(Request& request, const Die& die) {
  const auto skins = split(request.world.content.cell(diceTemplate_::SkinIndex, parseInt(die.kind)), '#');
  if (request.account.skins.rows.empty() || request.world.draw(3) > 0) return 0;
  return readInt(skins[size_t(request.world.draw(int(skins.size())))]).value_or(0);
}

// Nobody is exactly as strong as the player.
int64_t about(Request& request, int64_t value, int percent) {
  return value * (100 - percent + request.world.draw(2 * percent + 1)) / 100;
}

wire::ComputerPlayer profile(Request& request, const Account& person) {
  const Account& account = request.account;
  const wire::SetUp own = setUpOf(account, request.world.content);  // skins and big runes help both alike
  const int64_t trophies = std::max<int64_t>(account[Number::trophy] + request.world.draw(41) - 20, 0);
  const bool hall = request.world.draw(2) == 1;
  wire::ComputerPlayer computer{
      .id = person.id,
      .nickname = person[Text::nickname],
      .grade = int(account[Number::grade]),
      .trophy = std::to_string(trophies),
      .castle = hall ? "1" : "0",
      .criticalDamage = std::to_string(about(request, criticalDamage(account), 2)),
      .runePlanes = runes(account),
      .combatPower = std::to_string(about(request, combatPower(account, request.world.content), 5)),
      .castleLevel = std::to_string(account[hall ? Number::greatHallLv : Number::castleLv]),
      .masteries = account[Text::MasteryData].empty() ? "####" : account[Text::MasteryData]};
  const auto deck = drawDeck(request);
  for (size_t slot = 0; slot < deck.size(); ++slot) {
    computer.skins[slot] = own.skins[slot];
    computer.skins[slot].index = drawSkin(request, deck[slot]);
    computer.dice[slot] = {parseInt(deck[slot].kind), int(deck[slot].level), computer.skins[slot]};
  }
  const int battles = 10 + request.world.draw(90);
  computer.won = battles * (35 + request.world.draw(30)) / 100;
  computer.lost = battles - computer.won;
  computer.skills = own.skills;
  computer.bigRunes = own.bigRunes;
  computer.skinTotals.assign(own.skinTotals.begin(), own.skinTotals.end());
  return computer;
}

void FindAI(Request& request) {
  if (isPartner(request)) openFight(request, Fight::coop, diceOfTheWeekInDeck(request, request.now / dayMs));
  else openFight(request, Fight::duel);
  settle(request.world);
  const auto person = request.world.accounts.load(someoneLike(request.world, request.account[Number::trophy]));
  request.show(BT_::EnterPVP_AI, "", record::write(profile(request, person.value()), '^'));
}

const Answers answers{{Totalpacket_type::FindAI, FindAI}};

}  // namespace
}  // namespace server
