#include "power_rewards.h"

#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/state.h"
#include "guide_quest.h"
#include "lobby/chests/box_contents.h"
#include "lobby/shell/lobby_buttons.h"
#include "lobby/shell/status_bar.h"
#include "lobby/tutorial/lobby_tutorial.h"
#include "net/answers.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/rewards.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_characterdata_string;
using TextManager::GetString;

namespace ProcessButton {
namespace {

using Column = CombatPowerRewardTemplate_;

constexpr int pageSize = 3;
PerLogin<int> shownPage;

int64_t highestPower() { return playerinfo::Data_int[ST_characterdata_int::highCombatPower]; }

struct Milestone {
  int row;

  bool exists() const { return row < rows(Table::CombatPowerTemplate) && !cell(Column::Index, row).empty(); }
  int power() const { return number(Column::CombatPower, row); }
  bool reached() const { return power() <= highestPower(); }
  bool claimed() const {
    return Util::getdataparse(playerinfo::Data_string[ST_characterdata_string::CombatPowerReward], row, '#') == "1";
  }
};

// Returns the first unclaimed milestone, or none if all have been claimed.
std::optional<Milestone> GetUserCombatPowerRewardIdx() {
  for (Milestone next{1}; next.exists(); ++next.row)
    if (!next.claimed()) return next;
  return {};
}

void claim(Milestone milestone) {
  if (milestone.claimed()) return SimpleMessageBox("SVR_TEXT_ALREADYREWARD");
  if (!milestone.reached()) return SimpleMessageBox("SVR_TEXT_NOTYETREWARD_LACKPOWER");
  sendpackettext(PACKETTYPE::PT_CombatPower_Reward,
                 std::string(cell(Column::Index, milestone.row)) + "," + std::to_string(highestPower()));
}

Node addItem(Milestone milestone) {
  const Node grid = CombatPowerRewardPopup.find("Grid"), item = GetPrefabsBase("DicePopUp/AttackRate_Item", grid);
  item.text("AttackRateTxt", formatText(GetString("UI_CombatPowerReward_Value"), milestone.power()));
  const Goods reward = goodsIn(Column::RewardType, milestone.row);
  GameManager::SetSpriteAndNameForReactionReward(
      reward, {.Obj = item.find("Reward"), .Amount = item.find("Value"), .uiButton = item.find("Reward")});
  if (reward.type == goodsType::box)
    onClick(item.find("Reward"), [=] { openBoxContents(reward.which, {"icon_power", std::to_string(milestone.power())}); });
  item.show("Attack", !milestone.claimed());
  item.text("Attack/Label", ownedOfPrice(highestPower(), milestone.power()));
  item.show("BtnGet/BtnBg2", milestone.claimed() || !milestone.reached());
  item.text("BtnGet/BtnText", GetString(milestone.claimed()   ? "UI_AttackRate_complete"
                                        : milestone.reached() ? "UI_AttackRate_Receive"
                                                              : "PB_TEXT_LACKOFPOWER"));
  for (const char* button : {"BtnGet/BtnBg", "BtnGet/BtnBg2"}) onClick(item.find(button), claim, milestone);
  grid.get<Grid>()->reposition();
  return item;
}

// Shows the next page, one milestone after another.
Routine CombatPowerRewardUpdateEffect(int page) {
  const Node cover = CombatPowerRewardPopup.find("CloseCollider");
  cover.show();
  for (int place = 1; place <= pageSize; ++place) {
    const Milestone milestone{page * pageSize + place};
    if (!cover || !milestone.exists()) break;
    addItem(milestone).show("fx");
    SoundManager::Play(SoundType::SE_BattleRewardOpen);
    co_await RealSeconds(0.5f);
  }
  cover.hide();
}

void draw(bool isOpening) {
  const auto next = GetUserCombatPowerRewardIdx();
  drawLobbyButtons();
  if (!next) return destroy(CombatPowerRewardPopup);
  Milestone nextGoal = *next;
  while (nextGoal.reached() && Milestone{nextGoal.row + 1}.exists()) ++nextGoal.row;
  CombatPowerRewardPopup.text("Rate", formatText("{0:N0}/{1:N0}", playerinfo::combatPower(), nextGoal.power()));
  clear(CombatPowerRewardPopup.find("Grid"));
  const int page = (next->row - 1) / pageSize;
  const bool isNewPage = std::exchange(*shownPage, page) != page && !isOpening;
  if (isNewPage) return void(UIManager::instance->start(CombatPowerRewardUpdateEffect(page)));
  for (int place = 1; place <= pageSize; ++place)
    if (const Milestone milestone{page * pageSize + place}; milestone.exists()) addItem(milestone);
}

// Redraws the window once the player has seen the reward.
Routine CombatPowerRewardUpdate() {
  co_await Until{[] { return !isLessonOpen(); }};
  if (CombatPowerRewardPopup) draw(false);
}
const GameManager::OnSuccess successes{{PACKETTYPE::PT_CombatPower_Reward, [](const GameManager::Reply&) {
                                          UIManager::instance->start(CombatPowerRewardUpdate());
                                        }}};

std::vector<LobbyButton> buttons() {
  const auto next = GetUserCombatPowerRewardIdx();
  if (!next) return {};
  return {{.name = "AttackRate",
           .icon = "icon_power",
           .text = formatText(GetString("UI_CombatPowerReward"), next->row),
           .tap = OnClickCombatPowerReward,
           .dot = next->reached(),
           .isHighlighted = next->reached()}};
}
const LobbyButtons lobbyButtons{{LobbyEdge::right, 10, buttons}};

}  // namespace

void OnClickCombatPowerReward() {
  if (!GetUserCombatPowerRewardIdx()) return;
  GuidQuestDestroy();
  openWindow(CombatPowerRewardPopup, "DicePopUp/AttackRatePopUp", [] { GameManager::UpdateUserInfo(); });
  draw(true);
}

}  // namespace ProcessButton
