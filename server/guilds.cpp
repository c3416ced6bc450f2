#include "guilds.h"

#include "engine/date.h"
#include "engine/format.h"
#include "request.h"
#include "standing.h"
#include "townsfolk.h"

namespace server {
namespace {

constexpr const char* guildNews = "guildNews";   // a player's note: a text's key and the guild's name
constexpr const char* lastGuild = "last guild";  // a note: the highest number that was ever given

Guild readGuild(std::string_view line) {
  const auto parts = split(line, '*');
  const auto fields = split(parts.at(0), '#');
  Guild guild{{fields.begin(), fields.end()}, items(parts.at(1)), items(parts.at(2))};
  guild.fields.resize(size_t(ST_Guild::max));
  return guild;
}

int64_t strengthOf(const Guild& guild) {
  constexpr int64_t level = 1'000'000'000'000;  // outweighs any experience
  return guild.number(ST_Guild::level) * level + guild.number(ST_Guild::guildexp);
}

void store(World& world, const Guild& guild) {
  world.accounts.saveGuild({guild.number(ST_Guild::id), guild[ST_Guild::name], strengthOf(guild), isFull(guild),
                            guild.text() + "*" + join(guild.members, '#') + "*" + join(guild.applicants, '#')});
}

struct TownsfolkGuild {
  const char *name, *about, *type, *trophies, *emblem;
  int level, members;
};
constexpr TownsfolkGuild townsfolkGuilds[] = {
    {"Lamplighters", "A light in every window. Everybody is welcome!", "0", "0", "3", 4, 9},
    {"별지기", "매일 저녁 광장에서 만나요.", "0", "100", "7", 3, 8},
    {"月あかり", "のんびり楽しく、毎日ひとつ灯しましょう。", "1", "0", "12", 2, 7},
    {"Night Watch", "For those who never let a lantern go out.", "1", "1500", "16", 6, 6}};

// Creates four guilds of townsfolk. Some townsfolk stay without a guild.
void createTownsfolkGuilds(World& world) {
  createTownsfolk(world);
  int next = townsfolkCount - 6;
  for (const TownsfolkGuild& one : townsfolkGuilds) {
    Players members;
    for (int i = 0; i < one.members; ++i) members.push_back(townsperson(--next));
    std::ranges::reverse(members);
    Guild guild = newGuild(world, one.name, world.accounts.load(members[0]).value());
    guild.members = members;
    guild[ST_Guild::title] = one.about;
    guild[ST_Guild::jointype] = one.type;
    guild[ST_Guild::needtrophy] = one.trophies;
    guild[ST_Guild::guild_emblem] = guild[ST_Guild::guild_Haveemblem] = one.emblem;
    guild[ST_Guild::GuildSubMasterID] = members[1];
    guild[ST_Guild::level] = std::to_string(one.level);
    for (const std::string& member : members) {
      Account account = world.accounts.load(member).value();
      account[Number::guildindex] = guild.number(ST_Guild::id);
      world.accounts.save(account);
    }
    updateFromMembers(world, guild);
    store(world, guild);
  }
}

// Returns where guilds are stored. The first call creates the townsfolk's guilds.
Accounts& guildTable(World& world) {
  constexpr const char* founded = "guilds";
  if (world.accounts.note(founded).empty()) {
    world.accounts.setNote(founded, "yes");
    createTownsfolkGuilds(world);
  }
  return world.accounts;
}

// True if the member has spent diamonds today or yesterday. Yesterday counts so that the guild has gifts in the morning,
// too. Every day, half of the townsfolk count.
bool hasShopped(const Account& member, int64_t today) {
  if (isTownsfolk(member.id)) return (today + parseLong(std::string_view(member.id).substr(2))) % 2 == 0;
  const auto day = readLong(member.note(shopped));
  return day && (*day == today || *day == today - 1);
}

// Returns how many applicants wait for the player's answer.
size_t applicantCount(Request& request) {
  const int64_t number = request.account[Number::guildindex];
  const auto guild = number > 0 ? loadGuild(request.world, number) : std::nullopt;
  return guild && guild->roleOf(request.account.id) != GuildRole::member ? guild->applicants.size() : 0;
}

}  // namespace

int64_t Guild::number(ST_Guild field) const { return readLong((*this)[field]).value_or(0); }
std::string Guild::text() const { return join(fields, '#'); }
GuildRole Guild::roleOf(std::string_view player) const {
  return (*this)[ST_Guild::guildmasterid] == player      ? GuildRole::master
         : (*this)[ST_Guild::GuildSubMasterID] == player ? GuildRole::deputy
                                                         : GuildRole::member;
}

GuildDoor Guild::door() const { return GuildDoor(number(ST_Guild::jointype)); }

std::optional<Guild> loadGuild(World& world, int64_t number) {
  const std::string row = guildTable(world).guild(number);
  return row.empty() ? std::nullopt : std::optional(readGuild(row));
}

void saveGuild(World& world, const Guild& guild) {
  guild.members.empty() ? guildTable(world).deleteGuild(guild.number(ST_Guild::id)) : store(world, guild);
}

bool isTownsfolkGuild(const Guild& guild) { return guild.number(ST_Guild::id) <= int64_t(std::size(townsfolkGuilds)); }

bool isGuildName(World& world, const std::string& name) { return guildTable(world).isGuildName(name); }

std::vector<Guild> findGuilds(World& world, std::string_view partOfName) {
  constexpr int limit = 100;
  std::vector<Guild> guilds;
  for (const std::string& row : guildTable(world).findGuilds(std::string(partOfName), limit))
    guilds.push_back(readGuild(row));
  return guilds;
}

int64_t placeOf(World& world, const Guild& guild) { return guildTable(world).countStrongerGuilds(strengthOf(guild)) + 1; }

// Never uses a number twice, because games still store the chat of the old guild.
Guild newGuild(World& world, const std::string& name, const Account& master) {
  const std::string number = std::to_string(readLong(guildTable(world).note(lastGuild)).value_or(0) + 1);
  world.accounts.setNote(lastGuild, number);
  Guild guild;
  for (std::string& field : guild.fields) field = "0";
  guild[ST_Guild::id] = number;
  guild[ST_Guild::name] = name;
  guild[ST_Guild::level] = guild[ST_Guild::guild_emblem] = guild[ST_Guild::guild_Haveemblem] = "1";
  guild[ST_Guild::guildmasterid] = master.id;
  guild[ST_Guild::GuildSubMasterID] = guild[ST_Guild::title] = "";
  guild[ST_Guild::createtime] = formatDate(world.now());
  guild.members = {master.id};
  return guild;
}

bool isFull(const Guild& guild) { return int64_t(guild.members.size()) >= guild.number(ST_Guild::guildmembermax); }

void gainExperience(const Content& content, Guild& guild, int64_t amount) {
  int64_t level = guild.number(ST_Guild::level), experience = guild.number(ST_Guild::guildexp) + amount;
  const auto needed = [&] { return content.number(guildlevel_::needguildpoint, int(level) + 1); };
  while (needed() > 0 && experience >= needed()) experience -= needed(), ++level;
  guild[ST_Guild::level] = std::to_string(level);
  guild[ST_Guild::guildexp] = std::to_string(experience);
}

wire::GuildPerson personOf(World& world, const Account& account) {
  const std::string seen = isTownsfolk(account.id)                  ? formatDate(lastOnline(account.id, world.now()))
                           : world.friends.stateOf(account.id) >= 0 ? formatDate(world.now())
                                                                    : account[Text::lastconnecttime];
  return {account.id, account[Text::nickname], account[Number::trophy], account[Number::grade], seen};
}

void updateFromMembers(World& world, Guild& guild) {
  int64_t critical = 0;
  guild.people.clear();
  guild.shoppers.clear();
  for (const std::string& member : std::exchange(guild.members, {})) {
    const auto account = world.accounts.load(member);
    if (!account) continue;
    guild.members.push_back(member);
    guild.people.push_back(personOf(world, *account));
    critical += criticalDamage(*account);
    if (hasShopped(*account, world.now() / dayMs)) guild.shoppers.push_back((*account)[Text::nickname]);
  }
  const int64_t count = int64_t(guild.members.size());
  guild[ST_Guild::membercount] = std::to_string(count);
  guild[ST_Guild::guildmembermax] =
      std::to_string(world.content.number(guildlevel_::memberMax, int(guild.number(ST_Guild::level))));
  guild[ST_Guild::guildcritical] = std::to_string(critical / std::max<int64_t>(count, 1));
  guild[ST_Guild::guildcharge] = std::to_string(guild.shoppers.size());
}

void showMembership(Request& request) {
  if (const auto news = request.account.notes.extract(guildNews))
    request.showBox("PB_TEXT_CREATEGUILD", item(news.mapped(), 0), {item(news.mapped(), 1)});
  for (const Number slot : {Number::guildindex, Number::waitingguildindex})
    request.show(BT_::characterdata_int, toText(slot), std::to_string(request.account[slot]));
  request.showDot(wire::RedDot::guildRequest, applicantCount(request));
}

void queueGuildNews(Account& player, const char* textKey, const Guild& guild) {
  player.notes[guildNews] = std::string(textKey) + "#" + guild[ST_Guild::name];
}

}  // namespace server
