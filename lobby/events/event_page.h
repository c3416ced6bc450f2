// The lobby's fifth page: the events that run, and the hunt for the boss of the week.
#pragma once

namespace ProcessButton {

void SetEventInfo();                        // builds the page's banners anew
void SetEventInfoTab(std::string stdType);  // "0": the events, "1": the boss

}  // namespace ProcessButton
