#include "http.h"

#include <zlib.h>

#include "engine/format.h"

namespace server {
namespace {

constexpr size_t maxHeadSize = 16 << 10, maxBodySize = 64 << 10;

bool same(std::string_view a, std::string_view b) {
  return std::ranges::equal(a, b, [](char x, char y) { return std::tolower(uint8_t(x)) == std::tolower(uint8_t(y)); });
}

std::string_view trimmed(std::string_view text) {
  while (text.starts_with(' ') || text.starts_with('\t')) text.remove_prefix(1);
  while (text.ends_with(' ') || text.ends_with('\t')) text.remove_suffix(1);
  return text;
}

HttpRequest readRequestLine(std::string_view line) {
  const auto words = split(line, ' ');
  if (words.size() != 3 || words[0].empty() || !words[1].starts_with('/')) throw HttpError(400, "Bad Request");
  if (words[2] != "HTTP/1.1" && words[2] != "HTTP/1.0") throw HttpError(505, "HTTP Version Not Supported");
  return {std::string(words[0]), std::string(words[1]), "", words[2] == "HTTP/1.1"};
}

}  // namespace

bool RequestReader::readHead() {
  constexpr std::string_view ending = "\r\n\r\n";
  const size_t end = bytes.find(ending, searched);
  if (std::min(end, bytes.size()) > maxHeadSize) throw HttpError(431, "Request Header Fields Too Large");
  if (end == bytes.npos) {
    searched = bytes.size() - std::min(bytes.size(), ending.size() - 1);
    return false;
  }
  std::string_view head = std::string_view(bytes).substr(0, end);
  const auto line = [&] {
    const std::string_view first = head.substr(0, head.find("\r\n"));
    head.remove_prefix(std::min(head.size(), first.size() + 2));
    return first;
  };
  HttpRequest request = readRequestLine(line());
  std::optional<size_t> contentLength;
  while (!head.empty()) {
    const std::string_view field = line();
    const size_t colon = field.find(':');
    if (colon == 0 || colon == field.npos || field.substr(0, colon).find_first_of(" \t") != field.npos)
      throw HttpError(400, "Bad Request");
    const std::string_view name = field.substr(0, colon), value = trimmed(field.substr(colon + 1));
    if (same(name, "Transfer-Encoding")) throw HttpError(501, "Not Implemented");
    if (same(name, "Connection")) request.keepAlive = request.keepAlive && !same(value, "close");
    if (same(name, "Accept-Encoding")) request.acceptsGzip = value.find("gzip") != value.npos;
    if (same(name, "X-Forwarded-For")) request.forwardedFor = trimmed(value.substr(value.rfind(',') + 1));
    if (!same(name, "Content-Length")) continue;
    if (contentLength || value.empty() || value.find_first_not_of("0123456789") != value.npos)
      throw HttpError(400, "Bad Request");
    if (value.size() > 7 || size_t(parseInt(value)) > maxBodySize) throw HttpError(413, "Content Too Large");
    contentLength = parseInt(value);
  }
  bytes.erase(0, end + ending.size());
  searched = 0;
  length = contentLength.value_or(0);
  begun = std::move(request);
  return true;
}

std::optional<HttpRequest> RequestReader::next() {
  if ((!begun && !readHead()) || bytes.size() < length) return {};
  begun->body = bytes.substr(0, length);
  bytes.erase(0, length);
  return std::exchange(begun, {});
}

std::string httpHead(int status, std::string_view reason, std::string_view type, size_t length, bool keepAlive,
                     std::string_view encoding) {
  std::string head = "HTTP/1.1 " + std::to_string(status) + " ";
  head.append(reason).append("\r\nContent-Type: ").append(type);
  head += "\r\nContent-Length: " + std::to_string(length);
  if (!encoding.empty()) head.append("\r\nContent-Encoding: ").append(encoding);
  return head + (keepAlive ? "\r\n\r\n" : "\r\nConnection: close\r\n\r\n");
}

std::string httpAnswer(int status, std::string_view reason, std::string_view type, std::string_view body, bool keepAlive) {
  return httpHead(status, reason, type, body.size(), keepAlive).append(body);
}

std::string gzipped(std::string_view body) {
  constexpr int maxWindow = 15, asGzip = 16, maxMemory = 9;
  z_stream stream{};
  if (deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, maxWindow + asGzip, maxMemory, Z_DEFAULT_STRATEGY) != Z_OK)
    throw std::bad_alloc();
  std::string packed(deflateBound(&stream, body.size()), '\0');
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(body.data()));
  stream.avail_in = uInt(body.size());
  stream.next_out = reinterpret_cast<Bytef*>(packed.data());
  stream.avail_out = uInt(packed.size());
  deflate(&stream, Z_FINISH);
  packed.resize(stream.total_out);
  deflateEnd(&stream);
  return packed;
}

std::optional<std::filesystem::path> fileBelow(const std::filesystem::path& folder, std::string_view address) {
  std::filesystem::path path = folder;
  for (std::string_view name : split(address, '/')) {
    const auto plain = [](char c) { return std::isalnum(uint8_t(c)) || c == '_' || c == '-' || c == '.'; };
    if (name.empty() || name.starts_with('.') || !std::ranges::all_of(name, plain)) return {};
    path /= name;
  }
  if (!std::filesystem::is_regular_file(path)) return {};
  return path;
}

}  // namespace server
