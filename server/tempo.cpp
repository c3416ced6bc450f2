#include "tempo.h"

#include "engine/format.h"

namespace server {

constexpr int64_t longestWay = 2000;  // ms; a report that comes so soon after a pause may have been sent before it

void Tempo::enter(double start) {
  stageStart = start;
  entered = clock.ran();
  for (Machine& machine : machines) {
    machine.lag.reset();
    machine.base.reset();
    machine.waited = 0;
  }
}

void Tempo::goOn() { wentOn = steady(); }

void Tempo::ask(int machine) {
  Machine& self = machines.at(size_t(machine));
  self.asked = steady();
  ++self.unanswered;
}

// After a network outage, many answers arrive at once. Only the last one counts.
void Tempo::answer(int machine) {
  Machine& self = machines.at(size_t(machine));
  if (self.unanswered == 0 || --self.unanswered > 0) return;
  const int64_t took = steady() - self.asked;
  if (took < longestWay) self.way = std::min(self.way.value_or(took), took);
}

void Tempo::reconnect(int machine) { machines.at(size_t(machine)) = {}; }

// Ignores reports that the network has delayed, and those that arrive in a bunch behind them.
double Tempo::report(int machine, double told, bool alone, bool leadsClock) {
  constexpr double tolerance = 0.4;  // seconds that the players may be apart
  constexpr double hiccup = 0.1;     // seconds; smaller delays are normal
  constexpr double longestWait = 3;  // seconds in a row
  constexpr double mostWaits = 15;   // seconds in a stage: a game that hardly moves can't hold up the other one
  Machine& self = machines.at(size_t(machine));
  const int64_t now = steady(), since = now - std::exchange(self.reported, now);
  self.lag.reset();
  if (since < 250 || since > 800 || !clock.runs() || now < wentOn + longestWay || !self.way) return 0;

  const double late = clock.seconds() - stageStart - told;
  if (!(told >= -1 && told < double(clock.ran() - entered) / 1000 + 1)) return 0;  // no game can have played for so long
  self.lag = late - double(*self.way) / 1000;
  // In boss time, only changes since the first report move the clock.
  if (!self.base) self.base = leadsClock ? 0 : *self.lag;
  const Machine& peer = alone ? self : machines[size_t(!machine)];
  if (!peer.lag) return 0;
  const double ahead = std::min({*peer.lag - *self.lag, longestWait, mostWaits - self.waited});
  const bool waits = ahead > tolerance && now > self.waitsUntil;
  if (waits) {
    self.waitsUntil = now + int64_t(ahead * 1000) + 600;
    self.waited += ahead;
  }
  const double faster = std::min(*self.lag - *self.base, *peer.lag - *peer.base);
  if ((leadsClock && faster < 0) || faster >= hiccup) {
    const double moved = clock.follow(-faster);
    for (Machine& each : machines)
      if (each.lag) *each.lag += moved;
  }
  return waits ? ahead : 0;
}

FieldHealth FieldHealth::read(std::string_view text) {
  const auto parts = split(text, '%');
  if (parts.size() != 2) throw std::runtime_error("no monsters' health");
  FieldHealth field{parseFloat(parts[0])};
  for (const std::string_view monster : split(parts[1], '^')) {
    const auto fields = split(monster, '&');
    field.monsters[{parseBool(fields.at(1)), parseInt(fields[0])}] = parseLong(fields.at(2));
  }
  return field;
}

// Lists the monsters whose health the other game must correct. Each player's own side is authoritative. Small differences
// are ignored, because hits take a moment to reach the other game.
std::string FieldHealth::drifted(const FieldHealth& there) const {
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
