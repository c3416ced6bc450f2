// Before a co-op battle: the dice of the week, which pay more keys.
#pragma once

namespace ProcessButton {

void fillPreparation();                        // with all that is known before the server answers
void ShowBuffPick(std::string_view BuffData);  // the dice of the week, as the server tells them
int64_t getweekEndDay();                       // the coming Sunday night, by the server's clock

}  // namespace ProcessButton
