// Shows goods in the same way everywhere: what a player wins, buys, pays, or finds in a box.
//
//   GameManager::SetSpriteAndNameForReactionReward({goodsType::dia, 300}, {.Obj = icon, .ObjName = label});
#pragma once
#include "engine/node.h"
#include "wire/goods.h"

// The objects that show the goods. Each of them may be none.
struct RewardParts {
  Node Obj, ObjName, Count;          // picture; name; "x24" or "3d". Without `Count`, plain goods show their amount as name
  Node Amount;                       // on a small picture: "1,500" or "x24"; empty for a single item
  Node uiButton;                     // a tap on it explains the goods
  Node legnedBoard, human, unhuman;  // for dice: the frame of legendary ones, the badges of the two tribes
};

namespace GameManager {

void SetSpriteAndNameForReactionReward(const wire::Goods& goods, const RewardParts& parts);

}  // namespace GameManager

namespace ProcessButton {

using wire::Goods, wire::goodsType;

std::string runeFrame(int row, bool isBig);  // the sprite behind a rune's symbol, for its colour and grade

enum class ValueSide { none, left, right };
std::string getGoodsName(const Goods& goods, ValueSide withValue = ValueSide::none);  // can add the amount of plain goods
std::string ownedOfPrice(int64_t owned, int64_t price);  // "12 / 30", green if the player has enough, otherwise red
std::string GetReamainTime(int64_t span);                // span: milliseconds. "12:30:05", or days and hours

// Opens the window that a feature has registered for these goods with onRewardTap(), or else their description.
void openGoods(const Goods& goods);
void opengoodsdetailpopup(const Goods& goods);
bool onRewardTap(goodsType type, std::function<void(int which)> open);

}  // namespace ProcessButton
