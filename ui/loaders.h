// Creates objects from templates. If a template is missing, logs an error and returns none.
#pragma once
#include "core/sound_manager.h"
#include "engine/single.h"

// The root object of all screens: "base" below it holds screens and pop-ups, "base/Scroll/Grid" the lobby's pages.
class UIManager : public Single<UIManager> {
 public:
  void awake() override;
  void onBackground(bool away) override;
};

namespace ProcessButton {

Node uiRoot();  // the object of the UIManager; creates it if necessary

Node GetPrefabsBase(std::string_view name, Node parent);             // at position 0, with scale 1
Node GetPrefabs(std::string_view name, bool isMainScroll = false);   // a screen below "base", or a page of the lobby
Node GetExplosionEffectBase(std::string_view effect, Node parent);   // from "effect/", at the position in its template
Node GetProjectileEffectBase(std::string_view effect, Node parent);  // from "effect/", at position 0
Node GetFxPrefab(std::string_view effect, Node parent);              // the same as GetExplosionEffectBase()

// Fills a grid with `count` objects from a template. If the number is already right, keeps the existing objects.
void fillGrid(Node grid, std::string_view name, size_t count);

// Shows a picture of the news, or else one of the game's own. If there is none, returns false and keeps the old picture.
bool showPicture(Node texture, std::string_view name);

std::string GetStarGradeSpriteName(int starGrade);  // "Star", "Star2" ...

OnScopeExit blockTaps();  // until the returned object is destroyed; for scenes that the player should only watch

// Actions for buttons.
void destroyobj(Node object, bool isSound = false);
void SetActiveObject(Node object, bool on);

}  // namespace ProcessButton
