// A tool's arguments on the command line: "pvp" is only a name, "--speed=4" also has a value.
#pragma once

struct Argument {
  std::string_view name, value;
};

std::vector<Argument> argumentsIn(const std::ranges::range auto& words) {
  std::vector<Argument> all;
  for (const std::string_view word : words) {
    const size_t end = std::min(word.find('='), word.size());
    all.push_back({word.substr(0, end), word.substr(std::min(end + 1, word.size()))});
  }
  return all;
}
