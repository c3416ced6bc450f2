// The player's name, combat power and lessons.
#include "engine/format.h"
#include "server/goods.h"
#include "server/standing.h"

namespace server {
namespace {

using Tunable = wire::systemDataTemplateID_;

constexpr int nameLesson = 4, keyLesson = 7;

// 2 characters up to 16 bytes, a Hangul syllable counted as two; letters, digits and a few signs.
bool isNickname(std::string_view name) {
  size_t characters = 0, width = 0;
  while (!name.empty()) {
    const uint8_t first = uint8_t(name[0]);
    const bool plain = first < 128 && (std::isalnum(first) ||
                                       std::string_view("[]-_+").find(name[0]) != std::string_view::npos);
    const bool hangul =
        name.size() >= 3 && name.substr(0, 3) >= "\xEA\xB0\x80" && name.substr(0, 3) <= "\xED\x9E\xA3";
    if (!plain && !hangul) return false;
    name.remove_prefix(plain ? 1 : 3);
    width += plain ? 1 : 2;
    ++characters;
  }
  return characters >= 2 && width <= 16;
}

void PT_GET_SET_NICK_UNIQUE(Request& request) {
  Account& account = request.account;
  const std::string name(request.text(0));
  if (!isNickname(name) || !request.world.accounts.withNickname(name, account.id).empty())
    refuse("PB_TEXT_NICKNAMECONDITION");
  if (request.text(1) == "1")
    pay(request, goodsType::dia, tunable(request.world.content, Tunable::UserInfoChangePrice, "value1"));
  account[Text::nickname] = name;
  if (account[Number::tutorialindex] == nameLesson) ++account[Number::tutorialindex];
}

void PT_CombatPower_Refesh(Request& request) {
  Account& account = request.account;
  const int64_t power = combatPower(account, request.world.content);
  const std::string before = item(account[Text::CombatPower], 0);
  const int64_t change = power - (before.empty() ? 0 : parseLong(before));
  setItem(account[Text::CombatPower], 0, std::to_string(power));
  account[Number::highCombatPower] = std::max(account[Number::highCombatPower], power);
  request.reply(power);
  if (change != 0 && request.text(1) == "1")
    request.react(ReactionType::combatPower, (change > 0 ? "1#" : "-1#") + std::to_string(std::abs(change)) +
                                                 "#" + before + "#" + std::to_string(power));
}

void processTutorial(Request& request) {
  setItem(request.account[Text::TutorialProcessData], size_t(request.number(1, 10, 13)), "1");
}

void getTutorialCardReward(Request& request) {  // enough keys for the first card box
  if (request.account[Number::tutorialindex] != keyLesson) refuse("SVR_TEXT_ALREADYREWARD");
  ++request.account[Number::tutorialindex];
  give(request, goodsType::card, tunable(request.world.content, Tunable::cardBox, "value2"));
}

// Hidden heroes fight a limited number of battles.
void UseHiddenHero(Request& request) {
  std::string& uses = request.account[Text::availableCountHiddenHero];
  for (std::string_view hero : split(request.text(0), '#')) {
    if (hero.empty()) continue;
    const size_t place = parseInt(hero);
    const std::string left = item(uses, place);
    if (!left.empty() && left != "0") setItem(uses, place, std::to_string(parseInt(left) - 1));
  }
}

const Answers types{{PACKETTYPE::PT_GET_SET_NICK_UNIQUE, PT_GET_SET_NICK_UNIQUE},
                    {PACKETTYPE::PT_CombatPower_Refesh, PT_CombatPower_Refesh}};
const Answers answers{{Totalpacket_type::processTutorial, processTutorial},
                      {Totalpacket_type::getTutorialCardReward, getTutorialCardReward},
                      {Totalpacket_type::UseHiddenHero, UseHiddenHero}};

}  // namespace
}  // namespace server
