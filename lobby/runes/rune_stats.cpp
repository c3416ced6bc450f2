#include "rune_stats.h"

#include "core/game_data.h"
#include "core/rune_bonus.h"
#include "engine/format.h"
#include "runes.h"
#include "ui/loaders.h"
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

// Attack, critical hits and speed in percent, with what the big rune makes of them.
std::array<float, 3> sumsOf(const RuneGroup& group) {
  int attack = 0, critical = 0, speed = 0;
  SetRunePlaneBonusStat_Type(join(group, '#', &Rune::key), attack, critical, speed);
  std::array sums{float(attack) / 100, float(critical) / 100, float(speed) / 100};
  for (const auto& [stat, percent] : buffsOf(group[0].kind(), group[0].level())) sums[size_t(stat)] *= 1 + percent / 100;
  return sums;
}

}  // namespace

void ShowRuneDetailStat(int colour) {
  const RuneGroup group = runesOn(currentRunePage(), colour);
  openWindow(DiceRuneStatPopUpObj, "RunePopUp/DiceRuneStatPopUp");
  const Node popup = DiceRuneStatPopUpObj;
  popup.text("Name", nameOfColour(colour));
  popup.text("SpecialPowerUp/UpRate",
             std::to_string(int(getRuneSpecialSkillAddDamagePercent(join(group, '#', &Rune::key)))) + "%");
  const auto places = popup.find("Places").children();
  for (size_t place = 0; place < group.size(); ++place) drawPlace(places.at(place), group[place]);
  const auto sums = sumsOf(group);
  for (size_t stat = 0; stat < sums.size(); ++stat)
    popup.text("Summary/Rate" + std::to_string(stat + 1), formatText("{0:F2}%", sums[stat]));
}

}  // namespace ProcessButton
