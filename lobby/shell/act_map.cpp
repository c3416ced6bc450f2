#include "act_map.h"

#include "battle/modes_local/battle_idle.h"
#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "engine/button.h"
#include "engine/clock.h"
#include "engine/display.h"
#include "engine/format.h"
#include "engine/scroll_view.h"
#include "engine/texture.h"
#include "engine/tween.h"
#include "lobby.h"
#include "net/answers.h"
#include "popup_queue.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using Tunable = systemDataTemplateID_;

namespace GameManager {
namespace {

// Indexed by openActs(): all three acts of the page are open, only one, or two.
constexpr std::array landWidth{3771.f, 1357.f, 2614.f};   // width of the open land
constexpr std::array textureShare{1.f, 0.36f, 0.69f};     // share of the texture it uses
constexpr std::array scrollAtEnd{0.945f, 0.745f, 0.91f};  // scroll position where the end of that land is in view
constexpr std::array scrollAtLock{0.945f, 0.72f, 0.91f};  // scroll position from which the view is pushed back
constexpr std::array pushBackSpeed{0.05f, 0.2f, 0.1f};    // speed of the push, in shares of the scroll range per second
constexpr float nightWidth = 20;                          // width of the dark strip at the end of the open land
constexpr float lockedWidth = 150;                        // visible width of the next, locked act

Node page() { return ProcessButton::lobbyPage(ProcessButton::UI_STATE::lobby); }
Ref<ScrollView> view() { return page().find("ScrollView").get<ScrollView>(); }

int pageOf(int act) { return (act + 2) / 3; }
int lastAct() { return number(Tunable::ActMax, 1); }
size_t openActs() { return size_t(maxAct % 3); }
size_t openActs(int page) { return page == maxPage ? openActs() : 0; }

void setTexture(const char* path, std::string_view name) {
  const auto texture = page().find(path).get<Texture>();
  if (!texture->load(name)) texture->clear();
}

void BootyChestImage(int number) {
  const std::string prefix(cell(Tunable::BootyGoodsTexturePath, 1)), n = std::to_string(number);
  setTexture("ScrollView/BootyGoods/BootyLittle", prefix + "BootyLittle" + n);
  setTexture("ScrollView/BootyGoods/BootySmall", prefix + "BootySmallGold" + n);
  setTexture("ScrollView/BootyGoods/BootyMiddle", prefix + "BootyMiddleGold" + n);
  setTexture("ScrollView/BootyGoods/BootyBig", prefix + "BootyBigGold" + n);
}

// Returns the scroll position where the end of the open land is in view, but not the night behind it. It depends on how much
// land the screen shows.
float endOfLand(size_t open) {
  const float visibleWidth = view().node().get<Panel>()->size.x,
              end = std::min(scrollAtEnd[open] * (landWidth[open] + lockedWidth - visibleWidth),
                             landWidth[open] - nightWidth - visibleWidth);
  return end / (view()->extent.w - visibleWidth);
}

Vec2 nightBehind(float end) { return {end - nightWidth, 23}; }  // also covers the last strip of the open land

void setX(const char* path, float x) { page().find(path).place({x, page().find(path).position().y}); }

// Shows a page with the scenery of its last open act. The idle battle takes place at the end of the open land.
void showPage(int number) {
  const std::string folder = "BackgroundResource/";
  const int act = std::min(number * 3, *maxAct);
  setTexture("ScrollView/LandAct/Land1", folder + std::string(cell(UserClassDataTemplate_::land, act)));
  setTexture("LobbyMenu/BelowPannel/Below", folder + std::string(cell(UserClassDataTemplate_::below, act)));
  setTexture("Sky", folder + std::string(cell(UserClassDataTemplate_::sky, act)));
  BootyChestImage(number);

  const size_t open = openActs(number);
  const float width = landWidth[open];
  const auto land = page().find("ScrollView/LandAct/Land1").get<Texture>();
  land->resize({width, land->size().y});
  land->setPart({0, 0, textureShare[open], 1});
  setX("ScrollView/LandAct/Land1", width / 2);
  setX("ScrollView/BootyGoods", width - 522);
  setX("ScrollView/Player", width - 170);
  const bool locked = number == maxPage && maxAct < lastAct();
  view()->extent = {0, 0, width + (locked ? lockedWidth : 0), 1};
  view()->jumpTo(endOfLand(open));
}

// Covers a new act with darkness until its opening is shown. Scrolls to the end of the previous act, which may be on the
// previous page.
Node darkness;
void darken() {
  if (openActs() == 1 && maxPage > 1) showPage(currentPage = maxPage - 1);
  const float border = landWidth[(openActs() + 2) % 3], visibleWidth = view().node().get<Panel>()->size.x;
  float& land = view()->extent.w;
  land = std::max(land, border + lockedWidth);
  view()->jumpTo((border + lockedWidth - visibleWidth) / (land - visibleWidth));
  destroy(darkness);
  darkness = ProcessButton::GetProjectileEffectBase("Lockfx", view().node());
  darkness.place(nightBehind(border));
}

void showPageTurn() {
  static Node NextStageEffect;
  SoundManager::Play(SoundType::SE_NextAct_Page);
  destroy(NextStageEffect);
  NextStageEffect = ProcessButton::GetPrefabs("effect/NextStage");
}

void UpdateActLobby(const Record&) { UpdateUserTrophyRewardScroll(); }
const Records records{{BT_::UpdateActLobby, UpdateActLobby}};

// Updates the act number, the page arrows and the lock while the land scrolls.
class ActMap : public Component {
 public:
  void ready() override {
    fitToScreen();
    view()->linkScrollBar(page().find("LobbyMenu/ScrollBar").get<Slider>());
    UpdateUserTrophyRewardScroll();
    if (isNewActPending) darken();
  }
  void update() override {
    fitToScreen();
    const float scroll = view()->share();
    page().show("LobbyMenu/BtnLeft", scroll <= 0.05f && currentPage >= 2);
    page().show("LobbyMenu/BtnRight", scroll >= 0.95f && currentPage < maxPage && !isNewActPending);
    currentAct = actAt(scroll);
    page().text("LobbyMenu/Act/Label", formatText(TextManager::GetString("UI_Act"), *currentAct));
    updateLock(scroll);
  }

 private:
  static int actAt(float scroll) {
    const int first = 3 * currentPage - 2;
    switch (openActs(currentPage)) {
      case 0: return first + (scroll > 0.33f) + (scroll > 0.66f);
      case 2: return first + (scroll > 0.51f);
      default: return first;
    }
  }
  // Wide screens show more of the land.
  static void fitToScreen() {
    const auto panel = view().node().get<Panel>();
    const float width = std::max(720.f, Display::area().w);
    if (panel->size.x == width) return;
    panel->size.x = width;
    view()->jumpTo(endOfLand(openActs(currentPage)));
  }
  // Shows a lock at the end of the last open act and pushes the view back from it.
  void updateLock(float scroll) {
    const size_t open = openActs();
    const bool isPastLock = scroll >= scrollAtLock[open],
               shown = maxAct < lastAct() && currentPage == maxPage && currentAct == maxAct;
    if (shown && !lockObject) lockObject = ProcessButton::GetProjectileEffectBase("Lockfx", view().node());
    if (shown || !isPastLock) lockObject.show(shown);
    if (shown) lockObject.place(nightBehind(landWidth[open]));
    if (shown && isPastLock && !view()->dragged()) view()->jumpTo(scroll - Clock::delta() * pushBackSpeed[open]);
  }

  Node lockObject;
};

void built(Node page) {
  using namespace ProcessButton;
  page.add<ActMap>();
  const auto turn = [page](const char* arrow, int by, PageTurn direction) {
    ProcessButton::onClick(page.find(arrow), [=] { ChangeTrophyRewardPage(by, direction, true); });
  };
  turn("LobbyMenu/BtnLeft/Sprite", -1, PageTurn::left);
  turn("LobbyMenu/BtnRight/Sprite", 1, PageTurn::right);
}
const ProcessButton::LobbyPage land{ProcessButton::UI_STATE::lobby, {.built = built}};
const bool forgets = (ProcessButton::onLeavingLobby.add([] { isNewActPending = false; }), true);

// Shows how a new act opens: the lock breaks, the night behind it fades, and the view scrolls to the end of the act.
Routine showActOpening() {
  constexpr std::array speed{0.25f, 0.4f, 0.375f};
  co_await Until([] { return ProcessButton::curUIState == ProcessButton::UI_STATE::lobby; });
  const size_t open = openActs();
  const auto land = view();
  const OnScopeExit noTaps = ProcessButton::blockTaps();
  darken();
  SoundManager::PlaySoundStartPoint(SoundType::SE_LockOpen, 0.5f);
  const Node lock = darkness.find("rock");
  lock.get<TweenShake>()->restart();
  co_await Seconds(1);
  for (const Node part : lock.children()) restartTweens(part);
  co_await Seconds(1);
  const bool isOnNextPage = currentPage < maxPage;  // then there is no land behind the night here, so it needn't fade
  for (float left = 1; left > 0 && darkness && !isOnNextPage; left -= Clock::tickSeconds) {
    darkness.setAlpha(left);
    co_await NextTick();
  }
  destroy(darkness);
  SoundManager::Play(SoundType::SE_StageOpen);
  if (land && isOnNextPage) {
    showPageTurn();
    showPage(currentPage = *maxPage);
    land->jumpTo(0);
  }
  for (float scroll = land->share(); land && scroll < scrollAtLock[open]; scroll += Clock::tickSeconds * speed[open]) {
    land->jumpTo(scroll);
    co_await NextTick();
  }
  isNewActPending = false;
  ProcessButton::OpenListPopupInLobby();
}

}  // namespace

void NextStageUp_Update() {
  if (!page()) return ProcessButton::OpenListPopupInLobby();  // opens the next pop-up
  ProcessButton::lobby()->start(showActOpening());
}

void UpdateUserTrophyRewardScroll() {
  const std::vector<int> rows = GetUserTrophyRewardTemplate();
  if (!page() || rows.empty() || playerinfo::Data_string[playerinfo::ST_characterdata_string::trophyreward].empty()) return;
  const int64_t trophies = playerinfo::Data_int[ST_characterdata_int::trophy];
  const auto next =
      std::find_if(rows.begin(), rows.end() - 1, [&](int row) { return trophies <= number(trophyReward_::Score, row); });
  const int row = next == rows.begin() ? *next : *(next - 1);
  const int grade = int(playerinfo::Data_int[ST_characterdata_int::grade]);
  maxAct = currentAct = std::min(std::max(number(trophyReward_::act, row), grade), lastAct());
  maxPage = currentPage = pageOf(maxAct);
  showPage(maxPage);
}

}  // namespace GameManager

namespace ProcessButton {
using namespace GameManager;

void ChangeTrophyRewardPage(int add, PageTurn type, bool isEffect) {
  if (!page() || hasPendingPopups()) return;
  SoundManager::Play(SoundType::SE_ButtonClick);
  StopBattle_Idle();
  currentPage = std::clamp(currentPage + add, 1, *maxPage);
  showPage(currentPage);
  if (type == PageTurn::plain) view()->jumpTo(1);
  if (isEffect) showPageTurn();
  if (type != PageTurn::plain) StartBattle_Idle(view().node());
}

}  // namespace ProcessButton
