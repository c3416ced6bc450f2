// Guilds as game and server tell each other of them.
#pragma once
#include "record.h"

namespace wire {

// The texts of a guild, and of a member's record in it, joined by #.
// clang-format off
enum class ST_Guild {
  id, name, level, guildpoint, guildmembermax, jointype, title, guildmasterid, createtime, membercount,
  guildexp, guildpointtotal, GuildSubMasterID, MasterTransferTime, SubMasterTransferTime, guild_emblem,
  guild_Haveemblem, needtrophy, guildcritical, guildcharge, max,
};
enum class ST_Guildmember {
  id, guildindex, joindatetime, grade, pointgrade, lastjoincheckdatetime, myguildpoint, totalpower,
  vipgrade, nickname, lastjoincheck_id, myguildpointtotal, mygivepoint, lastconnecttime, StoreBuyCount,
  Contribution, temp8, temp9, temp10, max,
};
// clang-format on

enum class GuildDoor { open, onRequest, byInvitation };  // its jointype

enum class GuildRole { master = 1, deputy = 2, member = 5 };

// Somebody who belongs to a guild or wants to, joined by #.
struct GuildPerson {
  std::string id, name;
  int64_t trophies = 0, grade = 0;
  std::string lastSeen;
  GuildRole role = GuildRole::member;
  auto fields() { return std::tie(id, name, trophies, grade, lastSeen, role); }
};

// A guild with what a window shows beside it, joined by *.
struct GuildReport {
  std::string guild;
  int64_t trophies = 0;  // of all members
  int number = 0;        // its place among all guilds; in the camp the kind of its gifts
  auto fields() { return std::tie(guild, trophies, number); }
};

// Screens are built by runs of records: one opens it, then come its people or guilds, then it is laid out.
enum class GuildNews {
  listBegins = 1,  // of those to choose from, for who has none
  listed,
  listEnds,
  camp,
  ownGuild,
  person,
  people,      // who has come is listed as GuildPeople tells
  attendance,  // "True": open, "False", or "GetAttention" for who has just come
  ownRecord,
  store,
  otherGuild,
  members,
  searchBegins,
  found,
  searchEnds,
  settings,
  changed,
  campBegins,
  tents,
  campEnds,
};
enum class GuildPeople { members = 1, applicants };

// What GetGuildInfo asks for. The player's own page is asked for without a word.
enum class GuildQuery { page, details, search };

// What its master changes.
enum class GuildChange { terms = 1, name, emblem, newEmblem };

// What members do, and what is done with them.
enum class MemberAct { goAway = 1, attendance, makeDeputy, makeMaster, remove };

}  // namespace wire
