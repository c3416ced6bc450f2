// Debug mode: reports slow battles to the server, and shows monsters, tiles and the latest random draws in a window.
#include "battle/base/explain.h"
#include "battle/base/object_pool.h"
#include "battle/board/player.h"
#include "battle/enemies/monstergenerate.h"
#include "engine/clock.h"
#include "engine/date.h"
#include "engine/loop.h"
#include "engine/state.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "wire/requests.h"

namespace {

struct FrameCheckInfo {
  int iActiveCount = 0, iDisableCount = 0;
};

struct State {
  Node DebugLogObj;
  std::chrono::steady_clock::time_point sampled;
  int64_t frames = 0;  // drawn until the last sample
  int sent = 0;
  std::vector<FrameCheckInfo> DownObjectActiveCountList;  // samples from slow moments
  int CheckFrameInfoLog_WaveCallCount = 0, PrevWave = 1;
};
PerRun<State> s;

FrameCheckInfo countPooled() {
  FrameCheckInfo all;
  const auto count = [&](bool active) { ++(active ? all.iActiveCount : all.iDisableCount); };
  const auto pools = ObjectPoolManager::instance;
  for (const Node effect : pools->effects()) count(effect.shown());
  for (const Node kind : pools->MissilePoolObject.children())
    for (const Node missile : kind.children()) count(missile.shown());
  for (const auto& monster : monstergenerate::instance->monsterPool(true)) count(monster->isfield);
  return all;
}

void sendtotalpacketBattleLog(const std::string& log, float fps) {
  const DateParts now = dateParts(Clock::deviceDate());
  const std::string head =
      formatText("[{0}] Client Time : {1}h {2}m {3}.{4}s : (TotalTime : {5:F4}), FPS : {6} Frame Count : {7}\n", ++s->sent,
                 now.hour, now.minute, now.second, now.millisecond, BattleManager::instance->TotalTime, fps, Clock::ticks());
  ProcessButton::sendInBackground(wire::Totalpacket_type::BattleDebugLog, head + log + "\n");
}

void CheckFrameInfoLog(float fps) {
  const FrameCheckInfo now = countPooled();
  auto& slow = s->DownObjectActiveCountList;
  slow.push_back(now);
  float active = 0, inactive = 0;
  for (const FrameCheckInfo& sample : slow) {
    active += float(sample.iActiveCount) / float(slow.size());
    inactive += float(sample.iDisableCount) / float(slow.size());
  }
  const auto monsters = monstergenerate::instance;
  const int wave = monsters->WaveCount;
  const size_t mine = monsters->targets(true).size(), theirs = monsters->targets(false).size();
  s->CheckFrameInfoLog_WaveCallCount = wave == s->PrevWave ? s->CheckFrameInfoLog_WaveCallCount + 1 : 1;
  s->PrevWave = wave;
  sendtotalpacketBattleLog(
      formatText(" === CheckFrameInfoLog === \n Current FPS : {0:N2} \n Current Object Info : {1} / {2} / {3} \n", fps,
                 now.iActiveCount, now.iDisableCount, now.iActiveCount + now.iDisableCount) +
          formatText(" FrameDown Object Info : {0:N2} / {1:N2} \n Current Wave : {2}\n MonsterCount : {3} / {4} / {5}\n",
                     active, inactive, wave, mine, theirs, mine + theirs) +
          formatText("CheckFrameInfoLog_WaveCallCount : {0}\n\n", s->CheckFrameInfoLog_WaveCallCount),
      fps);
}

std::string monsterInfo(bool isme) {
  std::string text = formatText("\n==== {0} Monster List info ====\n", isme ? "User" : "Enemy");
  for (const auto& monster : monstergenerate::instance->monsterPool(isme))
    text += formatText("{0} : {1}/{2} , {3:N2} , {4}\n", monster->indexid, monster->hp, monster->hp_max, monster->totalwork,
                       monster->isfield);
  return text;
}

std::string tileInfo(bool isme) {
  const auto side = GetPlayerbyBattle(isme);
  if (!side) return "";
  std::string text = formatText("\n==== {0} Damage info ====\n", isme ? "User" : "Enemy");
  int64_t fired = 0, landed = 0;
  for (int tile = 0; tile < board::tiles; ++tile) {
    const auto& data = side->dpsData[size_t(tile)];
    text += formatText("{0} : (1) : {1}, (2) : {2}, (3) {3}, (4) : {4}\n", tile, data.iCharacter_Dps, data.iDps,
                       data.iCharacter_WaveTotalStackDamage, data.iWaveTotalStackDamage);
    fired += data.iCharacter_WaveTotalStackDamage;
    landed += data.iWaveTotalStackDamage;
  }
  return text + formatText("{0}, Total : {1}\n", fired, landed);
}

std::string lastDraws() {
  constexpr size_t shown = 12;
  const auto& log = BattleManager::instance->log_Packet;
  std::string text = "\n";
  for (size_t i = log.size() - std::min(log.size(), shown); i < log.size(); ++i) text += log[i] + "\n";
  return text;
}

// Shows each monster's HP and serial number instead of its gauge.
void labelMonsters() {
  for (const bool isme : {true, false})
    for (const auto& monster : monstergenerate::instance->monsterPool(isme)) {
      if (!monster || !monster->isfield) continue;
      const Node body = monster.node();
      for (const auto& [label, value] : {std::pair{"HP", monster->hp}, {"index", int64_t(monster->indexid)}}) {
        body.show(label);
        body.text(label, std::to_string(value));
      }
      for (const char* gauge : {"GageBase", "BossGageBase"}) body.show(gauge, false);
    }
}

void sample() {
  if (!GameManager::IsLogDebuggingMode || !BattleMode::current || !ObjectPoolManager::instance) return;
  labelMonsters();
  constexpr float interval = 0.5f, minFps = 20;
  const auto now = std::chrono::steady_clock::now();
  const float seconds = std::chrono::duration<float>(now - s->sampled).count();
  if (seconds < interval) return;
  const float fps = float(Loop::frames - std::exchange(s->frames, Loop::frames)) / seconds;
  s->sampled = now;
  if (fps > 0 && fps < minFps) CheckFrameInfoLog(fps);
  if (!s->DebugLogObj) s->DebugLogObj = ProcessButton::GetPrefabs("TextLog/InfoLog");
  s->DebugLogObj.show();
  s->DebugLogObj.text("Text", monsterInfo(true) + monsterInfo(false) + tileInfo(true) + tileInfo(false) + lastDraws());
}

const bool samples = (Loop::onTickEnd(sample), true);

}  // namespace
