#include "guide_quest.h"

#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/state.h"
#include "lobby/chests/chest_opening.h"
#include "lobby/collection/dice_cards.h"
#include "lobby/collection/dice_details.h"
#include "lobby/collection/rental.h"
#include "lobby/events/event_quests.h"
#include "lobby/runes/rune_screen.h"
#include "lobby/shell/class_popup.h"
#include "lobby/shell/lobby.h"
#include "lobby/shell/lobby_buttons.h"
#include "lobby/tutorial/lobby_tutorial.h"
#include "net/answers.h"
#include "power_rewards.h"
#include "ui/animations.h"
#include "ui/back_key.h"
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

Node GuideQuestObj, GuideQuestEffectObj;  // the box, a part of the lobby's page; and the finger

struct Step {
  UI_STATE page;  // where the player finds it; none: anywhere
  std::function<Node()> button;
};
PerLogin<std::vector<Step>> way;  // to where the quest can be done
Node pointedAt;
bool isAtTheEnd = false;  // of the way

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

Step onPage(UI_STATE page, const char* path) {
  return {page, [=] { return lobbyPage(page).findOptional(path); }};
}
Step onMenu(const char* button) {
  return {UI_STATE::lobby, [=] { return lobbyMenu().findOptional(button); }};
}
Step onRunes(const char* button) {
  return {UI_STATE::dicesetting, [=] { return diceRune.findOptional(button); }};
}

bool canGrow(int key) {
  const auto& die = playerinfo::inventory_Dice[key];
  return !GameManager::isRented(die) && GameManager::progressOf(die).enough();
}
bool isSpare(int key) {
  for (int place = 0; place < 5; ++place)
    if (playerinfo::deckDie(place) == key) return false;
  return true;
}
// From the dice page to what the die's large card offers.
std::vector<Step> toDie(bool (*wanted)(int key), const char* button) {
  return {onMenu("BtnDice"),
          {UI_STATE::dicesetting, [=] { return GameManager::firstCard(wanted); }},
          {UI_STATE::dicesetting, [=] { return diceMonsterInfo.findOptional(button); }}};
}

std::vector<Step> toEvent(EventKind kind, const char* entry) {
  std::vector<Step> steps{onMenu("Event"), onPage(UI_STATE::Event, entry)};
  if (claimable(eventQuests(kind)) > 0) steps.push_back({UI_STATE::Event, firstToClaim});
  return steps;
}

std::vector<Step> toReward() {
  return {{UI_STATE::none, [] { return curUIState == UI_STATE::lobby ? Node() : lobbyMenu().findOptional("BtnBattleOff"); }},
          {UI_STATE::lobby, [] { return GuideQuestObj.findOptional("Battle/BtnYes1"); }}};
}

std::vector<Step> wayOf(GuideQuestType_ type) {
  using enum GuideQuestType_;
  const Step dice = onMenu("BtnDice"), rune = onPage(UI_STATE::dicesetting, "RuneSelect/runeselect"),
             duel = onPage(UI_STATE::lobby, "LobbyMenu/Button"),
             practice = onPage(UI_STATE::lobby, "LobbyMenu/TutorialButton/Button"),
             castle = onPage(UI_STATE::dicesetting, "GrandCastle/NonSelect"),
             hall = onPage(UI_STATE::dicesetting, "GreatHall/NonSelect");
  const bool inHall = playerinfo::Data_int[ST_characterdata_int::selectedCastleType] != 0;
  switch (type) {
    case pvp:
    case makestar:
    case playanything: return {practice, duel};
    case coop: return {onPage(UI_STATE::lobby, "LobbyMenu/BtnPVE")};
    case playHall: return inHall ? std::vector{practice, duel} : std::vector{dice, hall};
    case playCastle: return inHall ? std::vector{dice, castle} : std::vector{practice, duel};
    case upgradeCastle: return {dice, castle, onPage(UI_STATE::dicesetting, "GrandCastle/Select/Castle")};
    case upgradeHall: return {dice, hall, onPage(UI_STATE::dicesetting, "GreatHall/Select/Hall")};
    case getMonthEvent: return toEvent(EventKind::monthly, "Bottom/OpenEvent/Scroll/Grid/Monthly");
    case getSpecialEvent: return toEvent(EventKind::special, "Bottom/OpenEvent/Scroll/Grid/Special");
    case changeHero: return toDie(isSpare, "BtnUse");
    case heroLevelUp:  // a box has the cards for it
      return std::ranges::any_of(playerinfo::inventory_Dice, [](const auto& die) { return canGrow(die.first); })
                 ? toDie(canGrow, "BtnUgrade")
                 : wayOf(opencardbox);
    case powerreward: return {onPage(UI_STATE::lobby, "LobbyMenu/TopButton/grid2/List/AttackRate")};
    case decomposeRune: return {dice, rune, onRunes("BtnGoResolve")};
    case equiprune: return {dice, rune};
    case composerune: return {dice, rune, onRunes("BtnGoFusion")};
    case getIdle: return {onPage(UI_STATE::lobby, "ScrollView/BootyGoods")};
    case opencardbox:
      return {onPage(UI_STATE::lobby, "LobbyMenu/TopButton/ChestBox/IconChestBox"),
              {UI_STATE::lobby, [] { return DiceChestObj.findOptional("One/Btn"); }}};
    default: return {};
  }
}

int steps() {
  int row = 1;
  while (row < rows(Table::GuideQuest) && !cell(GuideQuest_::index, row).empty()) ++row;
  return row - 1;
}

struct Quest {
  int step = int(playerinfo::Data_int[ST_characterdata_int::curguidequestindex]);
  int64_t progress = playerinfo::Data_int[ST_characterdata_int::curguidequestvalue];

  bool exists() const { return step > 0 && step <= steps(); }
  int goal() const { return number(GuideQuest_::questvalue, step); }
  bool done() const { return exists() && progress >= goal(); }
};

// The furthest button of the way that the player can see.
Node nextButton() {
  Node next;
  for (const Step& step : *way)
    if (step.page == curUIState || step.page == UI_STATE::none)
      if (const Node button = step.button(); button.visible()) next = button;
  return next;
}

void tapped(Node button) {
  if (way->empty()) return;
  if (!Quest().done()) destroy(GuideQuestObj);
  if (isAtTheEnd && button == pointedAt) GuidQuestDestroy();
}

void follow() {
  const Node button = nextButton();
  if (GuideQuestEffectObj && pointedAt == button) return;
  destroy(GuideQuestEffectObj);
  pointedAt = button;
  if (!button) return;
  isAtTheEnd = way->back().button() == button;
  GuideQuestEffectObj = GetProjectileEffectBase("TutorialFinger", button);
  GuideQuestEffectObj.raise(1);
  AddOnClickEvent(button, [button] { tapped(button); }, follow);
}

void lead(std::vector<Step> steps) {
  way = std::move(steps);
  lobby()->repeat("guide quest", 0, 0.1f, follow);
}

void claim() {
  OnButtonClickSoundPlay();
  GuidQuestDestroy();
  sendtotalpacket(Totalpacket_type::getGuideQuest);
}

void go() {
  if (const auto touch = nextButton().get<TouchArea>()) touch->click();
  else SimpleMessageBox("SVR_TEXT_NOTYETREWARD");
}

// It comes by itself when the lobby first opens, and with each step that is done.
PerLogin<bool> waits, wasShown;
PerLogin<int> announced;

bool isHeldBack() {  // by the first lessons
  const int64_t lesson = playerinfo::Data_int[ST_characterdata_int::tutorialindex];
  return lesson != 5 && lesson < 9;
}

void DelayShowGuideQuest() {
  if (isHeldBack() || std::exchange(*waits, true)) return;
  whenFree([] {
    waits = false;
    ShowGuideQuest();
  });
}

void UpdateGuideQuest(const GameManager::Record&) { DelayShowGuideQuest(); }
const GameManager::Records records{{wire::BT_::UpdateGuideQuest, UpdateGuideQuest}};

void enter(Node) {
  if (Quest().done() || !std::exchange(*wasShown, true)) DelayShowGuideQuest();
}
const LobbyPage page{UI_STATE::lobby, {.opened = enter, .left = [](Node) { destroy(GuideQuestObj); }}};
const bool forgets = (onLeavingLobby.add(GuidQuestDestroy), true);

bool canBeClaimed() { return Quest().done() && !isHeldBack(); }

std::vector<LobbyButton> button() {
  if (!Quest().exists()) return {};
  return {{.name = "BtnMission",
           .icon = "IconTarget",
           .text = TextManager::GetString("UI_Lobby_Guide"),
           .tap = ShowGuideQuest,
           .dot = canBeClaimed(),
           .shines = canBeClaimed()}};
}
const LobbyButtons buttons{{LobbyEdge::left, 0, button}};

}  // namespace

void ShowGuideQuest() {
  const Quest quest;
  if (ClassPopup || CombatPowerRewardPopup || !lobbyPage(UI_STATE::lobby) || !quest.exists()) return;
  const Goods reward = goodsIn(GuideQuest_::rewardtype, quest.step);

  if (quest.done()) announced = quest.step;
  OnButtonClickSoundPlay();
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
  box.show("BtnCover", !quest.done());
  onClick(box.find("BtnCover"), go);
  onClick(box.find("BtnYes1"), claim);
  lead(quest.done() ? toReward() : wayOf(GuideQuestType_(number(GuideQuest_::type, quest.step))));
}

void GuidQuestDestroy() {
  way->clear();
  destroy(GuideQuestObj);
  destroy(GuideQuestEffectObj);
  if (lobby()) lobby()->cancel("guide quest");
}

void announceGuideQuest() {
  if (canBeClaimed() && announced != Quest().step) DelayShowGuideQuest();
}

}  // namespace ProcessButton
