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
std::string withoutRandomValues(std::string_view text) {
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

struct Rooms::Player::Receiver final : server::Outlet {
  explicit Receiver(std::string& received) : received(received) {}
  void send(std::string_view frame) override {
    wire::FrameReader frames;
    frames.add(frame);
    for (const std::string& text : wire::ReceivedTexts().read(frames.next().value()))
      addItem(received, ' ', withoutRandomValues(text));
  }
  void disconnect() override { open = false; }
  std::string& received;
  bool open = true;
};

Rooms::Player::Player(server::World& world, std::string id) : id(std::move(id)), world(world) {
  for (const auto channel : {Channel::battle, Channel::chat, Channel::match}) connect(channel);
}
Rooms::Player::~Player() = default;

void Rooms::Player::connect(Channel channel) {
  auto receiver = std::make_unique<Receiver>(received);
  world.onConnected(channel, id, *receiver);
  if (receivers[channel]) disconnect(channel);  // the old connection ends only now
  receivers[channel] = std::move(receiver);
}
void Rooms::Player::disconnect(Channel channel) {
  if (world.connections.close(channel, id, *receivers.at(channel))) world.onDisconnected(channel, id);
}
bool Rooms::Player::connected(Channel channel) const { return receivers.at(channel)->open; }

std::string Rooms::Player::send(const std::string& command, Channel channel) {
  server::receive(world, channel, {.user = id, .text = command});
  return receive();
}
std::string Rooms::Player::receive() { return std::exchange(received, ""); }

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
      server::receive(*world, Channel::battle, {.user = {line.who}, .text = line.text});
    else wait(parseFloat(line.text));
    EXPECT_EQ(a->receive(), line.a) << line.who << " sends " << line.text << ": messages to A";
    EXPECT_EQ(b->receive(), line.b == "=" ? line.a : line.b) << line.who << " sends " << line.text << ": messages to B";
  }
}

const std::string setUp = "1|1|2|1|3|1|4|1|5|1|135|9|9|9|9|9|9|9|9|9|name|1200|1|5|0||0_1_0_0_0|1500|9|9|9|9|64|0_0|####";

void Rooms::begin(int mode) {
  for (Player* player : {a.get(), b.get()}) player->send(mode == 1 ? "1,5|1500|1200|0" : "18,5|1500|1200|0", Channel::match);
  const auto both = [&](const std::string& command) {
    for (Player* player : {a.get(), b.get()}) player->send(command);
  };
  both(formatText("37,{0}|{1}|the other", mode, world->roomOf(a->id)->number));
  both((mode == 1 ? "2," : "19,") + setUp);
  both("28,");
  wait(3);
  both("44,");
  both("51,");
  both("52,");
  for (Player* player : {a.get(), b.get()}) player->receive();
}

void Rooms::clearStages(int stages) {
  for (int stage = 0; stage < stages; ++stage) {
    wait(11);
    for (const char* report : {"23,", "44,"})
      for (Player* player : {a.get(), b.get()}) player->send(report);
  }
}
