#include "battle/frame/main_scene.h"

#include "battle/base/object_pool.h"
#include "battle/frame/battle_frame.h"
#include "battle/frame/loading_gauge.h"
#include "core/sound_manager.h"
#include "engine/tween.h"
#include "ui/layers.h"
#include "ui/loaders.h"
#include "ui/screens.h"

namespace {

using ProcessButton::UI_STATE;
using battletype = BattleManager::battletype;

struct Mode {
  UI_STATE state;
  battletype type;
  const char *screen, *controller;
  int playType = 0;
};
constexpr Mode modes[] = {
    {UI_STATE::battle_single, battletype::single, "Combat/Combat", "Battle_single"},
    {UI_STATE::battle_pvp, battletype::pvp, "Combat/Combat", "Battle_pvp"},
    {UI_STATE::battle_coop, battletype::coop, "Combat/CombatComperation", "Battle_coop"},
    {UI_STATE::battle_coop_ai, battletype::coop_ai, "Combat/CombatComperation", "Battle_coop_ai"},
    {UI_STATE::battle_totalwar, battletype::randomtotalwar, "Combat/CombatRandom", "Battle_RandomTotalWar", 0},
    {UI_STATE::battle_randomtotalwar, battletype::randomtotalwar, "Combat/CombatRandom", "Battle_RandomTotalWar", 1},
    {UI_STATE::battle_punitivewar, battletype::punitiveWar, "DicePunish/PvpPunishStart", "Battle_PunitiveWar"}};

constexpr std::pair<const char*, Layer::Name> pools[] = {{"ObjectBackPool", Layer::underDice},
                                                         {"CharacterPool", Layer::dice},
                                                         {"MissilePool", Layer::shots},
                                                         {"ObjectPool", Layer::effects},
                                                         {"ConsolePool", Layer::hints}};

Node screen, battleParts;

void open(const Mode& mode) {
  mainScene::open();
  const auto battle = mainScene::newBattle(mode.controller).get<BattleFrame>();
  screen = ProcessButton::GetPrefabs(mode.screen);
  battle->playType = mode.playType;
  battle->init(screen);
  SoundManager::Play(SoundType::BGM_Battle);
  if (!battle->isReady()) return ProcessButton::showLoadingBar(battle);
  restartTweens(screen.findOptional("black"));
  battle->begin();
}

const bool opens = [] {
  for (const Mode& mode : modes) ProcessButton::Screens{{mode.state, [&mode] { open(mode); }}};
  return true;
}();

}  // namespace

void mainScene::open() {
  const Node ui = ProcessButton::uiRoot();
  if (!ui.findOptional("ObjectPool")) {
    const Node holder = create("ObjectPool", ui);
    for (const auto& [name, layer] : pools) create(name, holder).setLayer(layer);
  }
  if (!ObjectPoolManager::instance) create("ObjectPoolManager").add("ObjectPoolManager");
  if (!BattleManager::instance) newBattle("Battle_Idle");
}

Node mainScene::newBattle(const char* mode) {
  resetState(Lifetime::battle);
  destroy(screen);  // its buttons belong to the last battle
  destroy(battleParts);
  battleParts = create("Battle");
  for (const char* part : {"BattleManager", "monstergenerate", "missilemanager", "SpecialSkillManager", mode})
    create(part, battleParts).add(part);
  return battleParts.find(mode);
}

void mainScene::startBattle(battletype type) {
  if (type == battletype::Idle) return ProcessButton::ChangeUI(UI_STATE::lobby);
  const auto mode = std::ranges::find(modes, type, &Mode::type);
  if (mode == std::end(modes)) throw std::runtime_error("no screen starts battle " + std::to_string(int(type)));
  ProcessButton::ChangeUI(mode->state);
}

void mainScene::closeBattle(UI_STATE next) {
  destroy(std::exchange(screen, {}));
  ProcessButton::ChangeUI(next);
}
