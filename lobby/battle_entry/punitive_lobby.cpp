#include "punitive_lobby.h"

#include "battle/board/character.h"
#include "battle/saved_deck.h"
#include "battle/weapons/guardian.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "guardian_setting.h"
#include "net/answers.h"
#include "net/network_manager.h"
#include "punitive_deck.h"
#include "ui/ask_popup.h"
#include "ui/back_key.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/screens.h"
#include "ui/windows.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;

namespace ProcessButton {
namespace {

Window camp{Lasts::screen};

// Starts the next stage, but only after the server has received the result of the previous one.
void startStage() {
  if (NetworkManager::isPending(wire::PACKETTYPE::PT_PUNITIVE)) return SimpleMessageBox("NM_TEXT_SERVER_ERRORMESSAGE");
  if (!SavedDeck::load(int(playerinfo::Data_int[ST_characterdata_int::currentPunitiveDeck])))
    return SimpleMessageBox("PB_TEXT_PUNITIVE_NOTSAVEDATA");
  ChangeUI(UI_STATE::battle_punitivewar);
}

void drawStage() {
  if (!camp) return;
  const int64_t stage = playerinfo::Data_int[ST_characterdata_int::punitiveWarStage];
  const bool hasStage = rowWith(PunitiveWarStage_::Stage, std::to_string(stage)).has_value();
  camp.text("Stage", hasStage ? formatText(TextManager::GetString("PB_TEXT_CURRENTSTAGE"), stage)
                              : TextManager::GetString("UI_Hunt_AllCleared"));
  camp.show("BtnReady", hasStage);
}
const GameManager::OnSuccess successes{{wire::PACKETTYPE::PT_PUNITIVE, [](const auto&) { drawStage(); }}};

void open() {
  camp = GetPrefabs("DicePunish/PvpPunishLobby");
  drawStage();
  onClick(camp.find("BtnReady"), startStage);
  onClick(camp.find("BtnClose"), ChangeUI, UI_STATE::worldmap);
  onClick(camp.find("BtnHeroSetting"), OpnePunitiveDeckSetting);
  onClick(camp.find("BtnGuardianSetting"), OpenGuardianSetting);
  BackKeyManager::SetBackKeyAction(camp.find("BtnClose"));
  drawPunitiveBoard();
  drawPunitiveGuardians();
}
const Screens screens{{UI_STATE::battle_punitivewarLobby, open}};

const Questions questions{{eAskType::punitiveWar,
                           {"PB_PUNITIVEWAR_JOIN_TITLE", asks("PB_PUNITIVEWAR_JOIN_DESC"),
                            [](const auto&) { ChangeUI(UI_STATE::battle_punitivewarLobby); }}}};

}  // namespace

void drawPunitiveBoard() {
  const auto deck = SavedDeck::load(int(playerinfo::Data_int[ST_characterdata_int::currentPunitiveDeck]));
  if (!camp || !deck) return;
  const auto tiles = camp.find("DiceGrid").children();
  for (size_t i = 0; i < tiles.size(); ++i) {
    clear(tiles[i].find("Rune"));
    destroy(tiles[i].findOptional("PvpPunishHero_Item(Clone)"));
    const auto& [kind, stars] = deck->tiles[i];
    if (kind < 1) continue;
    const Node die = GetPrefabsBase("DicePunish/PvpPunishHero_Item", tiles[i]);
    die.get<Character>()->enable(false);
    die.sprite("Character", cell(diceTemplate_::icon, kind));
    die.sprite("Star", GetStarGradeSpriteName(stars));
    die.toBack();
  }
  for (const auto& rune : deck->runes)
    GetProjectileEffectBase(lookOf(rune.colour).equip, tiles[size_t(rune.tile)].find("Rune"));
}

// Lights up the guardians that join the next stage.
void drawPunitiveGuardians() {
  if (!camp) return;
  const auto places = camp.find("Guardian/Grid").children();
  const auto joining = split(playerinfo::Data_string[playerinfo::ST_characterdata_string::punitiveGuardian], '#');
  for (size_t i = 0; i < places.size(); ++i) {
    places[i].get<Guardian>()->setOccupied(playerinfo::inventory_Guardian.contains(int(i) + 1));
    places[i].show("GuardianActive", i < joining.size() && readInt(joining[i]).value_or(0) > 0);
  }
}

}  // namespace ProcessButton
