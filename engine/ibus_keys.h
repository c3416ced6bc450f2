// The Korean input method of ibus takes every key press, and returns those it doesn't need: blanks, digits, the return key.
// SDL ignores the returned keys. It only reports the raw X11 event, before the input method's own events.
#pragma once

union SDL_Event;

namespace IbusKeys {

void handle(const SDL_Event& event);  // call for each event: adds a returned key to the end of the event queue

}  // namespace IbusKeys
