#include "lobby.h"

#include "engine/registry.h"
#include "loaders.h"

namespace ProcessButton {
namespace {

struct Page {
  const char* templateName;
  LobbyPage::Steps steps;
};

Registry<Page>& pages() {
  static Registry<Page> all("page");
  return all;
}

}  // namespace

LobbyPage::LobbyPage(UI_STATE state, const char* templateName, Steps steps) { pages().add(int(state), {templateName, steps}); }

Node lobbyPage(UI_STATE state) {
  const Page* page = pages().find(int(state));
  const Node grid = uiRoot().findOptional("base/Scroll/Grid");
  if (!page || !grid) return {};
  const std::string_view path = page->templateName;
  return grid.findOptional(std::string(path.substr(path.find('/') + 1)) + "(Clone)");
}

}  // namespace ProcessButton
