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
constexpr std::array TextureSize{3771.f, 1357.f, 2614.f};       // width of the open land
constexpr std::array UVwidth{1.f, 0.36f, 0.69f};                // share of the picture it uses
constexpr std::array ScrollbarEndPoint{0.945f, 0.745f, 0.91f};  // scroll position where the end of that land is in view
constexpr std::array LockValue{0.945f, 0.72f, 0.91f};           // scroll position from which the view is pushed back
constexpr std::array pushBack{0.05f, 0.2f, 0.1f};               // speed of that, in shares of the scroll range per second
constexpr float night = 20;                                     // width of the dark strip at the end of the open land
constexpr float lockedLand = 150;                               // visible width of the next, locked act

Node page() { return ProcessButton::lobbyPage(ProcessButton::UI_STATE::lobby); }
Ref<ScrollView> view() { return page().find("ScrollView").get<ScrollView>(); }

int pageOf(int act) { return (act + 2) / 3; }
int lastAct() { return number(Tunable::ActMax, 1); }
size_t openActs() { return size_t(MaxAct % 3); }
size_t openActs(int page) { return page == MaxPage ? openActs() : 0; }

void picture(const char* path, std::string_view name) {
  const auto texture = page().find(path).get<Texture>();
  if (!texture->load(name)) texture->clear();
}

void BootyChestImage(int number) {
  const std::string prefix(cell(Tunable::BootyGoodsTexturePath, 1)), n = std::to_string(number);
  picture("ScrollView/BootyGoods/BootyLittle", prefix + "BootyLittle" + n);
  picture("ScrollView/BootyGoods/BootySmall", prefix + "BootySmallGold" + n);
  picture("ScrollView/BootyGoods/BootyMiddle", prefix + "BootyMiddleGold" + n);
  picture("ScrollView/BootyGoods/BootyBig", prefix + "BootyBigGold" + n);
}

// Returns the scroll position where the end of the open land is in view, but not the night behind it. It depends on how much
// land the screen shows.
float endOfLand(size_t open) {
  const float seen = view().node().get<Panel>()->size.x,
              end = std::min(ScrollbarEndPoint[open] * (TextureSize[open] + lockedLand - seen),
                             TextureSize[open] - night - seen);
  return end / (view()->extent.w - seen);
}

Vec2 nightBehind(float end) { return {end - night, 23}; }  // also covers the last strip of the open land

void placeAt(const char* path, float x) { page().find(path).place({x, page().find(path).position().y}); }

// Shows a page with the scenery of its last open act. The idle battle takes place at the end of the open land.
void showPage(int number) {
  const std::string folder = "BackgroundResource/";
  const int act = std::min(number * 3, *MaxAct);
  picture("ScrollView/LandAct/Land1", folder + std::string(cell(UserClassDataTemplate_::land, act)));
  picture("LobbyMenu/BelowPannel/Below", folder + std::string(cell(UserClassDataTemplate_::below, act)));
  picture("Sky", folder + std::string(cell(UserClassDataTemplate_::sky, act)));
  BootyChestImage(number);

  const size_t open = openActs(number);
  const float width = TextureSize[open];
  const auto land = page().find("ScrollView/LandAct/Land1").get<Texture>();
  land->resize({width, land->size().y});
  land->setPart({0, 0, UVwidth[open], 1});
  placeAt("ScrollView/LandAct/Land1", width / 2);
  placeAt("ScrollView/BootyGoods", width - 522);
  placeAt("ScrollView/Player", width - 170);
  const bool locked = number == MaxPage && MaxAct < lastAct();
  view()->extent = {0, 0, width + (locked ? lockedLand : 0), 1};
  view()->jumpTo(endOfLand(open));
}

// Hides a new act in the dark until the player sees it open.
// Scrolls to the end of the act before, which may be on the previous page.
Node darkness;
void darken() {
  if (openActs() == 1 && MaxPage > 1) showPage(NowPage = MaxPage - 1);
  const float border = TextureSize[(openActs() + 2) % 3], seen = view().node().get<Panel>()->size.x;
  float& land = view()->extent.w;
  land = std::max(land, border + lockedLand);
  view()->jumpTo((border + lockedLand - seen) / (land - seen));
  destroy(darkness);
  darkness = ProcessButton::GetProjectileEffectBase("Lockfx", view().node());
  darkness.place(nightBehind(border));
}

void turnPage() {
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
    widen();
    view()->follow(page().find("LobbyMenu/ScrollBar").get<Slider>());
    UpdateUserTrophyRewardScroll();
    if (newActWaits) darken();
  }
  void update() override {
    widen();
    const float at = view()->share();
    page().show("LobbyMenu/BtnLeft", at <= 0.05f && NowPage >= 2);
    page().show("LobbyMenu/BtnRight", at >= 0.95f && NowPage < MaxPage && !newActWaits);
    NowAct = actAt(at);
    page().text("LobbyMenu/Act/Label", formatText(TextManager::GetString("UI_Act"), *NowAct));
    lock(at);
  }

 private:
  static int actAt(float at) {
    const int first = 3 * NowPage - 2;
    switch (openActs(NowPage)) {
      case 0: return first + (at > 0.33f) + (at > 0.66f);
      case 2: return first + (at > 0.51f);
      default: return first;
    }
  }
  // Wide screens show more of the land.
  static void widen() {
    const auto panel = view().node().get<Panel>();
    const float width = std::max(720.f, Display::area().w);
    if (panel->size.x == width) return;
    panel->size.x = width;
    view()->jumpTo(endOfLand(openActs(NowPage)));
  }
  // Shows a lock at the end of the last open act and pushes the view back from it.
  void lock(float at) {
    const size_t open = openActs();
    const bool beyond = at >= LockValue[open], shown = MaxAct < lastAct() && NowPage == MaxPage && NowAct == MaxAct;
    if (shown && !ActLockObj) ActLockObj = ProcessButton::GetProjectileEffectBase("Lockfx", view().node());
    if (shown || !beyond) ActLockObj.show(shown);
    if (shown) ActLockObj.place(nightBehind(TextureSize[open]));
    if (shown && beyond && !view()->dragged()) view()->jumpTo(at - Clock::delta() * pushBack[open]);
  }

  Node ActLockObj;
};

void built(Node page) {
  using namespace ProcessButton;
  page.add<ActMap>();
  const auto turn = [page](const char* arrow, int by, Turned way) {
    ProcessButton::onClick(page.find(arrow), [=] { ChangeTrophyRewardPage(by, way, true); });
  };
  turn("LobbyMenu/BtnLeft/Sprite", -1, Turned::left);
  turn("LobbyMenu/BtnRight/Sprite", 1, Turned::right);
}
const ProcessButton::LobbyPage land{ProcessButton::UI_STATE::lobby, {.built = built}};
const bool forgets = (ProcessButton::onLeavingLobby.add([] { newActWaits = false; }), true);

// Shows how a new act opens: the lock breaks, the night behind it fades, and the view scrolls to the end of the act.
Routine openAct() {
  constexpr std::array speed{0.25f, 0.4f, 0.375f};
  co_await Until([] { return ProcessButton::curUIState == ProcessButton::UI_STATE::lobby; });
  const size_t open = openActs();
  const auto land = view();
  const Hold noTaps = ProcessButton::blockTaps();
  darken();
  SoundManager::PlaySoundStartPoint(SoundType::SE_LockOpen, 0.5f);
  const Node lock = darkness.find("rock");
  lock.get<TweenShake>()->restart();
  co_await Seconds(1);
  for (const Node part : lock.children()) restartTweens(part);
  co_await Seconds(1);
  const bool turns = NowPage < MaxPage;  // the new act is on the next page, so the night here needn't fade
  for (float left = 1; left > 0 && darkness && !turns; left -= Clock::tickSeconds) {
    darkness.fade(left);
    co_await NextTick();
  }
  destroy(darkness);
  SoundManager::Play(SoundType::SE_StageOpen);
  if (land && turns) {
    turnPage();
    showPage(NowPage = *MaxPage);
    land->jumpTo(0);
  }
  for (float at = land->share(); land && at < LockValue[open]; at += Clock::tickSeconds * speed[open]) {
    land->jumpTo(at);
    co_await NextTick();
  }
  newActWaits = false;
  ProcessButton::OpenListPopupInLobby();
}

}  // namespace

void NextStageUp_Update() {
  if (!page()) return ProcessButton::OpenListPopupInLobby();  // opens the next pop-up
  ProcessButton::lobby()->start(openAct());
}

void UpdateUserTrophyRewardScroll() {
  const std::vector<int> rows = GetUserTrophyRewardTemplate();
  if (!page() || rows.empty() || playerinfo::Data_string[playerinfo::ST_characterdata_string::trophyreward].empty()) return;
  const int64_t trophies = playerinfo::Data_int[ST_characterdata_int::trophy];
  const auto next =
      std::find_if(rows.begin(), rows.end() - 1, [&](int row) { return trophies <= number(trophyReward_::Score, row); });
  const int row = next == rows.begin() ? *next : *(next - 1);
  const int grade = int(playerinfo::Data_int[ST_characterdata_int::grade]);
  MaxAct = NowAct = std::min(std::max(number(trophyReward_::act, row), grade), lastAct());
  MaxPage = NowPage = pageOf(MaxAct);
  showPage(MaxPage);
}

}  // namespace GameManager

namespace ProcessButton {
using namespace GameManager;

void ChangeTrophyRewardPage(int add, Turned type, bool isEffect) {
  if (!page() || popupsWait()) return;
  SoundManager::Play(SoundType::SE_ButtonClick);
  StopBattle_Idle();
  NowPage = std::clamp(NowPage + add, 1, *MaxPage);
  showPage(NowPage);
  if (type == Turned::plain) view()->jumpTo(1);
  if (isEffect) turnPage();
  if (type != Turned::plain) StartBattle_Idle(view().node());
}

}  // namespace ProcessButton
