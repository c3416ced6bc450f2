#include "combat_power.h"

#include "engine/format.h"
#include "lobby/collection/mastery.h"
#include "lobby/shell/lobby.h"
#include "lobby/shell/popup_queue.h"
#include "net/answers.h"
#include "net/reactions.h"
#include "ui/loaders.h"
#include "ui/requests.h"

namespace ProcessButton {
namespace {

Node combatReactionPopup;

Routine CombatPowerNumber(Node popup, int from, int to) {
  constexpr int steps = 30;
  for (int step = 1; step <= steps && popup; ++step) {
    popup.text("value", toText(from + int64_t(to - from) * step / steps, "N0"));
    co_await Seconds(0.01f);
  }
  co_await Seconds(0.3f);
  if (popup) OpenListPopupInLobby();
}

void CombatPowerRewardInfo(int upDwonCheck, int interval, int preCombatPower, int nextCombatPower) {
  destroy(combatReactionPopup);
  SoundManager::Play(SoundType::SE_CombatPower);
  combatReactionPopup = GetPrefabs("DicePopUp/battlePower");
  combatReactionPopup.text("value", toText(preCombatPower, "N0"));
  combatReactionPopup.text("plusvalue", toText(interval, "N0"));
  combatReactionPopup.show("upsign", upDwonCheck != -1);
  combatReactionPopup.show("downsign", upDwonCheck == -1);
  UIManager::instance->start(CombatPowerNumber(combatReactionPopup, preCombatPower, nextCombatPower));
}

// values: 1 or -1 for up or down, the difference, the old and the new power
void combatPower(const std::vector<std::string_view>& values) {
  AddListPopupInLobby([direction = parseInt(values.at(0)), difference = parseInt(values.at(1)),
                       before = parseInt(values.at(2)),
                       now = parseInt(values.at(3))] { CombatPowerRewardInfo(direction, difference, before, now); });
  SetIsEventPopup();
}

void combatPowerReturnServer(const std::vector<std::string_view>& values) {
  GetCombatPowerFromServer(playerinfo::CombatPowerType(parseInt(values[0])));
}

const GameManager::Reactions reactions{{wire::ReactionType::combatPower, combatPower},
                                       {wire::ReactionType::combatPowerReturnServer, combatPowerReturnServer}};

void CombatPowerUpdate(const GameManager::Reply& reply) {
  if (!lobby()) return;
  lobbyProfile().text("TrophyGage/Class", toText(reply.number(2), "N0"));
  CheckMasteryReddot();  // combat power brings mastery points
}
const GameManager::OnSuccess replies{{PACKETTYPE::PT_CombatPower_Refesh, CombatPowerUpdate}};

}  // namespace

void GetCombatPowerFromServer(playerinfo::CombatPowerType changed) {
  sendpackettext(PACKETTYPE::PT_CombatPower_Refesh, std::to_string(int(changed)) + ",1");
}

}  // namespace ProcessButton
