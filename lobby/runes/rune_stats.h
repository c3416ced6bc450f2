// What the runes of one colour do on the open page, place by place.
#pragma once

namespace ProcessButton {

void ShowRuneDetailStat(int colour);

}  // namespace ProcessButton
