#include "battle/modes_local/main_scene.h"

#include "battle/modes_local/local_battle.h"
#include "engine/tween.h"
#include "lobby/shell/loaders.h"
#include "lobby/shell/screens.h"

namespace {

using ProcessButton::UI_STATE;
using battletype = BattleManager::battletype;

struct Mode {
  UI_STATE state;
  battletype type;
  const char *screen, *controller;
};
constexpr Mode modes[] = {{UI_STATE::battle_single, battletype::single, "Combat/Combat", "Battle_single"},
                          {UI_STATE::battle_coop_ai, battletype::coop_ai, "Combat/CombatComperation", "Battle_coop_ai"},
                          {UI_STATE::battle_randomtotalwar, battletype::randomtotalwar, "Combat/CombatRandom", "Battle_RandomTotalWar"},
                          {UI_STATE::battle_punitivewar, battletype::punitiveWar, "DicePunish/PvpPunishStart", "Battle_PunitiveWar"}};

// Effects behind the dice and before them, between the layers of the battle's screen.
constexpr std::pair<const char*, int> pools[] = {{"ObjectBackPool", 2}, {"CharacterPool", 4}, {"MissilePool", 5}, {"ObjectPool", 6}};

Node screen, controllers;

Routine raiseCurtain(Ref<LocalBattle> battle) {
  co_await Until{[battle] { return !battle || battle->isReady(); }};
  if (!battle) co_return;
  restartTweens(screen.findOptional("black"));
  battle->begin();
}

void open(const Mode& mode) {
  mainScene::open();
  Node place = controllers.findOptional(mode.controller);
  if (!place) {
    place = create(mode.controller, controllers);
    place.add(mode.controller);
  }
  const auto battle = place.get<LocalBattle>();
  destroy(screen);
  screen = ProcessButton::GetPrefabs(mode.screen);
  battle->init(screen);
  battle->start(raiseCurtain(battle));
}

template <size_t index>
void openMode() {
  open(modes[index]);
}

const ProcessButton::Screens screens{
    {modes[0].state, openMode<0>}, {modes[1].state, openMode<1>}, {modes[2].state, openMode<2>}, {modes[3].state, openMode<3>}};

}  // namespace

void mainScene::open() {
  const Node ui = ProcessButton::uiRoot();
  if (!ui.findOptional("ObjectPool")) {
    const Node holder = create("ObjectPool", ui);
    for (const auto& [name, layer] : pools) create(name, holder).setLayer(layer);
  }
  for (const char* manager : {"BattleManager", "monstergenerate", "missilemanager", "SpecialSkillManager", "ObjectPoolManager"})
    if (!root().findOptional(manager)) create(manager).add(manager);
  if (!controllers) controllers = create("Battles");
}

void mainScene::startBattle(battletype type) {
  const auto mode = std::ranges::find(modes, type, &Mode::type);
  if (mode == std::end(modes)) throw std::runtime_error("no screen starts battle " + std::to_string(int(type)));
  ProcessButton::ChangeUI(mode->state);
}

void mainScene::closeBattle() {
  destroy(std::exchange(screen, {}));
  ProcessButton::ChangeUI(UI_STATE::lobby);
  if (onBattleLeft) onBattleLeft();
}
