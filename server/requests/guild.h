// What the requests about guilds share.
#pragma once

#include "server/guilds.h"
#include "server/request.h"

namespace server {

using wire::GuildNews;

constexpr const char* joinedOn = "guildJoined";  // a member's note

// guild_people.cpp
void show(Request& request, GuildNews what, std::string data = "");
Guild ownGuild(Request& request);  // or a refusal, and guilds to choose from
Guild ledGuild(Request& request, bool onlyMaster);
void showMap(Request& request, const Guild& guild);
void enter(Request& request, Guild& guild, Account& player);
void withdraw(Request& request);  // no longer asks to be let in

// guild_store.cpp
void showOwnRecord(Request& request);      // only the points are read
bool hasAttended(const Request& request);  // today
void attend(Request& request);

}  // namespace server
