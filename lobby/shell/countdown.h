// A label that shows the time left: "05:07:09", or "2d 5h" if it is more than a day.
//
//   countDown(card.find("Time"), saleEnd, "PB_TEXT_REMAINTIME", drawOffers);
#pragma once
#include "engine/node.h"

namespace ProcessButton {

// The text of `textKey` shows the time at {0}; without a key, the label shows only the time. At the end, the label is
// cleared and `onEnd` runs.
void countDown(Node label, int64_t end, std::string_view textKey = "", std::function<void()> onEnd = {},
               std::string_view timeFormat = "HH:mm:ss");
void stopCountDown(Node label);

// Returns "5h 12m"; above a day "2d 5h 12m", or "2d 5h" without minutes.
std::string GetReamainMinTime(int64_t end, bool withMinute);
std::string howLongAgo(std::string_view date);  // "5m ago"

}  // namespace ProcessButton
