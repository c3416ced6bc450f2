// Goods that players win, buy or pay with, as written in tables, messages and accounts.
#pragma once
#include "account.h"

namespace wire {

struct Goods {
  goodsType type = goodsType::none;
  int which = 0;        // the table row of a die, box, rune, skin ...; 0 for plain goods
  int64_t count = 1;    // for plain goods, the amount
  int64_t seconds = 0;  // how long a rented die lasts; 0 if the player keeps it

  Goods() = default;
  Goods(goodsType type, int64_t value, int64_t count = 1, int64_t seconds = 0);  // value: a row, or an amount of plain goods

  explicit operator bool() const { return type != goodsType::none; }
  bool operator==(const Goods&) const = default;
  bool isPlain() const;
  std::string text() const;  // an entry of a list: "1*500", "4*12*20"
};

// Reads a list such as 4*12*20&1*500, or one with other separators. Leaves out incomplete entries.
std::vector<Goods> readGoods(std::string_view list, char between = '&', char inside = '*');

std::vector<Goods> addedUp(const std::vector<Goods>& all);  // merges equal goods, but not rented dice with others

inline Goods firstOf(const std::vector<Goods>& all) { return all.empty() ? Goods() : all[0]; }

// Combines a cell of types with a cell of values: 6#2 and 85#100.
std::vector<Goods> pairGoods(std::string_view types, std::string_view values);

}  // namespace wire
