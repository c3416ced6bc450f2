// What friends, mentors and pupils ask the game server for, and what it tells them of each other.
#pragma once
#include "record.h"

namespace wire {

struct Person {  // joined by #; several by *
  std::string id;
  int64_t grade = 0;
  std::string name;
  auto fields() { return std::tie(id, grade, name); }
};

struct RoomInvitation {  // joined by #
  std::string id, name;
  int64_t grade = 0;
  std::string deck, room;  // kind@skin&kind@skin; its number
  int battle = 0;
  auto fields() { return std::tie(id, name, grade, deck, room, battle); }
};

struct Linked {  // a mentor or a pupil, joined by #
  std::string name;
  int64_t grade = 0;
  std::string guild = "0", lastSeen, code;  // "0": no guild
  auto fields() { return std::tie(name, grade, guild, lastSeen, code); }
};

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
  somethingNew,  // for another player, who is to be told
};

}  // namespace wire
