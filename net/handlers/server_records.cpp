// Records that tell where the servers are and what time it is.
#include "engine/clock.h"
#include "engine/date.h"
#include "net/answers.h"
#include "net/central_manager.h"

namespace GameManager {
namespace {

// Whoever waits for an address goes on when it has come (KzNetworkHelper::ip).
void SetTCPIP(const Record& record) {
  if (record.key == "0") KzNetworkHelper::SetBattleServerIP(record.data);
  if (record.key == "1") KzNetworkHelper::SetChatServerIP(record.data);
  if (record.key == "2") KzNetworkHelper::SetMatchServerIP(record.data);
}

void setDateTimeDiff(const Record& record) {
  const int64_t local = Clock::device() / secondMs;
  session->DiffTime = record.data.empty() ? 0 : int(parseDate(record.data) / secondMs - local);
}

const Records records{{BT_::SetTCPIP, SetTCPIP}, {BT_::setDateTimeDiff, setDateTimeDiff}};

}  // namespace
}  // namespace GameManager
