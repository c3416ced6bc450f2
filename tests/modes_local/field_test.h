// A duel with an empty field. Each test adds the dice and monsters that it needs.
#pragma once
#include "battle/base/object_pool.h"
#include "battle/board/character.h"
#include "engine/format.h"
#include "local_battle_test.h"

struct FieldTest : LocalBattleTest {
  std::vector<std::string> errors;  // any error fails the test unless the test clears this list
  Ref<Battle_single> battle;

  void SetUp() override {
    logs::resetErrorOnce();
    logs::setSink([this](logs::Level level, std::string_view text) {
      if (level == logs::Level::error) errors.emplace_back(text);
    });
    battle = beginEmpty();
  }
  void TearDown() override {
    for (const std::string& error : errors) ADD_FAILURE() << error;
    logs::setSink({});
  }

  player& side(bool isme = true) const { return *GetPlayerbyBattle(isme); }
  static void run(float seconds) {
    for (int i = 0; i < int(std::lround(seconds * 60)); ++i) Loop::tick();
  }
  Ref<Character> put(int tile, dicekind kind, int stars = 1, bool isme = true) const {
    const auto die = side(isme).place(tile, {int(kind), 1, 1, stars}, false);
    Loop::tick();
    return die;
  }
  Ref<Monster> send(int kind, int64_t hp, bool isme = true) const {
    static int serial = 50000;
    const auto monster = monstergenerate::instance->SpawnMonster(isme, kind, ++serial, hp, 10, hp).get<Monster>();
    Loop::tick();
    return monster;
  }

  // New contents for a table's cell, until the next test.
  struct Cell {
    GameDataManager::Table table;
    int row, column;
    std::string text;
    template <class Column>
    Cell(Column c, int r, const std::string& t)
        : table(*GameDataManager::tableOf<Column>), row(r), column(int(c)), text(t) {}
    Cell(GameDataManager::systemDataTemplateID_ r, int value, const std::string& t)
        : table(GameDataManager::Table::SystemDataTemplate), row(int(r)), column(value + 1), text(t) {}
  };
  static void change(const std::vector<Cell>& cells) {
    const auto parts = [](const std::string& text, char separator) {
      const auto views = split(text, separator);
      return std::vector<std::string>(views.begin(), views.end());
    };
    const auto join = [](const std::vector<std::string>& parts, char separator) {
      std::string text;
      for (size_t i = 0; i < parts.size(); ++i) text += (i ? std::string(1, separator) : "") + parts[i];
      return text;
    };
    auto sections = parts(tables(), '|');
    for (const Cell& cell : cells) {
      std::string& section = sections[size_t(cell.table) + 1];
      auto rows = parts(section, '&');
      auto columns = parts(rows.at(size_t(cell.row)), ',');
      columns.at(size_t(cell.column)) = cell.text;
      rows[size_t(cell.row)] = join(columns, ',');
      section = join(rows, '&');
    }
    ASSERT_TRUE(GameDataManager::LoadGameData(join(sections, '|')));
  }
};
