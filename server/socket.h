// The socket of one connection. What goes through it is encrypted when the server has a certificate.
#pragma once

#include <openssl/ssl.h>

#include <asio.hpp>

namespace server {

using Error = std::error_code;
using OpenSocket = asio::ip::tcp::socket;

std::string otherMachine(const OpenSocket& socket);  // where it is, as houseAt() tells; empty: it's this one
std::string houseAt(const std::string& address);     // one with IPv6 has a whole network of addresses: its first one

struct Free {
  void operator()(SSL* state) const { SSL_free(state); }
  void operator()(SSL_CTX* settings) const { SSL_CTX_free(settings); }
};

// With its key. Both files are read again when they have changed: nobody starts the server anew for that.
class Certificate {
 public:
  using Path = std::filesystem::path;
  Certificate(Path chain, Path key);  // throws when they can't be read, or don't belong together
  std::unique_ptr<SSL, Free> encrypt(OpenSocket& socket);
  bool proves(const std::string& name) const;

 private:
  void readAgain();
  void reportItsEnd() const;

  const Path chain, key;
  std::array<std::filesystem::file_time_type, 2> changed{};  // when the files did that were read
  std::unique_ptr<SSL_CTX, Free> settings;
};

// Offers what a connection needs of Asio's own one, and never blocks.
class Socket : public OpenSocket {
 public:
  Socket(OpenSocket socket, Certificate* certificate);  // none: it stays open to all who listen in

  size_t read_some(asio::mutable_buffer to, Error& error);
  void async_write_some(const auto& buffers, auto handler);
  void close();

 private:
  size_t write(asio::const_buffer bytes, Error& error);
  size_t moved(int size, Error& error) const;

  std::unique_ptr<SSL, Free> tls;
};

// What fails is heard later, never within the call, whose caller may be in the middle of telling many others.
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
