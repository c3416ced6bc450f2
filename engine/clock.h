// All time of the program. The game advances in ticks of 1/60 s, however often the screen is drawn; tests
// turn the clock by hand.
#pragma once

namespace Clock {

constexpr int ticksPerSecond = 60;
constexpr float tickSeconds = 1.f / ticksPerSecond;

uint64_t ticks();            // since the start
float delta();               // game seconds of this tick: 0 while paused
float scale();               // of game time
void setScale(float scale);  // 0 pauses: nothing may wait for game time then
int64_t scaledTick();        // game time of one tick, in thousandths of a tick

// Steady time: the ticks alone, counted on from the date at the start. Every "now" of the battle rules; it
// stands still while the app is away. Milliseconds since 1970.
int64_t steady();

// The device's date now, in milliseconds since 1970 and in its own time zone; tests set it.
int64_t device();
int64_t system();                      // the same, whatever tests have set; from any thread
void setDevice(int64_t milliseconds);  // from now on it goes with the ticks

void advance();  // the loop's: one tick
void reset();    // tests start afresh

}  // namespace Clock
