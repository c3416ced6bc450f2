// The land behind the lobby: three acts of the trophy road on a page, open as far as the player has come.
#pragma once
#include "engine/node.h"
#include "engine/state.h"

namespace GameManager {

inline PerLogin<int> MaxAct{1}, NowAct{1};    // the furthest act, and the one in view
inline PerLogin<int> MaxPage{1}, NowPage{1};  // the pages on which they lie

inline PerLogin<bool> newActWaits;  // the furthest one is still to open before the player's eyes

void UpdateUserTrophyRewardScroll();  // draws the furthest page anew from the account
void NextStageUp_Update();            // shows how the furthest act opens; then comes the next popup of the lobby

}  // namespace GameManager

namespace ProcessButton {

enum class Turned { plain, left = 2, right };
void ChangeTrophyRewardPage(int add, Turned type, bool isEffect);

}  // namespace ProcessButton
