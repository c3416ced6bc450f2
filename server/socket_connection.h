// One connection to a game. What kind it is decides what its bytes mean: requests, or a player's messages.
#pragma once

#include "engine/files.h"
#include "server.h"
#include "socket.h"
#include "world.h"

namespace server {

constexpr int64_t longestSilence = 60'000;  // ms

// Handles what has arrived step by step, and goes on only when the answers have left, so whoever asks for much and reads
// little just waits. Bytes are either in the socket, unsent or done with: that is what idle() looks at.
class Connection : public std::enable_shared_from_this<Connection> {
 public:
  Connection(Socket socket, World& world);
  virtual ~Connection() = default;

  void work();
  void hangUpWhoIsLost();
  void close();
  int64_t silence() const;  // ms; 0: it may be silent as long as it likes
  bool idle();
  bool open() const { return socket.is_open(); }
  size_t inMemory() const { return open() ? unfinished() + waiting.size() + leaving.size() : 0; }

 protected:
  virtual void received(std::string_view bytes) = 0;
  virtual size_t unfinished() const = 0;  // bytes that wait for the rest of their message
  virtual bool step() = 0;                // false: more has to arrive first
  virtual bool isLost(int64_t silence) const = 0;
  virtual void closed() {}

  void send(std::string_view bytes, std::shared_ptr<files::Mapped> file = {});
  void closeWhenSent();
  size_t unsent() const;

  const std::string address;  // of the other end; empty: this machine
  World& world;

 private:
  void read();
  void write();

  Socket socket;
  std::string waiting, leaving;
  std::shared_ptr<files::Mapped> waitingFile, leavingFile;  // behind these
  int64_t active = steadyTime();                            // when a message had come, or bytes went
  bool reading = false, closing = false, resting = false;   // resting: others have their turn first
};

// For requests, and the files of the patch.
std::shared_ptr<Connection> httpConnection(Socket socket, World& world);
// For battles, chat or the search for opponents.
std::shared_ptr<Connection> playerConnection(Socket socket, World& world, Channel channel);

}  // namespace server
