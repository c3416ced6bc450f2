// Clocks, stages and counters of a live battle: as the server sets them, and as a player who comes back takes them over.
#include "battle/enemies/monstergenerate.h"
#include "battle/modes_live/battle_pvp.h"
#include "battle/modes_live/record.h"
#include "battle/modes_live/snapshot.h"
#include "core/game_data.h"
#include "core/util.h"
#include "engine/clock.h"
#include "net/messages.h"
#include "net/network_manager.h"

using GameManager::Message;
using stage = LiveBattle::stage_type;

namespace {

constexpr size_t duelClock = 2;   // fields in front of the spawn clock

struct SpawnClock {
  float start = 0;
  int total = 0, mine = 0, theirs = 0;
  int64_t waveHp = 0;
  int wave = 0;
  float waveTime = 0;
  int64_t lastHp = 0;
  std::string counts, times;   // each followed by &
  int count = 0;
  auto fields() { return std::tie(start, total, mine, theirs, waveHp, wave, waveTime, lastHp, counts, times, count); }
};

// What both modes tell behind the spawn clock. The first four counters are the writer's own and its opponent's.
struct Counters {
  int boss = 0, owedMe = 0;
  float delayMe = 0;
  int owedYou = 0;
  float delayYou = 0, total = 0;
  auto fields() { return std::tie(boss, owedMe, delayMe, owedYou, delayYou, total); }
};

struct Rage {
  int secondBoss = 0;
  bool on = false;
  auto fields() { return std::tie(secondBoss, on); }
};

template <class T, size_t size>
std::string listOf(const std::array<T, size>& values, size_t count) {
  std::string text;
  for (size_t i = 0; i < count; ++i) text += toText(values[i]) + "&";
  return text;
}

template <class T, size_t size>
void readList(std::string_view text, std::array<T, size>& values) {
  const auto parts = record::list(text, '&');
  for (size_t i = 0; i < parts.size() && i < size; ++i) record::parse(parts[i], values[i]);
}

// The round trip since the last command, of which the server's time is older by the way here.
float sinceSent() {
  static int64_t trip = 0;
  if (const int64_t sent = std::exchange(NetworkManager::tcpPacketTime, 0)) trip = Clock::steady() - sent;
  return float(trip) / 500;
}

void setClock(int mode, const Message& message) {
  const auto live = LiveBattle::running(mode);
  const float late = sinceSent();
  if (!live) return;
  live->TotalTime = BattleManager::instance->TotalTime = parseFloat(message.data) + (message.user == "0" ? late : 0);
}

void initwavedata(const Message&) {
  BattleManager::instance->initwaveCount = 0;
  BattleManager::instance->InitWaveData();
}

// Stage, lives, price and SP of the one who comes back, then the clocks.
void updateBossTime(const Message& message) {
  const auto live = LiveBattle::running();
  const auto parts = split(message.data, '|');
  if (!live || parts.size() < 5) return;
  const bool own = message.own();
  const auto battle = BattleManager::instance;
  const auto monsters = monstergenerate::instance;

  const auto fields = split(parts[4], '#');
  if (fields.size() < duelClock + 11) throw std::runtime_error("the clock of a battle lacks fields");
  const std::span clock = std::span(fields).subspan(duelClock);
  const auto spawn = record::read<SpawnClock>(clock.first(11));
  const auto counters = record::read<Counters>(clock.subspan(11));
  const auto rage = record::read<Rage>(clock.subspan(std::min<size_t>(17, clock.size())));
  const int stageNumber = parseInt(parts[0]);
  if (stageNumber < 0 || stageNumber > int(stage::reconnect)) throw std::runtime_error("a battle has no stage " + std::to_string(stageNumber));
  const int lives = parseInt(parts[1]), price = parseInt(parts[2]), sp = parseInt(parts[3]);

  player& side = *battle->GetPlayerbyBattle(!own);
  side.hp = lives;
  side.sp_button = price;
  side.sp_mysp = sp;
  live->settingtimeflag = true;
  live->WaveTime = parseFloat(fields[0]);
  live->bosstimecheck = parseBool(fields[1]);
  monsters->StartSpawnTime = spawn.start;
  monsters->SpawnTotalCount = spawn.total;
  monsters->SpawnTotalCountPlayer = own ? spawn.mine : spawn.theirs;
  monsters->SpawnTotalCountEnemy = own ? spawn.theirs : spawn.mine;
  monsters->WaveDefaultHP = spawn.waveHp;
  monsters->WaveCount = spawn.wave;
  monsters->WaveTime = spawn.waveTime;
  monsters->LastSpawndMonsterHP = spawn.lastHp;
  readList(spawn.counts, monsters->SpawnCountList);
  readList(spawn.times, monsters->SpawnMonsterTime);
  monsters->SpawnCount = spawn.count;
  monsters->iSpawnStackCount_me = own ? counters.owedMe : counters.owedYou;
  monsters->fSpawnDealyTime_me = own ? counters.delayMe : counters.delayYou;
  monsters->iSpawnStackCount_you = own ? counters.owedYou : counters.owedMe;
  monsters->fSpawnDealyTime_you = own ? counters.delayYou : counters.delayMe;
  monsters->isRageMode = rage.on;
  battle->isFirstBoss = spawn.wave == 1;
  battle->nextBosskind = counters.boss;
  battle->nextBosskind2 = rage.secondBoss;
  live->stagetype = stage(stageNumber);   // entering it would begin it anew
  if (const auto duel = Battle_pvp::instance; live->mode() == 1) duel->isSpawnBoss = live->stagetype == stage::bosstime;
  live->updateDeckDiceinfo();
}

using GameManager::BT_battle;
const GameManager::Messages messages{{BT_battle::settingtimePVP, [](const Message& message) { setClock(1, message); }},
                                     {BT_battle::settingtimeMulti, [](const Message& message) { setClock(2, message); }},
                                     {BT_battle::initwavedata, initwavedata},
                                     {BT_battle::updateBossTime, updateBossTime}};

}  // namespace

std::string monstergenerate::TimeStream() const {
  return record::write(SpawnClock{StartSpawnTime, SpawnTotalCount, SpawnTotalCountPlayer, SpawnTotalCountEnemy, WaveDefaultHP, WaveCount,
                                  WaveTime, LastSpawndMonsterHP, listOf(SpawnCountList, 8), listOf(SpawnMonsterTime, 3), SpawnCount}, '#');
}

std::string snapshot::stageText() {
  const auto live = LiveBattle::running();
  const auto battle = BattleManager::instance;
  const auto monsters = monstergenerate::instance;
  const player& other = *live->side(false);
  const Counters counters{battle->nextBosskind, monsters->iSpawnStackCount_me, monsters->fSpawnDealyTime_me, monsters->iSpawnStackCount_you,
                          monsters->fSpawnDealyTime_you, battle->TotalTime};
  return formatText("{0}^{1}^{2}^{3}^{4}#{5}#", live->stagetype, other.hp, other.sp_button, other.sp_mysp, live->WaveTime, live->bosstimecheck) +
         monsters->TimeStream() + "#" + record::write(counters, '#') + "#" +
         record::write(Rage{battle->nextBosskind2, monsters->isRageMode}, '#');
}
