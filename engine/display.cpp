/*
 * Owns the SDL window and renderer, turns SDL's events into calls of the input hooks, and draws
 * when something has changed. Everything shares the state `s`, which open() fills and close()
 * resets. Each pass of run() handles events, advances the Loop, draws and sleeps until the next
 * frame is due. Positions pass through three systems: SDL's window coordinates, pixels of the
 * frame that the game fills, and units with the origin in the frame's middle and y pointing up.
 */
#include "display.h"

#include <SDL.h>
#include <SDL_image.h>

#include <thread>

#include "canvas.h"
#include "ibus_keys.h"
#include "loop.h"
#include "tree.h"

namespace Display {
namespace {

constexpr Vec2 minSize{720, 1280};
constexpr float maxAspect = 0.75f;  // width divided by height, as on a tablet
constexpr int mouse = 0;            // its finger number

struct State {
  SDL_Window* window = nullptr;
  SDL_Renderer* renderer = nullptr;
  std::unique_ptr<Canvas> canvas;
  // A finger's number is its index here. Slot 0 stays empty, and the searches skip it, so no
  // finger gets the mouse's number.
  std::vector<std::optional<SDL_FingerID>> fingers{std::nullopt};  // SDL's IDs by our finger number; the first is the mouse
  bool away = false;
  bool isInvalid = false;  // the window's content is undefined and must be drawn again
};
State& s = *new State;  // never destroyed: when the display disappears, the program ends in the middle of drawing

[[noreturn]] void fail(const char* what) { throw std::runtime_error(std::string(what) + ": " + SDL_GetError()); }

Vec2 windowSize() {  // in pixels, like everything here that isn't marked as units
  int w = 0, h = 0;
  // The renderer's size is in real pixels, which on high-density screens differ from window
  // coordinates. Without a usable size, minSize keeps the later divisions away from zero.
  if (s.renderer) SDL_GetRendererOutputSize(s.renderer, &w, &h);
  return w > 0 && h > 0 ? Vec2{float(w), float(h)} : minSize;
}

// The part of the window that the game fills. The rest is plain night blue.
SDL_Rect frame() {
  const Vec2 window = windowSize();
  // A window of 1600 x 1200 gives a frame 900 wide, which starts at x = 350.
  const int width = int(std::min(window.x, window.y * maxAspect));
  return {(int(window.x) - width) / 2, 0, width, int(window.y)};
}

Vec2 pixels() {
  const SDL_Rect part = frame();
  return {float(part.w), float(part.h)};
}

// The smaller ratio wins, so that minSize fits in both directions. A frame of 900 x 1200 pixels
// gives min(1.25, 0.9375), and thus shows 960 x 1280 units.
float pixelsPerUnit() {
  const Vec2 size = pixels();
  return std::min(size.x / minSize.x, size.y / minSize.y);
}

// The negative scale flips y, since pixel rows count downwards. The result is relative to the
// frame, not to the window.
Transform toPixels() {
  const Vec2 size = pixels();
  const float scale = pixelsPerUnit();
  return {scale, 0, 0, -scale, size.x / 2, size.y / 2};
}

Vec2 toUnits(float shareX, float shareY) {  // from shares of the window's width and height
  // The shares refer to the whole window, but toPixels() starts at the frame's left edge, so that
  // offset is subtracted first.
  const Vec2 window = windowSize();
  return toPixels().inverse()({shareX * window.x - float(frame().x), shareY * window.y});
}

Vec2 mouseAt(int x, int y) {
  // Mouse events use window coordinates. Dividing by the window's size in the same coordinates
  // gives shares that hold at every pixel density.
  int w = 1, h = 1;
  SDL_GetWindowSize(s.window, &w, &h);
  return toUnits(float(x) / float(w), float(y) / float(h));
}

// Finds the finger's slot, or else takes the first free one, or else adds one. Numbers are
// therefore reused: if fingers 1 and 2 are down and 1 is lifted, the next new finger is 1 again.
int fingerNumber(SDL_FingerID id) {
  auto at = std::find(s.fingers.begin() + 1, s.fingers.end(), id);
  if (at == s.fingers.end()) at = std::find(s.fingers.begin() + 1, s.fingers.end(), std::nullopt);
  if (at == s.fingers.end()) at = s.fingers.insert(at, std::nullopt);
  *at = id;
  return int(at - s.fingers.begin());
}

// Input without a hook is dropped. The hook's parameter types and the values are deduced
// separately, so that SDL's char arrays can go to a hook that takes a string_view.
template <class... Given, class... Values>
void notify(const std::function<void(Given...)>& hook, Values&&... values) {
  if (hook) guarded("handling", "the player's input", [&] { hook(values...); });
}

// Only the start of a touch is filtered. Moves and releases are reported everywhere, so a drag may
// leave the frame, and a hook can get them for a touch whose start it never saw.
void touchDown(int finger, Vec2 at) {
  const bool isBesideGame = std::abs(at.x) > area().w / 2;
  if (!isBesideGame) notify(onTouchDown, finger, at);
}

void invalidate() { needsRedraw = s.isInvalid = true; }

void setInBackground(bool away) {
  // Minimizing and entering the background can both report the same change; only the first report
  // has an effect.
  if (std::exchange(s.away, away) == away) return;
  Loop::setInBackground(away);
  invalidate();
}

void keyDown(const SDL_Keysym& key) {
  // Without Ctrl or the GUI key, v and c are ordinary letters, which arrive as SDL_TEXTINPUT
  // instead.
  const bool command = key.mod & (KMOD_CTRL | KMOD_GUI);
  switch (key.sym) {
    case SDLK_AC_BACK:
    case SDLK_ESCAPE: return notify(onBack);
    case SDLK_BACKSPACE: return notify(onKey, Key::erase);
    case SDLK_DELETE: return notify(onKey, Key::eraseNext);
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return notify(onKey, Key::enter);
    case SDLK_LEFT: return notify(onKey, Key::left);
    case SDLK_RIGHT: return notify(onKey, Key::right);
    case SDLK_HOME: return notify(onKey, Key::home);
    case SDLK_END: return notify(onKey, Key::end);
    case SDLK_v: return command ? notify(onKey, Key::paste) : void();
    case SDLK_c: return command ? notify(onKey, Key::copy) : void();
  }
}

void windowEvent(const SDL_WindowEvent& event) {
  switch (event.event) {
    case SDL_WINDOWEVENT_MINIMIZED: return setInBackground(true);
    case SDL_WINDOWEVENT_RESTORED: return setInBackground(false);
    case SDL_WINDOWEVENT_SIZE_CHANGED:
    case SDL_WINDOWEVENT_EXPOSED: return invalidate();
  }
}

void handle(const SDL_Event& event) {
  switch (event.type) {
    case SDL_WINDOWEVENT: return windowEvent(event.window);
    case SDL_APP_DIDENTERBACKGROUND: return setInBackground(true);
    case SDL_APP_WILLENTERFOREGROUND: return setInBackground(false);
    case SDL_RENDER_DEVICE_RESET:
      // The device's textures are lost, so the canvas is rebuilt. The reset destroys the old one
      // first; assignment alone would create the new one while the old still exists.
      s.canvas.reset();
      s.canvas = std::make_unique<Canvas>(s.renderer);
      return invalidate();
    case SDL_MOUSEBUTTONDOWN:
      if (event.button.button == SDL_BUTTON_LEFT) touchDown(mouse, mouseAt(event.button.x, event.button.y));
      return;
    case SDL_MOUSEMOTION:
      // Motion without the left button is mere hovering and isn't a touch.
      if (event.motion.state & SDL_BUTTON_LMASK) notify(onTouchMove, mouse, mouseAt(event.motion.x, event.motion.y));
      return;
    case SDL_MOUSEBUTTONUP:
      if (event.button.button == SDL_BUTTON_LEFT) notify(onTouchUp, mouse);
      return;
    case SDL_FINGERDOWN: return touchDown(fingerNumber(event.tfinger.fingerId), toUnits(event.tfinger.x, event.tfinger.y));
    case SDL_FINGERMOTION:
      return notify(onTouchMove, fingerNumber(event.tfinger.fingerId), toUnits(event.tfinger.x, event.tfinger.y));
    case SDL_FINGERUP: {
      const int finger = fingerNumber(event.tfinger.fingerId);
      // Frees the slot for the next finger; `finger` keeps the number for the hook.
      s.fingers[size_t(finger)].reset();
      return notify(onTouchUp, finger);
    }
    case SDL_KEYDOWN: return keyDown(event.key.keysym);
    case SDL_TEXTINPUT: return notify(onText, event.text.text);
    case SDL_TEXTEDITING: return notify(onComposition, event.edit.text);
    case SDL_TEXTEDITING_EXT:  // a longer text, which we must free
      notify(onComposition, event.editExt.text);
      return SDL_free(event.editExt.text);
  }
}

// Needs SDL's video to be initialized, because the driver's name is null before that.
bool isOffscreen() { return SDL_GetCurrentVideoDriver() == std::string_view("offscreen"); }

// Returns at most 1, so a window is never enlarged. For 720 x 1280 on a usable desktop of 1920 x
// 1040, the height decides: 988 / 1280 is about 0.77, for a window of about 555 x 988.
float scaleToFit(int width, int height) {
  SDL_Rect desktop;
  if (isOffscreen() || SDL_GetDisplayUsableBounds(0, &desktop) != 0) return 1;
  // 0.95 leaves room for a title bar.
  return std::min({1.f, float(desktop.w) / float(width), float(desktop.h) * 0.95f / float(height)});
}

bool collectFrame() { return s.canvas->collectFrame(toPixels(), pixels()); }

void render() {
  SDL_SetRenderDrawColor(s.renderer, 0x1B, 0x0E, 0x3A, 255);  // night blue, beside the game
  SDL_RenderClear(s.renderer);
  const SDL_Rect part = frame();
  // Makes the canvas draw relative to the frame, as toPixels() assumes. SDL_RenderClear() ignores
  // the viewport, so the sides are cleared too.
  SDL_RenderSetViewport(s.renderer, &part);
  s.canvas->drawFrame();
}

}  // namespace

void open(std::string_view title, int width, int height) {
  // With both conversions off, a tap doesn't arrive a second time as a mouse click, nor a click as
  // a touch. The hints come before SDL_Init() because some are read when video starts.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "0");
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");  // keeps the desktop's effects on
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");            // a click that brings the window to the front counts
  if (SDL_Init(SDL_INIT_VIDEO) != 0) fail("there is no display");
  // SDL may fall back to the offscreen driver by itself. Unless the environment names a driver,
  // that counts as a failure, or the game would run unseen.
  if (isOffscreen() && !SDL_getenv("SDL_VIDEODRIVER")) throw std::runtime_error("there is no display");
  const float fit = scaleToFit(width, height);
  s.window =
      SDL_CreateWindow(std::string(title).c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(float(width) * fit),
                       int(float(height) * fit), SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (!s.window) fail("the window can't be opened");
  s.renderer = SDL_CreateRenderer(s.window, -1, SDL_RENDERER_ACCELERATED);
  if (!s.renderer) fail("nothing can be drawn");
  s.canvas = std::make_unique<Canvas>(s.renderer);
  // SDL can switch text input on together with video; here it must wait for startTyping().
  SDL_StopTextInput();
  invalidate();
}

void close() {
  // The canvas goes before the renderer it was made with, and the renderer before its window. The
  // null checks let this run after an open() that failed halfway.
  s.canvas.reset();
  if (s.renderer) SDL_DestroyRenderer(s.renderer);
  if (s.window) SDL_DestroyWindow(s.window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
  s = {};
}

Rect area() { return Rect::around({}, pixels() / pixelsPerUnit()); }

Rect safeArea() { return area(); }

bool handleEvents() {
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    // Returns at once; events behind the quit event stay in the queue.
    if (event.type == SDL_QUIT) return false;
    IbusKeys::handle(event);
    handle(event);
  }
  return true;
}

void draw() {
  // The request is cleared even in the background. That loses nothing, as coming back calls
  // invalidate().
  if (!std::exchange(needsRedraw, false) || s.away) return;
  const bool isInvalid = std::exchange(s.isInvalid, false);
  // collectFrame() must stay first in this condition: behind `!isInvalid` it would be skipped for
  // an invalid window, and render() would draw without collecting.
  if (!collectFrame() && !isInvalid) return;  // only things outside the screen have changed
  render();
  SDL_RenderPresent(s.renderer);
}

void clearTextures() {
  if (s.canvas) s.canvas->clearTextures();
}

void quit() {
  SDL_Event event{.type = SDL_QUIT};
  SDL_PushEvent(&event);
}

void run() {
  using Time = std::chrono::steady_clock;
  auto last = Time::now(), next = last;
  while (handleEvents()) {
    if (s.away) {  // the game is in the background
      // Sleeps until an event arrives but leaves it in the queue for handleEvents(). Resetting
      // `last` keeps the time in the background from counting as one huge frame.
      SDL_WaitEvent(nullptr);
      last = Time::now();
      continue;
    }
    const auto now = Time::now();
    const double frame = 1. / framesPerSecond, passed = std::chrono::duration<double>(now - last).count();
    last = now;
    // Treats a slightly early or late frame as on time. Otherwise movements would stutter.
    Loop::run(std::abs(passed - frame) < frame / 4 ? frame : passed);
    draw();
    // Steps from the planned time, so small delays don't add up. After a long frame, `now` takes
    // over, and missed frames aren't made up in a burst.
    next = std::max(next + std::chrono::nanoseconds(1'000'000'000 / framesPerSecond), now);
    std::this_thread::sleep_until(next);
  }
}

void startTyping(Rect field) {
  stopTyping();  // ends typing in the previous field, which has already kept its composed text
  const Transform transform = toPixels();
  // In units y points up, so the field's top edge is y + h.
  const Vec2 corner = transform({field.x, field.y + field.h});
  const float scale = pixelsPerUnit();
  const SDL_Rect box{frame().x + int(corner.x), int(corner.y), int(field.w * scale), int(field.h * scale)};
  SDL_SetTextInputRect(&box);
  SDL_StartTextInput();
  SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);  // for IbusKeys
}

void stopTyping() {
  SDL_StopTextInput();
  SDL_EventState(SDL_SYSWMEVENT, SDL_DISABLE);
}

Image image() {
  // collectFrame() uses up the news that something changed, but this picture is never presented.
  // Keeping the result in isInvalid makes the next draw() show it.
  s.isInvalid |= collectFrame();
  render();
  const Vec2 size = pixels();
  Image image{int(size.x), int(size.y), {}};
  image.pixels.resize(size_t(image.width) * size_t(image.height));
  // The row length of width * 4 bytes relies on a Color of four bytes.
  if (SDL_RenderReadPixels(s.renderer, nullptr, SDL_PIXELFORMAT_ABGR8888, image.pixels.data(), image.width * 4) != 0)
    fail("the picture can't be read");
  return image;
}

void screenshot(const files::Path& path) {
  Image shot = image();
  // The surface borrows the pixels of `shot` without copying them, so `shot` must outlive it.
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(shot.pixels.data(), shot.width, shot.height, 32, shot.width * 4,
                                                            SDL_PIXELFORMAT_ABGR8888);
  const bool saved = surface && IMG_SavePNG(surface, path.c_str()) == 0;
  SDL_FreeSurface(surface);
  if (!saved) fail("the screenshot can't be written");
}

}  // namespace Display
