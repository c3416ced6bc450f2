// A simulated player who plays for weeks: fights, claims rewards, opens boxes, upgrades dice, chooses a deck and spends
// money.
#pragma once
#include "engine/date.h"
#include "tools/visitor.h"

struct Purse {
  int64_t gold = 0, dia = 0, keys = 0;

  int64_t inGold() const { return gold + 100 * dia + 700 * keys; }  // at the shop's prices
  void addGains(const Purse& before, const Purse& after);
  Purse& operator+=(const Purse& other) { return *this = {gold + other.gold, dia + other.dia, keys + other.keys}; }
};

inline constexpr const char* shops = "shops";  // no income: shops only exchange goods

struct Week {
  std::map<std::string, Purse> earned;  // by source
  int visits = 0, visitsWithUpgrade = 0, upgrades = 0, upgradesInDeck = 0, cardBoxes = 0, duels = 0, wins = 0,
      winsWithBox = 0, milestones = 0;  // milestones: rewards that come only once
};

class Player {
 public:
  Player(server::World& world, int64_t& now, const std::string& id, bool pays);

  void visit(int minutes);
  const server::Account& account() const { return me; }
  std::vector<server::Row> deck() const;
  int diceWaitingForGold() const;  // number of dice that have all cards for an upgrade
  double deckLevel() const;
  double deckStrength() const;  // average, in levels of common dice

  Week week;
  int64_t paidWon = 0;  // total paid, in the currency won
  std::optional<int64_t> firstLegend, firstHiddenHero;

 private:
  using T = wire::Totalpacket_type;
  using P = wire::PACKETTYPE;

  template <class Type>
  bool ask(std::string_view source, Type type, const std::string& values);
  int64_t cell(server::Column column, int row) const { return game.world.content.number(column, row); }

  void startDay();
  void claimDailyGifts();
  void claimPost();
  void spendMoney();
  void buy(int product);
  void sendDice(size_t place);
  void fight();
  void playBattle(int kind, wire::DailyQuestIndex_ quest, int64_t length);
  void playDuel();
  void playCoop();
  void playTotalWar();
  void hunt();
  void claim();
  void claimEvent(std::string_view list, const std::string& event);
  void openBoxes();
  void useBag();

  void chooseDeck();
  void upgradeDice();
  bool upgrade(const server::Row& die);
  int64_t maxPriceForOthers() const;
  bool canAfford(int64_t price) const;  // for anything except the deck's dice
  void spendDiamonds();
  bool buyInMarket(int row);
  void shop();
  void upgradeRunes();
  bool upgradeCastle(int castle, server::Number level);
  void upgradeRareDice();
  void upgradeSkins();
  void upgradeGuardians();

  double strengthOf(const server::Row& die) const;

  struct Price {
    int row;
    int64_t gold, cards;  // gold 0: no further upgrade
  };
  Price priceOf(const server::Row& die) const;
  bool hasCards(const server::Row& die) const;

  Visitor game;
  int64_t& now;
  const bool pays;
  server::Account me;               // as of the server's last answer
  int64_t today = -1, overrun = 0;  // overrun: how much longer earlier visits took than planned
};
