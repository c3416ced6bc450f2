// How rewards, prices and items are shown everywhere: a picture, a name or amount, and what a tap on it opens.
#pragma once
#include "engine/node.h"
#include "wire/vocabulary.h"

// The parts of a display. Those that it lacks are none.
struct RewardParts {
  Node Obj, ObjName, uiButton;              // the picture, the name or amount, what is tapped
  bool bGoodsName = false;                  // plain goods: their name, not their amount
  bool NameAndValue = false;                // both
  bool withX = false;                       // "x 5"
  bool isBigRune = false;                   // `rune` stands for a big one
  std::string_view atlasPath = "UIWindow";  // of plain goods
  Node legnedBoard, human, unhuman;         // dice: the frame of legendary ones, badges of the tribes
  Node RuneType, skin;                      // runes: their kind; skins: the frame of their grade
};

namespace GameManager {

void SetSpriteAndNameForReactionReward(std::string_view stdType, std::string_view stdVal, const RewardParts& parts);

}  // namespace GameManager

namespace ProcessButton {

using wire::goodsType;

enum class ValueSide { none, left, right };
std::string getGoodsName(std::string_view stdType, std::string_view stdVal, ValueSide withValue = ValueSide::none,
                         bool isBigRune = false);
std::string ownedOfPrice(int64_t owned,
                         int64_t price);   // "12 / 30" for a dark ground, with its colour for enough or too little
std::string GetReamainTime(int64_t span);  // milliseconds: "12:30:05", or days and hours

void opengoodsdetailpopup(std::string_view rewardtype, std::string_view rewardvalue);

// What a tap on the picture of such goods opens, where a feature has more to show than their description.
bool onRewardTap(goodsType type, std::function<void(int value)> open);

}  // namespace ProcessButton
