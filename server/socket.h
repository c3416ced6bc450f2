// The socket of one connection. It is encrypted if the server has a certificate.
#pragma once

#include <openssl/ssl.h>

#include <asio.hpp>

namespace server {

using Error = std::error_code;
using OpenSocket = asio::ip::tcp::socket;

std::string remoteAddress(const OpenSocket& socket);  // address of the other end, see networkOf(); empty: this machine
// Returns the address that identifies a household. With IPv6, that is the first one of its network.
std::string networkOf(const std::string& address);

struct SslDeleter {
  void operator()(SSL* state) const { SSL_free(state); }
  void operator()(SSL_CTX* settings) const { SSL_CTX_free(settings); }
};

// A certificate with its key. Changed files are read again, so renewing them needs no restart.
class Certificate {
 public:
  using Path = std::filesystem::path;
  Certificate(Path chain, Path key);  // throws if they can't be read or don't belong together
  std::unique_ptr<SSL, SslDeleter> encrypt(OpenSocket& socket);
  bool isValidFor(const std::string& name) const;

 private:
  void reload();
  void logIfExpired() const;

  const Path chain, key;
  std::array<std::filesystem::file_time_type, 2> modified{};  // modification times of the files when they were read
  std::unique_ptr<SSL_CTX, SslDeleter> settings;
};

// Has the part of Asio's socket interface that a connection needs, and never blocks.
class Socket : public OpenSocket {
 public:
  Socket(OpenSocket socket, Certificate* certificate);  // without a certificate, nothing is encrypted

  size_t read_some(asio::mutable_buffer to, Error& error);
  void async_write_some(const auto& buffers, auto handler);
  void close();

 private:
  size_t write(asio::const_buffer bytes, Error& error);
  size_t transferred(int size, Error& error) const;

  std::unique_ptr<SSL, SslDeleter> tls;
};

// Reports errors later, never within the call: its caller may be in the middle of sending to many players.
void Socket::async_write_some(const auto& buffers, auto handler) {
  if (!tls) return OpenSocket::async_write_some(buffers, std::move(handler));
  const auto filled = [](const asio::const_buffer& buffer) { return buffer.size() > 0; };
  Error error;
  const size_t size =
      write(*std::find_if(asio::buffer_sequence_begin(buffers), asio::buffer_sequence_end(buffers), filled), error);
  if (error == asio::error::would_block)
    return async_wait(wait_write, [this, buffers, handler = std::move(handler)](Error error) mutable {
      error ? handler(error, 0) : async_write_some(buffers, std::move(handler));
    });
  asio::post(get_executor(), [=, handler = std::move(handler)]() mutable { handler(error, size); });
}

}  // namespace server
