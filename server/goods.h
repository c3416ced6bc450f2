// What players gain and pay.
#pragma once

#include "request.h"
#include "wire/goods.h"

namespace server {

using wire::goodsType;

// Gives goods and returns the list that the game shows. A box is opened at once.
std::string give(Request& request, const wire::Goods& goods);
std::string giveAll(Request& request, const std::vector<wire::Goods>& all);
// And shows them: a box opens before the player's eyes. "more" is a list of what lies in it as well, given already.
void hand(Request& request, const wire::Goods& goods, std::string_view more = "");

// An awakened die still counts as the kind that it was.
bool isOfKind(const Row& die, std::string_view kind);
bool isLent(const Row& die);
bool isHiddenHero(const Row& die);  // which may be resting when it is needed

// Takes goods or refuses the request, with what the game shows then.
void pay(Request& request, goodsType type, int64_t amount);
void pay(Request& request, const wire::Goods& price);

// Lists of how often each product was bought. One that has a limit, above 0, is refused beyond it.
void countPurchase(std::string& bought, size_t place, int64_t limit);

// What the strongest buff that the player has left adds to an amount. That uses it once.
struct Buff {
  goodsType type = goodsType::none;
  int64_t more = 0;
};
Buff useBuff(Request& request, int64_t amount, std::initializer_list<goodsType> strongestFirst);

// One of the rows that fit, by the weights in a column or, of a table, all alike; 0 when there is none.
int drawRow(Request& request, Column weight, const std::function<bool(int row)>& fits);
int drawRow(Request& request, Table table, const std::function<bool(int row)>& fits);

}  // namespace server
