#include "battle/modes_live/snapshot.h"

#include "battle/board/special_skill.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/modes_live/live_battle.h"
#include "battle/weapons/collision_object.h"
#include "battle/weapons/missile.h"
#include "net/messages.h"
#include "ui/requests.h"

using GameManager::BT_battle, GameManager::Message;
using ProcessButton::SendServerTCP;
using wire::Totalpacket_type_battle;

std::string snapshot::battle(bool whole) {
  if (whole) SpecialSkillManager::instance->finishFlights();
  const std::string field = whole ? monsters() : "";  // may let bosses enter, which changes the stage
  return boards() + "@" + field + "@" + (whole ? missilemanager::instance->stream() : "") + "@" + stageText() + "@" +
         (whole ? groundObjects() : "") + "@0";
}

namespace {

void releasePause(const Message& message) {
  if (message.data == "1" && message.isOwn()) SendServerTCP(Totalpacket_type_battle::pt_gameRestart, "");
}

void clearPoolData(const Message& message) {
  if (message.data == "0") monstergenerate::instance->ClearMonsterPool();
  if (message.data != "1") return;
  missilemanager::instance->stopRoutines();
  missilemanager::instance->ClearMissilePool();
  CollisionObject::removeAll();
}

void streamDataForSyncReq(const Message&) {
  if (LiveBattle::running()) SendServerTCP(Totalpacket_type_battle::pt_streamdataForSync, snapshot::monsters());
}

const GameManager::MessagesOnlyAtOnce messages{{BT_battle::releasePause, releasePause},
                                               {BT_battle::clearPoolData, clearPoolData},
                                               {BT_battle::streamDataForSyncReq, streamDataForSyncReq}};

}  // namespace
