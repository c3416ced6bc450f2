// What players win, buy and pay, as tables, messages and accounts tell it.
#pragma once
#include "account.h"

namespace wire {

struct Goods {
  goodsType type = goodsType::none;
  int which = 0;        // of dice, boxes, runes, skins ...: their row; plain goods have none
  int64_t count = 1;    // of plain goods the amount
  int64_t seconds = 0;  // a die that is only lent: how long

  Goods() = default;
  Goods(goodsType type, int64_t value, int64_t count = 1, int64_t seconds = 0);  // the value says which, or how much

  explicit operator bool() const { return type != goodsType::none; }
  bool operator==(const Goods&) const = default;
  bool isPlain() const;
  std::string text() const;  // an entry of a list: "1*500", "4*12*20"
};

// Lists: 4*12*20&1*500, or with other separators. What is unfinished is left out.
std::vector<Goods> readGoods(std::string_view list, char between = '&', char inside = '*');

std::vector<Goods> addedUp(const std::vector<Goods>& all);  // equal ones as one; lent dice stay apart from owned ones

inline Goods firstOf(const std::vector<Goods>& all) { return all.empty() ? Goods() : all[0]; }

// A cell of types and one of values: 6#2 and 85#100.
std::vector<Goods> pairGoods(std::string_view types, std::string_view values);

}  // namespace wire
