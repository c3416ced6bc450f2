// The window that the game is seen in, or the phone's screen. At least 720 x 1280 units always fit into it; a
// longer or wider one shows more around them, up to a tablet's width. Without a display, SDL_VIDEODRIVER=offscreen draws
// all the same.
#pragma once
#include "files.h"
#include "geometry.h"

namespace Display {

void open(std::string_view title, int width,
          int height);  // in pixels; as large as fits when the desktop is smaller
void close();

Rect area();      // all that is seen, in units
Rect safeArea();  // without the parts that a phone's camera or gestures take

bool events();    // handles what happened; false: the player closed the window
void draw();      // when the picture changed
void makeRoom();  // for another screen's pictures: those that are seen so far make way
void quit();      // as if the player closed it
void run();       // until the player closes it: events, ticks, drawing, at most `framesPerSecond` times a second
inline int framesPerSecond = 60;

// What the player does. Each is told as soon as it is seen, before the next tick.
inline std::function<void(int finger, Vec2 at)> onTouchDown, onTouchMove;
inline std::function<void(int finger)> onTouchUp;
inline std::function<void()> onBack;  // the phone's back key, or Escape
enum class Key { erase, eraseNext, enter, left, right, home, end, paste, copy };
inline std::function<void(Key key)> onKey;                        // while typing
inline std::function<void(std::string_view text)> onText;         // what was typed
inline std::function<void(std::string_view text)> onComposition;  // what the input method is still putting together

void startTyping(Rect field);  // shows a phone's keyboard; the field is in units of the screen
void stopTyping();

struct Image {  // rows from the top
  int width = 0, height = 0;
  std::vector<Color> pixels;
  Color at(int x, int y) const { return pixels[size_t(y * width + x)]; }
};
Image image();                             // what is to be seen now
void screenshot(const files::Path& path);  // as PNG

}  // namespace Display
