#include "busy.h"

#include "net/answers.h"
#include "net/network_manager.h"

namespace ProcessButton {
namespace {

void answered(const GameManager::Reply& reply) {
  for (auto* request : {&*isBuying, &*isUpgradeProcessing}) {
    if (*request != wire::Totalpacket_type(reply.number(2))) continue;
    request->reset();
    if (!reply.success) NetworkManager::doubtAccount();  // it was offered here, so something has changed elsewhere
  }
}
const GameManager::Replies replies{answered};

}  // namespace
}  // namespace ProcessButton
