#include "guide_quest.h"

#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/state.h"
#include "guide_path.h"
#include "lobby/shell/class_popup.h"
#include "lobby/shell/lobby.h"
#include "lobby/shell/lobby_buttons.h"
#include "lobby/tutorial/lobby_tutorial.h"
#include "net/answers.h"
#include "power_rewards.h"
#include "ui/animations.h"
#include "ui/back_key.h"
#include "ui/click_binding.h"
#include "ui/layers.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/windows.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;

namespace ProcessButton {
namespace {

Node GuideQuestObj, GuideQuestEffectObj;  // the box on the lobby's page; the finger

PerLogin<std::vector<Step>> path;  // buttons that lead to where the quest can be done
Node targetButton;

std::vector<Step> pathToReward() {
  return {{UI_STATE::lobby, [] { return GuideQuestObj.findOptional("Battle/BtnYes1"); }}};
}

int steps() { return int(filledRows(GuideQuest_::index).size()); }

struct Quest {
  int step = int(playerinfo::Data_int[ST_characterdata_int::curguidequestindex]);
  int64_t progress = playerinfo::Data_int[ST_characterdata_int::curguidequestvalue];

  bool exists() const { return step > 0 && step <= steps(); }
  int goal() const { return number(GuideQuest_::questvalue, step); }
  bool isDone() const { return exists() && progress >= goal(); }
};

// Returns the last button of the path that the player can see.
Node nextButton() {
  Node next;
  for (const Step& step : *path)
    if (step.page == curUIState)
      if (const Node button = step.button(); button.visible()) next = button;
  return next;
}

void onButtonTapped(Node button) {
  if (path->empty() || button != targetButton) return;
  if (path->back().button() == button) GuidQuestDestroy();
  else destroy(GuideQuestObj);
}

bool isInWindow(Node button) {
  for (; button; button = button.parent())
    if (button.layer() >= Layer::windows) return true;
  return false;
}

bool isInside(Node node, Node ancestor) {
  while (node && node != ancestor) node = node.parent();
  return bool(node);
}

// True if a window has opened over the button.
bool isCovered(Node button) {
  const auto top = Touch::areaAt(button.world() * unitsPerWorld);
  return top && !isInside(top.node(), button);
}

void updateFinger() {
  const Node button = nextButton();
  if (GuideQuestEffectObj && targetButton == button) return GuideQuestEffectObj.show(!isCovered(button));
  destroy(GuideQuestEffectObj);
  targetButton = button;
  if (!button) return;
  GuideQuestEffectObj = GetProjectileEffectBase("TutorialFinger", button);
  if (isInWindow(button)) GuideQuestEffectObj.raise(1);
  else GuideQuestEffectObj.setLayer(Layer::finger);
  AddOnClickEvent(button, [button] { onButtonTapped(button); }, updateFinger);
}

void startGuiding(std::vector<Step> steps) {
  path = std::move(steps);
  lobby()->repeat("guide quest", 0, 0.1f, updateFinger);
}

void claim() {
  GuidQuestDestroy();
  sendtotalpacket(Totalpacket_type::getGuideQuest);
}

// The box opens by itself when the player enters the lobby, and whenever the server reports progress.
PerLogin<bool> isPending;
PerLogin<int> announcedStep;

bool isBlockedByTutorial() {  // until the first lessons are over
  const int64_t lesson = playerinfo::Data_int[ST_characterdata_int::tutorialindex];
  return lesson != 5 && lesson < 9;
}

void DelayShowGuideQuest() {
  if (isBlockedByTutorial() || std::exchange(*isPending, true)) return;
  runWhenLobbyIsFree([] {
    isPending = false;
    ShowGuideQuest();
  });
}

void UpdateGuideQuest(const GameManager::Record&) { DelayShowGuideQuest(); }
const GameManager::Records records{{wire::BT_::UpdateGuideQuest, UpdateGuideQuest}};

const LobbyPage page{UI_STATE::lobby,
                     {.opened = [](Node) { DelayShowGuideQuest(); }, .left = [](Node) { destroy(GuideQuestObj); }}};
const bool registered = (onLeavingLobby.add(GuidQuestDestroy), true);

bool isClaimable() { return Quest().isDone() && !isBlockedByTutorial(); }

std::vector<LobbyButton> button() {
  if (!Quest().exists()) return {};
  return {{.name = "BtnMission",
           .icon = "IconTarget",
           .text = TextManager::GetString("UI_Lobby_Guide"),
           .tap = ShowGuideQuest,
           .dot = isClaimable(),
           .isHighlighted = isClaimable()}};
}
const LobbyButtons buttons{{LobbyEdge::left, 0, button}};

}  // namespace

void ShowGuideQuest() {
  const Quest quest;
  if (ClassPopup || CombatPowerRewardPopup || !lobbyPage(UI_STATE::lobby) || !quest.exists()) return;
  const Goods reward = goodsIn(GuideQuest_::rewardtype, quest.step);

  if (quest.isDone()) announcedStep = quest.step;
  destroy(GuideQuestObj);
  GuideQuestObj = GetPrefabsBase("PopUp/DiceMissionBox", lobbyPage(UI_STATE::lobby).find("LobbyMenu"));
  onClick(GuideQuestObj.find("BtnClose"), [] { playBackwards(GuideQuestObj, GuidQuestDestroy); });
  BackKeyManager::SetBackKeyAction(GuideQuestObj.find("BtnClose"));
  const Node box = GuideQuestObj.find("Battle");
  box.text("SpecialEventTxt", formatText(TextManager::GetString("PB_TEXT_GUIDEQUEST"), quest.step, steps()));
  box.text("ConditionTxt",
           formatText(TextManager::GetString(cell(GuideQuest_::desc, quest.step)), getGoodsName(reward, ValueSide::left)) +
               formatText("({0} / {1})", quest.progress, quest.goal()));
  GameManager::SetSpriteAndNameForReactionReward(
      reward, {.Obj = box.find("Reward"), .ObjName = box.find("TitleText"), .uiButton = box.find("Reward")});
  box.show("BtnCover", !quest.isDone());
  onClick(box.find("BtnCover"), [] { SimpleMessageBox("SVR_TEXT_NOTYETREWARD"); });
  onClick(box.find("BtnYes1"), claim);
  startGuiding(quest.isDone() ? pathToReward() : pathTo(GuideQuestType_(number(GuideQuest_::type, quest.step))));
}

void GuidQuestDestroy() {
  path->clear();
  destroy(GuideQuestObj);
  destroy(GuideQuestEffectObj);
  if (lobby()) lobby()->cancel("guide quest");
}

void announceGuideQuest() {
  if (isClaimable() && announcedStep != Quest().step) DelayShowGuideQuest();
}

}  // namespace ProcessButton
