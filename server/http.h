// HTTP/1.1 as the game speaks it: form posts and plain downloads. Anything else is refused with its status.
#pragma once

namespace server {

struct HttpRequest {
  std::string method, path, body;
  bool keepAlive = true;
  std::string forwardedFor{};  // the player's address, as a proxy names it
  bool takesGzip = false;
};

struct HttpError : std::runtime_error {
  HttpError(int status, const char* reason) : std::runtime_error(reason), status(status) {}
  int status;
};

// Finds the requests in what a connection delivers. Each head is read once, however slowly its body comes.
class RequestReader {
 public:
  void add(std::string_view more) { bytes += more; }
  std::optional<HttpRequest> next();  // none: more has to come
  size_t unfinished() const { return bytes.size(); }

 private:
  bool readHead();

  std::string bytes;
  size_t searched = 0;               // no head ends before that
  std::optional<HttpRequest> begun;  // its body has yet to come
  size_t length = 0;                 // of that
};

std::string httpHead(int status, std::string_view reason, std::string_view type, size_t length, bool keepAlive,
                     std::string_view encoding = {});
std::string gzipped(std::string_view body);
std::string httpAnswer(int status, std::string_view reason, std::string_view type, std::string_view body, bool keepAlive);

// The file that an address below a folder names; none when it could lead elsewhere.
std::optional<std::filesystem::path> fileBelow(const std::filesystem::path& folder, std::string_view address);

}  // namespace server
