// One connection to a game. Subclasses read its bytes as HTTP requests or as players' messages.
#pragma once

#include "engine/files.h"
#include "server.h"
#include "socket.h"
#include "world.h"

namespace server {

constexpr int64_t maxSilence = 60'000;  // ms

// Handles one message after the other, but pauses while many bytes of answers wait to be sent. So a client that asks for
// much but reads slowly has to wait. A complete message is only left while answers wait or other connections have their
// turn: idle() relies on that.
class Connection : public std::enable_shared_from_this<Connection> {
 public:
  Connection(Socket socket, World& world);
  virtual ~Connection() = default;

  void process();
  void closeIfLost();
  void close();
  int64_t silence() const;  // ms; 0 if the connection may stay silent
  bool idle();
  bool open() const { return socket.is_open(); }
  size_t memoryUse() const { return open() ? unfinished() + queued.size() + sending.size() : 0; }

 protected:
  virtual void received(std::string_view bytes) = 0;
  virtual size_t unfinished() const = 0;  // bytes of an incomplete message
  virtual bool handleNext() = 0;          // handles one message; false if none is complete
  virtual bool isLost(int64_t silence) const = 0;
  virtual void closed() {}

  void send(std::string_view bytes, std::shared_ptr<files::Mapped> file = {});
  void closeWhenSent();
  size_t unsent() const;

  const std::string address;  // of the other end, see remoteAddress(); empty: this machine
  World& world;

 private:
  void read();
  void write();

  Socket socket;
  std::string queued, sending;
  std::shared_ptr<files::Mapped> queuedFile, sendingFile;     // sent after these texts
  int64_t lastActivity = steadyTime();                        // when data was last handled or sent
  bool reading = false, closing = false, isYielding = false;  // isYielding: other connections have their turn first
};

// For requests, web pages and patch files.
std::shared_ptr<Connection> httpConnection(Socket socket, World& world);
// For battles, chat or matchmaking.
std::shared_ptr<Connection> playerConnection(Socket socket, World& world, Channel channel);

}  // namespace server
