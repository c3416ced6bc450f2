// The world map. Each feature registers the place that opens it. Places without an entry say that they aren't open yet:
//
//   const MapPlaces places{{"HallOfFame", openRankings}};
#pragma once
#include "engine/registry.h"

namespace ProcessButton {

struct MapPlace {
  std::string_view area;  // below "Map/Area" of the map's template
  void (*open)();
  int (*dot)() = nullptr;  // number of things there that are new or can be claimed
};
using MapPlaces = Entries<MapPlace>;

}  // namespace ProcessButton
