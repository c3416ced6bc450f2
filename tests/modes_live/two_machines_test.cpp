// Two games in separate processes play the same battle in a room of the server. Both must see the same state at each tick.
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include "battle/base/object_pool.h"
#include "battle/modes_live/live_battle.h"
#include "engine/format.h"
#include "engine/tree.h"
#include "server/battle_room.h"
#include "server/message.h"
#include "server/world.h"
#include "tests/modes_live/accounts.h"
#include "tests/modes_local/local_battle_test.h"
#include "wire/received_texts.h"

namespace {

using server::Channel;
using Texts = std::vector<std::string>;

void write(int socket, const Texts& texts) {
  std::string all;
  for (const std::string& text : texts) all += text + '\0';
  const size_t size = all.size();
  all.insert(0, reinterpret_cast<const char*>(&size), sizeof size);
  for (std::string_view left = all; !left.empty();)
    left.remove_prefix(size_t(std::max<ssize_t>(::write(socket, left.data(), left.size()), 0)));
}

std::optional<Texts> read(int socket) {
  const auto take = [socket](char* to, size_t size) {
    for (ssize_t got; size; to += got, size -= size_t(got))
      if ((got = ::read(socket, to, size)) <= 0) return false;
    return true;
  };
  size_t size;
  if (!take(reinterpret_cast<char*>(&size), sizeof size)) return {};
  std::string all(size, '\0');
  if (!take(all.data(), size)) return {};
  Texts texts;
  for (const auto text : split(all, '\0')) texts.emplace_back(text);
  texts.pop_back();
  return texts;
}

// Describes the battle's state, player A's side first. Omits SP and levels, which change on the payer's machine first.
std::string state() {
  const auto live = LiveBattle::running();
  const auto battle = BattleManager::instance;
  if (!live || battle->randCountList().empty()) return "";
  std::string text = formatText("{0} wave, {1} seconds", monstergenerate::instance->WaveCount, battle->TotalTime);
  for (const std::string user : {"A", "B"}) {
    const player& side = *live->GetPlayer(user);
    text += formatText("\n{0} {1}:", user, side.hp);
    for (const auto& die : side.dice())
      text += formatText(" {0}:{1}*{2} since {3}", die->tileindex, die->id, die->stargrade, die->missiletiime);
    std::map<int, int64_t> monsters;
    for (const auto& monster : monstergenerate::instance->monsterPool(side.isme))
      if (monster && monster.node().shown()) monsters[monster->indexid] = monster->hp;
    text += "\n  monsters";
    for (const auto& [serial, hp] : monsters) text += formatText(" {0}={1}", serial, hp);
    text += "\n  draws";
    for (int slot = 0; slot < 36; ++slot)
      text += " " + std::to_string(battle->randCountList()[size_t(side.isme ? slot : slot + 36)]);
  }
  return text + formatText("\n{0} {1}", battle->randCountList()[72], battle->randCountList()[73]);
}

// Runs one of the two games. For each tick it receives messages, and answers with its state and the texts that it sends,
// each with its channel's number in front. If `room` is given, the game reconnects to the battle there.
[[noreturn]] void play(int socket, const std::string& id, const std::array<int, 5>& deck, std::string room) {
  LocalBattles game;
  makeAccount({deck});
  for (auto& [key, die] : playerinfo::inventory_Dice) die[wire::ST_Inventory_Dice::criticalDamage] = id == "A" ? "9" : "0";
  FileManager::id = id;
  playerinfo::Data_string[ST_characterdata_string::runePlaneData] = "0#1#2#0#0#0*0#1#2#0#0#0*0#1#2#0#0#0";
  GameManager::bUserAIMode = false;
  ruleRandom = Random(uint64_t(id[0]));
  Texts answer;
  ProcessButton::connections = {
      .SendPacket =
          [](auto, const std::string& data, bool awaited) {
            if (awaited) logs::error("a request during a battle must not show the waiting indicator: " + data);
          },
      .SendServerTCP = [&](const std::string& text, int channel) { answer.push_back(std::to_string(channel) + text); },
      .SendServerlog = [](auto...) {},
      .isConnected = [](int) { return true; }};
  logs::setSink([&](logs::Level level, std::string_view text) {
    if (level == logs::Level::error) answer.push_back("!" + id + ": " + std::string(text));
  });
  mainScene::open();
  Loop::tick();
  while (const auto received = read(socket)) {
    answer.assign(1, "");
    if (!room.empty())
      ProcessButton::SendServerTCP(wire::Totalpacket_type_battle::pt_ReconnectPVPRoom,
                                   LiveBattle::ownSetUp(std::exchange(room, ""), "A"));
    for (const std::string& text : *received) guarded("text", text, [&] { GameManager::ParsePacket(text); });
    Loop::tick();
    if (const auto battle = LiveBattle::running(); battle && BattleManager::instance->isRuneSpawnComplete) {
      battle->my_player_me->Battle_Auto();
      for (int slot = 0; slot < 5; ++slot)
        if (monstergenerate::instance->IsMonsterInField(true))
          battle->onbutton(true, BattleMode::Button::deck_character_levelup, slot, true, true);
    }
    answer[0] = state();
    write(socket, answer);
  }
  _exit(0);
}

struct Machine : server::Outlet {
  const std::string id;
  int socket = 0;
  pid_t process = 0;
  Texts received;
  int textsPerTick = 100;

  Machine(const std::string& id, const std::array<int, 5>& deck, const std::string& room = "") : id(id) {
    int pair[2];
    if (socketpair(AF_UNIX, SOCK_STREAM, 0, pair)) throw std::runtime_error("no sockets");
    if ((process = fork()) == 0) {
      close(pair[0]);
      play(pair[1], id, deck, room);
    }
    close(pair[1]);
    socket = pair[0];
  }
  virtual ~Machine() {
    close(socket);
    waitpid(process, nullptr, 0);
  }
  void send(std::string_view frame) override {
    wire::FrameReader frames;
    frames.add(frame);
    for (const std::string& text : wire::ReceivedTexts().read(frames.next().value())) received.push_back(text);
  }
  void disconnect() override {}
};

struct TwoMachines : testing::TestWithParam<int> {  // the parameter: 1 for a duel, 2 for co-op
  static constexpr std::array deckOfB{29, 12, 63, 77, 37};
  Machine a{"A", {76, 40, GetParam() == 1 ? 18 : 8, 43, 47}}, b{"B", deckOfB};
  int64_t ticks = 0;
  const std::function<int64_t()> now = [this] { return 1'000'000 + ticks * 1000 / 60; };
  const std::filesystem::path folder = std::filesystem::temp_directory_path();
  server::World world{server::Content(files::shippedFolder() / "data"), server::Accounts(folder / "two_machines.db"), now,
                      now, "127.0.0.1"};

  void sendToServer(const Machine& who, const std::string& text, Channel channel) {
    server::receive(world, channel, {.user = who.id, .text = text});
  }

  // Lets both players search for a battle and enter their room.
  void SetUp() override {
    world.random.seed(1);
    for (const char* player : {"A", "B"}) createAccount(world, player, "#######1");  // a mastery that pays SP for merges
    for (Machine* machine : {&a, &b})
      for (const auto channel : {Channel::battle, Channel::chat, Channel::match})
        world.connections.open(channel, machine->id, *machine);
    for (const Machine& machine : {std::cref(a), std::cref(b)})
      sendToServer(machine, GetParam() == 1 ? "1,5|1500|1200|0" : "18,5|1500|1200|0", Channel::match);
    a.received = b.received = {};
    for (const Machine& machine : {std::cref(a), std::cref(b)})
      sendToServer(machine, formatText("37,{0}|{1}|other", GetParam(), world.rooms.begin()->second->number),
                   Channel::battle);
  }
  // Returns the state that a machine reports for this tick, and passes its texts on to the server.
  std::string answerOf(Machine& machine) {
    const Texts answer = read(machine.socket).value();
    for (const std::string& text : std::span(answer).subspan(1))
      if (text[0] == '!') ADD_FAILURE() << text;
      else sendToServer(machine, text.substr(1), Channel(text[0] - '0'));
    return answer[0];
  }
  std::pair<std::string, std::string> tickBoth(Machine& other) {
    if (++ticks % 6 == 0) world.tick();
    for (Machine* machine : {&a, &other}) {
      Texts& received = machine->received;
      const auto end = received.begin() + std::min<ptrdiff_t>(std::ssize(received), machine->textsPerTick);
      write(machine->socket, {received.begin(), end});
      received.erase(received.begin(), end);
    }
    const std::string ofA = answerOf(a);
    return {ofA, answerOf(other)};
  }
  // Compares the states of both machines at the same battle time, which one of them may reach some ticks later.
  void playAndCompare(Machine& other, int seconds) {
    std::array<std::map<std::string, std::string>, 2> seen;  // by battle time
    int sameStates = 0;
    for (int i = 0; i < 60 * seconds; ++i) {
      const auto [ofA, ofB] = tickBoth(other);
      for (const bool isB : {false, true}) {
        const std::string& state = isB ? ofB : ofA;
        const std::string time(split(state, '\n')[0]);
        if (!seen[isB].insert_or_assign(time, state).second || !seen[!isB].contains(time)) continue;
        ASSERT_EQ(seen[0][time], seen[1][time]) << "after " << ticks << " ticks; both last agreed on\n" << before;
        before = state;
        ++sameStates;
      }
    }
    EXPECT_GT(sameStates, 50 * seconds);
  }
  std::string before;  // the last state that both machines agreed on
};

TEST_P(TwoMachines, SeeTheSameBattle) {
  playAndCompare(b, 130);
  EXPECT_GE(parseInt(split(before, ' ')[0]), 2) << before;
  EXPECT_NE(before.find("*2"), before.npos) << "no dice were merged: " << before;
}

TEST_P(TwoMachines, SeeTheSameBattleAfterAReconnect) {
  playAndCompare(b, 52);
  world.connections.close(Channel::battle, b.id, b);
  world.onDisconnected(Channel::battle, b.id);
  tickBoth(b);
  Machine again{b.id, deckOfB, std::to_string(world.rooms.begin()->second->number)};
  for (const auto channel : {Channel::battle, Channel::chat, Channel::match})
    world.connections.open(channel, again.id, again);
  again.textsPerTick = 1;  // messages that were sent together may arrive one by one
  for (int i = 0; i < 400; ++i) tickBoth(again);
  playAndCompare(again, 30);
}

// A machine that has waited for the other one sees everything a little later, but the same.
TEST_P(TwoMachines, SeeTheSameBattleAfterOneHasWaited) {
  playAndCompare(b, 20);
  world.connections.send(Channel::battle, b.id, server::Batch().add(wire::BT_battle::streamdataTotalTime, "", "0.3"));
  playAndCompare(b, 60);
}

INSTANTIATE_TEST_SUITE_P(Live, TwoMachines, testing::Values(1, 2));

}  // namespace
