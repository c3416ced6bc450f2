#include "loaders.h"

#include "core/resources.h"
#include "engine/audio.h"
#include "engine/grid.h"
#include "engine/platform.h"
#include "engine/preferences.h"
#include "engine/texture.h"
#include "engine/touch.h"
#include "layers.h"

namespace {
const Registered<UIManager> registered("UIManager");
}

void UIManager::awake() {
  Single::awake();
  if (instance.get() != this) return;
  if (!node().findOptional("base")) create("base", node());
  platform::keepAwake(true);
  repeat("preferences", 1, 1, preferences::saveQuickly);  // the game may end at any time without notice
}

void UIManager::onBackground(bool away) {
  audio::suspend(away);
  if (away) preferences::save();  // a phone may end a game in the background at any time
}

namespace ProcessButton {

Node uiRoot() {
  if (!UIManager::instance) create("UI").add<UIManager>();
  return UIManager::instance.node();
}

Node GetPrefabsBase(std::string_view name, Node parent) { return instantiate(name, parent); }

Node GetPrefabs(std::string_view name, bool isMainScroll) {
  return instantiate(name, uiRoot().find(isMainScroll ? "base/Scroll/Grid" : "base"));
}

Node GetExplosionEffectBase(std::string_view effect, Node parent) {
  const Node original = templateNamed("effect/" + std::string(effect));
  const Node object = instantiate(original, parent);
  object.place(original.position());
  return object;
}

Node GetProjectileEffectBase(std::string_view effect, Node parent) {
  return instantiate("effect/" + std::string(effect), parent);
}

Node GetFxPrefab(std::string_view effect, Node parent) { return GetExplosionEffectBase(effect, parent); }

void fillGrid(Node grid, std::string_view name, size_t count) {
  if (size_t(grid.childCount()) == count) return;
  clear(grid);
  for (size_t i = 0; i < count; ++i) GetPrefabsBase(name, grid);
  grid.get<Grid>()->reposition();
}

bool showPicture(Node texture, std::string_view name) {
  const auto place = texture.get<Texture>();
  if (!place || name.empty()) return false;
  auto png = ResourceLoader::Load_RealTime(name);
  if (!png) png = ResourceLoader::Load_Texture(name);
  return png ? place->loadPng(*png) : place->load("Main/" + std::string(name));
}

std::string GetStarGradeSpriteName(int starGrade) { return starGrade > 1 ? "Star" + std::to_string(starGrade) : "Star"; }

OnScopeExit blockTaps() {
  const Node cover = create("cover", uiRoot().find("base"));
  cover.setLayer(Layer::waiting);
  cover.add<TouchArea>()->size = {4000, 4000};
  return OnScopeExit([cover] { destroy(cover); });
}

void destroyobj(Node object, bool isSound) {
  if (isSound) SoundManager::Play(SoundType::SE_ButtonClick);
  destroy(object);
}

void SetActiveObject(Node object, bool on) {
  if (!object) return;
  SoundManager::Play(SoundType::SE_ButtonClick);
  object.show(on);
}

}  // namespace ProcessButton
