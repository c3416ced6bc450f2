#include "mastery.h"

#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "dice_page.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "net/answers.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/windows.h"
#include "wire/mastery.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using TextManager::GetString;

namespace ProcessButton {
namespace {

std::string describe(int type, int value, const std::string& key) {
  if (type <= 3) return formatText(GetString(key), float(value) / 100);
  if (type == 4) return formatText(GetString(key), value);
  const auto v = [value](int place) {
    return readInt(cell(MasterySpecialTemplate_::Value1 + (place - 1), value)).value_or(0);
  };
  const std::string text = GetString(cell(MasterySpecialTemplate_::MasterySpecialDesc_Key, value));
  switch (value) {
    case 1: return formatText(text, v(1), v(2) / 100);
    case 4: return formatText(text, v(1) / 100, v(2));
    case 5: return formatText(text, v(1) / 1000, v(2));
    case 7:
    case 8: return formatText(text, v(1), v(2), v(3) / 100);
    default: return formatText(text, v(1), v(2), v(3), v(4));
  }
}

int64_t pointsSpent() {
  return wire::masteryPointsSpent(playerinfo::Data_string[playerinfo::ST_characterdata_string::MasteryData]);
}

void SetMasteryPoint(int line, int place) {
  SoundManager::Play(SoundType::SE_MasteryClick);
  sendpackettext(PACKETTYPE::PT_ProcessMastery, formatText("0,{0},{1}", line, place));
}

void InitMasteryPoint() {
  if (pointsSpent() == 0) return SimpleMessageBox("PB_MASTERY_NOPOINTSPENT");
  CreateEventMessageBox("UI_Mastery_Reset", "UI_Mastery_ResetDesc",
                        [] { sendpackettext(PACKETTYPE::PT_ProcessMastery, "1"); });
}

void ShowMasteryInfoWindow(const MasteryData& data) {
  DiceMessageBox("MASTERY_POINTBOX_TITLE", describe(data.MasteryType, data.MasteryValue, data.MasteryDesc_Key));
}

void addBonus(Node row, const MasteryData& data, int place) {
  const Node bonus = GetPrefabsBase("DiceMastery/Masteryitem_item", row);
  const int points = playerinfo::GetMasteryPointUseCount(data.MasteryLine, place);
  const bool isOpen = playerinfo::GetTotalCriticalDamage() >= data.LimiteCritical;
  bonus.text("Label", std::to_string(points) + "/" + std::to_string(data.MaxPoint));
  bonus.sprite("Sprite/Icon", data.MasteryIcon);
  bonus.show("Sprite/Fx", isOpen && points > 0);
  bonus.show("Cover", !isOpen || points == 0);
  bonus.find("Cover").setAlpha(isOpen ? 0.3f : 1);  // a tap buys the first point and removes the cover
  for (const char* part : {"Sprite", "Cover"})
    if (isOpen) onSilentClick(bonus.find(part), [line = data.MasteryLine, place] { SetMasteryPoint(line, place); });
    else onClick(bonus.find(part), SimpleMessageBox, "PB_MASTERY_NOTENOUGH_LIMITECRI");
  onClick(bonus.find("Info"), ShowMasteryInfoWindow, data);
}

// Even and odd lines have a grid each. A bonus's place is counted within its grid.
void draw() {
  if (!masteryPopup) return;
  const int64_t power = playerinfo::Data_int[ST_characterdata_int::highCombatPower];
  const Node summary = masteryPopup.find("Bottom/Guild"), list = masteryPopup.find("Bottom/Scroll/Grid");
  summary.text("CurrentValue/CurrentCri/Condition/Label", formatText("{0:N0}%", playerinfo::GetTotalCriticalDamage()));
  const int next = GetMasteryNextCombatPower(power);
  summary.text("CurrentValue/CurrentPower/Condition/Label", formatText(next == 0 ? "{0:N0}" : "{0:N0}/{1:N0}", power, next));
  summary.text("recommend", GetString("PB_MASTERY_REMAINPOINT") + " : " + std::to_string(masteryPointsLeft()));
  clear(list);
  for (const auto& group : MasterFullListData()) {
    const Node item = GetPrefabsBase("DiceMastery/Mastery_item", list);
    if (!group.empty()) item.text("Condition/Label", std::to_string(group.front().LimiteCritical) + "%");
    for (const MasteryData& data : group) {
      const Node row = item.find(data.MasteryLine % 2 ? "Grid3" : "Grid2");
      addBonus(row, data, row.childCount());
      row.get<Grid>()->reposition();
    }
  }
  list.get<Grid>()->reposition();
}

void changed(const GameManager::Reply& reply) {
  if (reply.success) draw();
  CheckMasteryReddot();
}

const GameManager::Replies replies{{PACKETTYPE::PT_ProcessMastery, changed}};

}  // namespace

void CheckMasteryReddot() {
  if (const Node page = GameManager::dicePage()) page.show("BtnMastery/RedDot", masteryPointsLeft() > 0);
}

int masteryPointsLeft() {
  const auto& account = playerinfo::Data_int;
  return int(
      wire::masteryPoints(tables(), account[ST_characterdata_int::highCombatPower], account[ST_characterdata_int::vip]) -
      pointsSpent());
}

void ShowMasteryPopup() {
  if (masteryPopup || !GameManager::dicePage()) return;
  openWindow(masteryPopup, "DiceMastery/DiceMastery", CheckMasteryReddot);
  onClick(masteryPopup.find("BtnRule"), ShowHelpShortPopUp, "MASTERY_POINTBOX_TITLE", "MASTERY_POINTBOX_TEXT");
  onClick(masteryPopup.find("BtnReset"), InitMasteryPoint);
  draw();
}

}  // namespace ProcessButton
