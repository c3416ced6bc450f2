// The accounts on this machine, in one SQLite file that survives restarts and crashes. Its owner alone can
// read it.
#pragma once

#include "account.h"

struct sqlite3;
struct sqlite3_stmt;

namespace server {

// Who has how much, the best first. Those of rankings.h count for ever and follow the accounts by themselves. What
// counts for a while has a period, such as an event's "3_2026-01-01", and is set by whoever counts it.
struct Board {
  int ranking;
  std::string period{};
};
struct Score {
  std::string id;
  int64_t value = 0, reached = 0;  // of equal ones the earlier one is better; 0: nobody has noted when
};

struct GuildRow {
  int64_t number;
  std::string name;
  int64_t strength;
  bool full;
  std::string content;  // as guilds.h writes it
};

class Accounts {
 public:
  struct Failure : std::runtime_error {  // a full disk, mostly: nothing was stored, and later it may go well
    using runtime_error::runtime_error;
  };

  // A damaged file is kept aside and reported; what it still holds goes into a new one.
  explicit Accounts(const std::filesystem::path& file);
  ~Accounts();
  Accounts(const Accounts&) = delete;

  // What is stored while it lives counts from commit() on, all of it or, without that, nothing. Meanwhile nobody else
  // changes the file, so an account that is read here is the latest.
  class Change {
   public:
    explicit Change(Accounts& accounts);
    ~Change();
    Change(const Change&) = delete;
    void keep();             // what was stored so far counts already
    bool hasStored() const;  // anything since then
    void commit();

   private:
    Accounts& accounts;
    bool open = true;
    int before = 0;  // rows that had been changed
  };

  std::optional<Account> load(const std::string& id);  // a damaged one is kept aside and reported
  bool hasLost(const std::string& id);                 // such a one
  void save(const Account& account);
  std::string withNickname(const std::string& nickname, const std::string& exceptFor);  // an id; empty: nobody

  std::vector<Score> best(const Board& board, int most);
  int64_t placeOn(const Board& board, const std::string& id);  // from 1 on; 0: none
  Score scoreOn(const Board& board, const std::string& id);
  int64_t sizeOf(const Board& board);
  void setScore(const Board& board, const std::string& id, int64_t value,
                int64_t reached = 0);  // 0 or less: they leave the board
  void clear(const Board& board);

  std::string guild(int64_t number);  // its content; empty: there is none
  void saveGuild(const GuildRow& guild);
  void endGuild(int64_t number);
  bool isGuildName(const std::string& name);
  std::vector<std::string> guildsWith(const std::string& partOfName, int most);  // those that have room first
  int64_t guildsAbove(int64_t strength);

  // What belongs to nobody alone; empty when there is no such note.
  std::string note(const std::string& name);
  void setNote(const std::string& name, const std::string& text);

 private:
  class Run;
  bool open(const std::filesystem::path& file);  // false: the file is damaged
  void close();
  void execute(const char* text);
  void rescue(const std::filesystem::path& damaged);
  void rank(const Account& account);
  void rankAll();

  sqlite3* database = nullptr;
  std::unordered_map<const char*, sqlite3_stmt*> statements;  // by their text, which is a constant
};

}  // namespace server
