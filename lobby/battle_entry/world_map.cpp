#include "world_map.h"

#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "lobby/shell/badges.h"
#include "lobby/shell/lobby.h"
#include "lobby/shell/lobby_buttons.h"
#include "ui/back_key.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/screens.h"
#include "ui/windows.h"

namespace ProcessButton {
namespace {

using Tunable = GameDataManager::systemDataTemplateID_;

struct Place {
  const char *area, *button;
  Tunable row;  // "3#1": the class that it takes, and whether it's open at all
  int value;    // 0: it is open to all
};
constexpr Place places[] = {{"SpecialEvent", "BtnSpecialEvent", Tunable::worldmapContentsLv, 2},
                            {"HallOfFame", "BtnHallOdFame", Tunable::worldmapContentsLv, 3},
                            {"Pub", "BtnPub", Tunable::worldmapContentsLv2, 1},
                            {"Jungle", "BtnJungle", Tunable::worldmapContentsLv2, 2},
                            {"RunePage", "BtnRune", Tunable::worldmapContentsLv, 0}};

void notYet() { SimpleMessageBox("PB_TEXT_NOTYETOPEN", "", "", true); }

void enter(const Place& place, int needed) {
  const auto& known = MapPlaces::all();
  const auto found = std::ranges::find(known, place.area, &MapPlace::area);
  if (playerinfo::Data_int[playerinfo::ST_characterdata_int::grade] >= needed)
    return found == known.end() ? notYet() : found->open();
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
  for (const Place& place : places) {
    const auto terms = split(place.value > 0 ? GameDataManager::cell(place.row, place.value) : "1", '#');
    const int needed = parseInt(terms[0]);
    const Node area = areas.find(place.area);
    area.sprite("Limit/Medal", Util::medalOf(needed));
    area.show("Cover", terms.size() > 1 && terms[1] == "0");
    onClick(area.find("Cover"), notYet);
    onClick(area.find(place.button), [&place, needed] { enter(place, needed); });
  }
}
const Screens screens{{UI_STATE::worldmap, open}};

std::vector<LobbyButton> menuEntry() {
  return {{.name = "BtnWorldmap",
           .icon = "IconMap",
           .text = TextManager::GetString("UI_Lobby_Map"),
           .tap = [] { ChangeUI(UI_STATE::worldmap); },
           .dot = badge(RedDot::worldMap)}};
}
const LobbyButtons menu{{LobbyEdge::menu, 40, menuEntry}};

}  // namespace
}  // namespace ProcessButton
