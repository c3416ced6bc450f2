#include "socket_connection.h"

namespace server {

constexpr size_t enough = 64 << 10;  // bytes that may wait to be sent

Connection::Connection(Socket socket, World& world)
    : address(otherMachine(socket)), world(world), socket(std::move(socket)) {}

void Connection::work() {
  constexpr int64_t longest = 3;  // ms
  if (resting) return;
  const int64_t start = steadyTime();
  try {
    while (open() && !closing && unsent() < enough && step()) {
      active = steadyTime();
      if (active - start < longest) continue;
      resting = true;
      return asio::post(socket.get_executor(), [self = shared_from_this()] {
        self->resting = false;
        self->work();
      });
    }
  } catch (const std::exception& error) {  // ends only this connection
    world.log(logs::error, somebodyAt(address), error.what());
    close();
  }
  if (open() && !closing && unsent() < enough) read();
}

void Connection::hangUpWhoIsLost() {
  const int64_t silence = steadyTime() - active;
  if (open() && (isLost(silence) || (closing && silence > longestSilence))) close();
}

int64_t Connection::silence() const { return open() && isLost(longestSilence + 1) ? steadyTime() - active : 0; }

bool Connection::idle() {
  Error error;
  return !open() || (unsent() == 0 && !resting && socket.available(error) == 0);
}

void Connection::send(std::string_view bytes, std::shared_ptr<files::Mapped> file) {
  waiting += bytes;
  if (file) waitingFile = std::move(file);
  if (leaving.empty()) write();
}

void Connection::closeWhenSent() {
  closing = true;
  if (leaving.empty()) close();
}

size_t Connection::unsent() const {
  size_t size = waiting.size() + leaving.size();
  for (const auto& file : {waitingFile, leavingFile}) size += file ? file->content().size() : 0;
  return size;
}

void Connection::read() {
  if (std::exchange(reading, true)) return;
  socket.async_wait(Socket::wait_read, [self = shared_from_this()](Error error) {
    self->reading = false;
    std::array<char, 65536> bytes;
    const size_t size = error ? 0 : self->socket.read_some(asio::buffer(bytes), error);
    if (error && error != asio::error::would_block) return self->close();
    self->received({bytes.data(), size});
    self->work();
  });
}

void Connection::write() {
  if (waiting.empty()) return;
  std::swap(waiting, leaving);
  leavingFile = std::exchange(waitingFile, {});
  const std::array buffers{asio::buffer(std::string_view(leaving)),
                           asio::buffer(leavingFile ? leavingFile->content() : std::string_view())};
  const auto more = [self = shared_from_this()](Error error, size_t) {
    self->active = steadyTime();
    return error ? 0 : enough;
  };
  asio::async_write(socket, buffers, more, [self = shared_from_this()](Error error, size_t) {
    self->leaving.clear();
    self->leaving.shrink_to_fit();  // few answers need so much memory
    self->leavingFile.reset();
    if (error || (self->closing && self->waiting.empty())) return self->close();
    self->write();
    if (!self->reading) self->work();
  });
}

void Connection::close() {
  if (!open()) return;
  socket.close();
  closed();
}

}  // namespace server
