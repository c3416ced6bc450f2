#include "battle/modes_live/live_battle.h"

LiveBattle* LiveBattle::running() { return dynamic_cast<LiveBattle*>(BattleMode::current.get()); }

Ref<player> LiveBattle::GetPlayer(std::string_view id) const {
  return my_player_me && my_player_me->userid == id ? my_player_me : my_player_you;
}
