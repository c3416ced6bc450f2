#include "board_account.h"

#include "content.h"
#include "engine/format.h"
#include "wire/battle_pay.h"
#include "wire/set_up.h"

namespace server {
namespace {

// Returns the most SP that one of these dice pays at once.
int64_t maxPayout(const Content& content, const wire::SetUp& setUp) {
  using enum diceTemplate_;
  constexpr std::array payers{10, 16, 24};  // kinds: SP supply, mimic, vampire
  int64_t best = 0;
  for (const auto& [kind, diceClass] : setUp.dice) {
    if (std::ranges::count(payers, kind) == 0) continue;
    const int64_t value = content.number(skill1_value1 + (diceClass - 1), kind),
                  powered = (maxPowerLevel - 1) * content.number(skill1_powerupvalue, kind),
                  stars = content.number(skill1_stargradeUpValue1 + (maxStars - 1), kind);
    best = std::max(best, value + powered + value * stars / 10'000);
  }
  return best;
}

}  // namespace

BoardAccount::BoardAccount(const Content& content, const wire::SetUp& setUp) : lives(setUp.castle == "0" ? 4 : 3) {
  maxPerSecond += (lastTile + 1) * maxPayout(content, setUp);  // a board full of the best one
}

bool BoardAccount::summon() {
  if (sp < price) return false;
  sp -= price;
  price += 10;
  ++purchases;
  return true;
}

void BoardAccount::levelUp(int slot, int wanted) {
  int& power = powerLevels.at(size_t(slot));
  if (wanted != power + 1 || sp < wire::powerUpPrice(power)) return;
  sp -= wire::powerUpPrice(power);
  power = wanted;
  ++purchases;
}

void BoardAccount::earn(int amount, int64_t seconds) {
  constexpr int64_t tolerance = 2;  // seconds
  if (earned + amount > maxPerSecond * (seconds + tolerance)) return;
  earned += amount;
  sp += amount;
}

}  // namespace server
