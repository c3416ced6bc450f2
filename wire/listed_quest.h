// One of the quests that an account lists for a day or an event.
#pragma once
#include "record.h"

namespace wire {

struct ListedQuest {
  std::string taken = "0";  // "1" once the player has taken the reward
  int row = 0;
  int64_t progress = 0;
  std::string die{};  // the kind of dice that the quest asks for, if any
  auto fields() { return std::tie(taken, row, progress, die); }

  static ListedQuest read(std::string_view text) { return record::read<ListedQuest>(text, '*'); }
  // Returns one entry for each place in the list, because requests name quests by place. An empty place has row 0.
  static std::vector<ListedQuest> readAll(std::string_view list) {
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
