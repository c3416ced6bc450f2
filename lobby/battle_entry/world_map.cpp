#include "world_map.h"

#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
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
  Tunable row;  // its cell holds "3#1": the class needed, and 1 if the place is open at all
  int column;   // of that cell; 0: open to all players
};
constexpr Place places[] = {{"SpecialEvent", "BtnSpecialEvent", Tunable::worldmapContentsLv, 2},
                            {"HallOfFame", "BtnHallOdFame", Tunable::worldmapContentsLv, 3},
                            {"Pub", "BtnPub", Tunable::worldmapContentsLv2, 1},
                            {"Jungle", "BtnJungle", Tunable::worldmapContentsLv2, 2},
                            {"RunePage", "BtnRune", Tunable::worldmapContentsLv, 0}};

int neededClass(const Place& place) {
  return place.column > 0 ? parseInt(split(GameDataManager::cell(place.row, place.column), '#')[0]) : 1;
}
bool isOpen(const Place& place) {
  return playerinfo::Data_int[playerinfo::ST_characterdata_int::grade] >= neededClass(place);
}
const MapPlace* contentOf(const Place& place) {
  const auto& known = MapPlaces::all();
  const auto found = std::ranges::find(known, place.area, &MapPlace::area);
  return found == known.end() ? nullptr : &*found;
}
int dotOf(const Place& place) {
  const MapPlace* content = contentOf(place);
  return content && content->dot && isOpen(place) ? content->dot() : 0;
}

void showNotOpenYet() { SimpleMessageBox("PB_TEXT_NOTYETOPEN"); }

void enter(const Place& place) {
  const MapPlace* content = contentOf(place);
  if (isOpen(place)) return content ? content->open() : showNotOpenYet();
  DiceMessageBox("GM_BELL", formatText(TextManager::GetString("PB_TEXT_LACKOFGRADE"), neededClass(place)));
}

Window map{Lasts::screen};

void drawDots() {
  if (!map) return UIManager::instance->cancel("map dots");
  for (const Place& place : places) map.find("clipping/Scroll/Map/Area").find(place.area).show("Notice", dotOf(place) > 0);
}

void open() {
  SoundManager::SetLobbySound();
  map = GetPrefabs("DiceWorldMap/WorldMap");
  onClick(map.find("BtnClose"), ChangeUIClick, UI_STATE::lobby);
  BackKeyManager::SetBackKeyAction(map.find("BtnClose"));
  const Node areas = map.find("clipping/Scroll/Map/Area");
  for (const Place& place : places) {
    const Node area = areas.find(place.area);
    const bool isClosed =
        place.column > 0 && Util::getdataparse(GameDataManager::cell(place.row, place.column), 1, '#') == "0";
    area.sprite("Limit/Medal", Util::medalOf(neededClass(place)));
    area.show("Limit", !isClosed);
    area.show("Limit/Lock", !isOpen(place));
    area.show("Cover", isClosed);
    onClick(area.find("Cover"), showNotOpenYet);
    onClick(area.find(place.button), [&place] { enter(place); });
  }
  UIManager::instance->repeat("map dots", 0, 1, drawDots);
}
const Screens screens{{UI_STATE::worldmap, open}};

std::vector<LobbyButton> menuEntry() {
  const Place& missions = *std::ranges::find(places, std::string_view("Pub"), &Place::area);
  return {{.name = "BtnWorldmap",
           .icon = "IconMap",
           .text = TextManager::GetString("UI_Lobby_Map"),
           .tap = [] { ChangeUI(UI_STATE::worldmap); },
           .dot = dotOf(missions)}};
}
const LobbyButtons menu{{LobbyEdge::menu, 40, menuEntry}};

}  // namespace
}  // namespace ProcessButton
