#include "hidden_cave.h"

#include "battle/board/character.h"
#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/skin_data.h"
#include "core/sound_manager.h"
#include "core/text_lookups.h"
#include "dice_cards.h"
#include "dice_details.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/state.h"
#include "engine/tween.h"
#include "hidden_heroes.h"
#include "lobby/battle_entry/world_map.h"
#include "lobby/progression/combat_power.h"
#include "lobby/shell/lobby.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "ui/back_key.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/moment.h"
#include "ui/requests.h"
#include "ui/windows.h"

using namespace GameDataManager;
using C = HiddenHeroCondition_;
using GameManager::Record;
using playerinfo::ST_Inventory_Dice;
using TextManager::GetString;

namespace ProcessButton {
namespace {

Window cave{Lasts::screen}, extensionObj{Lasts::screen};
PerLogin<int> shownCondition;  // the condition of the hero in the open window

int kindOf(int condition) { return readInt(cell(C::hiddenHero, condition)).value_or(0); }
std::string nameOf(int kind) { return GetDiceTemplateData(kind, diceTemplate_::name); }

std::vector<int> conditions() {  // the row of each hero, in the order of the cave
  std::vector<int> list;
  for (int row = 1; row < rows(Table::HiddenHeroCondition); ++row)
    if (const int kind = kindOf(row); kind && cell(diceTemplate_::use, kind) == "1") list.push_back(row);
  std::ranges::stable_sort(list, {}, [](int row) { return number(C::displayIndex, row); });
  return list;
}

// Waking

// Adds one of the dice that wake the hero. Returns true if the player's die is strong enough.
bool addMaterial(Node list, int condition, int place) {
  const auto kind = readInt(cell(C::materialHero1Id + 2 * place, condition)),
             level = readInt(cell(C::materialHero1Lv + 2 * place, condition));
  if (!kind || !level) return true;
  const int key = GameManager::keyOf(*kind);
  const auto* die = playerinfo::inventory_Dice.find(key);
  const int ownLevel = die ? parseInt((*die)[ST_Inventory_Dice::diceClass]) : 0;
  const bool isStrongEnough = ownLevel >= *level;
  const Node item = GetPrefabsBase("DiceWorldMap/BannedHeroWake_Item", list);
  SetDiceImage(item.find("Character"), cell(diceTemplate_::icon, *kind));
  item.text("Name", nameOf(*kind));
  item.text("Level", ownLevel ? TextManager::levelText(ownLevel) : "");
  item.text("Need", formatText(GetString("PB_HIDDENHEROWAKE_NEEDLEVEL"), *level));
  for (const char* part : {"CanNot", "Need"}) item.show(part, !isStrongEnough);
  item.show("full", isStrongEnough);
  item.show("Gage", die && !isStrongEnough);
  if (die) {
    const auto [cards, cost, _] = GameManager::progressOf(*die);
    item.fill("Gage", cost ? float(cards) / float(*cost) : 1);
    item.text("Gage/Label", cost ? formatText("{0}/{1}", cards, *cost) : GetString("PB_TEXT_MAXLEVEL2"));
  }
  onClick(item, [key, kind = *kind] { key ? diceinfo_collect_usedice(key, {}) : clickgetabledice(kind); });
  return isStrongEnough;
}

void drawWake() {
  if (!hiddenHeroWakeObj) return;
  const Node popup = hiddenHeroWakeObj, list = popup.find("Grid");
  clear(list);
  bool ready = true;
  for (int place = 0; place < 3; ++place) ready &= addMaterial(list, shownCondition, place);
  list.get<Grid>()->reposition();
  const char* refusal = cell(C::use, shownCondition) != "1" ? "PB_TEXT_NOTYETOPEN"
                        : ready                             ? nullptr
                                                            : "PB_HIDDENHEROWAKE_NON_CONFORMITY";
  onClick(popup.find("BtnWake"), [refusal] {
    if (refusal) SimpleMessageBox(refusal);
    else sendtotalpacket(Totalpacket_type::WakeHiddenHero, *shownCondition);
  });
}

void OpenHiddenHeroWake(int condition) {
  const int hero = kindOf(condition);
  shownCondition = condition;
  playDiceVoice(hero);
  openWindow(hiddenHeroWakeObj, "DiceWorldMap/BannedHeroWake");
  const Node popup = hiddenHeroWakeObj;
  popup.text("Title", formatText(GetString("PB_HIDDENHEROWAKE_TITLE"), nameOf(hero)));
  popup.text("Desc", formatText(GetString("PB_HIDDENHERO_WAKE_DESC"), nameOf(hero)));
  SetDiceImage(popup.find("Character"), cell(diceTemplate_::icon, hero));
  onClick(popup.find("Character"), clickgetabledice, hero);
  drawWake();
}

// The battles or the time that a woken hero has left

std::string timeUntil(int64_t end) {
  const int64_t left = end - GameManager::GetDatetimeNow(), days = left / dayMs, hours = left % dayMs / hourMs;
  if (days > 0) return formatText(GetString("PB_HIDDENHERO_COOLDATE_TEXT"), days, hours);
  return formatText(GetString(hours > 0 ? "PB_HIDDENHERO_COOLDATE_HOUR" : "PB_HIDDENHERO_COODATE_WARING"),
                    std::max<int64_t>(hours, 1));
}

std::string remainingText(int condition) {
  const auto times = GetAvailableTimeHiddenHero();
  if (const auto time = times.find(condition); time != times.end())
    return formatText(GetString("UI_Pair"), GetString("PB_HIDDENHERO_COOLDATE"), timeUntil(time->second));
  return formatText(GetString("UI_Pair"), GetString("PB_HIDDENHERO_COOLCOUNT"),
                    formatText(GetString("PB_HIDDENHERO_COOLCOUNT_TEXT"), battlesLeft(condition)));
}

void drawExtension() {
  if (!extensionObj) return;
  extensionObj.text("Title", nameOf(kindOf(shownCondition)));
  SetDiceImage(extensionObj.find("Character"), cell(diceTemplate_::icon, kindOf(shownCondition)));
  extensionObj.text("Left", remainingText(shownCondition));
  constexpr int firstItem = 26;
  for (int i = 0; i < 3; ++i) {
    const int goods = firstItem + i;
    const Node place = extensionObj.find("CoolItem" + std::to_string(i + 1));
    place.sprite("Icon", cell(GoodsInfoTemplate_::icon, goods));
    place.text("Name", GetGoodsInfoTemplateData(goods, GoodsInfoTemplate_::name));
    place.text("Desc", GetString("PB_COOLITEM_DESC_" + std::to_string(i + 1)));
    place.text("Count", "x" + std::to_string(playerinfo::GetUserGoodsInfo(goods)));
    onClick(place.find("BtnUse"), sendtotalpacket, Totalpacket_type::UseHiddenHeroCoolItem, goods, *shownCondition);
  }
}

// The cave

void drawCave() {
  if (!cave) return;
  const Node list = cave.find("Scroll/Grid");
  clear(list);
  for (const int condition : conditions()) {
    const int kind = kindOf(condition);
    const Node item = GetPrefabsBase("DiceWorldMap/BannedCave_Item", list);
    item.text("HeroName/NameTxt", nameOf(kind));
    item.text("HeroInfo", GetDiceTemplateData(kind, diceTemplate_::desc));
    SetDiceImage(item.find("Character"), cell(diceTemplate_::icon, kind));
    item.sprite("Character/Sprite", cell(diceTemplate_::tribe, kind) == "0" ? "IconHuman" : "IconUnHuman");
    item.show("Activate", isWoken(condition));
    item.show("Rock", !isWoken(condition));
    if (isWoken(condition)) onClick(item, SimpleMessageBox, "SVR_HIDDENHEROWAKE_HAVEDICEWARING");
    else onClick(item, OpenHiddenHeroWake, condition);
  }
  list.get<Grid>()->reposition();
}

void open() {
  cave = GetPrefabs("DiceWorldMap/BannedCave");
  onClick(cave.find("BtnClose"), ChangeUIClick, BeforeUIState);
  BackKeyManager::SetBackKeyAction(cave.find("BtnClose"));
  drawCave();
  if (!std::ranges::all_of(conditions(), isWoken)) SoundManager::Play(SoundType::Set_Chain);
}
const Screens screens{{UI_STATE::secret_temple, open}};
const MapPlaces places{{"RunePage", [] { ChangeUI(UI_STATE::secret_temple); }}};

Routine WakeHiddenHero(int condition) {
  const OnScopeExit noTaps = blockTaps();
  SoundManager::Play(SoundType::SE_Mythghacha);
  if (const Node sleeping = hiddenHeroWakeObj) {
    GetFxPrefab("BannedFX", sleeping.find("Character"));
    sleeping.find("Character").get<TweenShake>()->restart();
    co_await step(sleeping, 1.5f);
  }
  destroyobj(hiddenHeroWakeObj, true);
  drawCave();
  static Window woken{Lasts::screen};
  openWindow(woken, "DiceWorldMap/BannedHeroOpen");
  woken.text("Name", nameOf(kindOf(condition)));
  SetDiceImage(woken.find("Character"), cell(diceTemplate_::icon, kindOf(condition)));
  const Node light = GetFxPrefab("BannedFX", woken.find("Light")), close = woken.find("BtnClose");
  close.hide();
  co_await step(woken, 4);
  destroy(light);
  close.show();
}

void UpdateHiddenHero(const Record& record) {
  if (record.key != "1" || !cave) return;
  UIManager::instance->start(WakeHiddenHero(parseInt(record.data)));
  GetCombatPowerFromServer(playerinfo::CombatPowerType::CombatPowerAll);
}

void updateHiddenHeroExtension(const Record&) { drawExtension(); }

const GameManager::OnSuccess successes{{Totalpacket_type::DiceUpgrade, [](const GameManager::Reply&) { drawWake(); }}};

const GameManager::Records records{{wire::BT_::UpdateHiddenHero, UpdateHiddenHero},
                                   {wire::BT_::updateHiddenHeroExtension, updateHiddenHeroExtension}};

// Tells the server when a hero's time without limit has ended.
void CheckHiddenHeroAvailableTimeInvoke() {
  if (extensionObj) extensionObj.text("Left", remainingText(shownCondition));
  const int64_t now = GameManager::GetDatetimeNow();
  for (const auto& [condition, end] : GetAvailableTimeHiddenHero())
    if (end < now) {
      sendInBackground(Totalpacket_type::ExpirationHiddenHero, condition);
      constexpr float retryDelay = 10;  // seconds before it asks again
      lobby()->cancel("hidden heroes");
      return lobby()->repeat("hidden heroes", retryDelay, 1, CheckHiddenHeroAvailableTimeInvoke);
    }
}
const LobbyPage timer{UI_STATE::lobby,
                      {.opened = [](Node) { lobby()->repeat("hidden heroes", 0, 1, CheckHiddenHeroAvailableTimeInvoke); }}};

}  // namespace

void OpenHiddenHeroExtension(int condition) {
  shownCondition = condition;
  openWindow(extensionObj, "DiceWorldMap/BannedExtension");
  drawExtension();
}

void HiddenHeroPopup(int kind) {
  const Node box = CreateEventMessageBox("PB_TEXT_HIDDENHERO_POPUPDESC", "PB_TEXT_HIDDENHERO_POPUPDESC",
                                         [] { ChangeUI(UI_STATE::secret_temple); });
  box.text("Name", nameOf(kind));
}

}  // namespace ProcessButton
