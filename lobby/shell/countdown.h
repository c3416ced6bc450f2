// A label that says how long something still lasts: "05:07:09", above a day "2d 5h".
//
//   countDown(card.find("Time"), saleEnd, "PB_TEXT_REMAINTIME", drawOffers);
#pragma once
#include "engine/node.h"

namespace ProcessButton {

// The time stands in the text's place {0}; without a text alone. In the end the label is empty, and `over` runs.
void countDown(Node label, int64_t end, std::string_view textKey = "", std::function<void()> over = {},
               std::string_view clock = "HH:mm:ss");
void stopCountDown(Node label);

std::string GetReamainMinTime(int64_t end, bool withMinute);  // "5h 12m", above a day "2d 5h 12m" or "2d 5h"
std::string howLongAgo(std::string_view date);                // "5m ago"

}  // namespace ProcessButton
