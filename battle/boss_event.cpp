#include "battle/boss_event.h"

#include "engine/date.h"
#include "engine/format.h"
#include "net/central_manager.h"
#include "ui/requests.h"

void ProcessButton::CheckEventMonster(std::string_view monsterID) {
  const auto fields = split(GameManager::session->BossEventInfo, '#');
  if (fields.size() < 13) return;
  const auto from = readDate(fields[1]), until = readDate(fields[2]);
  const int64_t now = GameManager::GetDatetimeNow();
  if (!from || !until || now < *from || now > *until) return;
  const auto hunted = split(fields[6], '&');
  if (std::ranges::find(hunted, monsterID) != hunted.end()) sendtotalpacket(Totalpacket_type::addBossMonster, monsterID);
}
