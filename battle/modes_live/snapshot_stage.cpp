// The clocks, stages and counters of a live battle: set by the server, or restored from a snapshot.
#include "battle/enemies/monstergenerate.h"
#include "battle/modes_live/battle_pvp.h"
#include "battle/modes_live/snapshot.h"
#include "core/text_manager.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "net/messages.h"
#include "net/network_manager.h"
#include "wire/record.h"

using GameManager::Message;
using stage = LiveBattle::stage_type;

namespace {

struct SpawnClock {
  float start = 0;
  int total = 0, mine = 0, theirs = 0;
  int64_t waveHp = 0;
  int wave = 0;
  float waveTime = 0;
  int64_t lastHp = 0;
  std::string counts, times;  // each followed by &
  int count = 0;
  auto fields() { return std::tie(start, total, mine, theirs, waveHp, wave, waveTime, lastHp, counts, times, count); }
};

// Both modes have these fields after the spawn clock. "Me" is the writer, "you" the opponent.
struct Counters {
  int boss = 0, owedMe = 0;
  float delayMe = 0;
  int owedYou = 0;
  float delayYou = 0, total = 0;
  auto fields() { return std::tie(boss, owedMe, delayMe, owedYou, delayYou, total); }
};

// Before the spawn clock comes DuelHead or CoopHead. In co-op, CoopTail follows the counters.
struct DuelHead {
  float secondsLeft = 0;
  bool isCountingDown = false;
  auto fields() { return std::tie(secondsLeft, isCountingDown); }
};
struct CoopHead {
  int stage = 0;
  bool nextStage = false, isBossSpawn = false;
  auto fields() { return std::tie(stage, nextStage, isBossSpawn); }
};
struct CoopTail {
  bool needBossSelect = false, needBossFXactiveFalse = false;
  auto fields() { return std::tie(needBossSelect, needBossFXactiveFalse); }
};

struct Extras {
  int secondBoss = 0;
  bool isRageMode = false;
  std::string theirCounts;  // co-op counts each board separately
  float stageTime = 0;      // shows the server which machine is ahead
  int stages = 0;
  int64_t bossHp = 0, theirBossHp = 0;  // duels: HP of removed monsters; the bosses get half of it
  int spreaders = 0, theirSpreaders = 0;
  auto fields() {
    return std::tie(secondBoss, isRageMode, theirCounts, stageTime, stages, bossHp, theirBossHp, spreaders, theirSpreaders);
  }
};

// Takes the fields of a record from the front.
template <class Record>
Record take(std::span<const std::string_view>& fields) {
  const size_t count = std::min(record::sizeOf(Record()), fields.size());
  const auto record = record::read<Record>(fields.first(count));
  fields = fields.subspan(count);
  return record;
}

template <class T, size_t size>
std::string listOf(const std::array<T, size>& values, size_t count) {
  std::string text;
  for (size_t i = 0; i < count; ++i) text += record::text(values[i]) + "&";
  return text;
}

template <class T, size_t size>
void readList(std::string_view text, std::array<T, size>& values) {
  const auto parts = record::list(text, '&');
  for (size_t i = 0; i < parts.size() && i < size; ++i) record::parse(parts[i], values[i]);
}

PerBattle<int64_t> roundTrip;

// Returns the seconds to add to the server's time for its way here. The protocol defines them as the milliseconds since the
// last command, divided by 500.
float messageAge() {
  if (const int64_t sent = std::exchange(NetworkManager::tcpPacketTime, 0)) roundTrip = Clock::steady() - sent;
  return float(*roundTrip) / 500;
}

void setClock(int mode, const Message& message) {
  const auto live = LiveBattle::running(mode);
  const float late = messageAge();
  if (!live) return;
  const float time = parseFloat(message.data) + (message.user == "0" ? late : 0);
  // Rounded to whole ticks, so that both machines tick at the same battle times.
  constexpr float ticks = Clock::ticksPerSecond;
  BattleManager::instance->TotalTime = std::round(time * ticks) / ticks;
}

void initwavedata(const Message&) {
  BattleManager::instance->initwaveCount = 0;
  BattleManager::instance->InitWaveData();
}

// Restores which monsters have come, and when the next ones are due. Co-op counts each board separately.
void restoreSpawning(const SpawnClock& spawn, const Counters& counters, const Extras& extras, bool own, bool duel) {
  const auto monsters = monstergenerate::instance;
  monsters->StartSpawnTime = spawn.start;
  monsters->SpawnTotalCount = spawn.total;
  monsters->SpawnTotalCountPlayer = own ? spawn.mine : spawn.theirs;
  monsters->SpawnTotalCountEnemy = own ? spawn.theirs : spawn.mine;
  monsters->WaveDefaultHP = spawn.waveHp;
  monsters->WaveCount = std::clamp(spawn.wave, 0, monstergenerate::maxWave);
  monsters->WaveTime = spawn.waveTime;
  monsters->LastSpawndMonsterHP = spawn.lastHp;
  const bool isSwapped = !duel && !own;
  readList(isSwapped ? extras.theirCounts : spawn.counts, monsters->SpawnCountList);
  readList(isSwapped ? spawn.counts : extras.theirCounts, monsters->SpawnCountList_CoopEnemy);
  readList(spawn.times, monsters->SpawnMonsterTime);
  monsters->SpawnCount = spawn.count;
  monsters->iSpawnStackCount_me = own ? counters.owedMe : counters.owedYou;
  monsters->fSpawnDealyTime_me = own ? counters.delayMe : counters.delayYou;
  monsters->iSpawnStackCount_you = own ? counters.owedYou : counters.owedMe;
  monsters->fSpawnDealyTime_you = own ? counters.delayYou : counters.delayMe;
  monsters->isRageMode = extras.isRageMode;
  monsters->spreaders[own] = extras.spreaders;
  monsters->spreaders[!own] = extras.theirSpreaders;
}

// The message has the stage, then lives, price and SP of the returning player, then the clocks.
void updateBossTime(const Message& message) {
  const auto live = LiveBattle::running();
  const auto parts = split(message.data, '|');
  if (!live || parts.size() < 5) return;
  const bool own = message.isOwn(), duel = live->mode() == Fight::duel;
  const auto battle = BattleManager::instance;

  const int stageNumber = parseInt(parts[0]), lives = parseInt(parts[1]), price = parseInt(parts[2]),
            sp = parseInt(parts[3]);
  if (stageNumber < 0 || stageNumber > int(stage::reconnect))
    throw std::runtime_error("a battle has no stage " + std::to_string(stageNumber));
  const auto fields = split(parts[4], '#');
  std::span<const std::string_view> rest = fields;
  const auto duelHead = duel ? take<DuelHead>(rest) : DuelHead();
  if (!duel) take<CoopHead>(rest);
  const auto spawn = take<SpawnClock>(rest);
  const auto counters = take<Counters>(rest);
  const auto coopTail = duel ? CoopTail() : take<CoopTail>(rest);
  const auto extras = take<Extras>(rest);

  player& side = *GetPlayerbyBattle(!own);
  if (duel) side.hp = lives;
  side.sp_button = price;
  side.sp_mysp = sp;
  restoreSpawning(spawn, counters, extras, own, duel);
  battle->isFirstBoss = spawn.wave == 1;
  battle->nextBosskind = counters.boss;
  battle->nextBosskind2 = extras.secondBoss;
  battle->WaveTime = extras.stageTime;
  battle->initwaveCount = extras.stages;
  live->settingtimeflag = true;
  live->WaveTime = duelHead.secondsLeft;
  live->bosstimecheck = duelHead.isCountingDown;
  if (const auto pvp = Battle_pvp::instance; duel) {
    pvp->monsterHpSum = own ? extras.bossHp : extras.theirBossHp;
    pvp->monsterHpSum_Enemy = own ? extras.theirBossHp : extras.bossHp;
  }
  live->needBossSelect = coopTail.needBossSelect;
  live->resumeStage(stage(stageNumber));
  battle->pause();  // pauses until both players can continue
}

using GameManager::BT_battle;
const GameManager::MessagesAtOnce atOnce{
    {BT_battle::settingtimePVP, [](const Message& message) { setClock(Fight::duel, message); }},
    {BT_battle::settingtimeMulti, [](const Message& message) { setClock(Fight::coop, message); }}};
const GameManager::MessagesOnlyAtOnce onlyAtOnce{{BT_battle::initwavedata, initwavedata},
                                                 {BT_battle::updateBossTime, updateBossTime}};

}  // namespace

std::string monstergenerate::TimeStream() const {
  return record::write(
      SpawnClock{StartSpawnTime, SpawnTotalCount, SpawnTotalCountPlayer, SpawnTotalCountEnemy, WaveDefaultHP, WaveCount,
                 WaveTime, LastSpawndMonsterHP, listOf(SpawnCountList, 8), listOf(SpawnMonsterTime, 3), SpawnCount},
      '#');
}

std::string snapshot::stageText() {
  const auto live = LiveBattle::running();
  const auto battle = BattleManager::instance;
  const auto monsters = monstergenerate::instance;
  const player& other = *GetPlayerbyBattle(false);
  const bool duel = live->mode() == Fight::duel;
  const auto fields = [](auto record) { return record::write(record, '#'); };
  std::string clock = duel ? fields(DuelHead{live->WaveTime, live->bosstimecheck})
                           : fields(CoopHead{monsters->WaveCount, !live->hasReported, live->stagetype == stage::bosstime});
  clock += "#" + monsters->TimeStream() + "#" +
           fields(Counters{battle->nextBosskind, monsters->iSpawnStackCount_me, monsters->fSpawnDealyTime_me,
                           monsters->iSpawnStackCount_you, monsters->fSpawnDealyTime_you, battle->TotalTime});
  if (!duel) clock += "#" + fields(CoopTail{live->needBossSelect});
  clock += "#" + fields(Extras{battle->nextBosskind2, monsters->isRageMode, listOf(monsters->SpawnCountList_CoopEnemy, 8),
                               battle->WaveTime, battle->initwaveCount, duel ? Battle_pvp::instance->monsterHpSum : 0,
                               duel ? Battle_pvp::instance->monsterHpSum_Enemy : 0, monsters->spreaders[true],
                               monsters->spreaders[false]});
  return formatText("{0}^{1}^{2}^{3}^{4}", live->stagetype, duel ? other.hp : 1, other.sp_button, other.sp_mysp, clock);
}

void LiveBattle::resumeStage(stage_type type) {
  const auto battle = BattleManager::instance;
  const int wave = monstergenerate::instance->WaveCount;
  stagetype = type;
  hasReported = !isFighting();  // only the other machine finishes a preparation that has begun
  bosstimecheck |= type == stage_type::startwave;
  const Node banner = screen().find("BossSelectFX");
  const bool names = type == stage_type::normal || (mode() == Fight::coop && !needBossSelect);
  banner.show(names && battle->nextBosskind > 0);
  showNextBosses(std::max(battle->nextBosskind, 1), monstergenerate::instance->isRageMode ? battle->nextBosskind2 : 0);
  if (mode() == Fight::duel) {
    banner.text("Round", formatText(TextManager::GetString("UI_Battle_Round"), wave));
    banner.show("Time");
    battle->WaveRedCount = std::clamp(int(WaveTime), 0, 10);  // the countdown's last seconds flash
  } else {
    banner.text("Label", formatText(TextManager::GetString("PB_PUNITIVERESULT_STAGE"), wave));
    banner.show("Label");
    showKeys(wave);
  }
  updateDeckDiceinfo();
  UpdateDeckDicePowerUpState();
}
