#include "pace.h"

#include "engine/format.h"

namespace server {
namespace {

constexpr const char* note = "fight";  // when it began, on the steady clock

// How long each wave takes until the last of its monsters has come, in ms. A duel's waves have their time instead.
struct Waves {
  int64_t start, monsters, interval, faster, fastest;

  Waves(const Content& content, Fight fight) {
    constexpr const char *waves = "MonsterGeneratorTemplate", *kinds = "MonsterTemplate";
    const int row = int(fight);
    start = content.number(waves, row, "StartSpawnMonsterTime");
    monsters = readLong(item(content.cell(waves, row, "WaveSpawnGeneralMonsterCount"), 0)).value_or(0);
    if (monsters == 0) start += content.number(waves, row, "DefaultWaveTime");
    const int kind = content.rowWhere(kinds, [&](int kind) { return content.number(kinds, kind, "MonsterGroup") == row; });
    interval = content.number(kinds, kind, "Spawn_Interval_Second");
    faster = content.number(kinds, kind, "NextSpawnDecreaseTime");
    fastest = content.number(kinds, kind, "MaxNextSpawnDecreaseTime");
  }
  int64_t length(int wave) const {
    return start + std::max<int64_t>(monsters - 1, 0) * std::max(interval - (wave - 1) * faster, fastest);
  }
};

}  // namespace

void beginFight(Request& request) { request.account.notes[note] = std::to_string(request.world.steady()); }

int wavesFought(Request& request, Fight fight, int reached) {
  const int64_t now = request.world.steady(), began = readLong(request.account.note(note)).value_or(0);
  beginFight(request);
  // An earlier now: the machine has started anew.
  return wavesFought(request.world.content, fight, reached, began <= now ? now - began : now);
}

int wavesFought(const Content& content, Fight fight, int reached, int64_t ms) {
  const Waves waves(content, fight);
  if (ms < waves.length(1)) return 0;
  int wave = 1;
  while (wave < reached && (ms -= waves.length(wave)) >= 0) ++wave;
  return wave;
}

}  // namespace server
