// TCP connections: messages for battles, the chat and matchmaking.
#include "message.h"
#include "socket_connection.h"
#include "wire/frame.h"

namespace server {
namespace {

class PlayerConnection : public Connection, private Outlet {
 public:
  PlayerConnection(Socket socket, World& world, Channel channel) : Connection(std::move(socket), world), channel(channel) {}

 private:
  void received(std::string_view bytes) override { frames.add(bytes); }
  size_t unfinished() const override { return frames.unfinished(); }
  bool handleNext() override {
    const auto frame = frames.next();
    if (!frame) return false;
    if (const auto command = wire::readCommand(frame->payload)) obey(*command);
    return true;
  }
  // Games identify themselves at once. After that, a connection may be silent, as the other ones are during a battle. But
  // the game must read what arrives.
  bool isLost(int64_t silence) const override {
    constexpr size_t maxUnread = 1 << 20;
    return player.empty() ? std::max(silence, steadyTime() - began) > maxSilence : unsent() > maxUnread;
  }
  void obey(const wire::Command& command) {
    const bool known = world.isSessionKey(command.user, command.authKey) && (player.empty() || player == command.user);
    if (!known) return Connection::send(wire::errorFrame(unknownUser));
    if (player.empty()) world.onConnected(channel, player = command.user, *this);
    if (!world.allows(channel, player, command.text)) {
      logs::errorOnce(player + " sends too much and was disconnected");
      return close();
    }
    receive(world, channel, command);
  }
  void closed() override {
    if (world.connections.close(channel, player, *this)) world.onDisconnected(channel, player);
  }

  void send(std::string_view frame) override { Connection::send(frame); }
  void disconnect() override { closeWhenSent(); }

  static constexpr int unknownUser = 0;  // INVAILD_USERID
  const Channel channel;
  const int64_t began = steadyTime();
  wire::FrameReader frames{256 << 10};  // the longest message is a snapshot of a battle
  std::string player;
};

}  // namespace

std::shared_ptr<Connection> playerConnection(Socket socket, World& world, Channel channel) {
  return std::make_shared<PlayerConnection>(std::move(socket), world, channel);
}

}  // namespace server
