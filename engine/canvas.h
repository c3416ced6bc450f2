// Widgets draw on a canvas, in the units of their own object. A whole frame is collected as a list of quads before any of it
// is drawn.
#pragma once
#include "pages.h"
#include "tree.h"

struct Shade {  // a single colour, or a gradient from top to bottom
  Color top, bottom;
  Shade(Color color = {}) : top(color), bottom(color) {}
  Shade(Color top, Color bottom) : top(top), bottom(bottom) {}
};

class Canvas {
 public:
  // For widgets, while they draw. A negative width or height mirrors the picture.
  void picture(const Picture& picture, Rect where, Shade shade = {});
  void part(const Picture& picture, Rect part, Rect where, Shade shade = {});  // part: in its units, from its upper left
  void sliced(const Picture& picture, Rect where, Shade shade = {});           // stretches all but the edges
  // Repeats the picture. `tiles` is the visible part of the endless pattern, counted in tiles from its upper left corner.
  void tiled(const Picture& picture, Rect tiles, Rect where, Shade shade = {});
  void turned(const Picture& picture, Vec2 middle, Vec2 size, float degrees, Color color);
  // Draws a band with the picture along it, or a plain band if there is none.
  void line(const Picture* picture, Vec2 from, Vec2 to, float startWidth, float endWidth, Color start, Color end);
  void onScreen() { transform_ = sight_.screen; }  // from now on, this object draws in screen units
  void addLight(bool on) { light_ = on; }          // from now on, this object brightens what lies below it
  void clip(Rect where);                           // hides everything outside this box, for this object and its children
  bool sees(Rect where) const;                     // false if nothing drawn there would be visible

  float onPixel(float y) const;  // rounds a height to the nearest pixel row
  class Crop;                    // clips only while it exists

  // For the window.
  explicit Canvas(SDL_Renderer* renderer);
  bool gather(const Transform& toPixels, Vec2 size);  // collects the whole frame; false if it equals the previous one
  void submit();                                      // draws the collected frame
  void startAfresh() { pages_.startAfresh(); }

 private:
  struct Corner {  // in the renderer's format
    Vec2 position;
    Color color;
    Vec2 spot;  // in the texture, from 0 to 1
    bool operator==(const Corner&) const = default;
  };
  struct Run {            // successive corners whose pictures are on the same texture page
    uint32_t generation;  // of the page's content
    int page;
    size_t first;
    bool operator==(const Run&) const = default;
  };
  struct Layer {
    std::vector<Corner> corners;  // four for each quad
    std::vector<Run> runs;
    void clear() { corners.clear(), runs.clear(); }
    void begin(Run run);  // starts a new run, unless the last one uses the same page
    void add(const Layer& above);
    bool operator==(const Layer&) const = default;
  };
  using Place = std::pair<const Depth, Layer>;
  using Quad = std::array<Vec2, 4>;  // upper left, upper right, lower right, lower left

  bool listAll(const Transform& toPixels, Vec2 size);  // false if the texture pages are full
  void list(const NodeData& node, float alpha, Place* place);
  void put(const Picture& picture, int halvings, Rect part, Rect where, Shade shade);
  void put(const Picture& picture, int halvings, Rect pixels, const Quad& at, const std::array<Color, 4>& colors);
  void cut(const std::array<Corner, 4>& quad, std::vector<Corner>& to) const;
  int halvings(float density) const;  // how many times to halve a picture of this density so that it looks smooth
  Color lit(Color color) const;

  SDL_Renderer* renderer_;
  Pages pages_;
  std::map<Depth, Layer> layers_;
  Layer all_, before_;  // the current frame and the previous one
  int wholes_ = 0;
  std::vector<int> indices_;
  Sight sight_;          // of the current object
  Transform transform_;  // from drawing units to pixels
  Rect clip_;            // in pixels
  Layer* layer_ = nullptr;
  float alpha_ = 1;
  bool light_ = false, full_ = false;
};

class Canvas::Crop {
 public:
  Crop(Canvas& canvas, Rect where) : canvas_(canvas), before_(canvas.clip_) { canvas.clip(where); }
  ~Crop() { canvas_.clip_ = before_; }
  Crop(const Crop&) = delete;

 private:
  Canvas& canvas_;
  Rect before_;
};
