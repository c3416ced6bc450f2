// HTTP/1.1 for games: form posts and plain downloads. Everything else gets an error status.
#pragma once

namespace server {

struct HttpRequest {
  std::string method, path, body;
  bool keepAlive = true;
  std::string forwardedFor{};  // the player's address, as reported by a proxy
  bool acceptsGzip = false;
};

struct HttpError : std::runtime_error {
  HttpError(int status, const char* reason) : std::runtime_error(reason), status(status) {}
  int status;
};

// Splits the bytes of a connection into requests. Each header is parsed only once, even if the body arrives slowly.
class RequestReader {
 public:
  void add(std::string_view more) { bytes += more; }
  std::optional<HttpRequest> next();  // none if more bytes are needed
  size_t unfinished() const { return bytes.size(); }

 private:
  bool readHead();

  std::string bytes;
  size_t searched = 0;               // no header ends before this position
  std::optional<HttpRequest> begun;  // a request whose body is still incomplete
  size_t length = 0;                 // of its body
};

std::string httpHead(int status, std::string_view reason, std::string_view type, size_t length, bool keepAlive,
                     std::string_view encoding = {});
std::string gzipped(std::string_view body);
std::string httpAnswer(int status, std::string_view reason, std::string_view type, std::string_view body, bool keepAlive);

// Returns the file in a folder that a URL path names. None if there is no such file, or if the path could lead outside the
// folder.
std::optional<std::filesystem::path> fileBelow(const std::filesystem::path& folder, std::string_view address);

}  // namespace server
