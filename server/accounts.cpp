#include "accounts.h"

#include <sqlite3.h>

#include <fstream>

#include "engine/files.h"
#include "engine/hash.h"
#include "rankings.h"

namespace server {
namespace {

namespace fs = std::filesystem;
using std::to_string;

constexpr const char* schema = R"(
  PRAGMA journal_mode = WAL;
  PRAGMA synchronous = NORMAL;
  CREATE TABLE IF NOT EXISTS accounts(id TEXT PRIMARY KEY, nickname TEXT NOT NULL, content TEXT NOT NULL);
  CREATE INDEX IF NOT EXISTS names ON accounts(nickname COLLATE NOCASE);
  CREATE TABLE IF NOT EXISTS notes(name TEXT PRIMARY KEY, content TEXT NOT NULL);
  CREATE TABLE IF NOT EXISTS scores(board INTEGER, period TEXT, value INTEGER, id TEXT, reached INTEGER NOT NULL DEFAULT 0,
                                    PRIMARY KEY(board, period, id)) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS places ON scores(board, period, value DESC, reached, id);
  CREATE TABLE IF NOT EXISTS guilds(number INTEGER PRIMARY KEY, name TEXT NOT NULL, strength INTEGER NOT NULL,
                                    full INTEGER NOT NULL, content TEXT NOT NULL);
  CREATE INDEX IF NOT EXISTS guildsByRoom ON guilds(full);
  CREATE INDEX IF NOT EXISTS guildsByStrength ON guilds(strength);)";

constexpr const char* saveAccountSql =
    "INSERT INTO accounts VALUES(?1, ?2, ?3) ON CONFLICT(id) DO UPDATE SET nickname = ?2, content = ?3";
constexpr const char* saveNoteSql = "INSERT INTO notes VALUES(?1, ?2) ON CONFLICT(name) DO UPDATE SET content = ?2";
constexpr const char* saveGuildSql = "INSERT OR REPLACE INTO guilds VALUES(?1, ?2, ?3, ?4, ?5)";

// Reads the file into the disk cache. Otherwise, isIntact() would read it page by page, which is much slower after a restart
// of the machine.
void preload(const fs::path& file) { std::ifstream(file).ignore(std::numeric_limits<std::streamsize>::max()); }

bool isIntact(sqlite3* database) {
  bool good = false;
  const auto read = [](void* result, int, char** values, char**) {
    *static_cast<bool*>(result) = std::string_view(values[0]) == "ok";
    return 0;
  };
  return sqlite3_exec(database, "PRAGMA quick_check(1)", read, &good, nullptr) == SQLITE_OK && good;
}

std::string textIn(sqlite3_stmt* row, int column) {
  const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(row, column));
  return text ? std::string(text, size_t(sqlite3_column_bytes(row, column))) : "";
}

[[noreturn]] void fail(sqlite3* database) { throw Accounts::Failure(std::string("accounts: ") + sqlite3_errmsg(database)); }

// Renames the file, together with the changes that SQLite stores beside it. Returns the new name.
fs::path keepAside(const fs::path& file) {
  const fs::path kept = files::quarantine(file);
  if (fs::exists(file.string() + "-wal")) fs::rename(file.string() + "-wal", kept.string() + "-wal");
  fs::remove(file.string() + "-shm");
  return kept;
}

}  // namespace

// Runs a statement, which is prepared only once.
class Accounts::Run {
 public:
  Run(Accounts& accounts, const char* text, std::initializer_list<std::string_view> values)
      : statement(accounts.statements[text]) {
    if (!statement && sqlite3_prepare_v2(accounts.database, text, -1, &statement, nullptr) != SQLITE_OK)
      fail(accounts.database);
    accounts.statements[text] = statement;
    int place = 0;
    for (std::string_view value : values)
      sqlite3_bind_text(statement, ++place, value.data(), int(value.size()), SQLITE_TRANSIENT);
  }
  ~Run() {
    sqlite3_reset(statement);
    sqlite3_clear_bindings(statement);
  }
  bool row() {
    const int result = sqlite3_step(statement);
    if (result != SQLITE_ROW && result != SQLITE_DONE) fail(sqlite3_db_handle(statement));
    return result == SQLITE_ROW;
  }
  std::string text(int column) const { return textIn(statement, column); }
  int64_t number(int column) const { return sqlite3_column_int64(statement, column); }

 private:
  sqlite3_stmt* statement;
};

Accounts::Accounts(const fs::path& file) {
  if (file.has_parent_path()) fs::create_directories(file.parent_path());
  const fs::path rescued = file.string() + ".rescued";  // replaces the file once it is complete
  if (!fs::exists(file) && fs::exists(rescued)) fs::rename(rescued, file);
  if (open(file)) return;
  close();
  for (const char* part : {"", "-wal", "-shm"}) fs::remove(rescued.string() + part);
  if (!open(rescued)) throw std::runtime_error("can't store accounts in " + rescued.string());
  logs::warning(file.string() + " is damaged; copying what is readable, which can take minutes");
  rescue(file);
  close();
  keepAside(file);
  fs::rename(rescued, file);
  open(file);
}

Accounts::~Accounts() { close(); }

bool Accounts::open(const fs::path& file) {
  if (!fs::exists(file)) std::ofstream(file).close();
  preload(file);
  // SQLite gives its other files the same permissions.
  fs::permissions(file, fs::perms::owner_read | fs::perms::owner_write);
  if (sqlite3_open(file.c_str(), &database) == SQLITE_OK && sqlite3_busy_timeout(database, 2000) == SQLITE_OK &&
      sqlite3_exec(database, schema, nullptr, nullptr, nullptr) == SQLITE_OK) {
    return isIntact(database);
  }
  const int error = sqlite3_errcode(database);
  if (error == SQLITE_CORRUPT || error == SQLITE_NOTADB) return false;
  const std::string reason = sqlite3_errmsg(database);
  close();
  throw std::runtime_error(file.string() + ": " + reason);
}

void Accounts::close() {
  for (const auto& [text, statement] : statements) sqlite3_finalize(statement);
  statements.clear();
  sqlite3_close(std::exchange(database, nullptr));
}

void Accounts::execute(const char* text) {
  if (sqlite3_exec(database, text, nullptr, nullptr, nullptr) != SQLITE_OK) fail(database);
}

// Copies what is still readable. Each row is read by its number, so only rows in a damaged or missing part are lost.
void Accounts::rescue(const fs::path& damaged) {
  constexpr int64_t minAverageSize = 100;     // bytes per row
  constexpr int64_t maxNumber = 200'000'000;  // takes half a minute; a damaged page can claim any number
  sqlite3* old = nullptr;
  sqlite3_open(damaged.c_str(), &old);
  sqlite3_exec(old, "PRAGMA writable_schema = ON", nullptr, nullptr, nullptr);  // allows reading a truncated file
  Transaction transaction(*this);
  sqlite3_exec(old, "BEGIN", nullptr, nullptr, nullptr);  // otherwise each row would lock the file again
  // Row numbers also grow when rows are deleted. The size of the file only helps if the last row can't be read.
  const auto lastRow = [&](const std::string& table) {
    sqlite3_stmt* last = nullptr;
    sqlite3_prepare_v2(old, ("SELECT max(rowid) FROM " + table).c_str(), -1, &last, nullptr);
    const int64_t number = sqlite3_step(last) == SQLITE_ROW ? sqlite3_column_int64(last, 0) : 0;
    sqlite3_finalize(last);
    return std::max(std::min(number, maxNumber), int64_t(fs::file_size(damaged)) / minAverageSize);
  };
  const auto copy = [&](const std::string& table, const std::string& columns, const char* storing) {
    sqlite3_stmt* row = nullptr;
    const std::string reading = "SELECT " + columns + " FROM " + table + " WHERE rowid = ?1";
    if (sqlite3_prepare_v2(old, reading.c_str(), -1, &row, nullptr) != SQLITE_OK) return;
    for (int64_t number = 1, last = lastRow(table); number <= last; ++number) {
      sqlite3_bind_int64(row, 1, number);
      if (sqlite3_step(row) == SQLITE_ROW)
        Run(*this, storing, {textIn(row, 0), textIn(row, 1), textIn(row, 2), textIn(row, 3), textIn(row, 4)}).row();
      sqlite3_reset(row);
    }
    sqlite3_finalize(row);
  };
  copy("accounts", "id, nickname, content", saveAccountSql);
  copy("notes", "name, content", saveNoteSql);
  copy("guilds", "*", saveGuildSql);
  // An index also contains the ids. So even a lost account leaves a mark, see wasDamaged().
  sqlite3_stmt* id = nullptr;
  sqlite3_prepare_v2(old, "SELECT id FROM accounts", -1, &id, nullptr);
  while (sqlite3_step(id) == SQLITE_ROW)
    Run(*this,
        "INSERT OR IGNORE INTO accounts SELECT ?1 || ' (damaged)', '', '' WHERE NOT EXISTS "
        "(SELECT 1 FROM accounts WHERE id = ?1)",
        {textIn(id, 0)})
        .row();
  sqlite3_finalize(id);
  sqlite3_close(old);
  updateAllScores();
  transaction.commit();
  Run count(*this, "SELECT count(*) FROM accounts", {});
  count.row();
  logs::warning(count.text(0) + " accounts were rescued from " + damaged.filename().string());
}

Accounts::Transaction::Transaction(Accounts& accounts)
    : accounts(accounts), before(sqlite3_total_changes(accounts.database)) {
  accounts.execute("BEGIN IMMEDIATE");
}
Accounts::Transaction::~Transaction() {
  // Does nothing if SQLite has already rolled back, as it does when the disk is full.
  if (open) sqlite3_exec(accounts.database, "ROLLBACK", nullptr, nullptr, nullptr);
}
void Accounts::Transaction::commitSoFar() {
  accounts.execute("COMMIT");
  accounts.execute("BEGIN IMMEDIATE");
  before = sqlite3_total_changes(accounts.database);
}
bool Accounts::Transaction::hasChanges() const { return sqlite3_total_changes(accounts.database) != before; }
void Accounts::Transaction::commit() {
  accounts.execute("COMMIT");
  open = false;
}

std::optional<Account> Accounts::load(const std::string& id) {
  Run run(*this, "SELECT content FROM accounts WHERE id = ?1", {id});
  if (!run.row()) return {};
  try {
    const std::string stored = run.text(0);
    const auto text = verifyChecksum(stored);
    if (!text) throw std::runtime_error("its checksum is wrong");
    return readAccount(id, *text);
  } catch (const std::runtime_error& error) {
    logs::error(std::string("a damaged account was moved aside: ") + error.what());
  }
  Run(*this, "UPDATE OR REPLACE accounts SET id = id || ' (damaged)', nickname = '' WHERE id = ?1", {id}).row();
  Run(*this, "DELETE FROM scores WHERE id = ?1", {id}).row();
  return {};
}

bool Accounts::wasDamaged(const std::string& id) {
  return Run(*this, "SELECT 1 FROM accounts WHERE id = ?1 || ' (damaged)'", {id}).row();
}

void Accounts::save(const Account& account) {
  Run(*this, saveAccountSql, {account.id, account[Text::nickname], withChecksum(writeAccount(account))}).row();
  updateScores(account);
}

std::string Accounts::findByNickname(const std::string& nickname, const std::string& exceptFor) {
  if (nickname.empty()) return "";  // players start without a nickname
  Run run(*this, "SELECT id FROM accounts WHERE nickname = ?1 COLLATE NOCASE AND id <> ?2 ORDER BY nickname <> ?1",
          {nickname, exceptFor});
  return run.row() ? run.text(0) : "";
}

// Players without a score or a nickname are on no board.
void Accounts::updateScores(const Account& account) {
  for (int ranking = 1; ranking <= lastRanking; ++ranking)
    setScore({ranking}, account.id, account[Text::nickname].empty() ? 0 : valueOf(account, ranking));
}

void Accounts::updateAllScores() {
  std::vector<std::string> ids;
  for (Run run(*this, "SELECT id FROM accounts WHERE nickname <> ''", {}); run.row();) ids.push_back(run.text(0));
  for (const std::string& id : ids)
    if (const auto account = load(id)) updateScores(*account);
}

std::vector<Score> Accounts::topScores(const Board& board, int limit) {
  std::vector<Score> scores;
  Run run(*this,
          "SELECT id, value, reached FROM scores WHERE board = ?1 AND period = ?2 ORDER BY value DESC, reached, id LIMIT ?3",
          {to_string(board.ranking), board.period, to_string(limit)});
  while (run.row()) scores.push_back({run.text(0), run.number(1), run.number(2)});
  return scores;
}

int64_t Accounts::rankOn(const Board& board, const std::string& id) {
  const Score score = scoreOn(board, id);
  if (score.value < 1) return 0;
  Run run(*this,
          "SELECT (SELECT count(*) FROM scores WHERE board = ?1 AND period = ?2 AND value > ?3) + "
          "(SELECT count(*) FROM scores WHERE board = ?1 AND period = ?2 AND value = ?3 AND "
          "(reached < ?5 OR reached = ?5 AND id <= ?4))",
          {to_string(board.ranking), board.period, to_string(score.value), id, to_string(score.reached)});
  run.row();
  return run.number(0);
}

Score Accounts::scoreOn(const Board& board, const std::string& id) {
  Run run(*this, "SELECT value, reached FROM scores WHERE board = ?1 AND period = ?2 AND id = ?3",
          {to_string(board.ranking), board.period, id});
  return run.row() ? Score{id, run.number(0), run.number(1)} : Score{id};
}

int64_t Accounts::sizeOf(const Board& board) {
  Run run(*this, "SELECT count(*) FROM scores WHERE board = ?1 AND period = ?2", {to_string(board.ranking), board.period});
  run.row();
  return run.number(0);
}

void Accounts::setScore(const Board& board, const std::string& id, int64_t value, int64_t reached) {
  const std::string ranking = to_string(board.ranking);
  if (value < 1)
    Run(*this, "DELETE FROM scores WHERE board = ?1 AND period = ?2 AND id = ?3", {ranking, board.period, id}).row();
  else
    Run(*this,
        "INSERT INTO scores VALUES(?1, ?2, ?3, ?4, ?5) ON CONFLICT(board, period, id) "
        "DO UPDATE SET value = excluded.value, reached = excluded.reached WHERE value <> excluded.value",
        {ranking, board.period, to_string(value), id, to_string(reached)})
        .row();
}

void Accounts::clear(const Board& board) {
  Run(*this, "DELETE FROM scores WHERE board = ?1 AND period = ?2", {to_string(board.ranking), board.period}).row();
}

std::string Accounts::guild(int64_t number) {
  Run run(*this, "SELECT content FROM guilds WHERE number = ?1", {to_string(number)});
  return run.row() ? run.text(0) : "";
}

void Accounts::saveGuild(const GuildRow& guild) {
  Run(*this, saveGuildSql,
      {to_string(guild.number), guild.name, to_string(guild.strength), guild.full ? "1" : "0", guild.content})
      .row();
}

void Accounts::deleteGuild(int64_t number) { Run(*this, "DELETE FROM guilds WHERE number = ?1", {to_string(number)}).row(); }

bool Accounts::isGuildName(const std::string& name) {
  return Run(*this, "SELECT 1 FROM guilds WHERE name = ?1", {name}).row();
}

std::vector<std::string> Accounts::findGuilds(const std::string& partOfName, int limit) {
  std::vector<std::string> found;
  Run run(*this, "SELECT content FROM guilds WHERE instr(lower(name), lower(?1)) ORDER BY full, number DESC LIMIT ?2",
          {partOfName, to_string(limit)});
  while (run.row()) found.push_back(run.text(0));
  return found;
}

int64_t Accounts::countStrongerGuilds(int64_t strength) {
  Run run(*this, "SELECT count(*) FROM guilds WHERE strength > ?1", {to_string(strength)});
  run.row();
  return run.number(0);
}

std::string Accounts::note(const std::string& name) {
  Run run(*this, "SELECT content FROM notes WHERE name = ?1", {name});
  return run.row() ? run.text(0) : "";
}

void Accounts::setNote(const std::string& name, const std::string& text) {
  text.empty() ? Run(*this, "DELETE FROM notes WHERE name = ?1", {name}).row() : Run(*this, saveNoteSql, {name, text}).row();
}

}  // namespace server
