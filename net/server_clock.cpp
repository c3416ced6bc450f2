#include "server_clock.h"

#include "answers.h"
#include "engine/clock.h"
#include "engine/date.h"

namespace GameManager {
namespace {

void setDateTimeDiff(const Record& record) {
  const int64_t local = Clock::deviceDate() / secondMs;
  DiffTime = record.data.empty() ? 0 : int(parseDate(record.data) / secondMs - local);
}
const Records records{{BT_::setDateTimeDiff, setDateTimeDiff}};

}  // namespace

int64_t GetDatetimeNow() { return Clock::deviceDate() + DiffTime * secondMs; }

}  // namespace GameManager
