// Before a co-op battle: the dice of the week, which pay more keys.
#pragma once

namespace ProcessButton {

void ShowBuffPick(std::string_view BuffData);  // takes them from the server and fills the preparation
int64_t getweekEndDay();                       // the coming Sunday night, by the server's clock

}  // namespace ProcessButton
