#include "engine/platform.h"

#include <gtest/gtest.h>

#include "engine/files.h"
#include "engine/loop.h"

using identity::Outcome;

namespace {

struct Platform : testing::Test {
  void SetUp() override {
    files::Path folder = std::filesystem::temp_directory_path() / "glimmerton-platform-test";
    remove_all(folder);
    files::setDataFolder(folder);
    identity::signOut();
  }
};

using Answer = std::pair<Outcome, std::string>;

std::optional<Answer> answer(auto request) {
  std::optional<Answer> answer;
  request([&](Outcome outcome, const std::string& result) { answer = {outcome, result}; });
  EXPECT_FALSE(answer) << "it comes with the tick";
  Loop::tick();
  return answer;
}
std::optional<Answer> signIn(const std::string& token) {
  return answer([&](identity::Done done) { identity::signIn(token, done); });
}
std::optional<Answer> link(const std::string& token) {
  return answer([&](identity::Done done) { identity::link(token, done); });
}

}  // namespace

TEST_F(Platform, OpensWebPagesOnly) {
  std::string opened;
  platform::browser = [&](const std::string& address) { opened = address; };
  EXPECT_TRUE(platform::openWeb("https://example.org/a?b=c&d=%20"));
  EXPECT_EQ(opened, "https://example.org/a?b=c&d=%20");
  auto before = logs::setSink([](logs::Level, std::string_view) {});
  for (const char* wrong : {"", "file:///etc/passwd", "https://a b", "https://a\nb", "--help", "javascript:alert(1)"})
    EXPECT_FALSE(platform::openWeb(wrong)) << wrong;
  logs::setSink(before);
  platform::browser = nullptr;
}

TEST_F(Platform, TheDeviceKeepsItsId) {
  std::string id = platform::deviceId();
  EXPECT_EQ(id.size(), 32u);
  EXPECT_EQ(platform::deviceId(), id);
}

TEST_F(Platform, AGuestWhoLinkedAnAccountComesBackWithIt) {
  std::string guest = signIn("")->second;
  EXPECT_EQ(signIn("")->second, guest);
  std::string token = answer([](identity::Done done) { identity::google.signIn(done); })->second;
  EXPECT_EQ(link(token), Answer(Outcome::success, guest));
  identity::signOut();
  EXPECT_EQ(link(token), Answer(Outcome::failed, ""));  // nobody is signed in
  EXPECT_NE(signIn("")->second, guest);
  EXPECT_EQ(link(token), Answer(Outcome::failed, ""));  // it's another player's
  EXPECT_EQ(signIn(token), Answer(Outcome::success, guest));
}

TEST_F(Platform, StandInsAnswerAsTold) {
  identity::google.outcome = Outcome::canceled;
  EXPECT_EQ(answer([](identity::Done done) { identity::google.signIn(done); }), Answer(Outcome::canceled, ""));
  identity::google.outcome = Outcome::success;
  identity::outcome = Outcome::failed;
  EXPECT_EQ(signIn(""), Answer(Outcome::failed, ""));
  identity::outcome = Outcome::success;

  using Event = VideoAds::Event;
  VideoAds ads;
  auto events = [](auto request) {
    std::vector<Event> heard;
    request([&](Event event) { heard.push_back(event); });
    Loop::tick();
    return heard;
  };
  auto load = [&](VideoAds::Listener listener) { ads.load("unit", listener); };
  auto show = [&](VideoAds::Listener listener) { ads.show(listener); };
  EXPECT_EQ(events(show), std::vector{Event::notShown});
  EXPECT_EQ(events(load), std::vector{Event::loaded});
  EXPECT_EQ(events(show), (std::vector{Event::rewarded, Event::closed}));
  EXPECT_FALSE(ads.ready());
  ads.offers = false;
  EXPECT_EQ(events(load), std::vector{Event::notLoaded});
}
