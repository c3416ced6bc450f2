// Objects from templates, the way the game's features ask for them. A missing template gives none and is logged.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

Node GetPrefabsBase(std::string_view name, Node parent);                 // at 0, scale 1
Node GetPrefabs(std::string_view name, bool isMainScroll = false);       // a screen: under "base", or a lobby page
Node GetExplosionEffectBase(std::string_view effect, Node parent);       // "effect/" + name, at its template's own place
Node GetProjectileEffectBase(std::string_view effect, Node parent);      // the same at 0
Node GetFxPrefab(std::string_view effect, Node parent);
Node GetFloorEffectBase(bool isme, std::string_view effect);             // on the battle floor of a side
Node uiRoot();                                                           // "base" hangs here

}  // namespace ProcessButton
