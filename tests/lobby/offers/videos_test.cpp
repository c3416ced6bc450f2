// Players are rewarded only for videos that they watch to the end. The second network is used if the first has no video.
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

TEST_F(VideosTest, LeavingEarlyEarnsNothing) {
  ending = Event::skipped;
  EXPECT_EQ(watch(), Sent{});
  ending = Event::rewarded;
  EXPECT_EQ(watch(), Sent{"19:3,0"});
}

TEST_F(VideosTest, SecondNetworkIsUsedIfTheFirstHasNoVideo) {
  for (VideoAds& network : videoNetworks) network.offers = false;  // affects only videos that aren't loaded yet
  EXPECT_EQ(watch(), Sent{"19:3,0"});
  EXPECT_EQ(watch(), Sent{"19:3,1"});
  EXPECT_FALSE(messageBoxpopup);
  EXPECT_EQ(watch(), Sent{});
  EXPECT_TRUE(messageBoxpopup) << "the game must say that there is no video";
}

TEST_F(VideosTest, AreUnavailableDuringTheCooldown) {
  std::string& ends = playerinfo::Data_string[playerinfo::ST_characterdata_string::adsCoolTime];
  const int64_t now = GameManager::GetDatetimeNow();
  ends = "###" + formatDate(now + minuteMs) + "#";
  EXPECT_EQ(watch(), Sent{});
  ends = "###" + formatDate(now - minuteMs) + "#";
  EXPECT_EQ(watch(), Sent{"19:3,0"});
}

}  // namespace
