#include "screen.h"

#include <iostream>

#include "engine/display.h"
#include "engine/label.h"
#include "engine/touch.h"
#include "engine/tree.h"
#include "tools/text_faults.h"

namespace {

using Text = std::string_view;

Text plainName(Node node) {
  const Text name = node.name();
  return name.substr(0, name.find("(Clone)"));
}

bool isCalled(Node node, Text path) {
  const size_t slash = path.rfind('/');
  return plainName(node) == path.substr(slash + 1) && (slash == path.npos || isCalled(node.parent(), path.substr(0, slash)));
}

}  // namespace

Vec2 middleOf(Node node) {
  const auto area = node.get<TouchArea>();
  const auto widget = node.get<Widget>();
  const Rect box = area ? area->box() : widget ? widget->box() : Rect{};
  return node.transform()({box.x + box.w / 2, box.y + box.h / 2});
}

void forEachVisible(Node node, const std::function<void(Node)>& step) {
  if (!node.shown()) return;
  if (Display::area().contains(middleOf(node))) step(node);
  for (const Node child : node.children()) forEachVisible(child, step);
}

std::vector<Node> findVisible(Text place) {
  std::vector<Node> found;
  forEachVisible(root(), [&](Node node) {
    const auto label = node.get<Label>();
    if (isCalled(node, place) || (label && label->text().find(place) != std::string::npos)) found.push_back(node);
  });
  return found;
}

bool isReachable(Node node) {
  const auto area = Touch::areaAt(middleOf(node));
  if (!area) return false;
  for (Node above = node; above; above = above.parent())
    if (above == area.node()) return true;
  for (Node above = area.node(); above; above = above.parent())
    if (above == node) return true;
  return false;
}

bool canBeTapped(Node node) { return node.get<TouchArea>() && isReachable(node); }

std::string pathOf(Node node) {
  std::string path(plainName(node));
  Node above = node.parent();
  for (int names = 0; names < 2 && above.parent(); ++names, above = above.parent())
    path = std::string(plainName(above)) + "/" + path;
  return path;
}

void printTexts() {
  forEachVisible(root(), [](Node node) {
    const auto label = node.get<Label>();
    const bool taps = canBeTapped(node);
    if (!taps && (!label || label->text().empty())) return;
    std::cout << pathOf(node) << (taps ? " [tap]" : "") << (label ? ": " + label->text() : "");
    if (const std::string fault = label ? textFaults::of(*label) : ""; !fault.empty()) std::cout << "   <- " << fault;
    std::cout << '\n';
  });
}
