#include "wave_limits.h"

#include "account.h"
#include "engine/format.h"

namespace server {
namespace {

struct Interval {  // milliseconds between two monsters of a kind; it gets shorter with each wave
  int64_t first, decrease, min;

  Interval(const Content& content, int kind)
      : first(content.number(monsterTemplate_::Spawn_Interval_Second, kind)),
        decrease(content.number(monsterTemplate_::NextSpawnDecreaseTime, kind)),
        min(content.number(monsterTemplate_::MaxNextSpawnDecreaseTime, kind)) {}
  int64_t in(int wave) const { return std::max(first - (wave - 1) * decrease, min); }
};

// The lengths of waves, in milliseconds. Waves of a duel have a fixed length. The others last at least until their last
// monster has appeared.
struct Waves {
  int64_t start, monsters;
  Interval interval;

  Waves(const Content& content, Fight fight)
      : interval(content, content.rowWhere(Table::MonsterTemplate, [&](int kind) {
          return content.number(monsterTemplate_::MonsterGroup, kind) == int(fight);
        })) {
    const int row = int(fight);
    start = content.number(monsterGeneratorTemplate_::StartSpawnMonsterTime, row);
    monsters = readLong(item(content.cell(monsterGeneratorTemplate_::WaveSpawnGeneralMonsterCount, row), 0)).value_or(0);
    if (monsters == 0) start += content.number(monsterGeneratorTemplate_::DefaultWaveTime, row);
  }
  int64_t length(int wave) const { return start + std::max<int64_t>(monsters - 1, 0) * interval.in(wave); }
};

}  // namespace

int possibleWaves(const Content& content, Fight fight, int reached, int64_t ms) {
  const Waves waves(content, fight);
  if (ms < waves.length(1)) return 0;
  int wave = 1;
  while (wave < reached && (ms -= waves.length(wave)) >= 0) ++wave;
  return wave;
}

int64_t maxMonsters(const Content& content, Fight fight, int wave, int64_t ms) {
  constexpr int64_t uncounted = 10;  // bosses, their helpers, and gifts from merged dice
  int64_t limit = uncounted;
  const auto add = [&](int64_t interval) { limit += interval > 0 ? ms / interval + 1 : 0; };
  for (int kind = 1; kind <= content.rows(Table::MonsterTemplate); ++kind)
    if (content.number(monsterTemplate_::MonsterGroup, kind) == int(fight)) add(Interval(content, kind).in(wave));
  add(content.number(WaveBalance_::MonsterSpawnDelayTime, std::min(wave, content.rows(Table::WaveBalance))));
  return limit;
}

}  // namespace server
