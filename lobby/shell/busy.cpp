#include "busy.h"

#include "net/answers.h"

namespace ProcessButton {
namespace {

using GameManager::Reply, wire::Totalpacket_type;

void bought(const Reply&) { isBuying = false; }
void upgraded(const Reply&) { isUpgradeProcessing = false; }

const GameManager::Replies replies{{Totalpacket_type::OpenChestBox, bought}, {Totalpacket_type::buyDailyStore, bought},
                                   {Totalpacket_type::OpenCardBox, bought},  {Totalpacket_type::buyGold, bought},
                                   {Totalpacket_type::buySpecial, bought},   {Totalpacket_type::OpenCardBoxSpecial, bought},
                                   {Totalpacket_type::DiceUpgrade, upgraded}};

}  // namespace
}  // namespace ProcessButton
