#include "rental.h"

#include "core/game_data_lookups.h"
#include "core/skin_data.h"
#include "core/text_manager.h"
#include "dice_details.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/state.h"
#include "lobby/battle_entry/entry.h"
#include "lobby/battle_entry/friend_room.h"
#include "lobby/shell/lobby.h"
#include "lobby/tutorial/lobby_tutorial.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "ui/click_binding.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/windows.h"

using namespace GameDataManager;
using playerinfo::ST_Inventory_Dice;

namespace GameManager {
namespace {

struct TimeLabel {
  Node label;
  int key;  // of the die
};
PerLogin<std::vector<TimeLabel>> timeLabels;

int64_t timeLeft(int key) {
  const auto end = readDate(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::period));
  return end ? std::max<int64_t>(*end - GetDatetimeNow(), 0) : 0;
}

std::string textOf(int64_t left) {
  return left > 0 ? ProcessButton::GetReamainTime(left) : TextManager::GetString("PB_TEXT_RENTALEND");
}

void updateTimeLabels() {
  std::erase_if(*timeLabels, [](const TimeLabel& timeLabel) { return !timeLabel.label; });
  for (const TimeLabel& timeLabel : *timeLabels) timeLabel.label.text(textOf(timeLeft(timeLabel.key)));
}

// Asks the server to take back dice whose time is over, but not while the player enters a battle: the deck must not change.
void checkRentals() {
  using namespace ProcessButton;
  if (BattleSelectPopup || Matchingobj || FriendMatchingObj || SocietyInvitePoPUpObj) return;
  updateTimeLabels();
  const bool hasExpired = std::ranges::any_of(playerinfo::inventory_Dice, [](const auto& die) {
    return playerinfo::isRented(die.second) && timeLeft(die.first) == 0;
  });
  if (!hasExpired) return;
  sendInBackground(Totalpacket_type::checkPeriodDice);
  constexpr float retryDelay = 10;  // seconds before it asks again
  lobby()->cancel("periodDiceInvoke");
  lobby()->repeat("periodDiceInvoke", retryDelay, 1, checkRentals);
}
const ProcessButton::LobbyPage self{ProcessButton::UI_STATE::lobby, {.built = [](Node) {
                                      ProcessButton::lobby()->repeat("periodDiceInvoke", 0, 1, checkRentals);
                                    }}};

PerLogin<std::deque<int>> endedRentals;  // returned dice kinds that the player hasn't been told about
ProcessButton::Window periodDiceObj{ProcessButton::Lasts::screen};  // the open notice about one of them

void ShowPeriodDiceEnd() {
  destroy(periodDiceObj);
  if (endedRentals->empty()) return;
  const int kind = endedRentals->front();
  endedRentals->pop_front();
  openWindow(periodDiceObj, "PopUp/DicePeriodHeroBye", ShowPeriodDiceEnd, {"BtnOK"});
  const Node popup = periodDiceObj;
  ProcessButton::SetDiceImage(popup.find("Character"), cell(diceTemplate_::icon, kind));
  popup.text("Name", GetDiceTemplateData(kind, diceTemplate_::name));
  popup.show("LegendDiceBorder", gradeOf(kind) == legendary);
}

void UpdatePeriodDiceEnd(const Record& record) {
  const auto isOwned = [](int kind) { return !playerinfo::GetInventoryDiceByid(kind, ST_Inventory_Dice::id).empty(); };
  for (const auto kind : split(record.data, '#'))
    if (!kind.empty() && !isOwned(parseInt(kind))) endedRentals->push_back(parseInt(kind));
  using namespace ProcessButton;
  if (_collectDiceIndex > 0 && !playerinfo::inventory_Dice.contains(_collectDiceIndex)) destroy(diceMonsterInfo);
  runWhenLobbyIsFree(ShowPeriodDiceEnd);
}

const Records records{{BT_::UpdatePeriodDiceEnd, UpdatePeriodDiceEnd}};

}  // namespace

void showRental(Node label, int key) {
  label.text(textOf(timeLeft(key)));
  timeLabels->push_back({label, key});
}

}  // namespace GameManager
