#include "castle_choice.h"

#include "castle_popup.h"
#include "core/castle.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/sound_manager.h"
#include "core/text_lookups.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/state.h"
#include "engine/tween.h"
#include "lobby/collection/dice_page.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/screens.h"
#include "wire/requests.h"

using namespace GameDataManager;
using GameManager::dicePage;
using playerinfo::ST_characterdata_int;

namespace ProcessButton {
namespace {

struct Castle {
  const char *panel, *picture, *plainPicture, *attack, *nameKey;
  SoundType sound;
};
constexpr std::array castles{Castle{"GrandCastle", "Select/Castle", "NonSelect/castle", "HumanAttack",
                                    "UI_DiceSetting_CastleName1", SoundType::Click_Button_GrandCastle},
                             Castle{"GreatHall", "Select/Hall", "NonSelect/hall", "HallAttack", "UI_DiceSetting_CastleName2",
                                    SoundType::Click_Button_GreatHall}};

PerLogin<int> selectedCastle;  // set at once, before the server has answered
RoutineRef markAnimation;

void draw() {
  for (int type = 0; type < int(castles.size()); ++type) {
    const Castle& castle = castles[size_t(type)];
    const Node panel = dicePage().find(castle.panel);
    const std::string number = std::to_string(type), level = std::to_string(castleLevel(type)), info = "Select/CastleInfo/";
    panel.show("Select", type == selectedCastle);
    panel.show("NonSelect", type != selectedCastle);
    for (const char* picture : {castle.picture, castle.plainPicture}) panel.sprite(picture, CastleSpriteName(number, ""));
    const int attack = GameDataManager::number(systemDataTemplateID_::caslteAttackDefault, type + 1) +
                       addCastleBuff(number, castleLevel(type));
    panel.text(info + "CastleName", TextManager::GetString(castle.nameKey) + " " + TextManager::levelText(level));
    panel.text(info + castle.attack, "+" + toText(float(attack) / 100) + "%");
    panel.text("NonSelect/Lv", TextManager::levelText(level));
    panel.show("RedDot", nextCastleStep(type).affordable());
  }
}

Node selectedPicture() {
  return dicePage().find(std::string(castles[size_t(selectedCastle)].panel) + "/" + castles[size_t(selectedCastle)].picture);
}

// Moves the mark to the chosen castle and changes its colour on the way.
Routine moveMark(Node mark, Node target) {
  constexpr float speed = 5;
  const Node blue = mark.find("blue");
  const float totalDistance = distance(mark.world(), target.world());
  for (float remaining = totalDistance; remaining > 0.01f && target; remaining = distance(mark.world(), target.world())) {
    blue.setAlpha(selectedCastle == 0 ? 1 - remaining / totalDistance : remaining / totalDistance);
    co_await NextTick();
    mark.placeWorld(mix(mark.world(), target.world(), Clock::tickSeconds * speed));
  }
}

void OnClickChangeCattleBuff(int type) {
  selectedCastle = type;
  SoundManager::Play(castles[size_t(type)].sound);
  sendtotalpacket(Totalpacket_type::selectCastle, type);
  const Node mark = dicePage().find("selectfx");
  draw();
  restartTweens(mark);
  markAnimation.stop();
  markAnimation = UIManager::instance->start(moveMark(mark, selectedPicture()));
  ChangeCattleBuffUpdate();
  ChangeCattleBuffUpdateSound();
}

// Returns the slots of the page whose dice the chosen castle strengthens or, with `others`, all other slots.
std::vector<Node> strengthenedSlots(int deckPage, bool others = false) {
  std::vector<Node> places;
  const std::vector<Node> slots = dicePage().find("CurrentDice").children();
  for (int i = 0; i < int(slots.size()); ++i) {
    const int key = playerinfo::deckDie(i, deckPage);
    const auto kind = readInt(playerinfo::GetInventoryDice(key, playerinfo::ST_Inventory_Dice::id));
    const bool isStrengthened = kind && cell(diceTemplate_::tribe, *kind) == std::to_string(selectedCastle);
    if (isStrengthened != others) places.push_back(slots[size_t(i)]);
  }
  return places;
}

}  // namespace

void bindCastles(Node page) {
  for (int type = 0; type < int(castles.size()); ++type) {
    const Node panel = page.find(castles[size_t(type)].panel);
    onSilentClick(panel.find("NonSelect"), [type] { OnClickChangeCattleBuff(type); });
    for (const char* part : {castles[size_t(type)].picture, "Select/Card"}) onClick(panel.find(part), OnClickCastlePopUp);
  }
}

void SelectCastle() {
  if (!dicePage()) return;
  selectedCastle = playerinfo::Data_int[ST_characterdata_int::selectedCastleType] == 0 ? 0 : 1;
  draw();
  markAnimation.stop();
  const Node mark = dicePage().find("selectfx");
  mark.placeWorld(selectedPicture().world());
  mark.find("blue").setAlpha(selectedCastle == 0 ? 1 : 0);
}

void ChangeCattleBuffUpdate() {
  if (!dicePage()) return;
  for (const Node slot : strengthenedSlots(playerinfo::currentDeckPage(), true)) slot.show("TribeArrow", false);
  for (const Node slot : strengthenedSlots(playerinfo::currentDeckPage())) {
    slot.show("TribeArrow");
    slot.sprite("TribeArrow", CastleSpriteName(std::to_string(selectedCastle), ""));
    restartTweens(slot.find("TribeArrow"));
  }
}

void ChangeCattleBuffUpdateSound(int deckPage) {
  if (!dicePage() || curUIState != UI_STATE::dicesetting) return;
  const auto places = strengthenedSlots(deckPage ? deckPage : playerinfo::currentDeckPage());
  for (const Node slot : places) destroy(GetFxPrefab("CastleSelectFX", slot), 1);
  if (!places.empty()) SoundManager::Play(SoundType::Deck_CastleBuff_Sound);
}

}  // namespace ProcessButton
