#include "idle.h"

#include "engine/date.h"

namespace wire {

using namespace columns;
using enum systemDataTemplateID_;

IdleGold idleGold(const Tables& tables, const IdleOwner& owner) {
  const auto setting = [&](systemDataTemplateID_ row) {
    return std::pair(tables.number(row, 1) + owner.grade * tables.number(row, 3), owner.hasPass ? tables.number(row, 2) : 0);
  };
  const auto [minutes, more] = setting(autoBattle_Time);
  const auto [gold, moreGold] = setting(autoBattle_Gold);
  int64_t byCastles = 0;
  for (int step = 1; step <= owner.castles; ++step) byCastles += tables.number(castleGold_::addper, step);
  return {.maxTime = (minutes + more) * minuteMs,
          .perMinute = double(gold) / 10000,
          .share = 10000 + moreGold + byCastles,
          .vipBonus = tables.number(vip_::BenefitValue1, int(owner.vip))};
}

int64_t missionTime(const Tables& tables, int mission, int64_t vip) {
  const int64_t reduction = tables.number(vip_::BenefitValue3, int(vip));
  return tables.number(RewardBoardTemplate_::Time, mission) * secondMs * (10000 - reduction) / 10000;
}

}  // namespace wire
