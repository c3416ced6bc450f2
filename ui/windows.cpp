#include "windows.h"

#include "animations.h"
#include "back_key.h"
#include "click_binding.h"
#include "engine/widget.h"
#include "loaders.h"

namespace ProcessButton {
namespace {

std::vector<std::pair<Window*, Lasts>>& windows() {
  static std::vector<std::pair<Window*, Lasts>> all;
  return all;
}

Node backgroundOf(Node window) {
  const Node background = window.findOptional("Background");
  return background ? background : window.findOptional("Back");
}

void close(Node window, const Action& closed) {
  backgroundOf(window).hide();
  playBackwards(window, [=] {
    if (!window) return;  // the player has closed it twice
    destroyobj(window, true);
    if (closed) closed();
  });
}

}  // namespace

Window::Window(Lasts lasts) { windows().emplace_back(this, lasts); }

void openWindow(Window& window, std::string_view templateName, Action closed,
                std::initializer_list<std::string_view> closing) {
  destroy(window);
  window = GetPrefabs(templateName);
  const Action closes = [window = Node(window), closed = std::move(closed)] { close(window, closed); };
  for (const auto button : closing) AddOnClickEvent(window.find(button), closes);
  AddOnClickEvent(backgroundOf(window), closes);
  BackKeyManager::SetBackKeyAction(window.find(*closing.begin()));
}

void shrinkWindow(Node window, float by, std::initializer_list<std::string_view> above,
                  std::initializer_list<std::string_view> below) {
  const auto frame = window.find("Frame").get<Widget>();
  frame->resize(frame->size() - Vec2{0, by});
  const auto shift = [&](std::string_view part, float y) {
    const Node node = window.find(part);
    node.place(node.position() + Vec2{0, y});
  };
  for (const auto part : above) shift(part, -by / 2);
  for (const auto part : below) shift(part, by / 2);
}

void closeWindows(Lasts ended) {
  for (const auto& [window, lasts] : windows())
    if (lasts <= ended) destroy(*window);
}

bool windowIsOpen() {
  return std::ranges::any_of(windows(), [](const auto& entry) { return bool(*entry.first); });
}

}  // namespace ProcessButton
