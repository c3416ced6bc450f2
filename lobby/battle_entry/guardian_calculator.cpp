#include "guardian_calculator.h"

#include "core/game_data.h"
#include "core/guardians.h"
#include "core/playerinfo.h"
#include "core/util.h"
#include "engine/button.h"
#include "engine/format.h"
#include "engine/state.h"
#include "ui/message_box.h"
#include "ui/windows.h"

using namespace GameDataManager;
using C = GuardianEnchant_;

namespace ProcessButton {
namespace {

Window AllEquipEnhancePopup{Lasts::screen};
PerLogin<std::vector<int>> selectedPieces;  // pieces of equipment

struct Plan {
  int64_t cost = 0, cost2 = 0;
  std::array<int, GuardianPiece::all> levels{};
};

Plan planFor(int guardian) {
  Plan plan;
  for (const int i : *selectedPieces) {
    const GuardianPiece piece(guardian, i);
    const int64_t price = number(C::materialValue, piece.step), price2 = number(C::materialValue2, piece.step);
    const int64_t owned = playerinfo::GetUserGoodsInfo(number(C::materialType, piece.step)),
                  owned2 = playerinfo::GetUserGoodsInfo(number(C::materialType2, piece.step));
    for (int& levels = plan.levels[size_t(i)];
         piece.level + levels < piece.end() && owned >= plan.cost + price && owned2 >= plan.cost2 + price2; ++levels) {
      plan.cost += price;
      plan.cost2 += price2;
    }
  }
  return plan;
}

Node pieceNode(int piece) { return AllEquipEnhancePopup.find("Equipment/Equipment" + std::to_string(piece + 1)); }

void draw(int guardian) {
  const Plan plan = planFor(guardian);
  for (int i = 0; i < GuardianPiece::all; ++i) {
    const int bonus = GetGuardianAddAbilityStat(guardian, i), levels = plan.levels[size_t(i)];
    const int gain = levels ? levels * number(C::lvUpDamage + i, GuardianPiece(guardian, i).step) : 0;
    pieceNode(i).text("BeforeAbility", guardianStatText(guardian, i, bonus));
    pieceNode(i).text("AfterAbility", guardianGain(guardian, i, bonus, bonus + gain));
  }
  AllEquipEnhancePopup.text("NeedGoods/NeedMaterial", Util::ToPrice(plan.cost));
  AllEquipEnhancePopup.text("NeedGoods/NeedMaterial2", Util::ToPrice(plan.cost2));
}

void selectPiece(int guardian, int piece, bool on) {
  std::erase(*selectedPieces, piece);
  if (on) selectedPieces->push_back(piece);
  if (on && planFor(guardian).levels[size_t(piece)] == 0) {
    const GuardianPiece full(guardian, piece);
    SimpleMessageBox(full.level >= full.end() ? "PB_TEXT_BIGRUNE_NOT_INHANCE1" : "SVR_TEXT_LACKMETARIAL");
    return pieceNode(piece).find("CheckBox/Toggle").get<Toggle>()->set(false);
  }
  draw(guardian);
}

}  // namespace

void OnClickGuardianAllEnhancePopup(int guardianId) {
  selectedPieces->clear();
  openWindow(AllEquipEnhancePopup, "DicePunish/AllEnhancePopUp");
  const int step = GuardianPiece(guardianId, 0).step;
  for (const auto& [picture, goods] : {std::pair("NeedGoods/NeedMaterialType", C::materialType),
                                       std::pair("NeedGoods/NeedMaterialType2", C::materialType2)})
    AllEquipEnhancePopup.sprite(picture, cell(GoodsInfoTemplate_::icon, number(goods, step)));
  for (int i = 0; i < GuardianPiece::all; ++i)
    pieceNode(i).find("CheckBox/Toggle").get<Toggle>()->onChange = [guardianId, i](bool on) {
      selectPiece(guardianId, i, on);
    };
  draw(guardianId);
}

}  // namespace ProcessButton
