// Boxes from which the player chooses one thing.
#pragma once

namespace ProcessButton {

void ShowSelectItem(int box);      // from the bag: the choice is sent
void justShowSelectItem(int box);  // what there is to choose from; both take a row of the goods

}  // namespace ProcessButton
