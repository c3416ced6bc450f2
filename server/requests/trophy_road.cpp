// The trophy road: one free reward and one of the season pass for each milestone, taken in order.
#include "server/goods.h"

namespace server {
namespace {

constexpr int rewardLesson = 2;
constexpr const char* keyOfTheLesson = "6";  // the next lesson puts this die into the deck

void claim(Request& request, Text track, trophyReward_ type) {
  const Content& content = request.world.content;
  const int row = request.number(0, 1, content.rows(Table::trophyRewardTemplate));
  std::string& list = request.account[track];
  const std::string state = item(list, size_t(row));
  if (state == "-1") refuse("SVR_TEXT_ALREADYREWARD");
  // It was last season's reward, which comes by post; the game now shows the new road.
  if (state != "1" && request.isNewDay) return;
  const bool first = row == 1 || item(list, size_t(row - 1)) != "1";
  if (state != "1" || !first) refuse("SVR_TEXT_NOTYETREWARD");
  setItem(list, size_t(row), "-1");
  giveAndShow(request, content.goodsIn(type, row));
  request.show(BT_::UpdateRewardList, "1");
}

void GetTrophyReward(Request& request) {
  claim(request, Text::trophyreward, trophyReward_::rewardtype);
  if (request.account[Number::tutorialindex] != rewardLesson) return;
  ++request.account[Number::tutorialindex];
  if (request.account.dice.find(keyOfTheLesson)) return;
  give(request, {goodsType::dice, drawRow(request, diceTemplate_::rate, [&](int kind) {
                   const auto owned = [&](const Row& die) { return die[Dice::id] == std::to_string(kind); };
                   return request.world.content.cell(diceTemplate_::use, kind) == "1" &&
                          std::ranges::none_of(request.account.dice.rows, owned);
                 })});
}

void GetVipTrophyReward(Request& request) {
  if (request.account[Number::RoyalPassRewardCheck] < 1) refuse("SVR_TEXT_CANTBUY");
  claim(request, Text::vipTrophyReward, trophyReward_::vipRewardType);
}

const Answers answers{{Totalpacket_type::GetTrophyReward, GetTrophyReward},
                      {Totalpacket_type::GetVipTrophyReward, GetVipTrophyReward}};

}  // namespace
}  // namespace server
