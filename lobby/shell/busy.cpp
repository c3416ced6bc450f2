#include "busy.h"

#include "net/answers.h"

namespace ProcessButton {
namespace {

void handleReply(const GameManager::Reply& reply) {
  for (auto* request : {&*isBuying, &*isUpgradeProcessing})
    if (*request == wire::Totalpacket_type(reply.number(2))) request->reset();
}
const GameManager::Replies replies{handleReply};

}  // namespace
}  // namespace ProcessButton
