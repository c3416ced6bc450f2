#include "boss_hunt.h"

#include "battle/boss_event.h"
#include "battle/enemies/monster.h"
#include "core/game_data_lookups.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/state.h"
#include "event_quests.h"
#include "lobby/shell/lobby.h"
#include "net/answers.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/windows.h"

using TextManager::GetString;

namespace ProcessButton {
namespace {

Window BossEventPopUp{Lasts::page};

struct Hunt {
  int kills = 0;
  std::string claimed;  // "1#0#0": 1 for each goal whose reward was claimed
};
PerLogin<Hunt> hunt;

bool isClaimed(size_t goal) {
  const auto flags = split(hunt->claimed, '#');
  return goal < flags.size() && flags[goal] == "1";
}

std::string bossNames(const BossEvent& event) {
  using GameDataManager::monsterTemplate_;
  std::string all;
  for (const int monster : event.monsters)
    all += (all.empty() ? "" : ", ") + GetString(GameDataManager::cell(monsterTemplate_::name_key, monster));
  return all;
}

void showBoss(Node place, const BossEvent& event) {
  constexpr int firstBoss = 4;
  showPicture(place.find("Texture"), event.picture);
  place.sprite("Boss", Monster::pictureOfBoss(event.monsters.at(0) - firstBoss + 1));
}

void showGoal(const BossEvent& event, size_t index) {
  const auto& [kills, reward] = event.goals[index];
  const Node area = BossEventPopUp.find("EventQuest" + (index ? std::to_string(index + 1) : ""));
  area.show(kills > 0);
  if (kills < 1) return;
  area.text("Label", formatText(GetString("PB_TEXT_BOSSEVENT"), bossNames(event), kills));
  area.text("Count", formatText("({0}/{1})", hunt->kills, kills));
  area.fill("Gage", float(hunt->kills) / float(kills));
  GameManager::SetSpriteAndNameForReactionReward(reward,
                                                 {.Obj = area.find("Reward/Icon"), .ObjName = area.find("Reward/Label")});
  area.show("BtnGet", !isClaimed(index) && hunt->kills >= kills);
  area.show("Cover", isClaimed(index));
  area.text("Cover/Label", GetString("GM_TEXT_COMPLETE"));
  for (const char* button : {"Reward", "BtnGet"})
    onSilentClick(area.find(button), [index] { sendtotalpacket(Totalpacket_type::getBossEventReward, index); });
}

void fill(const BossEvent& event) {
  showBoss(BossEventPopUp, event);
  for (size_t index = 0; index < event.goals.size(); ++index) showGoal(event, index);
}

void EventInvoke() {
  const Node page = lobbyPage(UI_STATE::Event);
  const auto event = bossEvent();
  if (!page || !event) return lobby()->cancel("EventInvoke");
  const std::string text = endsIn(event->end);
  page.text("Bottom/BattleEvent/Scroll/Grid/BattleEvent/LastTime", text);
  if (!BossEventPopUp) return;
  BossEventPopUp.text("LastTime", text);
  fill(*event);  // another week may have begun
}

void UpdateBossEventInfo(const GameManager::Record& record) {
  if (record.key == "1") BossEventInfo = record.data;
  if (record.key == "2") hunt->kills = parseInt(record.data);
  if (record.key == "3") hunt->claimed = record.data;
  showBossEntry();
  if (const auto event = bossEvent(); event && BossEventPopUp) fill(*event);
}
const GameManager::Records records{{wire::BT_::UpdateBossEventInfo, UpdateBossEventInfo}};

}  // namespace

void OpenBossEventPopUp() {
  const auto event = bossEvent();
  if (!event) return;
  openWindow(BossEventPopUp, "SpecialEvent/SpecialEventPopUp");
  EventInvoke();
}

void showBossEntry() {
  const Node page = lobbyPage(UI_STATE::Event);
  if (!page) return;
  const auto event = bossEvent();
  const Node entry = page.find("Bottom/BattleEvent/Scroll/Grid/BattleEvent");
  entry.show(event.has_value());
  page.show("Bottom/BattleEvent/Empty", !event);
  if (!event) return;
  showBoss(entry, *event);
  entry.text("TxtBanner", formatText(GetString("UI_Pair"), GetString("UI_Event_Boss"), bossNames(*event)));
  int claimableCount = 0;
  for (size_t index = 0; index < event->goals.size(); ++index)
    claimableCount += event->goals[index].kills > 0 && hunt->kills >= event->goals[index].kills && !isClaimed(index);
  const auto next = std::ranges::find_if(event->goals, [](const auto& goal) { return goal.kills > hunt->kills; });
  const int target = next == event->goals.end() ? event->goals.back().kills : next->kills;
  entry.fill("Gage", float(hunt->kills) / float(std::max(target, 1)));
  entry.text("Gage/Label", formatText("{0} / {1}", std::min(hunt->kills, target), target));
  for (const Node dot : {entry.find("RedDot"), page.find("TopMenu/BattleEventTap/Notice")}) dot.show(claimableCount > 0);
  onClick(entry, OpenBossEventPopUp);
  lobby()->repeat("EventInvoke", 0, 1, EventInvoke);
}

}  // namespace ProcessButton
