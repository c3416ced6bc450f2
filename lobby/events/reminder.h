// An evening notification on the device: the day's events end soon.
#pragma once

namespace ProcessButton {

bool isEventPushOn();
void setupOnDayEventPush();  // switches it on or off

}  // namespace ProcessButton
