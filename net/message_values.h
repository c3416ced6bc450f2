// The values of a message, joined by |. Throws if a value is missing or invalid, which ends the message's handler.
#pragma once
#include "engine/format.h"

class MessageValues {
 public:
  explicit MessageValues(std::string_view data, char separator = '|') : all_(split(data, separator)) {}
  size_t size() const { return all_.size(); }
  std::string_view text(size_t index) const {
    if (index >= all_.size()) throw std::runtime_error("value " + std::to_string(index) + " is missing");
    return all_[index];
  }
  int number(size_t index) const { return parseInt(text(index)); }
  int64_t longNumber(size_t index) const { return parseLong(text(index)); }
  bool boolean(size_t index) const { return parseBool(text(index)); }
  int within(size_t index, int min, int max) const {
    const int value = number(index);
    if (value < min || value > max) throw std::runtime_error(formatText("value {0} can't be {1}", index, value));
    return value;
  }

 private:
  std::vector<std::string_view> all_;
};
