// Requests, pages for the browser, and the files of the patch.
#include "http.h"
#include "request.h"
#include "socket_connection.h"
#include "web_page.h"

namespace server {
namespace {

// "ko_KR.UTF-8" tells where its owner lives.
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
  bool isLost(int64_t silence) const override { return silence > longestSilence; }

  bool step() override {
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
    const std::string from = address.empty() ? request.forwardedFor : address;
    if (request.path == "/Server.aspx") {
      if (request.method != "POST") throw HttpError(405, "Method Not Allowed");
      wire::Form form;
      try {
        form = wire::readForm(request.body);
      } catch (const std::runtime_error&) {
        throw HttpError(400, "Bad Request");
      }
      refuseTooMany(from, form["User"], form["authkey"]);
      return reply("text/plain; charset=utf-8", wire::numbered(answer(world, form, from), ++world.answers));
    }
    if (request.method != "GET") throw HttpError(405, "Method Not Allowed");
    refuseTooMany(from);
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

  // A game that is played with both hands asks a few times in a second, and seldom so for long. Many players may come from
  // one address, which a player's id can look like. On this machine nobody is counted.
  void refuseTooMany(const std::string& from, const std::string& player = "", const std::string& key = "") {
    constexpr int mostOfPlayer = 600, mostFromAddress = 6000;
    const bool known = world.isKey(player, key);
    if (!from.empty() &&
        world.requests.count(known ? "player " + player : from, world.steady()) > (known ? mostOfPlayer : mostFromAddress))
      throw HttpError(429, "Too Many Requests");
  }

  RequestReader requests;
};

}  // namespace

std::shared_ptr<Connection> httpConnection(Socket socket, World& world) {
  return std::make_shared<HttpConnection>(std::move(socket), world);
}

}  // namespace server
