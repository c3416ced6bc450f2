// The tables and texts that the server pays by and sends to the game. A missing table is an empty one.
//
//   const int64_t price = content.number(StoreTemplate_::pricevalue, row);
#pragma once
#include "wire/game_data.h"
#include "wire/tables.h"

namespace server {

using namespace wire::columns;
using Tunable = wire::systemDataTemplateID_;

class Content : public wire::Tables {  // rows count from 1; beyond the last one cells are empty
 public:
  explicit Content(const std::filesystem::path& folder);  // tables/*.csv and texts/*.tsv

  const std::string& gameData() const { return text; }  // the whole answer to PT_GET_GAMEDATA
  const std::string& packedGameData() const { return packedText; }
  int version() const { return textVersion; }

  // What goes by the calendar. The game loads everything anew when the version has changed.
  void set(Column column, int row, std::string value);
  void publish();

  bool forbids(std::string_view text) const;  // what a player writes for others, with or without escapes

  std::string say(std::string_view key, int language) const;  // 0 Korean, 1 English, 2 Japanese

  int rows(Table table) const override;

 private:
  std::string_view read(Column column, int row) const override;

  std::array<wire::Rows, wire::tableShapes.size()> tables;
  std::map<std::string, std::vector<std::string>, std::less<>> texts;
  std::vector<std::string> forbidden;  // words
  std::string text, packedText;
  int textVersion = 0;
};

}  // namespace server
