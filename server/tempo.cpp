#include "tempo.h"

#include "engine/format.h"

namespace server {

constexpr int64_t maxRoundTrip = 2000;  // ms; a report that comes so soon after a pause may have been sent before it

void Tempo::enterStage(double start) {
  stageStart = start;
  stageEntered = clock.elapsed();
  for (Machine& machine : machines) {
    machine.lag.reset();
    machine.initialLag.reset();
    machine.totalWait = 0;
  }
}

void Tempo::resume() { resumedAt = steady(); }

void Tempo::pingSent(int machine) {
  Machine& self = machines.at(size_t(machine));
  self.lastPing = steady();
  ++self.pendingPings;
}

// After a network outage, many answers arrive at once. Only the last one counts.
void Tempo::pongReceived(int machine) {
  Machine& self = machines.at(size_t(machine));
  if (self.pendingPings == 0 || --self.pendingPings > 0) return;
  const int64_t took = steady() - self.lastPing;
  if (took < maxRoundTrip) self.roundTrip = std::min(self.roundTrip.value_or(took), took);
}

void Tempo::reconnect(int machine) { machines.at(size_t(machine)) = {}; }

// Ignores reports that the network has delayed, and those that arrive in a bunch behind them.
double Tempo::report(int machine, double playedSeconds, bool alone, bool leadsClock) {
  constexpr double tolerance = 0.4;    // seconds that the players may be apart
  constexpr double minLag = 0.1;       // seconds; smaller delays are normal
  constexpr double maxWait = 3;        // seconds in a row
  constexpr double maxStageWait = 15;  // seconds in a stage: a game that hardly moves can't hold up the other one
  Machine& self = machines.at(size_t(machine));
  const int64_t now = steady(), since = now - std::exchange(self.lastReport, now);
  self.lag.reset();
  if (since < 250 || since > 800 || !clock.isRunning() || now < resumedAt + maxRoundTrip || !self.roundTrip) return 0;

  const double late = clock.seconds() - stageStart - playedSeconds;
  if (!(playedSeconds >= -1 && playedSeconds < double(clock.elapsed() - stageEntered) / 1000 + 1))
    return 0;  // no game can have played for so long
  self.lag = late - double(*self.roundTrip) / 1000;
  // In boss time, only changes since the first report move the clock.
  if (!self.initialLag) self.initialLag = leadsClock ? 0 : *self.lag;
  const Machine& peer = alone ? self : machines[size_t(!machine)];
  if (!peer.lag) return 0;
  const double ahead = std::min({*peer.lag - *self.lag, maxWait, maxStageWait - self.totalWait});
  const bool waits = ahead > tolerance && now > self.waitsUntil;
  if (waits) {
    self.waitsUntil = now + int64_t(ahead * 1000) + 600;
    self.totalWait += ahead;
  }
  const double lagOfFaster = std::min(*self.lag - *self.initialLag, *peer.lag - *peer.initialLag);
  if ((leadsClock && lagOfFaster < 0) || lagOfFaster >= minLag) {
    const double moved = clock.adjust(-lagOfFaster);
    for (Machine& each : machines)
      if (each.lag) *each.lag += moved;
  }
  return waits ? ahead : 0;
}

FieldHealth FieldHealth::read(std::string_view text) {
  const auto parts = split(text, '%');
  if (parts.size() != 2) throw std::runtime_error("invalid health of monsters");
  FieldHealth field{parseFloat(parts[0])};
  for (const std::string_view monster : split(parts[1], '^')) {
    const auto fields = split(monster, '&');
    field.monsters[{parseBool(fields.at(1)), parseInt(fields[0])}] = parseLong(fields.at(2));
  }
  return field;
}

// Lists the monsters whose health the other game must correct. Each player's own side is authoritative. Small differences
// are ignored, because the correction itself is slightly old when it arrives.
std::string FieldHealth::corrections(const FieldHealth& there) const {
  std::string list;
  for (const auto& [monster, health] : monsters) {
    const auto [own, serial] = monster;
    const auto same = there.monsters.find({!own, serial});
    if (own && same != there.monsters.end() && std::abs(same->second - health) > std::max(same->second, health) / 10)
      addItem(list, '^', formatText("{0}&True&{1}", serial, health));
  }
  return list;
}

}  // namespace server
