#include "windows.h"

namespace ProcessButton {
namespace {

std::vector<std::pair<Window*, Until>>& windows() {
  static std::vector<std::pair<Window*, Until>> all;
  return all;
}

}  // namespace

Window::Window(Until until) { windows().emplace_back(this, until); }

void closeWindows(Until until) {
  for (const auto& [window, lasts] : windows())
    if (lasts <= until) destroy(*window);
}

}  // namespace ProcessButton
