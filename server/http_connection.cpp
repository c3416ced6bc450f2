// HTTP connections: requests, web pages and patch files.
#include "http.h"
#include "request.h"
#include "socket_connection.h"
#include "web_page.h"

namespace server {
namespace {

// Returns the country from the machine's locale, such as KR from "ko_KR.UTF-8".
std::string countryOfMachine() {
  const char* locale = std::getenv("LANG");
  const std::string_view name = locale ? locale : "";
  return name.size() >= 5 && name[2] == '_' ? std::string(name.substr(3, 2)) : "GB";
}

class HttpConnection : public Connection {
 public:
  using Connection::Connection;

 private:
  void received(std::string_view bytes) override { requests.add(bytes); }
  size_t unfinished() const override { return requests.unfinished(); }
  bool isLost(int64_t silence) const override { return silence > maxSilence; }

  bool handleNext() override {
    try {
      const auto request = requests.next();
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
    const std::string from = address.empty() ? networkOf(request.forwardedFor) : address;
    if (request.path == "/Server.aspx") {
      if (request.method != "POST") throw HttpError(405, "Method Not Allowed");
      wire::Form form;
      try {
        form = wire::readForm(request.body);
      } catch (const std::runtime_error&) {
        throw HttpError(400, "Bad Request");
      }
      const auto limits = rateLimits(from, form["User"], form["authkey"]);
      enforceLimits(limits);
      const int64_t before = world.cpuTime();
      sendAnswer(answer(world, form, from), request);
      for (const RateLimit& limit : limits) world.cpuTimes.count(limit.name, world.steady(), int(world.cpuTime() - before));
      return;
    }
    if (request.method != "GET") throw HttpError(405, "Method Not Allowed");
    enforceLimits(rateLimits(from));
    if (request.path == "/country") return reply("application/json", "{\"countryCode\": \"" + countryOfMachine() + "\"}");
    if (const auto page = webPage(world.content, request.path)) return reply("text/html; charset=utf-8", *page);
    constexpr std::string_view patchFiles = "/patch/";
    if (request.path.starts_with(patchFiles))
      if (const auto path = fileBelow(world.patch, std::string_view(request.path).substr(patchFiles.size()))) {
        const auto file = std::make_shared<files::Mapped>(*path);
        return send(httpHead(200, "OK", "application/octet-stream", file->content().size(), request.keepAlive), file);
      }
    send(httpAnswer(404, "Not Found", "text/plain", "Not Found", request.keepAlive));
  }

  // Sends an answer. The game data is by far the longest one and the same for everybody, so it is compressed only once.
  void sendAnswer(std::string text, const HttpRequest& request) {
    constexpr std::string_view type = "text/plain; charset=utf-8";
    if (!request.acceptsGzip || text != world.content.gameData())
      return send(
          httpAnswer(200, "OK", type, wire::withSequenceNumber(std::move(text), ++world.answers), request.keepAlive));
    const std::string& packed = world.content.packedGameData();
    send(httpHead(200, "OK", type, packed.size(), request.keepAlive, "gzip") + packed);
  }

  // Rate limits. A player who taps as fast as possible sends ten requests a second and costs 0.4 s of processor time a
  // minute; others need a tenth of that. Many players may share an address. Requests without a valid session key have a
  // separate limit for each address, so they can't lock the players out. This machine itself has no limits.
  struct RateLimit {
    std::string name;
    int requests, cpuTime;  // limits for one minute; cpuTime in microseconds
  };
  std::vector<RateLimit> rateLimits(const std::string& from, const std::string& player = "",
                                    const std::string& key = "") const {
    constexpr int second = 1'000'000;
    if (from.empty()) return {};
    if (!world.isSessionKey(player, key)) return {{somebodyAt(from), 6000, 6 * second}};
    return {{player, 1200, 2 * second}, {"players at " + from, 60'000, 15 * second}};
  }
  void enforceLimits(const std::vector<RateLimit>& limits) {
    for (const auto& [name, requests, cpuTime] : limits)
      if (world.requests.count(name, world.steady()) > requests || world.cpuTimes.hasReached(cpuTime, name, world.steady()))
        throw HttpError(429, "Too Many Requests");
  }

  RequestReader requests;
};

}  // namespace

std::shared_ptr<Connection> httpConnection(Socket socket, World& world) {
  return std::make_shared<HttpConnection>(std::move(socket), world);
}

}  // namespace server
