#include "dice_page.h"

#include "collection_list.h"
#include "core/game_data_lookups.h"
#include "core/signed_in.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "deck_panel.h"
#include "dice_badges.h"
#include "dice_cards.h"
#include "dice_upgrade.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/preferences.h"
#include "engine/scroll_view.h"
#include "lobby/progression/castle_choice.h"
#include "lobby/runes/rune_screen.h"
#include "lobby/shell/lobby.h"
#include "mastery.h"
#include "net/answers.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_Inventory_Dice;
using playerinfo::ST_Inventory_SkinDice;
using ProcessButton::onClick;

namespace GameManager {
namespace {

using enum tagDiceSetting;
using enum tagDiceSettingSortType;

struct Tab {
  const char *button, *dropDown, *missingText;         // its drop-down list; the heading above what the player can still get
  tagDiceSettingSortType defaultOrder, fallbackOrder;  // the default order; the one that replaces an order not offered here
  void (*build)();
};
constexpr std::array tabs{
    Tab{"AllTap", "SortingList", "UI_DiceSetting_GetDiceText", BASIC, BASIC, UpdateDicesettingAll},
    Tab{"AwakeTap", "AwakeList", "UI_DiceSetting_GetAwakeText", AWAKE_USE, AWAKE_ABLE, UpdateDicesettingAwake},
    Tab{"SkinTap", "SkinList", "UI_DiceSetting_GetSkinText", SKIN_DATE_GET, SKIN_GRADE, UpdateDicesettingSkin},
};

struct SortOption {
  tagDiceSetting tab;
  const char *entry, *caption;
  tagDiceSettingSortType order;
};
constexpr std::array sortOptions{
    SortOption{TAB_ALL, "RankUp", "UI_DiceSetting_SortTab_Text_Grade", GRADE},
    SortOption{TAB_ALL, "LevelUp", "UI_DiceSetting_SortTab_Text_Level", LEVEL},
    SortOption{TAB_ALL, "LevelUpAble", "UI_DiceSetting_SortTab_Text_LevelUp", LEVEL_ABLE},
    SortOption{TAB_ALL, "Basic", "UI_DiceSetting_SortTab_Text_Basic", BASIC},
    SortOption{TAB_AWAKE, "AwakeNoOrYes", "UI_DiceSetting_SortTab_Text_Awake", AWAKE_USE},
    SortOption{TAB_AWAKE, "AwakeAble", "UI_DiceSetting_SortTab_Text_AwakeAble", AWAKE_ABLE},
    SortOption{TAB_SKIN, "Get", "UI_DiceSetting_SortTab_Text_Get", SKIN_DATE_GET},
    SortOption{TAB_SKIN, "Release", "UI_DiceSetting_SortTab_Text_Release", SKIN_DATE_NEWUPDATE},
    SortOption{TAB_SKIN, "Rank", "UI_DiceSetting_SortTab_Text_Grade", SKIN_GRADE},
    SortOption{TAB_SKIN, "LevelUpAble", "UI_DiceSetting_SortTab_Text_LevelUp", SKIN_DATE_LEVELABLE},
};

const Tab& openTab() { return tabs[size_t(*SelectedDicesettingTab)]; }

// Returns the name under which the device stores a choice of this player.
std::string settingKey(const char* what) { return FileManager::id + what; }
std::string tabSettingKey(const char* what) { return settingKey(what) + std::to_string(int(*SelectedDicesettingTab)); }

void restoreOrder() {
  isDescending = preferences::getInt(tabSettingKey("DiceSettingSort"), 1) != 0;
  const auto order =
      tagDiceSettingSortType(preferences::getInt(tabSettingKey("DiceSettingSortType"), int(openTab().defaultOrder)));
  const bool isOffered = std::ranges::any_of(
      sortOptions, [&](const SortOption& option) { return option.tab == SelectedDicesettingTab && option.order == order; });
  SelectedDicesettingSortType = isOffered ? order : openTab().fallbackOrder;
}

void closeDropDowns() {
  for (const Tab& tab : tabs) dicePage().show("DiceInfomation/Sort/" + std::string(tab.dropDown), false);
}

void drawOrder() {
  const Node sort = dicePage().find("DiceInfomation/Sort");
  for (const SortOption& option : sortOptions) {
    const bool chosen = option.order == SelectedDicesettingSortType;
    sort.sprite(std::string(tabs[size_t(option.tab)].dropDown) + "/" + option.entry, chosen ? "BgDropbox2" : "BgDropbox1");
    if (chosen) sort.text("Top/Selected/SelectedDesc", TextManager::GetString(option.caption));
  }
  sort.show("Arrow/ArrowDown", isDescending);
  sort.show("Arrow/ArrowUp", !isDescending);
}

// Stores the chosen order for this tab and redraws its list.
void applyOrder() {
  preferences::set(tabSettingKey("DiceSettingSortType"), int(*SelectedDicesettingSortType));
  preferences::set(tabSettingKey("DiceSettingSort"), int(*isDescending));
  drawOrder();
  UpdateDicesettingPage();
}

void selectTab(tagDiceSetting tab) {
  SelectedDicesettingTab = tab;
  preferences::set(settingKey("DiceSettingTab"), int(tab));
  restoreOrder();
  closeDropDowns();
  applyOrder();
  const Node page = dicePage();
  page.text("DiceInfomation/Scroll/Grid/GetableDice/GetDiceText", TextManager::GetString(openTab().missingText));
  for (const Tab& other : tabs)
    page.show("DiceInfomation/TapGrid/" + std::string(other.button) + "/TopOff", &other != &openTab());
  ProcessButton::DiceReddotUpdateNew();
}

void markNewAsSeen(tagDiceSetting tab) {
  if (tab == TAB_ALL) ProcessButton::SetDiceReddotUpdateNewFlag(true);
  if (tab == TAB_SKIN) ProcessButton::SetSkinReddotUpdateNewFlag(true);
}

void pressTab(tagDiceSetting tab) {
  if (tab == SelectedDicesettingTab) return;
  markNewAsSeen(tab);
  selectTab(tab);
  dicePage().find("DiceInfomation/Scroll").get<ScrollView>()->reset();
}

void selectOrder(tagDiceSettingSortType order) {
  closeDropDowns();
  if (order == SelectedDicesettingSortType) return;
  SelectedDicesettingSortType = order;
  applyOrder();
}

void reverseOrder() {
  isDescending = !isDescending;
  applyOrder();
}

void toggleList(Node list) {
  const bool opens = !list.shown();
  closeDropDowns();
  list.show(opens);
}

void toggleDropDown() { toggleList(dicePage().find("DiceInfomation/Sort/" + std::string(openTab().dropDown))); }

PerLogin<bool> isStale{true};  // dice, runes or skins have changed since they were drawn
void markStale(const Record&) { isStale = true; }
const Records records{{BT_::characterdata_inventory_Dice, markStale},
                      {BT_::characterdata_inventory_Rune, markStale},
                      {BT_::characterdata_inventory_BigRune, markStale},
                      {BT_::characterdata_inventory_SkinDice, markStale}};

// Redraws the page at once when the player's dice change, even if the player has only begun to swipe it into view.
struct DicePage : Component {
  void update() override {
    if (ProcessButton::isDiceDotStale) ProcessButton::DiceReddotUpdate();
    if (isStale && isInSight()) UpdateDicesetting();
  }
  bool isInSight() const {
    constexpr float offScreenDistance = 1.15f;  // its distance while it is out of view
    return ProcessButton::curUIState == ProcessButton::UI_STATE::dicesetting ||
           std::abs(node().world().x) < offScreenDistance;
  }
};

void built(Node page) {
  ProcessButton::stretchList(page.find("DiceInfomation/Scroll"));
  for (size_t i = 0; i < tabs.size(); ++i)
    onClick(page.find("DiceInfomation/TapGrid/" + std::string(tabs[i].button)), pressTab, tagDiceSetting(i));
  const Node sort = page.find("DiceInfomation/Sort");
  for (const SortOption& option : sortOptions)
    onClick(sort.find(std::string(tabs[size_t(option.tab)].dropDown) + "/" + option.entry), selectOrder, option.order);
  onClick(sort.find("Top"), toggleDropDown);
  onClick(sort.find("Arrow"), reverseOrder);
  ProcessButton::bindCastles(page);
  onClick(page.find("Buff/BtnRule"), ProcessButton::ShowHelpShortPopUp, "UI_DicePoup_Critical_Title",
          "UI_DicePoup_Critical_Desc");
  onClick(page.find("RuneSelect/runeselect"), ProcessButton::OpenRuneInventory);
  onClick(page.find("BtnMastery/Btn"), ProcessButton::ShowMasteryPopup);
  page.add<DicePage>();
  isStale = ProcessButton::isDiceDotStale = true;
}

// Shows a new player how many dice there are: the list scrolls from its end to its start, slower and slower.
Routine showAllDice() {
  const OnScopeExit noTaps = ProcessButton::blockTaps();
  const auto view = dicePage().find("DiceInfomation/Scroll").get<ScrollView>();
  for (float at = 1; at > 0 && view; at -= Clock::tickSeconds * (at >= 0.4f ? 1 : at >= 0.2f ? 0.7f : 0.2f)) {
    view->jumpTo(at);
    co_await NextTick();
  }
  if (view) view->reset();
}

void opened(Node page) {
  if (isStale || ProcessButton::isDiceLesson()) UpdateDicesetting();
  else ProcessButton::CurrentMainDeckUpdate(page);  // the player may have changed the deck's page in the lobby
  markNewAsSeen(SelectedDicesettingTab);
  ProcessButton::DiceReddotUpdate();
  ProcessButton::CriticalLabelUpdate();
  if (ProcessButton::isDiceLesson()) ProcessButton::lobby()->start(showAllDice());
}

void left(Node) {
  ProcessButton::endDeckEditing();
  ProcessButton::cancelUpgradeEffect();
  ProcessButton::SetDiceReddotUpdateNewFlag(false);
  ProcessButton::SetSkinReddotUpdateNewFlag(false);
  ProcessButton::DiceReddotUpdate();
}

const ProcessButton::LobbyPage self{
    ProcessButton::UI_STATE::dicesetting, "DiceSetting/DiceSetting", {.built = built, .opened = opened, .left = left}};

// Returns the values that a die is sorted by, the most important first.
std::array<int, 3> sortValues(const DiceRow& die) {
  const int kind = parseInt(die[ST_Inventory_Dice::id]), grade = gradeOf(kind);
  switch (SelectedDicesettingSortType) {
    case BASIC: return {grade, -kind};
    case LEVEL:
    case AWAKE_USE:
    case AWAKE_ABLE: return {parseInt(die[ST_Inventory_Dice::diceClass]), grade, kind};
    default: return {grade, kind};
  }
}

std::array<int, 3> skinSortValues(int skin) {
  const int grade = number(SkinDiceTemplate_::SkinGrade, skin);
  switch (SelectedDicesettingSortType) {
    case SKIN_DATE_GET: return {parseInt(playerinfo::GetInventorySkin(skin, ST_Inventory_SkinDice::UserGetIndex)), skin};
    case SKIN_DATE_NEWUPDATE: return {number(SkinDiceTemplate_::SkinRelease, skin), grade, skin};
    default: return {grade, skin};
  }
}

std::vector<int> sorted(const auto& inventory, auto sortValues) {
  std::vector<int> keys;
  for (const auto& [key, row] : inventory) keys.push_back(key);
  std::ranges::sort(keys, std::less(), sortValues);
  if (isDescending) std::ranges::reverse(keys);
  return keys;
}

}  // namespace

Node dicePage() { return ProcessButton::lobbyPage(ProcessButton::UI_STATE::dicesetting); }

std::vector<int> sortedDice() {
  return sorted(playerinfo::inventory_Dice, [](int key) { return sortValues(playerinfo::inventory_Dice[key]); });
}
std::vector<int> sortedSkins() { return sorted(playerinfo::inventory_SkinDice, skinSortValues); }

void UpdateDicesettingPage() {
  ProcessButton::DestroyCriticalEffect();
  openTab().build();
  ProcessButton::CriticalLabelUpdate();
}

void UpdateDicesetting() {
  const Node page = dicePage();
  if (!page) return;
  ProcessButton::endDeckEditing();
  ProcessButton::CurrentMainDeckUpdate(page);
  selectTab(tagDiceSetting(std::clamp(preferences::getInt(settingKey("DiceSettingTab")), 0, int(tabs.size()) - 1)));
  ProcessButton::SelectCastle();
  updateRunePage();
  ProcessButton::CheckMasteryReddot();
  isStale = false;
}

void updateRunePage() {
  const Node button = dicePage().findOptional("RuneSelect/runeselect");
  if (!button) return;
  const int64_t page = playerinfo::Data_int[ST_characterdata_int::CurrentRunePlane];
  button.text("Label (1)", page == 2 ? "II" : page == 3 ? "III" : "I");
  button.show("RedDot", ProcessButton::RuneReddotUpdate());
}

void SetDicesettingReddot(tagDiceSetting tab, bool on) {
  if (const Node page = dicePage())
    page.show("DiceInfomation/TapGrid/" + std::string(tabs[size_t(tab)].button) + "/Notice", on);
}

}  // namespace GameManager
