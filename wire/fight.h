// The kinds of battles, numbered as in messages and tables.
#pragma once

namespace wire {
enum Fight { duel = 1, coop, totalWar, lesson };
}
