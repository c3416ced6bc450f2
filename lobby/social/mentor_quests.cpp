// The quests of mentors and their mentees, in the window that both share.
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "mentors.h"
#include "net/answers.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/rewards.h"

using playerinfo::Data_int, playerinfo::ST_characterdata_int;
using TextManager::GetString;
using Column = GameDataManager::FriendInviteTemplate_;

namespace ProcessButton {
namespace {

enum Kind { purchase, grade, waves, battles, power };

struct Quest {
  int row;
  bool isClaimed;
  int64_t progress;
  int kind() const { return GameDataManager::number(Column::Group, row) - 1; }
};

struct Gauge {
  int64_t value = 0, goal = 0;  // goal 0: can't be reached
  bool isFull() const { return goal > 0 && value >= goal; }
};
Gauge gaugeOf(const Quest& quest, MentorTab tab) {
  const int kind = quest.kind();
  const auto goal = [&](Column column) { return int64_t(GameDataManager::number(column, quest.row)); };
  if (kind > power) return {};
  if (tab == MentorTab::Mentor)
    return kind == power ? Gauge() : Gauge{quest.progress, goal(kind <= grade ? Column::QuestValue : Column::LimitValue)};
  // The account on the device is more up to date than the server's reply.
  const int64_t value = kind == grade   ? Data_int[ST_characterdata_int::grade]
                        : kind == power ? Data_int[ST_characterdata_int::highCombatPower]
                                        : quest.progress;
  return {value, goal(Column::LimitValue)};
}

void claim(const Quest& quest, MentorTab tab, bool reached) {
  if (!reached && tab == MentorTab::Mentor) return;
  if (!reached) return SimpleMessageBox("SVR_TEXT_NOTYETREWARD");
  if (quest.isClaimed) return SimpleMessageBox("SVR_TEXT_ALREADYREWARD");
  SendProcessFriendInvite(tab == MentorTab::Mentor ? MentorRequest::claimMentor : MentorRequest::claimMentee, quest.kind());
}

void addQuest(Node list, const Quest& quest, MentorTab tab) {
  const Node row = GetPrefabsBase("DiceFriend/DiceFriendInvite_Item", list);
  row.text("MissionTitle", GetString(GameDataManager::cell(Column::Title, quest.row)));
  row.text("MissionContent", GetString(GameDataManager::cell(Column::Desc, quest.row)));
  const Node icon = row.find("IconRewardBg/IconReward");
  GameManager::SetSpriteAndNameForReactionReward(
      {goodsType(GameDataManager::number(Column::RewardType, quest.row)),
       GameDataManager::number(Column::Reward_value, quest.row)},
      {.Obj = icon, .Amount = row.find("IconRewardBg/RewardNumb"), .uiButton = icon});
  const Gauge gauge = gaugeOf(quest, tab);
  row.show("Gage", gauge.goal > 0);
  row.fill("Gage", gauge.isFull() ? 1 : float(gauge.value) / float(std::max<int64_t>(gauge.goal, 1)));
  row.text("Gage/Label", formatText("{0}/{1}", gauge.value, gauge.goal));
  row.show("Get", !quest.isClaimed);
  row.show("Get/GetCover", !gauge.isFull());
  row.show("Cover", quest.isClaimed);
  onClick(row.find("Get/BtnGet"), [quest, tab, reached = gauge.isFull()] { claim(quest, tab, reached); });
}

}  // namespace

void createMentorQuests(MentorTab tab, std::string_view data) {
  if (const size_t dotsEnd = data.find('&'); dotsEnd != data.npos) {
    const auto claimable = GameManager::parts(data.substr(0, dotsEnd), '#', 2);
    FriendInvitePopup.show("Tab/Mentor/RedDot", claimable[0] == "1");
    FriendInvitePopup.show("Tab/Mentee/RedDot", claimable[1] == "1");
    data.remove_prefix(dotsEnd + 1);
  }
  std::map<std::pair<bool, int>, Quest> quests;  // unclaimed ones first
  std::set<int> rows;
  for (const auto entry : split(data, '*')) {
    const auto fields = GameManager::parts(entry, '#', 4);
    const Quest quest{readInt(fields[0]).value_or(0), fields[2] == "1", readLong(fields[3]).value_or(0)};
    if (quest.row > 0 && rows.insert(quest.row).second) quests[{quest.isClaimed, quest.row}] = quest;
  }
  const Node list = FriendInvitePopup.find("Scroll/Grid");
  clear(list);
  for (const auto& [place, quest] : quests) addQuest(list, quest, tab);
  list.get<Grid>()->reposition();
}

}  // namespace ProcessButton
