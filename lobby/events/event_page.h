// The lobby's fifth page: the current events and the hunt for the boss of the week.
#pragma once

namespace ProcessButton {

void SetEventInfo();                        // rebuilds the page's banners
void SetEventInfoTab(std::string stdType);  // "0": the events, "1": the boss

}  // namespace ProcessButton
