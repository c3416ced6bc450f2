// Seasons of the trophy road: each has rewards of its own, and after the last road comes the first one again.
#include "engine/format.h"
#include "server/calendar.h"
#include "server/post.h"
#include "server/standing.h"

namespace server {
namespace {

constexpr int64_t beforeTheFirst = 364;  // seasons of the calendar, until the end of 2025

void sendRoad(Request& request) {
  const Content& content = request.world.content;
  std::vector<wire::Goods> left;
  const auto collect = [&](Text track, trophyReward_ type) {
    for (int row = 1; row <= content.rows(Table::trophyRewardTemplate); ++row) {
      if (item(request.account[track], size_t(row)) != "1") continue;
      if (const wire::Goods reward = content.goodsIn(type, row)) left.push_back(reward);
    }
  };
  collect(Text::trophyreward, trophyReward_::rewardtype);
  if (request.account[Number::RoyalPassRewardCheck] > 0) collect(Text::vipTrophyReward, trophyReward_::vipRewardType);
  sendWhatIsLeft(request, left, "POST_SEASON_TITLE", "POST_SEASON_DESC");
}

void enterSeason(Request& request) {
  Account& account = request.account;
  const Content& content = request.world.content;
  const Period season = periodOf(Every::season, request.now);
  const int64_t roads = content.number(trophyReward_::group, content.rows(Table::trophyRewardTemplate)) + 1;
  const std::string number = std::to_string(std::max<int64_t>(season.number - beforeTheFirst, 1)),
                    now = formatText("{0}#{1}#0#{0}#0#{2}", number, season.text('#'), season.number % roads);
  const bool goesOn = item(account[Text::SeasonData], 0) == number;
  if (goesOn && readInt(item(account[Text::SeasonData], 6)).value_or(0) < roads) return;
  account[Text::SeasonData] = now;
  if (goesOn) return followTrophyRoad(request);  // another version had more roads
  sendRoad(request);
  account[Text::UserSeasonData] = number;
  account[Number::RoyalPassRewardCheck] = 0;
  const int64_t pass = content.number(Tunable::DailySummonAndGrowPackageIndex, 3);
  setItem(account[Text::binary_billing], size_t(content.number(billingTemplate_::binarybilling, int(pass))), "0");
  account[Number::highTrophy] = account[Number::trophy];  // the best ever stays in missionWinCount
  for (Text track : {Text::trophyreward, Text::vipTrophyReward})
    for (int row = 1; row <= content.rows(Table::trophyRewardTemplate); ++row) setItem(account[track], size_t(row), "0");
  followTrophyRoad(request);
}

const NewDay day(enterSeason);

}  // namespace
}  // namespace server
