#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/skin_data.h"
#include "core/text_lookups.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "lobby/battle_entry/world_map.h"
#include "lobby/shell/countdown.h"
#include "missions.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "wire/idle.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_characterdata_string;
using TextManager::GetString;

namespace ProcessButton {
namespace {

using Board = RewardBoardTemplate_;
using Levels = RewardBoardLvTemplate_;

Window DiceMissionBoardObj{Lasts::screen};

size_t missionsOfToday() { return split(playerinfo::Data_string[ST_characterdata_string::DailyTribe], '#').size(); }

void addMissions(std::vector<Mission>& all, ST_characterdata_string list, ST_characterdata_string dice,
                 ST_characterdata_string ends) {
  if (playerinfo::Data_string[list].empty()) return;
  const auto missions = split(playerinfo::Data_string[list], '#'), away = split(playerinfo::Data_string[dice], '#'),
             times = split(playerinfo::Data_string[ends], '#');
  for (size_t i = 0; i < missions.size(); ++i) {
    const auto fields = GameManager::parts(missions[i], '*', 2);
    Mission mission{int(all.size()), readInt(fields[1]).value_or(0), Mission::State(readInt(fields[0]).value_or(0))};
    if (i < times.size()) mission.end = readDate(times[i]).value_or(0);
    if (i < away.size())
      for (const auto die : split(away[i], '*'))
        if (const int kind = readInt(die).value_or(0); kind > 0) mission.dice.push_back(kind);
    all.push_back(mission);
  }
}

bool isShown(const Mission& mission) {
  return mission.row > 0 && mission.row < rows(Table::RewardBoardTemplate) && mission.state != Mission::claimed &&
         number(Board::Level, mission.row) <= playerinfo::Data_int[ST_characterdata_int::MissionLevel];
}

float vipReduction() {  // in percent
  const int vip = int(playerinfo::Data_int[ST_characterdata_int::vip]);
  return vip < 1 ? 0 : float(number(vip_::BenefitValue3, vip)) / 100;
}

void claim(const Mission& mission) {
  const size_t today = missionsOfToday(), place = size_t(mission.place);
  const bool ofToday = place < today;
  sendtotalpacket(
      ofToday ? Totalpacket_type::missionReward : Totalpacket_type::remainMissionReward,
      cell(Board::Reward_Type, mission.row), cell(Board::Exp, mission.row),
      std::string(cell(Board::Reward_value, mission.row)) + "#" + std::to_string(ofToday ? place : place - today));
}

void SelectSoloTab();

void addItem(Node grid, const Mission& mission) {
  const Node item = GetPrefabsBase("DiceMissionBoard/DiceMissionBoard_Item", grid);
  item.rename("DiceMissionBoard_Item" + std::to_string(mission.place));
  item.text("MissionTitle", GetString(cell(Board::Title, mission.row)));
  for (int star = 1; star <= 6; ++star)
    item.show("LevelOfDifficulty/Star" + std::to_string(star) + "/StarOn", star <= number(Board::Grade, mission.row));
  const Node reward = item.find("IconRewardBG");
  GameManager::SetSpriteAndNameForReactionReward(
      goodsIn(Board::Reward_Type, mission.row),
      {.Obj = reward.find("IconReward"), .ObjName = reward.find("RewardNumb"), .uiButton = reward.find("IconReward")});

  const size_t places = split(cell(Board::Tribe_type, mission.row), '#').size();
  for (size_t i = 0; i < 3; ++i) {
    const Node place = item.find("Dice/Place" + std::to_string(i + 1));
    place.show(i < places);
    place.show("IconDice", i < mission.dice.size());
    if (i < mission.dice.size()) SetDiceImage(place.find("IconDice"), cell(diceTemplate_::icon, mission.dice[i]));
  }

  const bool back = mission.isBack(), away = mission.state == Mission::away && !back;
  item.show("Back", back);
  item.show("BtnReward", back);
  item.show("BtnSending", away);
  item.show("BtnSend", !back && !away);
  item.text(
      "BtnSend/MissionTime",
      formatSpan(wire::missionTime(tables(), mission.row, playerinfo::Data_int[ST_characterdata_int::vip]), "H:mm:ss"));
  if (away) countDown(item.find("BtnSending/MissionTime"), mission.end, "", SelectSoloTab, "H:mm:ss");
  onClick(item.find("BtnSend"), [mission] { ShowMissionBoardPopup(mission); });
  onClick(item.find("BtnReward"), [=] {
    item.find("BtnReward").hide();
    claim(mission);
  });
}

void showLevel(Node info) {
  const int64_t experience = playerinfo::Data_int[ST_characterdata_int::MissionExp];
  int next = 2;
  while (next < rows(Table::RewardBoardLvTemplate) && !cell(Levels::Need_exp, next).empty() &&
         number(Levels::Need_exp, next) <= experience)
    ++next;
  const bool isHighest = next >= rows(Table::RewardBoardLvTemplate) || cell(Levels::Need_exp, next).empty();
  const float share = isHighest ? 1 : float(experience) / float(number(Levels::Need_exp, next));
  info.text("MissionBoardLevel/MissionBoardLevelText", TextManager::levelText(cell(Levels::Level, next - 1)));
  info.fill("Gage", share);
  info.text("Gage/Gage", isHighest ? "MAX" : formatText("{0:0.##}%", share * 100));
}

void SelectSoloTab() {
  if (!DiceMissionBoardObj) return;
  showLevel(DiceMissionBoardObj.find("MissionInfo"));
  DiceMissionBoardObj.show("VIPBuff", vipReduction() > 0);
  DiceMissionBoardObj.text("VIPBuff/Benefit", formatText(GetString("PB_TEXT_VIPBENEFIT_MISSION"), vipReduction()));
  const Node grid = DiceMissionBoardObj.find("Solo/Scroll/Grid");
  clear(grid);
  for (const Mission& mission : missions())
    if (isShown(mission)) addItem(grid, mission);
  grid.get<Grid>()->reposition();
  DiceMissionBoardObj.show("Solo/Empty", grid.childCount() == 0);
  if (const auto day = readDate(playerinfo::Data_string[ST_characterdata_string::dailyMission]))
    countDown(DiceMissionBoardObj.find("MissionInfo/ResetTime"), midnightAfter(*day), "", {}, "H:mm:ss");
}

void OpneMissionBorad() {
  openWindow(DiceMissionBoardObj, "DiceMissionBoard/DiceMissionBoard", {}, {"Close"});
  onClick(DiceMissionBoardObj.find("BtnRule"), ShowHelpShortPopUp, "PB_TEXT_REWARDBOARD_HELP_TITLE",
          "PB_TEXT_REWARDBOARD_HELP_DESC");
  onClick(DiceMissionBoardObj.find("Guild/BtnReset"), SelectSupportHero);
  SelectSoloTab();
}
const MapPlaces places{{"Pub", OpneMissionBorad, missionReddotCheck}};

void redraw(const GameManager::Reply&) { SelectSoloTab(); }
const GameManager::Replies replies{{Totalpacket_type::missionInfo, redraw},
                                   {Totalpacket_type::missionReward, redraw},
                                   {Totalpacket_type::remainMissionReward, redraw}};

void onNewMissions(const GameManager::Record& record) {  // a new day has begun
  if (readInt(record.key) != int(ST_characterdata_string::dailyMission)) return;
  destroy(MissionBoardPopup);
  UIManager::instance->after("missions", 0, SelectSoloTab);  // waits for the rest of the same answer
}
const GameManager::Records records{{wire::BT_::characterdata_string, onNewMissions}};

}  // namespace

bool Mission::isBack() const { return state == away && end <= GameManager::GetDatetimeNow(); }

std::vector<Mission> missions() {
  using enum ST_characterdata_string;
  std::vector<Mission> all;
  addMissions(all, DailyTribe, Dispatching, MissionTime);
  addMissions(all, RemainDipatch, RemainDipatchHero, RemainDipatchTime);
  return all;
}

int missionReddotCheck() {
  return int(std::ranges::count_if(missions(), [](const Mission& mission) {
    return isShown(mission) && (mission.state == Mission::ready || mission.isBack());
  }));
}

}  // namespace ProcessButton
