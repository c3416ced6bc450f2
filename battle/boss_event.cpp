#include "battle/boss_event.h"

#include "engine/date.h"
#include "engine/format.h"
#include "net/account_load.h"
#include "net/network_manager.h"
#include "net/server_clock.h"
#include "ui/requests.h"
#include "wire/requests.h"

namespace ProcessButton {

const GameManager::AccountParts parts{
    {GameManager::AccountPart::bossEvent, [](std::string_view text) { BossEventInfo = std::string(text); }}};
const NetworkManager::SurvivesRestart kills{Totalpacket_type::addBossMonster};

std::optional<BossEvent> bossEvent() {
  enum Field { start = 1, end, picture = 5, monsters, goals, count = 13 };
  const auto fields = split(*BossEventInfo, '#');
  if (fields.size() < Field::count) return {};
  const auto from = readDate(fields[Field::start]), until = readDate(fields[Field::end]);
  const int64_t now = GameManager::GetDatetimeNow();
  if (!from || !until || now < *from || now > *until) return {};
  BossEvent event{.end = *until, .picture = std::string(fields[Field::picture])};
  for (const auto monster : split(fields[Field::monsters], '&'))
    if (!monster.empty()) event.monsters.push_back(parseInt(monster));
  for (size_t i = 0; i < event.goals.size(); ++i) {
    const auto killsNeeded = fields[Field::goals + 2 * i], reward = fields[Field::goals + 2 * i + 1];
    const auto goods = split(reward, '&');
    if (!killsNeeded.empty() && goods.size() > 1)
      event.goals[i] = {parseInt(killsNeeded), {wire::goodsType(parseInt(goods[0])), parseLong(goods[1])}};
  }
  return event;
}

void CheckEventMonster(int monster) {
  const auto event = bossEvent();
  if (event && std::ranges::count(event->monsters, monster) > 0)
    sendInBackground(Totalpacket_type::addBossMonster, monster);  // without interrupting the battle
}

}  // namespace ProcessButton
