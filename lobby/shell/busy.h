// Allows only one purchase and one upgrade at a time. Each variable holds the request that waits for its reply.
// Any reply resets it, even a refusal.
//
//   if (*isBuying) return;
//   *isBuying = Totalpacket_type::buyGold;
#pragma once
#include "engine/state.h"
#include "wire/requests.h"

namespace ProcessButton {
inline PerLogin<std::optional<wire::Totalpacket_type>> isBuying, isUpgradeProcessing;
}
