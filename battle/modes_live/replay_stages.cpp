// The battle server controls the stages of a live battle: it counts the waves, sends the random seeds, strengthens the
// bosses and can pause the battle.
#include "battle/enemies/boss_entrance.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/modes_live/live_battle.h"
#include "battle/modes_live/reconnect.h"
#include "core/signed_in.h"
#include "net/message_values.h"
#include "ui/requests.h"

using GameManager::BT_battle, GameManager::Message;
using ProcessButton::SendServerTCP;
using wire::Totalpacket_type_battle;

namespace {

void changeStage(int mode, const MessageValues& values) {
  const auto stage = LiveBattle::stage_type(values.within(0, 0, int(LiveBattle::stage_type::reconnect)));
  if (const auto battle = LiveBattle::running(mode)) battle->changestage(stage);
}

void ChangeState(const Message& message) {
  const MessageValues values(message.data);
  changeStage(values.number(1), values);
}

void ChangeMultiState(const Message& message) { changeStage(Fight::coop, MessageValues(message.data)); }

void giveUp(const Message& message) {
  const auto battle = LiveBattle::running(Fight::duel);
  if (battle && !message.user.empty()) battle->changestage(LiveBattle::stage_type::giveUp, message.user);
}

void setWaveCount(const Message& message) {
  monstergenerate::instance->WaveCount = MessageValues(message.data).within(0, 0, monstergenerate::maxWave);
}

// The message has the seeds, and for each player the second argument of BattleManager::settingseed.
void settingseed(const Message& message) {
  const MessageValues values(message.data);
  const bool first = values.text(1) == FileManager::id;
  BattleManager::instance->settingseed(values.text(0), values.text(first ? 2 : 4));
  if (message.replayed && values.text(5) != "0") SendServerTCP(Totalpacket_type_battle::pt_waitForStart, "");
}

void pause(const Message&) {
  if (!BattleManager::instance->isPause) BattleManager::instance->pause();
}

// The message has the extra HP of both bosses: half of what was left on each field.
void settingBossHP(const Message& message) {
  const bool isSameOrder = message.isOwn() && !BattleManager::instance->isSoloPlaying;
  const int64_t first = parseLong(message.data), second = parseLong(message.extra);
  const auto monsters = monstergenerate::instance;
  const auto live = LiveBattle::running();
  const bool isExpected = live && live->stagetype == LiveBattle::stage_type::bossspawn;
  if (isExpected && !monsters->hasBoss())  // the server may repeat this for a player who has missed it
    monsters->SpawnBossForce(isSameOrder ? first : second, isSameOrder ? second : first);
}

// An extra boss, in addition to those of the waves.
struct ExtraBoss {
  int kind, serial, wave, mode;
  int64_t hp;

  explicit ExtraBoss(const MessageValues& values)
      : kind(values.within(0, 1, 5)),
        serial(values.number(2)),
        wave(values.within(3, 0, 100'000)),
        mode(values.number(4)),
        hp(std::max<int64_t>(values.longNumber(1) / 2 + 5000 * wave, 1)) {}
  Node spawn(bool isme, int thisKind) const {
    return monstergenerate::instance->SpawnMonster(isme, thisKind + 3, serial, hp, 10 * wave, 0);
  }
};

void bossRespawn(const Message& message) {
  const ExtraBoss boss{MessageValues(message.data)};
  const auto battle = LiveBattle::running(boss.mode);
  if (!battle) return;
  const bool isme = battle->GetPlayer(message.user)->isme;
  if (boss.mode == Fight::coop) boss.spawn(isme, boss.kind);
  else if (const int next = BattleManager::instance->nextBosskind; next > 0)
    monstergenerate::instance->start(BossHPIncreaseReaction(boss.spawn(isme, next), isme));
}

// In co-op, the kinds of these bosses take turns.
void bossRespawnMulti(const Message& message) {
  const ExtraBoss boss{MessageValues(message.data)};
  const auto battle = LiveBattle::running(Fight::coop);
  if (!battle) return;
  int& next = BattleManager::instance->nextBosskind;
  next = next % 5 + 1;
  boss.spawn(battle->GetPlayer(message.user)->isme, next);
}

void MakeTitleScene(const Message&) { ProcessButton::ShowReconnectMessageBox("TCP_TEXT_NETWORKERROR2", false, false); }

const GameManager::Messages messages{{BT_battle::giveUp, giveUp},
                                     {BT_battle::pause, pause},
                                     {BT_battle::setWaveCount, setWaveCount},
                                     {BT_battle::settingseed, settingseed},
                                     {BT_battle::settingBossHP, settingBossHP},
                                     {BT_battle::bossRespawnMulti, bossRespawnMulti},
                                     {BT_battle::ChangeMultiState, ChangeMultiState}};
const GameManager::BoardMessages boardMessages{{BT_battle::bossRespawn, bossRespawn}};
const GameManager::MessagesAtOnce atOnce{{BT_battle::ChangeState, ChangeState}, {BT_battle::MakeTitleScene, MakeTitleScene}};
const GameManager::MessagesOnlyAtOnce onlyAtOnce{{BT_battle::settingseedForSync, settingseed}};

}  // namespace
