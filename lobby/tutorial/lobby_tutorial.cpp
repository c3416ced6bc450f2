#include "lobby_tutorial.h"

#include "battle/frame/loading_gauge.h"
#include "core/playerinfo.h"
#include "core/sound_manager.h"
#include "engine/label.h"
#include "engine/state.h"
#include "engine/touch.h"
#include "engine/tween.h"
#include "lobby/battle_entry/entry.h"
#include "lobby/chests/chest_opening.h"
#include "lobby/chests/opening_summary.h"
#include "lobby/profile/nickname.h"
#include "lobby/progression/guide_quest.h"
#include "lobby/progression/trophy_road.h"
#include "lobby/shell/class_popup.h"
#include "lobby/shell/lobby.h"
#include "lobby/shell/popup_queue.h"
#include "lobby/shell/reward_gain.h"
#include "lobby/shell/status_bar.h"
#include "pointer.h"
#include "talk_box.h"
#include "ui/ask_popup.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "wire/requests.h"

namespace ProcessButton {
namespace {

enum class tutorialindex {
  battle,
  battle_real,
  getTrophyReward,
  diceUse,
  setNickname,
  PlayerPVPTime,
  openpve,
  GetCardKey,
  OpenCardBox,
  PlayerPVE,
};

constexpr const char* timer = "lessons";

tutorialindex currentLesson() {
  return tutorialindex(playerinfo::Data_int[playerinfo::ST_characterdata_int::tutorialindex]);
}
PerLogin<tutorialindex> explainedLesson;  // since the lobby opened
PerLogin<tutorialindex> pointedLesson;    // the finger belongs to this lesson

Node lobbyNode(const char* path) { return lobbyPage(UI_STATE::lobby).find(path); }
Node trophyRoad() { return lobbyNode("LobbyMenu/TopButton/VipPass"); }
Node chest() { return lobbyNode("LobbyMenu/TopButton/ChestBox"); }

// Points at a button whose picture and texts are separate objects beside it, and keeps those bright, too.
void pointAtPart(Node group, const char* button) { pointAt(group.find(button), {}, group); }

void explain() {
  using enum tutorialindex;
  switch (explainedLesson = currentLesson()) {
    case battle:
    case battle_real: return SetTutorialTalkObject({{"UI_NewTutorialExpain_Desc_2"}});
    case getTrophyReward: return SetTutorialTalkObject({{"UI_NewTutorialExpain_Desc_3"}}, {}, trophyRoad());
    case diceUse: return SetTutorialTalkObject({{"UI_NewTutorialExpain_Desc_3_1"}});
    case setNickname: return SetTutorialTalkObject({{"UI_NewTutorialExpain_Desc_4"}}, TutorialNickNameInit);
    case PlayerPVPTime: return ShowGuideQuest();
    case openpve: return SetTutorialTalkObject({{"UI_NewTutorialExpain_Desc_5"}}, {}, lobbyNode("LobbyMenu/BtnPVE"));
    case GetCardKey:
      return SetTutorialTalkObject(
          {{"UI_NewTutorialExpain_Desc_6"}, {"UI_NewTutorialExpain_Desc_7"}},
          [] { sendtotalpacket(Totalpacket_type::getTutorialCardReward); }, chest());
    default: return;
  }
}

// Points at the rewards to claim and, when there are none left, at the close button.
void pointInTrophyRoad() {
  for (const Node milestone : TrophyRewardList.find("Reward/ScrollView/Grid").children())
    if (const Node reward = milestone.find("JustReward"); reward.shown("GetFX"))
      return pointAt(reward, [reward] {
        reward.show("GetFX", false);
        reward.get<TouchArea>()->click();
      });
  pointAt(TrophyRewardList.find("BtnClose"));
}

void point() {
  using enum tutorialindex;
  switch (currentLesson()) {
    case battle:
    case battle_real: return pointAt(lobbyNode("LobbyMenu/TutorialButton/Button"));
    case getTrophyReward: return pointAtPart(trophyRoad(), "IconVipPass");
    case diceUse: return pointAt(lobbyMenu().find("BtnDice"));
    case openpve:
      // The computer plays the partner.
      return pointAt(lobbyNode("LobbyMenu/BtnPVE"), [] { ChangeUIClick(UI_STATE::battle_coop_ai); });
    case OpenCardBox:
      return DiceChestObj ? pointAtPart(DiceChestObj.find("One"), "Btn") : pointAtPart(chest(), "IconChestBox");
    default: return;
  }
}

// Shows or hides the buttons at both edges of the lobby.
void showEdgeButtons(bool on) {
  for (const char* edge : {"grid", "grid2"}) lobbyNode("LobbyMenu/TopButton").show(edge, on);
}

void popIn(Node button, SoundType sound) {
  SoundManager::Play(sound);
  button.show();
  const auto tween = button.get<TweenScale>() ? button.get<TweenScale>() : button.add<TweenScale>();
  tween->from = {0.2f, 0.2f};
  tween->duration = 0.4f;
  tween->ease = Tween::Ease::back;
  tween->restart();
}

// Continues with the next lesson as soon as nothing else is in the way.
void TutorialUpdate() {
  using enum tutorialindex;
  const tutorialindex lesson = currentLesson();
  if (std::exchange(*pointedLesson, lesson) != lesson) destroy(DiceTutorialObj);
  if (isLessonOpen() || isAwaiting() || areGoodsFlying()) return;
  if (TrophyRewardList && lesson <= diceUse) return pointInTrophyRoad();
  if (hasPendingPopups() || inBattle() || (explainedLesson != lesson && lobbyIsCovered())) return;
  if (lesson >= PlayerPVE) {
    lobby()->cancel(timer);
    showEdgeButtons(true);
    return ShowGuideQuest();
  }
  if (lesson == diceUse && curUIState == UI_STATE::dicesetting) return;  // the dice page has its own guide
  const bool isInLobby = curUIState == UI_STATE::lobby;
  if (!isInLobby && (lesson == getTrophyReward || lesson == setNickname)) return pointAt(lobbyMenu().find("BtnBattleOff"));
  if (isInLobby && explainedLesson != lesson) return explain();
  if (isInLobby || lesson == diceUse) point();
}

// Reveals the buttons for co-op in the lobby.
Routine SettutoriaEffect() {
  const OnScopeExit noTaps = blockTaps();
  const Node coop = lobbyNode("LobbyMenu/BtnPVE"), box = lobbyNode("LobbyMenu/TopButton/ChestBox");
  for (const Node button : {coop, box}) button.hide();
  co_await Until([] { return !LoadingObj; });
  co_await Seconds(0.5f);
  popIn(coop, SoundType::Button10);
  co_await Seconds(0.6f);
  popIn(box, SoundType::SE_FirstCoopBoxDrop);
  GameManager::UpdateUserInfo();  // draws the number of keys
  co_await Seconds(0.8f);
  co_await Until([] { return !areGoodsFlying(); });
  lobby()->repeat(timer, 0, 0.1f, TutorialUpdate);
}

Routine openWhenFree(void (*open)()) {
  co_await Until([] { return inLobby() && !lobbyIsCovered() && !isLessonOpen() && !hasPendingPopups(); });
  open();
}

}  // namespace

void runWhenLobbyIsFree(void (*open)()) { uiRoot().get<UIManager>()->start(openWhenFree(open)); }

bool isLessonOpen() {
  return TutorialTalkObject || DiceTutorialObj || changenicknameobj || Box_FX_a01_Obj || DiceAllOpenObj || messageBoxpopup ||
         askpopupobj || ClassPopup || LoadingObj;
}

void TutorialChangeUI() {
  using enum tutorialindex;
  const tutorialindex lesson = currentLesson();
  const Node menu = lobbyNode("LobbyMenu");
  const bool isLearning = lesson < openpve;
  explainedLesson = PlayerPVE;
  showEdgeButtons(lesson != GetCardKey);  // they come back with the first guide quest
  menu.show("TutorialButton", isLearning);
  menu.show("Button", !isLearning);
  menu.show("TopButton/ChestBox", !isLearning);
  if (isLearning) {
    const bool isPractice = lesson <= battle_real;
    menu.show("BtnPVE", false);
    menu.show("BtnPrePVE", false);
    menu.find("TutorialButton/Button/Label").get<Label>()->setKey(isPractice ? "UI_Lobby_Practice" : "UI_Lobby_Duel");
    ProcessButton::onClick(menu.find("TutorialButton/Button"),
                           [isPractice] { isPractice ? ChangeUIClick(UI_STATE::battle_single) : onclickpvpenter(true); });
  }
  if (lesson == openpve) lobby()->start(SettutoriaEffect());
  else if (lesson < PlayerPVE) lobby()->repeat(timer, 0, 0.1f, TutorialUpdate);
}

}  // namespace ProcessButton
