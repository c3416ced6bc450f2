// The format in which game and server exchange guilds.
#pragma once
#include "record.h"

namespace wire {

// The fields of a guild and of a member's record, joined by #.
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

enum class GuildDoor { open, onRequest, byInvitation };  // the values of ST_Guild::jointype

enum class GuildRole { master = 1, deputy = 2, member = 5 };

// A member of a guild, or somebody who asks to join: fields joined by #.
struct GuildPerson {
  std::string id, name;
  int64_t trophies = 0, grade = 0;
  std::string lastSeen;
  GuildRole role = GuildRole::member;
  auto fields() { return std::tie(id, name, trophies, grade, lastSeen, role); }
};

// A guild and the numbers that a window shows with it: fields joined by *.
struct GuildReport {
  std::string guild;
  int64_t trophies = 0;  // of all members
  int number = 0;        // the guild's rank; in the camp, the kind of its gifts
  auto fields() { return std::tie(guild, trophies, number); }
};

// A screen is built by a series of records: the first opens it, the next ones add people or guilds, the last lays it out.
enum class GuildNews {
  listBegins = 1,  // the guilds to choose from, for players without one
  listed,
  listEnds,
  camp,
  ownGuild,
  person,
  people,      // lists the persons sent before; the value is a GuildPeople
  attendance,  // "True": can be claimed, "False": can't, "GetAttention": the player has just claimed it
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

// The kinds of GetGuildInfo requests. A request without a value asks for the player's own page.
enum class GuildQuery { page, details, search };

// The settings that a guild's master can change.
enum class GuildChange { terms = 1, name, emblem, newEmblem };

// Actions of members, and of a guild's leaders towards members.
enum class MemberAct { leaveGuild = 1, attendance, makeDeputy, makeMaster, remove };

}  // namespace wire
