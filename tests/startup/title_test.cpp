// Consent, sign-in and server choice, for new players, guests and players with a linked account.
#include "startup/title.h"

#include "core/sound_manager.h"
#include "engine/network.h"
#include "engine/random.h"
#include "engine/touch.h"
#include "lobby/profile/settings.h"
#include "net/patch.h"
#include "net/sign_in.h"
#include "tests/full_device.h"
#include "tests/net/online.h"
#include "tests/net/recorded_server.h"
#include "ui/requests.h"

using FirebaseAuthManager::SignInMethod;

namespace {

struct Title : Online {
  void SetUp() override {
    Online::SetUp();
    std::filesystem::remove_all(files::userFolder());
    for (const char* device : {"first", "second"})
      std::filesystem::remove_all(std::filesystem::temp_directory_path() / device);
    useDevice("first");
  }
  void TearDown() override {
    platform::browser = {};
    identity::dialogue = {};
    identity::outcome = identity::Outcome::success;
    Online::TearDown();
  }

  // Switches to another device by using another data folder.
  void useDevice(const std::string& name) {
    Loop::reset();
    FileManager::id.clear();
    files::setDataFolder(std::filesystem::temp_directory_path() / name);
    preferences::reload();
    preferences::set("deviceSelectedCountry", "GB");
    PlainContent::open();
    NetworkManager::koreaServer = server->url();
  }
  void begin() { TitleManager::open({.server = server->url(), .isOnDevice = true}); }

  static Node window(const char* name) {
    return ProcessButton::uiRoot().findOptional("base/" + std::string(name) + "(Clone)");
  }
  void tap(const char* name, const char* button) {
    ASSERT_TRUE(runUntil([&] { return bool(window(name)); }, 15)) << name;
    window(name).find(button).get<TouchArea>()->click();
  }
  void agree() {
    for (const char* button : {"Agree/Check", "Agree1/Check", "AgreeOK"}) tap("Agree", button);
  }
  bool inLobby(float seconds = 5) {
    return runUntil([] { return *GameManager::isGameStarted; }, seconds);
  }
};

}  // namespace

TEST_F(Title, NewPlayerConsentsAndSignsIn) {
  std::vector<http::Request> read;
  platform::browser = [&](const std::string& address) { read.push_back(http::get(address)); };
  begin();
  for (const auto& [arrow, says] :
       {std::pair("Agree/Read", "No money is taken"), std::pair("Agree1/Read", "internet address")}) {
    tap("Agree", arrow);
    run(0.1f);
    EXPECT_NE(read.back().text().find(says), std::string::npos) << read.back().text();
  }
  tap("Agree", "Agree/Check");
  EXPECT_FALSE(window("Agree").shown("AgreeOK"));
  tap("Agree", "Agree1/Check");
  EXPECT_TRUE(window("Agree").shown("AgreeOK"));
  tap("Agree", "Agree/Check");
  EXPECT_FALSE(window("Agree").shown("AgreeOK")) << "must disappear when the player removes a tick";
  tap("Agree", "Agree/Check");
  tap("Agree", "AgreeOK");
  tap("LoginPopUp", "LoginType/LoginGuest");
  tap("YesOrNoPopup", "Yes");
  ASSERT_TRUE(inLobby());

  for (const auto& bundle : std::filesystem::directory_iterator(files::cacheFolder() / "bundles"))
    EXPECT_FALSE(bundle.path().filename().string().starts_with("atlas+main."))
        << "this atlas comes with the program, so it must not be downloaded";
  const std::string player = FileManager::id;
  useDevice("first");
  begin();
  ASSERT_TRUE(inLobby()) << "must enter without a tap";
  EXPECT_EQ(FileManager::id, player);
}

// Their devices store an id and a key, but no sign-in method.
TEST_F(Title, GuestsOfOlderVersionsKeepTheirAccount) {
  ASSERT_TRUE(signIn());
  const std::string player = FileManager::id;
  preferences::remove("LoginMethod");
  preferences::save();
  useDevice("first");
  begin();
  agree();
  ASSERT_TRUE(inLobby());
  EXPECT_EQ(FileManager::id, player);
}

TEST_F(Title, LinkedAccountOpensOnBothDevices) {
  ASSERT_TRUE(signIn());
  const std::string player = FileManager::id;
  ProcessButton::lobbymenupopup_Setting();
  ProcessButton::diceSetting.find("Btn/Account").get<TouchArea>()->click();
  tap("LoginPopUp", "LoginType/LoginGoogle");
  ASSERT_TRUE(runUntil([] { return ProcessButton::diceSetting.shown("Btn/Account/AccountLinkOk"); }));

  for (const char* device : {"second", "first"}) {
    preferences::save();
    useDevice(device);
    begin();
    agree();
    if (device == std::string("second")) tap("LoginPopUp", "LoginType/LoginGoogle");
    ASSERT_TRUE(inLobby(15)) << device;
    EXPECT_EQ(FileManager::id, player) << device;
  }
}

TEST_F(Title, FailedLinkOnFullDeviceKeepsGuestAccount) {
  ASSERT_TRUE(signIn());
  const std::string player = FileManager::id, olderKey = secret();
  preferences::set("owner_key", olderKey);  // written by an older game; another account on this device may still need it
  preferences::save();
  const auto link = [this] {
    ProcessButton::lobbymenupopup_Setting();
    ProcessButton::diceSetting.find("Btn/Account").get<TouchArea>()->click();
    tap("LoginPopUp", "LoginType/LoginGoogle");
  };
  {
    const FullDevice full;
    link();
    EXPECT_TRUE(runUntil([] { return !window("LoginPopUp").textOf("Message").empty(); }));
    EXPECT_EQ(window("LoginPopUp").textOf("Message"), "This device is full. Make some room and try again.");
  }
  faults.clear();
  useDevice("first");
  begin();
  agree();
  ASSERT_TRUE(inLobby());
  EXPECT_EQ(FileManager::id, player);
  link();
  ASSERT_TRUE(runUntil([] { return ProcessButton::diceSetting.shown("Btn/Account/AccountLinkOk"); }));
  EXPECT_EQ(preferences::getText("owner_key"), olderKey);
}

TEST_F(Title, FailedSignInShowsReasonAndAsksAgain) {
  using identity::Outcome;
  const struct {
    Outcome company;
    std::optional<Outcome> service;
    const char* message;
  } cases[] = {{Outcome::canceled, Outcome::success, "You stopped signing in. Choose how to play."},
               {Outcome::failed, Outcome::success, "Signing in didn't work. Check your internet and try again."},
               {Outcome::success, Outcome::failed, "Signing in didn't work. Check your internet and try again."},
               {Outcome::success, std::nullopt, "Signing in didn't work. Check your internet and try again."}};
  begin();
  agree();
  for (const auto& c : cases) {
    identity::dialogue = [&](const identity::Provider&, identity::Provider::Done done) { done(c.company, "Mira"); };
    identity::outcome = c.service;
    tap("LoginPopUp", "LoginType/LoginFaceBook");
    run(0.1f);
    ASSERT_TRUE(runUntil([] { return bool(window("LoginPopUp")); }, 15)) << c.message;
    EXPECT_EQ(window("LoginPopUp").textOf("Message"), c.message);
    EXPECT_EQ(FirebaseAuthManager::lastMethod(), SignInMethod::None);
  }
  identity::dialogue = [](const identity::Provider&, identity::Provider::Done) {};
  tap("LoginPopUp", "LoginType/LoginGoogle");
  run(10);
  EXPECT_FALSE(window("Title").shown("Indicator")) << "must show no loading sign while the player is typing";
  EXPECT_EQ(SoundManager::playing(), std::vector<std::string>())
      << "must play no music while the company's sign-in window is open";
  EXPECT_TRUE(runUntil([] { return bool(window("LoginPopUp")); }, 301))
      << "the company never answered, so sign-in must time out";
  EXPECT_EQ(SoundManager::playing(), std::vector<std::string>{"BGM_Title"});
}

TEST_F(Title, NewGuestNeedsRoomForKey) {
  begin();
  agree();
  tap("LoginPopUp", "LoginType/LoginGuest");
  {
    const FullDevice full;
    tap("YesOrNoPopup", "Yes");
    run(0.1f);
    ASSERT_TRUE(runUntil([] { return bool(window("LoginPopUp")); }));
    EXPECT_EQ(window("LoginPopUp").textOf("Message"), "This device is full. Make some room and try again.");
  }
  ASSERT_EQ(faults.size(), 1u) << "must be reported once";
  faults.clear();
  tap("LoginPopUp", "LoginType/LoginGuest");
  ASSERT_TRUE(inLobby());
  const std::string player = FileManager::id;
  useDevice("first");
  begin();
  ASSERT_TRUE(inLobby());
  EXPECT_EQ(FileManager::id, player);
}

TEST_F(Title, RefusalHidesLoadingSign) {
  ASSERT_TRUE(signIn());
  preferences::set("sign_key", "somebody else's");
  preferences::save();
  useDevice("first");
  begin();
  agree();
  ASSERT_TRUE(runUntil([] { return bool(window("MessagePopup")); }));
  run(0.1f);
  EXPECT_FALSE(window("Title").shown("Indicator")) << "the loading sign must disappear after the refusal";
}

TEST_F(Title, GuestKeepsAccountAfterLogOut) {
  begin();
  agree();
  tap("LoginPopUp", "LoginType/LoginGuest");
  tap("YesOrNoPopup", "Yes");
  ASSERT_TRUE(inLobby());
  const std::string player = FileManager::id;
  network::deliver = [](const std::string&, const std::string&) { return network::Delivery{.delay = 1000}; };
  NetworkManager::SendGetUserData();
  network::deliver = nullptr;
  FirebaseAuthManager::SignOut();
  ProcessButton::connections.SetupLogout();
  tap("LoginPopUp", "LoginType/LoginGuest");
  ASSERT_TRUE(runUntil([&] { return bool(window("SelectServer")); }));
  EXPECT_FALSE(inLobby(1.5f)) << "a late answer to the previous session must not start the game";
  tap("SelectServer", "CurrentServer/ButtonEnterServer");
  ASSERT_TRUE(inLobby());
  EXPECT_EQ(FileManager::id, player);
}

TEST_F(Title, ChoosingUnrecommendedServerShowsWarning) {
  const std::string files = server->url() + "/patch";
  RecordedServer two([=](const wire::Form& form) {
    const std::string& type = form.at("type");
    return type == "3"    ? "3,True,1*0*," + files + "|109,,server1#Alpha$109,,server2#Beta$"
           : type == "14" ? "14,True,somebody"
                          : type + ",True";
  });
  NetworkManager::koreaServer = two.url();
  TitleManager::open({.server = "http://no.files.here", .isOnDevice = true});
  agree();
  tap("LoginPopUp", "LoginType/LoginGuest");
  tap("YesOrNoPopup", "Yes");
  tap("SelectServer", "CurrentServer/ButtonChangeServer");
  run(4);
  const Node page = window("SelectServer"), list = page.find("AnotherServer/ScrollView/Grid");
  ASSERT_EQ(list.childCount(), 2);
  EXPECT_TRUE(list.child(0).shown("Mycharacterobj"));
  EXPECT_TRUE(list.child(1).shown("Recommend"));
  list.child(1).get<TouchArea>()->click();
  EXPECT_FALSE(window("MessagePopup"));
  list.child(0).get<TouchArea>()->click();
  EXPECT_TRUE(window("MessagePopup"));
  EXPECT_EQ(page.textOf("CurrentServer/ServerName"), "Current server: Alpha");
  EXPECT_FALSE(Patch::progress());
  tap("SelectServer", "CurrentServer/ButtonEnterServer");
  EXPECT_TRUE(runUntil([] { return Patch::progress().has_value(); }))
      << "the download must use the host that the server list names";
}
