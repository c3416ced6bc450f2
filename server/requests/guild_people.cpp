// Guild members: lists, joining, leaving and roles.
#include "engine/date.h"
#include "engine/format.h"
#include "guild.h"
#include "server/townsfolk.h"

namespace server {
namespace {

using std::to_string;

void showPerson(Request& request, const Guild& guild, wire::GuildPerson person) {
  person.role = guild.roleOf(person.id);
  show(request, GuildNews::person, record::write(person, '#'));
}

void showPeople(Request& request, const Guild& guild) {
  for (const wire::GuildPerson& person : guild.people) showPerson(request, guild, person);
}

void report(Request& request, GuildNews what, const Guild& guild, int64_t trophies = 0, int number = 0) {
  show(request, what, record::write(wire::GuildReport{guild.text(), trophies, number}, '*'));
}

void openWindow(Request& request, const Guild& guild) {
  showMembership(request);
  int64_t trophies = 0;
  for (const wire::GuildPerson& member : guild.people) trophies += member.trophies;
  report(request, GuildNews::ownGuild, guild, trophies);
}

void showMembers(Request& request, const Guild& guild) {
  openWindow(request, guild);
  showPeople(request, guild);
  show(request, GuildNews::members);
}

void showApplicants(Request& request, const Guild& guild) {
  openWindow(request, guild);
  for (const wire::GuildPerson& member : guild.people)
    if (guild.roleOf(member.id) == GuildRole::master) showPerson(request, guild, member);  // the window names the master
  for (const std::string& player : guild.applicants)
    if (const auto account = request.world.accounts.load(player))
      showPerson(request, guild, personOf(request.world, *account));
  show(request, GuildNews::people, toText(wire::GuildPeople::applicants));
}

struct List {
  GuildNews begins, guild, ends;
};
constexpr List onPage{GuildNews::listBegins, GuildNews::listed, GuildNews::listEnds},
    inWindow{GuildNews::searchBegins, GuildNews::found, GuildNews::searchEnds};

void showList(Request& request, std::string_view name, const List& list) {
  showMembership(request);
  show(request, list.begins);
  for (const Guild& guild : findGuilds(request.world, name)) report(request, list.guild, guild);
  show(request, list.ends);
}

Guild guildOf(Request& request, int64_t number) {
  const auto guild = loadGuild(request.world, number);
  if (!guild) refuse("SVR_TEXT_NOGUILD");
  return *guild;
}

void showDetails(Request& request, int64_t number) {
  Guild guild = guildOf(request, number);
  updateFromMembers(request.world, guild);
  showMembership(request);
  report(request, GuildNews::otherGuild, guild, 0, int(placeOf(request.world, guild)));
  showPeople(request, guild);
  show(request, GuildNews::members);
}

// Updates the camp for all members who are looking at it.
void refreshCamp(World& world, const Guild& guild) { refreshLobbies(world, guildRoom(guild.number(ST_Guild::id))); }

void answer(Request& request, Account& applicant, const char* textKey, const Guild& guild) {
  applicant[Number::waitingguildindex] = 0;  // they can apply again
  queueGuildNews(applicant, textKey, guild);
  request.world.accounts.save(applicant);
  refreshGame(request, applicant.id);
}

void setMaster(Request& request, Guild& guild, const std::string& player) {
  std::string &master = guild[ST_Guild::guildmasterid], &deputy = guild[ST_Guild::GuildSubMasterID];
  master = player;
  if (deputy == master) deputy.clear();
  if (master == request.account.id) return queueGuildNews(request.account, "SVR_TEXT_GUILDLED", guild);
  auto account = request.world.accounts.load(master);
  if (!account) return;
  queueGuildNews(*account, "SVR_TEXT_GUILDLED", guild);
  request.world.accounts.save(*account);
  refreshGame(request, master);
}

// Returns who leads the guild next. Players come before townsfolk, who accept everybody and pass a guild on to the next
// player who joins. Then the latest visit counts, in steps of two weeks, then the role of deputy, then the longest
// membership.
std::string nextMasterOf(const Guild& guild, int64_t now) {
  const auto successor = std::ranges::min_element(guild.people, {}, [&](const wire::GuildPerson& person) {
    const int64_t away = now - readDate(person.lastSeen).value_or(0);
    return std::tuple(isTownsfolk(person.id), away / (14 * dayMs), guild.roleOf(person.id) != GuildRole::deputy);
  });
  return successor->id;
}

constexpr int64_t maxMasterAbsence = 30 * dayMs;

// A master's note: how long others have been active without them.
struct Absence {
  int64_t length = 0, counted = 0;
  auto fields() { return std::tie(length, counted); }
};

// True if the master has been away for 30 days while others were active. A break without visits counts as a week at most:
// perhaps all members paused, or the server was off.
bool isMasterAbsent(World& world, const wire::GuildPerson& master) {
  constexpr const char* note = "absence";
  constexpr int64_t maxPause = 7 * dayMs;
  const int64_t now = world.now(), seen = readDate(master.lastSeen).value_or(0);
  if (now < seen + dayMs) return false;
  Account account = world.accounts.load(master.id).value();
  auto absence = record::read<Absence>(record::list(account.note(note), '#'));
  if (absence.counted < seen) absence = {.counted = seen};
  if (now < absence.counted + dayMs) return absence.length >= maxMasterAbsence;
  absence.length += std::min(now - std::exchange(absence.counted, now), maxPause);
  account.notes[note] = record::write(absence, '#');
  world.accounts.save(account);
  return absence.length >= maxMasterAbsence;
}

// True for members who have joined in the last 30 days. They can't replace the master, who may only be on a long journey.
bool isNew(World& world, const std::string& member) {
  const auto account = world.accounts.load(member);
  return !account || readDate(account->note(joinedOn)).value_or(0) > world.now() - maxMasterAbsence;
}

// Replaces a master who stays away, so that somebody can run the guild. Townsfolk only lead the guilds that they have
// founded.
void replaceAbsentMaster(Request& request, Guild& guild) {
  const std::string master = guild[ST_Guild::guildmasterid];
  const auto leads = [&](const wire::GuildPerson& person) {
    return person.id == master && !isMasterAbsent(request.world, person);
  };
  if (isTownsfolk(master) ? isTownsfolkGuild(guild) : std::ranges::any_of(guild.people, leads)) return;
  const std::string successor = nextMasterOf(guild, request.now);
  auto absent = request.world.accounts.load(master);  // none if the player's data was deleted
  if (absent && !isTownsfolk(master) && guild.roleOf(successor) != GuildRole::deputy && isNew(request.world, successor))
    return;
  if (absent) {
    queueGuildNews(*absent, "SVR_TEXT_GUILDPASSED", guild);
    request.world.accounts.save(*absent);
  }
  setMaster(request, guild, successor);
  saveGuild(request.world, guild);
}

// Removes a player from their guild. An empty guild is dissolved.
void leave(Request& request, Guild& guild, Account& player) {
  const std::string room = guildRoom(guild.number(ST_Guild::id));
  player[Number::guildindex] = 0;
  std::erase(guild.members, player.id);
  updateFromMembers(request.world, guild);
  if (guild.members.empty()) {
    for (const std::string& id : guild.applicants)
      if (auto applicant = request.world.accounts.load(id)) answer(request, *applicant, "SVR_TEXT_GUILDDECLINED", guild);
    return void(request.world.chat.rooms.erase(room));
  }
  request.world.chat.rooms[room].members.erase(player.id);
  std::string& deputy = guild[ST_Guild::GuildSubMasterID];
  if (deputy == player.id) deputy.clear();
  if (guild[ST_Guild::guildmasterid] == player.id) setMaster(request, guild, nextMasterOf(guild, request.now));
  refreshCamp(request.world, guild);
}

// Townsfolk who lead a guild accept everybody by the player's next visit.
void joinTownsfolkGuild(Request& request) {
  const int64_t asked = request.account[Number::waitingguildindex];
  if (asked < 1 || request.account[Number::guildindex] > 0) return;
  auto guild = loadGuild(request.world, asked);
  if (!guild || !isTownsfolk((*guild)[ST_Guild::guildmasterid]) || isFull(*guild)) return;
  enter(request, *guild, request.account);
  saveGuild(request.world, *guild);
}

void showGuild(Request& request) {
  joinTownsfolkGuild(request);
  auto guild = loadGuild(request.world, request.account[Number::guildindex]);
  if (!guild) {
    request.account[Number::guildindex] = 0;
    return showList(request, "", onPage);
  }
  updateFromMembers(request.world, *guild);
  replaceAbsentMaster(request, *guild);
  showMap(request, *guild);
}

void GetGuildInfo(Request& request) {
  const std::string_view name = request.text(0);
  switch (wire::GuildQuery(readInt(request.text(1)).value_or(0))) {
    using enum wire::GuildQuery;
    case details: return showDetails(request, request.number(0, 1, std::numeric_limits<int>::max()));
    case search: return showList(request, name, inWindow);
    case page: return name.empty() ? showGuild(request) : showList(request, name, onPage);
  }
}

void getmyguildinfo(Request& request) {
  if (request.text(0) == toText(wire::GuildPeople::applicants)) return showApplicants(request, ledGuild(request, false));
  showMembers(request, ownGuild(request));
}

// Keeps only the newest applications, so that the list stays readable.
void dropOldestApplication(Request& request, Guild& guild) {
  constexpr size_t limit = 50;
  if (guild.applicants.size() <= limit) return;
  auto oldest = request.world.accounts.load(guild.applicants.front());
  guild.applicants.erase(guild.applicants.begin());
  if (oldest) answer(request, *oldest, "SVR_TEXT_GUILDDECLINED", guild);
}

void joinGuild(Request& request) {
  Account& account = request.account;
  const int number = request.number(0, 1, std::numeric_limits<int>::max());
  if (loadGuild(request.world, account[Number::guildindex])) refuse("SVR_TEXT_INGUILD");
  const bool asked = account[Number::waitingguildindex] == number;
  withdraw(request);
  Guild guild = guildOf(request, number);
  const bool open = guild.door() == GuildDoor::open;
  if (asked && !open) return;
  if (account[Number::trophy] < guild.number(ST_Guild::needtrophy)) refuse("SVR_TEXT_GUILDTROPHIES");
  if (isFull(guild)) refuse("SVR_TEXT_GUILDFULL");
  if (open) {
    enter(request, guild, account);
  } else {
    guild.applicants.push_back(account.id);
    dropOldestApplication(request, guild);
    account[Number::waitingguildindex] = number;
    request.show(BT_::SimpleTextMessage, "SVR_TEXT_GUILDASKED");
    for (const ST_Guild leader : {ST_Guild::guildmasterid, ST_Guild::GuildSubMasterID}) refreshGame(request, guild[leader]);
  }
  saveGuild(request.world, guild);
  if (open) showMap(request, guild);
}

void agreeJoinGuild(Request& request) {
  Guild guild = ledGuild(request, false);
  const std::string player(request.text(0));
  const bool accepted = request.number(1, 1, 2) == 1;
  if (std::erase(guild.applicants, player) == 0)
    return showApplicants(request, guild);  // they have withdrawn the application
  auto applicant = request.world.accounts.load(player);
  if (applicant && applicant->id != request.account.id && !loadGuild(request.world, (*applicant)[Number::guildindex])) {
    if (accepted && isFull(guild)) refuse("SVR_TEXT_GUILDFULL");
    if (accepted) enter(request, guild, *applicant);
    answer(request, *applicant, accepted ? "SVR_TEXT_GUILDWELCOME" : "SVR_TEXT_GUILDDECLINED", guild);
  } else if (accepted) {
    request.show(BT_::SimpleTextMessage, "SVR_TEXT_GUILDTOOLATE");
  }
  saveGuild(request.world, guild);
  showApplicants(request, guild);
}

void SetguildmembersData(Request& request) {
  using enum wire::MemberAct;
  const auto action = wire::MemberAct(request.number(0, int(leaveGuild), int(remove)));
  if (action == attendance) return attend(request);
  Guild guild = action == leaveGuild ? ownGuild(request) : ledGuild(request, action != remove);
  if (action == leaveGuild) {
    leave(request, guild, request.account);
    saveGuild(request.world, guild);
    return showGuild(request);
  }
  const std::string player(request.text(1));
  if (player == request.account.id) refuse("SVR_TEXT_NOPLAYER");
  if (std::ranges::count(guild.members, player) == 0) return showMembers(request, guild);  // they have just left
  if (action == makeDeputy) guild[ST_Guild::GuildSubMasterID] = player;
  if (action == makeMaster) setMaster(request, guild, player);
  if (action == remove) {
    if (guild.roleOf(player) != GuildRole::member) refuse("SVR_TEXT_GUILDRIGHTS");
    Account removed = request.world.accounts.load(player).value();
    leave(request, guild, removed);
    queueGuildNews(removed, "SVR_TEXT_GUILDREMOVED", guild);
    request.world.accounts.save(removed);
    refreshGame(request, player);
  }
  saveGuild(request.world, guild);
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

Guild ownGuild(Request& request) {
  if (auto guild = loadGuild(request.world, request.account[Number::guildindex])) {
    updateFromMembers(request.world, *guild);
    return std::move(*guild);
  }
  request.records.clear();
  showList(request, "", onPage);
  request.show(BT_::SimpleTextMessage, "SVR_TEXT_NOTINGUILD");
  refuse(std::move(request.records));
}

Guild ledGuild(Request& request, bool onlyMaster) {
  Guild guild = ownGuild(request);
  const GuildRole role = guild.roleOf(request.account.id);
  if (role != GuildRole::master && (onlyMaster || role != GuildRole::deputy)) refuse("SVR_TEXT_GUILDRIGHTS");
  return guild;
}

void showMap(Request& request, const Guild& guild) {
  showMembership(request);
  report(request, GuildNews::camp, guild);
  show(request, GuildNews::attendance, toText(!hasAttended(request)));
  show(request, GuildNews::campBegins);
  showPeople(request, guild);
  show(request, GuildNews::tents);
  show(request, GuildNews::campEnds);
  showOwnRecord(request);
}

void enter(Request& request, Guild& guild, Account& player) {
  player[Number::guildindex] = guild.number(ST_Guild::id);
  player[Number::waitingguildindex] = 0;
  player.notes[joinedOn] = formatDate(request.now);
  std::erase(guild.applicants, player.id);
  guild.members.push_back(player.id);
  updateFromMembers(request.world, guild);
  refreshCamp(request.world, guild);
}

void withdraw(Request& request) {
  const int64_t asked = std::exchange(request.account[Number::waitingguildindex], 0);
  auto guild = asked > 0 ? loadGuild(request.world, asked) : std::nullopt;
  if (guild && std::erase(guild->applicants, request.account.id)) saveGuild(request.world, *guild);
}

}  // namespace server
