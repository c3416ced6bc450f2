#include "battles.h"

#include <sys/wait.h>
#include <unistd.h>

#include <iostream>
#include <numeric>

#include "engine/format.h"

namespace {

constexpr int maxSeconds = 30 * 60;

std::array<float, 5> damageOf(const player& side) {
  std::array<float, 5> damage{};
  for (size_t slot = 0; slot < 5; ++slot) {
    const auto& sources = side.deck_character[slot]->totalDamage;
    damage[slot] = float(std::accumulate(sources.begin(), sources.end(), int64_t(0)));
  }
  return damage;
}

}  // namespace

Outcome fight(LocalBattles& field, int match, const std::function<void(Battle_single&)>& prepare) {
  field.requests.clear();
  GameManager::bUserAIMode = true;
  LocalBattles::begin(BattleManager::battletype::single, uint64_t(match));
  const auto battle = Battle_single::instance;
  prepare(*battle);
  for (int tick = 0; tick < maxSeconds * 60 && !battle->resultobj; ++tick) Loop::tick();
  Outcome outcome{
      .match = match, .seconds = int(BattleManager::instance->TotalTime), .waves = monstergenerate::instance->WaveCount};
  if (const auto reported = field.sent(wire::Totalpacket_type::BattleReward); !reported.empty())
    outcome.winner = split(reported.back(), ',')[1].starts_with("0") ? 0 : 1;
  for (const bool isme : {true, false})
    for (const auto& die : GetPlayerbyBattle(isme)->dice()) outcome.stars = std::max(outcome.stars, die->stargrade);
  outcome.damage = {damageOf(*battle->my_player_me), damageOf(*battle->my_player_you)};
  field.close();
  field.open();  // for the next battle
  return outcome;
}

// Each process plays its share, and writes the outcomes into a common pipe.
std::vector<Outcome> playAll(int processes, int jobs, const std::function<void(int, const Done&)>& play) {
  static_assert(sizeof(Outcome) <= 512, "larger writes to a pipe may be split");
  int ends[2];
  if (pipe(ends) != 0) throw std::runtime_error("can't create a pipe");
  for (int worker = 0; worker < processes; ++worker) {
    if (fork() != 0) continue;
    logs::setSink([](logs::Level level, std::string_view text) {
      if (level == logs::Level::error) std::cerr << text << '\n';
    });
    const Done done = [&](const Outcome& outcome) {
      if (write(ends[1], &outcome, sizeof outcome) != sizeof outcome) _exit(1);
    };
    for (int job = worker; job < jobs; job += processes) play(job, done);
    _exit(0);
  }
  close(ends[1]);
  std::vector<Outcome> all;
  for (Outcome outcome; read(ends[0], &outcome, sizeof outcome) == sizeof outcome;) all.push_back(outcome);
  while (wait(nullptr) > 0) {
  }
  return all;
}
