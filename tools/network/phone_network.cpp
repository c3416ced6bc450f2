/*
 * Runs a local proxy on its own thread: it accepts the game's connections, opens one to the server
 * for each, and passes the data on late. Two Direction objects per connection queue what they read
 * with its arrival time and write it in order. After construction the thread of the io_context
 * owns the changing state, so cut, silence and move are posted to it and need no locks.
 * silentUntil holds back writes and new server connections, while networkNumber lets callbacks
 * from before a move recognize that they are out of date.
 */
#include "phone_network.h"

#include <asio.hpp>
#include <random>
#include <thread>

#include "engine/format.h"

namespace {

using asio::ip::tcp;
using Clock = std::chrono::steady_clock;
using std::chrono::milliseconds;

constexpr std::array<uint16_t, 3> gamePorts{9900, 9902, 9908};

}  // namespace

struct PhoneNetwork::Impl {
  using Socket = std::shared_ptr<tcp::socket>;

  // One direction of a connection. Data stays in order.
  struct Direction : std::enable_shared_from_this<Direction> {
    Impl& phone;
    Socket from, to;
    // Copied when the connection is made. After move() raises the number in Impl, the two differ
    // and this direction stops for good.
    const int networkNumber = phone.networkNumber;
    // The front packet is the one being waited for or written, so a packet that arrives while
    // others are queued must not start a second write.
    std::deque<std::pair<Clock::time_point, std::string>> packets{};
    asio::steady_timer timer{phone.context};
    std::array<char, 1 << 20> received{};

    Direction(Impl& phone, Socket from, Socket to) : phone(phone), from(std::move(from)), to(std::move(to)) {}

    bool isStale() const { return networkNumber != phone.networkNumber; }

    // Nothing else owns a Direction: the pending read, timer and write handlers hold `self`, and
    // it is destroyed when the last of them ends.
    void read() {
      from->async_read_some(asio::buffer(received), [self = shared_from_this()](std::error_code error, size_t size) {
        if (self->isStale()) return;
        // On an error or the end of the stream, an empty packet is queued. It waits behind the
        // earlier data, so write() closes the other socket only after that data has been
        // delivered.
        self->packets.emplace_back(self->phone.arrivalTime(self->packets),
                                   std::string(self->received.data(), error ? 0 : size));
        self->phone.replaceAddress(self->packets.back().second);
        // Size 1 means that the queue was empty and no write is running. Otherwise the running
        // write goes on to this packet by itself.
        if (self->packets.size() == 1) self->write();
        if (!error) self->read();
      });
    }
    void write() {
      timer.expires_at(std::max(packets.front().first, phone.silentUntil));
      timer.async_wait([self = shared_from_this()](std::error_code error) {
        if (error || self->isStale() || !self->to->is_open()) return;
        // silence() may have moved the end while the timer was waiting, so the time is checked
        // again.
        if (Clock::now() < self->phone.silentUntil) return self->write();
        if (self->packets.front().second.empty()) return closeSocket(self->to);  // the other side has closed the connection
        // The buffer only points into the front string, so the packet is removed after the write
        // has finished. Adding packets at the back of a deque doesn't move it.
        asio::async_write(*self->to, asio::buffer(self->packets.front().second), [self](std::error_code wrong, size_t) {
          self->packets.pop_front();
          if (!wrong && !self->packets.empty()) self->write();
        });
      });
    }
  };

  Impl(const std::string& url, NetworkConditions conditions, int speed) : conditions(conditions), speed(speed) {
    // The URL needs a numeric address and a port after "//", since make_address doesn't look up
    // names.
    const std::string_view place = std::string_view(url).substr(url.find("//") + 2);
    serverAddress = place.substr(0, place.find(':'));
    httpPort = uint16_t(parseInt(place.substr(place.find(':') + 1)));
    findAddress();
    if (conditions.stalls) scheduleStall();
    // Started last: until here, the constructor can use the state without posting.
    thread = std::thread([this] { context.run(); });
  }
  // The thread must have ended before the members that its handlers use are destroyed.
  ~Impl() {
    context.stop();
    thread.join();
  }

  // Finds a free local address of the same length as the servers' address, which it replaces in their answers.
  void findAddress() {
    // If a port is taken at this address, listen() throws and another address is drawn. The 52nd
    // failure in a row is passed on.
    for (int tries = 0;; ++tries) {
      address = "127";
      const auto parts = split(serverAddress, '.');
      for (const auto part : std::span(parts).subspan(1)) {
        // Keeps the number of digits: 7 becomes 1 to 9, 42 becomes 10 to 99, and 168 becomes 100
        // to 254.
        const int lowest = part.size() == 3 ? 100 : part.size() == 2 ? 10 : 1, highest = std::min(lowest * 10 - 1, 254);
        address += "." + std::to_string(randomInt(lowest, highest));
      }
      try {
        return listen();
      } catch (const std::system_error&) {
        if (tries > 50) throw;
      }
    }
  }

  void listen() {
    // A failed attempt may have opened some of the ports at the previous address.
    acceptors.clear();
    for (const uint16_t port : {httpPort, gamePorts[0], gamePorts[1], gamePorts[2]}) {
      acceptors.push_back(std::make_unique<tcp::acceptor>(context, tcp::endpoint(asio::ip::make_address(address), port)));
      accept(*acceptors.back(), port);
    }
  }

  void accept(tcp::acceptor& acceptor, uint16_t port) {
    acceptor.async_accept([this, &acceptor, port](std::error_code error, tcp::socket socket) {
      // Destroying an acceptor ends its pending accept with an error. Returning here keeps the
      // handler from using the destroyed acceptor.
      if (error) return;
      sockets.push_back(std::make_shared<tcp::socket>(std::move(socket)));
      connectToServer(sockets.back(), port);
      accept(acceptor, port);
    });
  }

  // Connects to the server, after the same delay as for all data.
  void connectToServer(const Socket& game, uint16_t port) {
    // Held by its own handler, so it lives until the wait is over.
    const auto timer = std::make_shared<asio::steady_timer>(context);
    // Twice the delay, for the way there and back: with a delay of 100 ms and speed 4, this waits
    // 50 ms.
    timer->expires_at(std::max(Clock::now() + scaled(2 * conditions.delay), silentUntil));
    timer->async_wait([this, timer, game, port, before = networkNumber](std::error_code error) {
      if (error || before != networkNumber || !game->is_open()) return;
      if (Clock::now() < silentUntil) return connectToServer(game, port);
      const auto server = std::make_shared<tcp::socket>(context);
      server->connect({asio::ip::make_address(serverAddress), port}, error);
      if (error) return closeSocket(game);
      // Without no_delay, TCP could hold back small packets and add its own delay to the simulated
      // one.
      for (const Socket& each : {game, server}) each->set_option(tcp::no_delay(true), error);
      sockets.push_back(server);
      std::make_shared<Direction>(*this, game, server)->read();
      std::make_shared<Direction>(*this, server, game)->read();
    });
  }

  int randomInt(int min, int max) { return std::uniform_int_distribution(min, max)(random); }

  Clock::duration scaled(int ms) const { return milliseconds(ms) / speed; }

  // Lost data isn't dropped but comes later, as when TCP sends it again. With delay 50, jitter 20
  // and a loss, it takes 350 to 370 ms before scaling. Data behind it can't overtake, because its
  // time is at least that of the last queued packet.
  Clock::time_point arrivalTime(const auto& before) {
    constexpr int resendDelay = 300;  // milliseconds
    const bool lost = randomInt(0, 99) < conditions.loss;
    const auto time = Clock::now() + scaled(conditions.delay + randomInt(0, conditions.jitter) + (lost ? resendDelay : 0));
    return before.empty() ? time : std::max(time, before.back().first);
  }

  // Servers tell the game their address. Replaces it, so that the game stays behind this network.
  void replaceAddress(std::string& text) const {
    for (size_t at = 0; (at = text.find(serverAddress, at)) != text.npos;) text.replace(at, serverAddress.size(), address);
  }

  static void closeSocket(const Socket& socket) {
    std::error_code ignored;
    socket->close(ignored);
  }

  void cut(int ms) {
    acceptors.clear();
    for (const Socket& socket : std::exchange(sockets, {})) closeSocket(socket);
    // A new expiry cancels the earlier wait, whose handler then gets an error and doesn't listen.
    // So a second cut replaces the reopening time of the first. The address stays the same, and
    // url() remains valid.
    reopenTimer.expires_after(scaled(ms));
    reopenTimer.async_wait([this](std::error_code error) {
      if (!error) listen();
    });
  }

  void silence(int ms) { silentUntil = std::max(silentUntil, Clock::now() + scaled(ms)); }

  // The next stall is timed from the start of this one. At least 5000 ms lie between starts and a
  // stall lasts at most 4000, so these stalls don't overlap.
  void scheduleStall() {
    stallTimer.expires_after(scaled(randomInt(5000, 40'000)));
    stallTimer.async_wait([this](std::error_code) {
      silence(randomInt(500, 4000));
      scheduleStall();
    });
  }

  // Leaves the sockets open. If they were closed, the other side would notice.
  void move() {
    ++networkNumber;
    // Keeping the pointers keeps the sockets open until Impl is destroyed.
    abandoned.insert(abandoned.end(), sockets.begin(), sockets.end());
    sockets.clear();
  }

  // Declared before the acceptors, sockets and timers that use it, so it is destroyed after them.
  asio::io_context context;
  const NetworkConditions conditions;
  const int speed;
  std::string serverAddress, address;
  uint16_t httpPort = 0;
  std::vector<std::unique_ptr<tcp::acceptor>> acceptors;
  std::vector<Socket> sockets, abandoned;
  int networkNumber = 0;  // the number of the game's current network
  Clock::time_point silentUntil{};
  asio::steady_timer reopenTimer{context}, stallTimer{context};
  std::mt19937 random{std::random_device{}()};
  std::thread thread;
};

PhoneNetwork::PhoneNetwork(const std::string& url, NetworkConditions conditions, int speed)
    : impl(new Impl(url, conditions, speed)) {}
// Defined here because unique_ptr needs the complete Impl to delete it.
PhoneNetwork::~PhoneNetwork() = default;

// The address and port don't change after the constructor, so they can be read without posting.
std::string PhoneNetwork::url() const { return formatText("http://{0}:{1}", impl->address, int(impl->httpPort)); }

void PhoneNetwork::cut(int ms) {
  asio::post(impl->context, [this, ms] { impl->cut(ms); });
}

void PhoneNetwork::silence(int ms) {
  asio::post(impl->context, [this, ms] { impl->silence(ms); });
}

void PhoneNetwork::move() {
  asio::post(impl->context, [this] { impl->move(); });
}
