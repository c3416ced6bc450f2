#include "socket_connection.h"

namespace server {

constexpr size_t maxUnsent = 64 << 10;  // bytes that may wait to be sent

Connection::Connection(Socket socket, World& world)
    : address(remoteAddress(socket)), world(world), socket(std::move(socket)) {}

void Connection::process() {
  constexpr int64_t maxTime = 3;  // ms
  if (isYielding) return;
  const int64_t start = steadyTime();
  try {
    while (open() && !closing && unsent() < maxUnsent && handleNext()) {
      lastActivity = steadyTime();
      if (lastActivity - start < maxTime) continue;
      isYielding = true;
      return asio::post(socket.get_executor(), [self = shared_from_this()] {
        self->isYielding = false;
        self->process();
      });
    }
  } catch (const std::exception& error) {  // ends only this connection
    world.log(logs::error, somebodyAt(address), error.what());
    close();
  }
  if (open() && !closing && unsent() < maxUnsent) read();
}

void Connection::closeIfLost() {
  const int64_t silence = steadyTime() - lastActivity;
  if (open() && (isLost(silence) || (closing && silence > maxSilence))) close();
}

int64_t Connection::silence() const { return open() && isLost(maxSilence + 1) ? steadyTime() - lastActivity : 0; }

bool Connection::idle() {
  Error error;
  return !open() || (unsent() == 0 && !isYielding && socket.available(error) == 0);
}

void Connection::send(std::string_view bytes, std::shared_ptr<files::Mapped> file) {
  queued += bytes;
  if (file) queuedFile = std::move(file);
  if (sending.empty()) write();
}

void Connection::closeWhenSent() {
  closing = true;
  if (sending.empty()) close();
}

size_t Connection::unsent() const {
  size_t size = queued.size() + sending.size();
  for (const auto& file : {queuedFile, sendingFile}) size += file ? file->content().size() : 0;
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
    self->process();
  });
}

void Connection::write() {
  if (queued.empty()) return;
  std::swap(queued, sending);
  sendingFile = std::exchange(queuedFile, {});
  const std::array buffers{asio::buffer(std::string_view(sending)),
                           asio::buffer(sendingFile ? sendingFile->content() : std::string_view())};
  const auto more = [self = shared_from_this()](Error error, size_t) {
    self->lastActivity = steadyTime();
    return error ? 0 : maxUnsent;
  };
  asio::async_write(socket, buffers, more, [self = shared_from_this()](Error error, size_t) {
    self->sending.clear();
    self->sending.shrink_to_fit();  // few answers need so much memory
    self->sendingFile.reset();
    if (error || (self->closing && self->queued.empty())) return self->close();
    self->write();
    if (!self->reading) self->process();
  });
}

void Connection::close() {
  if (!open()) return;
  socket.close();
  closed();
}

}  // namespace server
