// The tables and texts that the server pays by and sends to the game. A missing table is an empty one.
#pragma once

namespace server {

class Content {
 public:
  // Tables lie in CSV files of their name, in the first of the folders that has one; texts in TSV files.
  Content(const std::vector<std::filesystem::path>& tables, const std::filesystem::path& texts);

  const std::string& gameData() const { return text; }   // the whole answer to PT_GET_GAMEDATA
  int version() const { return textVersion; }

  // Rows count from 1; beyond the last one, and in a missing column, cells are empty.
  int rows(const std::string& table) const;
  const std::string& cell(const std::string& table, int row, const std::string& column) const;
  int64_t number(const std::string& table, int row, const std::string& column) const;   // empty: 0

 private:
  struct Sheet {
    std::unordered_map<std::string, size_t> columns;
    std::vector<std::vector<std::string>> rows;
  };
  const Sheet& sheet(const std::string& table) const;

  std::unordered_map<std::string, Sheet> sheets;
  std::string text;
  int textVersion = 0;
};

}  // namespace server
