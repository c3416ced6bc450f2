#include "select_one.h"

#include "core/game_data_lookups.h"
#include "core/sound_manager.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/windows.h"
#include "wire/requests.h"

using namespace GameDataManager;
using Choice = SelectTemplate_;

namespace ProcessButton {
namespace {

Window selectpopupobj{Lasts::page};

std::vector<int> choicesOf(int box) {
  std::vector<int> choices;
  for (int row = 1; row < rows(Table::SelectTemplate); ++row)
    if (!cell(Choice::id, row).empty() && cell(Choice::type, row) == cell(GoodsInfoTemplate_::value, box) &&
        goodsIn(Choice::rewardgoods, row))
      choices.push_back(row);
  return choices;
}

// Lists what the box offers. A tap on a choice calls onTap.
void listChoices(int box, const std::function<void(Node item, int choice)>& onTap) {
  const Node grid = selectpopupobj.find("ScrollView/Grid");
  for (const int choice : choicesOf(box)) {
    const Node item = GetPrefabsBase("DiceDailyCharge/SelectPopup_item", grid);
    GameManager::SetSpriteAndNameForReactionReward(goodsIn(Choice::rewardgoods, choice),
                                                   {.Obj = item.find("Icon"),
                                                    .ObjName = item.find("Name"),
                                                    .uiButton = item.find("BtnInfo"),
                                                    .legnedBoard = item.find("LegendDiceBorder")});
    AddOnClickEvent(item, [=] {
      SoundManager::Play(SoundType::Button12);
      onTap(item, choice);
    });
  }
  grid.get<Grid>()->reposition();
}

const bool registered = onRewardTap(goodsType::selecttest, [](int) { justShowSelectItem(int(goodsType::selecttest)); });

}  // namespace

void ShowSelectItem(int box) {
  openWindow(selectpopupobj, "DiceDailyCharge/SelectPopup");
  selectpopupobj.text("Count", cell(GoodsInfoTemplate_::value2, box));
  const auto picked = std::make_shared<int>(0);
  listChoices(box, [picked, last = std::make_shared<Node>()](Node item, int choice) {
    last->show("Select", false);
    item.show("Select");
    *last = item;
    *picked = choice;
  });
  onClick(selectpopupobj.find("Yes"), [box, picked] {
    if (*picked == 0) return SimpleMessageBox("PB_TEXT_SELECTITEMFIRST");
    sendpackettext(PACKETTYPE::PT_UseInventoryItem, formatText("{0},{1}", box, cell(Choice::id, *picked)));
    destroy(selectpopupobj);
  });
}

void justShowSelectItem(int box) {
  openWindow(selectpopupobj, "DiceDailyCharge/SelectPopup2");
  selectpopupobj.text("Name", GetGoodsInfoTemplateData(box, GoodsInfoTemplate_::name));
  listChoices(box, [](Node, int choice) { openGoods(goodsIn(Choice::rewardgoods, choice)); });
}

}  // namespace ProcessButton
