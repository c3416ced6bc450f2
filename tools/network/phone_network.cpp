#include "phone_network.h"

#include <asio.hpp>
#include <random>
#include <thread>

#include "engine/format.h"

namespace {

using asio::ip::tcp;
using Clock = std::chrono::steady_clock;
using std::chrono::milliseconds;

constexpr std::array<uint16_t, 3> playersPorts{9900, 9902, 9908};

}  // namespace

struct PhoneNetwork::Running {
  using Socket = std::shared_ptr<tcp::socket>;

  // One direction of a connection. Data stays in order.
  struct Way : std::enable_shared_from_this<Way> {
    Running& phone;
    Socket from, to;
    const int network = phone.network;
    std::deque<std::pair<Clock::time_point, std::string>> packets{};
    asio::steady_timer timer{phone.context};
    std::array<char, 1 << 20> received{};

    Way(Running& phone, Socket from, Socket to) : phone(phone), from(std::move(from)), to(std::move(to)) {}

    bool isDead() const { return network != phone.network; }

    void read() {
      from->async_read_some(asio::buffer(received), [self = shared_from_this()](std::error_code error, size_t size) {
        if (self->isDead()) return;
        self->packets.emplace_back(self->phone.arrival(self->packets), std::string(self->received.data(), error ? 0 : size));
        self->phone.moveHome(self->packets.back().second);
        if (self->packets.size() == 1) self->write();
        if (!error) self->read();
      });
    }
    void write() {
      timer.expires_at(std::max(packets.front().first, phone.silentUntil));
      timer.async_wait([self = shared_from_this()](std::error_code error) {
        if (error || self->isDead() || !self->to->is_open()) return;
        if (Clock::now() < self->phone.silentUntil) return self->write();
        if (self->packets.front().second.empty()) return end(self->to);  // the other side has closed the connection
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
    if (weather.stalls) stallAgain();
    thread = std::thread([this] { context.run(); });
  }
  ~Running() {
    context.stop();
    thread.join();
  }

  // Finds a free local address of the same length as the servers' address, which it replaces in their answers.
  void findAddress() {
    for (int tries = 0;; ++tries) {
      address = "127";
      const auto parts = split(servers, '.');
      for (const auto part : std::span(parts).subspan(1)) {
        const int lowest = part.size() == 3 ? 100 : part.size() == 2 ? 10 : 1, highest = std::min(lowest * 10 - 1, 254);
        address += "." + std::to_string(draw(lowest, highest));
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
      sockets.push_back(std::make_shared<tcp::socket>(std::move(socket)));
      greet(sockets.back(), port);
      accept(door, port);
    });
  }

  // Connects to the server, after the same delay as for all data.
  void greet(const Socket& game, uint16_t port) {
    const auto timer = std::make_shared<asio::steady_timer>(context);
    timer->expires_at(std::max(Clock::now() + scaled(2 * weather.delay), silentUntil));
    timer->async_wait([this, timer, game, port, before = network](std::error_code error) {
      if (error || before != network || !game->is_open()) return;
      if (Clock::now() < silentUntil) return greet(game, port);
      const auto server = std::make_shared<tcp::socket>(context);
      server->connect({asio::ip::make_address(servers), port}, error);
      if (error) return end(game);
      for (const Socket& each : {game, server}) each->set_option(tcp::no_delay(true), error);
      sockets.push_back(server);
      std::make_shared<Way>(*this, game, server)->read();
      std::make_shared<Way>(*this, server, game)->read();
    });
  }

  int draw(int least, int most) { return std::uniform_int_distribution(least, most)(random); }

  Clock::duration scaled(int ms) const { return milliseconds(ms) / speed; }

  Clock::time_point arrival(const auto& before) {
    constexpr int untilSentAgain = 300;  // milliseconds
    const bool lost = draw(0, 99) < weather.loss;
    const auto time = Clock::now() + scaled(weather.delay + draw(0, weather.jitter) + (lost ? untilSentAgain : 0));
    return before.empty() ? time : std::max(time, before.back().first);
  }

  // Servers tell the game their address. Replaces it, so that the game stays behind this network.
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

  void silence(int ms) { silentUntil = std::max(silentUntil, Clock::now() + scaled(ms)); }

  void stallAgain() {
    stall.expires_after(scaled(draw(5000, 40'000)));
    stall.async_wait([this](std::error_code) {
      silence(draw(500, 4000));
      stallAgain();
    });
  }

  // Leaves the sockets open. If they were closed, the other side would notice.
  void move() {
    ++network;
    dead.insert(dead.end(), sockets.begin(), sockets.end());
    sockets.clear();
  }

  asio::io_context context;
  const Weather weather;
  const int speed;
  std::string servers, address;
  uint16_t httpPort = 0;
  std::vector<std::unique_ptr<tcp::acceptor>> doors;
  std::vector<Socket> sockets, dead;
  int network = 0;  // the number of the game's current network
  Clock::time_point silentUntil{};
  asio::steady_timer later{context}, stall{context};
  std::mt19937 random{std::random_device{}()};
  std::thread thread;
};

PhoneNetwork::PhoneNetwork(const std::string& url, Weather weather, int speed) : running(new Running(url, weather, speed)) {}
PhoneNetwork::~PhoneNetwork() = default;

std::string PhoneNetwork::url() const { return formatText("http://{0}:{1}", running->address, int(running->httpPort)); }

void PhoneNetwork::cut(int ms) {
  asio::post(running->context, [this, ms] { running->cut(ms); });
}

void PhoneNetwork::silence(int ms) {
  asio::post(running->context, [this, ms] { running->silence(ms); });
}

void PhoneNetwork::move() {
  asio::post(running->context, [this] { running->move(); });
}
