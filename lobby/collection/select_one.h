// Boxes from which the player chooses one item. `box` is a row of the goods.
#pragma once

namespace ProcessButton {

void ShowSelectItem(int box);      // opened from the bag: sends the choice to the server
void justShowSelectItem(int box);  // only shows the choices

}  // namespace ProcessButton
