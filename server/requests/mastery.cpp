// Mastery: points that combat power earns, spent on bonuses.
#include "engine/format.h"
#include "server/standing.h"

namespace server {
namespace {

constexpr int perLine = 3;

int64_t pointsLeft(const Request& request) {
  const Content& content = request.world.content;
  int64_t points = 0;
  for (int row = 1; row <= content.rows(Table::MasteryPointTemplate); ++row)
    points += request.account[Number::highCombatPower] >= content.number(MasteryPointTemplate_::NeedCombatPower, row);
  if (const int64_t vip = request.account[Number::vip]) points += content.number(vip_::BenefitValue7, int(vip));
  for (const auto line : split(request.account[Text::MasteryData], '#'))
    if (!line.empty()) points -= std::ranges::count(line, '&') + 1;
  return points;
}

void spend(Request& request) {
  const Content& content = request.world.content;
  const int line = request.number(1, 0, content.rows(Table::MasteryTemplate) / perLine - 1),
            place = request.number(2, 0, perLine - 1);
  const int row = line * perLine + place + 1;
  if (criticalDamage(request.account) < content.number(MasteryTemplate_::OpenCriDmg, row))
    refuse("PB_MASTERY_NOTENOUGH_LIMITECRI");
  std::string points = item(request.account[Text::MasteryData], size_t(line));
  const auto spent = split(points, '&');
  const std::string number = std::to_string(place);
  if (std::ranges::count(spent, std::string_view(number)) >= content.number(MasteryTemplate_::MaxPoint, row) ||
      pointsLeft(request) < 1)
    refuse("PB_MASTERY_NOPOINT");
  addItem(points, '&', number);
  setItem(request.account[Text::MasteryData], size_t(line), points);
}

void ProcessMastery(Request& request) {
  if (request.number(0, 0, 1) == 0) spend(request);
  else request.account[Text::MasteryData].clear();
  request.reply(0);
}

const Answers answers{{PACKETTYPE::PT_ProcessMastery, ProcessMastery}};

}  // namespace
}  // namespace server
