// Simulates a bad network. Only tools and tests set these values, never the game itself.
#pragma once

namespace network {

inline bool offline = false;  // no connection at all

struct Delivery {
  bool lost = false;  // the server handles the request, but the answer gets lost
  int64_t delay = 0;  // in milliseconds
};
// Decides how the answer to a request arrives. The form is empty for requests that only fetch something.
inline std::function<Delivery(const std::string& address, const std::string& form)> deliver;

}  // namespace network
