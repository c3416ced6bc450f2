// The kinds of battles, as messages and tables number them.
#pragma once

namespace wire {
enum Fight { duel = 1, coop, totalWar, lesson };
}
