// HTTP requests. They make progress in pump(), which runs once a tick, and end on the main thread. Sent and received content
// is never logged.
#pragma once
#include "hash.h"

namespace http {

// A request in progress, or its answer. Destroying it cancels the request.
class Request {
 public:
  Request();
  ~Request();
  Request(Request&&) noexcept;
  Request& operator=(Request&&) noexcept;

  bool done() const;          // also true if there was no request
  bool ok() const;            // a complete answer came, with a status from 200 to 299
  bool noConnection() const;  // no answer came: no network, an unknown or silent server, or a broken connection
  int status() const;         // 0 without an answer
  const std::string& text() const;
  const std::string& error() const;  // for the log, in English; empty when ok

 private:
  friend struct Transfers;
  friend Request post(const std::string&, const std::string&);
  friend Request download(const std::string&, const std::filesystem::path&, const std::optional<Hash>&);
  struct Transfer;
  std::unique_ptr<Transfer> transfer;
};

Request get(const std::string& address);
Request post(const std::string& address, const std::string& form);  // form: name=value&name=value, already escaped

// Downloads into a file, which appears only when complete. With a hash, the content must match it.
Request download(const std::string& address, const std::filesystem::path& path, const std::optional<Hash>& hash = {});

std::string hostOf(const std::string& address);       // the host's name in lower case, or its IP address
std::string interfaceOf(const std::string& address);  // the network interface of a link-local address: "eth0"
// The host name that the server must prove with a certificate; empty if the connection isn't encrypted.
std::string certificateHost(const std::string& address);

void pump();
int running();  // number of requests in progress

}  // namespace http
