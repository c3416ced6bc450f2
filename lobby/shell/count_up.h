// Counters that count up from the last seen amount to the current one. They wait while the goods are still flying to them.
#pragma once
#include "engine/node.h"

namespace GameManager {

enum class Counted { gold, dia, keys, trophies };  // trophies count down as well

// For "7/10", `suffix` is "/10". `onChange` updates anything else that shows the amount, such as a gauge.
void UILabelCountUp_Update(Counted goods, Node label, int64_t target, const std::string& suffix = "",
                           std::function<void(int64_t)> onChange = {});

void SetCountUpUpdate(bool isContinue);  // true: counters wait, but not for ever; false: they show the final amounts at once
void resumeCounters();                   // the first goods have arrived: waiting counters start
bool isCounting();                       // true while a counter is changing

}  // namespace GameManager
