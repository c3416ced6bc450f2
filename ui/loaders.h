// Objects from templates, the way the game's features ask for them. A missing template gives none and is logged.
#pragma once
#include "core/sound_manager.h"
#include "engine/single.h"

// The object below which every screen stands: "base" holds screens and popups, "base/Scroll/Grid" the lobby's pages.
class UIManager : public Single<UIManager> {
 public:
  void awake() override;
  void onAway(bool away) override;
};

namespace ProcessButton {

Node uiRoot();  // "base" hangs here

Node GetPrefabsBase(std::string_view name, Node parent);             // at 0, scale 1
Node GetPrefabs(std::string_view name, bool isMainScroll = false);   // a screen: under "base", or a lobby page
Node GetExplosionEffectBase(std::string_view effect, Node parent);   // "effect/" + name, at its template's own place
Node GetProjectileEffectBase(std::string_view effect, Node parent);  // the same at 0
Node GetFxPrefab(std::string_view effect, Node parent);              // as the first one

// Fills a grid with so many. When they are as many already, they stay where they are, to be drawn anew.
void fillGrid(Node grid, std::string_view name, size_t count);

// On a texture: one that came with the news, or one of the game's own. False: there is none, and the old one stays.
bool showPicture(Node texture, std::string_view name);

std::string GetStarGradeSpriteName(int starGrade);  // "Star", "Star2" ...

Hold blockTaps();  // as long as something plays that the player should only watch

// What buttons do to an object.
void destroyobj(Node object, bool isSound = false);
void SetActiveObject(Node object, bool on);

}  // namespace ProcessButton
