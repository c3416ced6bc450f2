#include "engine/platform.h"

#include <gtest/gtest.h>

#include "engine/files.h"
#include "engine/loop.h"
#include "engine/preferences.h"
#include "engine/random.h"
#include "tests/full_device.h"

using identity::Outcome, identity::Player;

namespace {

struct Platform : testing::Test {
  void SetUp() override {
    files::Path folder = std::filesystem::temp_directory_path() / "glimmerton-platform-test";
    remove_all(folder);
    files::setDataFolder(folder);
    preferences::reload();
    std::filesystem::remove_all(files::userFolder());
  }
};

template <class Value>
using Answer = std::pair<Outcome, Value>;

template <class Value>
std::optional<Answer<Value>> answer(auto request) {
  std::optional<Answer<Value>> answer;
  request([&](Outcome outcome, const Value& result) { answer = {outcome, result}; });
  EXPECT_FALSE(answer) << "the answer must not arrive before the next tick";
  Loop::tick();
  return answer;
}
auto signIn(const std::string& token, const std::string& part = "") {
  return answer<Player>([&](identity::Done done) { identity::signIn(token, part, done); });
}
auto link(const std::string& token, const Player& player) {
  return answer<Player>([&](identity::Done done) { identity::link(token, player, done); });
}
auto ask(identity::Provider& provider) {
  return answer<std::string>([&](identity::Provider::Done done) { provider.signIn(done); });
}

}  // namespace

TEST_F(Platform, OpensOnlyWebPages) {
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

TEST_F(Platform, DeviceIdStaysTheSame) {
  std::string id = platform::deviceId();
  EXPECT_EQ(id.size(), 32u);
  EXPECT_EQ(platform::deviceId(), id);
}

TEST_F(Platform, LinkedAccountWorksOnAllDevices) {
  const Player guest{"guest", secret() + secret()}, other{"other", secret() + secret()};
  const std::string token = ask(identity::google)->second;
  EXPECT_EQ(link(token, guest), Answer<Player>(Outcome::success, guest));
  EXPECT_EQ(link(token, other), Answer<Player>(Outcome::taken, {}));
  files::setDataFolder(std::filesystem::temp_directory_path() / "second device");
  EXPECT_EQ(signIn(token), Answer<Player>(Outcome::success, guest));
  const Player stranger = signIn(ask(identity::apple)->second)->second;
  EXPECT_NE(stranger, guest);
  EXPECT_EQ(stranger.secret.size(), 2 * secretSize);
  const auto file = files::userFolder() / "identity.json";
  EXPECT_EQ(files::read(file).find(guest.secret), std::string::npos)
      << "older games would send the whole stored secret to servers";
  EXPECT_EQ(status(file).permissions() & std::filesystem::perms(0077), std::filesystem::perms::none);
}

TEST_F(Platform, SecretKeepsPartsFromOlderVersions) {
  const auto file = files::userFolder() / "identity.json";
  const std::string first = secret(), third = secret(), fourth = secret();  // parts; the game adds the second one
  files::write(file, R"({"Google: Mira": {"id": "guest", "secret": ")" + first + "\"}}");
  const std::string firstTwo = signIn("Google: Mira")->second.secret;
  EXPECT_TRUE(firstTwo.starts_with(first));
  EXPECT_EQ(firstTwo.size(), 2 * secretSize);

  std::string text = files::read(file);
  const size_t end = text.find('"' + first + '"') + 1 + first.size();
  ASSERT_LT(end, text.size()) << "older games must still find the same secret";
  files::write(file, text.insert(end, third));
  EXPECT_EQ(signIn("Google: Mira")->second, (Player{"guest", firstTwo + third}));
  EXPECT_EQ(signIn("Google: Mira", fourth)->second, (Player{"guest", firstTwo + third + fourth}));
  EXPECT_EQ(signIn("Google: Mira")->second, (Player{"guest", firstTwo + third + fourth}));
}

TEST_F(Platform, KnownPlayerCanSignInOnFullDevice) {
  const Player known = signIn("Google: Mira")->second;
  const auto before = logs::setSink([](logs::Level, std::string_view) {});
  {
    const FullDevice full;
    EXPECT_EQ(signIn("Google: Mira", secret())->second.id, known.id)
        << "a known player can sign in, even if a new part of the secret can't be stored";
    EXPECT_EQ(signIn("Google: Anna")->first, Outcome::full) << "must not create an account that can't be stored";
  }
  logs::setSink(before);
}

TEST_F(Platform, SignInIsRememberedUntilSignOut) {
  Outcome outcome = Outcome::canceled;
  identity::dialogue = [&](const identity::Provider&, identity::Provider::Done done) { done(outcome, "Mira"); };
  const auto ask = [] {
    std::optional<Answer<std::string>> received;
    identity::google.signIn([&](Outcome result, const std::string& token) { received = {result, token}; });
    Loop::tick();
    return received;
  };
  EXPECT_EQ(ask(), Answer<std::string>(Outcome::canceled, ""));
  outcome = Outcome::success;
  const auto signedIn = ask();
  outcome = Outcome::failed;
  EXPECT_EQ(ask(), signedIn) << "must not ask the player again";
  identity::google.signOut();
  EXPECT_EQ(ask(), Answer<std::string>(Outcome::failed, ""));
  identity::dialogue = {};
}

TEST_F(Platform, VideoAdsReportTheirEvents) {
  using Event = VideoAds::Event;
  VideoAds::screen = {};
  VideoAds ads;
  auto events = [](auto request) {
    std::vector<Event> received;
    request([&](Event event) { received.push_back(event); });
    Loop::tick();
    return received;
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

TEST_F(Platform, PaymentFailsWithoutStoredReceipt) {
  shop::paymentSheet = {};
  const auto pay = [] {
    std::optional<shop::Outcome> received;
    shop::pay("Mira", {.id = "2"}, [&](shop::Outcome outcome) { received = outcome; });
    Loop::tick();
    return received;
  };
  EXPECT_EQ(pay(), shop::Outcome::paid);
  EXPECT_EQ(shop::receipts("Mira").size(), 1u);
  const auto receipts = files::dataFolder() / "receipts";
  remove(receipts);
  create_directory(receipts);  // a folder in place of the file makes it unwritable, as on a full disk
  const auto before = logs::setSink([](logs::Level, std::string_view) {});
  EXPECT_EQ(pay(), shop::Outcome::failed);
  logs::setSink(before);
}
