#include "http.h"

#include <curl/curl.h>
#include <sys/socket.h>

#include "clock.h"
#include "files.h"
#include "format.h"
#include "network.h"

namespace http {
namespace {

constexpr long silenceLimit = 8;  // seconds without an answer after which a connection counts as lost

// Resets a connection instead of closing it normally. After a normal close, the system would keep resending lost data: the
// server might do half a minute later what the player was told had failed.
int resetConnection(void*, curl_socket_t socket, curlsocktype) {
  const linger noLinger{.l_onoff = 1, .l_linger = 0};
  setsockopt(socket, SOL_SOCKET, SO_LINGER, &noLinger, sizeof noLinger);
  return CURL_SOCKOPT_OK;
}

std::string urlPart(const std::string& address, CURLUPart which) {
  const std::unique_ptr<CURLU, void (*)(CURLU*)> url(curl_url(), curl_url_cleanup);
  curl_url_set(url.get(), CURLUPART_URL, address.c_str(), CURLU_GUESS_SCHEME);
  char* found = nullptr;
  curl_url_get(url.get(), which, &found, 0);
  const std::string text = found ? found : "";
  curl_free(found);
  return text;
}

}  // namespace

struct Request::Transfer {
  static constexpr size_t maxSize = 64 << 20;
  CURL* curl = nullptr;
  std::string text, error;
  std::optional<files::Writer> file;
  std::optional<Hash> hash;
  Hasher hasher;
  long status = 0;
  size_t received = 0;  // bytes, after decompression
  bool ended = false, noConnection = false;
  network::Delivery delivery;
  int64_t arrivalTime = 0;

  bool done() const { return ended && Clock::steady() >= arrivalTime; }

  ~Transfer();
  size_t receive(std::string_view bytes);
  void finish(CURLcode result);
};

// Runs all requests, so that they share connections.
struct Transfers {
  CURLM* multi;
  int running = 0;
  int64_t lastFailure = 0;  // time of the last failed connection

  Transfers() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    multi = curl_multi_init();
  }
  static Transfers& all() {
    static Transfers& transfers = *new Transfers;  // never destroyed: requests may outlive other statics
    return transfers;
  }

  Request start(const std::string& address, const std::string& form = {}) {
    constexpr const char* unreachable = "http://127.0.0.1:1";
    Request request;
    request.transfer = std::make_unique<Request::Transfer>();
    Request::Transfer& transfer = *request.transfer;
    if (network::deliver) transfer.delivery = network::deliver(address, form);
    CURL* curl = transfer.curl = curl_easy_init();
    curl_easy_setopt(curl, CURLOPT_URL, network::offline ? unreachable : address.c_str());
    curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(curl, CURLOPT_SSL_VERIFYPEER, 1L);  // sends nothing to a server without a valid certificate
    curl_easy_setopt(curl, CURLOPT_SSL_VERIFYHOST, 2L);
    if (address.starts_with("https:")) curl_easy_setopt(curl, CURLOPT_REDIR_PROTOCOLS_STR, "https");
    curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(curl, CURLOPT_MAXREDIRS, 5L);
    curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT, 15L);
    curl_easy_setopt(curl, CURLOPT_LOW_SPEED_LIMIT, 1L);  // gives up after half a minute without data
    curl_easy_setopt(curl, CURLOPT_LOW_SPEED_TIME, 30L);
    curl_easy_setopt(curl, CURLOPT_BUFFERSIZE, 64 * 1024L);
    curl_easy_setopt(curl, CURLOPT_ACCEPT_ENCODING, "");
    curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(curl, CURLOPT_SOCKOPTFUNCTION, resetConnection);
    curl_easy_setopt(curl, CURLOPT_QUICK_EXIT, 1L);  // cancelling doesn't wait for DNS
    // After a change of network, old connections are dead, but don't report it. So after a failure, no earlier connection is
    // used again. For a few seconds, new requests also don't share a connection with requests that are still waiting.
    const long sinceFailure = long(Clock::steady() - lastFailure) / 1000;
    curl_easy_setopt(curl, CURLOPT_FRESH_CONNECT, long(sinceFailure < silenceLimit));
    curl_easy_setopt(curl, CURLOPT_MAXLIFETIME_CONN, std::max(sinceFailure, 1L));
    if (address.starts_with("http://127.")) curl_easy_setopt(curl, CURLOPT_PROXY, "");
    curl_easy_setopt(curl, CURLOPT_PRIVATE, &transfer);
    curl_easy_setopt(curl, CURLOPT_WRITEDATA, &transfer);
    curl_easy_setopt(
        curl, CURLOPT_WRITEFUNCTION,
        +[](char* bytes, size_t, size_t size, Request::Transfer* to) { return to->receive({bytes, size}); });
    curl_multi_add_handle(multi, curl);
    ++running;
    return request;
  }

  void pump() {
    int left;
    curl_multi_perform(multi, &left);
    while (CURLMsg* message = curl_multi_info_read(multi, &left)) {
      if (message->msg != CURLMSG_DONE) continue;
      Request::Transfer* transfer;
      curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
      transfer->finish(message->data.result);
    }
  }

  void end(CURL* curl) {
    curl_multi_remove_handle(multi, curl);
    curl_easy_cleanup(curl);
    --running;
  }
};

Request::Transfer::~Transfer() {
  if (curl) Transfers::all().end(curl);
}

size_t Request::Transfer::receive(std::string_view bytes) {
  curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
  if ((received += bytes.size()) > maxSize) {
    error = "the answer doesn't end";
    return 0;
  }
  if (!file || status < 200 || status > 299) {
    text += bytes;
    return bytes.size();
  }
  try {
    file->write(bytes);
    if (hash) hasher.add(bytes);
    return bytes.size();
  } catch (const std::exception& failure) {
    error = failure.what();
    return 0;
  }
}

void Request::Transfer::finish(CURLcode result) {
  curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
  Transfers::all().end(std::exchange(curl, nullptr));
  ended = true;
  if (delivery.lost && result == CURLE_OK) result = CURLE_RECV_ERROR;
  if (delivery.delay) arrivalTime = Clock::steady() + delivery.delay;
  if (result != CURLE_OK) {
    noConnection = error.empty();
    if (noConnection) {
      error = curl_easy_strerror(result);
      Transfers::all().lastFailure = Clock::steady();
    }
  } else if (status < 200 || status > 299) {
    error = "status " + std::to_string(status);
  } else if (hash && hasher.finish() != *hash) {
    error = "the content is damaged";
  } else if (file) {
    try {
      file->commitQuickly();  // doesn't wait for the disk: a file damaged by a power failure can be downloaded again
    } catch (const std::exception& failure) {
      error = failure.what();
    }
  }
  file.reset();
}

Request::Request() = default;
Request::~Request() = default;
Request::Request(Request&&) noexcept = default;
Request& Request::operator=(Request&&) noexcept = default;

bool Request::done() const { return !transfer || transfer->done(); }
bool Request::ok() const { return transfer && transfer->done() && transfer->error.empty(); }
bool Request::noConnection() const { return transfer && transfer->noConnection; }
int Request::status() const { return transfer ? int(transfer->status) : 0; }

const std::string& Request::text() const {
  static const std::string none;
  return transfer ? transfer->text : none;
}
const std::string& Request::error() const {
  static const std::string none;
  return transfer ? transfer->error : none;
}

Request get(const std::string& address) { return Transfers::all().start(address); }

Request post(const std::string& address, const std::string& form) {
  Request request = Transfers::all().start(address, form);
  CURL* curl = request.transfer->curl;
  curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, 0L);                // the form is for this server only
  curl_easy_setopt(curl, CURLOPT_LOW_SPEED_TIME, silenceLimit - 5);  // curl averages the speed over 5 seconds
  curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(form.size()));
  curl_easy_setopt(curl, CURLOPT_COPYPOSTFIELDS, form.data());
  return request;
}

Request download(const std::string& address, const std::filesystem::path& path, const std::optional<Hash>& hash) {
  Request request = Transfers::all().start(address);
  request.transfer->hash = hash;
  try {
    request.transfer->file.emplace(path);
  } catch (const std::exception& failure) {
    request.transfer->error = failure.what();
    request.transfer->finish(CURLE_WRITE_ERROR);
  }
  return request;
}

std::string hostOf(const std::string& address) {
  const std::string host = lowerCase(urlPart(address, CURLUPART_HOST));
  return host.starts_with('[') ? host.substr(1, host.size() - 2) : host;  // IPv6 addresses are in brackets
}

std::string interfaceOf(const std::string& address) { return urlPart(address, CURLUPART_ZONEID); }

std::string certificateHost(const std::string& address) {
  return urlPart(address, CURLUPART_SCHEME) == "https" ? hostOf(address) : "";
}

void pump() { Transfers::all().pump(); }
int running() { return Transfers::all().running; }

}  // namespace http
