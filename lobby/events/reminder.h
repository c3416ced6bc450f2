// A reminder on the device, in the evening, that the day's events end soon.
#pragma once

namespace ProcessButton {

bool isEventPushOn();
void setupOnDayEventPush();  // the other way round

}  // namespace ProcessButton
