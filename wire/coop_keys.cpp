/*
 * Adds up keys band by band: 12 stages with ends 10#20 and rates 1#3 give 10 * 1 + 2 * 3 = 16.
 */
#include "coop_keys.h"

#include "engine/format.h"

int64_t wire::coopKeys(int64_t stages, std::string_view ends, std::string_view rates) {
  const auto bands = split(ends, '#'), pay = split(rates, '#');
  int64_t keys = 0, counted = 0, rate = 1;
  for (size_t band = 0; band < std::min(bands.size(), pay.size()); ++band) {
    if (bands[band].empty() || pay[band].empty()) continue;
    rate = parseLong(pay[band]);
    // An end below the previous one adds nothing.
    const int64_t end = std::max(counted, std::min(parseLong(bands[band]), stages));
    keys += (end - counted) * rate;
    counted = end;
  }
  return keys + (stages - counted) * rate;
}
