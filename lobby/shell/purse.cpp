#include "purse.h"

#include "core/playerinfo.h"
#include "count_up.h"
#include "engine/clock.h"
#include "engine/state.h"
#include "status_bar.h"
#include "ui/loaders.h"
#include "ui/windows.h"

namespace ProcessButton {
namespace {

using playerinfo::ST_characterdata_int, wire::goodsType;

struct Pocket {
  goodsType goods;
  const char* name;
  GameManager::Counted counter;
  ST_characterdata_int amount;
};
constexpr Pocket pockets[] = {{goodsType::gold, "Gold", GameManager::Counted::gold, ST_characterdata_int::money},
                              {goodsType::dia, "Dia", GameManager::Counted::dia, ST_characterdata_int::crystal},
                              {goodsType::card, "Keys", GameManager::Counted::keys, ST_characterdata_int::card}};

Node purse;
PerLogin<uint64_t> closes;  // tick at which the purse closes

void count(const Pocket& pocket) {
  GameManager::UILabelCountUp_Update(pocket.counter, purse.find(pocket.name).find("Label"),
                                     playerinfo::Data_int[pocket.amount]);
}

// Closes the purse after the flight, or once no window is open. The lobby's own counters then show the new amounts.
Routine standBy() {
  co_await Until{[] { return !windowIsOpen() || Clock::ticks() >= closes; }};
  destroy(purse);
  GameManager::countOn();  // starts the waiting counters, because goods can't arrive at a closed purse
  GameManager::UpdateUserInfo();
}

}  // namespace

Node openPurse(goodsType goods) {
  constexpr uint64_t flight = 4 * Clock::ticksPerSecond;
  const auto pocket = std::ranges::find(pockets, goods, &Pocket::goods);
  if (pocket == std::end(pockets)) return {};
  closes = Clock::ticks() + flight;
  if (!purse) {
    purse = GetPrefabs("DiceLobby/Purse");
    UIManager::instance->start(standBy());
  }
  const Node place = purse.find(pocket->name);
  place.show();
  count(*pocket);
  return place.find("Icon");
}

void drawPurse() {
  if (!purse) return;
  for (const Pocket& pocket : pockets)
    if (purse.shown(pocket.name)) count(pocket);
}

}  // namespace ProcessButton
