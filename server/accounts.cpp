#include "accounts.h"

#include <sqlite3.h>

#include <fstream>

#include "engine/files.h"

namespace server {
namespace {

namespace fs = std::filesystem;

constexpr const char* schema = R"(
  PRAGMA journal_mode = WAL;
  PRAGMA synchronous = NORMAL;
  CREATE TABLE IF NOT EXISTS accounts(id TEXT PRIMARY KEY, nickname TEXT NOT NULL, content TEXT NOT NULL) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS nicknames ON accounts(nickname);
  CREATE TABLE IF NOT EXISTS notes(name TEXT PRIMARY KEY, content TEXT NOT NULL) WITHOUT ROWID;)";

// One run of a prepared statement.
class Run {
 public:
  Run(sqlite3_stmt* statement, std::initializer_list<std::string_view> values) : statement(statement) {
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
    if (result != SQLITE_ROW && result != SQLITE_DONE)
      throw std::runtime_error(std::string("accounts: ") + sqlite3_errmsg(sqlite3_db_handle(statement)));
    return result == SQLITE_ROW;
  }
  std::string text(int column) const {
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
    return text ? std::string(text, size_t(sqlite3_column_bytes(statement, column))) : "";
  }

 private:
  sqlite3_stmt* statement;
};

bool sound(sqlite3* database) {
  bool good = false;
  const auto read = [](void* result, int, char** values, char**) {
    *static_cast<bool*>(result) = std::string_view(values[0]) == "ok";
    return 0;
  };
  return sqlite3_exec(database, "PRAGMA quick_check(1)", read, &good, nullptr) == SQLITE_OK && good;
}

}  // namespace

Accounts::Accounts(const fs::path& file) {
  if (file.has_parent_path()) fs::create_directories(file.parent_path());
  if (open(file)) return;
  close();
  for (const char* part : {"", "-wal", "-shm"})
    if (fs::exists(file.string() + part)) files::keepAside(file.string() + part);
  if (!open(file)) throw std::runtime_error("no accounts can be kept in " + file.string());
}

Accounts::~Accounts() { close(); }

bool Accounts::open(const fs::path& file) {
  if (!fs::exists(file)) std::ofstream(file).close();
  fs::permissions(file,
                  fs::perms::owner_read | fs::perms::owner_write);  // SQLite's other files take them over
  const auto prepared = [&](const char* text, sqlite3_stmt*& statement) {
    return sqlite3_prepare_v2(database, text, -1, &statement, nullptr) == SQLITE_OK;
  };
  if (sqlite3_open(file.c_str(), &database) == SQLITE_OK && sqlite3_busy_timeout(database, 2000) == SQLITE_OK &&
      sqlite3_exec(database, schema, nullptr, nullptr, nullptr) == SQLITE_OK &&
      prepared("SELECT content FROM accounts WHERE id = ?1", loading) &&
      prepared("INSERT INTO accounts VALUES(?1, ?2, ?3) "
               "ON CONFLICT(id) DO UPDATE SET nickname = ?2, content = ?3",
               saving) &&
      prepared("SELECT id FROM accounts WHERE nickname = ?1 AND id <> ?2", searching) &&
      prepared("UPDATE OR REPLACE accounts SET id = id || ' (damaged)', nickname = '' WHERE id = ?1", keepingAside) &&
      prepared("SELECT id FROM accounts WHERE id NOT LIKE '% (damaged)'", listing) &&
      prepared("SELECT content FROM notes WHERE name = ?1", reading) &&
      prepared("INSERT INTO notes VALUES(?1, ?2) ON CONFLICT(name) DO UPDATE SET content = ?2", writing))
    return sound(database);
  const int error = sqlite3_errcode(database);
  if (error == SQLITE_CORRUPT || error == SQLITE_NOTADB) return false;
  const std::string reason = sqlite3_errmsg(database);
  close();
  throw std::runtime_error(file.string() + ": " + reason);
}

void Accounts::close() {
  for (sqlite3_stmt** statement : {&loading, &saving, &searching, &keepingAside, &listing, &reading, &writing})
    sqlite3_finalize(std::exchange(*statement, nullptr));
  sqlite3_close(std::exchange(database, nullptr));
}

std::optional<Account> Accounts::load(const std::string& id) {
  try {
    Run run(loading, {id});
    if (!run.row()) return {};
    return readAccount(id, run.text(0));
  } catch (const std::runtime_error& error) {
    logs::error(std::string("an account is damaged and kept aside: ") + error.what());
  }
  Run(keepingAside, {id}).row();
  return {};
}

void Accounts::save(const Account& account) {
  Run(saving, {account.id, account[Text::nickname], writeAccount(account)}).row();
}

std::string Accounts::withNickname(const std::string& nickname, const std::string& exceptFor) {
  Run run(searching, {nickname, exceptFor});
  return run.row() ? std::string(run.text(0)) : "";
}

std::vector<Account> Accounts::all() {
  std::vector<std::string> ids;
  for (Run run(listing, {}); run.row();) ids.push_back(run.text(0));
  std::vector<Account> accounts;
  for (const std::string& id : ids)
    if (auto account = load(id)) accounts.push_back(std::move(*account));
  return accounts;
}

std::string Accounts::note(const std::string& name) {
  Run run(reading, {name});
  return run.row() ? run.text(0) : "";
}

void Accounts::setNote(const std::string& name, const std::string& text) { Run(writing, {name, text}).row(); }

}  // namespace server
