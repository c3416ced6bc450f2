// Shows what a box can hold.
#pragma once
#include "core/game_data.h"
#include "engine/node.h"
#include "wire/boxes.h"

namespace ProcessButton {

// Fills a window that has "chest", "TitleText" and "CardObject/Grid" with a tile for each kind of goods. The tiles count all
// boxes together. bestFirst: cards from legendary to common; otherwise the other way round.
void showBoxContents(Node window, const wire::Goods& boxes, bool bestFirst = false);

// The window that opens when the player taps a box anywhere in the game. Its button says how to earn the box, for example
// {"IconHighTrophy", "300"}. A tap on it closes the window and calls onTap, if set.
struct BoxButton {
  std::string icon, text;
  std::function<void()> onTap;
};
void openBoxContents(int box, const BoxButton& button = {});

// A number of goods as players read it: "x5", or "x61 ~ 62" if some of them depend on luck.
struct Amount {
  int64_t min = 0, max = 0;
  std::string text() const;
  Amount operator*(int64_t boxes) const { return {min * boxes, max * boxes}; }
  Amount operator+(const Amount& more) const { return {min + more.min, max + more.max}; }
};
wire::Box contentsOf(int box);  // what the box holds for this player
Amount amountOf(const wire::BoxPart& part);
Node addTile(Node grid, wire::goodsType type, int rarity, const Amount& amount);  // any goods of a type and rarity

Amount cardsIn(int box);              // number of dice cards of all rarities
void countCards(Node grid, int box);  // number of each rarity, shown in "Card1" to "Card4"

}  // namespace ProcessButton
