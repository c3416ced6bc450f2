#include "canvas.h"

#include <SDL_render.h>

#include "panel.h"
#include "tree.h"
#include "widget.h"

namespace {

const Picture plain = pack({2, 2, std::vector<uint32_t>(4, 0xFFFFFFFF)});

Rect boundsOf(const std::array<Vec2, 4>& quad) {
  const auto [left, right] = std::minmax({quad[0].x, quad[1].x, quad[2].x, quad[3].x});
  const auto [low, high] = std::minmax({quad[0].y, quad[1].y, quad[2].y, quad[3].y});
  return {left, low, right - left, high - low};
}

bool inside(const Rect& box, const Rect& around) {
  return box.x >= around.x && box.y >= around.y && box.x + box.w <= around.x + around.w &&
         box.y + box.h <= around.y + around.h;
}

Rect common(const Rect& a, const Rect& b) {
  const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  return {x, y, std::max(0.f, std::min(a.x + a.w, b.x + b.w) - x), std::max(0.f, std::min(a.y + a.h, b.y + b.h) - y)};
}

std::array<Vec2, 4> cornersOf(const Rect& r, const Transform& transform) {
  return {transform({r.x, r.y + r.h}), transform({r.x + r.w, r.y + r.h}), transform({r.x + r.w, r.y}),
          transform({r.x, r.y})};
}

}  // namespace

Canvas::Canvas(SDL_Renderer* renderer) : renderer_(renderer), pages_(renderer) {}

// Collecting a frame

void Canvas::list(const NodeData& node, float alpha, Place* place) {
  if (!node.shown || node.alpha <= 0) return;
  const Sight above = std::exchange(sight_, sight_.of(node));
  alpha *= node.alpha;
  if (node.layer || node.raised) place = &*layers_.try_emplace(place->first.of(node, wholes_)).first;
  const Rect before = clip_;
  transform_ = sight_.own;
  if (node.panel && node.panel->enabled()) clip(node.panel->box());
  if (node.widget && node.widget->enabled()) {
    alpha_ = alpha;
    layer_ = &place->second;
    light_ = false;
    guarded("drawing", node.name, [&] { node.widget->draw(*this); });
  }
  if (clip_.w > 0 && clip_.h > 0)
    for (const auto& child : node.children) list(*child.node, alpha, place);
  clip_ = before;
  sight_ = above;
}

bool Canvas::listAll(const Transform& toPixels, Vec2 size) {
  for (auto& [depth, layer] : layers_) layer.clear();
  full_ = false;
  clip_ = {0, 0, size.x, size.y};
  wholes_ = 0;
  sight_ = {toPixels, toPixels};
  list(*root().data(), 1, &*layers_.try_emplace({}).first);
  return !full_;
}

bool Canvas::gather(const Transform& toPixels, Vec2 size) {
  if (!listAll(toPixels, size)) {
    pages_.startAfresh();  // drops pictures that aren't visible now
    if (!listAll(toPixels, size)) logs::errorOnce("more pictures are shown at once than the graphics memory holds");
  }
  std::swap(all_, before_);
  all_.clear();
  for (const auto& [depth, layer] : layers_) all_.add(layer);
  return all_ != before_;
}

void Canvas::Layer::begin(Run run) {
  if (runs.empty() || runs.back().page != run.page) runs.push_back(run);
}

void Canvas::Layer::add(const Layer& above) {
  for (const Run& run : above.runs) begin({run.generation, run.page, corners.size() + run.first});
  corners.insert(corners.end(), above.corners.begin(), above.corners.end());
}

void Canvas::submit() {
  const auto& [corners, runs] = all_;
  for (size_t quads = indices_.size() / 6; quads < corners.size() / 4; ++quads)
    for (const int corner : {0, 1, 2, 0, 2, 3}) indices_.push_back(int(quads) * 4 + corner);
  for (size_t i = 0; i < runs.size(); ++i) {
    const size_t first = runs[i].first;
    const size_t count = (i + 1 < runs.size() ? runs[i + 1].first : corners.size()) - first;
    const Corner& corner = corners[first];
    static_assert(sizeof(SDL_Color) == sizeof(Color));
    SDL_RenderGeometryRaw(renderer_, pages_.texture(runs[i].page), &corner.position.x, sizeof(Corner),
                          reinterpret_cast<const SDL_Color*>(&corner.color), sizeof(Corner), &corner.spot.x, sizeof(Corner),
                          int(count), indices_.data(), int(count / 4 * 6), sizeof(int));
  }
}

// Quads

int Canvas::halvings(float density) const {
  float shrunk = density * density / std::abs(transform_.a * transform_.d - transform_.b * transform_.c);
  int count = 0;
  for (; shrunk > 2.5f * 2.5f && count < 3; shrunk /= 4) ++count;
  return count;
}

Color Canvas::lit(Color c) const {
  const float alpha = alpha_ * float(c.a) / 255;
  const auto part = [&](uint8_t value) { return uint8_t(float(value) * alpha + 0.5f); };
  return {part(c.r), part(c.g), part(c.b), light_ ? uint8_t(0) : part(255)};
}

void Canvas::put(const Picture& picture, int halvings, Rect part, Rect where, Shade shade) {
  const auto& kept = picture.kept;
  const Rect seen = common(part, {float(kept.x), float(kept.y), float(kept.width), float(kept.height)});
  if (seen.w <= 0 || seen.h <= 0) return;
  if (seen != part) {
    const float x = where.w / part.w, y = where.h / part.h, above = (seen.y - part.y) / part.h;
    const float below = (part.y + part.h - seen.y - seen.h) / part.h;
    where = {where.x + (seen.x - part.x) * x, where.y + where.h * below, seen.w * x, seen.h * y};
    if (shade.top != shade.bottom) shade = {mix(shade.top, shade.bottom, above), mix(shade.bottom, shade.top, below)};
  }
  const Color top = lit(shade.top), bottom = shade.top == shade.bottom ? top : lit(shade.bottom);
  put(picture, halvings, seen, cornersOf(where, transform_), {top, top, bottom, bottom});
}

void Canvas::put(const Picture& picture, int halvings, Rect pixels, const Quad& at, const std::array<Color, 4>& colors) {
  const Rect bounds = boundsOf(at);
  if (!bounds.overlaps(clip_)) return;
  const Picture::Placed* place = pages_.place(picture, halvings);
  if (!place) {
    full_ = true;
    return;
  }
  const float size = 1 / float(1 << halvings);
  const float left = (float(place->x) + (pixels.x - float(picture.kept.x)) * size) / Pages::width;
  const float top = (float(place->y) + (pixels.y - float(picture.kept.y)) * size) / Pages::height;
  const float right = left + pixels.w * size / Pages::width, bottom = top + pixels.h * size / Pages::height;
  auto& corners = layer_->corners;
  layer_->begin({place->generation, place->page, corners.size()});
  const std::array<Corner, 4> quad{Corner{at[0], colors[0], {left, top}}, Corner{at[1], colors[1], {right, top}},
                                   Corner{at[2], colors[2], {right, bottom}}, Corner{at[3], colors[3], {left, bottom}}};
  if (inside(bounds, clip_)) corners.insert(corners.end(), quad.begin(), quad.end());
  else cut(quad, corners);
}

// Clips a quad by cutting its geometry, so that clipping needs no separate draw call.
void Canvas::cut(const std::array<Corner, 4>& quad, std::vector<Corner>& to) const {
  std::vector<Corner> shape(quad.begin(), quad.end()), rest;
  const auto keep = [&](auto&& depth) {  // depth: how far a point is inside an edge of the box; negative if outside
    rest.clear();
    for (size_t i = 0; i < shape.size(); ++i) {
      const Corner &a = shape[i], &b = shape[(i + 1) % shape.size()];
      const float da = depth(a.position), db = depth(b.position);
      if (da >= 0) rest.push_back(a);
      if ((da >= 0) == (db >= 0)) continue;
      const float t = da / (da - db);
      rest.push_back({mix(a.position, b.position, t), mix(a.color, b.color, t), mix(a.spot, b.spot, t)});
    }
    shape.swap(rest);
  };
  keep([&](Vec2 p) { return p.x - clip_.x; });
  keep([&](Vec2 p) { return clip_.x + clip_.w - p.x; });
  keep([&](Vec2 p) { return p.y - clip_.y; });
  keep([&](Vec2 p) { return clip_.y + clip_.h - p.y; });
  for (size_t i = 1; i + 1 < shape.size(); i += 2) {
    const size_t last = std::min(i + 2, shape.size() - 1);
    to.insert(to.end(), {shape[0], shape[i], shape[i + 1], shape[last]});
  }
}

// What widgets draw

void Canvas::part(const Picture& picture, Rect part, Rect where, Shade shade) {
  constexpr float d = Picture::density;
  part = {part.x * d, part.y * d, part.w * d, part.h * d};
  if (part.w <= 0 || part.h <= 0 || where.w == 0 || where.h == 0) return;
  const float density = std::min(part.w / std::abs(where.w), part.h / std::abs(where.h));
  put(picture, halvings(density), part, where, shade);
}

void Canvas::picture(const Picture& picture, Rect where, Shade shade) {
  const Vec2 size = picture.size();
  part(picture, {0, 0, size.x, size.y}, where, shade);
}

void Canvas::sliced(const Picture& picture, Rect where, Shade shade) {
  // If opposite edges don't fit side by side, both shrink in proportion.
  struct Cut {
    std::array<float, 4> from, to;
  };
  const auto cuts = [](float whole, float low, float high, float start, float length) {
    const float fit = low + high > std::abs(length) ? length / (low + high) : length < 0 ? -1.f : 1.f;
    return Cut{{0, low, whole - high, whole}, {start, start + low * fit, start + length - high * fit, start + length}};
  };
  const Slices& s = picture.slices;
  const Vec2 size = picture.size();
  const Cut x = cuts(size.x, s.left, s.right, where.x, where.w);
  const Cut y = cuts(size.y, s.top, s.bottom, where.y + where.h, -where.h);
  const int fine = halvings(Picture::density);
  constexpr float d = Picture::density;
  const auto color = [&](float at) { return mix(shade.top, shade.bottom, (where.y + where.h - at) / where.h); };
  for (size_t row = 0; row < 3; ++row)
    for (size_t column = 0; column < 3; ++column) {
      const Rect part{x.from[column] * d, y.from[row] * d, (x.from[column + 1] - x.from[column]) * d,
                      (y.from[row + 1] - y.from[row]) * d};
      const Rect to{x.to[column], y.to[row + 1], x.to[column + 1] - x.to[column], y.to[row] - y.to[row + 1]};
      if (part.w > 0 && part.h > 0 && to.w != 0 && to.h != 0)
        put(picture, fine, part, to, shade.top == shade.bottom ? shade : Shade(color(y.to[row]), color(y.to[row + 1])));
    }
}

void Canvas::tiled(const Picture& picture, Rect tiles, Rect where, Shade shade) {
  const Vec2 size = picture.size();
  const float x = where.w / tiles.w, y = where.h / tiles.h;  // size of one tile
  for (float row = std::floor(tiles.y); row < tiles.y + tiles.h; ++row)
    for (float column = std::floor(tiles.x); column < tiles.x + tiles.w; ++column) {
      const Rect tile = common(tiles, {column, row, 1, 1});
      part(picture, {(tile.x - column) * size.x, (tile.y - row) * size.y, tile.w * size.x, tile.h * size.y},
           {where.x + (tile.x - tiles.x) * x, where.y + where.h - (tile.y + tile.h - tiles.y) * y, tile.w * x, tile.h * y},
           shade);
    }
}

void Canvas::turned(const Picture& picture, Vec2 middle, Vec2 size, float degrees, Color color) {
  const Transform before = transform_;
  transform_ = transform_ * Transform::of(middle, degrees, {1, 1});
  this->picture(picture, Rect::around({}, size), color);
  transform_ = before;
}

void Canvas::line(const Picture* picture, Vec2 from, Vec2 to, float startWidth, float endWidth, Color start, Color end) {
  const Vec2 along = (to - from).direction(), side{-along.y, along.x};
  const Vec2 a = side * (startWidth / 2), b = side * (endWidth / 2);
  const auto& kept = (picture ? *picture : plain).kept;
  if (kept.width == 0) return;
  put(picture ? *picture : plain, 0, {float(kept.x), float(kept.y), float(kept.width), float(kept.height)},
      {transform_(from + a), transform_(to + b), transform_(to - b), transform_(from - a)},
      {lit(start), lit(end), lit(end), lit(start)});
}

void Canvas::clip(Rect where) { clip_ = common(clip_, boundsOf(cornersOf(where, transform_))); }

float Canvas::onPixel(float y) const {
  if (transform_.b != 0 || transform_.c != 0 || transform_.d == 0) return y;
  return (std::round(transform_.d * y + transform_.ty) - transform_.ty) / transform_.d;
}

bool Canvas::sees(Rect where) const { return boundsOf(cornersOf(where, transform_)).overlaps(clip_); }
