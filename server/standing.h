// Where a player stands: trophies, class, trophy road and combat power.
#pragma once

#include "request.h"

namespace server {

using Tunable = wire::systemDataTemplateID_;

// May be negative. The class and the milestones of the trophy road follow.
void addTrophies(Request& request, int64_t amount);
void followTrophyRoad(Request& request);  // its milestones, up to the season's highest trophies

int64_t classAt(const Content& content, int64_t trophies);
int64_t combatPower(const Account& account, const Content& content);
std::vector<Row> currentDeck(const Account& account);  // its five dice
int64_t criticalDamage(const Account& account);        // percent, from all dice that it owns
std::string firstCritical(const Content& content);     // what a new die adds to it
int64_t firstClass(const Content& content, const std::string& diceKind);
int64_t tunable(const Content& content, Tunable row, const char* column);

}  // namespace server
