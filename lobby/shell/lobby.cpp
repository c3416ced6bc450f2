#include "lobby.h"

#include "badges.h"
#include "engine/button.h"
#include "engine/display.h"
#include "engine/scroll_view.h"
#include "engine/single.h"
#include "engine/tree.h"
#include "ui/animations.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/windows.h"

namespace ProcessButton {
namespace {

using Step = void (*)(Node page);

struct Page {
  std::string name;
  std::vector<LobbyPage::Steps> steps;
};

std::map<UI_STATE, Page>& pages() {
  static std::map<UI_STATE, Page> all;
  return all;
}

constexpr std::array pageOrder{UI_STATE::store, UI_STATE::dicesetting, UI_STATE::lobby, UI_STATE::guild, UI_STATE::Event};
constexpr std::array pageButtons{"BtnStoreOff", "BtnDice", "BtnBattleOff", "BtnWarOff", "Event"};
constexpr int middle = 2;
const RedDotSigns signs{{"DiceLobbyMenu/Event/Notice", RedDot::event}};

int placeOf(UI_STATE state) { return int(std::ranges::find(pageOrder, state) - pageOrder.begin()); }

void run(Step LobbyPage::Steps::* step, UI_STATE state) {
  const Node page = lobbyPage(state);
  if (!page) return;
  for (const auto& steps : pages()[state].steps)
    if (steps.*step) guarded("a step of the page", page.name(), [&] { (steps.*step)(page); });
}

// Scrolls the pages and moves the mark on the menu with them.
class LobbyPages : public Single<LobbyPages> {
 public:
  void ready() override {
    view()->onDragBegin = [this] { dragStart_ = currentPosition(); };
    view()->onDragEnd = [this] { finishDrag(); };
    layOut();
  }
  void update() override {
    if (width_ != pageWidth()) layOut();
    if (const auto slider = lobbyMenu().find("ButtonSlider").get<Slider>())
      slider->set(currentPosition() / float(pageOrder.size() - 1));
  }
  void show(UI_STATE state, bool isAnimated) {
    const Vec2 offset{float(middle - placeOf(state)) * width_, 0};
    isAnimated ? view()->springTo(offset, 5) : view()->moveTo(offset);
  }
  void layOut() {
    width_ = pageWidth();
    for (const UI_STATE state : pageOrder) {
      const Node page = lobbyPage(state);
      if (!page) continue;
      page.place({float(placeOf(state) - middle) * width_, 0});
      const auto panel = page.get<Panel>() ? page.get<Panel>() : page.add<Panel>();  // clips the page at its edges
      panel->size = {width_, 4000};
    }
    if (inLobby(curUIState)) show(curUIState, false);
  }

 private:
  static float pageWidth() { return std::max(740.f, Display::area().w + 20); }
  Ref<ScrollView> view() const { return node().get<ScrollView>(); }
  float currentPosition() const { return float(middle) - view()->offset().x / width_; }

  // Goes to the neighbouring page after a drag, even a short one.
  void finishDrag() {
    constexpr float minDrag = 0.08f;
    const int now = placeOf(curUIState);
    const float drag = currentPosition() - dragStart_;
    const int next = drag > minDrag ? now + 1 : drag < -minDrag ? now - 1 : now;
    const bool exists = next >= 0 && next < int(pageOrder.size()) && lobbyPage(pageOrder[size_t(next)]);
    if (exists && next != now) ChangeUI(pageOrder[size_t(next)]);
    else show(curUIState, true);
  }

  float width_ = 740;
  float dragStart_ = 0;  // where the drag began, in pages; may lie between two
};
const Registered<LobbyPages> registered("LobbyPages");

constexpr std::array parts{"Scroll", "DiceLobbyMenu", "DiceLobbyProfile"};  // the pages, and the bars below and above them

Node part(const std::string& name) { return uiRoot().findOptional("base/" + name); }

void build() {
  if (!LobbyPages::instance) {
    for (const std::string name : parts) GetPrefabs("DiceLobby/" + name).rename(name);
    for (size_t i = 0; i < pageOrder.size(); ++i) onClick(lobbyMenu().find(pageButtons[i]), ChangeUIClick, pageOrder[i]);
  }
  for (const char* name : parts) part(name).show();
  for (const UI_STATE state : pageOrder) {
    if (pages()[state].name.empty() || lobbyPage(state)) continue;
    GetPrefabs(pages()[state].name, true);
    run(&LobbyPage::Steps::built, state);
  }
}

// Highlights the menu button of the open page.
void highlightButton(UI_STATE state) {
  for (size_t i = 0; i < pageOrder.size(); ++i) {
    const Node button = lobbyMenu().find(pageButtons[i]);
    ResetTweenComponentsInChildren(button, pageOrder[i] == state);
    button.color("Label", parseColor(pageOrder[i] == state ? "2B1650" : "D9CCFA"));
  }
}

void open(UI_STATE state) {
  const bool wasInLobby = inLobby(BeforeUIState) && lobbyPage(BeforeUIState);
  if (wasInLobby) {
    run(&LobbyPage::Steps::left, BeforeUIState);
    closeWindows(Lasts::page);
  } else {
    build();
    LobbyPages::instance->layOut();
  }
  LobbyPages::instance->show(state, wasInLobby);
  highlightButton(state);
  run(&LobbyPage::Steps::opened, state);
}

void close() {
  run(&LobbyPage::Steps::left, BeforeUIState);
  for (const char* name : parts) part(name).hide();
  clear(uiRoot().findOptional("base/Scroll/Grid"));
}

const bool closes = (onLeavingLobby.add(close), true);

}  // namespace

LobbyPage::LobbyPage(UI_STATE state, const char* templateName, Steps steps) : LobbyPage(state, steps) {
  pages()[state].name = templateName;
  Screens{{state, [state] { open(state); }}};
}

LobbyPage::LobbyPage(UI_STATE state, Steps steps) { pages()[state].steps.push_back(steps); }

Node lobbyPage(UI_STATE state) {
  const auto page = pages().find(state);
  const Node grid = uiRoot().findOptional("base/Scroll/Grid");
  if (page == pages().end() || !grid) return {};
  const std::string& path = page->second.name;
  return grid.findOptional(path.substr(path.find('/') + 1) + "(Clone)");
}

Node lobbyMenu() { return part("DiceLobbyMenu"); }
Node lobbyProfile() { return part("DiceLobbyProfile"); }
Ref<Component> lobby() { return LobbyPages::instance; }

void stretchList(Node scrollView, float share) {
  constexpr float usualHeight = 1280;
  growList(scrollView, 0, (Display::safeArea().h - usualHeight) * share);
}

void growList(Node scrollView, float above, float below) {
  scrollView.get<ScrollView>()->moveTo({});
  scrollView.get<Panel>()->size.y += above + below;
  scrollView.place(scrollView.position() + Vec2{0, (above - below) / 2});
  const Node content = scrollView.child(0);
  content.place(content.position() + Vec2{0, (above + below) / 2});
}

}  // namespace ProcessButton
