// The accounts on this machine, in one SQLite file that survives restarts and crashes. Its owner alone can
// read it.
#pragma once

#include "account.h"

struct sqlite3;
struct sqlite3_stmt;

namespace server {

class Accounts {
 public:
  // A damaged file is kept aside and reported, and a new one is begun.
  explicit Accounts(const std::filesystem::path& file);
  ~Accounts();
  Accounts(const Accounts&) = delete;

  std::optional<Account> load(const std::string& id);  // a damaged one is kept aside and reported
  void save(const Account& account);
  std::string withNickname(const std::string& nickname, const std::string& exceptFor);  // an id; empty: nobody
  std::vector<Account> all();

  // What belongs to nobody alone; empty when there is no such note.
  std::string note(const std::string& name);
  void setNote(const std::string& name, const std::string& text);

 private:
  bool open(const std::filesystem::path& file);  // false: the file is damaged
  void close();

  sqlite3* database = nullptr;
  sqlite3_stmt *loading = nullptr, *saving = nullptr, *searching = nullptr, *keepingAside = nullptr, *listing = nullptr,
               *reading = nullptr, *writing = nullptr;
};

}  // namespace server
