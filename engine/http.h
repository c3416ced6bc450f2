// HTTP requests. They go on with pump(), once a tick, and end on the main thread. Nothing of what is sent or
// received is ever logged.
#pragma once
#include "hash.h"

namespace http {

// A request on its way or its answer. Dropping it cancels it.
class Request {
 public:
  Request();
  ~Request();
  Request(Request&&) noexcept;
  Request& operator=(Request&&) noexcept;

  bool done() const;          // also true when there never was one
  bool ok() const;            // a whole answer came, with a status from 200 to 299
  bool noConnection() const;  // none came: no network, an unknown or silent server, a broken connection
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
Request post(const std::string& address, const std::string& form);  // name=value&name=value, already escaped

// Into a file, which appears whole or not at all; with a hash only when it holds just that content.
Request download(const std::string& address, const std::filesystem::path& path, const std::optional<Hash>& hash = {});

std::string hostOf(const std::string& address);       // its name, in small letters, or its number
std::string interfaceOf(const std::string& address);  // through which a link-local number is reached: "eth0"
// The one that the server at an https address must prove; empty: it is spoken to openly.
std::string nameToProve(const std::string& address);

void pump();
int running();  // requests without an answer yet

}  // namespace http
