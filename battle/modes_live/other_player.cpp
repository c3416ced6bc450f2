// Handles the other player's connection: away for a moment, gone or back again. If they are gone, this machine plays alone.
#include "battle/modes_live/live_battle.h"
#include "battle/modes_live/reconnect.h"
#include "battle/modes_live/snapshot.h"
#include "engine/format.h"
#include "engine/tween.h"
#include "net/messages.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"

using GameManager::BT_battle, GameManager::Message;
using ProcessButton::SendServerTCP;
using wire::Totalpacket_type_battle;

namespace {

constexpr int waitSeconds = 5, maxAbsences = 3;

ProcessButton::Window box{ProcessButton::Lasts::screen};  // says that the other player is away
RoutineRef countdown;

Routine WaitingBackground() {
  BattleManager::instance->pause();
  for (int left = waitSeconds; left > 0; --left) {
    if (box) box.text("count", std::to_string(left));
    co_await RealSeconds(1);
  }
  destroy(box);
  SendServerTCP(Totalpacket_type_battle::pt_BackGroundCountOver, "");  // the server decides how to continue
}

void stopWaiting() {
  countdown.stop();
  destroy(box);
}

void ShowEnemyBackground(std::string_view count) {
  stopWaiting();
  box = ProcessButton::GetPrefabs("Dice/ConnectingPopUp");
  box.text("remain", formatText("{0} / {1}", count, maxAbsences));
  countdown = BattleManager::instance->start(WaitingBackground());
}

Routine showNotice(Node notice) {
  notice.show();
  restartTweens(notice);
  co_await RealSeconds(3);
  notice.hide();
}

void EnemyBackground(const Message& message) {
  const auto live = LiveBattle::running();
  if (!live) return;
  if (message.user == "1") return ShowEnemyBackground(message.data);
  live->resume();
}

// The other player needs a snapshot: of the whole battle after an absence, or of the boards if their dice differ.
void streamdatareq(const Message& message) {
  const auto battle = BattleManager::instance;
  const auto live = LiveBattle::running();
  battle->replay(std::numeric_limits<float>::infinity());  // the snapshot must include all queued messages
  const bool isRunning = live && !live->areDiceStopped(), whole = message.data.empty();
  if (isRunning) {
    countdown.stop();
    battle->battleObj.findOptional("Waiting").hide();
    battle->pause(box || !whole ? "" : "GM_TEXT_RECONNECTPLAYER");
    battle->isSoloPlaying = false;
  } else {
    stopWaiting();
    battle->resume();
  }
  SendServerTCP(Totalpacket_type_battle::pt_streamdata, isRunning ? snapshot::battle(whole) : "");
}

void restart(const Message& message) {
  GameManager::endReconnect();
  const auto live = LiveBattle::running();
  live ? live->resume() : BattleManager::instance->resume();
  GameManager::isReturning = false;
  if (live && message.replayed && message.isOwn()) live->sendPendingReport();
}

void makeSolo(const Message&) {
  const auto battle = BattleManager::instance;
  const auto live = LiveBattle::running();
  if (!live || battle->isSoloPlaying) return;
  stopWaiting();
  battle->isSoloPlaying = true;
  live->sendPendingReport();
  if (const Node notice = battle->battleObj.findOptional("Waiting"); notice && !live->areDiceStopped())
    battle->start(showNotice(notice));
  battle->resume();
}

void pong(const Message&) { BattleManager::instance->pingCount = 0; }

// The message has the seconds since the server last heard from the named player, and from the other one.
void ping(const Message& message) {
  constexpr int secondsWhenGone = 10;
  const auto battle = BattleManager::instance;
  if (const auto values = split(message.data, '#'); values.size() >= 2)
    battle->enemyServerPing = battle->isSoloPlaying ? secondsWhenGone : readInt(values[message.isOwn()]).value_or(0);
  SendServerTCP(Totalpacket_type_battle::pt_Pong, "");
}

const GameManager::MessagesAtOnce atOnce{{BT_battle::EnemyBackground, EnemyBackground}, {BT_battle::restart, restart}};
const GameManager::MessagesOnlyAtOnce onlyAtOnce{{BT_battle::streamdatareq, streamdatareq},
                                                 {BT_battle::makeSolo, makeSolo},
                                                 {BT_battle::pong, pong},
                                                 {BT_battle::ping, ping}};

}  // namespace

void LiveBattle::onConnectionLost() {
  stopWaiting();
  BattleManager::instance->pause();
}

// Requests on a lost connection are never answered, so a returning player may send them again.
void LiveBattle::resume() {
  stopWaiting();
  BattleManager::instance->resume();
  BattleManager::instance->pingCount = 0;
  if (!std::exchange(*GameManager::isReturning, false)) return;
  isTCPReceivePowerUpDataWaiting = false;
  my_player_me->TileIndexSendTCP.fill(false);
}
