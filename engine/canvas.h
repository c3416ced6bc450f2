// What widgets draw on, each in the units of its own object. The whole picture is put together as a list of
// corners before any of it is drawn.
#pragma once
#include "pages.h"
#include "tree.h"

struct Shade {  // one colour, or one that changes from top to bottom
  Color top, bottom;
  Shade(Color color = {}) : top(color), bottom(color) {}
  Shade(Color top, Color bottom) : top(top), bottom(bottom) {}
};

class Canvas {
 public:
  // For widgets, while they draw. A place with negative width or height mirrors what stands there.
  void picture(const Picture& picture, Rect where, Shade shade = {});
  void part(const Picture& picture, Rect part, Rect where, Shade shade = {});  // in its units, from its upper left
  void sliced(const Picture& picture, Rect where, Shade shade = {});           // the slices keep their size
  // Of the picture repeated without end, so many from its upper left corner on.
  void tiled(const Picture& picture, Rect tiles, Rect where, Shade shade = {});
  void turned(const Picture& picture, Vec2 middle, Vec2 size, float degrees, Color color);
  // A band with the picture along it, or a plain one.
  void line(const Picture* picture, Vec2 from, Vec2 to, float startWidth, float endWidth, Color start, Color end);
  void onScreen() { transform_ = sight_.screen; }  // what this object draws from now on is in the units of the screen
  void addLight(bool on) { light_ = on; }          // what this object draws from now on brightens what lies below it
  void clip(Rect where);                           // of this object and all below it, nothing is seen outside
  bool sees(Rect where) const;                     // false: nothing drawn there would be seen

  float onPixel(float y) const;  // the nearest height at which a row of pixels begins
  class Crop;                    // the same for as long as it lives

  // For the window.
  explicit Canvas(SDL_Renderer* renderer);
  bool gather(const Transform& toPixels, Vec2 size);  // what the whole tree shows; false: the same as the last time
  void submit();                                      // draws it
  void startAfresh() { pages_.startAfresh(); }

 private:
  struct Corner {  // as the renderer takes it
    Vec2 position;
    Color color;
    Vec2 spot;  // in the texture, 0 to 1
    bool operator==(const Corner&) const = default;
  };
  struct Run {            // corners whose pictures stand on one page
    uint32_t generation;  // of what stands there
    int page;
    size_t first;
    bool operator==(const Run&) const = default;
  };
  struct Layer {
    std::vector<Corner> corners;  // four for each quad
    std::vector<Run> runs;
    void clear() { corners.clear(), runs.clear(); }
    void begin(Run run);  // unless the last one stands on the same page
    void add(const Layer& above);
    bool operator==(const Layer&) const = default;
  };
  using Place = std::pair<const Depth, Layer>;
  using Quad = std::array<Vec2, 4>;  // upper left, upper right, lower right, lower left

  bool listAll(const Transform& toPixels, Vec2 size);  // false: the pages are full
  void list(const NodeData& node, float alpha, Place* place);
  void put(const Picture& picture, int halvings, Rect part, Rect where, Shade shade);
  void put(const Picture& picture, int halvings, Rect pixels, const Quad& at, const std::array<Color, 4>& colors);
  void cut(const std::array<Corner, 4>& quad, std::vector<Corner>& to) const;
  int halvings(float density) const;  // that a picture with so many pixels per unit needs to look smooth
  Color lit(Color color) const;

  SDL_Renderer* renderer_;
  Pages pages_;
  std::map<Depth, Layer> layers_;
  Layer all_, before_;  // the whole picture, and the one before it
  int wholes_ = 0;
  std::vector<int> indices_;
  Sight sight_;          // of the object that is listed
  Transform transform_;  // of what it draws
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
