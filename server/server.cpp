#include "server.h"

#include <netinet/tcp.h>
#include <poll.h>
#include <sys/resource.h>

#include <future>
#include <thread>

#include "billing.h"
#include "socket_connection.h"

namespace server {
namespace {

using asio::ip::tcp;

constexpr std::pair<uint16_t, Channel> playerPorts[] = {
    {9900, Channel::battle}, {9902, Channel::chat}, {9908, Channel::match}};
constexpr auto tickInterval = std::chrono::milliseconds(100);

std::string randomLoopbackAddress(std::mt19937_64& random) {
  const auto part = [&] { return "." + std::to_string(1 + random() % 254); };
  return "127" + part() + part() + part();
}

// Returns the address to listen on. Games are told `address`. If it isn't one of this machine, a router must forward
// connections, and the server listens on all interfaces.
asio::ip::address listenAddress(const std::string& address, asio::io_context& context) {
  Error error;
  const auto requested = asio::ip::make_address(address, error);
  if (error) throw std::runtime_error("the address must be numeric, such as 192.168.1.20, not " + address);
  if (requested.is_unspecified())
    throw std::runtime_error("games on other machines can't reach " + address +
                             "; use this machine's address in the network");
  tcp::socket probe(context, requested.is_v4() ? tcp::v4() : tcp::v6());
  probe.bind({requested, 0}, error);
  if (error.value() != EADDRNOTAVAIL) return requested;
  logs::warning(address + " isn't an address of this machine: a router must forward its connections to this one");
  return requested.is_v4() ? asio::ip::address(asio::ip::address_v4::any()) : asio::ip::address_v6::any();
}

// Makes the system report a connection as closed when its other end has vanished for a minute. That also covers connections
// that may be silent.
void enableKeepAlive(int socket) {
  constexpr std::tuple<int, int, int> options[] = {{SOL_SOCKET, SO_KEEPALIVE, 1},
                                                   {IPPROTO_TCP, TCP_KEEPIDLE, 30},
                                                   {IPPROTO_TCP, TCP_KEEPINTVL, 10},
                                                   {IPPROTO_TCP, TCP_KEEPCNT, 3},
                                                   {IPPROTO_TCP, TCP_USER_TIMEOUT, 60'000}};
  for (const auto& [level, option, value] : options) setsockopt(socket, level, option, &value, sizeof value);
}

std::filesystem::path accountsIn(const std::filesystem::path& data) { return data / "accounts.db"; }

}  // namespace

int64_t steadyTime() {
  return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

int64_t threadCpuTime() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return time.tv_sec * 1'000'000 + time.tv_nsec / 1000;
}

struct Server::Running {
  using Connect = std::function<std::shared_ptr<Connection>(Socket)>;
  struct Listener {
    tcp::acceptor acceptor;
    Connect connect;
    bool isPaused = false;  // accepting has failed; tick() tries again
  };

  explicit Running(const Options& options)
      : world{Content(options.content / "data"),
              Accounts(accountsIn(options.data)),
              options.now,
              options.steady,
              options.address,
              options.standInShop,
              options.content / "patch",
              options.cpuTime,
              options.data,
              options.fileHosts} {
    if (!options.certificate.empty() || !options.key.empty()) certificate.emplace(options.certificate, options.key);
    world.isOwnName = [this, names = options.names](const std::string& name) {
      return std::ranges::count(names, name) || (certificate && certificate->isValidFor(name));
    };
    if (!options.standInShop) sellNothingForMoney(world.content);
    bool listening = false;
    for (int tries = 0; !listening; ++tries) {
      if (options.address.empty()) world.address = randomLoopbackAddress(world.random);
      listening = listen(options.port, !options.address.empty() || tries > 50);
    }
    std::ostringstream url;  // puts an IPv6 address in brackets
    url << (certificate ? "https://" : "http://")
        << tcp::endpoint(asio::ip::make_address(world.address), listeners[0].acceptor.local_endpoint().port());
    world.url = url.str();
    if (options.seed) world.random.seed(options.seed);
    for (Listener& listener : listeners) accept(listener);
    world.connections.defer = [this](auto rest) { asio::post(context, std::move(rest)); };
    tick();
    thread = std::thread([this] { run(); });
  }
  ~Running() {
    context.stop();
    thread.join();
  }

  // An exception ends only the current task, not the game that this server may run in.
  void run() {
    while (!context.stopped()) try {
        context.run();
      } catch (const std::exception& error) {
        world.log(logs::error, "the server", error.what());
      }
  }

  // Opens all ports or none. If one is taken, returns false, or throws if `final`.
  bool listen(uint16_t port, bool final) {
    std::vector<std::pair<uint16_t, Connect>> all{
        {port, [this](Socket socket) { return httpConnection(std::move(socket), world); }}};
    for (const auto& [port, channel] : playerPorts)
      all.push_back({port, [this, channel](Socket socket) { return playerConnection(std::move(socket), world, channel); }});
    listeners.clear();
    const auto address = listenAddress(world.address, context);
    for (const auto& [number, connect] : all) {
      try {
        listeners.push_back({tcp::acceptor(context, {address, number}), connect});
        listeners.back().acceptor.non_blocking(true);
      } catch (const std::system_error& error) {
        if (final)
          throw AddressTaken("no server on " + world.address + " port " + std::to_string(number) + ": " +
                             error.code().message());
        return false;
      }
    }
    return true;
  }

  // Closes the connection with the longest silence when file handles run out.
  void freeFileHandle() {
    constexpr size_t otherFiles = 100;
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    if (connections.size() + otherFiles < files.rlim_cur) return;
    const auto silence = [](const auto& connection) { return connection->silence(); };
    const auto longest = std::ranges::max_element(connections, {}, silence);
    if (longest != connections.end() && silence(*longest) > 0) (*longest)->close();
  }

  // Closes the largest connections when all together use too much memory. Otherwise, an attacker could fill it with endless
  // messages, or with answers that they never read.
  void limitMemory() {
    constexpr size_t limit = 256 << 20;
    const auto size = [](const auto& connection) { return connection->memoryUse(); };
    size_t all = 0;
    for (const auto& connection : connections) all += size(connection);
    while (all > limit) {
      const auto& largest = *std::ranges::max_element(connections, {}, size);
      all -= size(largest);
      largest->close();
    }
  }

  void accept(Listener& listener) {
    listener.acceptor.async_wait(tcp::acceptor::wait_read, [this, &listener](Error error) {
      if (error) return;
      constexpr int atOnce = 50;  // if it were only one, each new connection would wait for the messages of all players
      listener.isPaused = true;   // in case accepting fails or throws
      for (int i = 0; i < atOnce && !error; ++i) error = acceptOne(listener);
      if (error && error != asio::error::would_block) return;
      listener.isPaused = false;
      accept(listener);
    });
  }

  Error acceptOne(Listener& listener) {
    freeFileHandle();
    OpenSocket socket(context);
    Error error;
    listener.acceptor.accept(socket, error);
    if (error || exceedsLimit(socket)) return error;
    socket.set_option(tcp::no_delay(true), error);
    enableKeepAlive(socket.native_handle());
    connections.push_back(listener.connect({std::move(socket), certificate ? &*certificate : nullptr}));
    connections.back()->process();
    return {};
  }

  // True if too many connections come from one address. Each encrypted one begins with half a millisecond of work. The limit
  // is high, because many players may share an address.
  bool exceedsLimit(const OpenSocket& socket) {
    constexpr int limit = 6000;
    const std::string from = certificate ? remoteAddress(socket) : "";
    return !from.empty() && connectionCounts.count(from, world.steady()) > limit;
  }

  void tick() {
    timer.expires_after(tickInterval);
    timer.async_wait([this](Error error) {
      if (error) return;
      tick();
      for (const auto& connection : connections) connection->closeIfLost();
      limitMemory();
      std::erase_if(connections, [](const auto& connection) { return !connection->open(); });
      for (Listener& listener : listeners)
        if (std::exchange(listener.isPaused, false)) accept(listener);
      world.tick();
    });
  }

  bool idle() {
    world.tick();
    const auto hasNoPending = [](Listener& listener) {
      pollfd state{listener.acceptor.native_handle(), POLLIN, 0};
      return poll(&state, 1, 0) == 0;
    };
    return std::ranges::all_of(listeners, hasNoPending) &&
           std::ranges::all_of(connections, [](const auto& connection) { return connection->idle(); });
  }

  World world;
  std::optional<Certificate> certificate;
  MinuteCounter connectionCounts;  // connections by address
  asio::io_context context{1};
  asio::steady_timer timer{context};
  std::vector<Listener> listeners;
  std::vector<std::shared_ptr<Connection>> connections;
  std::thread thread;
};

Server::Server(Options options) : running(std::make_unique<Running>(options)) {}
Server::~Server() = default;

const std::string& Server::address() const { return running->world.address; }

const std::string& Server::url() const { return running->world.url; }

bool Server::idle() {
  return asio::post(running->context, std::packaged_task<bool()>([this] { return running->idle(); })).get();
}

}  // namespace server
