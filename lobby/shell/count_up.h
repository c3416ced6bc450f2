// Amounts that count up from what the player saw last to what there is now. They wait while the goods still fly there.
#pragma once
#include "engine/node.h"

namespace GameManager {

enum class Counted { gold, dia, keys, trophies };  // trophies count down as well

// "7/10": `behind` is "/10". What else shows the amount, such as a gauge, is drawn by `drawn`.
void UILabelCountUp_Update(Counted goods, Node label, int64_t target, const std::string& behind = "",
                           std::function<void(int64_t)> drawn = {});

void SetCountUpUpdate(bool isContinue);  // true: they wait, though not for ever; false: they show the end at once
void countOn();                          // the first goods have arrived
bool isCounting();                       // something that the player looks at

}  // namespace GameManager
