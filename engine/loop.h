// The one place that knows the order of a tick.
#pragma once

namespace Loop {

// What runs after the touches (messages that arrived) and after the updates.
void onTickStart(std::function<void()> step);
void onTickEnd(std::function<void()> step);

void tick();                // 1/60 s
int run(double seconds);    // the ticks that so much real time asks for; how many were run
inline int64_t frames = 0;  // how often run() was called: once for each picture
void away(bool on);         // the player leaves the game or comes back
void reset();               // tests start afresh: an empty tree, a new clock

}  // namespace Loop
