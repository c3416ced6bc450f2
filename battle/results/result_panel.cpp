#include "battle/results/result_panel.h"

#include "battle/base/battle_manager.h"
#include "core/text_manager.h"
#include "engine/grid.h"
#include "engine/tween.h"
#include "ui/animations.h"
#include "ui/ask_popup.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/moment.h"
#include "ui/rewards.h"

Node createResultPanel(std::string_view name) {
  destroy(ProcessButton::askpopupobj);
  return ProcessButton::GetPrefabsBase(name, BattleManager::instance->battleObj);
}

Routine revealResult(Node result, bool won) {
  const Node skip = result.find("Skip"), rewards = result.findOptional("ScrollTotal");
  const std::array window{result.find("Window"), result.find("Dummy")};
  ProcessButton::AddOnClickEvent(skip, ProcessButton::skipStep);
  for (const Node part : window) part.hide();
  rewards.hide();
  if (won) {
    co_await ProcessButton::step(result, 1.1f);
    result.show("backwin/Confetti");
  }
  co_await ProcessButton::step(result, won ? 0.6f : 1.2f);
  for (const Node part : window) part.show();
  co_await ProcessButton::step(result, 0.5f);
  rewards.show(!GameManager::isBattleResultOpen);  // the details take their place
  co_await ProcessButton::step(result, 0.2f);
  destroy(skip);
}

void listRewards(Node grid, const std::vector<wire::Goods>& rewards) {
  for (const wire::Goods& reward : rewards) {
    const Node item = ProcessButton::GetPrefabsBase("DicePunish/PunishResultReward_Item", grid);
    GameManager::SetSpriteAndNameForReactionReward(
        reward, {.Obj = item.find("IconReward"), .ObjName = item.find("IconName"), .Count = item.find("Count")});
  }
  grid.get<Grid>()->reposition();
}

namespace GameManager {
namespace {

RoutineRef toggling;

constexpr std::array titles{"RewardName1", "RewardName2", "RewardName3"};
constexpr std::array rows{"Grid/Result_item1", "Grid/Result_item2", "Grid/Result_item3"};

void play(Ref<Tween> tween, bool forward) {
  if (tween) forward ? tween->forward() : tween->reverse();
}

// Shows the details instead of the rewards, or the other way round.
void showDetails(Node result, bool on) {
  const Node details = result.find("Dummy/DetailScore");
  for (const char* title : titles) play(details.find(title).get<TweenAlpha>(), on);
  for (const char* row : rows) details.show(row, on);
  result.text("Dummy/TotalScore/Details", TextManager::GetString(on ? "UI_DiceRune_Back" : "UI_Result_Details"));
  result.show("ScrollTotal", !on);
  if (on) ProcessButton::ResetTweenComponentsInChildren(details.find("Grid"), true);
}

Routine toggleDetails(Node result, bool open) {
  if (!open) showDetails(result, false);
  play(result.find("Button").get<TweenPosition>(), open);
  co_await Seconds(0.5f);
  if (!result) co_return;
  if (open) showDetails(result, true);
  result.find("Dummy/TotalScore/Arrow").rotate(open ? 180 : 0);
}

}  // namespace

Routine UpdateNumIncrease(Node result, int trophy, int gold, int crystal) {
  co_await Until{[result] { return !result || result.shown("Dummy"); }};
  co_await Seconds(0.5f);
  constexpr float interval = 0.03f;
  constexpr int steps = 50;
  const std::pair<const char*, int> totals[] = {{"Trophy", trophy}, {"Gold", gold}, {"Dia", crystal}};
  for (int step = 1; step <= steps && result; ++step) {
    for (const auto& [name, total] : totals) {
      const bool atOnce = step == steps || (trophy < 0 && total >= 0);  // after a loss, only the trophies are animated
      const int limit = step * std::max(std::abs(total) / steps, 1);
      result.text("Dummy/TotalScore/" + std::string(name) + "/Value",
                  std::to_string(atOnce ? total : std::clamp(total, -limit, limit)));
    }
    co_await Seconds(interval);
  }
}

void battleResult(Node result) {
  toggling.stop();
  isBattleResultOpen = !isBattleResultOpen;
  toggling = UIManager::instance->start(toggleDetails(result, isBattleResultOpen));
}

}  // namespace GameManager
