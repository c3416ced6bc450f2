#include "ibus_keys.h"

#include <SDL.h>
#ifdef SDL_VIDEO_DRIVER_X11
#include <SDL_syswm.h>
#include <X11/Xutil.h>
#include <X11/keysym.h>

namespace {

bool isKorean = false, composing = false;  // whether the last composed text was Korean, and whether composing continues

void onComposed(std::string_view text) {
  composing = !text.empty();
  if (composing) isKorean = (text >= "가" && text <= "힣") || (text >= "ㄱ" && text <= "ㆎ");
}

bool isReported() {  // true if SDL reports the key itself: that event comes next
  SDL_Event next;
  return SDL_PeepEvents(&next, 1, SDL_PEEKEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) == 1 && next.type == SDL_KEYDOWN;
}

// True if the input method used the key: then its events are already in the queue.
bool isConsumed() {
  if (composing && !isKorean) return true;
  std::array<SDL_Event, 16> queued;
  const int count = SDL_PeepEvents(queued.data(), int(queued.size()), SDL_PEEKEVENT, SDL_TEXTEDITING, SDL_TEXTINPUT);
  bool composes = false, types = false;
  for (const SDL_Event& event : std::span(queued).first(size_t(std::max(count, 0)))) {
    if (event.type == SDL_TEXTINPUT) types = true;
    else composes = event.edit.text[0];
  }
  return composes || (types && !isKorean);
}

void onPressed(XKeyEvent press) {
  char text[8] = {};
  KeySym symbol = 0;
  XLookupString(&press, text, sizeof text - 1, &symbol, nullptr);
  const bool command = press.state & ControlMask, switches = symbol == XK_space && (press.state & ShiftMask);
  const bool isLetter = (SDL_isalpha(text[0]) && !command) || (symbol == XK_BackSpace && composing);
  if (!text[0] || isLetter || switches || isConsumed()) return;
  SDL_Event key{SDL_KEYDOWN}, typed{SDL_TEXTINPUT};
  key.key.keysym.sym = SDL_Keycode(symbol & 0xFF);  // SDL's code is the low byte of X11's, except for Delete and the keypad
  key.key.keysym.mod = command ? KMOD_CTRL : KMOD_NONE;
  SDL_PushEvent(&key);
  SDL_strlcpy(typed.text.text, text, sizeof typed.text.text);
  if (SDL_isprint(text[0])) SDL_PushEvent(&typed);
}

}  // namespace

void IbusKeys::handle(const SDL_Event& event) {
  if (event.type == SDL_TEXTEDITING) onComposed(event.edit.text);
  if (event.type != SDL_SYSWMEVENT || isReported()) return;
  const SDL_SysWMmsg& message = *event.syswm.msg;
  if (message.subsystem == SDL_SYSWM_X11 && message.msg.x11.event.type == KeyPress) onPressed(message.msg.x11.event.xkey);
}
#else
void IbusKeys::handle(const SDL_Event&) {}
#endif
