// Masteries: bonuses that cost points. Combat power and VIP levels earn these points.
#include "wire/mastery.h"
#include "engine/format.h"
#include "server/standing.h"

namespace server {
namespace {

constexpr int perLine = 3;

int64_t pointsLeft(const Account& account, const Content& content) {
  return wire::masteryPoints(content, account[Number::highCombatPower], account[Number::vip]) -
         wire::masteryPointsSpent(account[Text::MasteryData]);
}

void spend(Request& request) {
  const Content& content = request.world.content;
  const int line = request.number(1, 0, content.rows(Table::MasteryTemplate) / perLine - 1),
            place = request.number(2, 0, perLine - 1);
  const int row = line * perLine + place + 1;
  if (criticalDamage(request.account) < content.number(MasteryTemplate_::OpenCriDmg, row))
    refuse("PB_MASTERY_NOTENOUGH_LIMITECRI");
  std::string& masteries = request.account[Text::MasteryData];
  std::string points = item(masteries, size_t(line));
  const auto spent = split(points, '&');
  const std::string number = std::to_string(place);
  if (std::ranges::count(spent, std::string_view(number)) >= content.number(MasteryTemplate_::MaxPoint, row) ||
      pointsLeft(request.account, content) < 1)
    refuse("PB_MASTERY_NOPOINT");
  addItem(points, '&', number);
  // Otherwise, setItem() would fill earlier lines with "0", which is a spent point.
  while (std::ranges::count(masteries, '#') < line) masteries += '#';
  setItem(masteries, size_t(line), points);
}

void processMastery(Request& request) {
  if (request.number(0, 0, 1) == 0) spend(request);
  else request.account[Text::MasteryData].clear();
  request.reply(0);
}

const Answers answers{{PACKETTYPE::PT_ProcessMastery, processMastery}};

}  // namespace
}  // namespace server
