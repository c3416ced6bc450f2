#include "scroll_view.h"

#include "button.h"
#include "clock.h"
#include "sprite.h"
#include "tree.h"
#include "widget.h"

namespace {

const Registered<ScrollView> registered("ScrollView");

// Light may reach beyond the content, but doesn't count for its size.
bool needsRoom(const Widget* widget) {
  const auto sprite = dynamic_cast<const Sprite*>(widget);
  return widget && !(sprite && sprite->isAdditive());
}

void widen(Rect& all, bool& any, const NodeData& node, const Transform& outer) {
  if (!node.shown) return;
  const Transform t = outer * node.local();
  if (needsRoom(node.widget)) {
    const Rect box = node.widget->box();
    for (const Vec2 corner :
         {Vec2{box.x, box.y}, {box.x + box.w, box.y}, {box.x, box.y + box.h}, {box.x + box.w, box.y + box.h}}) {
      const Vec2 p = t(corner);
      if (!std::exchange(any, true)) all = {p.x, p.y, 0, 0};
      const float right = std::max(all.x + all.w, p.x), top = std::max(all.y + all.h, p.y);
      all.x = std::min(all.x, p.x);
      all.y = std::min(all.y, p.y);
      all.w = right - all.x;
      all.h = top - all.y;
    }
  }
  for (const auto& child : node.children) widen(all, any, *child.node, t);
}

}  // namespace

void ScrollView::read(const Attributes& attributes) {
  const auto ways = attributes.text("scroll", "upright");
  across = ways == "across" || ways == "both";
  upright = ways == "upright" || ways == "both";
}

void ScrollView::awake() {
  panel_ = node().get<Panel>();
  if (!panel_) throw std::runtime_error("a scroll view needs a panel on \"" + node().name() + "\"");
  window_ = panel_->offset();
}

Rect ScrollView::content() const {
  if (extent != Rect()) return extent;
  Rect all;
  bool any = false;
  for (const auto& child : node().data()->children) widen(all, any, *child.node, {});
  return all;
}

void ScrollView::place(Vec2 offset) {
  node().place(node().position() + offset - offset_);
  offset_ = offset;
  panel_->setOffset(window_ - offset);
  if (bar_) bar_->set(share());
}

Vec2 ScrollView::scrollRange() {
  const Rect all = content();
  return {across ? std::max(all.w - panel_->size.x, 0.f) : 0, upright ? std::max(all.h - panel_->size.y, 0.f) : 0};
}

void ScrollView::moveTo(Vec2 offset) {
  target_.reset();
  speed_ = {};
  place(offset);
}

void ScrollView::springTo(Vec2 offset, float strength) {
  speed_ = {};
  target_ = offset;
  strength_ = strength;
}

void ScrollView::reset() { jumpTo(0); }

// The start is where the template puts the content. If its first line or column would be cut off there, the start shows it
// at the window's edge. Content with an `extent` always starts at the window's edge.
ScrollView::Ends ScrollView::ends() const {
  const Rect all = content(), window = Rect::around(window_, panel_->size);
  const bool hasExtent = extent != Rect();
  // The offset that aligns the lower left corners. `high` aligns the upper right ones.
  const Vec2 low{window.x - all.x, window.y - all.y};
  const Vec2 high{low.x + window.w - all.w, low.y + window.h - all.h};
  Ends ends;
  if (across) {
    ends.first.x = hasExtent ? low.x : std::max(low.x, 0.f);
    ends.last.x = std::min(ends.first.x, high.x);
  }
  if (upright) {
    ends.first.y = hasExtent ? high.y : std::min(high.y, 0.f);
    ends.last.y = std::max(ends.first.y, low.y);
  }
  return ends;
}

void ScrollView::jumpTo(float share) {
  const auto [first, last] = ends();
  moveTo(mix(first, last, std::clamp(share, 0.f, 1.f)));
}

float ScrollView::share() const {
  const auto [first, last] = ends();
  const Vec2 way = last - first, gone = offset_ - first;
  const float share = upright && way.y ? gone.y / way.y : across && way.x ? gone.x / way.x : 0;
  return std::clamp(share, 0.f, 1.f);
}

void ScrollView::linkScrollBar(Ref<Slider> bar) {
  bar_ = bar;
  if (!bar) return;
  bar->set(share());
  bar->onChange = [this](float value) {
    if (std::abs(value - share()) > 0.001f) jumpTo(value);
  };
}

Vec2 ScrollView::clamped(Vec2 offset) const {
  const auto [first, last] = ends();
  return {std::clamp(offset.x, std::min(first.x, last.x), std::max(first.x, last.x)),
          std::clamp(offset.y, std::min(first.y, last.y), std::max(first.y, last.y))};
}

void ScrollView::showInMiddle(Node content, bool atOnce) {
  const Vec2 place = node().transform().inverse()(content.transform()({}));
  const Vec2 offset = clamped(window_ - place);
  atOnce ? moveTo(offset) : springTo(offset);
}

void ScrollView::clampToEnds(bool atOnce) {
  const Vec2 inside = clamped(offset_);
  if (distance(inside, offset_) < 0.5f) return;
  atOnce ? moveTo(inside) : springTo(inside);
}

bool ScrollView::scrollsAlong(Vec2 way) const { return std::abs(way.x) > std::abs(way.y) ? across : upright; }

bool ScrollView::stopGlide() {
  constexpr float fast = 60;  // units per second
  return std::exchange(speed_, {}).length() > fast;
}

void ScrollView::dragBegin() {
  stopGlide();
  target_.reset();
  dragged_ = true;
  if (*onDragBegin) (*onDragBegin)();
}

void ScrollView::dragBy(Vec2 by) {
  if (!across) by.x = 0;
  if (!upright) by.y = 0;
  const auto [first, last] = ends();
  const auto beyond = [](float at, float a, float b) { return at < std::min(a, b) - 0.5f || at > std::max(a, b) + 0.5f; };
  if (beyond(offset_.x, first.x, last.x) || beyond(offset_.y, first.y, last.y)) by = by * 0.4f;
  speed_ = mix(speed_, by * float(Clock::ticksPerSecond), 0.4f);
  place(offset_ + by);
}

void ScrollView::dragEnd() {
  dragged_ = false;
  if (*onDragEnd) (*onDragEnd)();
  if (!target_) clampToEnds();
}

void ScrollView::update() {
  if (dragged_) {
    speed_ = speed_ * 0.9f;  // no glide if the finger rests before it is lifted
    return;
  }
  if (target_) {
    const Vec2 left = *target_ - offset_;
    if (left.length() < 0.5f) {
      const Vec2 at = *target_;
      target_.reset();
      place(at);
    } else {
      place(offset_ + left * std::min(strength_ * Clock::tickSeconds, 1.f));
    }
  } else if (std::exchange(isOutdated_, false)) {
    if (!*onDragEnd) clampToEnds(true);
  } else if (speed_.length() > 1) {
    place(offset_ + speed_ * Clock::tickSeconds);
    speed_ = speed_ * 0.94f;
    clampToEnds();
  }
}
