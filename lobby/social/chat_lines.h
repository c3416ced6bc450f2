// Stores the lines of chat rooms and whispers, and shows them as a list.
#pragma once
#include "chat.h"
#include "engine/state.h"
#include "wire/chat.h"

namespace ProcessButton {

using wire::LineKind;

struct ChatState {
  std::map<std::string, std::vector<std::string>> lines;  // by room or friend
  std::string current;                                    // the room or friend whose lines are shown
  ChatTab tab = ChatTab::everybody;
  std::set<std::string> muted;  // ids of players whose room lines and invitations are ignored; whispers still arrive
};
inline PerLogin<ChatState> chatState;

bool storeLine(const std::string& where, std::string_view line);  // returns false if the line isn't added
void drawLines(bool scrollToEnd);  // true: jumps to the newest line; false: only if the player hasn't scrolled away
// `isAudible`: a new emoticon plays its sound and animation. False when old lines are listed again.
void playNewestEmoticon(bool isAudible);

}  // namespace ProcessButton
