#include "player.h"

#include "server/goods.h"
#include "server/quests.h"
#include "server/standing.h"
#include "tools/dealers.h"
#include "wire/runes.h"

using namespace server;
using wire::RuneAct;

namespace {

Purse purseOf(const Account& account) { return {account[Number::money], account[Number::crystal], account[Number::card]}; }

int levelOf(const Row& die) { return parseInt(die[Dice::diceClass]); }

// A careful player's chance to win, in percent. From class 5 on, stronger opponents reduce it.
int chanceToWin(int64_t grade) { return grade < 5 ? 97 : 67; }

}  // namespace

void Purse::addGains(const Purse& before, const Purse& after) {
  gold += std::max<int64_t>(after.gold - before.gold, 0);
  dia += std::max<int64_t>(after.dia - before.dia, 0);
  keys += std::max<int64_t>(after.keys - before.keys, 0);
}

Player::Player(World& world, int64_t& now, const std::string& id, bool pays) : game(world, id), now(now), pays(pays) {
  game.signIn();
  me = world.accounts.load(id).value();
  me[Number::tutorialindex] = 9;  // the tutorial is finished
  me[Text::nickname] = id;
  world.accounts.save(me);
}

template <class Type>
bool Player::ask(std::string_view source, Type type, const std::string& values) {
  const std::string text = game.ask(type, values);
  if (text.substr(0, text.find('|')).find("True") == text.npos) return false;
  const Purse before = purseOf(me);
  me = game.world.accounts.load(game.id).value();
  week.earned[std::string(source)].addGains(before, purseOf(me));
  return true;
}

void Player::visit(int minutes) {
  const int64_t end = now + minutes * minuteMs - overrun;
  const int before = week.upgrades;
  if (std::exchange(today, now / dayMs) != now / dayMs) startDay();
  ask("idle gold", T::GetIdleReward, "");
  for (const auto& [list, reward] :
       {std::pair{Text::DailyTribe, T::missionReward}, {Text::RemainDipatch, T::remainMissionReward}})
    for (size_t place = split(me[list], '#').size(); place-- > 0;) ask("missions", reward, formatText("0,0,0#{0}", place));
  for (size_t place = 0; place < split(me[Text::DailyTribe], '#').size(); ++place) sendDice(place);
  while (now < end) {
    fight();
    claim();
    openBoxes();
    chooseDeck();
    upgradeDice();
    spendDiamonds();
  }
  overrun = now - end;
  hunt();
  shop();
  while (upgradeCastle(0, Number::castleLv) || upgradeCastle(1, Number::greatHallLv)) continue;
  upgradeRunes();
  upgradeRareDice();
  upgradeSkins();
  upgradeGuardians();
  ++week.visits;
  week.visitsWithUpgrade += week.upgrades > before;
}

// Once a day

void Player::startDay() {
  game.signIn();
  me = game.world.accounts.load(game.id).value();
  for (int one = 1; one < 20 && me[Number::guildindex] == 0; ++one) ask("guild", T::joinGuild, std::to_string(one));
  ask("guild", T::SetguildmembersData, "2");
  for (int gift = 1; gift <= 6; ++gift) ask("guild", T::GuildChargeReward, std::to_string(gift));
  // A legendary card, awakening stones, surprise boxes and their pieces, keys, and essences.
  for (const char* goods : {"9", "8", "11", "12", "2", "5", "6"})
    while (ask("guild", T::buyGuildStore, goods)) continue;
  for (int milestone = 1; milestone <= 80; ++milestone)
    week.milestones +=
        ask("hall of fame", T::GetHallofFameReward, formatText("{0},{1}", (milestone - 1) / 10 + 1, milestone));
  if (pays) spendMoney();
  claimDailyGifts();
  claimPost();
}

void Player::claimDailyGifts() {
  constexpr int freeDiamonds = 24;
  ask("gifts", T::buyRuradOrozStore, std::to_string(freeDiamonds));
  ask("gifts", T::buyDailyStore, "1");  // the first offer is free
  for (int gift = 1; gift <= 8; ++gift)
    if (me[Number::dailyChargePoint] >= cell(DailyCharge_::needbilling, gift))
      ask(gift == 1 ? "gifts" : "paid for", T::getDailyChargeReward, std::to_string(gift));
  ask("capsules", T::processGacha, "1,1");
}

void Player::claimPost() {
  for (const wire::Record& record : wire::readAnswer(game.ask(P::PT_getpostboxlist, "0")).records)
    if (record.type == int(BT_::updatepostbox) && record.key == "1") ask("post", P::PT_getpostbox, item(record.data, 0));
}

// Buys three starter packs, both passes whenever they have ended, and a legendary pack every month.
void Player::spendMoney() {
  constexpr int starter = 7, coopPass = 31, seasonPass = 33, legendaryPack = 36;
  if (paidWon == 0)
    for (int pack = starter; pack < starter + 3; ++pack) buy(pack);
  if (readDate(me[Text::premiumCoopTime]).value_or(0) <= now) buy(coopPass);
  if (me[Number::RoyalPassRewardCheck] == 0) buy(seasonPass);
  if (dateParts(now).day == 10) buy(legendaryPack);
  for (int level = 1; level <= me[Number::vip]; ++level) {
    ask("paid for", T::getVipFreeReward, std::to_string(level));
    ask("paid for", T::buyVipSaleRewward, std::to_string(level));
  }
  for (int gift = 1; gift <= 6; ++gift)
    if (me[Number::billingChargePoint] >= cell(ContinueCharge_::needbilling, gift))
      ask("paid for", T::getContinueChargeReward, std::to_string(gift));
}

void Player::buy(int product) {
  static int receipts = 0;
  std::string number = std::to_string(++receipts);
  number.insert(0, 32 - number.size(), '0');
  if (ask("paid for", P::PT_buyitem, formatText("3,{0}#{0}.{1}.{2}", product, game.id, number)))
    paidWon += cell(billingTemplate_::price, product);
}

// Battles

// Sends the first suitable dice on a mission.
void Player::sendDice(size_t place) {
  using enum RewardBoardTemplate_;
  const std::string mission = item(me[Text::DailyTribe], place);
  if (item(mission, 0, '*') != "0") return;
  const int row = parseInt(item(mission, 1, '*'));
  std::set<std::string> busy;
  for (const Text slot : {Text::Dispatching, Text::RemainDipatchHero})
    for (const auto dice : split(me[slot], '#'))
      for (const auto die : split(dice, '*')) busy.emplace(die);
  std::string chosen;
  for (size_t i = 0; i < split(game.world.content.cell(RewardBoardTemplate_::Tribe_type, row), '#').size(); ++i) {
    const auto required = [&](Column column) { return parseInt(item(game.world.content.cell(column, row), i)); };
    const auto die = std::ranges::find_if(me.dice.rows, [&](const Row& die) {
      const auto own = [&](diceTemplate_ column) { return cell(column, parseInt(die[Dice::id])); };
      return !isRented(die) && !busy.contains(die[Dice::id]) && levelOf(die) >= required(Tribe_level) &&
             own(diceTemplate_::grade) >= required(Tribe_Grade) && own(diceTemplate_::tribe) == required(Tribe_type);
    });
    if (die == me.dice.rows.end()) return;
    busy.insert((*die)[Dice::id]);
    addItem(chosen, '*', (*die)[Dice::id]);
  }
  ask("missions", T::missionInfo, formatText("{0},{1}", chosen, place));
}

const std::string battleId = ",,,1";  // identifies the battle, as there is only one at a time

void Player::playBattle(int kind, Quest quest, int64_t length) {
  const bool isNew = me[Number::grade] < 3, isBeginner = me[Number::grade] < 5;
  ask("quests", T::FindAI, std::to_string(kind) + battleId);
  now += length;
  const Quest castle = game.world.randomBelow(2) ? Quest::playCastle : Quest::playHall;
  ask("quests", T::questClear,
      formatText("{0}#{1}#{2}#{3}#{4}#{5}#,1#1#1#1#1#1#", Quest::Play, quest, Quest::withDice, Quest::WithhumanDeck,
                 Quest::WithunhumanDeck, castle));
  ask("quests", T::questClear,
      formatText("{0}#{1}#{2}#,300000#100000#50000#", Quest::normaldamage, Quest::cridamage, Quest::runedamage));
  const int stars = isNew || (isBeginner && game.world.randomBelow(2)) ? 4 : 5;
  for (int made = 3; made <= stars; ++made) ask("quests", T::questClear, formatText("{0},{1}", Quest::makestar, made));
  ask("quests", T::killmonster, isNew ? "1#2#4#,90#8#2#" : "1#2#3#4#,140#15#3#2#");
  for (const int boss : {4, 5, 6, 7, 8})
    if (game.world.randomBelow(5) < 2) ask("quests", T::addBossMonster, std::to_string(boss));
}

void Player::fight() {
  if (me[Number::coop_enter] > 0 && game.world.randomBelow(2)) return playCoop();
  if (me[Number::fortressTicket] > 0 && game.world.randomBelow(4) == 0) return playTotalWar();
  playDuel();
}

void Player::playDuel() {
  playBattle(1, Quest::battlePlay, 11 * minuteMs / 2);
  const bool wins = game.world.randomBelow(100) < chanceToWin(me[Number::grade]);
  ask("duels", T::BattleReward, (wins ? "0" : "1") + battleId);
  ++week.duels;
  week.wins += wins;
  week.winsWithBox += wins && me[Number::card] >= 10;
}

void Player::playCoop() {
  constexpr int maxStages = 64;
  constexpr int64_t stageLength = 17'500;
  const int stages = std::min(int(12 + 2.6 * deckLevel()), maxStages);
  playBattle(2, Quest::cooperatePlay, stages * stageLength);
  ask("co-op", T::BattleRewardCard, std::to_string(stages) + battleId);
  ask("co-op", T::BattleRewardCardAddReward, "0" + battleId);
}

// Plays with random dice, as that pays more.
void Player::playTotalWar() {
  if (!ask("total war", T::startRandomTotalWar, "0,2,,1")) return;
  now += 9 * minuteMs;
  ask("total war", T::BattleRewardTotalWar,
      std::to_string(14 + int(deckLevel() + game.world.randomBelow(8)) / 9) + battleId);
}

// Hunts as far as the deck would get in co-op, with the help of the guardians.
void Player::hunt() {
  while (double(me[Number::punitiveWarStage]) <= 1.2 * deckLevel() + 3 * double(me.guardians.rows.size()) &&
         ask("hunt", P::PT_PUNITIVE, formatText("3,{0}", me[Number::punitiveWarStage])))
    ++week.milestones, now += 3 * minuteMs / 2;
}

// Claiming rewards

void Player::claim() {
  for (int place = 0; place < 9; ++place) ask("quests", T::OnClickDailyQuestButton, formatText("{0},1", place));
  for (int box = 1; box <= 5; ++box) ask("quests", T::OnClickDailyQuestButton, formatText("{0},2", box));
  while (ask("quests", T::getGuideQuest, "")) continue;
  claimEvent(me[Text::SpecialEvent], "2");
  claimEvent(me[Text::MonthlyEvent], "3");
  int place = 0;
  const std::string rankings = me[Text::RankingEvent];
  for (const auto ranking : split(rankings, '&'))
    claimEvent(ranking.substr(ranking.find('_') + 1), formatText("4,{0}", place++));
  for (const char* goal : {"0", "1", "2"}) ask("events", T::getBossEventReward, goal);
  for (const auto& [track, reward] :
       {std::pair{Text::trophyreward, T::GetTrophyReward}, {Text::vipTrophyReward, T::GetVipTrophyReward}}) {
    const std::string steps = me[track];
    int row = 0;
    for (const auto step : split(steps, '#')) {
      if (step == "1") {
        if (!ask(track == Text::trophyreward ? "trophy road" : "paid for", reward, std::to_string(row))) break;
        ++week.milestones;
      }
      ++row;
    }
  }
  ask("combat power", P::PT_CombatPower_Refesh, "0,0");
  for (int step = 1; step <= game.world.content.rows(Table::CombatPowerTemplate); ++step)
    if (item(me[Text::CombatPowerReward], size_t(step)) != "1" &&
        me[Number::highCombatPower] >= cell(CombatPowerRewardTemplate_::CombatPower, step))
      week.milestones += ask("combat power", P::PT_CombatPower_Reward, std::to_string(step));
}

void Player::claimEvent(std::string_view list, const std::string& event) {
  const auto quests = ListedQuest::readAll(list);
  for (size_t place = 0; place < quests.size(); ++place)
    if (quests[place].taken == "0" && quests[place].progress >= cell(EventQuestTemplate_::questvalue, quests[place].row))
      ask("events", T::EventQuestReward, formatText("{0},{1}", place, event));
}

void Player::openBoxes() {
  while (me[Number::card] >= 10) {
    const int64_t box = cell(UserClassDataTemplate_::cardBox, int(me[Number::grade]));
    if (!ask("boxes", T::OpenCardBox, formatText("{0},1", box))) break;
    ++week.cardBoxes;
  }
  ask("boxes", T::OpenCardBoxSpecial, "");
  useBag();
}

void Player::useBag() {
  using enum wire::goodsType;
  for (const auto& [slot, goods, minCount] : {std::tuple{Number::AddCoopEnter, AddCoopEnter, 1},
                                              {Number::ChoiceBoxPiece, ChoiceBoxPiece, 10},
                                              {Number::RewardBox, RewardBox, 1},
                                              {Number::RateBox_GoldRange, RateBox_GoldRange, 1},
                                              {Number::RateBox_DiaRange, RateBox_DiaRange, 1},
                                              {Number::selecttest, selecttest, 1}})
    while (me[slot] >= minCount && ask("bag", P::PT_UseInventoryItem, formatText("{0},1", goods))) continue;
}

// Upgrades

std::vector<Row> Player::deck() const { return currentDeck(me); }

double Player::deckLevel() const {
  double sum = 0;
  for (const Row& die : deck()) sum += levelOf(die);
  return sum / 5;
}

double Player::deckStrength() const {
  double sum = 0;
  for (const Row& die : deck()) sum += strengthOf(die);
  return sum / 5;
}

double Player::strengthOf(const Row& die) const { return server::strengthOf(game.world.content, die); }

int Player::diceWaitingForGold() const {
  return int(std::ranges::count_if(me.dice.rows, [&](const Row& die) { return !isRented(die) && hasCards(die); }));
}

void Player::upgradeRareDice() {
  const auto isLegend = [&](const Row& die) {
    return cell(diceTemplate_::grade, parseInt(die[Dice::id])) == 4 && !isRented(die);
  };
  if (!firstLegend && std::ranges::any_of(me.dice.rows, isLegend)) firstLegend = now;
  for (int hero = 1; hero <= 4; ++hero)
    if (item(me[Text::summonHiddenHero], size_t(hero)) != "1" && ask(shops, T::WakeHiddenHero, std::to_string(hero))) {
      ++week.milestones;
      if (!firstHiddenHero) firstHiddenHero = now;
    }
  for (const int shelf : {53, 56})  // awakening stones
    while (ask(shops, T::buySpecial, std::to_string(shelf))) continue;
  for (const std::vector<Row>& dice : {deck(), me.dice.rows})
    for (const Row& die : dice)
      for (int row = 1; row <= game.world.content.rows(Table::AwakeHeroTemplate); ++row)
        if (const Row* now = me.dice.find(die[Dice::index]);
            now && (*now)[Dice::id] == game.world.content.cell(AwakeHeroTemplate_::OriginIndex, row))
          week.milestones += ask(shops, T::AwakeDice, formatText("{0},{1}", die[Dice::index], row));
}

// Chooses the three strongest dice that deal damage, and the two strongest others.
void Player::chooseDeck() {
  constexpr int hidden = 6;
  std::vector<Row> dice = me.dice.rows, wanted;
  const auto own = [&](const Row& die, diceTemplate_ column) { return cell(column, parseInt(die[Dice::id])); };
  std::erase_if(dice, [&](const Row& die) {
    return isRented(die) || own(die, diceTemplate_::grade) == hidden;
  });  // hidden heroes soon need a rest
  std::ranges::stable_sort(dice, std::greater(), [&](const Row& die) { return strengthOf(die); });
  for (const bool deals : {true, false}) {
    const size_t places = deals ? 3 : 5;
    for (const Row& die : dice)
      if (dealsDamage(game.world.content, parseInt(die[Dice::id])) == deals && wanted.size() < places) wanted.push_back(die);
  }
  const auto isIn = [](const std::vector<Row>& dice, std::string_view key) {
    return std::ranges::any_of(dice, [&](const Row& die) { return die[Dice::index] == key; });
  };
  for (const Row& die : wanted) {
    const auto now = deck();
    if (isIn(now, die[Dice::index])) continue;
    const auto out = std::ranges::find_if(now, [&](const Row& old) { return !isIn(wanted, old[Dice::index]); });
    ask("quests", T::changedicedeck, formatText("{0},{1}", out - now.begin(), die[Dice::index]));
  }
}

Player::Price Player::priceOf(const Row& die) const {
  const int row = int(20 * (cell(diceTemplate_::grade, parseInt(die[Dice::id])) - 1)) + levelOf(die);
  return {row, cell(upgradeCostTemplate_::UpgradeGoldCost, row), cell(upgradeCostTemplate_::UpgradeDiceCost, row)};
}
bool Player::hasCards(const Row& die) const {
  const Price price = priceOf(die);
  return price.gold > 0 && parseLong(die[Dice::exp]) >= price.cards;
}

bool Player::upgrade(const Row& die) {
  const Price price = priceOf(die);
  return hasCards(die) && me[Number::money] >= price.gold &&
         ask(shops, T::DiceUpgrade, formatText("{0},{1}", die[Dice::index], price.row));
}

constexpr int64_t anyPrice = std::numeric_limits<int64_t>::max();

// The highest price for anything except the deck's dice. Saves gold for the deck's next upgrade: others may cost a tenth of
// its price.
int64_t Player::maxPriceForOthers() const {
  int64_t cheapest = anyPrice;
  for (const Row& die : deck())
    if (hasCards(die)) cheapest = std::min(cheapest, priceOf(die).gold);
  return cheapest == anyPrice ? anyPrice : cheapest / 10;
}

bool Player::canAfford(int64_t price) const {
  constexpr int64_t saved = 5000;
  return price <= maxPriceForOthers() && me[Number::money] >= saved + price;
}

void Player::upgradeDice() {
  const auto upgradeAll = [&](std::vector<Row> dice, int64_t highestPrice) {
    return int(std::ranges::count_if(
        dice, [&](const Row& die) { return !isRented(die) && priceOf(die).gold <= highestPrice && upgrade(die); }));
  };
  while (const int upgrades = upgradeAll(deck(), anyPrice)) week.upgrades += upgrades, week.upgradesInDeck += upgrades;
  while (const int upgrades = upgradeAll(me.dice.rows, maxPriceForOthers())) week.upgrades += upgrades;
}

void Player::upgradeRunes() {
  constexpr int grades = 5, colours = 3;
  const auto act = [&](RuneAct what, const std::string& values) {
    return ask(shops, P::PT_ProcessRune, formatText("{0},{1}", what, values));
  };
  if (cell(GuideQuest_::questtype, int(me[Number::curguidequestindex])) == int(Quest::decomposeRune))
    act(RuneAct::breakDownMany, "0#1#2,0");
  for (int grade = 0; grade < grades; ++grade) {
    act(RuneAct::fuseMany, formatText("0#1#2,{0},0,100", grade));
    act(RuneAct::rankUpMany, formatText("0#1#2,{0},0,100", grade));
  }
  std::array<std::string, colours> best, big;
  std::vector<Row> runes = me.runes.rows, bigRunes = me.bigRunes.rows;
  std::ranges::stable_sort(runes, std::greater(),
                           [&](const Row& rune) { return cell(RuneTemplate_::Grade, parseInt(rune[0])); });
  for (const Row& rune : runes) {
    std::string& places = best[size_t(cell(RuneTemplate_::Type1, parseInt(rune[0])))];
    for (int copies = parseInt(rune[1]); copies > 0 && std::ranges::count(places, '#') < 4; --copies)
      addItem(places, '#', rune[0]);
  }
  std::ranges::stable_sort(bigRunes, {}, [&](const Row& rune) { return cell(BigRuneTemplate_::Grade, parseInt(rune[0])); });
  for (const Row& rune : bigRunes) big[size_t(cell(BigRuneTemplate_::Type, parseInt(rune[0])))] = rune[BigRunes::index];
  act(RuneAct::equipBest, formatText("{0},{1},{2},{3}#{4}#{5}", best[0], best[1], best[2], big[0], big[1], big[2]));
  for (int line = 0; line < 16; ++line)
    for (int node = 0; node < 3; ++node)
      while (ask(shops, P::PT_ProcessMastery, formatText("0,{0},{1}", line, node))) continue;
}

void Player::shop() {
  constexpr int runeBox = 6, ticket = 7;
  constexpr int64_t saved = 300;  // for fusions
  while (me[Number::composeStone] > saved && buyInMarket(runeBox)) continue;
  if (canAfford(cell(GoldStoreTemplate_::pricevalue, ticket))) buyInMarket(ticket);
}

// Buys gold if an upgrade in the deck only lacks gold, otherwise a legendary box.
void Player::spendDiamonds() {
  constexpr int price = 1000, goldShelf = 23, legendaryBox = 44;
  while (me[Number::crystal] >= price) {
    const bool needsGold = std::ranges::any_of(deck(), [&](const Row& die) { return hasCards(die); });
    if (!(needsGold ? ask(shops, T::buyGold, formatText("{0},systemdata", goldShelf))
                    : ask(shops, T::OpenChestBox, formatText("{0},1", legendaryBox))))
      break;
    upgradeDice();
  }
}

bool Player::buyInMarket(int row) {
  const int shelf = game.world.content.rowWhere(Table::StoreTemplate, [&](int shelf) {
    return game.world.content.cell(StoreTemplate_::linkTemplate, shelf) == "os_GoldStoreTemplate" &&
           cell(StoreTemplate_::linkindex, shelf) == row;
  });
  return ask(shops, T::buyGold, std::to_string(shelf));
}

// Raises a castle by one level, and buys what that needs.
bool Player::upgradeCastle(int castle, Number level) {
  using enum CastleEnchant_;
  const Content& content = game.world.content;
  const int next = content.rowWhere(
      Table::CastleEnchant, [&](int row) { return cell(castletype, row) == castle && cell(grade, row) == me[level] + 1; });
  if (next == 0) return false;
  const int64_t material = cell(materialtype, next);
  const int offer = content.rowWhere(Table::GoldStoreTemplate,
                                     [&](int row) { return cell(GoldStoreTemplate_::rewardtype, row) == material; });
  const auto stock = size_t(cell(GoodsInfoTemplate_::linkintdata, int(material)));
  while (me.numbers[stock] < cell(materialvalue, next) && canAfford(cell(GoldStoreTemplate_::pricevalue, offer)) &&
         buyInMarket(offer))
    continue;
  return ask(shops, T::UpgradeCastle, std::to_string(castle));
}

void Player::upgradeSkins() {
  using enum SkinEnhanceTemplate_;
  const std::vector<Row> skins = me.skins.rows;
  for (const Row& skin : skins) {
    int step = game.world.content.rowWhere(Table::SkinDiceEnhanceTemplate, [&](int row) {
      return cell(Grade, row) == cell(SkinDiceTemplate_::SkinGrade, parseInt(skin[Skins::ID])) &&
             cell(Level, row) == parseInt(skin[Skins::SKIN_LEVEL]);
    });
    while (canAfford(cell(CostValue, step)) && ask(shops, T::SkinDiceUpgrade, formatText("{0},{1}", skin[Skins::ID], step)))
      ++step;
  }
  for (const Row& die : deck())
    for (const std::string& skin : items(game.world.content.cell(diceTemplate_::SkinIndex, parseInt(die[Dice::id]))))
      if (die[Dice::equipSkinId] == "0" && me.skins.find(skin))
        ask(shops, T::ChangeSkinDice, formatText("{0},{1}", die[Dice::index], skin));
}

// Buys and upgrades guardians that cost gold. Diamonds are for boxes.
void Player::upgradeGuardians() {
  const auto act = [&](int what, const std::string& values) {
    return ask(shops, P::PT_ProcessGuardian, formatText("{0},,{1}", what, values));
  };
  for (const int guardian : {1, 2, 3}) {
    if (canAfford(cell(GuardianTemplate_::buyPrice, guardian))) act(0, std::to_string(guardian));
    for (const int piece : {0, 1, 2})
      while (canAfford(2000) && act(1, formatText("{0},{1}", guardian, piece))) continue;
    act(2, std::to_string(guardian));
  }
}
