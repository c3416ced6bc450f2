// An evening notification on the device: the day's events end soon.
#pragma once

namespace ProcessButton {

bool isEventPushOn();
void setupOnDayEventPush();  // turns the notification off, or on again

}  // namespace ProcessButton
