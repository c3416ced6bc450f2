// Finds texts that can't be read where they are. For the tests of the templates, and for `text` in build/watch.
#pragma once
#include "engine/label.h"
#include "engine/tree.h"

namespace textFaults {

// Returns the left and right end of a widget on the screen.
inline std::pair<float, float> span(const Widget& widget) {
  const Rect box = widget.box();
  const Transform place = widget.node().transform();
  return std::minmax(place({box.x, 0}).x, place({box.x + box.w, 0}).x);
}

// Returns what a label is written on: the nearest widget around it that isn't a label.
inline const Widget* backgroundOf(Node node) {
  for (node = node.parent(); node; node = node.parent())
    if (const auto widget = node.get<Widget>(); widget && !dynamic_cast<Label*>(widget.get())) return widget.get();
  return nullptr;
}

// Returns how much larger or smaller than its own size an object appears, because it or those around it are scaled.
inline float scaleOnScreen(Node node) {
  const Transform place = node.transform();
  const Vec2 up = place({0, 1}) - place({0, 0});
  return std::hypot(up.x, up.y);
}

// Says what is wrong with a label, or nothing. A label with its own box shrinks to fit, but must stay readable. Any other
// must fit on what it is written on.
inline std::string of(const Label& label, float scale) {
  constexpr float minSize = 20;  // about 11 points on a phone
  if (label.shownSize() * scale < minSize - 0.1f) return "is too small to read";
  const Widget* below = backgroundOf(label.node());
  if (!below || label.fit() != Label::Fit::grow) return "";
  const auto [left, right] = span(label);
  const auto [from, to] = span(*below);
  const bool isOverBackground = left + right > 2 * from && left + right < 2 * to;
  return isOverBackground && (left < from - 1 || right > to + 1) ? "is too wide" : "";
}
inline std::string of(const Label& label) { return of(label, scaleOnScreen(label.node())); }

}  // namespace textFaults
