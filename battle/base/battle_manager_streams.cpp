// Random numbers that are the same on both machines.
#include "battle/base/battle_manager.h"
#include "battle/base/explain.h"
#include "engine/clock.h"
#include "engine/date.h"
#include "engine/format.h"

namespace {
constexpr int streamCount = int(eRandomSeed::max), streamsPerSide = int(eRandomSeed::enemyDice1);

Random makeStream(int seed) { return Random(uint64_t(uint32_t(seed))); }

std::string streamName(int slot) {
  static constexpr const char* names[] = {"randomTargetObj", "criticalRate", "RuneSpawnPosition",
                                          "SummonPosition",  "pvpBossHp",    "bossSelect"};
  if (slot >= 2 * streamsPerSide) return slot == int(eRandomSeed::globalSeed) ? "globalSeed" : "SpecialSkill";
  const bool mine = slot < streamsPerSide;
  const int index = slot % streamsPerSide;
  if (index >= 30) return names[index - 30] + std::string(mine ? "" : "Enemy");
  return (mine ? "my" : "enemy") + std::string(index < 15 ? "Dice" : "MissileCritical") + std::to_string(index % 15 + 1);
}

}  // namespace

std::string BattleManager::newSeed() {
  std::string text;
  for (int i = 0; i < streamCount; ++i) addItem(text, '#', visualRandom.range(0, 10000));
  return text;
}

// The second machine swaps the seeds of the two sides: my third die here is the opponent's third die there.
void BattleManager::settingseed(std::string_view seed, std::string_view mySeedNum) {
  const auto seeds = split(seed, '#');
  if (seeds.size() < size_t(streamCount))
    throw std::runtime_error("a battle needs a seed of " + std::to_string(streamCount) + " numbers");
  std::vector<Random> newStreams;
  for (int slot = 0; slot < streamCount; ++slot) {
    const bool shared = slot >= 2 * streamsPerSide;
    const int seedIndex = mySeedNum == "1" || shared ? slot : (slot + streamsPerSide) % (2 * streamsPerSide);
    newStreams.push_back(makeStream(parseInt(seeds[size_t(seedIndex)])));
  }
  streams_ = std::move(newStreams);
  counts_.assign(size_t(streamCount), 0);
  log_Packet.clear();
  mySeedNumber = mySeedNum;
}

void BattleManager::reseed(int slot, int seed) { streams_.at(size_t(slot)) = makeStream(seed); }

int BattleManager::getrandomnumber(int slot, int min, int max) {
  const int value = streams_.at(size_t(slot)).range(min, max);
  ++counts_[size_t(slot)];
  if (GameManager::IsLogDebuggingMode) logDraw(slot, value);
  return value;
}

void BattleManager::logDraw(int slot, int value) {
  constexpr size_t maxEntries = 1000;
  int drawIndex = -1;
  for (const int count : counts_) drawIndex += count;
  log_Packet.push_back(formatText("[{0}]{1}| Random ID : {2} - {3} RandValue : {4}", drawIndex,
                                  formatDate(Clock::deviceDate(), "yyyy-MM-dd HH:mm:ss | "), streamName(slot),
                                  counts_[size_t(slot)], value));
  if (log_Packet.size() > maxEntries) log_Packet.pop_front();
}

int BattleManager::getrandomnumber_bydeck(int slot) { return streams_.at(size_t(slot)).range(0, 5); }

std::vector<int> BattleManager::GetRandomInt(int slot, int length, int min, int max) {
  if (length > max - min) throw std::runtime_error("a range is too small for so many different numbers");
  std::vector<int> values;
  while (int(values.size()) < length) {
    const int value = getrandomnumber(slot, min, max);
    if (std::ranges::find(values, value) == values.end()) values.push_back(value);
  }
  return values;
}
