#include "fights.h"

#include "engine/date.h"
#include "wire/record.h"

namespace server {
namespace {

constexpr const char *note = "fights", *lead = "lead of opponents";

std::vector<OpenFight> fightsOf(const Account& account) {
  std::vector<OpenFight> fights;
  const std::string kept = account.note(note);
  for (const auto fight : record::list(kept, '&')) fights.push_back(record::read<OpenFight>(fight, '#'));
  return fights;
}

void store(Account& account, const std::vector<OpenFight>& fights) {
  account.notes[note] = join(fights, '&', [](const OpenFight& fight) { return record::write(fight, '#'); });
}

std::string_view battleIdIn(const Request& request) { return request.text(3); }

}  // namespace

void openFight(Request& request, Fight kind, int64_t detail) {
  constexpr size_t limit = 4, maxIdSize = 40;
  const std::string battleId(battleIdIn(request));
  if (battleId.size() > maxIdSize || battleId.find_first_of("#&") != battleId.npos)
    throw std::runtime_error("an invalid battle id");
  endFight(request, kind);  // in case of a repeated request for the same battle
  auto fights = fightsOf(request.account);
  const int64_t now = request.world.steady();
  for (OpenFight& fight : fights)
    if (fight.nextBegan == 0) fight.nextBegan = now;
  if (fights.size() == limit) {  // spares total wars, whose paid entry stays valid
    const auto oldest = std::ranges::find_if(fights, [](const OpenFight& fight) { return fight.kind != Fight::totalWar; });
    fights.erase(oldest == fights.end() ? fights.begin() : oldest);
  }
  fights.push_back({battleId, kind, detail, request.now / dayMs, now});
  store(request.account, fights);
}

std::optional<OpenFight> endFight(Request& request, Fight kind) {
  auto fights = fightsOf(request.account);
  const auto found = std::ranges::find_if(
      fights, [&](const OpenFight& fight) { return fight.kind == kind && fight.battleId == battleIdIn(request); });
  if (found == fights.end()) return {};
  const OpenFight ended = *found;
  fights.erase(found);
  store(request.account, fights);
  return ended;
}

int64_t fightDuration(const Request& request, const OpenFight& fight) {
  const int64_t end = fight.nextBegan ? fight.nextBegan : request.world.steady();
  return fight.began <= end ? end - fight.began : end;  // the steady clock restarts with the machine
}

int possibleWaves(const Request& request, const OpenFight& fight, int reached) {
  return possibleWaves(request.world.content, fight.kind, reached, fightDuration(request, fight));
}

int opponentsLead(const Account& account) {
  // A beginner's opponents never have stronger decks. The limit for the others lets good players win more often.
  const int limit = account[Number::grade] < 5 ? 0 : 25;
  return std::clamp(readInt(account.note(lead)).value_or(0), -30, limit);
}

void updateOpponentsLead(Account& account, bool lost) {
  account.notes[lead] = std::to_string(opponentsLead(account) + (lost ? -4 : 2));
}

}  // namespace server
