// The red dots on the lobby's buttons: how much is new or can be claimed behind each. Numbers are shared with the server.
#pragma once
#include "engine/state.h"

namespace ProcessButton {

enum class RedDot {
  store,
  dice,
  event = 4,
  quest = 6,
  inventory = 8,
  worldMap,
  notice,
  post = 13,
  castle = 15,
  rune,
  dailyCharge = 18,
  continuousCharge,
  friendInvitation,
  friendRequest = 22,
  limitedStore,
};

int badge(RedDot which);                 // 0: nothing is new
void setBadge(RedDot which, int count);  // and draws it
void drawBadges();                       // all of them, where the lobby or its menu has just been built

void ResetInventoryRedDot();  // counts the kinds of new items

}  // namespace ProcessButton
