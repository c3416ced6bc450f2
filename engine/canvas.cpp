/*
 * Walks the object tree and turns what its widgets draw into textured quads in pixels, sorted into
 * layers by depth and joined into one list for SDL. collect() sets the transform, alpha, clip box
 * and layer before it calls a widget, and the drawing methods rely on these. They all end in the
 * second addQuad(), which finds the picture's place on a texture page and clips the quad.
 * collectFrame() must run before drawFrame(), which draws one batch for each run of quads on the
 * same page.
 */
#include "canvas.h"

#include <SDL_render.h>

#include "panel.h"
#include "tree.h"
#include "widget.h"

namespace {

// For lines without a picture: white leaves the colours of the vertices unchanged.
const Picture whitePicture = pack({2, 2, std::vector<uint32_t>(4, 0xFFFFFFFF)});

Rect boundsOf(const std::array<Vec2, 4>& quad) {
  const auto [left, right] = std::minmax({quad[0].x, quad[1].x, quad[2].x, quad[3].x});
  const auto [low, high] = std::minmax({quad[0].y, quad[1].y, quad[2].y, quad[3].y});
  return {left, low, right - left, high - low};
}

bool isInside(const Rect& box, const Rect& around) {
  return box.x >= around.x && box.y >= around.y && box.x + box.w <= around.x + around.w &&
         box.y + box.h <= around.y + around.h;
}

// Boxes that don't overlap give a width or height of 0, never a negative one.
Rect intersection(const Rect& a, const Rect& b) {
  const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  return {x, y, std::max(0.f, std::min(a.x + a.w, b.x + b.w) - x), std::max(0.f, std::min(a.y + a.h, b.y + b.h) - y)};
}

// In the order of Quad, from the upper left. Here y points up, so the upper edge is at r.y + r.h,
// while y in a picture points down.
std::array<Vec2, 4> cornersOf(const Rect& r, const Transform& transform) {
  return {transform({r.x, r.y + r.h}), transform({r.x + r.w, r.y + r.h}), transform({r.x + r.w, r.y}),
          transform({r.x, r.y})};
}

}  // namespace

Canvas::Canvas(SDL_Renderer* renderer) : renderer_(renderer), pages_(renderer) {}

// Collecting a frame

void Canvas::collect(const NodeData& node, float alpha, Place* place) {
  // Skips the children too, since alpha is multiplied down the tree.
  if (!node.shown || node.alpha <= 0) return;
  const ViewTransform above = std::exchange(view_, view_.of(node));
  alpha *= node.alpha;
  // Opens or reuses another layer for this object and its children. Pointers into a std::map stay
  // valid when it grows, so callers can go on using their own place.
  if (node.layer || node.raised) place = &*layers_.try_emplace(place->first.of(node, layerOwners_)).first;
  const Rect before = clip_;
  // Set anew for each object, because useScreenUnits() may have changed it for an earlier one.
  transform_ = view_.own;
  if (node.panel && node.panel->enabled()) clip(node.panel->box());
  if (node.widget && node.widget->enabled()) {
    alpha_ = alpha;
    layer_ = &place->second;
    additive_ = false;
    guarded("drawing", node.name, [&] { node.widget->draw(*this); });
  }
  // A clip made by the panel or by the widget's draw() is still in force here, so it applies to
  // the children until it is restored below.
  if (clip_.w > 0 && clip_.h > 0)
    for (const auto& child : node.children) collect(*child.node, alpha, place);
  clip_ = before;
  view_ = above;
}

bool Canvas::collectAll(const Transform& toPixels, Vec2 size) {
  // Emptied but not erased, so the vectors keep their memory for the next frame.
  for (auto& [depth, layer] : layers_) layer.clear();
  pagesFull_ = false;
  clip_ = {0, 0, size.x, size.y};
  layerOwners_ = 0;
  view_ = {toPixels, toPixels};
  collect(*root().data(), 1, &*layers_.try_emplace({}).first);
  return !pagesFull_;
}

bool Canvas::collectFrame(const Transform& toPixels, Vec2 size) {
  if (!collectAll(toPixels, size)) {
    pages_.clear();  // drops pictures that aren't visible now
    // The first attempt's quads point to places on the old pages, so everything must be collected
    // again.
    if (!collectAll(toPixels, size)) logs::errorOnce("more pictures are shown at once than the graphics memory holds");
  }
  // The swap keeps the last frame for the comparison and reuses the older one's memory.
  std::swap(current_, previous_);
  current_.clear();
  for (const auto& [depth, layer] : layers_) current_.add(layer);
  // Batches also compare the generation of their page, so new content at the same place counts as
  // a change.
  return current_ != previous_;
}

void Canvas::Layer::begin(Batch batch) {
  if (batches.empty() || batches.back().page != batch.page) batches.push_back(batch);
}

void Canvas::Layer::add(const Layer& above) {
  // Must come before the insertion, while vertices.size() is still the offset: after 8 vertices, a
  // batch that starts at 4 starts at 12.
  for (const Batch& batch : above.batches) begin({batch.generation, batch.page, vertices.size() + batch.first});
  vertices.insert(vertices.end(), above.vertices.begin(), above.vertices.end());
}

void Canvas::drawFrame() {
  const auto& [vertices, batches] = current_;
  // The indices only ever grow. They count from the first vertex of a batch, so all batches share
  // them.
  for (size_t quads = indices_.size() / 6; quads < vertices.size() / 4; ++quads)
    for (const int corner : {0, 1, 2, 0, 2, 3}) indices_.push_back(int(quads) * 4 + corner);
  for (size_t i = 0; i < batches.size(); ++i) {
    const size_t first = batches[i].first;
    const size_t count = (i + 1 < batches.size() ? batches[i + 1].first : vertices.size()) - first;
    const Vertex& vertex = vertices[first];
    static_assert(sizeof(SDL_Color) == sizeof(Color));
    SDL_RenderGeometryRaw(renderer_, pages_.texture(batches[i].page), &vertex.position.x, sizeof(Vertex),
                          reinterpret_cast<const SDL_Color*>(&vertex.color), sizeof(Vertex), &vertex.uv.x, sizeof(Vertex),
                          int(count), indices_.data(), int(count / 4 * 6), sizeof(int));
  }
}

// Quads

int Canvas::mipLevel(float density) const {
  // Picture pixels per screen pixel, by area. The determinant makes this independent of rotation.
  // Each halving divides it by 4: 36 becomes 9 and then 2.25, so the level is 2. The limit of 3
  // also ends the loop when the determinant is 0.
  float shrunk = density * density / std::abs(transform_.a * transform_.d - transform_.b * transform_.c);
  int count = 0;
  for (; shrunk > 2.5f * 2.5f && count < 3; shrunk /= 4) ++count;
  return count;
}

Color Canvas::premultiplied(Color c) const {
  const float alpha = alpha_ * float(c.a) / 255;
  const auto part = [&](uint8_t value) { return uint8_t(float(value) * alpha + 0.5f); };
  // With premultiplied blending, an alpha of 0 doesn't dim what lies below, so the colour is added
  // to it.
  return {part(c.r), part(c.g), part(c.b), additive_ ? uint8_t(0) : part(255)};
}

void Canvas::addQuad(const Picture& picture, int mipLevel, Rect part, Rect where, Shade shade) {
  const auto& visibleBox = picture.visibleBox;
  // Cuts away the part outside the visible box. If a part 100 high is visible from 20 to 90, above
  // is 0.2 and below is 0.1. A target from 0 to 50 then shrinks to 5 to 40, and the gradient's
  // ends move by the same fractions.
  const Rect seen =
      intersection(part, {float(visibleBox.x), float(visibleBox.y), float(visibleBox.width), float(visibleBox.height)});
  if (seen.w <= 0 || seen.h <= 0) return;
  if (seen != part) {
    const float x = where.w / part.w, y = where.h / part.h, above = (seen.y - part.y) / part.h;
    const float below = (part.y + part.h - seen.y - seen.h) / part.h;
    where = {where.x + (seen.x - part.x) * x, where.y + where.h * below, seen.w * x, seen.h * y};
    if (shade.top != shade.bottom) shade = {mix(shade.top, shade.bottom, above), mix(shade.bottom, shade.top, below)};
  }
  const Color top = premultiplied(shade.top), bottom = shade.top == shade.bottom ? top : premultiplied(shade.bottom);
  addQuad(picture, mipLevel, seen, cornersOf(where, transform_), {top, top, bottom, bottom});
}

void Canvas::addQuad(const Picture& picture, int mipLevel, Rect pixels, const Quad& at, const std::array<Color, 4>& colors) {
  const Rect bounds = boundsOf(at);
  // Comes before the search for a place, so that pictures outside the clip box take up no room on
  // the pages.
  if (!bounds.overlaps(clip_)) return;
  const Picture::TexturePosition* place = pages_.place(picture, mipLevel);
  if (!place) {
    // The quad is dropped, and collectFrame() sees the flag and tries again with empty pages.
    pagesFull_ = true;
    return;
  }
  const float size = 1 / float(1 << mipLevel);
  // The page holds the picture from the corner of its visible box, shrunk by the mip level. At
  // level 1, a pixel 8 to the right of that corner lies 4 to the right of place->x.
  const float left = (float(place->x) + (pixels.x - float(picture.visibleBox.x)) * size) / Pages::width;
  const float top = (float(place->y) + (pixels.y - float(picture.visibleBox.y)) * size) / Pages::height;
  const float right = left + pixels.w * size / Pages::width, bottom = top + pixels.h * size / Pages::height;
  auto& vertices = layer_->vertices;
  layer_->begin({place->generation, place->page, vertices.size()});
  const std::array<Vertex, 4> quad{Vertex{at[0], colors[0], {left, top}}, Vertex{at[1], colors[1], {right, top}},
                                   Vertex{at[2], colors[2], {right, bottom}}, Vertex{at[3], colors[3], {left, bottom}}};
  if (isInside(bounds, clip_)) vertices.insert(vertices.end(), quad.begin(), quad.end());
  else clipQuad(quad, vertices);
}

// Clips a quad by cutting its geometry, so that clipping needs no separate draw call.
void Canvas::clipQuad(const std::array<Vertex, 4>& quad, std::vector<Vertex>& to) const {
  std::vector<Vertex> shape(quad.begin(), quad.end()), rest;
  const auto keep = [&](auto&& depth) {  // depth: how far a point is inside an edge of the box; negative if outside
    rest.clear();
    for (size_t i = 0; i < shape.size(); ++i) {
      const Vertex &a = shape[i], &b = shape[(i + 1) % shape.size()];
      const float da = depth(a.position), db = depth(b.position);
      if (da >= 0) rest.push_back(a);
      if ((da >= 0) == (db >= 0)) continue;
      // Where the side crosses the edge: depths of 3 and -1 give 0.75 of the way from a to b.
      // Colour and uv are mixed alike, so the picture doesn't shift.
      const float t = da / (da - db);
      rest.push_back({mix(a.position, b.position, t), mix(a.color, b.color, t), mix(a.uv, b.uv, t)});
    }
    shape.swap(rest);
  };
  keep([&](Vec2 p) { return p.x - clip_.x; });
  keep([&](Vec2 p) { return clip_.x + clip_.w - p.x; });
  keep([&](Vec2 p) { return p.y - clip_.y; });
  keep([&](Vec2 p) { return clip_.y + clip_.h - p.y; });
  // Splits the shape into quads around its first corner, since drawFrame() needs four vertices for
  // each. Five corners give 0 1 2 3 and 0 3 4 4, whose second triangle is empty.
  for (size_t i = 1; i + 1 < shape.size(); i += 2) {
    const size_t last = std::min(i + 2, shape.size() - 1);
    to.insert(to.end(), {shape[0], shape[i], shape[i + 1], shape[last]});
  }
}

// What widgets draw

void Canvas::drawPart(const Picture& picture, Rect part, Rect where, Shade shade) {
  constexpr float d = Picture::density;
  part = {part.x * d, part.y * d, part.w * d, part.h * d};
  if (part.w <= 0 || part.h <= 0 || where.w == 0 || where.h == 0) return;
  // The less shrunken direction decides, so that it stays sharp. Sizes may be negative for
  // mirroring, hence std::abs.
  const float density = std::min(part.w / std::abs(where.w), part.h / std::abs(where.h));
  addQuad(picture, mipLevel(density), part, where, shade);
}

void Canvas::drawPicture(const Picture& picture, Rect where, Shade shade) {
  const Vec2 size = picture.size();
  drawPart(picture, {0, 0, size.x, size.y}, where, shade);
}

void Canvas::drawSliced(const Picture& picture, Rect where, Shade shade) {
  // If opposite edges don't fit side by side, both shrink in proportion.
  struct Cut {
    std::array<float, 4> from, to;
  };
  const auto cuts = [](float whole, float low, float high, float start, float length) {
    // Edges of 10 and 30 in a length of 20 give 0.5, so they become 5 and 15 and the middle is
    // empty. A negative length makes the factor negative, which mirrors the edges.
    const float fit = low + high > std::abs(length) ? length / (low + high) : length < 0 ? -1.f : 1.f;
    return Cut{{0, low, whole - high, whole}, {start, start + low * fit, start + length - high * fit, start + length}};
  };
  const Slices& s = picture.slices;
  const Vec2 size = picture.size();
  const Cut x = cuts(size.x, s.left, s.right, where.x, where.w);
  // Starts at the top and runs down, to match the rows of the picture.
  const Cut y = cuts(size.y, s.top, s.bottom, where.y + where.h, -where.h);
  const int fine = mipLevel(Picture::density);
  constexpr float d = Picture::density;
  const auto color = [&](float at) { return mix(shade.top, shade.bottom, (where.y + where.h - at) / where.h); };
  for (size_t row = 0; row < 3; ++row)
    for (size_t column = 0; column < 3; ++column) {
      const Rect part{x.from[column] * d, y.from[row] * d, (x.from[column + 1] - x.from[column]) * d,
                      (y.from[row + 1] - y.from[row]) * d};
      const Rect to{x.to[column], y.to[row + 1], x.to[column + 1] - x.to[column], y.to[row] - y.to[row + 1]};
      if (part.w > 0 && part.h > 0 && to.w != 0 && to.h != 0)
        addQuad(picture, fine, part, to, shade.top == shade.bottom ? shade : Shade(color(y.to[row]), color(y.to[row + 1])));
    }
}

void Canvas::drawTiled(const Picture& picture, Rect tiles, Rect where, Shade shade) {
  const Vec2 size = picture.size();
  const float x = where.w / tiles.w, y = where.h / tiles.h;  // size of one tile
  for (float row = std::floor(tiles.y); row < tiles.y + tiles.h; ++row)
    for (float column = std::floor(tiles.x); column < tiles.x + tiles.w; ++column) {
      // The visible piece of this tile. If tiles starts at 0.5 and is 2 wide, column 0 gives a
      // right half, column 1 a whole tile and column 2 a left half.
      const Rect tile = intersection(tiles, {column, row, 1, 1});
      drawPart(
          picture, {(tile.x - column) * size.x, (tile.y - row) * size.y, tile.w * size.x, tile.h * size.y},
          {where.x + (tile.x - tiles.x) * x, where.y + where.h - (tile.y + tile.h - tiles.y) * y, tile.w * x, tile.h * y},
          shade);
    }
}

void Canvas::drawRotated(const Picture& picture, Vec2 middle, Vec2 size, float degrees, Color color) {
  const Transform before = transform_;
  // Turns around the middle first and then applies the object's own transform.
  transform_ = transform_ * Transform::of(middle, degrees, {1, 1});
  drawPicture(picture, Rect::around({}, size), color);
  transform_ = before;
}

void Canvas::drawLine(const Picture* picture, Vec2 from, Vec2 to, float startWidth, float endWidth, Color start, Color end) {
  // side is at right angles to the line, so the band extends half its width to either side.
  const Vec2 along = (to - from).direction(), side{-along.y, along.x};
  const Vec2 a = side * (startWidth / 2), b = side * (endWidth / 2);
  const auto& visibleBox = (picture ? *picture : whitePicture).visibleBox;
  if (visibleBox.width == 0) return;
  addQuad(picture ? *picture : whitePicture, 0,
          {float(visibleBox.x), float(visibleBox.y), float(visibleBox.width), float(visibleBox.height)},
          {transform_(from + a), transform_(to + b), transform_(to - b), transform_(from - a)},
          {premultiplied(start), premultiplied(end), premultiplied(end), premultiplied(start)});
}

// Can only shrink the clip box. A rotated box clips to its upright bounds.
void Canvas::clip(Rect where) { clip_ = intersection(clip_, boundsOf(cornersOf(where, transform_))); }

float Canvas::snapToPixel(float y) const {
  // A rotated object has no pixel rows to snap to. Otherwise, with d = 2 and ty = 0.5, a y of 3.1
  // lies at 6.7, is rounded to 7 and returns 3.25.
  if (transform_.b != 0 || transform_.c != 0 || transform_.d == 0) return y;
  return (std::round(transform_.d * y + transform_.ty) - transform_.ty) / transform_.d;
}

bool Canvas::isVisible(Rect where) const { return boundsOf(cornersOf(where, transform_)).overlaps(clip_); }
