// A long-lived TCP connection. Its callbacks run in pump(), once a tick, in the order of events.
#pragma once

namespace tcp {

class Connection {
 public:
  std::function<void()> onConnected, onClosed;
  std::function<void(const std::error_code&)> onError;  // runs before onClosed if the error ends the connection
  std::function<void(std::string_view bytes)> onData;   // the bytes are only valid during the call

  Connection() = default;
  ~Connection() { close(); }
  Connection(const Connection&) = delete;

  // Connects to an IP address. With a name, the connection is encrypted, and the server must prove this name with a
  // certificate. Does nothing while connected or connecting. A failed attempt isn't reported.
  void connect(std::string_view address, int port, std::string_view name = "");
  void send(std::string bytes);  // without a connection, onError gets std::errc::not_connected
  void close();                  // no more callbacks; connect() may follow
  bool connected() const;        // the current state, even before pump() reports it

 private:
  friend void pump();
  std::shared_ptr<struct Link> link;
};

void pump();

}  // namespace tcp
