// Where a player stands: trophies, class, trophy road and combat power.
#pragma once

#include "request.h"

namespace server {

// Adds trophies, or takes them if the amount is negative. Updates the class and the trophy road.
void addTrophies(Request& request, int64_t amount);
void updateTrophyRoad(Request& request);  // unlocks its milestones, up to the season's highest trophies

int64_t classAt(const Content& content, int64_t trophies);
int64_t combatPower(const Account& account, const Content& content);
int64_t deckPower(const std::vector<Row>& deck, const Content& content);  // the dice's part of the combat power
int64_t updatePower(Account& account, const Content& content);            // stores the current power, and the highest so far
void requestPowerUpdate(Request& request);  // makes the game ask for the combat power and show the change

using DeckPage = std::span<int64_t, 5>;  // keys of dice; each kind occurs once, because battles find dice by kind
DeckPage deckPage(Account& account, int64_t page);
bool holdsKind(const Account& account, DeckPage page, std::string_view kind);
// True if all games can show this deck. "1&2*7&" is kind 1, and kind 2 with skin 7.
bool isDeck(const Content& content, std::string_view deck);
std::vector<Row> currentDeck(const Account& account);                       // the dice on the selected page
void updateWornSkins(Account& account);                                     // updates for each skin whether a die wears it
int64_t criticalDamage(const Account& account);                             // percent, from all dice of the account
std::string initialCriticalDamage(const Content& content);                  // of a new die
int64_t initialClass(const Content& content, const std::string& diceKind);  // the level of a new die
int rarityLevelBonus(const Content& content, const std::string& diceKind);
int strengthOf(const Content& content, const Row& die);      // the level at which a common die is as strong
int awakenedForm(const wire::Tables& tables, int diceKind);  // 0 if there is none

}  // namespace server
