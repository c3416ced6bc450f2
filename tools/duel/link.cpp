#include "link.h"

#include <asio.hpp>
#include <random>
#include <thread>

#include "core/util.h"
#include "engine/format.h"

namespace {

using asio::ip::tcp;
using Clock = std::chrono::steady_clock;
using std::chrono::milliseconds;

constexpr std::array<uint16_t, 3> playersPorts{9900, 9902, 9908};

}  // namespace

struct Link::Running {
  using Socket = std::shared_ptr<tcp::socket>;

  // What goes one way, in its order.
  struct Way : std::enable_shared_from_this<Way> {
    Running& link;
    Socket from, to;
    std::deque<std::pair<Clock::time_point, std::string>> packets{};
    asio::steady_timer timer{link.context};
    std::array<char, 1 << 20> received{};

    Way(Running& link, Socket from, Socket to) : link(link), from(std::move(from)), to(std::move(to)) {}

    void read() {
      from->async_read_some(asio::buffer(received), [self = shared_from_this()](std::error_code error, size_t size) {
        self->packets.emplace_back(self->link.arrival(self->packets), std::string(self->received.data(), error ? 0 : size));
        self->link.moveHome(self->packets.back().second);
        if (self->packets.size() == 1) self->write();
        if (!error) self->read();
      });
    }
    void write() {
      timer.expires_at(std::max(packets.front().first, link.silentUntil));
      timer.async_wait([self = shared_from_this()](std::error_code error) {
        if (error || !self->to->is_open()) return;
        if (Clock::now() < self->link.silentUntil) return self->write();
        if (self->packets.front().second.empty()) return end(self->to);  // the other side has ended it
        asio::async_write(*self->to, asio::buffer(self->packets.front().second), [self](std::error_code wrong, size_t) {
          self->packets.pop_front();
          if (!wrong && !self->packets.empty()) self->write();
        });
      });
    }
  };

  Running(const std::string& url, Weather weather, int speed) : weather(weather), speed(speed) {
    const std::string_view place = std::string_view(url).substr(url.find("//") + 2);
    servers = place.substr(0, place.find(':'));
    httpPort = uint16_t(parseInt(place.substr(place.find(':') + 1)));
    findAddress();
    thread = std::thread([this] { context.run(); });
  }
  ~Running() {
    context.stop();
    thread.join();
  }

  // One as long as the servers' own, whose place it takes in their answers.
  void findAddress() {
    for (int tries = 0;; ++tries) {
      address = "127";
      const auto parts = split(servers, '.');
      for (const auto part : std::span(parts).subspan(1)) {
        const int lowest = part.size() == 3 ? 100 : part.size() == 2 ? 10 : 1, highest = std::min(lowest * 10 - 1, 254);
        address += "." + std::to_string(std::uniform_int_distribution(lowest, highest)(random));
      }
      try {
        return listen();
      } catch (const std::system_error&) {
        if (tries > 50) throw;
      }
    }
  }

  void listen() {
    doors.clear();
    for (const uint16_t port : {httpPort, playersPorts[0], playersPorts[1], playersPorts[2]}) {
      doors.push_back(std::make_unique<tcp::acceptor>(context, tcp::endpoint(asio::ip::make_address(address), port)));
      accept(*doors.back(), port);
    }
  }

  void accept(tcp::acceptor& door, uint16_t port) {
    door.async_accept([this, &door, port](std::error_code error, tcp::socket socket) {
      if (error) return;
      const auto game = std::make_shared<tcp::socket>(std::move(socket)), server = std::make_shared<tcp::socket>(context);
      if (Clock::now() < silentUntil) error = asio::error::timed_out;  // not even this would get through
      else server->connect({asio::ip::make_address(servers), port}, error);
      if (error) {
        end(game);
      } else {
        for (const Socket& each : {game, server}) each->set_option(tcp::no_delay(true), error);
        sockets.insert(sockets.end(), {game, server});
        std::make_shared<Way>(*this, game, server)->read();
        std::make_shared<Way>(*this, server, game)->read();
      }
      accept(door, port);
    });
  }

  Clock::duration scaled(int ms) const { return milliseconds(ms) / speed; }

  Clock::time_point arrival(const auto& before) {
    constexpr int untilSentAgain = 300;  // ms
    const bool lost = std::uniform_int_distribution(0, 99)(random) < weather.loss;
    const auto time = Clock::now() + scaled(weather.delay + (lost ? untilSentAgain : 0));
    return before.empty() ? time : std::max(time, before.back().first);
  }

  // The servers tell the game where they are.
  void moveHome(std::string& text) const {
    for (size_t at = 0; (at = text.find(servers, at)) != text.npos;) text.replace(at, servers.size(), address);
  }

  static void end(const Socket& socket) {
    std::error_code ignored;
    socket->close(ignored);
  }

  void cut(int ms) {
    doors.clear();
    for (const Socket& socket : std::exchange(sockets, {})) end(socket);
    later.expires_after(scaled(ms));
    later.async_wait([this](std::error_code error) {
      if (!error) listen();
    });
  }

  asio::io_context context;
  const Weather weather;
  const int speed;
  std::string servers, address;
  uint16_t httpPort = 0;
  std::vector<std::unique_ptr<tcp::acceptor>> doors;
  std::vector<Socket> sockets;
  Clock::time_point silentUntil{};
  asio::steady_timer later{context};
  std::mt19937 random{std::random_device{}()};
  std::thread thread;
};

Link::Link(const std::string& url, Weather weather, int speed) : running(new Running(url, weather, speed)) {}
Link::~Link() = default;

std::string Link::url() const { return formatText("http://{0}:{1}", running->address, int(running->httpPort)); }

void Link::cut(int ms) {
  asio::post(running->context, [this, ms] { running->cut(ms); });
}

void Link::silence(int ms) {
  asio::post(running->context, [this, ms] { running->silentUntil = Clock::now() + running->scaled(ms); });
}
