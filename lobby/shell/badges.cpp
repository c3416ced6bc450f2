#include "badges.h"

#include "core/util.h"
#include "engine/format.h"
#include "engine/preferences.h"
#include "net/answers.h"
#include "net/central_manager.h"

namespace ProcessButton {
namespace {

using GameManager::Record;

void UpdateReddot(const Record& record) {
  (*badges)[RedDot(parseInt(record.key))] = {parseInt(record.data) == 1, record.extra.empty() ? 0 : parseInt(record.extra)};
}

// A notice is new in each of its versions.
void NoticeDot(const Record& record) {
  int unread = 0;
  for (const auto notice : split(record.data, '&')) {
    const auto fields = split(notice, '#');
    unread += fields.size() > 1 && preferences::getText("NoticeSee" + std::string(fields[0]), "0") != fields[1];
  }
  (*badges)[RedDot::notice] = {unread > 0, unread};
}

const GameManager::Records records{{wire::BT_::UpdateReddot, UpdateReddot}, {wire::BT_::NoticeDot, NoticeDot}};

}  // namespace

void ResetInventoryRedDot() {
  const int kinds = int(GameManager::session->newGoodsDatas.size());
  (*badges)[RedDot::inventory] = {kinds > 0, kinds};
}

}  // namespace ProcessButton
