#include "pace.h"

#include "account.h"
#include "engine/format.h"

namespace server {
namespace {

constexpr const char* kinds = "MonsterTemplate";

struct Interval {  // between two monsters of a kind, in ms
  int64_t first, faster, fastest;

  Interval(const Content& content, int kind)
      : first(content.number(kinds, kind, "Spawn_Interval_Second")),
        faster(content.number(kinds, kind, "NextSpawnDecreaseTime")),
        fastest(content.number(kinds, kind, "MaxNextSpawnDecreaseTime")) {}
  int64_t in(int wave) const { return std::max(first - (wave - 1) * faster, fastest); }
};

// How long each wave takes until the last of its monsters has come, in ms. A duel's waves have their time instead.
struct Waves {
  int64_t start, monsters;
  Interval interval;

  Waves(const Content& content, Fight fight)
      : interval(content, content.rowWhere(
                              kinds, [&](int kind) { return content.number(kinds, kind, "MonsterGroup") == int(fight); })) {
    constexpr const char* waves = "MonsterGeneratorTemplate";
    const int row = int(fight);
    start = content.number(waves, row, "StartSpawnMonsterTime");
    monsters = readLong(item(content.cell(waves, row, "WaveSpawnGeneralMonsterCount"), 0)).value_or(0);
    if (monsters == 0) start += content.number(waves, row, "DefaultWaveTime");
  }
  int64_t length(int wave) const { return start + std::max<int64_t>(monsters - 1, 0) * interval.in(wave); }
};

}  // namespace

int wavesFought(const Content& content, Fight fight, int reached, int64_t ms) {
  const Waves waves(content, fight);
  if (ms < waves.length(1)) return 0;
  int wave = 1;
  while (wave < reached && (ms -= waves.length(wave)) >= 0) ++wave;
  return wave;
}

int64_t mostMonsters(const Content& content, Fight fight, int wave, int64_t ms) {
  constexpr int64_t uncounted = 10;  // bosses, their helpers, and gifts of merged dice
  constexpr const char* balance = "WaveBalance";
  int64_t most = uncounted;
  const auto add = [&](int64_t interval) { most += interval > 0 ? ms / interval + 1 : 0; };
  for (int kind = 1; kind <= content.rows(kinds); ++kind)
    if (content.number(kinds, kind, "MonsterGroup") == int(fight)) add(Interval(content, kind).in(wave));
  add(content.number(balance, std::min(wave, content.rows(balance)), "MonsterSpawnDelayTime"));
  return most;
}

}  // namespace server
