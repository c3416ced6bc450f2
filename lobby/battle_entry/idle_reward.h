// The little battle behind the lobby, and the gold that it seems to earn.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

void StartBattle_Idle(Node page);  // the lobby page's "ScrollView"
void StopBattle_Idle();
void ReBattle_Idle();
void ShowIdleMonsterRewardEffect(Node monster);  // coins fly from it to the pile

}  // namespace ProcessButton
