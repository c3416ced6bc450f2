// What a box can hold.
#pragma once
#include "core/game_data.h"
#include "engine/node.h"
#include "wire/boxes.h"

namespace ProcessButton {

// As tiles of a window with "chest", "TitleText", "CardObject/Grid"; cards from common to legendary or the other way round.
// Several boxes of a kind are counted together.
void showBoxContents(Node window, const wire::Goods& boxes, bool bestFirst = false);

// A window that only shows them: what a tap on a box opens wherever one is seen. Its button tells how the box is earned,
// {"IconHighTrophy", "300"}, and closes the window; then it may lead on.
struct BoxButton {
  std::string icon, text;
  std::function<void()> leadsTo;
};
void openBoxContents(int box, const BoxButton& button = {});

// What players read of a sum: "x5" or, when some of it needs luck, "x61 ~ 62".
struct Amount {
  int64_t least = 0, most = 0;
  std::string text() const;
  Amount operator*(int64_t boxes) const { return {least * boxes, most * boxes}; }
  Amount operator+(const Amount& more) const { return {least + more.least, most + more.most}; }
};
wire::Box contentsOf(int box);  // when this player opens it
Amount amountOf(const wire::BoxPart& part);
Node addTile(Node grid, wire::goodsType type, int rarity, const Amount& amount);  // as boxes name their parts

Amount cardsIn(int box);              // dice cards of all rarities
void countCards(Node grid, int box);  // and of each, in its "Card1" to "Card4"

}  // namespace ProcessButton
