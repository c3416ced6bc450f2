// The window where the player chooses up to three dice for a mission.
#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/skin_data.h"
#include "core/text_lookups.h"
#include "engine/button.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/state.h"
#include "lobby/battle_entry/entry_deck.h"
#include "lobby/collection/dice_cards.h"
#include "lobby/shell/lobby.h"
#include "missions.h"
#include "net/answers.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/rewards.h"

using namespace GameDataManager;
using playerinfo::ST_Inventory_Dice;
using TextManager::GetString;

namespace ProcessButton {
namespace {

using Board = RewardBoardTemplate_;

struct Place {  // a mission's place for a die, and what the die needs
  int tribe, grade, level;
  int die = 0;  // the chosen dice kind; 0: none
};
struct State {
  Mission mission;
  std::vector<Place> places;
  size_t selected = 0;
  std::map<int, std::vector<Place>> savedPlaces;  // earlier choices, by the mission's row
};
PerLogin<State> s;

std::vector<Place> placesOf(int row) {
  const auto at = [row](Board column) { return split(cell(column, row), '#'); };
  const auto tribes = at(Board::Tribe_type), grades = at(Board::Tribe_Grade), levels = at(Board::Tribe_level);
  std::vector<Place> places;
  for (size_t i = 0; i < tribes.size(); ++i)
    places.push_back({parseInt(tribes[i]), parseInt(grades.at(i)), parseInt(levels.at(i))});
  return places;
}

bool isAway(int kind) {
  return std::ranges::any_of(missions(),
                             [kind](const Mission& mission) { return std::ranges::count(mission.dice, kind) > 0; });
}
bool isChosen(int kind) { return std::ranges::count(s->places, kind, &Place::die) > 0; }

bool fits(const GameManager::DiceRow& die, const Place& place) {
  const int kind = parseInt(die[ST_Inventory_Dice::id]);
  return !playerinfo::isRented(die) && number(diceTemplate_::tribe, kind) == place.tribe &&
         parseInt(die[ST_Inventory_Dice::diceClass]) >= place.level && GameManager::gradeOf(kind) >= place.grade;
}

void showDie(Node picture, int kind) {
  SetDiceImage(picture, cell(diceTemplate_::icon, kind));
  if (const auto key = readInt(playerinfo::GetInventoryDiceByid(kind, ST_Inventory_Dice::index)))
    GameManager::SetSkinDiceIcon(picture, *key);
}

void ShowSendHeroPopup(size_t selected);

void choose(int kind) {
  s->places.at(s->selected).die = kind;
  ShowSendHeroPopup(std::min(s->selected + 1, s->places.size() - 1));
}

Node addDie(Node grid, int key, const GameManager::DiceRow& die) {
  const int kind = parseInt(die[ST_Inventory_Dice::id]);
  const Node item = GetPrefabsBase("DiceMissionBoard/DiceMissionPopUp_Item", grid);
  GameManager::drawFace(item, key, die);
  item.text("Label", TextManager::levelText(die[ST_Inventory_Dice::diceClass]));
  item.text("HeroName", GetDiceTemplateData(kind, diceTemplate_::name));
  return item;
}

void showPlaces() {
  const Node grid = MissionBoardPopup.find("SendHero/Grid");
  for (size_t i = 0; i < s->places.size(); ++i) {
    const Node item = grid.child(int(i));
    const int die = s->places[i].die;
    item.show("SelectBorder", i == s->selected);
    item.show("IconDice", die > 0);
    if (die > 0) showDie(item.find("IconDice"), die);
  }
  MissionBoardPopup.find("BtnSend/Sprite").get<Button>()->allow(!isChosen(0));
}

// Selects a place and lists the dice that can take it.
void ShowSendHeroPopup(size_t selected) {
  s->selected = selected;
  showPlaces();
  MissionBoardPopup.show("DiceScroll");
  const Node grid = MissionBoardPopup.find("DiceScroll/Grid");
  clear(grid);
  std::multimap<int, int> byKind;
  for (const auto& [key, die] : playerinfo::inventory_Dice)
    if (fits(die, s->places.at(selected))) byKind.emplace(parseInt(die[ST_Inventory_Dice::id]), key);
  for (const auto& [kind, key] : byKind)
    if (!isChosen(kind) && !isAway(kind)) onClick(addDie(grid, key, playerinfo::inventory_Dice[key]), choose, kind);
  grid.get<Grid>()->reposition();
  MissionBoardPopup.show("DiceScroll/Empty", grid.childCount() == 0);
}

void DispatchOnclick() {
  std::string dice;
  for (size_t i = 0; i < 3; ++i) dice += (i > 0 ? "*" : "") + std::to_string(i < s->places.size() ? s->places[i].die : 0);
  sendtotalpacket(Totalpacket_type::missionInfo, dice, s->mission.place,
                  std::to_string(s->places.size()) + "*" + std::to_string(s->mission.row));
}

void onSent(const GameManager::Reply&) {
  s->savedPlaces.erase(s->mission.row);
  destroy(MissionBoardPopup);
}
const GameManager::OnSuccess successes{{Totalpacket_type::missionInfo, onSent}};

void addPlace(Node grid, size_t index) {
  const Place& place = s->places[index];
  const Node item = GetPrefabsBase("DiceMissionBoard/DiceMissionBoardHero_Item", grid);
  item.rename("DiceMissionBoardHero_Item" + std::to_string(index));
  item.text("DiceRace", GetString("PB_TEXT_REWARD_TYPE" + std::to_string(place.tribe)));
  item.text("DiceRank", GetString("PB_TEXT_REWARD_GRADE" + std::to_string(place.grade)));
  item.text("DiceLevel", formatText(GetString("PB_TEXT_REWARD_LEVEL"), place.level));
  item.show("IconHuman", place.tribe == 0);
  item.show("IconUnHuman", place.tribe == 1);
  onSilentClick(item, [index] {
    SoundManager::Play(SoundType::Button12);
    ShowSendHeroPopup(index);
  });
}

}  // namespace

void SelectSupportHero() {
  openWindow(CollectionBoxObj, "DicePopUp/CollectionBox");
  CollectionBoxObj.show("TopTexture", false);
  growList(CollectionBoxObj.find("Scroll"), 100, 0);
  const Node list = CollectionBoxObj.find("Scroll/Grid/CurrentDice");
  for (const auto& [key, die] : playerinfo::inventory_Dice)
    if (!playerinfo::isRented(die)) addDie(list, key, die);
  list.get<Grid>()->reposition();
}

void ShowMissionBoardPopup(const Mission& mission) {
  const int row = mission.row;
  s->mission = mission;
  const auto savedPlaces = s->savedPlaces.find(row);
  s->places = savedPlaces == s->savedPlaces.end() ? placesOf(row) : savedPlaces->second;
  for (Place& place : s->places)
    if (isAway(place.die)) place.die = 0;  // on another mission since then

  // A tap beside the window keeps the chosen dice. The close button discards them.
  openWindow(MissionBoardPopup, "DiceMissionBoard/DiceMissionBoardPopUp", [row] { s->savedPlaces[row] = s->places; },
             {"Close"});
  AddOnClickEvent(MissionBoardPopup.find("Close"), [row] { s->places = placesOf(row); });
  MissionBoardPopup.text("MissionName", GetString(cell(Board::Title, row)));
  MissionBoardPopup.text("MissionExplain", GetString(cell(Board::Desc, row)));
  const Node reward = MissionBoardPopup.find("Reward");
  GameManager::SetSpriteAndNameForReactionReward(goodsIn(Board::Reward_Type, row),
                                                 {.Obj = reward.find("IconReward"), .ObjName = reward.find("RewardNumb")});
  const Node grid = MissionBoardPopup.find("SendHero/Grid");
  for (size_t i = 0; i < s->places.size(); ++i) addPlace(grid, i);
  grid.get<Grid>()->reposition();
  onClick(MissionBoardPopup.find("BtnSend/Sprite"), DispatchOnclick);
  ShowSendHeroPopup(0);
}

}  // namespace ProcessButton
