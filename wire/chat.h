// What is said in the chat: texts joined by #.
#pragma once

namespace wire {

enum class LineKind { text, deck, invitation, emoticon };

struct ChatLine {  // the places in it; only an offered battle has what stands behind the time
  enum Field { sender, kind, grade, name, critical, content, time, game, room, over, job };
};

}  // namespace wire
