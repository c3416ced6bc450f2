// Shared by the requests about guilds.
#pragma once

#include "server/guilds.h"
#include "server/request.h"

namespace server {

using wire::GuildNews;

constexpr const char* joinedOn = "guildJoined";  // a member's note: the date

// guild_people.cpp
void show(Request& request, GuildNews what, std::string data = "");
Guild ownGuild(Request& request);  // refuses players without a guild, and shows them guilds to choose from
Guild ledGuild(Request& request, bool onlyMaster);
void showMap(Request& request, const Guild& guild);
void enter(Request& request, Guild& guild, Account& player);
void withdraw(Request& request);  // withdraws the player's application

// guild_store.cpp
void showOwnRecord(Request& request);      // the game only reads the points
bool hasAttended(const Request& request);  // today
void attend(Request& request);

}  // namespace server
