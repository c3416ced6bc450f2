#include "guilds.h"

#include "engine/date.h"
#include "engine/format.h"
#include "request.h"
#include "standing.h"
#include "townsfolk.h"

namespace server {
namespace {

constexpr const char* note = "guilds";

Players playersIn(std::string_view text) {
  Players players;
  for (const auto player : split(text, '#'))
    if (!player.empty()) players.emplace_back(player);
  return players;
}

Guild readGuild(std::string_view line) {
  const auto parts = split(line, '*');
  const auto fields = split(parts.at(0), '#');
  Guild guild{{fields.begin(), fields.end()}, playersIn(parts.at(1)), playersIn(parts.at(2))};
  guild.fields.resize(size_t(ST_Guild::max));
  return guild;
}

struct Founded {
  const char *name, *about, *type, *trophies, *emblem;
  int level, members;
};
constexpr Founded ofTheTown[] = {{"Lamplighters", "A light in every window. Everybody is welcome!", "0", "0", "3", 4, 9},
                                 {"별지기", "매일 저녁 광장에서 만나요.", "0", "100", "7", 3, 8},
                                 {"月あかり", "のんびり楽しく、毎日ひとつ灯しましょう。", "1", "0", "12", 2, 7},
                                 {"Night Watch", "For those who never let a lantern go out.", "1", "1500", "16", 6, 6}};

// Four guilds share the townsfolk; some of them belong to none yet.
Guilds found(World& world) {
  settle(world);
  Guilds guilds;
  int next = townsfolk - 6;
  for (const Founded& one : ofTheTown) {
    const int64_t id = int64_t(guilds.size()) + 1;
    Players members;
    for (int i = 0; i < one.members; ++i) members.push_back(townsperson(--next));
    std::ranges::reverse(members);
    Guild guild = newGuild(id, one.name, world.accounts.load(members[0]).value(), world.now());
    guild.members = members;
    guild[ST_Guild::title] = one.about;
    guild[ST_Guild::jointype] = one.type;
    guild[ST_Guild::needtrophy] = one.trophies;
    guild[ST_Guild::guild_emblem] = guild[ST_Guild::guild_Haveemblem] = one.emblem;
    guild[ST_Guild::GuildSubMasterID] = members[1];
    guild[ST_Guild::level] = std::to_string(one.level);
    for (const std::string& member : members) {
      Account account = world.accounts.load(member).value();
      account[Number::guildindex] = id;
      world.accounts.save(account);
    }
    follow(world, guild);
    guilds.emplace(id, guild);
  }
  writeGuilds(world, guilds);
  return guilds;
}

// Of the townsfolk every second one goes shopping each day.
bool shops(const Account& member, int64_t day) {
  if (isTownsfolk(member.id)) return (day + parseLong(std::string_view(member.id).substr(2))) % 2 == 0;
  return member.note(shopped) == std::to_string(day);
}

}  // namespace

int64_t Guild::number(ST_Guild field) const { return readLong((*this)[field]).value_or(0); }
std::string Guild::text() const { return join(fields, '#'); }
GuildRole Guild::roleOf(std::string_view player) const {
  return (*this)[ST_Guild::guildmasterid] == player      ? GuildRole::master
         : (*this)[ST_Guild::GuildSubMasterID] == player ? GuildRole::deputy
                                                         : GuildRole::member;
}

Guilds readGuilds(World& world) {
  const std::string text = world.accounts.note(note);
  if (text.empty()) return found(world);
  Guilds guilds;
  for (const auto line : split(text, '\n'))
    if (!line.empty()) {
      Guild guild = readGuild(line);
      guilds.emplace(guild.number(ST_Guild::id), std::move(guild));
    }
  return guilds;
}

void writeGuilds(World& world, const Guilds& guilds) {
  std::string text;
  for (const auto& [id, guild] : guilds)
    text += guild.text() + "*" + join(guild.members, '#') + "*" + join(guild.asking, '#') + "\n";
  world.accounts.setNote(note, text);
}

Guild newGuild(int64_t id, const std::string& name, const Account& master, int64_t now) {
  Guild guild;
  for (std::string& field : guild.fields) field = "0";
  guild[ST_Guild::id] = std::to_string(id);
  guild[ST_Guild::name] = name;
  guild[ST_Guild::level] = guild[ST_Guild::guild_emblem] = guild[ST_Guild::guild_Haveemblem] = "1";
  guild[ST_Guild::guildmasterid] = master.id;
  guild[ST_Guild::GuildSubMasterID] = guild[ST_Guild::title] = "";
  guild[ST_Guild::createtime] = formatDate(now);
  guild.members = {master.id};
  return guild;
}

void gainExperience(const Content& content, Guild& guild, int64_t amount) {
  int64_t level = guild.number(ST_Guild::level), experience = guild.number(ST_Guild::guildexp) + amount;
  const auto needed = [&] { return content.number("guildlevel", int(level) + 1, "needguildpoint"); };
  while (needed() > 0 && experience >= needed()) experience -= needed(), ++level;
  guild[ST_Guild::level] = std::to_string(level);
  guild[ST_Guild::guildexp] = std::to_string(experience);
}

Players shoppersOf(World& world, const Guild& guild) {
  Players names;
  for (const std::string& member : guild.members)
    if (const auto account = world.accounts.load(member); account && shops(*account, world.now() / dayMs))
      names.push_back((*account)[Text::nickname]);
  return names;
}

void follow(World& world, Guild& guild) {
  int64_t critical = 0;
  for (const std::string& member : guild.members)
    if (const auto account = world.accounts.load(member)) critical += criticalDamage(*account);
  const int64_t count = int64_t(guild.members.size());
  guild[ST_Guild::membercount] = std::to_string(count);
  guild[ST_Guild::guildmembermax] =
      std::to_string(world.content.number("guildlevel", int(guild.number(ST_Guild::level)), "memberMax"));
  guild[ST_Guild::guildcritical] = std::to_string(critical / std::max<int64_t>(count, 1));
  guild[ST_Guild::guildcharge] = std::to_string(shoppersOf(world, guild).size());
}

void showMembership(Request& request) {
  for (const Number slot : {Number::guildindex, Number::waitingguildindex})
    request.show(BT_::characterdata_int, toText(slot), std::to_string(request.account[slot]));
}

}  // namespace server
