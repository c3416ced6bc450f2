// The game's window, or the phone's screen. At least 720 x 1280 units are always visible. A taller or wider screen shows
// more around them, up to a tablet's proportions. SDL_VIDEODRIVER=offscreen draws without a display.
#pragma once
#include "files.h"
#include "geometry.h"

namespace Display {

void open(std::string_view title, int width,
          int height);  // in pixels; shrinks to fit the desktop
void close();

Rect area();      // everything visible, in units
Rect safeArea();  // for controls that a phone's camera must not cover; currently all of area()

bool handleEvents();   // handles pending events; false if the player closed the window
void draw();           // if the picture has changed
void clearTextures();  // empties the texture pages before another screen is shown
void quit();           // closes the game as if the player closed the window
void run();            // the main loop, until the window closes; draws at most `framesPerSecond` times a second
inline int framesPerSecond = 60;

// Callbacks for the player's input. They run as soon as the event is read, before the next tick.
inline std::function<void(int finger, Vec2 at)> onTouchDown, onTouchMove;
inline std::function<void(int finger)> onTouchUp;
inline std::function<void()> onBack;  // the phone's back key, or Escape
enum class Key { erase, eraseNext, enter, left, right, home, end, paste, copy };
inline std::function<void(Key key)> onKey;                        // while typing
inline std::function<void(std::string_view text)> onText;         // what was typed
inline std::function<void(std::string_view text)> onComposition;  // text that the input method is still composing

void startTyping(Rect field);  // shows a phone's keyboard; `field` is in screen units
void stopTyping();

struct Image {  // rows from the top
  int width = 0, height = 0;
  std::vector<Color> pixels;
  Color at(int x, int y) const { return pixels[size_t(y * width + x)]; }
};
Image image();                             // the current frame
void screenshot(const files::Path& path);  // as PNG

}  // namespace Display
