// The quest windows of the special event, the monthly event and the ranking events. Only one of them is open at a time.
#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/state.h"
#include "event_quests.h"
#include "net/answers.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/windows.h"

using namespace GameDataManager;
using TextManager::GetString;

namespace ProcessButton {
namespace {

constexpr int daysOfTab = 7, tabs = 4;

Window EventQuestPopup{Lasts::page};
PerLogin<int> openTab, openRanking;  // tab of the monthly event; place of the ranking event in the account

int64_t attendedDays() { return playerinfo::Data_int[playerinfo::ST_characterdata_int::MonthAttendance]; }

void fill(Node item, const EventQuest& quest, EventKind kind, int ranking) {
  const int day = number(EventQuestTemplate_::day, quest.row);
  item.text("Day", day > 0 ? formatText(GetString("PB_EVENTQUEST_DAY"), day) : "");
  item.text("QuestName", GetEventQuestTemplateData(quest.row, EventQuestTemplate_::desc));
  item.fill("QuestGage", quest.reached() ? 1 : float(quest.progress) / quest.goal());
  item.text("QuestGage/Label",
            quest.reached() ? GetString("PB_TEXT_MAXLEVEL2") : formatText("{0:N0} / {1:N0}", quest.progress, quest.goal()));
  const Node reward = item.find("Reward1st");
  RewardParts parts{.Obj = reward.find("Icon"), .uiButton = reward, .legnedBoard = reward.find("LegendaryBorder")};
  (kind == EventKind::ranking ? parts.ObjName : parts.Count) = reward.find("Label");
  GameManager::SetSpriteAndNameForReactionReward(goodsIn(EventQuestTemplate_::rewardtype, quest.row), parts);
  const Node claim = item.find("BtnReward/BtnRewardGet");
  claim.show(quest.claimable());
  item.show("BtnReward/BtnRewardComplete", quest.claimed);
  onClick(claim, [=, place = quest.place] {
    claim.show("Buttonfx");
    sendtotalpacket(Totalpacket_type::EventQuestReward, place, kind,
                    kind == EventKind::ranking ? RequestValue(ranking) : "");
  });
}

// Reuses the rows that exist, so the list stays where the player has scrolled it. `drawDetails` draws what differs between
// windows.
void fill(const char* itemTemplate, const std::vector<EventQuest>& quests, EventKind kind, int ranking,
          const std::function<void(Node item, const EventQuest&)>& drawDetails) {
  const Node list = EventQuestPopup.find("Scroll/Grid");
  fillGrid(list, itemTemplate, quests.size());
  for (size_t i = 0; i < quests.size(); ++i) {
    fill(list.child(int(i)), quests[i], kind, ranking);
    drawDetails(list.child(int(i)), quests[i]);
  }
}

void OpenSpecialEventQuest(bool bUpdate) {
  const EventPeriod period = periodOf(EventKind::special);
  if (!period.isRunning()) return;
  if (!bUpdate) openWindow(EventQuestPopup, "SpecialEvent/SpecialCheckPopUp");
  if (EventQuestPopup.name() != "SpecialCheckPopUp(Clone)") return;
  EventQuestPopup.text("Time", period.text());
  fill("SpecialEvent/SpecialCheck_Item", eventQuests(EventKind::special), EventKind::special, 0,
       [](Node item, const EventQuest& quest) {
         item.show("Reward1st/Day7", number(EventQuestTemplate_::day, quest.row) == daysOfTab);
       });
}

void UpdateMonthEventQuest(int iSeletTab) {
  if (EventQuestPopup.name() != "CheckMissionPopUp(Clone)") return;
  EventQuestPopup.text("Time", periodOf(EventKind::monthly).text());
  openTab = iSeletTab = std::clamp(iSeletTab, 0, tabs - 1);  // a month has more days than quests
  const auto all = eventQuests(EventKind::monthly);
  for (int tab = 0; tab < tabs; ++tab) {
    const Node button = EventQuestPopup.find("AllTap/Tap" + std::to_string(tab + 1));
    button.show("cover", tab != iSeletTab);
    button.show("Notice", std::ranges::any_of(all, [tab](const EventQuest& quest) {
                  return quest.place / daysOfTab == tab && quest.claimable();
                }));
  }
  std::vector<EventQuest> shown;
  std::ranges::copy_if(all, std::back_inserter(shown),
                       [=](const EventQuest& quest) { return quest.place / daysOfTab == iSeletTab; });
  fill("SpecialEvent/CheckMission_Item", shown, EventKind::monthly, 0, [](Node item, const EventQuest& quest) {
    const int day = number(EventQuestTemplate_::day, quest.row);
    item.show("Today", day == attendedDays());
    item.show("Cover", day > attendedDays());
  });
}

void OpenMonthEventQuest() {
  if (!periodOf(EventKind::monthly).isRunning()) return;
  openWindow(EventQuestPopup, "SpecialEvent/CheckMissionPopUp");
  for (int tab = 0; tab < tabs; ++tab)
    onClick(EventQuestPopup.find("AllTap/Tap" + std::to_string(tab + 1) + "/cover"), UpdateMonthEventQuest, tab);
  UpdateMonthEventQuest(0);
}

void OpenRankingEventQuest(int iRankingType, bool bUpdate) {
  const auto all = rankingQuests();
  if (iRankingType < 0 || size_t(iRankingType) >= all.size()) return;
  const auto& [event, quests] = all[size_t(iRankingType)];
  const EventPeriod period = periodOfRanking(event);
  if (!period.isRunning(dayMs)) return;
  if (!bUpdate) openWindow(EventQuestPopup, "DiceEvent/GoldEventGetPopUp");
  if (EventQuestPopup.name() != "GoldEventGetPopUp(Clone)") return;
  openRanking = iRankingType;
  EventQuestPopup.text("Time", period.text());
  EventQuestPopup.text("Title", GetRankingEventTemplateData(event, EventRankingTemplate_::Title));
  EventQuestPopup.text("Description", GetString(cell(EventRankingTemplate_::Dsec, event)));
  showPicture(EventQuestPopup.find("Texture"), cell(EventRankingTemplate_::Resource_Path, event));
  fill("DiceEvent/GoldEventGetPopUp__Item", quests, EventKind::ranking, iRankingType, [](Node, const EventQuest&) {});
}

void UpdateEventQuest(const GameManager::Record& record) {
  const int quest = parseInt(record.data);
  const bool update = quest >= 0;
  switch (EventKind(parseInt(record.key))) {
    case EventKind::special: return OpenSpecialEventQuest(update);
    case EventKind::monthly: return update ? UpdateMonthEventQuest(quest / daysOfTab) : OpenMonthEventQuest();
    case EventKind::ranking: return OpenRankingEventQuest(parseInt(record.extra), update);
  }
}
const GameManager::Records records{{wire::BT_::UpdateEventQuest, UpdateEventQuest}};

}  // namespace

void redrawEventQuests() {
  OpenSpecialEventQuest(true);
  UpdateMonthEventQuest(openTab);
  OpenRankingEventQuest(openRanking, true);
}

}  // namespace ProcessButton
