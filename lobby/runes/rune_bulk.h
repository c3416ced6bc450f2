// Fuses, ranks up or breaks down many runes at once: all spare ones of one grade in the chosen colours.
#pragma once

namespace ProcessButton {

enum class BulkAction { fuse, rankUp, breakDown };
void openBulkWindow(BulkAction action);

// True if the player has many spare runes of one colour that are weaker than all equipped ones.
bool isBreakDownWorthwhile();

}  // namespace ProcessButton
