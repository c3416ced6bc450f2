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
  void drawPicture(const Picture& picture, Rect where, Shade shade = {});
  void drawPart(const Picture& picture, Rect part, Rect where, Shade shade = {});  // part: in its units, from its upper left
  void drawSliced(const Picture& picture, Rect where, Shade shade = {});           // stretches all but the edges
  // Repeats the picture. `tiles` is the visible part of the endless pattern, counted in tiles from its upper left corner.
  void drawTiled(const Picture& picture, Rect tiles, Rect where, Shade shade = {});
  void drawRotated(const Picture& picture, Vec2 middle, Vec2 size, float degrees, Color color);
  // Draws a band with the picture along it, or a plain band if there is none.
  void drawLine(const Picture* picture, Vec2 from, Vec2 to, float startWidth, float endWidth, Color start, Color end);
  void useScreenUnits() { transform_ = view_.screen; }  // from now on, this object draws in screen units
  void setAdditive(bool on) { additive_ = on; }         // from now on, this object brightens what lies below it
  void clip(Rect where);             // hides everything outside this box, for this object and its children
  bool isVisible(Rect where) const;  // false if nothing drawn there would be visible

  float snapToPixel(float y) const;  // rounds a height to the nearest pixel row
  class Crop;                        // clips only while it exists

  // For the window.
  explicit Canvas(SDL_Renderer* renderer);
  bool collectFrame(const Transform& toPixels, Vec2 size);  // collects the whole frame; false if it equals the previous one
  void drawFrame();                                         // draws the collected frame
  void clearTextures() { pages_.clear(); }

 private:
  struct Vertex {  // in the renderer's format
    Vec2 position;
    Color color;
    Vec2 uv;  // in the texture, from 0 to 1
    bool operator==(const Vertex&) const = default;
  };
  struct Batch {          // successive vertices whose pictures are on the same texture page
    uint32_t generation;  // of the page's content
    int page;
    size_t first;
    bool operator==(const Batch&) const = default;
  };
  struct Layer {
    std::vector<Vertex> vertices;  // four for each quad
    std::vector<Batch> batches;
    void clear() { vertices.clear(), batches.clear(); }
    void begin(Batch batch);  // starts a new batch, unless the last one uses the same page
    void add(const Layer& above);
    bool operator==(const Layer&) const = default;
  };
  using Place = std::pair<const Depth, Layer>;
  using Quad = std::array<Vec2, 4>;  // upper left, upper right, lower right, lower left

  bool collectAll(const Transform& toPixels, Vec2 size);  // false if the texture pages are full
  void collect(const NodeData& node, float alpha, Place* place);
  void addQuad(const Picture& picture, int mipLevel, Rect part, Rect where, Shade shade);
  void addQuad(const Picture& picture, int mipLevel, Rect pixels, const Quad& at, const std::array<Color, 4>& colors);
  void clipQuad(const std::array<Vertex, 4>& quad, std::vector<Vertex>& to) const;
  int mipLevel(float density) const;  // how many times to halve a picture of this density so that it looks smooth
  Color premultiplied(Color color) const;

  SDL_Renderer* renderer_;
  Pages pages_;
  std::map<Depth, Layer> layers_;
  Layer current_, previous_;  // the current frame and the previous one
  int layerOwners_ = 0;
  std::vector<int> indices_;
  ViewTransform view_;   // of the current object
  Transform transform_;  // from drawing units to pixels
  Rect clip_;            // in pixels
  Layer* layer_ = nullptr;
  float alpha_ = 1;
  bool additive_ = false, pagesFull_ = false;
};

class Canvas::Crop {
 public:
  Crop(Canvas& canvas, Rect where) : canvas_(canvas), previous_(canvas.clip_) { canvas.clip(where); }
  ~Crop() { canvas_.clip_ = previous_; }
  Crop(const Crop&) = delete;

 private:
  Canvas& canvas_;
  Rect previous_;
};
