// What is said in the chat: texts joined by #.
#pragma once

namespace wire {

enum class LineKind { text, deck, invitation, emoticon };

struct ChatLine {  // the places in it; only an offered battle has what stands behind the time
  enum Field { sender, kind, grade, name, critical, content, time, game, room, over, job };
};

// A line a second; a few may come at once. The server allows some more than the game, for what the network has held up.
struct Pace {
  int atOnce = 5;
  int64_t pause = 1000;
  int64_t free = 0;  // when there is nothing to wait for any more
  bool allows(int64_t now) {
    if (free > now + (atOnce - 1) * pause) return false;
    free = std::max(free, now) + pause;
    return true;
  }
};

}  // namespace wire
