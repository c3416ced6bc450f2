/*
 * Turns a 64-bit state into repeatable numbers, and takes bits from std::random_device for seeds
 * and secrets.
 */
#include "random.h"

#include <random>

Random Random::unseeded() {
  std::random_device device;
  return Random(uint64_t(device()) << 32 | device());
}

// splitmix64: a counter with well-mixed bits, so that neighbouring seeds give unrelated numbers.
uint32_t Random::next() {
  uint64_t mixed = state += 0x9e3779b97f4a7c15;
  mixed = (mixed ^ mixed >> 30) * 0xbf58476d1ce4e5b9;
  mixed = (mixed ^ mixed >> 27) * 0x94d049bb133111eb;
  return uint32_t((mixed ^ mixed >> 31) >> 32);
}

int Random::range(int low, int high) {
  if (high < low) std::swap(low, high);
  // In 64 bits, as the span can exceed an int. From 1 to 7, the count is 6, and a draw of 2^31
  // gives 1 + 3 = 4.
  uint64_t count = uint64_t(int64_t(high) - low);
  return int(low + int64_t(next() * count >> 32));
}

// 24 bits fit a float exactly, so the factor stays below 1.
float Random::range(float low, float high) { return low + (high - low) * (float(next() >> 8) / (1 << 24)); }

std::string secret() {
  std::random_device device;
  std::string text;
  while (text.size() < 32) {
    constexpr char digits[] = "0123456789abcdef";
    for (uint32_t bits = device(), i = 0; i < 8; ++i, bits >>= 4) text += digits[bits & 15];
  }
  return text;
}
