// What friends ask the game server for, and what it tells them of each other, as messages number it.
#pragma once

namespace wire {

enum class SocietyRequest {
  friends,
  search,
  ask,
  answer,
  endFriendship,
  whoCanBeInvited,
  dropInvitation,
  whoAsks,
  whisper,
  signedIn,
};

enum class SocietyNews {
  listBegins,
  aFriend,
  whoAsks,
  listEnds,
  found,
  whoCanBeInvited,
  invitation,
  deckChanged,
  whispers,
  listChanged,  // of another player, who is to be told
  whoIsFriend,
  somebodyAsks,  // another player, who is to be told
};

}  // namespace wire
