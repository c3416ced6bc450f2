#include "touch.h"

#include "clock.h"
#include "panel.h"
#include "scroll_view.h"
#include "text_input.h"
#include "tree.h"
#include "widget.h"

namespace {

const Registered<TouchArea> registered("TouchArea");

constexpr float slop = 14;  // units that a finger may move before a drag starts
constexpr uint64_t longPress = Clock::ticksPerSecond / 2, doubleTap = Clock::ticksPerSecond * 3 / 10;
constexpr float samePlace = 60;
constexpr float fingertip = 76;  // units, 7 mm on a phone

struct Event {
  enum Kind { down, move, up } kind;
  int finger;
  Vec2 at;
};

struct Finger {
  int id;
  Vec2 start, at;
  uint64_t since;
  std::vector<Ref<TouchArea>> areas;  // the topmost area, and those below it if it lets touches pass
  Ref<TouchArea> dragged;
  Ref<ScrollView> scrolled;
  bool moved = false, held = false;
};

std::vector<Event> events;
std::vector<Finger> fingers;
bool beganNow = false;

struct {
  Ref<TouchArea> area;
  Vec2 at;
  uint64_t until = 0;  // until then, a tap at the same place may be the second of a double tap
  bool running = false, ignoresDouble = false;
} click;  // the last one

// True for the second tap of a double tap if another area has appeared under the finger, or if the first click called
// ignoreDoubleTap(). The player didn't mean to click twice.
bool isStray(Vec2 at, Ref<TouchArea> area) {
  return Clock::ticks() < click.until && distance(at, click.at) < samePlace && (click.ignoresDouble || area != click.area);
}

struct {
  Vec2 at;
  uint64_t until = 0;
} tap;  // the last one, whether it counted or not

// True if a tap on a guarded area comes too soon after the last tap: the player can't have seen yet what has opened under
// the finger. A rejected tap at another place doesn't start a new pause, as the player has noticed the change by then.
bool isTooSoon(Vec2 at, TouchArea::TapGuard guard) {
  constexpr uint64_t pause = Clock::ticksPerSecond * 6 / 10;
  const bool isSoon = Clock::ticks() < tap.until, isElsewhere = distance(at, tap.at) >= samePlace;
  if (isSoon && isElsewhere && guard == TouchArea::TapGuard::anywhere) return true;
  tap = {at, Clock::ticks() + pause};
  return isSoon && !isElsewhere && guard != TouchArea::TapGuard::none;
}

Vec2 inParent(Node node, Vec2 by) {
  const Transform t = ViewTransform::of(node.parent()).own.inverse();
  return t(by) - t({});
}

Vec2 toLocal(Node node, Vec2 point) { return ViewTransform::of(node).own.inverse()(point); }

bool clipped(Node node, Vec2 point) {
  for (const NodeData* data = node.data(); data; data = data->parent)
    if (data->panel && data->panel->enabled() && !data->panel->box().contains(toLocal(Node(*data), point))) return true;
  return false;
}

// Calls visit(area, depth) for each visible touch area, in the order of the tree.
void forEachArea(const std::function<void(Ref<TouchArea>, Depth)>& visit) {
  int layerOwners = 0;
  const auto walk = [&](auto& self, const NodeData& node, Depth above) -> void {
    if (!node.shown) return;
    const Depth depth = above.of(node, layerOwners);
    for (Component* component : node.components)
      if (const auto area = component_detail::as<TouchArea>(component); area && area->enabled()) visit(area, depth);
    for (const auto& child : node.children) self(self, *child.node, depth);
  };
  walk(walk, *root().data(), {});
}

// Returns all areas at this point that receive touches, the topmost first.
std::vector<Ref<TouchArea>> areasAt(Vec2 point) {
  struct Found {
    Depth depth;
    Ref<TouchArea> area;
  };
  std::vector<Found> found;
  forEachArea([&](Ref<TouchArea> area, Depth depth) {
    if (area->box().contains(toLocal(area.node(), point)) && !clipped(area.node(), point)) found.push_back({depth, area});
  });
  std::ranges::stable_sort(found, {}, &Found::depth);
  std::vector<Ref<TouchArea>> result;
  for (auto at = found.rbegin(); at != found.rend(); ++at) {
    result.push_back(at->area);
    if (!at->area->passes) break;
  }
  return result;
}

// Returns the nearest button that a finger at this point has just missed, or none. Buttons smaller than a fingertip count as
// if they were as large as one. Guarded buttons must be hit exactly, as they spend something.
Ref<TouchArea> missedButton(Vec2 point) {
  Ref<TouchArea> nearest;
  float shortest = fingertip;
  forEachArea([&](Ref<TouchArea> area, Depth) {
    if (!area->responds() || area->drags || area->moves || area->guard != TouchArea::TapGuard::none || area->mustBeHit)
      return;
    const Rect box = area->box();
    const Vec2 finger = toLocal(area.node(), point), middle = box.middle();
    if (!Rect::around(middle, {std::max(box.w, fingertip), std::max(box.h, fingertip)}).contains(finger)) return;
    const Vec2 edge{std::clamp(finger.x, box.x, box.x + box.w), std::clamp(finger.y, box.y, box.y + box.h)};
    const float miss = distance(finger, edge);
    if (miss >= shortest) return;
    const Vec2 inside = ViewTransform::of(area.node()).own(mix(edge, middle, 0.01f));
    if (Touch::areaAt(inside) != area) return;  // covered or clipped there
    nearest = area;
    shortest = miss;
  });
  return nearest;
}

// Returns the areas that a new touch at this point reaches, the topmost first. Only if none of them responds can the touch
// count for a small button next to it, which then comes first. So no button takes a touch away from another one.
std::vector<Ref<TouchArea>> touchedAt(Vec2 point) {
  auto areas = areasAt(point);
  if (std::ranges::any_of(areas, [](const auto& area) { return area->responds(); })) return areas;
  if (const auto button = missedButton(point)) areas.insert(areas.begin(), button);
  return areas;
}

void press(const Finger& finger, bool down) {
  for (const auto& area : finger.areas)
    if (area) guarded("touching", area.node().name(), [&] { area->press(down); });
}

// Ends typing when the player touches something else. This must happen before looking for the area under the finger, as the
// last letter may enable a button there.
void endTyping(Vec2 at) {
  const auto input = Keyboard::input();
  if (input && !std::ranges::count(touchedAt(at), Ref<TouchArea>(input))) input->focus(false);
}

void begin(const Event& event) {
  beganNow = true;
  endTyping(event.at);
  Finger finger{event.finger, event.at, event.at, Clock::ticks(), touchedAt(event.at)};
  const auto top = finger.areas.empty() ? Ref<TouchArea>() : finger.areas.front();
  const bool tooSoon = isTooSoon(event.at, top ? top->guard : TouchArea::TapGuard::none);
  if (top) {
    bool stops = false;
    for (const auto& area : finger.areas)
      if (const auto view = area.node().getAbove<ScrollView>()) stops |= view->stopGlide();
    finger.held = stops || isStray(event.at, top) || tooSoon;
  }
  fingers.push_back(finger);
  press(finger, true);
}

void beginDrag(Finger& finger) {
  finger.moved = true;
  for (const auto& area : finger.areas)
    if (area && (area->drags || area->moves)) {
      finger.dragged = area;
      return;
    }
  for (const auto& area : finger.areas)
    for (auto view = area.node().getAbove<ScrollView>(); view; view = view.node().parent().getAbove<ScrollView>())
      if (view->enabled() && view->scrollsAlong(finger.at - finger.start)) {
        finger.scrolled = view;
        press(finger, false);
        finger.areas.clear();
        view->dragBegin();
        return;
      }
}

void follow(Finger& finger, Vec2 at) {
  const Vec2 by = at - finger.at;
  finger.at = at;
  const bool begins = !finger.moved && distance(at, finger.start) > slop;
  if (begins) beginDrag(finger);
  const Vec2 way = begins ? at - finger.start : by;
  if (finger.dragged)
    guarded("dragging", finger.dragged.node().name(), [&] { finger.dragged->drag(inParent(finger.dragged.node(), way)); });
  if (finger.scrolled) finger.scrolled->dragBy(inParent(finger.scrolled.node(), way));
}

void end(int id, bool clicks) {
  const auto found = std::ranges::find(fingers, id, &Finger::id);
  if (found == fingers.end()) return;
  const Finger finger = *found;
  fingers.erase(found);
  press(finger, false);
  if (finger.dragged) guarded("dropping", finger.dragged.node().name(), [&] { finger.dragged->dragEnd(); });
  if (finger.scrolled) finger.scrolled->dragEnd();
  if (!clicks || finger.dragged || finger.scrolled || finger.held) return;
  if (!finger.areas.empty()) click = {finger.areas.front(), finger.at, Clock::ticks() + doubleTap, true};
  for (const auto& area : finger.areas) {
    if (!area || !area->enabled() || !area.node().visible()) continue;
    if (finger.moved && !area->box().contains(toLocal(area.node(), finger.at))) continue;
    if (std::exchange(area->guard, TouchArea::TapGuard::none) != TouchArea::TapGuard::none) area->mustBeHit = true;
    guarded("clicking", area.node().name(), [&] { area->click(); });
  }
  click.running = false;
}

}  // namespace

Rect TouchArea::box() const {
  const NodeData* data = node().data();
  if (size == Vec2() && data && data->panel) return data->panel->box();
  if (size == Vec2() && data && data->widget) {
    const Rect box = data->widget->box();
    return {box.x + middle.x, box.y + middle.y, box.w, box.h};
  }
  return Rect::around(middle, size);
}

void TouchArea::press(bool down) {
  if (*onPress) (*onPress)(down);
}

void TouchArea::drag(Vec2 by) {
  if (moves) node().place(node().position() + by);
  if (*onDrag) (*onDrag)(by);
}

void TouchArea::dragEnd() {
  if (*onDragEnd) (*onDragEnd)();
}

void TouchArea::read(const Attributes& attributes) {
  size = attributes.pair("touch", size);
  middle = attributes.pair("middle", middle);
  passes = attributes.flag("passes", passes);
  drags = attributes.flag("drags", drags);
  moves = attributes.flag("moves", moves);
  guard = attributes.oneOf("wary", {"no", "place", "any"}, guard);
}

namespace Touch {

void down(int finger, Vec2 at) { events.push_back({Event::down, finger, at}); }
void up(int finger) { events.push_back({Event::up, finger, {}}); }

void move(int finger, Vec2 at) {
  if (!events.empty() && events.back().kind == Event::move && events.back().finger == finger) events.back().at = at;
  else events.push_back({Event::move, finger, at});
}

std::optional<Vec2> firstFinger() { return fingers.empty() ? std::nullopt : std::optional(fingers.front().at); }

bool beganThisTick() { return beganNow; }

void ignoreDoubleTap() { click.ignoresDouble |= click.running; }

void cancelAll() {
  while (!fingers.empty()) end(fingers.front().id, false);
}

Ref<TouchArea> areaAt(Vec2 point) {
  const auto areas = areasAt(point);
  return areas.empty() ? Ref<TouchArea>() : areas.front();
}

void handle() {
  beganNow = false;
  for (const Event& event : std::exchange(events, {})) {
    const auto finger = std::ranges::find(fingers, event.finger, &Finger::id);
    if (event.kind == Event::down) {
      if (finger == fingers.end()) begin(event);
    } else if (event.kind == Event::up) {
      end(event.finger, true);
    } else if (finger != fingers.end()) {
      follow(*finger, event.at);
    }
  }
  for (size_t i = 0; i < fingers.size(); ++i) {
    Finger& finger = fingers[i];
    if (finger.moved || finger.held || Clock::ticks() - finger.since < longPress) continue;
    for (const auto area : std::vector(finger.areas))
      if (area && *area->onHeld) {
        finger.held = true;
        guarded("holding", area.node().name(), *area->onHeld);
        if (i >= fingers.size()) break;
      }
  }
}

void reset() {
  events.clear();
  fingers.clear();
  click = {};
  tap = {};
  beganNow = false;
}

}  // namespace Touch
