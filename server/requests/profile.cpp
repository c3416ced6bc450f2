// The player's nickname, combat power and tutorial.
#include "engine/format.h"
#include "server/goods.h"
#include "server/standing.h"
#include "wire/nickname.h"
#include "wire/prices.h"

namespace server {
namespace {

constexpr int nameLesson = 4, keyLesson = 7;

// The first nickname is free and rewarded. Changing it costs diamonds.
void PT_GET_SET_NICK_UNIQUE(Request& request) {
  Account& account = request.account;
  const Content& content = request.world.content;
  const std::string name(request.text(0));
  if (wire::faultOf(name) != wire::NameFault::none) refuse("PB_TEXT_NICKNAMECONDITION");
  if (content.forbids(name)) refuse("PB_TEXT_UNFITWORD");
  if (name == account[Text::nickname] || !request.world.accounts.findByNickname(name, account.id).empty())
    refuse("SVR_TEXT_NICKNAMETAKEN");
  if (!account[Text::nickname].empty()) pay(request, goodsType::dia, content.number(Tunable::UserInfoChangePrice, 1));
  account[Text::nickname] = name;
  if (account[Number::tutorialindex] != nameLesson) return;
  ++account[Number::tutorialindex];
  const int64_t gift = content.number(Tunable::TutorialReward, 1);
  give(request, {goodsType::dia, gift});
  request.react(ReactionType::rewardGainEffect, std::to_string(int(goodsType::dia)) + "#" + std::to_string(gift));
}

void PT_WinRate_Reset(Request& request) {
  Account& account = request.account;
  if (account[Number::wincount] == 0 && account[Number::losecount] == 0) refuse("PB_TEXT_WINRATE_FAIL");
  pay(request, goodsType::dia, request.world.content.number(Tunable::UserInfoChangePrice, 2));
  account[Number::wincount] = account[Number::losecount] = 0;
}

void PT_CombatPower_Refesh(Request& request) {
  Account& account = request.account;
  const std::string before = item(account[Text::CombatPower], 0);
  const int64_t power = updatePower(account, request.world.content), change = power - readLong(before).value_or(0);
  request.reply(power);
  if (change != 0 && request.text(1) == "1")
    request.react(ReactionType::combatPower, (change > 0 ? "1#" : "-1#") + std::to_string(std::abs(change)) + "#" + before +
                                                 "#" + std::to_string(power));
}

// Gives what the next level of the selected castle costs, so that the player can finish that lesson.
void giveForCastle(Request& request) {
  const Account& account = request.account;
  const Content& content = request.world.content;
  const int type = account[Number::selectedCastleType] == 0 ? 0 : 1;
  const int next = wire::nextCastleLevel(content, type, account[type == 0 ? Number::castleLv : Number::greatHallLv]);
  if (next > 0) give(request, content.goodsIn(CastleEnchant_::materialtype, next));
}

void processTutorial(Request& request) {
  constexpr int castleLesson = 13;
  const int lesson = request.number(1, 10, castleLesson);
  std::string& given = request.account[Text::TutorialProcessData];
  if (lesson == castleLesson && item(given, castleLesson) != "1") giveForCastle(request);
  setItem(given, size_t(lesson), "1");
}

void getTutorialCardReward(Request& request) {  // gives enough keys for the first card box
  if (request.account[Number::tutorialindex] != keyLesson) refuse("SVR_TEXT_ALREADYREWARD");
  ++request.account[Number::tutorialindex];
  give(request, {goodsType::card, request.world.content.number(Tunable::cardBox, 2)});
}

// Counts the battles of hidden heroes, which can only fight a limited number.
void UseHiddenHero(Request& request) {
  std::string& uses = request.account[Text::availableCountHiddenHero];
  for (const std::string& hero : items(request.text(0))) {
    const size_t place = parseInt(hero);
    const std::string left = item(uses, place);
    if (!left.empty() && left != "0") setItem(uses, place, std::to_string(parseInt(left) - 1));
  }
}

const Answers types{{PACKETTYPE::PT_GET_SET_NICK_UNIQUE, PT_GET_SET_NICK_UNIQUE},
                    {PACKETTYPE::PT_WinRate_Reset, PT_WinRate_Reset},
                    {PACKETTYPE::PT_CombatPower_Refesh, PT_CombatPower_Refesh}};
const Answers answers{{Totalpacket_type::processTutorial, processTutorial},
                      {Totalpacket_type::getTutorialCardReward, getTutorialCardReward},
                      {Totalpacket_type::UseHiddenHero, UseHiddenHero}};

}  // namespace
}  // namespace server
