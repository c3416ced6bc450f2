// Requests and records about friends, mentors and pupils.
#pragma once
#include "record.h"

namespace wire {

struct Person {  // fields joined by #, persons by *
  std::string id;
  int64_t grade = 0;
  std::string name;
  auto fields() { return std::tie(id, grade, name); }
};

struct RoomInvitation {  // fields joined by #
  std::string id, name;
  int64_t grade = 0;
  std::string deck, room;  // deck: kind@skin&kind@skin; room: its number
  int battle = 0;
  auto fields() { return std::tie(id, name, grade, deck, room, battle); }
};

struct MentorContact {  // a mentor or a pupil: fields joined by #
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
  invitableFriends,
  dropInvitation,
  pendingRequests,
  whisper,
  signedIn,
};

enum class SocietyNews {
  listBegins,
  friendEntry,
  pendingRequests,
  listEnds,
  found,
  invitableFriends,
  invitation,
  deckChanged,
  whispers,
  listChanged,  // another player's list has changed: the game sends them a message
  friendIds,
  hasNews,  // another player has news: the game sends them a message
};

}  // namespace wire
