#include "without_lobby.h"

#include "core/playerinfo.h"
#include "engine/date.h"
#include "engine/format.h"
#include "lobby/shell/loaders.h"
#include "lobby/shell/requests.h"
#include "net/central_manager.h"

using playerinfo::ST_characterdata_int;
using ProcessButton::UI_STATE;

namespace {

int64_t& savedDeck() { return playerinfo::Data_int[ST_characterdata_int::currentPunitiveDeck]; }

// The board that a first co-op battle might leave: the player's five dice, with three stars each.
std::string firstBoard() {
  using Field = playerinfo::ST_Inventory_Dice;
  std::string deck, tiles;
  for (int tile = 0; tile < 15; ++tile) {
    const int key = int(playerinfo::Data_int[10 + tile % 5]);
    const std::string kind = playerinfo::GetInventoryDice(key, Field::id), between = tile ? "*" : "";
    if (tile < 5) deck += between + kind + "#" + playerinfo::GetInventoryDice(key, Field::diceClass) + "#1";
    tiles += between + kind + "#3";
  }
  return formatDate(GameManager::GetDatetimeNow(), "yyyy-MM-dd") + "&" + deck + "&" + tiles +
         "&-1#0#0#0#0*-1#0#0#0#0*-1#0#0#0#0&0#0#0#0#0#0#0#0#0#0";
}

Routine hunt() {
  if (savedDeck() < 0) ProcessButton::sendpackettext(wire::PACKETTYPE::PT_PUNITIVE, "0,0," + firstBoard());
  co_await Until{[] { return savedDeck() >= 0; }};
  co_await NextTick();
  ProcessButton::ChangeUI(UI_STATE::battle_punitivewar);
}

}  // namespace

void enterBattle(UI_STATE battle) {
  const auto payTotalWar = [](const char* deck) {   // its answer opens the battle
    ProcessButton::sendtotalpacket(wire::Totalpacket_type::startRandomTotalWar, "", deck, false, true);
  };
  switch (battle) {
    case UI_STATE::battle_totalwar: return payTotalWar("1");
    case UI_STATE::battle_randomtotalwar: return payTotalWar("2");
    case UI_STATE::battle_punitivewar:
      ProcessButton::uiRoot();
      UIManager::instance->start(hunt());
      return;
    default: ProcessButton::DelayChangeUI(battle, 0);
  }
}
