#include "coop_preparation.h"

#include "battle/results/coop_result.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "entry.h"
#include "entry_deck.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/windows.h"

using TextManager::GetString;

namespace ProcessButton {
namespace {

void ShowBuffPickRule() {
  static Window rule{Lasts::page};
  openWindow(rule, "PopUp/BanMessageBox");
}

void MatchCoop() {
  const Node label = Matchingobj.findOptional("BanPick/LastTime");
  const int64_t left = getweekEndDay() - GameManager::GetDatetimeNow();
  if (!label || left < 0) UIManager::instance->cancel("MatchCoop");
  if (!label) return;
  const bool hasDays = left > dayMs;
  const std::string time = (hasDays ? std::to_string(left / dayMs) + GetString("PB_TEXT_LIMIT1") + " " : "") +
                           formatSpan(left, hasDays ? "h:mm:ss" : "H:mm:ss");
  label.show();
  label.text(formatText(GetString("PB_TEXT_ENDAFTERTIME"), time));
}

void listDiceOfTheWeek(Node list) {
  clear(list);
  for (const int kind : *buffPickList) drawDie(GetPrefabsBase("Dice/Dice_Collect", list), kind);
  list.get<Grid>()->reposition();
}

void UpdateBuffinfo(const GameManager::Record& record) { ShowBuffPick(record.key); }
const GameManager::Records records{{wire::BT_::UpdateBuffinfo, UpdateBuffinfo}};

}  // namespace

int64_t getweekEndDay() {
  const int64_t now = GameManager::GetDatetimeNow();
  return midnightAfter(now) + (7 - dateParts(now).weekday) % 7 * dayMs - secondMs;
}

void fillPreparation() {
  onClick(Matchingobj.find("BtnRule"), ShowBuffPickRule);
  const Node pages = Matchingobj.find("MyDeck/DeckPage");
  pages.find("DecSelect").placeWorld(pages.find(std::to_string(playerinfo::currentDeckPage())).world());
  for (int page = 1; page <= 3; ++page) onClick(pages.find(std::to_string(page)), [page] { ChangeDeck(page); });
  ShowMyDice_Coop(playerinfo::currentDeckPage());
}

// BuffData: fields separated by '#'. The dice kinds start with the fourth.
void ShowBuffPick(std::string_view BuffData) {
  destroy(CollectionBoxObj);
  buffPickList->clear();
  const auto fields = split(BuffData, '#');
  if (fields.size() > 4)
    for (const auto kind : std::span(fields).subspan(3))
      if (!kind.empty()) buffPickList->push_back(parseInt(kind));
  if (!Matchingobj.findOptional("BanPick")) return;

  UIManager::instance->repeat("MatchCoop", 0, 1, MatchCoop);
  Matchingobj.show("BanPick/NoBanPick", buffPickList->empty());
  listDiceOfTheWeek(Matchingobj.find("BanPick/BanHero"));
  Matchingobj.text("PlayerBanned/Penalty", formatText("+ {0}%", 10 * buffPickList->size()));
  ShowMyDice_Coop(playerinfo::currentDeckPage());
}

}  // namespace ProcessButton
