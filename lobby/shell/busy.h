// One purchase and one upgrade at a time: the request on its way. Its answer, whatever it says, lets the next one begin.
//
//   if (*isBuying) return;
//   *isBuying = Totalpacket_type::buyGold;
#pragma once
#include "engine/state.h"
#include "wire/requests.h"

namespace ProcessButton {
inline PerLogin<std::optional<wire::Totalpacket_type>> isBuying, isUpgradeProcessing;
}
