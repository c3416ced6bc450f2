// The tables and texts that the server pays by and sends to the game. A missing table is an empty one.
#pragma once
#include "wire/game_data.h"

namespace server {

class Content {
 public:
  explicit Content(const std::filesystem::path& folder);  // tables/*.csv and texts/*.tsv

  const std::string& gameData() const { return text; }  // the whole answer to PT_GET_GAMEDATA
  int version() const { return textVersion; }

  // What goes by the calendar. The game loads everything anew when the version has changed.
  void set(const std::string& table, int row, const std::string& column, std::string value);
  void publish();

  const std::vector<std::string>& forbiddenWords() const { return forbidden; }  // in names

  std::string say(const std::string& key, int language) const;  // 0 Korean, 1 English, 2 Japanese

  // Rows count from 1; beyond the last one, and in a missing column, cells are empty.
  int rows(const std::string& table) const;
  const std::string& cell(const std::string& table, int row, const std::string& column) const;
  int64_t number(const std::string& table, int row, const std::string& column) const;      // empty: 0
  int rowWhere(const std::string& table, const std::function<bool(int row)>& fits) const;  // the first; 0: there is none

 private:
  struct Sheet {
    size_t place = 0;  // among all tables
    std::unordered_map<std::string, size_t> columns{};
  };
  const std::string* find(const std::string& table, int row, const std::string& column) const;

  std::array<wire::Table, wire::tableShapes.size()> tables;
  std::unordered_map<std::string, Sheet> sheets;
  std::unordered_map<std::string, std::vector<std::string>> texts;
  std::vector<std::string> forbidden;
  std::string text;
  int textVersion = 0;
};

}  // namespace server
