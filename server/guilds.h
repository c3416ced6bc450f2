// Guilds: their members and what they have achieved together. An account stores which guild its player is in.
#pragma once
#include "wire/guild.h"
#include "world.h"

namespace server {

class Request;

using wire::GuildDoor, wire::GuildRole, wire::ST_Guild;
using Players = std::vector<std::string>;

struct Guild {
  Row fields = Row(size_t(ST_Guild::max));  // as the game reads them
  Players members{}, applicants{};
  // Both lists are filled by updateFromMembers(): the members, and the names of those who have recently spent diamonds.
  std::vector<wire::GuildPerson> people{};
  Players shoppers{};

  std::string& operator[](ST_Guild field) { return fields[field]; }
  const std::string& operator[](ST_Guild field) const { return fields[field]; }
  int64_t number(ST_Guild field) const;
  std::string text() const;
  GuildRole roleOf(std::string_view player) const;
  GuildDoor door() const;
};

// The first call on a new server creates a few guilds of computer players.
std::optional<Guild> loadGuild(World& world, int64_t number);  // none if the guild has been dissolved
void saveGuild(World& world, const Guild& guild);              // dissolves a guild without members
bool isTownsfolkGuild(const Guild& guild);
bool isGuildName(World& world, const std::string& name);
std::vector<Guild> findGuilds(World& world, std::string_view partOfName);  // up to a hundred, those with free places first
int64_t placeOf(World& world, const Guild& guild);                         // rank among all guilds, from 1

Guild newGuild(World& world, const std::string& name, const Account& master);
bool isFull(const Guild& guild);
void gainExperience(const Content& content, Guild& guild, int64_t amount);
// Updates a guild from its members' accounts, and removes members without one.
void updateFromMembers(World& world, Guild& guild);
wire::GuildPerson personOf(World& world, const Account& account);

// Sends what other players may have changed: the player's guild, their application, and how many applicants wait.
void showMembership(Request& request);

// Shows the player a message box when their game next asks for news.
void queueGuildNews(Account& player, const char* textKey, const Guild& guild);

constexpr const char* shopped = "shopped";  // a member's note: the day on which diamonds were spent last

}  // namespace server
