#include "server/history.h"

#include "engine/format.h"
#include "server/standing.h"
#include "wire/nickname.h"

namespace server {
namespace {

constexpr const char* note = "history";

void GetBattleRecord(Request& request) {
  request.show(BT_::recordinfos, "1");
  const std::string battles = request.account.note(note);
  for (const auto battle : split(battles, ';'))
    if (!battle.empty()) request.show(BT_::recordinfos, "2", std::string(battle));
  request.show(BT_::recordinfos, "3");
}

const Answers answers{{Totalpacket_type::GetBattleRecord, GetBattleRecord}};

}  // namespace

std::string addToHistory(Request& request, const char* kind, bool lost, std::string_view other, int64_t pointsOrWave) {
  constexpr size_t limit = 20;
  const auto fields = split(other, '#');
  if (fields.size() < 4 || other.find_first_of(";=^") != other.npos || wire::nameWidth(fields[0]) > wire::maxNameWidth ||
      request.world.content.forbids(fields[0]) || !isDeck(request.world.content, fields[3]))
    return "";  // not worth refusing the whole request
  const std::string grade = std::to_string(classAt(request.world.content, readLong(fields[1]).value_or(0)));
  std::string& battles = request.account.notes[note];
  const std::string battle = std::string(kind) + (lost ? "#1#" : "#0#") + std::string(fields[0]) + "##" + grade + "#" +
                             grade + "#" + std::string(fields[3]) + "#" + std::to_string(pointsOrWave);
  battles = battle + ";" + battles;
  const auto all = split(battles, ';');
  if (all.size() > limit) battles.resize(size_t(all[limit].data() - battles.data()));
  return battle;
}

}  // namespace server
