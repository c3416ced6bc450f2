#include "new_account.h"

#include "engine/date.h"
#include "engine/random.h"
#include "standing.h"
#include "wire/daily_offer.h"
#include "wire/saved_deck.h"

namespace server {
namespace {

constexpr const char* never = "2020-01-01 00:00:00";

std::string repeated(int times, const std::string& item, const std::string& separator) {
  std::string list = item;
  for (int i = 1; i < times; ++i) list += separator + item;
  return list;
}

std::string zeros(int count) { return repeated(count, "0", "#"); }

void addStarters(Account& account, const Content& content) {
  for (int die = 1; die <= 5; ++die) {
    const std::string number = std::to_string(die);
    account.dice.add({number, number, "1", "0", initialCriticalDamage(content)});
    for (int page = 1; page <= 3; ++page) deckPage(account, page)[size_t(die - 1)] = die;
  }
  account[Number::invenindex_dice] = 5;
}

void fillNumbers(Account& account) {
  using enum wire::ST_characterdata_int;
  for (Number one : {grade, currentSelectDeckPage, CurrentRunePlane, castleLv, greatHallLv, curguidequestindex,
                     punitiveWarStage, ContinueChargetype, MissionLevel, FreeGacha})
    account[one] = 1;
  for (int place = 0; place < 5; ++place) account.numbers[size_t(emoticon1) + place] = place + 1;
  account[coop_enter] = account[coop_enter_Max] = 3;
  account[fortressTicket] = 5;
  account[currentPunitiveDeck] = -1;
}

void fillTexts(Account& account, const Content& content, int64_t now) {
  using T = wire::ST_characterdata_string;
  const std::string today = formatDate(now);
  for (T slot : {T::createtime, T::lastconnecttime, T::dailyMission, T::IdleRewardTime}) account[slot] = today;
  for (T slot : {T::SpecialIdleTime, T::premiumCoopTime}) account[slot] = never;
  for (T slot : {T::dailycharge, T::premiumStore, T::totalPrice, T::Continuecharge, T::FriendInviteMentoData})
    account[slot] = "0";
  account[T::trophyreward] = account[T::vipTrophyReward] = zeros(content.rows(Table::trophyRewardTemplate) + 1);
  account[T::binary_billing] = zeros(300);
  account[T::binary_GuildStore] = account[T::GuildCharge] = zeros(100);
  account[T::GoldStoreData] = account[T::SpecialStore] = zeros(50);
  account[T::CombatPowerReward] = zeros(std::max(content.rows(Table::CombatPowerTemplate), 20) + 1);
  account[T::vipFreereward] = account[T::vipSalereward] = zeros(50);
  account[T::summonHiddenHero] = account[T::availableCountHiddenHero] = zeros(20);
  account[T::TutorialProcessData] = zeros(14);
  account[T::runePlaneData] = repeated(3, repeated(3, zeros(6), "*"), "&");
  account[T::adsCoolTime] = "####";
  account[T::runeAutoSetting] = "1#0#2";
  account[T::punitiveDeck] = repeated(3, record::write(wire::SavedDeck(), '&'), "!");
  account[T::punitiveSpecialAbility] = repeated(3, zeros(10), "*");
  account[T::punitiveGuardian] = repeated(10, "0", "#") + "#";
  account[T::dailyStore] = today + "#" + record::write(wire::DailyOffer{1, 0, wire::goodsType::gold, 500}, '*');
  account[T::DailyTribe] = "0*1#0*2#0*3";
  account[T::Dispatching] = repeated(3, "0*0*0", "#");
  account[T::MissionTime] = repeated(3, today, "#");
  account[T::RemainDipatch] = "2*1";
  account[T::RemainDipatchHero] = "0*0*0";
  account[T::RemainDipatchTime] = today;
  account[T::FriendInviteData] = today + "#" + secret().substr(0, 8);
}

}  // namespace

Account newAccount(const std::string& id, const Content& content, int64_t now) {
  Account account{id};
  addStarters(account, content);
  fillNumbers(account);
  fillTexts(account, content, now);
  account[Number::highCombatPower] = combatPower(account, content);
  account[Text::CombatPower] = std::to_string(account[Number::highCombatPower]);
  return account;
}

}  // namespace server
