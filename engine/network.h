// How bad the network is. Tools and tests say so; the game itself never does.
#pragma once

namespace network {

inline bool away = false;  // nothing gets through

struct Delivery {
  bool lost = false;  // the server has done what it was asked, and nobody hears of it
  int64_t late = 0;   // milliseconds
};
// How the answer to a request comes; what was only fetched has no form.
inline std::function<Delivery(const std::string& address, const std::string& form)> deliver;

}  // namespace network
