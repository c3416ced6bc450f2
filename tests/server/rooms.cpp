#include "rooms.h"

#include <unistd.h>

#include "engine/format.h"
#include "game.h"
#include "server/battle_room.h"
#include "server/request.h"
#include "wire/owner.h"
#include "wire/received_texts.h"

using server::Channel;

namespace {

// Replaces random values by "?".
std::string withoutChance(std::string_view text) {
  std::string result(text.substr(0, text.find('*') + 1));
  for (const auto message : split(text.substr(result.size()), '$')) {
    if (message.empty()) continue;
    const int type = parseInt(message.substr(0, message.find(',')));
    std::string known(message);
    const auto hide = [&](size_t begin, size_t end) { known.replace(begin, end - begin, "?"); };
    if (type == 2 || type == 6) hide(known.rfind('|') + 1, known.size());
    if (const size_t slot = known.find('|') + 1; type == 2 && known[slot] != '-') hide(slot, slot + 1);
    if (type == 19 || type == 51) hide(known.find(",,") + 2, known.find('|'));
    result += known + "$";
  }
  return result;
}

}  // namespace

struct Rooms::Player::Ear final : server::Outlet {
  explicit Ear(std::string& heard) : heard(heard) {}
  void send(std::string_view frame) override {
    wire::FrameReader frames;
    frames.add(frame);
    for (const std::string& text : wire::ReceivedTexts().read(frames.next().value()))
      addItem(heard, ' ', withoutChance(text));
  }
  void disconnect() override { open = false; }
  std::string& heard;
  bool open = true;
};

Rooms::Player::Player(server::World& world, std::string id) : id(std::move(id)), world(world) {
  for (const auto channel : {Channel::battle, Channel::chat, Channel::match}) connect(channel);
}
Rooms::Player::~Player() = default;

void Rooms::Player::connect(Channel channel) {
  auto ear = std::make_unique<Ear>(heard);
  world.onConnected(channel, id, *ear);
  ears[channel] = std::move(ear);
}
void Rooms::Player::disconnect(Channel channel) {
  if (world.connections.close(channel, id, *ears.at(channel))) world.onDisconnected(channel, id);
}
bool Rooms::Player::connected(Channel channel) const { return ears.at(channel)->open; }

std::string Rooms::Player::say(const std::string& command, Channel channel) {
  server::receive(world, channel, {.user = id, .text = command});
  return hear();
}
std::string Rooms::Player::hear() { return std::exchange(heard, ""); }

std::string Rooms::Player::post(int type, const std::string& data) {
  return server::answer(world, {{"User", id},
                                {"authkey", world.sessionKeyOf(id)},
                                {"version", wire::version},
                                {"signature", wire::signedFor(world.address, id)},
                                {"type", std::to_string(type)},
                                {"data", named(data)}});
}

Rooms::Rooms() : folder(std::filesystem::temp_directory_path() / ("rooms_test_" + std::to_string(getpid()))) {
  writeTables(folder);
  const auto now = [this] { return time; };
  world.reset(new server::World{server::Content(folder), server::Accounts(folder / "accounts.db"), now, now, "127.0.0.1"});
  a = std::make_unique<Player>(*world, "A");
  b = std::make_unique<Player>(*world, "B");
  for (Player* player : {a.get(), b.get()}) {
    player->post(1, "0");  // creates the account
    player->post(6, "Player" + player->id);
  }
}
Rooms::~Rooms() { std::filesystem::remove_all(folder); }

void Rooms::wait(double seconds) {
  for (const int64_t end = time + int64_t(seconds * 1000); time < end; time += 100) world->tick();
}

void Rooms::play(const std::vector<Line>& script) {
  for (const Line& line : script) {
    if (line.who == 'A' || line.who == 'B')
      server::receive(*world, Channel::battle, {.user = {line.who}, .text = line.says});
    else wait(parseFloat(line.says));
    EXPECT_EQ(a->hear(), line.a) << line.who << " says " << line.says << ", A hears";
    EXPECT_EQ(b->hear(), line.b == "=" ? line.a : line.b) << line.who << " says " << line.says << ", B hears";
  }
}

const std::string setUp = "1|1|2|1|3|1|4|1|5|1|135|9|9|9|9|9|9|9|9|9|name|1200|1|5|0||0_1_0_0_0|1500|9|9|9|9|64|0_0|####";

void Rooms::begin(int mode) {
  for (Player* player : {a.get(), b.get()}) player->say(mode == 1 ? "1,5|1500|1200|0" : "18,5|1500|1200|0", Channel::match);
  const auto both = [&](const std::string& command) {
    for (Player* player : {a.get(), b.get()}) player->say(command);
  };
  both(formatText("37,{0}|{1}|the other", mode, world->roomOf(a->id)->number));
  both((mode == 1 ? "2," : "19,") + setUp);
  both("28,");
  wait(3);
  both("44,");
  both("51,");
  both("52,");
  for (Player* player : {a.get(), b.get()}) player->hear();
}

void Rooms::clearStages(int stages) {
  for (int stage = 0; stage < stages; ++stage) {
    wait(11);
    for (const char* report : {"23,", "44,"})
      for (Player* player : {a.get(), b.get()}) player->say(report);
  }
}
