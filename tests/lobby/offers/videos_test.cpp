// Videos earn what they were watched for, from whichever network has one, and only when they were seen to the end.
#include "lobby/offers/videos.h"

#include "core/playerinfo.h"
#include "engine/date.h"
#include "net/server_clock.h"
#include "tests/lobby/lobby_test.h"
#include "ui/message_box.h"

using namespace ProcessButton;
using Event = VideoAds::Event;

namespace {

struct VideosTest : LobbyTest {
  Event ending = Event::rewarded;

  void SetUp() override {
    LobbyTest::SetUp();
    shown = std::exchange(VideoAds::screen, [this](const auto& ended) { ended(ending); });
    for (VideoAds& network : videoNetworks) network.load("", [](Event) {});
  }
  void TearDown() override {
    VideoAds::screen = shown;
    for (VideoAds& network : videoNetworks) network.offers = true;
    LobbyTest::TearDown();
  }
  std::vector<std::string> watch() {
    SendAdvertisingCheckInit(VideoReward::coopTicket);
    return newlySent();
  }

 private:
  decltype(VideoAds::screen) shown;
};

using Sent = std::vector<std::string>;

TEST_F(VideosTest, WhoLeavesEarlyEarnsNothing) {
  ending = Event::skipped;
  EXPECT_EQ(watch(), Sent{});
  ending = Event::rewarded;
  EXPECT_EQ(watch(), Sent{"19:3,0"});
}

TEST_F(VideosTest, TheSecondNetworkHelpsOut) {
  for (VideoAds& network : videoNetworks) network.offers = false;  // beyond the videos that have been loaded
  EXPECT_EQ(watch(), Sent{"19:3,0"});
  EXPECT_EQ(watch(), Sent{"19:3,1"});
  EXPECT_FALSE(messageBoxpopup);
  EXPECT_EQ(watch(), Sent{});
  EXPECT_TRUE(messageBoxpopup) << "it says that there is none";
}

TEST_F(VideosTest, WaitForTheEndOfTheirPause) {
  std::string& ends = playerinfo::Data_string[playerinfo::ST_characterdata_string::adsCoolTime];
  const int64_t now = GameManager::GetDatetimeNow();
  ends = "###" + formatDate(now + minuteMs) + "#";
  EXPECT_EQ(watch(), Sent{});
  ends = "###" + formatDate(now - minuteMs) + "#";
  EXPECT_EQ(watch(), Sent{"19:3,0"});
}

}  // namespace
