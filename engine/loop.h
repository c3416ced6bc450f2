// The main loop. It alone defines the order of steps within a tick.
#pragma once

namespace Loop {

// Add a step to each tick: after the touches (for messages that have arrived), or after all updates.
void onTickStart(std::function<void()> step);
void onTickEnd(std::function<void()> step);

void tick();                    // runs one tick of 1/60 s
int run(double seconds);        // runs the ticks that are due after this much real time, and returns their number
inline int64_t frames = 0;      // number of calls of run(), one per drawn frame
void setInBackground(bool on);  // the player leaves the game or comes back
void reset();                   // for tests: empties the tree and restarts the clock

}  // namespace Loop
