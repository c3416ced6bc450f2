// A node's shortcuts to its widgets.
#include "button.h"
#include "label.h"
#include "sprite.h"

namespace {

template <class T>
Ref<T> part(Node node, const char* what) {
  const Ref<T> found = node.get<T>();
  if (!found && node) logs::errorOnce("\"" + node.name() + "\" is not a " + what);
  return found;
}

}  // namespace

void Node::text(std::string_view text) const {
  if (const auto label = part<Label>(*this, "label")) label->setText(text);
}

std::string Node::textOf(std::string_view path) const {
  const auto label = part<Label>(find(path), "label");
  return label ? label->text() : "";
}

void Node::sprite(std::string_view name) const {
  if (const auto sprite = part<Sprite>(*this, "sprite")) sprite->setSprite(name);
}

std::string Node::spriteOf(std::string_view path) const {
  const auto sprite = part<Sprite>(find(path), "sprite");
  return sprite ? sprite->sprite() : "";
}

void Node::text(std::string_view path, std::string_view text) const { find(path).text(text); }
void Node::sprite(std::string_view path, std::string_view name) const { find(path).sprite(name); }

void Node::fill(std::string_view path, float share) const {
  const Node node = find(path);
  if (const auto bar = node.get<ProgressBar>()) bar->set(share);
  else if (const auto sprite = part<Sprite>(node, "sprite")) sprite->setFill(share);
}

void Node::color(std::string_view path, Color color) const {
  if (const auto widget = part<Widget>(find(path), "widget")) widget->setColor(color);
}
