#include "animated_number.h"

#include "engine/clock.h"
#include "engine/format.h"
#include "ui/loaders.h"

namespace ProcessButton {
namespace {

void showArrows(Node label, bool up, bool down) {
  if (const Node arrow = label.parent().findOptional("UpArrow")) arrow.show(up);
  if (const Node arrow = label.parent().findOptional("DownArrow")) arrow.show(down);
}

Routine animate(Node label, float from, float to, const char* format, float seconds) {
  showArrows(label, to > from, to < from);
  for (float time = 0; label && time < seconds; time += Clock::tickSeconds) {
    label.text(formatText(format, mix(from, to, time / seconds)));
    co_await NextTick();
  }
  if (!label) co_return;
  label.text(formatText(format, to));
  showArrows(label, false, false);
}

}  // namespace

void AnimatedNumber::show(Node label, float value, const char* format, float seconds) {
  const std::string before = label.textOf(), now = formatText(format, value);
  animation_.stop();
  if (before == now) return showArrows(label, false, false);
  const auto from = readFloat(std::string_view(before).substr(0, before.find('%')));
  animation_ = UIManager::instance->start(animate(label, from.value_or(value), value, format, seconds));
}

}  // namespace ProcessButton
