// Gives goods to players and takes prices from them.
#pragma once

#include "request.h"
#include "wire/goods.h"

namespace server {

using wire::goodsType;

// Gives goods and returns the list that the game shows. Boxes are opened at once.
std::string give(Request& request, const wire::Goods& goods);
std::string giveAll(Request& request, const std::vector<wire::Goods>& all);
// Gives goods and shows them; a box opens with its animation. `more` lists further contents that were already given.
void giveAndShow(Request& request, const wire::Goods& goods, std::string_view more = "");

// Also true for an awakened die that was of this kind.
bool isOfKind(const Row& die, std::string_view kind);
bool isRented(const Row& die);
bool isHiddenHero(const Row& die);  // not always available: it may have to rest

// Takes the price. If the player can't pay, refuses the request and tells them why.
void pay(Request& request, goodsType type, int64_t amount);
void pay(Request& request, const wire::Goods& price);
void pay(Request& request, Column price, int row);  // the type is in this column, the amount in the next one

// Counts a purchase in a list that has a number for each product. Refuses the request if the limit is reached; 0 means no
// limit.
void countPurchase(std::string& bought, size_t place, int64_t limit);

// Uses the player's strongest remaining buff once, and returns what it adds to an amount.
struct Buff {
  goodsType type = goodsType::none;
  int64_t more = 0;
};
Buff useBuff(Request& request, int64_t amount, std::initializer_list<goodsType> strongestFirst);

// Draws one of the rows that fit, either by the weights in a column or with equal chances. Returns 0 if none fits.
int drawRow(Request& request, Column weight, const std::function<bool(int row)>& fits);
int drawRow(Request& request, Table table, const std::function<bool(int row)>& fits);

}  // namespace server
