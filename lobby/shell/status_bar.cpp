#include "status_bar.h"

#include "click_binding.h"
#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "count_up.h"
#include "engine/button.h"
#include "engine/format.h"
#include "lobby.h"
#include "net/answers.h"
#include "net/central_manager.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_characterdata_string;
using ProcessButton::UI_STATE;

namespace GameManager {
namespace {

int64_t userintdata(ST_characterdata_int number) { return playerinfo::Data_int[number]; }
const std::string& userintdata(ST_characterdata_string text) { return playerinfo::Data_string[text]; }
std::string item(std::string_view list, size_t place) {
  const auto items = split(list, '#');
  return place < items.size() ? std::string(items[place]) : "";
}
void gauge(Node bar, float share) {
  if (const auto progress = bar.get<ProgressBar>()) progress->set(share);
}

// The upper bar

float trophiesOf(int64_t grade) { return grade < 1 ? 0 : decimal(UserClassDataTemplate_::NeedNextTrophy, int(grade)); }

// On the way from one class to the next; the last one has no next.
float classShare() {
  const int64_t grade = userintdata(ST_characterdata_int::grade);
  const float next = trophiesOf(grade), from = trophiesOf(grade - 1);
  if (next == 0 || grade >= rows(Table::UserClassDataTemplate) - 1) return 1;
  return (float(userintdata(ST_characterdata_int::trophy)) - from) / (next - from);
}

void showProfile(Node bar) {
  const int64_t grade = userintdata(ST_characterdata_int::grade);
  UILabelCountUp_Update(Counted::dia, bar.find("Goods/Dia/Sprite/DiaCount"), userintdata(ST_characterdata_int::crystal));
  UILabelCountUp_Update(Counted::gold, bar.find("Goods/Gold/Sprite/GoldCount"), userintdata(ST_characterdata_int::money));
  bar.text("Profile/ID", userintdata(ST_characterdata_string::nickname));
  bar.text("TrophyGage/Class", item(userintdata(ST_characterdata_string::CombatPower), 0));
  bar.sprite("Medal", grade < 2 ? "Medal" : "Medal" + std::to_string(grade));
  bar.text("TrophyNumber", std::to_string(userintdata(ST_characterdata_int::trophy)));
  gauge(bar.find("TrophyGage"), classShare());
}

// The middle page

void showChestBox(Node box) {
  const int64_t keys = userintdata(ST_characterdata_int::card);
  const int needed = number(systemDataTemplateID_::cardBox, 2);
  UILabelCountUp_Update(Counted::keys, box.find("NeedKey/Sprite/Label"), keys, "/" + std::to_string(needed));
  box.show("IconChestBox/Get_fx", keys >= needed);
  box.show("Notice", keys >= needed);
}

void showGuideQuest(Node button) {
  const int row = int(userintdata(ST_characterdata_int::curguidequestindex));
  const std::string goal = row < 1 || row >= rows(Table::GuideQuest) ? "" : std::string(cell(GuideQuest_::questvalue, row));
  const int64_t lesson = userintdata(ST_characterdata_int::tutorialindex);
  const bool heldBack = lesson == 2 || (lesson >= 6 && lesson <= 8);
  const bool done = !goal.empty() && !heldBack && userintdata(ST_characterdata_int::curguidequestvalue) >= parseInt(goal);
  button.show(!goal.empty());
  for (const char* sign : {"RedDot", "Getfx"}) button.show(sign, done);
  button.show("usual", !done);
}

void showChat(Node line) {
  line.text("chatId", TextManager::DataReplace(session->LastChat));
  line.text("chatId2", TextManager::DataReplace(session->LastChat2));
}

void showCoop(Node button) {
  const int vip = int(userintdata(ST_characterdata_int::vip));
  const int64_t most = userintdata(ST_characterdata_int::coop_enter_Max) + (vip > 0 ? number(vip_::BenefitValue2, vip) : 0);
  const int64_t premium = userintdata(ST_characterdata_int::premiumPlus);
  button.text("PVECount", std::to_string(userintdata(ST_characterdata_int::coop_enter)) + "/" + std::to_string(most));
  button.show("PremiumPlus", premium > 0);
  button.text("PremiumPlus/BgAd/Label", std::to_string(premium));
}

// The season pass on the trophy road

struct Reward {
  int row = 0;
  bool paid = false;   // of the pass
};

// What the trophies have brought so far, and the milestone that comes next.
struct Road {
  std::vector<int> free, paid;   // rows that can be claimed
  bool paidLeft = false;         // of the pass there is more to come
  int next = 0;
  bool freeEnds = false, paidEnds = false;
};

Road walkRoad() {
  const std::string &free = userintdata(ST_characterdata_string::trophyreward), &paid = userintdata(ST_characterdata_string::vipTrophyReward);
  const bool pass = userintdata(ST_characterdata_int::RoyalPassRewardCheck) == 1;
  const int64_t high = userintdata(ST_characterdata_int::highTrophy);
  Road road;
  const std::vector<int> all = GetUserTrophyRewardTemplate();
  for (const int row : all) {
    const size_t place = size_t(number(trophyReward_::id, row));
    road.next = row;
    if (row == all.back()) road.freeEnds = item(free, place) == "-1", road.paidEnds = item(paid, place) == "-1";
    if (row == all.back() || number(trophyReward_::Score, row) > high) break;
    if (item(free, place) == "1") road.free.push_back(row);
    if (!pass) continue;
    if (item(paid, place) == "1" && cell(trophyReward_::isVip, row) != "0") road.paid.push_back(row);
    road.paidLeft |= item(paid, place) != "-1";
  }
  return road;
}

// The first that can be claimed; of two milestones the earlier one.
Reward shownOn(const Road& road) {
  if (road.free.empty() && road.paid.empty()) return {road.next, false};
  const bool paid = road.free.empty() || (!road.paid.empty() && road.free[0] >= road.paid[0]);
  return {(paid ? road.paid : road.free)[0], paid};
}

std::string VIpPassImageUpdate(Reward reward) {
  constexpr std::string_view box = "6";
  const auto type = cell(reward.paid ? trophyReward_::vipRewardType : trophyReward_::rewardtype, reward.row);
  const int value = number(reward.paid ? trophyReward_::vipRewardValue : trophyReward_::rewardvalue, reward.row);
  const auto icon = type == box ? cell(boxTemplate_::trophyRewardIcon, value) : cell(GoodsInfoTemplate_::trophyRewardIcon, parseInt(type));
  return (reward.paid ? "R" : "") + std::string(icon);
}

void VipPassUpdate(Node pass) {
  const int64_t trophies = userintdata(ST_characterdata_int::trophy);
  const Road road = walkRoad();
  if (road.next == 0) return;
  const Reward reward = shownOn(road);
  const bool claimable = !road.free.empty() || !road.paid.empty();
  const int goal = number(trophyReward_::Score, reward.row);
  pass.sprite("VipChest", VIpPassImageUpdate(reward));
  for (const char* light : {"fullFx", "BgPass/Sprite/light"}) pass.show(light, road.paidLeft);
  for (const char* light : {"Trophyfx", "Trophy/light"}) pass.show(light, claimable);
  gauge(pass.find("Gage"), claimable ? 1 : float(trophies) / float(goal));
  gauge(pass.find("SubGage"), float(userintdata(ST_characterdata_int::highTrophy)) / float(goal));
  UILabelCountUp_Update(Counted::trophies, pass.find("TrophyNumber"), trophies, "/" + std::to_string(goal));
  const bool passless = userintdata(ST_characterdata_int::RoyalPassRewardCheck) == 0;
  pass.show("Cover", road.paidEnds || (passless && road.freeEnds));
  pass.show("Cover/Complete", road.paidEnds);
  pass.text("Cover/TrophyNumber", TextManager::GetString("PB_TEXT_ALLVIPREWARD"));
}

void showPage(Node menu, bool NoUpdateVipReward) {
  const float next = trophiesOf(userintdata(ST_characterdata_int::grade));
  gauge(menu.find("GageBack/Gage"), next == 0 ? 1 : float(userintdata(ST_characterdata_int::trophy)) / next);
  gauge(menu.find("GageBack/HighGage"), next == 0 ? 1 : float(userintdata(ST_characterdata_int::highTrophy)) / next);
  menu.text("TrophyNumber", std::to_string(userintdata(ST_characterdata_int::trophy)));
  showChestBox(menu.find("TopButton/ChestBox"));
  showGuideQuest(menu.find("BtnMission"));
  showChat(menu.find("Chat2"));
  showCoop(menu.find("BtnPVE"));
  menu.show("Button/Burnnig", userintdata(ST_characterdata_int::isBurning) > 0);
  if (!NoUpdateVipReward) VipPassUpdate(menu.find("TopButton/VipPass"));
}

void updateuserinfo(const Record& record) { UpdateUserInfo(truth(record.data, false)); }
const Records records{{BT_::updateuserinfo, updateuserinfo}};

}  // namespace

void UpdateUserInfo(bool NoUpdateVipReward) {
  if (const Node bar = ProcessButton::lobbyProfile()) showProfile(bar);
  if (const Node page = ProcessButton::lobbyPage(UI_STATE::lobby)) showPage(page.find("LobbyMenu"), NoUpdateVipReward);
}

}  // namespace GameManager
