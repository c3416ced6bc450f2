// A guild, and a member's record in it: texts joined by #.
#pragma once

namespace wire {

// clang-format off
enum class ST_Guild {
  id, name, level, guildpoint, guildmembermax, jointype, title, guildmasterid, createtime, membercount,
  guildexp, guildpointtotal, GuildSubMasterID, MasterTransferTime, SubMasterTransferTime, guild_emblem,
  guild_Haveemblem, needtrophy, guildcritical, guildcharge, max,
};
// clang-format on

// clang-format off
enum class ST_Guildmember {
  id, guildindex, joindatetime, grade, pointgrade, lastjoincheckdatetime, myguildpoint, totalpower,
  vipgrade, nickname, lastjoincheck_id, myguildpointtotal, mygivepoint, lastconnecttime, StoreBuyCount,
  Contribution, temp8, temp9, temp10, max,
};
// clang-format on

// What its master changes.
enum class GuildChange { terms = 1, name, emblem, newEmblem };

// What members do, and what is done with them.
enum class MemberAct { goAway = 1, attendance, makeDeputy, makeMaster, remove };

}  // namespace wire
