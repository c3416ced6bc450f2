// The scrollable land in the lobby. Each page has three acts of the trophy road, open as far as the player has come.
#pragma once
#include "engine/node.h"
#include "engine/state.h"

namespace GameManager {

inline PerLogin<int> maxAct{1}, currentAct{1};    // the furthest open act, and the act in view
inline PerLogin<int> maxPage{1}, currentPage{1};  // the pages with these acts

inline PerLogin<bool> isNewActPending;  // true until the player has seen the furthest act open

void UpdateUserTrophyRewardScroll();  // redraws the furthest page from the account's data
void NextStageUp_Update();            // shows how the furthest act opens, then the next queued pop-up

}  // namespace GameManager

namespace ProcessButton {

enum class PageTurn { plain, left = 2, right };
void ChangeTrophyRewardPage(int add, PageTurn type, bool isEffect);

}  // namespace ProcessButton
