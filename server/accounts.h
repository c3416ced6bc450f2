// All accounts, in one SQLite file that survives restarts and crashes. Only the user who runs the server can read it.
#pragma once

#include "account.h"

struct sqlite3;
struct sqlite3_stmt;

namespace server {

// A ranking: players and their scores, the best first. Those listed in rankings.h are permanent and updated with each saved
// account. Temporary ones have a period, such as an event's "3_2026-01-01", and are updated with setScore().
struct Board {
  int ranking;
  std::string period{};
};
struct Score {
  std::string id;
  int64_t value = 0, reached = 0;  // reached: date; of equal scores, the earlier one ranks higher; 0: unknown
};

struct GuildRow {
  int64_t number;
  std::string name;
  int64_t strength;
  bool full;
  std::string content;  // the guild as text, see guilds.h
};

class Accounts {
 public:
  struct Failure : std::runtime_error {  // usually a full disk: nothing was stored, and a later try may succeed
    using runtime_error::runtime_error;
  };

  // Moves a damaged file aside, reports it, and copies what is still readable into a new one.
  explicit Accounts(const std::filesystem::path& file);
  ~Accounts();
  Accounts(const Accounts&) = delete;

  // A database transaction. Everything stored during its lifetime takes effect with commit(), or not at all. Nobody else can
  // change the file meanwhile, so accounts that are read here are up to date.
  class Transaction {
   public:
    explicit Transaction(Accounts& accounts);
    ~Transaction();
    Transaction(const Transaction&) = delete;
    void commitSoFar();       // commits what was stored so far
    bool hasChanges() const;  // true if anything was stored since then
    void commit();

   private:
    Accounts& accounts;
    bool open = true;
    int before = 0;  // number of rows changed until then
  };

  // Within a transaction: rollBack() undoes what was stored since the latest setSavepoint().
  void setSavepoint() { execute("SAVEPOINT latest"); }
  void rollBack() { execute("ROLLBACK TO latest"); }

  std::optional<Account> load(const std::string& id);  // moves a damaged account aside and reports it
  bool wasDamaged(const std::string& id);              // true if the player's account was damaged
  void save(const Account& account);
  // Returns the id of the player with this nickname, or nothing.
  std::string findByNickname(const std::string& nickname, const std::string& exceptFor);

  std::vector<Score> topScores(const Board& board, int limit);
  int64_t rankOn(const Board& board, const std::string& id);  // from 1; 0: not on the board
  Score scoreOn(const Board& board, const std::string& id);
  int64_t sizeOf(const Board& board);
  // A value of 0 or less removes the player from the board.
  void setScore(const Board& board, const std::string& id, int64_t value, int64_t reached = 0);
  void clear(const Board& board);

  std::string guild(int64_t number);  // empty if there is none
  void saveGuild(const GuildRow& guild);
  void deleteGuild(int64_t number);
  bool isGuildName(const std::string& name);
  std::vector<std::string> findGuilds(const std::string& partOfName, int limit);  // guilds with free places come first
  int64_t countStrongerGuilds(int64_t strength);

  // Notes that belong to no single player. Empty if there is no such note.
  std::string note(const std::string& name);
  void setNote(const std::string& name, const std::string& text);

 private:
  class Run;
  bool open(const std::filesystem::path& file);  // false if the file is damaged
  void close();
  void execute(const char* text);
  void rescue(const std::filesystem::path& damaged);
  void updateScores(const Account& account);
  void updateAllScores();

  sqlite3* database = nullptr;
  // Prepared statements, by the address of their text, a constant.
  std::unordered_map<const char*, sqlite3_stmt*> statements;
};

}  // namespace server
