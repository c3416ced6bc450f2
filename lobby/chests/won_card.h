// Draws a prize as a card whose frame shows how rare it is.
#pragma once
#include "engine/node.h"
#include "wire/goods.h"

namespace ProcessButton {

enum class Rarity { ordinary, rare, hero, legendary };
Rarity rarityOf(const wire::Goods& won);
Color lightOf(Rarity rarity);
std::string wearerText(const wire::Goods& won);  // names the die that a skin is for; empty for other goods

void drawWonCard(Node card, const wire::Goods& won, Node count);  // fills "Frame", "Icon", "DiceName" and "Notice"

}  // namespace ProcessButton
