#include "rune_stats.h"

#include "core/rune_bonus.h"
#include "engine/format.h"
#include "ui/windows.h"

namespace ProcessButton {
namespace {

Window DiceRuneStatPopUpObj{Lasts::page};

void drawPlace(Node place, const Rune& rune) {
  const bool isFilled = rune && rune.row();
  for (const char* part : {"Rune", "Name", "Stat"}) place.show(part, isFilled);
  if (!isFilled) return;
  drawRune(place.find("Rune"), rune);
  place.text("Name", rune.name());
  place.text("Stat", rune.effect());
}

}  // namespace

std::array<float, 3> statBonuses(const RuneGroup& group) {
  std::array<int, 3> sums{};  // in hundredths
  SetRunePlaneBonusStat_Type(join(group, '#', &Rune::key), sums[0], sums[1], sums[2]);
  for (const auto& [stat, share] : buffsOf(group[0].kind(), group[0].level()))
    sums[size_t(stat)] += int(share * float(sums[size_t(stat)]));
  return {float(sums[0]) / 100, float(sums[1]) / 100, float(sums[2]) / 100};
}

void ShowRuneDetailStat(int colour) {
  const RuneGroup group = runesOn(currentRunePage(), colour);
  openWindow(DiceRuneStatPopUpObj, "RunePopUp/DiceRuneStatPopUp");
  const Node popup = DiceRuneStatPopUpObj;
  popup.text("Name", nameOfColour(colour));
  popup.text("SpecialPowerUp/UpRate",
             std::to_string(int(getRuneSpecialSkillAddDamagePercent(join(group, '#', &Rune::key)))) + "%");
  const auto places = popup.find("Places").children();
  for (size_t place = 0; place < group.size(); ++place) drawPlace(places.at(place), group[place]);
  const auto sums = statBonuses(group);
  for (size_t stat = 0; stat < sums.size(); ++stat)
    popup.text("Summary/Rate" + std::to_string(stat + 1), formatText("{0:F2}%", sums[stat]));
}

}  // namespace ProcessButton
