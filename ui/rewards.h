// How goods are shown everywhere: what a player wins, buys, pays, or finds in a box.
//
//   GameManager::SetSpriteAndNameForReactionReward({goodsType::dia, 300}, {.Obj = icon, .ObjName = label});
#pragma once
#include "engine/node.h"
#include "wire/goods.h"

// The parts of a display. Those that it lacks are none.
struct RewardParts {
  Node Obj, ObjName, Count;          // picture; name; "x24" or "3d". Without `Count`, plain goods show their amount as name
  Node Amount;                       // on a small picture: "1,500" or "x24", nothing when it is one thing
  Node uiButton;                     // what is tapped to learn more
  Node legnedBoard, human, unhuman;  // dice: the frame of legendary ones, badges of the tribes
};

namespace GameManager {

void SetSpriteAndNameForReactionReward(const wire::Goods& goods, const RewardParts& parts);

}  // namespace GameManager

namespace ProcessButton {

using wire::Goods, wire::goodsType;

std::string runeFrame(int row, bool isBig);  // the sprite behind a rune's sign, by its colour and grade

enum class ValueSide { none, left, right };
std::string getGoodsName(const Goods& goods, ValueSide withValue = ValueSide::none);  // of plain goods with their amount
std::string ownedOfPrice(int64_t owned, int64_t price);  // "12 / 30", coloured for a dark ground: enough, or too little
std::string GetReamainTime(int64_t span);                // milliseconds: "12:30:05", or days and hours

// What a tap on goods opens: what a feature has to show of them, or their description.
void openGoods(const Goods& goods);
void opengoodsdetailpopup(const Goods& goods);
bool onRewardTap(goodsType type, std::function<void(int which)> open);

}  // namespace ProcessButton
