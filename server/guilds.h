// Guilds: who belongs to them and what they have gained together. An account tells which guild its player is in.
#pragma once
#include "wire/guild.h"
#include "world.h"

namespace server {

class Request;

using wire::GuildDoor, wire::GuildRole, wire::ST_Guild;
using Players = std::vector<std::string>;

struct Guild {
  Row fields = Row(size_t(ST_Guild::max));  // as the game reads them
  Players members{}, asking{};
  std::vector<wire::GuildPerson> people{};  // the members, and the names of those who have shopped, as follow() saw them
  Players shoppers{};

  std::string& operator[](ST_Guild field) { return fields[field]; }
  const std::string& operator[](ST_Guild field) const { return fields[field]; }
  int64_t number(ST_Guild field) const;
  std::string text() const;
  GuildRole roleOf(std::string_view player) const;
  GuildDoor door() const;
};

// A new town has some of its own.
std::optional<Guild> loadGuild(World& world, int64_t number);  // none: it has ended
void saveGuild(World& world, const Guild& guild);              // without members it ends
bool isOfTheTown(const Guild& guild);
bool isGuildName(World& world, const std::string& name);
std::vector<Guild> guildsWith(World& world, std::string_view partOfName);  // a hundred, those that have room first
int64_t placeOf(World& world, const Guild& guild);                         // among all, from 1 on

Guild newGuild(World& world, const std::string& name, const Account& master);
bool isFull(const Guild& guild);
void gainExperience(const Content& content, Guild& guild, int64_t amount);
void follow(World& world, Guild& guild);  // reads each member's account once, and forgets who has none any more
wire::GuildPerson personOf(World& world, const Account& account);

void showMembership(Request& request);  // what others change: the player's guild, the one that they have asked, who waits

void tellNews(Account& player, const char* textKey, const Guild& guild);  // in a box, when their game asks next

constexpr const char* shopped = "shopped";  // a member's note: the day on which diamonds were spent last

}  // namespace server
