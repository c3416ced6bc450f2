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

struct PurseItem {
  goodsType goods;
  const char* name;
  GameManager::Counted counter;
  ST_characterdata_int amount;
};
constexpr PurseItem items[] = {{goodsType::gold, "Gold", GameManager::Counted::gold, ST_characterdata_int::money},
                               {goodsType::dia, "Dia", GameManager::Counted::dia, ST_characterdata_int::crystal},
                               {goodsType::card, "Keys", GameManager::Counted::keys, ST_characterdata_int::card}};

Node purse;
PerLogin<uint64_t> closeTick;  // tick at which the purse closes

void updateAmount(const PurseItem& item) {
  GameManager::UILabelCountUp_Update(item.counter, purse.find(item.name).find("Label"), playerinfo::Data_int[item.amount]);
}

// Closes the purse after the flight, or once no window is open. The lobby's own counters then show the new amounts.
Routine closeAfterFlight() {
  co_await Until{[] { return !windowIsOpen() || Clock::ticks() >= closeTick; }};
  destroy(purse);
  GameManager::resumeCounters();  // starts the waiting counters, because goods can't arrive at a closed purse
  GameManager::UpdateUserInfo();
}

}  // namespace

Node openPurse(goodsType goods) {
  constexpr uint64_t openTicks = 4 * Clock::ticksPerSecond;
  const auto item = std::ranges::find(items, goods, &PurseItem::goods);
  if (item == std::end(items)) return {};
  closeTick = Clock::ticks() + openTicks;
  if (!purse) {
    purse = GetPrefabs("DiceLobby/Purse");
    UIManager::instance->start(closeAfterFlight());
  }
  const Node place = purse.find(item->name);
  place.show();
  updateAmount(*item);
  return place.find("Icon");
}

void drawPurse() {
  if (!purse) return;
  for (const PurseItem& item : items)
    if (purse.shown(item.name)) updateAmount(item);
}

}  // namespace ProcessButton
