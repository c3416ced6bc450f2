// The window before a co-op battle. It shows the dice of the week, which earn extra keys when they are in the deck.
#pragma once

namespace ProcessButton {

void fillPreparation();                        // draws everything that doesn't need the server's answer
void ShowBuffPick(std::string_view BuffData);  // draws the dice of the week; BuffData: the server's list
int64_t getweekEndDay();                       // the last second of this week's Sunday, in server time

}  // namespace ProcessButton
