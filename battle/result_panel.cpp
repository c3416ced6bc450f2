#include "result_panel.h"

#include "core/game_data.h"
#include "core/playerinfo.h"
#include "engine/format.h"
#include "engine/tween.h"
#include "ui/animations.h"
#include "ui/loaders.h"

using namespace GameDataManager;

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

// "state*row*progress*..." entries; a finished quest counts no more.
bool asksForKills(std::string_view quests, const std::function<int(int row)>& kind,
                  const std::function<float(int row)>& target) {
  for (const auto entry : split(quests, '#')) {
    if (entry.empty()) continue;
    const auto fields = split(entry, '*');
    if (fields.size() < 3) throw std::runtime_error("a quest of the account is damaged: " + std::string(entry));
    const int row = parseInt(fields[1]);
    const bool finished = fields[0] != "0" && target(row) <= parseFloat(fields[2]);
    const auto asked = wire::DailyQuestIndex_(kind(row));
    if (!finished && asked >= wire::DailyQuestIndex_::NomarlMonster && asked <= wire::DailyQuestIndex_::BossMonster)
      return true;
  }
  return false;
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

void CheckBattleEventQuest() {
  using playerinfo::ST_characterdata_string;
  const auto& texts = playerinfo::Data_string;
  const auto eventKind = [](int row) { return number(EventQuestTemplate_::questtype, row); };
  const auto eventTarget = [](int row) { return decimal(EventQuestTemplate_::questvalue, row); };
  bCheckQuest = bCheckQuest ||
                asksForKills(
                    texts[ST_characterdata_string::dailyQuestInfo],
                    [](int row) { return number(DailyQuestRewardTemplate_::playType, row); },
                    [](int row) { return decimal(DailyQuestRewardTemplate_::MaxCount, row); }) ||
                asksForKills(texts[ST_characterdata_string::SpecialEvent], eventKind, eventTarget) ||
                asksForKills(texts[ST_characterdata_string::MonthlyEvent], eventKind, eventTarget);
}

}  // namespace GameManager
