#include "pace.h"

#include "engine/format.h"

namespace server {
namespace {

constexpr const char* note = "fight";  // when it began, on the steady clock

// Until the last of its monsters has come. A duel's waves have their time instead.
int64_t shortestWave(const Content& content, Fight fight) {
  const int row = int(fight);
  const int64_t monsters =
      parseLong("0" + item(content.cell("MonsterGeneratorTemplate", row, "WaveSpawnGeneralMonsterCount"), 0));
  if (monsters == 0) return content.number("MonsterGeneratorTemplate", row, "DefaultWaveTime");
  int kind = 1;
  while (kind < content.rows("MonsterTemplate") && content.number("MonsterTemplate", kind, "MonsterGroup") != row) ++kind;
  return (monsters - 1) * content.number("MonsterTemplate", kind, "MaxNextSpawnDecreaseTime");
}

}  // namespace

void beginFight(Request& request) { request.account.notes[note] = std::to_string(request.world.steady()); }

int wavesFought(Request& request, Fight fight, int reached) {
  const int64_t now = request.world.steady(), began = readLong(request.account.note(note)).value_or(0);
  beginFight(request);
  // An earlier now: the machine has started anew.
  return wavesFought(request.world.content, fight, reached, began <= now ? now - began : now);
}

int wavesFought(const Content& content, Fight fight, int reached, int64_t ms) {
  const int64_t over = ms / std::max<int64_t>(shortestWave(content, fight), 1);
  return over < 1 ? 0 : int(std::min<int64_t>(reached, over + 1));
}

}  // namespace server
