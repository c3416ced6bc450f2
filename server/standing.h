// Where a player stands: trophies, class, trophy road and combat power.
#pragma once

#include "request.h"

namespace server {

// May be negative. The class and the milestones of the trophy road follow.
void addTrophies(Request& request, int64_t amount);
void followTrophyRoad(Request& request);  // its milestones, up to the season's highest trophies

int64_t classAt(const Content& content, int64_t trophies);
int64_t combatPower(const Account& account, const Content& content);
int64_t deckPower(const std::vector<Row>& deck, const Content& content);  // the part of it that its dice bring
int64_t notePower(Account& account, const Content& content);              // what the lobby shows, and the best so far
void recountPower(Request& request);  // the game asks for the combat power, and tells how it has changed

using DeckPage = std::span<int64_t, 5>;  // keys of dice. It holds each kind once: battles find dice by their kind
DeckPage deckPage(Account& account, int64_t page);
bool holdsKind(const Account& account, DeckPage page, std::string_view kind);
bool isDeck(const Content& content, std::string_view deck);  // "1&2*7&": all games can draw these kinds and their skins
std::vector<Row> currentDeck(const Account& account);        // its five dice
void noteWornSkins(Account& account);                        // a skin knows whether any die wears it
int64_t criticalDamage(const Account& account);              // percent, from all dice that it owns
std::string firstCritical(const Content& content);           // what a new die adds to it
int64_t firstClass(const Content& content, const std::string& diceKind);
int levelsAhead(const Content& content, const std::string& diceKind);
int strengthOf(const Content& content, const Row& die);      // the level of a common die as strong
int awakenedForm(const wire::Tables& tables, int diceKind);  // 0: it has none

}  // namespace server
