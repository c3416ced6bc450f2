#include "battle/modes_local/battle_idle.h"

#include "battle/base/object_pool.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/frame/main_scene.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "engine/format.h"
#include "net/answers.h"
#include "ui/loaders.h"

using namespace GameDataManager;
using battletype = BattleManager::battletype;

namespace {
const Registered<Battle_Idle> registered("Battle_Idle");

void UpdateBattleIdle(const GameManager::Record&) { ProcessButton::ReBattle_Idle(); }
const GameManager::Records records{{wire::BT_::UpdateBattleIdle, UpdateBattleIdle}};
}  // namespace

void Battle_Idle::init(Node page) {
  const auto battle = BattleManager::instance;
  current = this;
  battle->battleObj = page;
  battle->battle_type = battletype::Idle;
  my_player = page.find("Player").get<player>();
  my_player->init(true);
  battle->settingseed(BattleManager::newSeed(), "1");
  monstergenerate::instance->Init(wire::duel);
  ObjectPoolManager::instance->ChangeParent(page);
  startTime = BattleManager::now();
  stagetype = stage_type::normal;
}

void Battle_Idle::stop() {
  if (current.get() != this) return;
  const auto battle = BattleManager::instance;
  stagetype = stage_type::none;
  stopRoutines();
  clear(battle->battleObj.find("BootyGoods/RewardPoint"));
  endField();
  ObjectPoolManager::instance->ChangeParent(ProcessButton::uiRoot().find("ObjectPool"));
  battle->battle_type = battletype::none;
  battle->battleObj = {};
  current = {};
}

void Battle_Idle::join(int slot, Character_Idle& figure) {
  using Field = playerinfo::ST_Inventory_Dice;
  const int key = playerinfo::deckDie(slot);
  const auto kind = readInt(playerinfo::GetInventoryDice(key, Field::id));
  if (!kind || !my_player) return;
  const DieSpec spec{.kind = *kind,
                     .diceClass = parseInt(playerinfo::GetInventoryDice(key, Field::diceClass)),
                     .skin = player::skinOf(key)};
  figure.SetCharacterData(true, slot, spec, true, false);
  my_player->tile_character[size_t(slot)] = &figure;
  figure.CharacterReset();
}

void Battle_Idle::update() {
  constexpr int firstPause = 1000, pause = 1500;  // ms
  const auto battle = BattleManager::instance;
  const int64_t now = BattleManager::now();
  if (current.get() != this || !battle || battle->isOnHold() || stagetype == stage_type::none ||
      now < startTime + firstPause)
    return;
  if (monstergenerate::instance->playerMonsterList.size() >= maxMonsterCount ||
      now <= updatechecktime_monstergenerate + pause)
    return;
  const int drawn = visualRandom.range(0, 100), kind = drawn < 40 ? 1 : drawn < 80 ? 2 : 3;
  const int hits = number(systemDataTemplateID_::BattleIdle_MonsterHPCount, kind);  // each hit takes 1 HP
  const Node monster = monstergenerate::instance->SpawnMonster(true, kind, monsterindex++, hits, 0, 0);
  for (const char* gauge : {"GageBase", "BossGageBase"}) monster.show(gauge, false);
  updatechecktime_monstergenerate = now;
}

void Battle_Idle::onMonsterGone(Monster& monster, int lives) {
  if (lives == 0) spawnCoins(monster);
  monstergenerate::remove(monster);
}

void ProcessButton::StartBattle_Idle(Node page) {
  if (page && BattleManager::instance) mainScene::newBattle("Battle_Idle").get<Battle_Idle>()->init(page);
}

void ProcessButton::StopBattle_Idle() {
  if (Battle_Idle::instance) Battle_Idle::instance->stop();
}

void ProcessButton::ReBattle_Idle() {
  const Node page = BattleMode::current == Battle_Idle::instance ? BattleManager::instance->battleObj : Node();
  StopBattle_Idle();
  StartBattle_Idle(page);
}
