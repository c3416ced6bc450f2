#include "server.h"

#include <poll.h>

#include <asio.hpp>
#include <future>
#include <thread>

#include "chances.h"
#include "engine/files.h"
#include "http.h"
#include "message.h"
#include "request.h"
#include "wire/frame.h"

namespace server {
namespace {

using asio::ip::tcp;
using Error = std::error_code;

constexpr std::pair<uint16_t, Channel> playersPorts[] = {
    {9900, Channel::battle}, {9902, Channel::chat}, {9908, Channel::match}};
constexpr auto tickEvery = std::chrono::milliseconds(100);
constexpr int64_t longestSilence = 60'000;  // ms

// "ko_KR.UTF-8" tells where its owner lives.
std::string countryOfMachine() {
  const char* locale = std::getenv("LANG");
  const std::string_view name = locale ? locale : "";
  return name.size() >= 5 && name[2] == '_' ? std::string(name.substr(3, 2)) : "GB";
}

// Handles what has arrived step by step, and goes on only when the answers have left, so whoever asks for much and reads
// little just waits. Bytes are either in the socket, unsent or done with: that is what idle() looks at.
class Connection : public std::enable_shared_from_this<Connection> {
 public:
  explicit Connection(tcp::socket socket) : socket(std::move(socket)) {}
  virtual ~Connection() = default;

  void work() {
    try {
      while (open() && !closing && unsent() < enough && step()) {
      }
    } catch (const std::exception& error) {  // it ends this connection alone
      logs::error("connection: " + logs::foreign(error.what()));
      close();
    }
    if (open() && !closing && unsent() < enough) read();
  }
  void hangUpWhoIsLost() {
    const int64_t silence = steadyTime() - active;
    if (open() && (isLost(silence) || (closing && silence > longestSilence))) close();
  }
  bool idle() {
    Error error;
    return !open() || (unsent() == 0 && socket.available(error) == 0);
  }
  bool open() const { return socket.is_open(); }

 protected:
  virtual void received(std::string_view bytes) = 0;
  virtual bool step() = 0;  // false: more has to arrive first
  virtual bool isLost(int64_t silence) const = 0;
  virtual void closed() {}

  void send(std::string_view bytes, std::shared_ptr<files::Mapped> file = {}) {
    waiting += bytes;
    if (file) waitingFile = std::move(file);
    if (leaving.empty()) write();
  }
  void closeWhenSent() {
    closing = true;
    if (leaving.empty()) close();
  }
  size_t unsent() const {
    size_t size = waiting.size() + leaving.size();
    for (const auto& file : {waitingFile, leavingFile}) size += file ? file->content().size() : 0;
    return size;
  }

 private:
  static constexpr size_t enough = 64 << 10;

  void read() {
    if (std::exchange(reading, true)) return;
    socket.async_wait(tcp::socket::wait_read, [self = shared_from_this()](Error error) {
      self->reading = false;
      std::array<char, 65536> bytes;
      const size_t size = error ? 0 : self->socket.read_some(asio::buffer(bytes), error);
      if (error && error != asio::error::would_block) return self->close();
      self->active = steadyTime();
      self->received({bytes.data(), size});
      self->work();
    });
  }
  void write() {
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
      self->leavingFile.reset();
      if (error || (self->closing && self->waiting.empty())) return self->close();
      self->write();
      if (!self->reading) self->work();
    });
  }
  void close() {
    if (!open()) return;
    Error ignored;
    socket.shutdown(tcp::socket::shutdown_both, ignored);
    socket.close(ignored);
    closed();
  }

  tcp::socket socket;
  std::string waiting, leaving;
  std::shared_ptr<files::Mapped> waitingFile, leavingFile;  // behind these
  int64_t active = steadyTime();                            // when bytes came or went
  bool reading = false, closing = false;
};

class HttpConnection : public Connection {
 public:
  HttpConnection(tcp::socket socket, World& world, const std::filesystem::path& patch)
      : Connection(std::move(socket)), world(world), patch(patch) {}

 private:
  void received(std::string_view bytes) override { unread += bytes; }
  bool isLost(int64_t silence) const override { return silence > longestSilence; }

  bool step() override {
    try {
      const auto request = takeRequest(unread);
      if (!request) return false;
      answerTo(*request);
      if (!request->keepAlive) closeWhenSent();
    } catch (const HttpError& error) {
      send(httpAnswer(error.status, error.what(), "text/plain", error.what(), false));
      closeWhenSent();
    }
    return true;
  }

  void answerTo(const HttpRequest& request) {
    const auto reply = [&](std::string_view type, std::string_view body) {
      send(httpAnswer(200, "OK", type, body, request.keepAlive));
    };
    if (request.path == "/Server.aspx") {
      if (request.method != "POST") throw HttpError(405, "Method Not Allowed");
      wire::Form form;
      try {
        form = wire::readForm(request.body);
      } catch (const std::runtime_error&) {
        throw HttpError(400, "Bad Request");
      }
      return reply("text/plain; charset=utf-8", answer(world, form));
    }
    if (request.method != "GET") throw HttpError(405, "Method Not Allowed");
    if (request.path == "/country") return reply("application/json", "{\"countryCode\": \"" + countryOfMachine() + "\"}");
    constexpr std::string_view chances = "/chances/";
    if (request.path.starts_with(chances))
      return reply("text/html; charset=utf-8",
                   chancesPage(world.content, std::string_view(request.path).substr(chances.size())));
    constexpr std::string_view patchFiles = "/patch/";
    if (request.path.starts_with(patchFiles))
      if (const auto path = fileBelow(patch, std::string_view(request.path).substr(patchFiles.size()))) {
        const auto file = std::make_shared<files::Mapped>(*path);
        return send(httpHead(200, "OK", "application/octet-stream", file->content().size(), request.keepAlive), file);
      }
    send(httpAnswer(404, "Not Found", "text/plain", "Not Found", request.keepAlive));
  }

  World& world;
  const std::filesystem::path& patch;
  std::string unread;
};

class PlayerConnection : public Connection, private Outlet {
 public:
  PlayerConnection(tcp::socket socket, World& world, Channel channel)
      : Connection(std::move(socket)), world(world), channel(channel) {}

 private:
  void received(std::string_view bytes) override { frames.add(bytes); }
  bool step() override {
    const auto frame = frames.next();
    if (!frame) return false;
    if (const auto command = wire::readCommand(frame->payload)) obey(*command);
    return true;
  }
  // In a battle the game says nothing on the other channels, but it reads them.
  bool isLost(int64_t silence) const override {
    constexpr size_t mostUnread = 1 << 20;
    return player.empty() ? silence > longestSilence : unsent() > mostUnread;
  }
  void obey(const wire::Command& command) {
    const bool known = world.isKey(command.user, command.authKey) && (player.empty() || player == command.user);
    if (!known) return Connection::send(wire::errorFrame(unknownUser));
    if (player.empty()) world.connections.open(channel, player = command.user, *this);
    receive(world, channel, command);
  }
  void closed() override {
    if (world.connections.close(channel, player, *this)) world.lost(channel, player);
  }

  void send(std::string_view frame) override { Connection::send(frame); }
  void hangUp() override { closeWhenSent(); }

  static constexpr int unknownUser = 0;  // INVAILD_USERID
  World& world;
  const Channel channel;
  wire::FrameReader frames;
  std::string player;
};

std::string someLoopbackAddress(std::mt19937_64& random) {
  const auto part = [&] { return "." + std::to_string(1 + random() % 254); };
  return "127" + part() + part() + part();
}

std::filesystem::path accountsIn(const std::filesystem::path& data) { return data / "accounts.db"; }

}  // namespace

int64_t steadyTime() {
  return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

struct Server::Running {
  using Connect = std::function<std::shared_ptr<Connection>(tcp::socket)>;
  struct Door {
    tcp::acceptor acceptor;
    Connect connect;
    bool rests = false;  // no more connections are possible at the moment
  };

  explicit Running(const Options& options)
      : world{Content(options.content / "data"), Accounts(accountsIn(options.data)), options.now, options.steady,
              options.address},
        patch(options.content / "patch") {
    bool listening = false;
    for (int tries = 0; !listening; ++tries) {
      if (options.address.empty()) world.address = someLoopbackAddress(world.random);
      listening = listen(options.port, !options.address.empty() || tries > 50);
    }
    for (Door& door : doors) accept(door);
    tick();
    thread = std::thread([this] { context.run(); });
  }
  ~Running() {
    context.stop();
    thread.join();
  }

  // All ports or none: false when one is taken, or throws if that is final.
  bool listen(uint16_t port, bool final) {
    std::vector<std::pair<uint16_t, Connect>> all{
        {port, [this](tcp::socket socket) { return std::make_shared<HttpConnection>(std::move(socket), world, patch); }}};
    for (const auto& [port, channel] : playersPorts)
      all.push_back({port, [this, channel](tcp::socket socket) {
                       return std::make_shared<PlayerConnection>(std::move(socket), world, channel);
                     }});
    doors.clear();
    for (const auto& [number, connect] : all) {
      try {
        doors.push_back({tcp::acceptor(context, {asio::ip::make_address(world.address), number}), connect});
        doors.back().acceptor.non_blocking(true);
      } catch (const std::system_error& error) {
        if (final)
          throw std::runtime_error("no server on " + world.address + " port " + std::to_string(number) + ": " +
                                   error.code().message());
        return false;
      }
    }
    return true;
  }

  void accept(Door& door) {
    door.acceptor.async_wait(tcp::acceptor::wait_read, [this, &door](Error error) {
      if (error) return;
      tcp::socket socket(context);
      door.acceptor.accept(socket, error);
      if (error) {
        door.rests = true;
        return;
      }
      socket.non_blocking(true);
      socket.set_option(tcp::no_delay(true), error);
      connections.push_back(door.connect(std::move(socket)));
      connections.back()->work();
      accept(door);
    });
  }

  void tick() {
    timer.expires_after(tickEvery);
    timer.async_wait([this](Error error) {
      if (error) return;
      world.tick();
      for (const auto& connection : connections) connection->hangUpWhoIsLost();
      std::erase_if(connections, [](const auto& connection) { return !connection->open(); });
      for (Door& door : doors)
        if (std::exchange(door.rests, false)) accept(door);
      tick();
    });
  }

  bool idle() {
    world.tick();
    const auto nobodyKnocks = [](Door& door) {
      pollfd state{door.acceptor.native_handle(), POLLIN, 0};
      return poll(&state, 1, 0) == 0;
    };
    return std::ranges::all_of(doors, nobodyKnocks) &&
           std::ranges::all_of(connections, [](const auto& connection) { return connection->idle(); });
  }

  World world;
  std::filesystem::path patch;
  asio::io_context context{1};
  asio::steady_timer timer{context};
  std::vector<Door> doors;
  std::vector<std::shared_ptr<Connection>> connections;
  std::thread thread;
};

Server::Server(Options options) : running(std::make_unique<Running>(options)) {}
Server::~Server() = default;

const std::string& Server::address() const { return running->world.address; }

std::string Server::url() const {
  return "http://" + address() + ":" + std::to_string(running->doors[0].acceptor.local_endpoint().port());
}

bool Server::idle() {
  std::promise<bool> answer;
  asio::post(running->context, [&] { answer.set_value(running->idle()); });
  return answer.get_future().get();
}

}  // namespace server
