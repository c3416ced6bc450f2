#include "further_lessons.h"

#include "core/game_data.h"
#include "core/playerinfo.h"
#include "engine/format.h"
#include "lobby/progression/castle_popup.h"
#include "lobby/progression/guide_quest.h"
#include "lobby/runes/rune_screen.h"
#include "lobby/shell/lobby.h"
#include "lobby_tutorial.h"
#include "net/answers.h"
#include "pointer.h"
#include "talk_box.h"
#include "ui/back_key.h"
#include "ui/loaders.h"
#include "ui/requests.h"

using namespace GameDataManager;

namespace ProcessButton {
namespace {

enum class Lesson { RunePageInfo = 10, PeriodDice = 12, CastleUpgrade };

bool isDue(Lesson lesson) { return playerinfo::IsTutorialPlay(int(lesson)); }

void completeLesson(Lesson lesson) {
  sendpackettext(PACKETTYPE::PT_Totalpacket, formatText("{0},1,{1}", int(Totalpacket_type::processTutorial), int(lesson)));
}

// The castle

void upgradeCastle() {
  BackKeyManager::SetBackKeyAction(CastleHallPopUpObj.find("BtnClose"));
  sendtotalpacket(Totalpacket_type::UpgradeCastle,
                  playerinfo::Data_int[playerinfo::ST_characterdata_int::selectedCastleType]);
}

void enhanceCastle() {
  OnClickCastlePopUp();
  BackKeyManager::ignore(CastleHallPopUpObj.find("BtnClose"));
  pointAt(CastleHallPopUpObj.find("Enhance/BtnEnhance"), upgradeCastle, {}, "UI_Tutorial_Castle_Step2");
}

void showCastle() {
  ChangeUI(UI_STATE::dicesetting);
  const bool hall = playerinfo::Data_int[playerinfo::ST_characterdata_int::selectedCastleType] != 0;
  pointAt(lobbyPage(UI_STATE::dicesetting).find(hall ? "GreatHall/Select/Hall" : "GrandCastle/Select/Castle"), enhanceCastle,
          {}, "UI_Tutorial_Castle_Step1");
}

void explainCastle() {
  if (!isDue(Lesson::CastleUpgrade)) return;  // it may have been queued twice
  SetTutorialTalkObject({{"UI_Text_CastleTutorial_0"}}, [] {
    if (curUIState == UI_STATE::dicesetting) showCastle();
    else pointAt(lobbyMenu().find("BtnDice"), showCastle);
  });
  completeLesson(Lesson::CastleUpgrade);
}

// Also starts the castle lesson here, in case the game was closed when the player's class rose.
void lobbyOpened(Node) {
  if (playerinfo::Data_int[playerinfo::ST_characterdata_int::grade] >= number(systemDataTemplateID_::TutorialReward, 6))
    PlayTutorialCastleEvent();
}
const LobbyPage lobbyPageCastle{UI_STATE::lobby, {.opened = lobbyOpened}};

// The guide quest that pays with rented dice

void explainReward() {
  if (curUIState != UI_STATE::lobby)
    return pointAt(lobbyMenu().find("BtnBattleOff"), [] {
      ChangeUI(UI_STATE::lobby);
      explainReward();
    });
  SetTutorialTalkObject({{"UI_NewTutorialExpain_GuideQuest1"}}, ShowGuideQuest);
}

void explainRentedDice() {
  constexpr int quest = 3;
  std::vector<TalkLine> lines;
  const std::string_view dice =
      cell(boxTemplate_::meterial, number(GuideQuest_::rewardvalue, quest));  // type#kind#time, joined by *
  for (const std::string_view die : split(dice, '*'))
    lines.push_back({"UI_PeriodTutorial_Desc" + std::to_string(lines.size() + 1), parseInt(split(die, '#').at(1))});
  for (const char* key : {"UI_PeriodTutorial_Desc4", "UI_PeriodTutorial_Desc5"}) lines.push_back({key});
  SetTutorialTalkObject(lines, ShowGuideQuest);
  completeLesson(Lesson::PeriodDice);
}

void TutorialOpenEvent(const GameManager::Record& record) {
  enum Event { Openpve, CastleUpgrade, PeriodDiceInfo1, PeriodDiceInfo2 };
  switch (parseInt(record.key)) {
    case Openpve:
      if (lobbyPage(UI_STATE::lobby)) TutorialChangeUI();
      break;
    case CastleUpgrade: PlayTutorialCastleEvent(); break;
    case PeriodDiceInfo1:
      if (isDue(Lesson::PeriodDice)) runWhenLobbyIsFree(explainReward);
      break;
    case PeriodDiceInfo2: runWhenLobbyIsFree(explainRentedDice); break;
    default: break;
  }
}
const GameManager::Records records{{wire::BT_::TutorialOpenEvent, TutorialOpenEvent}};

}  // namespace

void PlayTutorialCastleEvent() {
  if (isDue(Lesson::CastleUpgrade)) runWhenLobbyIsFree(explainCastle);
}

void explainRunes() {
  const auto owned = [](int colour) { return !freeRunes(colour).empty(); };
  if (!isDue(Lesson::RunePageInfo) || !(owned(0) || owned(1) || owned(2))) return;
  BackKeyManager::ignore(diceRune.find("BtnClose"));
  SetTutorialTalkObject({{"UI_Text_RuneTutorial_0"}}, [] { pointAt(diceRune.find("AutoMatch")); });
}

void EquipRuneComplate() {
  if (!isDue(Lesson::RunePageInfo) || (playerinfo::inventory_Rune.empty() && playerinfo::inventory_BigRune.empty())) return;
  UIManager::instance->after("rune lesson", 1, [] {
    BackKeyManager::SetBackKeyAction(diceRune.find("BtnClose"));
    if (diceRune) SetTutorialTalkObject({{"UI_Tutorial_Rune_Step1"}});
    completeLesson(Lesson::RunePageInfo);
  });
}

}  // namespace ProcessButton
