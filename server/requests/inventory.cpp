// The bag, and what its items turn into when they are used.
#include "engine/format.h"
#include "server/goods.h"

namespace server {
namespace {

// Gives goods, which hop out of the item on the screen. Boxes and dice use giveAndShow() with its bigger animation.
void show(Request& request, const wire::Goods& goods) {
  request.react(ReactionType::UseInventory, give(request, goods) + "#");
}

void openChoice(Request& request, int box, int choice) {
  const Content& content = request.world.content;
  if (content.cell(SelectTemplate_::type, choice) != content.cell(GoodsInfoTemplate_::value, box))
    throw std::runtime_error("a choice that this box doesn't have");
  pay(request, goodsType(box), 1);
  giveAndShow(request,
              {goodsType(content.number(SelectTemplate_::rewardgoods, choice)),
               content.number(SelectTemplate_::rewardvalue, choice), content.number(SelectTemplate_::rewardcount, choice)});
}

bool isBuff(const Request& request, int item) {
  return item >= int(goodsType::ElementalBuff_Fire_S_Rate) && item <= int(goodsType::CoopMarkBuff_L) &&
         !request.world.content.cell(GoodsInfoTemplate_::value, item).empty();
}

// Opens boxes that also contain a charm, a lantern or a banner each.
void openSurprises(Request& request, int box, int boxes) {
  std::string surprises;
  for (int i = 0; i < boxes; ++i) {
    const int buff = drawRow(request, Table::GoodsInfoTemplate, [&](int item) { return isBuff(request, item); });
    addItem(surprises, '&', give(request, {goodsType(buff), 1}));
  }
  giveAndShow(request, {goodsType::box, box, boxes}, surprises);
}

// Draws an amount between two limits. Small amounts are much more likely.
int64_t drawAmount(Request& request, int64_t min, int64_t max) {
  const int64_t luck = request.world.randomBelow(101);
  return min + (max - min) * luck * luck * luck / 1'000'000;
}

void useInventoryItem(Request& request) {
  const Content& content = request.world.content;
  const int item = request.number(0, 1, content.rows(Table::GoodsInfoTemplate));
  const auto type = goodsType(item);
  if (type == goodsType::selecttest)
    return openChoice(request, item, request.number(1, 1, content.rows(Table::SelectTemplate)));
  const int uses = request.number(1, 1, 1000);
  const int64_t value = content.number(GoodsInfoTemplate_::value, item);
  switch (type) {
    case goodsType::AddCoopEnter: pay(request, type, uses); return show(request, {goodsType::cooperate10, uses});
    case goodsType::ChoiceBoxPiece: pay(request, type, uses * value); return show(request, {goodsType::selecttest, uses});
    case goodsType::RewardBox: pay(request, type, uses); return openSurprises(request, int(value), uses);
    case goodsType::RateBox_GoldRange:
    case goodsType::RateBox_DiaRange: {
      pay(request, type, uses);
      int64_t sum = 0;
      for (int i = 0; i < uses; ++i) sum += drawAmount(request, value, content.number(GoodsInfoTemplate_::value2, item));
      return show(request, {type == goodsType::RateBox_GoldRange ? goodsType::gold : goodsType::dia, sum});
    }
    default: throw std::runtime_error("an item that can't be used from the bag");
  }
}

const Answers answers{{PACKETTYPE::PT_UseInventoryItem, useInventoryItem}};

}  // namespace
}  // namespace server
