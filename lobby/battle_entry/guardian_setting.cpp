#include "guardian_setting.h"

#include "core/game_data_lookups.h"
#include "core/guardians.h"
#include "core/playerinfo.h"
#include "core/text_lookups.h"
#include "core/util.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/state.h"
#include "guardian_calculator.h"
#include "net/answers.h"
#include "punitive_lobby.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/windows.h"

using namespace GameDataManager;
using playerinfo::inventory_Guardian;
using TextManager::GetString;

namespace ProcessButton {
namespace {

constexpr int pieces = GuardianPiece::all;

struct State {
  int guardian = 1, piece = 0;  // what is shown
  std::vector<bool> joinsHunt;  // one for each guardian of the list
};
PerLogin<State> s;

int guardians() { return int(filledRows(GuardianTemplate_::index).size()); }

bool isOwned(int guardian) { return inventory_Guardian.contains(guardian); }

bool canPay(int step) {
  using C = GuardianEnchant_;
  return playerinfo::GetUserGoodsInfo(number(C::materialType, step)) >= number(C::materialValue, step) &&
         playerinfo::GetUserGoodsInfo(number(C::materialType2, step)) >= number(C::materialValue2, step);
}

bool canEnhance() {
  const GuardianPiece piece(s->guardian, s->piece);
  return piece.step && piece.level >= piece.start() && piece.level < piece.end() && canPay(piece.step);
}

// True if all equipment is at the last level of its step. False in the final step: it has only one level, so none of the
// pieces has been upgraded there.
bool canEvolve() {
  bool isUpgraded = false;
  for (int i = 0; i < pieces; ++i) {
    const GuardianPiece piece(s->guardian, i);
    if (!piece.step || piece.level < piece.end()) return false;
    isUpgraded |= piece.level > piece.start();
  }
  return isUpgraded;
}

void showStats(Node window) {
  window.text("Strength", formatText("{0} {1:N0}", GetString("UI_DiceInfo_DpsTitle"), guardianDamagePerSecond(s->guardian)));
  for (int stat = 0; stat < pieces; ++stat) {
    const int bonus = GetGuardianAddAbilityStat(s->guardian, stat);
    const std::string place = std::to_string(stat + 1);
    window.text("GuadianAbility/NormalAbilityText" + place, guardianStatText(s->guardian, stat, 0));
    window.text("GuadianAbility/NormalAbilityPlusText" + place, bonus > 0 ? guardianGain(s->guardian, stat, 0, bonus) : "");
  }
}

void showPiece(Node equipment) {
  using C = GuardianEnchant_;
  const auto items = equipment.find("EquipmentGrid").children();
  for (int i = 0; i < pieces; ++i) {
    items[size_t(i)].text("EquipmentName", TextManager::levelText(GuardianPiece(s->guardian, i).level));
    items[size_t(i)].show("Chosen", i == s->piece);
  }
  const GuardianPiece piece(s->guardian, s->piece);
  if (!piece.step) return;
  const auto cost = [&](const char* label, int goods, int amount) {
    const int64_t ownedAmount = playerinfo::GetUserGoodsInfo(goods);
    equipment.text(label, formatText("{0} {1}/{2}", GetGoodsInfoTemplateData(goods, GoodsInfoTemplate_::name),
                                     Util::ToPrice(ownedAmount), Util::ToPrice(amount)));
  };
  cost("EquipmentStat/StatText1", number(C::materialType, piece.step), number(C::materialValue, piece.step));
  cost("EquipmentStat/StatText2", number(C::materialType2, piece.step), number(C::materialValue2, piece.step));
  const int bonus = GetGuardianAddAbilityStat(s->guardian, s->piece),
            next = bonus + number(C::lvUpDamage + s->piece, piece.step);
  equipment.text("EquipmentStat/StatPlusText1",
                 GetAddAbilityString(s->piece) + " " + guardianGain(s->guardian, s->piece, bonus, next));
}

void showPrice(Node place, int guardian) {
  place.sprite("Dia", cell(GoodsInfoTemplate_::icon, number(GuardianTemplate_::buyType, guardian)));
  place.text("Price", Util::ToPrice(number(GuardianTemplate_::buyPrice, guardian)));
}

void showSelected() {
  const Node window = GuardianSetting.find("GuadianWindow");
  const bool owned = isOwned(s->guardian);
  window.sprite("IconGuardian", cell(GuardianTemplate_::icon, s->guardian));
  window.text("GuardianName", guardianName(s->guardian));
  showStats(window);
  window.show("Equipment", owned);
  window.show("BtnBuy", !owned);
  GuardianSetting.show("Hint", owned && !s->joinsHunt[size_t(s->guardian - 1)]);
  if (owned) showPiece(window.find("Equipment"));
  else showPrice(window.find("BtnBuy"), s->guardian);
}

std::string request(int action, const std::string& value) {
  return formatText("{0},{1},{2},{3}", action, s->guardian - 1, s->guardian, value);
}
void send(int action, const std::string& value = "") {
  sendpackettext(wire::PACKETTYPE::PT_ProcessGuardian, request(action, value));
}

constexpr int buyAction = 0, saveAction = 5;

std::string joiningGuardians() {
  std::string places = "0,";
  for (size_t i = 0; i < 10; ++i) places += (i < s->joinsHunt.size() && s->joinsHunt[i] ? std::to_string(i + 1) : "0") + "#";
  return places;
}

void showList();

void selectGuardian(int guardian) {
  s->guardian = guardian;
  showList();
  showSelected();
}

void askToBuy(int guardian) {
  selectGuardian(guardian);
  const int goods = number(GuardianTemplate_::buyType, guardian), price = number(GuardianTemplate_::buyPrice, guardian);
  const int64_t ownedAmount = playerinfo::GetUserGoodsInfo(goods);
  if (ownedAmount < price) return SimpleMessageBox("SVR_TEXT_LACKMETARIAL");
  const Node box = CreateEventMessageBox("UI_GuardianSetting_BuyPopup_Title", "UI_GuardianSetting_BuyPopup_Desc",
                                         [] { send(buyAction); });
  box.text("JustLabel", formatText(GetString("UI_GuardianSetting_BuyPopup_Desc"), guardianName(guardian),
                                   GetGoodsInfoTemplateData(goods, GoodsInfoTemplate_::name), Util::ToPrice(ownedAmount),
                                   Util::ToPrice(price)));
}

void loadJoining() {
  s->joinsHunt.assign(size_t(guardians()), false);
  const auto sent = split(playerinfo::Data_string[playerinfo::ST_characterdata_string::punitiveGuardian], '#');
  for (size_t i = 0; i < std::min(sent.size(), s->joinsHunt.size()); ++i) s->joinsHunt[i] = readInt(sent[i]).value_or(0) > 0;
}

// The first tap shows a guardian. Further taps add it to the hunt or remove it.
void press(int guardian) {
  if (guardian == s->guardian && isOwned(guardian)) {
    s->joinsHunt[size_t(guardian - 1)].flip();
    sendInBackground(wire::PACKETTYPE::PT_ProcessGuardian, request(saveAction, joiningGuardians()));
  }
  selectGuardian(guardian);
}

void showList() {
  const Node list = GuardianSetting.find("GuadianScrollView/Grid");
  clear(list);
  for (int guardian = 1; guardian <= guardians(); ++guardian) {
    const Node item = GetPrefabsBase("DicePunish/PunishGuardian_Item", list);
    item.sprite("IconGuardian", cell(GuardianTemplate_::icon, guardian));
    item.text("GuardianName", guardianName(guardian));
    item.text("Strength", formatText("{0:N0}", guardianDamagePerSecond(guardian)));
    item.show("BgOn", guardian == s->guardian);
    item.show("Line", s->joinsHunt[size_t(guardian - 1)]);
    item.show("SellGuardian", !isOwned(guardian));
    showPrice(item.find("SellGuardian"), guardian);
    onClick(item.find("BgOff"), press, guardian);
    onClick(item.find("SellGuardian/Cover"), askToBuy, guardian);
  }
  list.get<Grid>()->reposition();
}

void improve(int action) {
  const bool isPossible = action == 1 ? canEnhance() : canEvolve();
  if (isPossible) send(action, std::to_string(s->piece));
  else SimpleMessageBox(action == 1 ? "SVR_GUARDIANSETTING_ENHANCE_FALE" : "SVR_GUARDIANSETTING_EVOLUTION_FALE");
}

void PT_ProcessGuardian(const GameManager::Reply& reply) {
  drawPunitiveGuardians();
  if (!GuardianSetting || reply.number(2) == saveAction) return;
  if (reply.number(2) == buyAction) loadJoining();
  showList();
  showSelected();
}
const GameManager::OnSuccess replies{{wire::PACKETTYPE::PT_ProcessGuardian, PT_ProcessGuardian}};

}  // namespace

void OpenGuardianSetting() {
  *s = {};
  loadJoining();

  openWindow(GuardianSetting, "DicePunish/PunishGuardianSetting");
  for (const char* button : {"BtnClose", "Back"})  // saves at the tap, as the player may quit before the window has closed
    AddOnClickEvent(GuardianSetting.find(button), [] { send(saveAction, joiningGuardians()); });
  const Node equipment = GuardianSetting.find("GuadianWindow/Equipment");
  const auto items = equipment.find("EquipmentGrid").children();
  for (int i = 0; i < pieces; ++i)
    onClick(items[size_t(i)].find("EquipmentBG"), [i] {
      s->piece = i;
      showSelected();
    });
  onClick(equipment.find("BtnEnhance"), improve, 1);
  onClick(equipment.find("BtnEvolution"), improve, 2);
  onClick(equipment.find("BtnHeroEnhance"), [] { OnClickGuardianAllEnhancePopup(s->guardian); });
  onClick(GuardianSetting.find("GuadianWindow/BtnBuy"), [] { askToBuy(s->guardian); });
  showList();
  showSelected();
}

}  // namespace ProcessButton
