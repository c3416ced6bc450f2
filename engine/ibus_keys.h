// The Korean method of ibus takes every key, and hands back what it has no use for: blanks, digits, the return key. SDL
// doesn't listen for these; it only tells of the X window system's own event, before those of the method.
#pragma once

union SDL_Event;

namespace IbusKeys {

void hear(const SDL_Event& event);  // each one: puts a key that was handed back behind what has come already

}  // namespace IbusKeys
