// The tables and texts that define prices, rewards and rules. The server also sends them to games. A missing table counts as
// empty.
//
//   const int64_t price = content.number(StoreTemplate_::pricevalue, row);
#pragma once
#include "wire/game_data.h"
#include "wire/tables.h"

namespace server {

using namespace wire::columns;
using Tunable = wire::systemDataTemplateID_;

class Content : public wire::Tables {  // rows count from 1; cells beyond the last row are empty
 public:
  explicit Content(const std::filesystem::path& folder);  // tables/*.csv and texts/*.tsv

  const std::string& gameData() const { return text; }  // the whole answer to PT_GET_GAMEDATA
  const std::string& packedGameData() const { return packedText; }
  int version() const { return textVersion; }

  // Changes cells that depend on the date. publish() then gives the tables a new version, which makes games load them again.
  void set(Column column, int row, std::string value);
  void publish();

  bool forbids(std::string_view text) const;  // true if a player's text contains a forbidden word, escaped or not

  std::string translation(std::string_view key, int language) const;  // 0 Korean, 1 English, 2 Japanese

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
