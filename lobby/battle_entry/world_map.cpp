// The surroundings of the town: each place opens from a class of the player on.
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "hidden_fort.h"
#include "lobby/shell/lobby.h"
#include "lobby/social/hall_of_fame.h"
#include "ui/back_key.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/screens.h"
#include "ui/windows.h"

namespace ProcessButton {
namespace {

using Tunable = GameDataManager::systemDataTemplateID_;

void notYet() { SimpleMessageBox("PB_TEXT_NOTYETOPEN", "", "", true); }

struct Place {
  const char *area, *button;
  Tunable row;  // "3#1": the class that it takes, and whether it's open at all
  int value;
  void (*open)();
};
constexpr Place places[] = {{"SpecialEvent", "BtnSpecialEvent", Tunable::worldmapContentsLv, 2, OpenHiddenFortPopUp},
                            {"HallOfFame", "BtnHallOdFame", Tunable::worldmapContentsLv, 3, OnClickHallofFameTempTrophyRank},
                            {"Pub", "BtnPub", Tunable::worldmapContentsLv2, 1, notYet},
                            {"Jungle", "BtnJungle", Tunable::worldmapContentsLv2, 2, notYet}};

void enter(const Place& place, int needed) {
  if (playerinfo::Data_int[playerinfo::ST_characterdata_int::grade] >= needed) return place.open();
  OnButtonClickSoundPlay();
  DiceMessageBox("GM_BELL", formatText(TextManager::GetString("PB_TEXT_LACKOFGRADE"), needed));
}

void open() {
  static Window map{Until::screen};
  SoundManager::SetLobbySound();
  map = GetPrefabs("DiceWorldMap/WorldMap");
  onClick(map.find("BtnClose"), ChangeUIClick, UI_STATE::lobby);
  BackKeyManager::SetBackKeyAction(map.find("BtnClose"));
  const Node areas = map.find("clipping/Scroll/Map/Area");
  onClick(areas.find("RunePage/BtnRune"), ChangeUIClick, UI_STATE::secret_temple);
  for (const Place& place : places) {
    const auto terms = split(GameDataManager::cell(place.row, place.value), '#');
    const int needed = parseInt(terms[0]);
    const Node area = areas.find(place.area);
    area.sprite("Limit/Medal", Util::medalOf(needed));
    area.show("Cover", terms.size() > 1 && terms[1] == "0");
    onClick(area.find("Cover"), notYet);
    onClick(area.find(place.button), [&place, needed] { enter(place, needed); });
  }
}
const Screens screens{{UI_STATE::worldmap, open}};

}  // namespace
}  // namespace ProcessButton
