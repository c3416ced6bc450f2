#include "tcp.h"

#include <asio.hpp>
#include <asio/ssl.hpp>
#include <thread>

#include "network.h"

namespace tcp {
namespace {

enum class Kind { connected, closed, error, data };

struct Event {
  std::shared_ptr<Link> link;
  Kind kind;
  std::error_code error;
  std::string bytes;
};

// One thread does all network operations, and puts their events here.
struct Service {
  asio::io_context context;
  asio::executor_work_guard<asio::io_context::executor_type> work = asio::make_work_guard(context);
  std::mutex mutex;
  std::vector<Event> events;
  std::thread thread{[this] { context.run(); }};
};

Service& service() {
  static Service& one = *new Service;  // never destroyed: connections may outlive other statics
  return one;
}

// TLS settings: which servers the game trusts.
asio::ssl::context& tlsContext() {
  static asio::ssl::context& one = *[] {
    auto* made = new asio::ssl::context(asio::ssl::context::tls_client);
    made->set_default_verify_paths();
    made->set_verify_mode(asio::ssl::verify_peer);
    SSL_CTX_set_min_proto_version(made->native_handle(), TLS1_2_VERSION);
    SSL_CTX_set1_groups_list(made->native_handle(), "X25519:P-256");  // the fastest ones
    return made;
  }();
  return one;
}

}  // namespace

// One connection from start to end. `owner` belongs to the main thread, the rest to the service's thread.
struct Link : std::enable_shared_from_this<Link> {
  Connection* owner;  // null: the connection was closed, and its events are ignored
  static constexpr size_t maxUnread = 64 << 20;
  std::atomic<bool> connected = false, ended = false;
  std::atomic<size_t> unread = 0;
  asio::ip::tcp::socket socket{service().context};
  std::optional<asio::ssl::stream<asio::ip::tcp::socket&>> encrypted;  // the encrypted stream over the socket, if any
  std::deque<std::string> unsent;
  std::array<char, 1 << 16> received;

  explicit Link(Connection* owner) : owner(owner) {}

  void report(Kind kind, std::error_code error = {}, std::string bytes = {}) {
    std::lock_guard lock(service().mutex);
    service().events.push_back({shared_from_this(), kind, error, std::move(bytes)});
  }

  void connect(const asio::ip::tcp::endpoint& server, const std::string& name) {
    socket.async_connect(server, [self = shared_from_this(), name](std::error_code error) {
      if (error) {
        self->ended = true;
        return;
      }
      self->socket.set_option(asio::ip::tcp::no_delay(true), error);
      name.empty() ? self->begin() : self->encrypt(name);
    });
  }

  void encrypt(const std::string& name) {
    encrypted.emplace(socket, tlsContext());
    encrypted->set_verify_callback(asio::ssl::host_name_verification(name));
    encrypted->async_handshake(asio::ssl::stream_base::client, [self = shared_from_this(), name](std::error_code error) {
      if (!error) return self->begin();
      if (self->ended.exchange(true)) return;
      logs::errorOnce("no encrypted connection to " + name + ": " + error.message());
      self->socket.close(error);
    });
  }

  void begin() {
    connected = true;
    report(Kind::connected);
    receive();
  }

  void withStream(auto use) { encrypted ? use(*encrypted) : use(socket); }

  void receive() {
    const auto then = [self = shared_from_this()](std::error_code error, size_t size) {
      if (error) return self->end(error);
      if ((self->unread += size) > maxUnread) return self->end(std::make_error_code(std::errc::no_buffer_space));
      self->report(Kind::data, {}, std::string(self->received.data(), size));
      self->receive();
    };
    withStream([&](auto& stream) { stream.async_read_some(asio::buffer(received), then); });
  }

  void send(std::string bytes) {
    unsent.push_back(std::move(bytes));
    if (unsent.size() == 1) sendNext();
  }

  void sendNext() {
    const auto then = [self = shared_from_this()](std::error_code error, size_t) {
      if (error) return self->end(error);
      self->unsent.pop_front();
      if (!self->unsent.empty()) self->sendNext();
    };
    withStream([&](auto& stream) { asio::async_write(stream, asio::buffer(unsent.front()), then); });
  }

  void end(std::error_code error) {
    if (ended.exchange(true)) return;
    connected = false;
    if (error != asio::error::eof) report(Kind::error, error);
    report(Kind::closed);
    socket.close(error);
  }
};

void Connection::connect(std::string_view address, int port, std::string_view name) {
  std::error_code wrong;
  auto ip = asio::ip::make_address(address, wrong);
  if (network::offline || wrong || port < 1 || port > 65535 || (link && !link->ended)) return;
  close();
  link = std::make_shared<Link>(this);
  asio::post(service().context, [link = link, server = asio::ip::tcp::endpoint(ip, uint16_t(port)),
                                 name = std::string(name)] { link->connect(server, name); });
}

void Connection::send(std::string bytes) {
  if (connected()) {
    asio::post(service().context, [link = link, bytes = std::move(bytes)]() mutable { link->send(std::move(bytes)); });
    return;
  }
  if (!link) {
    link = std::make_shared<Link>(this);
    link->ended = true;
  }
  link->report(Kind::error, std::make_error_code(std::errc::not_connected));
}

void Connection::close() {
  if (!link) return;
  link->owner = nullptr;
  asio::post(service().context, [link = link] {
    link->ended = true;
    std::error_code ignored;
    link->socket.close(ignored);
  });
  link = nullptr;
}

bool Connection::connected() const { return link && link->connected; }

void pump() {
  std::vector<Event> events;
  {
    std::lock_guard lock(service().mutex);
    events.swap(service().events);
  }
  for (const Event& event : events) {
    event.link->unread -= event.bytes.size();
    const Connection* connection = event.link->owner;
    if (!connection) continue;
    try {  // runs a copy of the handler, which may destroy its connection
      if (event.kind == Kind::data) {
        if (auto handler = connection->onData) handler(event.bytes);
      } else if (event.kind == Kind::error) {
        if (auto handler = connection->onError) handler(event.error);
      } else if (auto handler = event.kind == Kind::connected ? connection->onConnected : connection->onClosed) {
        handler();
      }
    } catch (const std::exception& error) {
      logs::error(std::string("a message from a server could not be handled: ") + error.what());
    }
  }
}

}  // namespace tcp
