// What was said in the rooms of the chat and to friends, and how its lines are listed.
#pragma once
#include "chat.h"
#include "engine/state.h"
#include "wire/chat.h"

namespace ProcessButton {

using wire::LineKind;

struct Talks {
  std::map<std::string, std::vector<std::string>> lines;  // by room, or by friend
  std::string open;                                       // the one that is shown
  ChatTab tab = ChatTab::everybody;
  std::set<std::string> muted;  // players
};
inline PerLogin<Talks> talks;

bool storeLine(const std::string& where, std::string_view line);  // false: it isn't listed
void drawLines(bool toEnd);                                       // else only if the player hasn't scrolled away
void hearNewest(bool speaks);  // an emoticon speaks and moves when it arrives, not when a list is read again

}  // namespace ProcessButton
