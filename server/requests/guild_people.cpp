// Who belongs to a guild: its lists, joining, leaving and roles.
#include "engine/date.h"
#include "engine/format.h"
#include "guild.h"
#include "server/townsfolk.h"

namespace server {
namespace {

using std::to_string;

// As the request leaves them: the player's own account isn't stored yet.
std::optional<Account> accountOf(Request& request, const std::string& player) {
  return player == request.account.id ? std::optional(request.account) : request.world.accounts.load(player);
}

void showPeople(Request& request, const Guild& guild, const Players& people) {
  for (const std::string& player : people)
    if (const auto account = accountOf(request, player)) {
      const std::string seen = isTownsfolk(player)                          ? formatDate(lastHere(player, request.now))
                               : request.world.friends.stateOf(player) >= 0 ? formatDate(request.now)
                                                                            : (*account)[Text::lastconnecttime];
      show(request, GuildNews::person,
           record::write(wire::GuildPerson{player, (*account)[Text::nickname], (*account)[Number::trophy],
                                           (*account)[Number::grade], seen, guild.roleOf(player)},
                         '#'));
    }
}

void report(Request& request, GuildNews what, const Guild& guild, int64_t trophies = 0, int number = 0) {
  show(request, what, record::write(wire::GuildReport{guild.text(), trophies, number}, '*'));
}

void openWindow(Request& request, const Guild& guild) {
  showMembership(request);
  int64_t trophies = 0;
  for (const std::string& member : guild.members)
    if (const auto account = accountOf(request, member)) trophies += (*account)[Number::trophy];
  report(request, GuildNews::ownGuild, guild, trophies);
}

void showMembers(Request& request, const Guild& guild) {
  openWindow(request, guild);
  showPeople(request, guild, guild.members);
  show(request, GuildNews::members);
}

void showApplicants(Request& request, const Guild& guild) {
  openWindow(request, guild);
  showPeople(request, guild, guild.asking);
  show(request, GuildNews::people, toText(wire::GuildPeople::applicants));
}

bool contains(std::string_view text, std::string_view part) {  // in small letters or large ones
  const auto small = [](char c) { return std::tolower(uint8_t(c)); };
  return part.empty() || !std::ranges::search(text, part, {}, small, small).empty();
}

struct List {
  GuildNews begins, guild, ends;
};
constexpr List onPage{GuildNews::listBegins, GuildNews::listed, GuildNews::listEnds},
    inWindow{GuildNews::searchBegins, GuildNews::found, GuildNews::searchEnds};

bool isFull(const Guild& guild) { return int64_t(guild.members.size()) >= guild.number(ST_Guild::guildmembermax); }

void showList(Request& request, const Guilds& guilds, std::string_view name, const List& list) {
  constexpr size_t most = 100;
  std::vector<const Guild*> found;
  for (const auto& [id, guild] : guilds)
    if (contains(guild[ST_Guild::name], name)) found.push_back(&guild);
  std::ranges::stable_partition(found, [](const Guild* guild) { return !isFull(*guild); });
  showMembership(request);
  show(request, list.begins);
  for (size_t i = 0; i < std::min(found.size(), most); ++i) report(request, list.guild, *found[i]);
  show(request, list.ends);
}

void showDetails(Request& request, const Guilds& guilds, int64_t id) {
  const auto strength = [](const Guild& guild) {
    return std::pair(guild.number(ST_Guild::level), guild.number(ST_Guild::guildexp));
  };
  const auto guild = guilds.find(id);
  if (guild == guilds.end()) refuse("SVR_TEXT_NOGUILD");
  showMembership(request);
  const auto better =
      std::ranges::count_if(guilds, [&](const auto& other) { return strength(other.second) > strength(guild->second); });
  report(request, GuildNews::otherGuild, guild->second, 0, int(better) + 1);
  showPeople(request, guild->second, guild->second.members);
  show(request, GuildNews::members);
}

// The master's place goes to the deputy, or to whoever has been here longest. An empty guild ends.
void leave(Request& request, Guilds& guilds, Guild& guild, Account& player) {
  const int64_t number = guild.number(ST_Guild::id);
  const std::string room = guildRoom(number);
  player[Number::guildindex] = 0;
  std::erase(guild.members, player.id);
  if (guild.members.empty()) {
    request.world.chat.rooms.erase(room);
    return void(guilds.erase(number));
  }
  request.world.chat.rooms[room].members.erase(player.id);
  std::string &master = guild[ST_Guild::guildmasterid], &deputy = guild[ST_Guild::GuildSubMasterID];
  if (deputy == player.id) deputy.clear();
  if (master == player.id) master = deputy.empty() ? guild.members[0] : std::exchange(deputy, "");
  follow(request.world, guild);
}

// Masters among the townsfolk let everybody in by the next visit.
void hearAnswer(Request& request, Guilds& guilds) {
  const auto guild = guilds.find(request.account[Number::waitingguildindex]);
  if (guild == guilds.end() || request.account[Number::guildindex] > 0) return;
  if (!isTownsfolk(guild->second[ST_Guild::guildmasterid]) || isFull(guild->second)) return;
  enter(request, guild->second, request.account);
  writeGuilds(request.world, guilds);
}

void showGuild(Request& request, Guilds& guilds) {
  hearAnswer(request, guilds);
  const auto guild = guilds.find(request.account[Number::guildindex]);
  if (guild == guilds.end()) {
    request.account[Number::guildindex] = 0;
    return showList(request, guilds, "", onPage);
  }
  follow(request.world, guild->second);
  showMap(request, guild->second);
}

void GetGuildInfo(Request& request) {
  Guilds guilds = readGuilds(request.world);
  const std::string_view name = request.text(0);
  switch (wire::GuildQuery(readInt(request.text(1)).value_or(0))) {
    using enum wire::GuildQuery;
    case details: return showDetails(request, guilds, request.number(0, 1, std::numeric_limits<int>::max()));
    case search: return showList(request, guilds, name, inWindow);
    case page: return name.empty() ? showGuild(request, guilds) : showList(request, guilds, name, onPage);
  }
}

void getmyguildinfo(Request& request) {
  Guilds guilds = readGuilds(request.world);
  if (request.text(0) == toText(wire::GuildPeople::applicants))
    return showApplicants(request, ledGuild(request, guilds, false));
  Guild& guild = ownGuild(request, guilds);
  follow(request.world, guild);
  showMembers(request, guild);
}

void joinGuild(Request& request) {
  Guilds guilds = readGuilds(request.world);
  Account& account = request.account;
  const auto found = guilds.find(request.number(0, 1, std::numeric_limits<int>::max()));
  if (found == guilds.end()) refuse("SVR_TEXT_NOGUILD");
  Guild& guild = found->second;
  if (guilds.contains(account[Number::guildindex])) refuse("SVR_TEXT_INGUILD");
  const bool open = guild[ST_Guild::jointype] == "0", waits = account[Number::waitingguildindex] == found->first && !open;
  withdraw(request, guilds);
  if (!waits) {
    if (account[Number::trophy] < guild.number(ST_Guild::needtrophy)) refuse("SVR_TEXT_GUILDTROPHIES");
    if (isFull(guild)) refuse("SVR_TEXT_GUILDFULL");
    if (open) {
      enter(request, guild, account);
    } else {
      guild.asking.push_back(account.id);
      account[Number::waitingguildindex] = found->first;
      request.show(BT_::SimpleTextMessage, "SVR_TEXT_GUILDASKED");
    }
  }
  writeGuilds(request.world, guilds);
  if (account[Number::guildindex] > 0) showMap(request, guild);
}

void agreeJoinGuild(Request& request) {
  Guilds guilds = readGuilds(request.world);
  Guild& guild = ledGuild(request, guilds, false);
  const std::string player(request.text(0));
  const bool accepted = request.number(1, 1, 2) == 1;
  if (std::erase(guild.asking, player) == 0) return showApplicants(request, guild);  // they have thought better of it
  auto applicant = request.world.accounts.load(player);
  if (applicant && applicant->id != request.account.id && !guilds.contains((*applicant)[Number::guildindex])) {
    if (accepted && isFull(guild)) refuse("SVR_TEXT_GUILDFULL");
    (*applicant)[Number::waitingguildindex] = 0;
    if (accepted) enter(request, guild, *applicant);
    request.world.accounts.save(*applicant);
    follow(request.world, guild);
    sendNews(request, player);
  }
  writeGuilds(request.world, guilds);
  showApplicants(request, guild);
}

void SetguildmembersData(Request& request) {
  using enum wire::MemberAct;
  Guilds guilds = readGuilds(request.world);
  const auto action = wire::MemberAct(request.number(0, int(goAway), int(remove)));
  if (action == attendance) return attend(request, guilds);
  Guild& guild = action == goAway ? ownGuild(request, guilds) : ledGuild(request, guilds, action != remove);
  if (action == goAway) {
    leave(request, guilds, guild, request.account);
    writeGuilds(request.world, guilds);
    return showGuild(request, guilds);
  }
  const std::string player(request.text(1));
  if (player == request.account.id) refuse("SVR_TEXT_NOPLAYER");
  if (std::ranges::count(guild.members, player) == 0) return showMembers(request, guild);  // they have just left
  std::string &master = guild[ST_Guild::guildmasterid], &deputy = guild[ST_Guild::GuildSubMasterID];
  if (action == makeDeputy) deputy = player;
  if (action == makeMaster) {
    master = player;
    if (deputy == player) deputy.clear();
  }
  if (action == remove) {
    if (player == master || player == deputy) refuse("SVR_TEXT_GUILDRIGHTS");
    Account removed = request.world.accounts.load(player).value();
    leave(request, guilds, guild, removed);
    request.world.accounts.save(removed);
    sendNews(request, player);
  }
  writeGuilds(request.world, guilds);
  showMembers(request, guild);
}

const Answers answers{{Totalpacket_type::GetGuildInfo, GetGuildInfo},
                      {Totalpacket_type::getmyguildinfo, getmyguildinfo},
                      {Totalpacket_type::joinGuild, joinGuild},
                      {Totalpacket_type::agreeJoinGuild, agreeJoinGuild},
                      {Totalpacket_type::SetguildmembersData, SetguildmembersData}};

}  // namespace

void show(Request& request, GuildNews what, std::string data) {
  request.show(BT_::guildinfos, toText(what), std::move(data));
}

Guild& ownGuild(Request& request, Guilds& guilds) {
  const auto guild = guilds.find(request.account[Number::guildindex]);
  if (guild != guilds.end()) return guild->second;
  request.records.clear();
  showList(request, guilds, "", onPage);
  request.show(BT_::SimpleTextMessage, "SVR_TEXT_NOTINGUILD");
  refuse(std::move(request.records));
}

Guild& ledGuild(Request& request, Guilds& guilds, bool onlyMaster) {
  Guild& guild = ownGuild(request, guilds);
  const GuildRole role = guild.roleOf(request.account.id);
  if (role != GuildRole::master && (onlyMaster || role != GuildRole::deputy)) refuse("SVR_TEXT_GUILDRIGHTS");
  return guild;
}

void showMap(Request& request, const Guild& guild) {
  showMembership(request);
  report(request, GuildNews::camp, guild);
  show(request, GuildNews::attendance, toText(!hasAttended(request)));
  show(request, GuildNews::campBegins);
  showPeople(request, guild, guild.members);
  show(request, GuildNews::tents);
  show(request, GuildNews::campEnds);
  showOwnRecord(request);
}

void enter(Request& request, Guild& guild, Account& player) {
  player[Number::guildindex] = guild.number(ST_Guild::id);
  player[Number::waitingguildindex] = 0;
  player.notes[joinedOn] = formatDate(request.now);
  std::erase(guild.asking, player.id);
  guild.members.push_back(player.id);
  follow(request.world, guild);
}

void withdraw(Request& request, Guilds& guilds) {
  const auto guild = guilds.find(std::exchange(request.account[Number::waitingguildindex], 0));
  if (guild != guilds.end()) std::erase(guild->second.asking, request.account.id);
}

}  // namespace server
