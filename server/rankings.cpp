#include "rankings.h"

#include "engine/format.h"

namespace server {

int64_t valueOf(const Account& account, int ranking) {
  int64_t sum = 0;
  switch (ranking) {
    case duels: return account[Number::duelsWon];
    case coop: return account[Number::highWave];
    case levels:
      for (const Row& die : account.dice.rows) sum += parseInt(die[Dice::diceClass]);
      return sum;
    case trophies: return account[Number::trophy];
    case gold: return account[Number::money];
    case diamonds: return account[Number::crystal];
    case vip: return account[Number::vip];
    case power: return readLong(item(account[Text::CombatPower], 0)).value_or(0);
    default: throw std::runtime_error("there is no such board");
  }
}

int64_t bestOf(const Account& account, int ranking) {
  if (ranking == trophies) return account[Number::missionWinCount];  // despite its name: the highest trophies ever
  if (ranking == power) return account[Number::highCombatPower];
  return valueOf(account, ranking);
}

}  // namespace server
