// Many runes at once: all spare ones of some colours and one grade are fused, ranked up or broken down.
#pragma once

namespace ProcessButton {

enum class Bulk { fuse, rankUp, breakDown };
void openBulk(Bulk what);

bool isBreakDownWorthwhile();  // are there many that are weaker than what stands on the pages?

}  // namespace ProcessButton
