// A long-lived TCP connection. What happens to it arrives with pump(), once a tick and in its order.
#pragma once

namespace tcp {

class Connection {
 public:
  std::function<void()> onConnected, onClosed;
  std::function<void(const std::error_code&)> onError;  // comes before onClosed when it ends the connection
  std::function<void(std::string_view bytes)> onData;   // the bytes are there during the call only

  Connection() = default;
  ~Connection() { close(); }
  Connection(const Connection&) = delete;

  // To an IP address. With a name it is encrypted, and the server there must prove that this is its own. While connected or
  // connecting it does nothing, and an attempt that fails reports nothing.
  void connect(std::string_view address, int port, std::string_view name = "");
  void send(std::string bytes);  // without a connection: onError with std::errc::not_connected
  void close();                  // reports nothing more; connect() may follow
  bool connected() const;        // as it is now, also between two pumps

 private:
  friend void pump();
  std::shared_ptr<struct Link> link;
};

void pump();

}  // namespace tcp
