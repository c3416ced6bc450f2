// What was won, as a card whose frame tells how rare it is.
#pragma once
#include "engine/node.h"
#include "wire/goods.h"

namespace ProcessButton {

enum class Rarity { ordinary, rare, hero, legendary };
Rarity rarityOf(const wire::Goods& won);
Color lightOf(Rarity rarity);
std::string wearerText(const wire::Goods& won);  // whose look a skin is; empty for all else

void drawWonCard(Node card, const wire::Goods& won, Node count);  // its "Frame", "Icon", "DiceName" and "Notice"

}  // namespace ProcessButton
