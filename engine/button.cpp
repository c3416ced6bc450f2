/*
 * Turns touches and calls from code into what the player sees: a button's sprite and offset, a
 * toggle's children, a bar's size, a slider's knob. The setters return early if nothing changes.
 * Otherwise they store the value and redraw, and those of Toggle and Slider then call onChange. A
 * slider's touches go through follow() to set(), so dragging and code take the same path. read()
 * must come before awake(), which looks up the part by name and measures it at full size.
 */
#include "button.h"

#include "widget.h"

namespace {

const Registered<Button> button("Button");
const Registered<Toggle> toggle("Toggle");
const Registered<ProgressBar> bar("ProgressBar");
const Registered<Slider> slider("Slider");

constexpr Vec2 pressedOffset{0, -4};

}  // namespace

void Button::read(const Attributes& attributes) {
  TouchArea::read(attributes);
  grey_ = attributes.text("grey", grey_);
}

void Button::allow(bool on) {
  if (allowed_ == on) return;
  allowed_ = on;
  if (grey_.empty()) return;
  // Saves the sprite in use now, to bring it back later. Without the early return above, a second
  // allow(false) would save the grey one here.
  if (!on) sprite_ = node().spriteOf();
  node().sprite(on ? sprite_ : grey_);
}

void Button::click() {
  if (!allowed_) return;
  TouchArea::click();
}

void Button::press(bool down) {
  showPressed(down && allowed_);
  TouchArea::press(down);
}

void Button::showPressed(bool down) {
  // Moves only when the look changes, so that repeated calls don't add up, such as onHide() after
  // a release.
  if (std::exchange(looksPressed_, down) == down) return;
  node().place(node().position() + (down ? pressedOffset : -pressedOffset));
}

// Toggle

void Toggle::read(const Attributes& attributes) {
  Button::read(attributes);
  value_ = attributes.flag("value", value_);
  on_ = attributes.text("on", on_);
  off_ = attributes.text("off", off_);
}

void Toggle::ready() {
  draw();
  if (*onChange) (*onChange)(value_);
}

void Toggle::draw() const {
  if (!on_.empty()) node().show(on_, value_);
  if (!off_.empty()) node().show(off_, !value_);
}

void Toggle::set(bool value) {
  if (value_ == value) return;
  value_ = value;
  draw();
  if (*onChange) (*onChange)(value_);
}

void Toggle::click() {
  // Button::click() checks this too, but only after the value would have changed.
  if (!allowed()) return;
  set(!value_);
  Button::click();
}

// ProgressBar

void ProgressBar::read(const Attributes& attributes) {
  value_ = std::clamp(attributes.number("value", value_), 0.f, 1.f);
  name_ = attributes.text("part", name_);
  upright_ = attributes.flag("upright", upright_);
}

void ProgressBar::awake() {
  part_ = node().findOptional(name_);
  if (const auto widget = part_.get<Widget>()) {
    full_ = upright_ ? widget->size().y : widget->size().x;
    smallest_ = std::min(widget->size().x, widget->size().y);  // keeps round ends round
    // A corner of the part's box in its parent's units. draw() puts it back here after each
    // resize, so the bar grows from a fixed end.
    start_ = part_.position() + Vec2{widget->box().x, widget->box().y};
  }
  draw();
}

void ProgressBar::set(float value) {
  value = value > 0 ? std::min(value, 1.f) : 0;  // NaN becomes 0
  if (value_ == value) return;
  value_ = value;
  draw();
}

void ProgressBar::draw() {
  const auto widget = part_.get<Widget>();
  if (!widget) return;
  part_.show(value_ > 0);
  // With a full length of 200 and a thickness of 20, the value 0.05 gives 10, which is raised to
  // 20.
  Vec2 size = widget->size();
  (upright_ ? size.y : size.x) = std::max(full_ * value_, smallest_);
  widget->resize(size);
  part_.place(start_ - Vec2{widget->box().x, widget->box().y});
}

// Slider

void Slider::read(const Attributes& attributes) {
  ProgressBar::read(attributes);
  steps = int(attributes.number("steps", float(steps)));
  length_ = attributes.number("length", length_);
}

void Slider::awake() {
  ProgressBar::awake();
  knob_ = node().findOptional("Knob");
  if (const auto area = node().get<TouchArea>()) {
    area->drags = true;
    area->onPress = [this](bool down) {
      if (down) follow();
    };
    area->onDrag = [this](Vec2) { follow(); };
    area->onDragEnd = [this] {
      if (*onDragEnd) (*onDragEnd)();
    };
  }
  placeKnob();
}

void Slider::placeKnob() {
  const float at = length_ * (value() - 0.5f);
  knob_.place(upright() ? Vec2{0, at} : Vec2{at, 0});
}

void Slider::follow() {
  const auto touch = Touch::firstFinger();
  if (!touch || length_ <= 0) return;
  // The inverse of placeKnob(): with a length of 300, a touch at 75 gives 75 / 300 + 0.5 = 0.75.
  const Vec2 at = node().transform().inverse()(*touch);
  set((upright() ? at.y : at.x) / length_ + 0.5f);
}

void Slider::set(float value) {
  // With 5 steps, 0.6 becomes round(2.4) / 4 = 0.5. A single step would divide by 0.
  if (steps > 1) value = std::round(std::clamp(value, 0.f, 1.f) * float(steps - 1)) / float(steps - 1);
  const float before = this->value();
  ProgressBar::set(value);
  if (before == this->value()) return;
  placeKnob();
  if (changing_ || !*onChange) return;
  changing_ = true;  // the callback may set the value again
  // A copy, because the callback may replace onChange while it runs.
  const auto call = *onChange;
  call(this->value());
  changing_ = false;
}
