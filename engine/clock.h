// The program's clock. The game advances in ticks of 1/60 s, independent of the frame rate. Tests advance the clock
// themselves.
#pragma once

namespace Clock {

constexpr int ticksPerSecond = 60;
constexpr float tickSeconds = 1.f / ticksPerSecond;

uint64_t ticks();            // since the start
float delta();               // game seconds per tick; 0 while paused
float scale();               // speed of game time; 1 is normal
void setScale(float scale);  // 0 pauses the game; don't wait for game time then
int64_t scaledTick();        // game time per tick, in thousandths of a tick

// Steady time in milliseconds since 1970: the date at the start plus all ticks since then. It stops while the app is in the
// background. The battle rules use it for every "now".
int64_t steady();

// The device's current date in its own time zone, in milliseconds since 1970. Tests can set it.
int64_t deviceDate();
int64_t realDate();                        // the real date, even if a test has set another; for any thread
void setDeviceDate(int64_t milliseconds);  // afterwards the date advances with the ticks

void advance();  // for the loop: one tick
void reset();    // for tests

}  // namespace Clock
