// The surroundings of the town. What a place opens is registered with it; all others say that they aren't open yet:
//
//   const MapPlaces places{{"HallOfFame", openRankings}};
#pragma once
#include "engine/registry.h"

namespace ProcessButton {

struct MapPlace {
  std::string_view area;  // below "Map/Area" of the map's template
  void (*open)();
  int (*dot)() = nullptr;  // how much is new or can be claimed there
};
using MapPlaces = Entries<MapPlace>;

}  // namespace ProcessButton
