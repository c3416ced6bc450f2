#include "battle/modes_live/battle_coop.h"

#include "battle/boss_event.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/results/coop_result.h"
#include "net/central_manager.h"
#include "ui/requests.h"
#include "wire/requests.h"

using enum wire::Totalpacket_type_battle;

namespace {

const Registered<Battle_coop> registered("Battle_coop");

void releaseWillDie(const GameManager::Message&) {
  if (const auto battle = Battle_coop::instance) battle->willDie = false;
}
const GameManager::MessagesAtOnce messages{{GameManager::BT_battle::releaseWillDie, releaseWillDie}};

}  // namespace

void Battle_coop::init(Node battleScreen) {
  open(battleScreen, BattleManager::battletype::coop, wire::coop);
  screen().show("GetKey", false);
  screen().show("Player/ChatIcon");
}

void Battle_coop::onSetUpReceived(player&) {
  updateDeckDiceinfo();
  updateUserInfo();
  if (!my_player_me->nickname.empty() && !my_player_you->nickname.empty()) reportStart({Quest::Play, Quest::cooperatePlay});
}

// Stages

// A boss can only come after it was announced.
bool Battle_coop::canEnter(stage_type type) const { return !isOver() && (type != stage_type::bossspawn || !needBossSelect); }

void Battle_coop::enterStage(stage_type type) {
  willDie = false;
  if (type == stage_type::normal) beginStage();
  if (type == stage_type::bossspawn) spawnStageBoss();
  if (type == stage_type::bossspawn_prevReaction) releaseSpirits();
  if (type == stage_type::startwave) start(StartWavePrevAction());
}

Routine Battle_coop::StartWavePrevAction() {
  reportKills();
  const int lastStage = monstergenerate::instance->WaveCount - 1;
  const std::string hits = largestHits(lastStage);
  if (lastStage >= 30 && lastStage % 5 == 0)
    ProcessButton::sendInBackground(wire::PACKETTYPE::PT_ServerLog, "[WaveInfo - coop]" + hits);
  for (const bool isme : {true, false})  // what is left here was already killed on the other machine
    for (const auto& monster : std::vector(monstergenerate::instance->monsterPool(isme)))
      if (monster && monster.node().shown()) monstergenerate::remove(*monster);
  co_await showStageName(prepareStage());
  reportStageDone();
  if (isFirstRageStage(monstergenerate::instance->WaveCount)) co_await startRageMode();
}

void Battle_coop::sendStageReport() const {
  const bool boss = isBossStage(monstergenerate::instance->WaveCount);
  if (stagetype == stage_type::startwave) ProcessButton::SendServerTCP(boss ? pt_PrepareBossSpawn : pt_PrepareWaveStart, "");
}

void Battle_coop::onBossEntered(bool) {  // the first of the two bosses, at the same time on both machines
  if (stagetype == stage_type::bossspawn) changestage(stage_type::bosstime);
}

bool Battle_coop::isFieldCleared() const { return !willDie && isStageCleared(stagetype == stage_type::bosstime); }

void Battle_coop::updateRunning() {
  if (stagetype == stage_type::normal && !willDie) monstergenerate::instance->SpawnProcess_Coop();
  if (GameManager::bUserAIMode) my_player_me->UserAIProcess();
}

// The server pays the SP to both players.
void Battle_coop::onMonsterGone(Monster& monster, int lives) {
  if (monster.hp <= 0) ProcessButton::CheckEventMonster(monster.id());
  reportKill(monster, lives);
  willDie = willDie || lives > 0;
  monstergenerate::remove(monster);
  UpdateDeckDicePowerUpState();
}

// The result

Node Battle_coop::openResult(bool, std::string_view) {
  const auto result =
      CoopResult::open(*my_player_me, *my_player_you, monstergenerate::instance->WaveCount, "True#" + roomID, false);
  result->onLeave = [this] { onbutton(true, Button::finish1, 0, false, false); };
  return result.node();
}

void Battle_coop::leave() {
  CoopResult::instance->claim();
  LiveBattle::leave();
}
