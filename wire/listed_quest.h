// One of the quests that an account lists, for a day or an event.
#pragma once
#include "record.h"

namespace wire {

struct ListedQuest {
  std::string taken = "0";  // 1: its reward
  int row = 0;
  int64_t progress = 0;
  std::string die{};  // its kind, when the quest asks for one
  auto fields() { return std::tie(taken, row, progress, die); }

  static ListedQuest read(std::string_view text) { return record::read<ListedQuest>(text, '*'); }
  static std::vector<ListedQuest> readAll(std::string_view list) {  // requests name them by their place; row 0: it is empty
    std::vector<ListedQuest> all;
    if (list.empty()) return all;
    for (const auto quest : split(list, '#')) all.push_back(read(quest));
    return all;
  }
  std::string text() const {
    std::string text = record::write(*this, '*');
    if (die.empty()) text.pop_back();
    return text;
  }
};

}  // namespace wire
