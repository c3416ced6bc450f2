// Seasons of the trophy road. Each has its own road with other rewards; after the last road, the first one comes again.
#include "engine/format.h"
#include "server/calendar.h"
#include "server/post.h"
#include "server/standing.h"
#include "wire/record.h"

namespace server {
namespace {

constexpr int64_t beforeTheFirst = 364;  // number of calendar seasons until the end of 2025

void sendUnclaimedRewards(Request& request) {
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
  sendUnclaimed(request, left, "POST_SEASON_TITLE", "POST_SEASON_DESC");
}

void setPass(Request& request, int64_t pass) {
  const Content& content = request.world.content;
  const int product = int(content.number(Tunable::DailySummonAndGrowPackageIndex, 3));
  request.account[Number::RoyalPassRewardCheck] = pass;
  setItem(request.account[Text::binary_billing], size_t(content.number(billingTemplate_::binarybilling, product)),
          std::to_string(pass));
}

// What a player had in the season before this one.
struct Earlier {
  std::string start;
  int64_t pass = 0, trophies = 0;
  auto fields() { return std::tie(start, pass, trophies); }
};
constexpr const char* earlierSeason = "earlier season";

void beginRoad(Request& request, int64_t trophies) {
  Account& account = request.account;
  account[Number::highTrophy] = trophies;  // missionWinCount keeps the best ever
  for (Text track : {Text::trophyreward, Text::vipTrophyReward})
    for (int row = 1; row <= request.world.content.rows(Table::trophyRewardTemplate); ++row)
      setItem(account[track], size_t(row), "0");
  updateTrophyRoad(request);
}

void beginSeason(Request& request, const std::string& before) {
  Account& account = request.account;
  sendUnclaimedRewards(request);
  account.notes[earlierSeason] =
      record::write(Earlier{before, account[Number::RoyalPassRewardCheck], account[Number::highTrophy]}, '#');
  setPass(request, 0);
  beginRoad(request, account[Number::trophy]);
}

// Returns a player to their earlier season after the date was wrong for a while. The season pass stays valid, even if it was
// bought meanwhile. All rewards that they had reached on this road are marked as taken: they were claimed, or sent when the
// player left it.
void returnToSeason(Request& request, const Earlier& earlier) {
  Account& account = request.account;
  account.notes[earlierSeason].clear();
  setPass(request, std::max(earlier.pass, account[Number::RoyalPassRewardCheck]));
  beginRoad(request, earlier.trophies);
  for (Text track : {Text::trophyreward, Text::vipTrophyReward})
    for (int row = 1; row <= request.world.content.rows(Table::trophyRewardTemplate); ++row)
      if (item(account[track], size_t(row)) == "1" && (track == Text::trophyreward || earlier.pass > 0))
        setItem(account[track], size_t(row), "-1");
}

void enterSeason(Request& request) {
  Account& account = request.account;
  const Content& content = request.world.content;
  const Period season = periodOf(Every::season, request.now);
  const int64_t roads = content.number(trophyReward_::group, content.rows(Table::trophyRewardTemplate)) + 1;
  const std::string number = std::to_string(std::max<int64_t>(season.number - beforeTheFirst, 1)),
                    now = formatText("{0}#{1}#0#{0}#0#{2}", number, season.text('#'), season.number % roads);
  const bool isSameSeason = item(account[Text::SeasonData], 0) == number;
  if (isSameSeason && readInt(item(account[Text::SeasonData], 6)).value_or(0) < roads) return;
  const std::string before = std::exchange(account[Text::SeasonData], now);
  if (isSameSeason) return updateTrophyRoad(request);  // the tables had more roads before
  account[Text::UserSeasonData] = number;
  const auto earlier = record::read<Earlier>(account.note(earlierSeason), '#');
  earlier.start == item(now, 1) ? returnToSeason(request, earlier) : beginSeason(request, item(before, 1));
}

const NewDate date(enterSeason);

}  // namespace
}  // namespace server
