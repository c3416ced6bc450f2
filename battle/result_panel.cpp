#include "result_panel.h"

#include "engine/tween.h"
#include "ui/animations.h"
#include "ui/loaders.h"

namespace GameManager {
namespace {

RoutineRef folding;

constexpr std::array titles{"RewardName1", "RewardName2", "RewardName3"};
constexpr std::array rows{"Grid/Result_item1", "Grid/Result_item2", "Grid/Result_item3"};

void play(Ref<Tween> tween, bool forward) {
  if (tween) forward ? tween->forward() : tween->reverse();
}

Routine fold(Node result, bool out) {
  const Node details = result.find("Dummy/DetailScore");
  const auto showTitles = [details](bool on) {
    for (const char* title : titles) play(details.find(title).get<TweenAlpha>(), on);
  };
  if (!out) {
    showTitles(false);
    for (const char* row : rows) details.show(row, false);
  }
  play(result.find("Button").get<TweenPosition>(), out);
  co_await Seconds(0.5f);
  if (!result) co_return;
  if (out) {
    showTitles(true);
    for (const char* row : rows) {
      details.show(row);
      ProcessButton::ResetTweenComponentsInChildren(details.find(row), true);
    }
  }
  result.find("Dummy/TotalScore/Arrow").rotate(out ? 180 : 0);
}

}  // namespace

Routine UpdateNumIncrease(Node result, int trophy, int gold, int crystal) {
  co_await Seconds(0.5f);
  constexpr float gap = 0.03f;
  constexpr int most = 50;
  const std::array goals{trophy, gold, crystal};
  constexpr std::array labels{"Trophy", "Gold", "Dia"};
  for (int step = 1; step <= most && result; ++step) {
    for (size_t i = 0; i < goals.size(); ++i) {
      const int shown = step * std::max(std::abs(goals[i]) / most, 1);
      const int now = step == most ? std::abs(goals[i]) : std::min(shown, std::abs(goals[i]));
      result.text("Dummy/TotalScore/" + std::string(labels[i]) + "/Value", std::to_string(goals[i] < 0 ? -now : now));
    }
    co_await Seconds(gap);
  }
}

void battleResult(Node result, bool isAuto) {
  if (isAuto && isBattleResultOpen) return;
  folding.stop();
  isBattleResultOpen = !isBattleResultOpen;
  folding = ProcessButton::uiRoot().get<UIManager>()->start(fold(result, isBattleResultOpen));
}

}  // namespace GameManager
