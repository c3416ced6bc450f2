#include "battle/modes_live/snapshot.h"

#include "battle/base/object_pool.h"
#include "battle/board/special_skill.h"
#include "battle/modes_live/live_battle.h"
#include "battle/weapons/missile.h"
#include "engine/format.h"
#include "net/messages.h"
#include "ui/requests.h"

using GameManager::BT_battle, GameManager::Message;
using ProcessButton::SendServerTCP;
using wire::Totalpacket_type_battle;

std::string snapshot::battle(bool whole) {
  const auto manager = BattleManager::instance;
  if (whole) SpecialSkillManager::instance->land();
  const std::string monsters = whole ? manager->streamMonster() : "";  // it may bring the bosses, which changes the stage
  return manager->streamUser() + "@" + monsters + "@" + (whole ? missilemanager::instance->stream() : "") + "@" +
         stageText() + "@" + (whole ? ObjectPoolManager::instance->SubMissileStream() : "") + "@0";
}

namespace {

void releasePause(const Message& message) {
  if (message.data == "1" && message.own()) SendServerTCP(Totalpacket_type_battle::pt_gameRestart, "");
}

void clearPoolData(const Message& message) {
  const auto pool = ObjectPoolManager::instance;
  if (message.data == "0") pool->ClearMonsterPool();
  if (message.data != "1") return;
  missilemanager::instance->stopRoutines();
  pool->ClearMissilePool(true);
}

void streamDataForSyncReq(const Message&) {
  if (LiveBattle::running())
    SendServerTCP(Totalpacket_type_battle::pt_streamdataForSync, BattleManager::instance->streamMonster());
}

const GameManager::Messages messages{{BT_battle::releasePause, releasePause},
                                     {BT_battle::clearPoolData, clearPoolData},
                                     {BT_battle::streamDataForSyncReq, streamDataForSyncReq}};

}  // namespace
