// Requests and answers, byte for byte.
#include "ui/requests.h"
#include <SDL_stdinc.h>

#include "engine/clock.h"
#include "engine/display.h"
#include "engine/network.h"
#include "engine/preferences.h"
#include "engine/state.h"
#include "engine/touch.h"
#include "net/answers.h"
#include "online.h"
#include "recorded_server.h"
#include "ui/message_box.h"
#include "ui/screens.h"

using wire::PACKETTYPE;

namespace {

struct Requests : Online {
  std::function<std::string(const wire::Form&)> answer = [](const wire::Form& form) { return form.at("type") + ",True"; };
  std::unique_ptr<RecordedServer> recorded;

  void startServer() override {
    recorded = std::make_unique<RecordedServer>([this](const wire::Form& form) { return answer(form); });
    NetworkManager::koreaServer = recorded->url();
    FileManager::id = "u1";
    NetworkManager::authKey = "key";
  }
  void post(PACKETTYPE type, const std::string& data) {
    NetworkManager::SendPacket(type, data, true);
    run(0.1f);
  }
  static Node popup() { return root().findOptional("UI/base/MessagePopup(Clone)"); }
  static Node indicator() { return root().findOptional("UI/base/Indicator(Clone)"); }
};

}  // namespace

TEST_F(Requests, ArePostedAsForms) {
  ProcessButton::sendInBackground(wire::Totalpacket_type::SetlobbyChat, "9");
  run(0.1f);
  NetworkManager::SendPacketLoginServer(PACKETTYPE::PT_GuestLogin, "");
  GameManager::leaveAccount();  // must not cancel the pending request
  run(0.1f);
  const std::string version = wire::version;
  EXPECT_EQ(recorded->bodies(),
            (std::vector{"User=u1&authkey=key&clientVersion=1.0.26&data=99%2C9%2C%2C&type=13&version=" + version,
                         "User=u1&clientVersion=1.0.26&data=0&type=14&version=" + version}));
}

TEST_F(Requests, DoubleTapSendsOneRequest) {
  for (const char* data : {"59,1,,", "59,1,,", "56,1#,1#,", "56,2#,1#,"})
    NetworkManager::SendPacket(PACKETTYPE::PT_Totalpacket, data, true);
  run(0.2f);
  EXPECT_EQ(recorded->bodies().size(), 3);
  post(PACKETTYPE::PT_Totalpacket, "59,1,,");
  EXPECT_EQ(recorded->bodies().size(), 4);
  for (const char* data : {"0", "1"}) NetworkManager::SendPacketLoginServer(PACKETTYPE::PT_GuestLogin, data);
  run(0.2f);
  EXPECT_EQ(recorded->bodies().size(), 5) << "must send only one request, as two would create two accounts";
  for (int i = 0; i < 2; ++i) {
    NetworkManager::SendServerlog("the same line");
    ProcessButton::sendInBackground(wire::Totalpacket_type::questClear, 28, 3);
  }
  run(0.2f);
  EXPECT_EQ(recorded->bodies().size(), 9) << "must send equal reports, as two dice may reach three stars at once";
}

TEST_F(Requests, IndicatorShowsWhileWaiting) {
  for (int i = 0; i < 3; ++i) NetworkManager::SetIndicator(true);
  EXPECT_TRUE(indicator().shown());
  for (int i = 0; i < 4; ++i) {
    EXPECT_TRUE(i >= 3 || indicator().shown());
    NetworkManager::SetIndicator(false);
  }
  EXPECT_FALSE(indicator().shown());
  NetworkManager::SetIndicator(true);
  run(0.2f);
  EXPECT_EQ(indicator().alpha(), 0) << "it must not flash at each quick request";
  run(0.5f);
  EXPECT_EQ(indicator().alpha(), 1);
  NetworkManager::SetIndicator(false);
  EXPECT_FALSE(indicator().shown());
}

TEST_F(Requests, RecordsAreHandledBeforeHeader) {
  static std::vector<std::string> order;
  order.clear();
  static const GameManager::Replies replies{{wire::Totalpacket_type::None, [](const GameManager::Reply& reply) {
                                               order.push_back(reply.text(3) + playerinfo::Data_string[0]);
                                             }}};
  answer = [](const wire::Form&) { return "13,True,0,hello |1,0,Mira$0,0,98500$\rignored"; };
  post(PACKETTYPE::PT_Totalpacket, "0,,,");
  EXPECT_EQ(order, std::vector<std::string>{"hello Mira"});
  EXPECT_EQ(playerinfo::Data_int[0], 98500);
}

TEST_F(Requests, AllRegisteredHandlersRun) {
  static std::string calls;
  static const GameManager::Replies replies{{wire::Totalpacket_type::None, [](const GameManager::Reply&) { calls += "r"; }}};
  static const GameManager::OnSuccess successes{
      {wire::Totalpacket_type::None, [](const GameManager::Reply&) { calls += "s"; }}};
  static const GameManager::Records records{{wire::BT_::UpdateStore, [](const GameManager::Record&) { calls += "1"; }},
                                            {wire::BT_::UpdateStore, [](const GameManager::Record&) { calls += "2"; }}};
  const std::string store = std::to_string(int(wire::BT_::UpdateStore));
  GameManager::ReceiveSereverData("13,True,0|" + store + ",,$");
  GameManager::ReceiveSereverData("13,False,0");
  EXPECT_EQ(calls, "12rsr");
}

TEST_F(Requests, ExplainsBansAndDifferentVersions) {
  const struct {
    const char *answer, *title, *text;
  } cases[] = {{"4,True|103,Blocked,0#0#0#Until Monday.$", "Blocked", "Until Monday."},
               {"4,True|176,GM_BELL,0#0#0#GM_TEXT_REJECT#$", "Notice", nullptr},
               {"versionerror\r\n", "Connection", "Game and server have different versions. Please update the older one."}};
  for (const auto& c : cases) {
    answer = [&](const wire::Form&) { return c.answer; };
    post(PACKETTYPE::PT_checktime, "1");
    EXPECT_EQ(popup().textOf("ResultMessage"), c.title);
    if (c.text) EXPECT_EQ(popup().textOf("Message2"), c.text);
    const size_t before = recorded->bodies().size();
    post(PACKETTYPE::PT_checktime, "2");
    EXPECT_EQ(recorded->bodies().size(), before) << "must not send more requests to this server";
    destroy(popup());
  }
}

// A newer server rejects the results of battles. They must wait on the device until the game is updated.
TEST_F(Requests, ResultsWaitForGameUpdate) {
  answer = [](const wire::Form&) { return "versionerror\r\n"; };
  int kills = 0;
  const auto report = [&] {
    ProcessButton::sendInBackground(wire::Totalpacket_type::killmonster, 1, ++kills);
    run(0.2f);
  };
  using enum ProcessButton::UI_STATE;
  for (const auto& [screen, isShown] : {std::pair(battle_single, false), {battle_pvp, true}, {lobby, true}}) {
    destroy(popup());
    ProcessButton::curUIState = screen;
    report();
    EXPECT_EQ(bool(popup()), isShown) << "must show the message except in a local battle, which can continue";
  }
  report();
  EXPECT_EQ(recorded->bodies().size(), 3) << "must not send more requests to this server";
  const std::string kept = preferences::getText("Unsentu1");
  for (; kills > 0; --kills) EXPECT_NE(kept.find(formatText(",1,{0},", kills)), std::string::npos) << kept;
}

TEST_F(Requests, BanClosesGame) {
  answer = [](const wire::Form&) { return "4,True|103,Blocked,0#0#0#Until Monday.$"; };
  SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
  Display::open("test", 72, 128);
  post(PACKETTYPE::PT_checktime, "1");
  popup().find("BtnClose").get<TouchArea>()->click();
  Display::draw();  // shows the last frame
  EXPECT_FALSE(Display::handleEvents());
  Display::close();
}

// Results of battles are sent until they arrive. A purchase is tried twice; then the player decides. Later the game asks
// whether the purchase went through, and reloads the account.
TEST_F(Requests, ResultsAreResentUntilTheyArrive) {
  static int failures = 0, bought = 0;
  static const GameManager::Replies replies{
      {wire::Totalpacket_type::buydice, [](const GameManager::Reply& reply) { ++(reply.success ? bought : failures); }}};
  std::atomic<bool> broken = true;
  answer = [&](const wire::Form& form) {
    const std::string& type = form.at("type");
    if (broken) return std::string();
    if (type == "1") return "1,True|7" + std::string(16, '|');
    return type + (form.at("data").starts_with("1,") ? ",True,1" : ",True");
  };
  GameManager::isGameStarted = true;
  post(PACKETTYPE::PT_Totalpacket, "5,0#7,,Ember");
  post(PACKETTYPE::PT_Totalpacket, "1,1,,");
  EXPECT_EQ(failures, 1) << "the screen must stop waiting";
  EXPECT_FALSE(indicator().shown());
  EXPECT_EQ(faults.size(), 2);
  faults.clear();
  broken = false;
  run(4);
  const auto sent = recorded->bodies();
  ASSERT_EQ(sent.size(), 7);
  EXPECT_NE(sent[0].find("once="), std::string::npos) << "the server must be able to recognise a repeated request";
  EXPECT_EQ(sent[1], sent[0]);
  EXPECT_EQ(sent[4], sent[0]);
  EXPECT_EQ(sent[3], sent[2]);
  const auto requestId = [](const std::string& body) { return body.substr(body.find("&once=")); };
  EXPECT_EQ(requestId(sent[5]), requestId(sent[2])) << "must ask for the result of the same purchase, not buy again";
  EXPECT_NE(sent[5].find("givenUp=1"), std::string::npos);
  EXPECT_EQ(bought, 1);
  EXPECT_NE(sent[6].find("type=1&"), std::string::npos);
  EXPECT_EQ(playerinfo::Data_int[0], 7);
  run(4);
  EXPECT_EQ(recorded->bodies().size(), 7);
}

// Both requests run in the background. The server must not count a repeated report twice.
TEST_F(Requests, BackgroundRequestsFailSilently) {
  std::atomic<bool> broken = true;
  answer = [&](const wire::Form& form) {
    return broken ? "" : form.at("type") + ",True" + (form.at("type") == "1" ? std::string(17, '|') : "");
  };
  GameManager::isGameStarted = true;
  ProcessButton::sendInBackground(wire::Totalpacket_type::questClear, 28, 3);
  run(0.1f);
  NetworkManager::SendGetUserData();
  run(0.1f);
  EXPECT_FALSE(popup());
  faults.clear();
  broken = false;
  run(4);
  const auto sent = recorded->bodies();
  EXPECT_NE(sent[0].find("once="), std::string::npos);
  EXPECT_EQ(std::ranges::count(sent, sent[0]), 3) << "must be repeated until it arrives";
}

// The first request after midnight is usually a time check, and its answer brings the new day's quests and goods. If it gets
// lost, the account must be reloaded.
TEST_F(Requests, LostTimeCheckReloadsAccount) {
  std::atomic<bool> broken = true;
  answer = [&](const wire::Form& form) {
    return broken ? "" : form.at("type") + ",True" + (form.at("type") == "1" ? "|7" + std::string(16, '|') : "");
  };
  GameManager::isGameStarted = true;
  NetworkManager::SendPacket(PACKETTYPE::PT_checktime, "1", false);
  run(0.1f);
  faults.clear();
  broken = false;
  ProcessButton::sendInBackground(wire::Totalpacket_type::noticemessage);
  run(0.1f);
  EXPECT_EQ(playerinfo::Data_int[0], 7);
}

// The same player has a separate account on each server.
TEST_F(Requests, UnsentResultsAreSentAtNextStart) {
  std::atomic<bool> broken = true;
  answer = [&](const wire::Form& form) { return broken ? std::string() : form.at("type") + ",True"; };
  const auto start = [](const std::string& account) {
    resetState(Lifetime::run);
    preferences::reload();
    NetworkManager::authKey = "key";
    playerinfo::Data_string[playerinfo::ST_characterdata_string::createtime] = account;
  };
  const std::string own = "2026-01-01 10:00:00", noAccount;  // older games didn't store an account's name
  for (const std::string& account : {own, noAccount}) {
    start(account);
    broken = true;
    ProcessButton::sendInBackground(wire::Totalpacket_type::killmonster, 1, 20);
    run(1);
    const auto before = recorded->bodies();
    broken = false;
    if (account == own) {
      start("2026-01-02 10:00:00");
      GameManager::onGameStart.run();
      run(1);
      EXPECT_EQ(recorded->bodies(), before) << "must not go to another server";
    }
    start(own);
    for (int i = 0; i < 2; ++i) {
      GameManager::onGameStart.run();
      run(1);
      EXPECT_EQ(recorded->bodies().size(), before.size() + 1) << "must be sent only until it has arrived";
      EXPECT_EQ(recorded->bodies().back(), before.back()) << "the server must be able to recognise the repeated report";
    }
  }
  faults.clear();  // the test has no lobby, which onGameStart looks for
}

TEST_F(Requests, PurchaseAppearsAfterReconnect) {
  std::atomic<bool> broken = true;
  answer = [&](const wire::Form& form) {
    return broken ? "" : form.at("type") == "1" ? "1,True|7" + std::string(16, '|') : form.at("type") + ",True";
  };
  GameManager::isGameStarted = true;
  post(PACKETTYPE::PT_Totalpacket, "11,41,1,");
  run(4);
  const auto sent = recorded->bodies();
  EXPECT_EQ(sent.size(), 3);
  EXPECT_NE(sent.back().find("givenUp=1"), std::string::npos);
  faults.clear();
  broken = false;
  run(4);
  EXPECT_EQ(playerinfo::Data_int[0], 7);
  EXPECT_EQ(recorded->bodies().size(), 5);
}

// A second try after a failure must not pay twice.
TEST_F(Requests, RetryDoesNotPayTwice) {
  std::atomic<bool> broken = true;
  answer = [&](const wire::Form& form) {
    return broken ? "" : form.at("type") == "1" ? "1,True|7" + std::string(16, '|') : form.at("type") + ",True";
  };
  GameManager::isGameStarted = true;
  post(PACKETTYPE::PT_Totalpacket, "11,41,1,");
  faults.clear();
  broken = false;
  for (int i = 0; i < 2; ++i) post(PACKETTYPE::PT_Totalpacket, "11,41,1,");
  const auto sent = recorded->bodies();
  EXPECT_EQ(std::ranges::count(sent, sent[0]), 3) << "the third tap must count as a new purchase";
}

// Each answer holds the account's state at its own time, and answers may arrive in the wrong order.
TEST_F(Requests, NewestAnswerWins) {
  std::atomic<int> count = 0;
  answer = [&](const wire::Form& form) -> std::string {
    const std::string now = std::to_string(++count);
    return wire::withSequenceNumber(
        form.at("type") == "1" ? "1,True|" + now + std::string(16, '|') : "13,True,0|0,0," + now + "$", count);
  };
  network::deliver = [](const std::string&, const std::string& form) {
    return network::Delivery{.delay = form.find("late") == form.npos ? 0 : 500};
  };
  GameManager::isGameStarted = true;
  const auto ask = [](const char* data) { NetworkManager::SendPacket(PACKETTYPE::PT_Totalpacket, data, true); };
  const auto gold = [] { return playerinfo::Data_int[0]; };

  ask("0,late");
  run(0.1f);
  ask("0,1");
  run(0.1f);
  EXPECT_EQ(gold(), 2);
  ProcessButton::curUIState = ProcessButton::UI_STATE::battle_single;
  run(1);
  EXPECT_EQ(gold(), 1);
  ProcessButton::curUIState = ProcessButton::UI_STATE::lobby;
  run(0.1f);
  EXPECT_EQ(gold(), 3) << "the account must be reloaded after the battle";

  NetworkManager::SendPacket(PACKETTYPE::PT_GET_USERDATA, "late", false);
  run(0.1f);
  ask("0,2");
  run(0.1f);
  EXPECT_EQ(gold(), 5);
  runUntil([&] { return gold() != 5; }, 1);
  EXPECT_EQ(gold(), 6) << "the older account must be ignored";

  count = 0;
  ask("0,3");
  run(1);
  EXPECT_EQ(gold(), 1) << "must accept a lower number, as a restarted server counts from 1 again";
  EXPECT_EQ(count, 1);
  network::deliver = nullptr;
}

// A restarted server doesn't know old session keys. The game must sign in again without disturbing the player.
TEST_F(Requests, RejectedRequestsAreResentWithNewKey) {
  static std::vector<bool> answers;
  answers.clear();
  static const GameManager::Replies replies{
      {wire::Totalpacket_type::saleReset, [](const GameManager::Reply& reply) { answers.push_back(reply.success); }}};
  // The server restarts once during the first request, and twice during the second one, which must arrive.
  answer = [keys = 0](const wire::Form& form) mutable -> std::string {
    if (form.at("type") == "1") return formatText("1,True|7|||||{0}|||||||||||", ++keys);
    const std::string& data = form.at("data");
    if (!data.starts_with("15,")) return form.at("type") + ",True";
    const int firstValidKey = data == "15,1,," ? 1 : 3;
    return readInt(form.at("authkey")).value_or(0) >= firstValidKey ? "13,True,15" : "13,False,15|110,,$";
  };
  GameManager::isGameStarted = true;
  post(PACKETTYPE::PT_Totalpacket, "15,1,,");
  EXPECT_TRUE(runUntil([] { return answers.size() == 1; }));
  static const NetworkManager::MustArrive mustArrive{wire::Totalpacket_type::saleReset};
  post(PACKETTYPE::PT_Totalpacket, "15,2,,");
  EXPECT_TRUE(runUntil([] { return answers.size() == 2; }));
  EXPECT_EQ(answers, std::vector({true, true}));
}
