// Lines of the chat: fields joined by #.
#pragma once

namespace wire {

enum class LineKind { text, deck, invitation, emoticon };

struct ChatLine {  // only invitations to a battle have the fields after `time`
  enum Field { sender, kind, grade, name, critical, content, time, game, room, over, job };
};

}  // namespace wire
