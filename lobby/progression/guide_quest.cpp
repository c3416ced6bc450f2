#include "guide_quest.h"

#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/state.h"
#include "lobby/shell/class_popup.h"
#include "lobby/shell/lobby.h"
#include "lobby/tutorial/lobby_tutorial.h"
#include "net/answers.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/windows.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;

namespace ProcessButton {
namespace {

Window GuideQuestObj{Until::page};
Node GuideQuestEffectObj;                           // the finger
PerLogin<std::vector<std::function<Node()>>> next;  // where it points afterwards, one tap behind the other

enum class GuideQuestType_ {
  none,
  pvp,
  coop,
  makestar,
  cri,
  playHall,
  playCastle,
  getMonthEvent,
  getSpecialEvent,
  changeHero,
  heroLevelUp,
  powerreward,
  decomposeRune,
  getIdle,
  upgradeCastle,
  upgradeHall,
  playanything,
  opencardbox,
  equiprune,
  composerune,
};

auto onPage(UI_STATE page, const char* path) {
  return [=] { return lobbyPage(page).findOptional(path); };
}
auto onMenu(const char* button) {
  return [=] { return lobbyMenu().findOptional(button); };
}

std::vector<std::function<Node()>> wayOf(GuideQuestType_ type) {
  using enum GuideQuestType_;
  const auto dice = onMenu("BtnDice");
  const auto rune = onPage(UI_STATE::dicesetting, "RuneSelect/runeselect");
  const auto battle = [] {
    const Node menu = lobbyPage(UI_STATE::lobby).findOptional("LobbyMenu"),
               practice = menu.findOptional("TutorialButton/Button");
    return practice.visible() ? practice : menu.findOptional("Button");
  };
  const auto buildingOf = [](const char* chosen, const char* other) {
    return [=] {
      const Node page = lobbyPage(UI_STATE::dicesetting), building = page.findOptional(chosen);
      return building.visible() ? building : page.findOptional(other);
    };
  };
  const auto castle = buildingOf("GrandCastle/Select/Castle", "GrandCastle/NonSelect"),
             hall = buildingOf("GreatHall/Select/Hall", "GreatHall/NonSelect");
  switch (type) {
    case pvp:
    case makestar: return {battle};
    case coop: return {onPage(UI_STATE::lobby, "LobbyMenu/BtnPVE")};
    case playHall: return {dice, hall};
    case playCastle:
    case upgradeCastle: return {dice, castle};
    case upgradeHall: return {dice, hall};
    case getMonthEvent:
    case getSpecialEvent: return {onMenu("Event")};
    case changeHero:
    case heroLevelUp: return {dice};
    case decomposeRune:
    case equiprune:
    case composerune: return {dice, rune};
    case getIdle: return {onPage(UI_STATE::lobby, "ScrollView/BootyGoods")};
    case opencardbox: return {onPage(UI_STATE::lobby, "LobbyMenu/TopButton/ChestBox/IconChestBox")};
    default: return {};
  }
}

// The finger goes on when its button is tapped. Such a tap is listened to once, however often the finger comes.
void pointOn() {
  destroy(GuideQuestEffectObj);
  if (next->empty()) return;
  const Node target = next->front()();
  next->erase(next->begin());
  if (!target.visible()) return;
  GuideQuestEffectObj = GetProjectileEffectBase("TutorialFinger", target);
  AddOnClickEvent(
      target,
      [target] {
        if (GuideQuestEffectObj.parent() != target) return;
        destroy(GuideQuestObj);
        pointOn();
      },
      reinterpret_cast<Actions::Identity>(pointOn));
}

int steps() {
  int row = 1;
  while (row < rows(Table::GuideQuest) && !cell(GuideQuest_::index, row).empty()) ++row;
  return row - 1;
}

void claim() {
  OnButtonClickSoundPlay();
  destroy(GuideQuestObj);
  destroy(GuideQuestEffectObj);
  sendtotalpacket(Totalpacket_type::getGuideQuest);
}

void UpdateGuideQuest(const GameManager::Record&) { whenFree(ShowGuideQuest); }
const GameManager::Records records{{wire::BT_::UpdateGuideQuest, UpdateGuideQuest}};

const LobbyPage button{UI_STATE::lobby,
                       {.built = [](Node page) { onClick(page.find("LobbyMenu/BtnMission"), ShowGuideQuest); },
                        .left = [](Node) { destroy(GuideQuestEffectObj); }}};

}  // namespace

void ShowGuideQuest() {
  const int step = int(playerinfo::Data_int[ST_characterdata_int::curguidequestindex]);
  if (ClassPopup || !lobbyPage(UI_STATE::lobby) || step < 1 || step > steps()) return;
  const int64_t progress = playerinfo::Data_int[ST_characterdata_int::curguidequestvalue];
  const int goal = number(GuideQuest_::questvalue, step);
  const Goods reward = goodsIn(GuideQuest_::rewardtype, step);

  OnButtonClickSoundPlay();
  openWindow(GuideQuestObj, "PopUp/DiceMissionBox", [] { destroy(GuideQuestEffectObj); });
  const Node box = GuideQuestObj.find("Battle");
  box.text("SpecialEventTxt", formatText(TextManager::GetString("PB_TEXT_GUIDEQUEST"), step, steps()));
  box.text("ConditionTxt",
           formatText(TextManager::GetString(cell(GuideQuest_::desc, step)), getGoodsName(reward, ValueSide::left)) +
               formatText("({0} / {1})", progress, goal));
  GameManager::SetSpriteAndNameForReactionReward(
      reward, {.Obj = box.find("Reward"), .ObjName = box.find("TitleText"), .uiButton = box.find("Reward")});
  const bool done = progress >= goal;
  box.show("BtnYes1", done);
  onClick(box.find("BtnYes1"), claim);
  next = done ? std::vector<std::function<Node()>>() : wayOf(GuideQuestType_(number(GuideQuest_::type, step)));
  pointOn();
}

}  // namespace ProcessButton
