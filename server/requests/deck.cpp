// Decks: their pages and dice, the selected castle, and upgrades of dice.
#include "engine/date.h"
#include "engine/format.h"
#include "server/goods.h"
#include "server/quests.h"
#include "server/standing.h"
#include "wire/society.h"

namespace server {
namespace {

constexpr int firstDeckSlot = int(Number::deck1_1), lastDeckSlot = int(Number::deck3_5);
constexpr int diceLesson = 3, keyOfItsDie = 6;

void showDeck(Request& request) {
  request.show(BT_::updatedeckinfo);
  requestPowerUpdate(request);
}

// Fills an empty place on a deck page. The first choice is the player's own die of the removed kind, then the strongest
// die whose kind isn't on the page.
void fillPlace(const Account& account, DeckPage page, int64_t& place, std::string_view removedKind = "") {
  const auto rank = [&](const Row& die) { return std::pair(isOfKind(die, removedKind), parseInt(die[Dice::diceClass])); };
  const Row* best = nullptr;
  for (const Row& die : account.dice.rows)
    if (!isRented(die) && !isHiddenHero(die) && !holdsKind(account, page, die[Dice::id]) &&
        (!best || rank(die) > rank(*best)))
      best = &die;
  if (best) place = parseInt((*best)[Dice::index]);
}

// Puts a die into a slot. If another slot of the page has the same kind, perhaps as a rented die, the replaced die moves
// there.
void put(Request& request, int slot, int key) {
  Account& account = request.account;
  const Row* die = account.dice.find(std::to_string(key));
  if (!die) refuse("SVR_TEXT_LACKMETARIAL");
  const DeckPage page = deckPage(account, slot / 5 - 1);
  int64_t& place = page[size_t(slot % 5)];
  const int64_t replaced = std::exchange(place, key);
  const Row* before = account.dice.find(std::to_string(replaced));
  for (int64_t& other : page) {
    const Row* twin = account.dice.find(std::to_string(other));
    if (&other == &place || !twin || (*twin)[Dice::id] != (*die)[Dice::id]) continue;
    if (before && !holdsKind(account, page, (*before)[Dice::id])) other = replaced;
    else fillPlace(account, page, other);
  }
  showDeck(request);
  count(request, Quest::changeHero);
  if (account[Number::tutorialindex] == diceLesson && key == keyOfItsDie) ++account[Number::tutorialindex];
}

void changedicedeck(Request& request) {
  const int slot = request.number(0, 0, 4);
  put(request, int(5 * request.account[Number::currentSelectDeckPage] + 5) + slot, request.number(1, 1, 1 << 30));
}

void changedicedeckInBuff(Request& request) {
  put(request, request.number(0, firstDeckSlot, lastDeckSlot), request.number(1, 1, 1 << 30));
  request.show(BT_::UpdateChangeDiceBuff);
}

void changedicedeckInFriend(Request& request) {
  put(request, request.number(0, firstDeckSlot, lastDeckSlot), request.number(1, 1, 1 << 30));
  request.show(BT_::updateSociety, std::to_string(int(wire::SocietyNews::deckChanged)));
}

void ChangeDeckpage(Request& request) {
  request.account[Number::currentSelectDeckPage] = request.number(0, 1, 3);
  showDeck(request);
}

void selectCastle(Request& request) { request.account[Number::selectedCastleType] = request.number(0, 0, 1); }

// The request also names the row with the price, which must be the one for this die.
void DiceUpgrade(Request& request) {
  const Content& content = request.world.content;
  Row* die = request.account.dice.find(request.text(0));
  if (!die) refuse("SVR_TEXT_LACKMETARIAL");
  const int kind = parseInt((*die)[Dice::id]), level = parseInt((*die)[Dice::diceClass]),
            cards = parseInt((*die)[Dice::exp]);
  const int row = request.number(1, 1, content.rows(Table::UpgradeCostTemplate));
  const std::string_view price = content.cell(upgradeCostTemplate_::UpgradeDiceCost, row);
  if (content.cell(upgradeCostTemplate_::Grade, row) != content.cell(diceTemplate_::grade, kind) ||
      content.number(upgradeCostTemplate_::DiceClass, row) != level)
    throw std::runtime_error("the price is for another die");
  if (price.empty() || level >= content.number(diceTemplate_::classmax, kind)) refuse("SVR_TEXT_CANTBUY");
  if (cards < parseInt(price)) refuse("SVR_TEXT_LACKMETARIAL");
  pay(request, goodsType::gold, content.number(upgradeCostTemplate_::UpgradeGoldCost, row));
  const int64_t critical = content.number(criDmg_by_upgradeTemplate_::Increase_criDmg, level);
  (*die)[Dice::diceClass] = std::to_string(level + 1);
  (*die)[Dice::exp] = std::to_string(cards - parseInt(price));
  (*die)[Dice::criticalDamage] = std::to_string(parseInt((*die)[Dice::criticalDamage]) + critical);
  count(request, Quest::heroLevelUp);
  if (critical > 0) {
    count(request, Quest::critical, critical);
    request.show(BT_::updateusercridamage, "", std::to_string(critical));
  }
  request.react(ReactionType::diceclassup, (*die)[Dice::id] + "#" + (*die)[Dice::diceClass]);
}

// Removes rented dice that had expired by this time, and fills their places in the deck.
void removeExpired(Request& request, int64_t time) {
  Account& account = request.account;
  std::vector<Row>& dice = account.dice.rows;
  std::string kinds;
  std::map<int64_t, std::string> gone;  // their kinds, by key
  const auto isOver = [&](const Row& die) {
    const auto end = readDate(die[Dice::period]);
    return end && *end <= time;
  };
  for (const Row& die : dice)
    if (isOver(die)) addItem(kinds, '#', gone[parseInt(die[Dice::index])] = die[Dice::id]);
  if (gone.empty()) return;
  std::erase_if(dice, isOver);
  updateWornSkins(account);
  for (int slot = firstDeckSlot; slot <= lastDeckSlot; ++slot) {
    int64_t& place = account.numbers[size_t(slot)];
    if (!account.dice.find(std::to_string(place))) fillPlace(account, deckPage(account, slot / 5 - 1), place, gone[place]);
  }
  showDeck(request);
  request.show(BT_::UpdatePeriodDiceEnd, "", kinds);
}

void checkPeriodDice(Request& request) {
  removeExpired(request, request.now + 2 * secondMs);  // the game's clock may be a little ahead
}

// Games return rented dice in the lobby, but not while their player enters a battle. This covers games that haven't done so
// for a day.
void removeOverdue(Request& request) { removeExpired(request, readLong(request.account.note("day")).value_or(0) * dayMs); }

const NewDay day(removeOverdue);
const Answers answers{{Totalpacket_type::changedicedeck, changedicedeck},
                      {Totalpacket_type::changedicedeckInBuff, changedicedeckInBuff},
                      {Totalpacket_type::changedicedeckInFriend, changedicedeckInFriend},
                      {Totalpacket_type::ChangeDeckpage, ChangeDeckpage},
                      {Totalpacket_type::selectCastle, selectCastle},
                      {Totalpacket_type::DiceUpgrade, DiceUpgrade},
                      {Totalpacket_type::checkPeriodDice, checkPeriodDice}};

}  // namespace
}  // namespace server
