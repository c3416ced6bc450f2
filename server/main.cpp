// The stand-alone server, for any number of games.
#include <sys/resource.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>

#include "engine/clock.h"
#include "engine/date.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/http.h"
#include "server.h"

namespace {

uint16_t portOf(const char* text) {
  const int port = parseInt(text);
  if (port < 0 || port > 65535) throw std::runtime_error("not a port: " + std::string(text));
  return uint16_t(port);
}

std::string fileHost(std::string address) {
  if (!address.starts_with("http") || address.find_first_of(",|*") != address.npos)
    throw std::runtime_error("not the address of a file host: " + address);
  while (address.ends_with('/')) address.pop_back();
  return address;
}

// Returns the host name in an address that players type. Games sign this name when they sign in.
std::string hostIn(const std::string& address) {
  const std::string host = http::hostOf(address);
  if (host.empty()) throw std::runtime_error("not a host name: " + address);
  return host;
}

constexpr const char* defaultAddress = "127.0.0.1";

constexpr const char* help =
    R"(glimmerton-server [--address IP] [--name HOST] [--port N] [--data DIR] [--content DIR] [--certificate FILE --key FILE]
    [--files URL] [--shop stand-in]
  --address  the address at which games reach this machine; default: 127.0.0.1, for games on this machine only
  --name     the host name that players use instead, as in http://play.example.org:8080; not needed for names in the
             certificate
  --port     the port that players connect to; default: 8080
  --data     the folder for the accounts; default: data
  --content  the folder with the built content
  --certificate, --key  encrypt all connections; players then join with https
  --files    a plain file host with a copy of the content's folder "patch", from which games download. Given several times,
             each game picks one at random
  --shop     stand-in: gives products away to everybody who says that they have paid. For trying things out, never for
             strangers. By default, nothing is sold for money
)";

server::Options readOptions(int argc, char** argv) {
  server::Options options{.content = files::shippedFolder(), .address = defaultAddress, .port = 8080};
  const std::map<std::string_view, std::function<void(const char*)>> all{
      {"--address", [&](const char* value) { options.address = value; }},
      {"--name", [&](const char* value) { options.names.push_back(hostIn(value)); }},
      {"--port", [&](const char* value) { options.port = portOf(value); }},
      {"--data", [&](const char* value) { options.data = value; }},
      {"--content", [&](const char* value) { options.content = value; }},
      {"--certificate", [&](const char* value) { options.certificate = value; }},
      {"--key", [&](const char* value) { options.key = value; }},
      {"--files", [&](const char* value) { options.fileHosts.push_back(fileHost(value)); }},
      {"--shop", [&](const char* value) { options.standInShop = value == std::string_view("stand-in"); }}};
  for (int i = 1; i < argc; i += 2) {
    const auto option = all.find(argv[i]);
    if (option == all.end() || i + 1 == argc)
      throw std::runtime_error("unknown option, or its value is missing: " + std::string(argv[i]) + "; see --help");
    option->second(argv[i + 1]);
  }
  if (options.certificate.empty() != options.key.empty())
    throw std::runtime_error("--certificate and --key must be used together");
  return options;
}

void checkFolders(const server::Options& options) {
  if (!exists(options.content / "data/tables"))
    throw std::runtime_error("there are no tables in " + options.content.string() + "; ./serve builds them");
  std::error_code impossible;
  create_directories(options.data, impossible);
  if (access(options.data.c_str(), W_OK) != 0)
    throw std::runtime_error("can't write to " + absolute(options.data).string() +
                             "; choose another folder for the accounts with --data");
}

// Starts the server. Games only know fixed ports, so a second server on this machine gets another address.
std::unique_ptr<server::Server> start(server::Options options) {
  try {
    return std::make_unique<server::Server>(options);
  } catch (const server::AddressTaken&) {
    if (options.address != defaultAddress) throw;
    options.address.clear();
    return std::make_unique<server::Server>(options);
  }
}

// Waits for the right date. A machine without a battery for its clock starts with an old date, until a time server has
// answered. If that takes longer than ten minutes, the accounts must have had a wrong date. Returns false if the server is
// stopped meanwhile.
bool waitForCorrectDate(const std::filesystem::path& data, const sigset_t& stop) {
  constexpr std::chrono::hours correction(1);
  const auto isDateBehind = [&] {
    std::error_code missing;  // a missing file counts as very old
    return std::ranges::any_of(std::array{"accounts.db", "accounts.db-wal"}, [&](const char* file) {
      return std::filesystem::last_write_time(data / file, missing) >
             std::filesystem::file_time_type::clock::now() + correction;
    });
  };
  if (!isDateBehind()) return true;
  logs::warning("the accounts were written later than now. Waiting ten minutes for the right date");
  const timespec second{1, 0};
  for (int seconds = 600; seconds > 0 && isDateBehind(); --seconds)
    if (sigtimedwait(&stop, nullptr, &second) > 0) return false;
  return true;
}

void allowManyConnections() {  // a player needs three or four
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
}

// Adds the date to each line of the log, which also contains players' questions and reports.
void addDatesToLog() {
  static const logs::Sink write = logs::setSink([](logs::Level level, std::string_view text) {
    std::fprintf(stderr, "%s ", formatDate(Clock::realDate()).c_str());
    write(level, text);
  });
}

}  // namespace

int main(int argc, char** argv) try {
  if (argc > 1 && argv[argc - 1] == std::string_view("--help")) return std::fputs(help, stdout) < 0;
  addDatesToLog();
  sigset_t stop;
  sigemptyset(&stop);
  sigaddset(&stop, SIGINT);
  sigaddset(&stop, SIGTERM);
  pthread_sigmask(SIG_BLOCK, &stop, nullptr);  // before the server's thread starts
  allowManyConnections();
  const server::Options options = readOptions(argc, argv);
  checkFolders(options);
  if (!waitForCorrectDate(options.data, stop)) return 0;
  const auto server = start(options);
  logs::info(formatText("The server runs at {0}, with its accounts in {1}; stop it with Ctrl-C", server->url(),
                        canonical(options.data).string()));
  int signal = 0;
  sigwait(&stop, &signal);
} catch (const std::exception& error) {
  logs::error(error.what());
  return 1;
}
