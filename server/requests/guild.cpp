// Guilds: founding, joining, roles, settings, attendance, gifts and the guild store.
#include "engine/date.h"
#include "engine/format.h"
#include "server/goods.h"
#include "server/guilds.h"
#include "server/standing.h"
#include "server/townsfolk.h"

namespace server {
namespace {

using std::to_string;

constexpr const char *points = "guildPoints", *joined = "guildJoined", *visited = "guildVisit";  // an account's notes
constexpr const char *giftTable = "GuildChargeTemplate", *store = "guildstore", *emblems = "guildemblem";

int64_t pointsOf(const Account& account) { return readLong(account.note(points)).value_or(0); }

std::string today(const Request& request) { return to_string(request.now / dayMs); }

void show(Request& request, int what, std::string data = "") {
  request.show(BT_::guildinfos, to_string(what), std::move(data));
}

// The player's own guild, or a refusal.
Guild& ownGuild(Request& request, Guilds& guilds) {
  const auto guild = guilds.find(request.account[Number::guildindex]);
  if (guild == guilds.end()) refuse("SVR_TEXT_NOGUILD");
  return guild->second;
}

Guild& ledGuild(Request& request, Guilds& guilds, bool onlyMaster) {
  Guild& guild = ownGuild(request, guilds);
  if (onlyMaster ? !guild.isMaster(request.account) : !guild.isLeader(request.account)) refuse("SVR_TEXT_GUILDRIGHTS");
  return guild;
}

// As the request leaves them: the player's own account isn't stored yet.
std::optional<Account> accountOf(Request& request, const std::string& player) {
  return player == request.account.id ? std::optional(request.account) : request.world.accounts.load(player);
}

void showPeople(Request& request, const Guild& guild, const Players& people) {
  for (const std::string& player : people)
    if (const auto account = accountOf(request, player)) {
      const char* role = guild.isMaster(*account) ? "1" : guild.isLeader(*account) ? "2" : "5";
      const std::string seen =
          isTownsfolk(player) ? formatDate(lastHere(player, request.now)) : (*account)[Text::lastconnecttime];
      show(request, 6,
           formatText("{0}#{1}#{2}#{3}#{4}#{5}", player, (*account)[Text::nickname], (*account)[Number::trophy],
                      (*account)[Number::grade], seen, role));
    }
}

void openWindow(Request& request, const Guild& guild) {
  int64_t trophies = 0;
  for (const std::string& member : guild.members)
    if (const auto account = accountOf(request, member)) trophies += (*account)[Number::trophy];
  show(request, 5, guild.text() + "*" + to_string(trophies) + "*0");
}

void showMembers(Request& request, const Guild& guild) {
  openWindow(request, guild);
  showPeople(request, guild, guild.members);
  show(request, 12);
}

void showApplicants(Request& request, const Guild& guild) {
  openWindow(request, guild);
  showPeople(request, guild, guild.asking);
  show(request, 7, "2");
}

// Only the points are read.
void showOwnRecord(Request& request) {
  Row record(size_t(wire::ST_Guildmember::max), "0");
  record[size_t(wire::ST_Guildmember::id)] = request.account.id;
  record[size_t(wire::ST_Guildmember::guildindex)] = to_string(request.account[Number::guildindex]);
  record[size_t(wire::ST_Guildmember::joindatetime)] = request.account.note(joined);
  record[size_t(wire::ST_Guildmember::myguildpoint)] = to_string(pointsOf(request.account));
  std::string text = record[0];
  for (size_t i = 1; i < record.size(); ++i) text += "#" + record[i];
  show(request, 9, text);
}

void showMap(Request& request, const Guild& guild) {
  show(request, 4, guild.text() + "*0*0");
  show(request, 8, request.account.note(visited) == today(request) ? "False" : "True");
  show(request, 18);
  showPeople(request, guild, guild.members);
  show(request, 19);
  show(request, 20);
  showOwnRecord(request);
}

bool contains(std::string_view text, std::string_view part) {  // in small letters or large ones
  const auto small = [](char c) { return std::tolower(uint8_t(c)); };
  return part.empty() || !std::ranges::search(text, part, {}, small, small).empty();
}

void showList(Request& request, const Guilds& guilds, std::string_view name, int begin) {
  show(request, begin);
  for (const auto& [id, guild] : guilds)
    if (contains(guild[ST_Guild::name], name)) show(request, begin + 1, guild.text() + "*0*0");
  show(request, begin + 2);
}

void showDetails(Request& request, const Guilds& guilds, int64_t id) {
  const auto strength = [](const Guild& guild) {
    return std::pair(guild.number(ST_Guild::level), guild.number(ST_Guild::guildexp));
  };
  const auto guild = guilds.find(id);
  if (guild == guilds.end()) refuse("SVR_TEXT_NOGUILD");
  const auto better =
      std::ranges::count_if(guilds, [&](const auto& other) { return strength(other.second) > strength(guild->second); });
  show(request, 11, guild->second.text() + "*0*" + to_string(better + 1));
  showPeople(request, guild->second, guild->second.members);
  show(request, 12);
}

// Coming and going

bool isFull(const Guild& guild) { return int64_t(guild.members.size()) >= guild.number(ST_Guild::guildmembermax); }

void enter(Request& request, Guild& guild, Account& player) {
  player[Number::guildindex] = guild.number(ST_Guild::id);
  player[Number::waitingguildindex] = 0;
  player.notes[joined] = formatDate(request.now);
  std::erase(guild.asking, player.id);
  guild.members.push_back(player.id);
  follow(request.world, guild);
}

// The master's place goes to the deputy, or to whoever has been here longest. An empty guild ends.
void leave(Request& request, Guilds& guilds, Guild& guild, Account& player) {
  player[Number::guildindex] = 0;
  request.world.chat.rooms[to_string(-100 * guild.number(ST_Guild::id))].members.erase(player.id);
  std::erase(guild.members, player.id);
  if (guild.members.empty()) return void(guilds.erase(guild.number(ST_Guild::id)));
  std::string &master = guild[ST_Guild::guildmasterid], &deputy = guild[ST_Guild::GuildSubMasterID];
  if (deputy == player.id) deputy.clear();
  if (master == player.id) master = deputy.empty() ? guild.members[0] : std::exchange(deputy, "");
  follow(request.world, guild);
}

void withdraw(Request& request, Guilds& guilds) {
  const auto guild = guilds.find(std::exchange(request.account[Number::waitingguildindex], 0));
  if (guild != guilds.end()) std::erase(guild->second.asking, request.account.id);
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
  if (guild == guilds.end()) request.account[Number::guildindex] = 0;
  request.show(BT_::characterdata_int, to_string(int(Number::guildindex)),
               to_string(request.account[Number::guildindex]));  // others change it too
  if (guild == guilds.end()) return showList(request, guilds, "", 1);
  follow(request.world, guild->second);
  showMap(request, guild->second);
}

void GetGuildInfo(Request& request) {
  Guilds guilds = readGuilds(request.world);
  const std::string_view search = request.text(0), kind = request.text(1);
  if (kind == "1") return showDetails(request, guilds, request.number(0, 1, std::numeric_limits<int>::max()));
  if (kind == "2") return showList(request, guilds, search, 13);
  if (!search.empty()) return showList(request, guilds, search, 1);
  showGuild(request, guilds);
}

void getmyguildinfo(Request& request) {
  Guilds guilds = readGuilds(request.world);
  if (request.text(0) == "2") return showApplicants(request, ledGuild(request, guilds, false));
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
  const bool waits = account[Number::waitingguildindex] == found->first;
  withdraw(request, guilds);
  if (!waits) {
    if (account[Number::trophy] < guild.number(ST_Guild::needtrophy)) refuse("SVR_TEXT_GUILDTROPHIES");
    if (isFull(guild)) refuse("SVR_TEXT_GUILDFULL");
    if (guild[ST_Guild::jointype] == "0") {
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
  if (std::erase(guild.asking, player) == 0) refuse("SVR_TEXT_NOPLAYER");
  auto applicant = request.world.accounts.load(player);
  if (applicant && applicant->id != request.account.id && !guilds.contains((*applicant)[Number::guildindex])) {
    if (accepted && isFull(guild)) refuse("SVR_TEXT_GUILDFULL");
    (*applicant)[Number::waitingguildindex] = 0;
    if (accepted) enter(request, guild, *applicant);
    request.world.accounts.save(*applicant);
    follow(request.world, guild);
  }
  writeGuilds(request.world, guilds);
  showApplicants(request, guild);
}

// Founding and settings

std::string checkedText(std::string_view text, size_t longest) {  // the game has cleaned it already
  const auto special = [](char c) {
    return uint8_t(c) < ' ' || std::string_view(",#&|$@*_/:'~%^").find(c) != std::string_view::npos;
  };
  if (text.size() > longest || std::ranges::any_of(text, special)) throw std::runtime_error("a text that no guild can have");
  return std::string(text);
}

std::string checkedName(const Guilds& guilds, std::string_view name) {
  constexpr size_t longest = 48;
  if (name.find_first_not_of(' ') == std::string_view::npos) refuse("PB_TEXT_CANTCREATEGUILD");
  if (std::ranges::any_of(guilds, [&](const auto& guild) { return guild.second[ST_Guild::name] == name; }))
    refuse("SVR_TEXT_GUILDNAMETAKEN");
  return checkedText(name, longest);
}

void setTerms(Guild& guild, std::string_view about, std::string_view type, std::string_view trophies) {
  constexpr size_t longest = 300;
  constexpr int mostTrophies = 40000;
  const int kind = parseInt(type), needed = trophies.empty() ? 0 : parseInt(trophies);
  if (kind < 0 || kind > 2 || needed < 0 || needed > mostTrophies) throw std::runtime_error("terms that no guild can have");
  guild[ST_Guild::title] = checkedText(about, longest);
  guild[ST_Guild::jointype] = to_string(kind);
  guild[ST_Guild::needtrophy] = to_string(needed);
}

void payFor(Request& request, Tunable row) {
  const Content& content = request.world.content;
  pay(request, goodsType(tunable(content, row, "value1")), tunable(content, row, "value2"));
}

// Two neighbours without a guild hear of a new one.
Players curious(World& world) {
  Players players;
  for (int number = townsfolk; number-- > 0 && players.size() < 2;)
    if (const auto account = world.accounts.load(townsperson(number)); account && (*account)[Number::guildindex] < 1)
      players.push_back(account->id);
  return players;
}

void createguild(Request& request) {
  Guilds guilds = readGuilds(request.world);
  const auto fields = split(request.text(0), '#');
  if (guilds.contains(request.account[Number::guildindex])) refuse("SVR_TEXT_INGUILD");
  const int64_t id = guilds.empty() ? 1 : guilds.rbegin()->first + 1;
  Guild guild = newGuild(id, checkedName(guilds, fields.at(0)), request.account, request.now);
  setTerms(guild, fields.at(1), fields.at(2), fields.at(3));
  payFor(request, Tunable::createGuild);
  withdraw(request, guilds);
  guild.members.clear();
  enter(request, guild, request.account);
  guild.asking = curious(request.world);
  guilds.emplace(id, guild);
  writeGuilds(request.world, guilds);
  showMap(request, guild);
}

void changeGuildInfo(Request& request) {
  using enum wire::GuildChange;
  Guilds guilds = readGuilds(request.world);
  Guild& guild = ledGuild(request, guilds, true);
  const std::string value(request.text(0));
  std::string& owned = guild[ST_Guild::guild_Haveemblem];
  const auto owns = [&] { return std::ranges::count(split(owned, '&'), value) > 0; };
  switch (wire::GuildChange(request.number(1, int(terms), int(newEmblem)))) {
    case terms: {
      const auto fields = split(value, '#');
      setTerms(guild, fields.at(0), fields.at(1), fields.at(2));
      break;
    }
    case name:
      guild[ST_Guild::name] = checkedName(guilds, value);
      payFor(request, Tunable::changeGuildName);
      break;
    case emblem:
      if (!owns()) throw std::runtime_error("the guild doesn't have this emblem");
      guild[ST_Guild::guild_emblem] = value;
      break;
    case newEmblem: {
      const Content& content = request.world.content;
      const int row = request.number(0, 1, content.rows(emblems));
      if (owns()) refuse("SVR_TEXT_ALREADYBUY");
      pay(request, goodsType(content.number(emblems, row, "pricetype")), content.number(emblems, row, "pricevalue"));
      owned += "&" + to_string(row);
    }
  }
  writeGuilds(request.world, guilds);
  show(request, 17, guild.text());
  show(request, 16);
}

// What members do, and what is done with them

void gain(Request& request, Guild& guild, goodsType type, int64_t amount) {
  if (type == goodsType::guildExp) return gainExperience(request.world.content, guild, amount);
  if (type == goodsType::guildmypoint)
    return void(request.account.notes[points] = to_string(pointsOf(request.account) + amount));
  give(request, {type, amount});
}

void attend(Request& request, Guilds& guilds) {
  Guild& guild = ownGuild(request, guilds);
  if (std::exchange(request.account.notes[visited], today(request)) == today(request)) refuse("SVR_TEXT_ALREADYREWARD");
  for (const char* column : {"value1", "value2", "value3"}) {
    const auto goods = split(request.world.content.cell("SystemDataTemplate", int(Tunable::guildAttendance), column), '#');
    if (goods.size() > 1) gain(request, guild, goodsType(parseInt(goods[0])), parseLong(goods[1]));
  }
  follow(request.world, guild);
  writeGuilds(request.world, guilds);
  show(request, 8, "GetAttention");
  show(request, 17, guild.text());
  showOwnRecord(request);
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
  if (player == request.account.id || std::ranges::count(guild.members, player) == 0) refuse("SVR_TEXT_NOPLAYER");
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
  }
  writeGuilds(request.world, guilds);
  showMembers(request, guild);
}

// Store and gifts

void buyGuildStore(Request& request) {
  Guilds guilds = readGuilds(request.world);
  const Guild& guild = ownGuild(request, guilds);
  const Content& content = request.world.content;
  const int row = request.number(0, 1, content.rows(store));
  if (guild.number(ST_Guild::level) < content.number(store, row, "LimitGuildLevel")) refuse("SVR_TEXT_CANTBUY");
  countPurchase(request.account[Text::binary_GuildStore], size_t(row), content.number(store, row, "MaxCount"));
  const int64_t price = content.number(store, row, "pricevalue"), owned = pointsOf(request.account);
  if (owned < price) refuse("SVR_TEXT_LACKGUILDPOINTS");
  request.account.notes[points] = to_string(owned - price);
  hand(request, {goodsType(content.number(store, row, "rewardtype")), content.number(store, row, "rewardvalue")});
  showOwnRecord(request);
  show(request, 10);
}

void GuildCharge(Request& request) {
  Guilds guilds = readGuilds(request.world);
  Guild& guild = ownGuild(request, guilds);
  std::string names;
  for (const std::string& shopper : shoppersOf(request.world, guild)) names += shopper + "#";
  follow(request.world, guild);
  show(request, 17, guild.text());
  request.reply("0", names);
}

void GuildChargeReward(Request& request) {
  Guilds guilds = readGuilds(request.world);
  Guild& guild = ownGuild(request, guilds);
  follow(request.world, guild);
  const Content& content = request.world.content;
  const int row = request.number(0, 1, content.rows(giftTable));
  const auto place = size_t(content.number(giftTable, row, "dailyindex"));
  std::string& claimed = request.account[Text::GuildCharge];
  if (item(claimed, place) == "1") refuse("SVR_TEXT_ALREADYREWARD");
  if (guild.number(ST_Guild::guildcharge) < content.number(giftTable, row, "needCount")) refuse("SVR_TEXT_NOTYETREWARD");
  setItem(claimed, place, "1");
  request.react(ReactionType::buystore, giveAll(request, goodsIn(content, giftTable, row, 5)));
}

void newGifts(Request& request) {
  std::string& claimed = request.account[Text::GuildCharge];
  std::ranges::replace(claimed, '1', '0');
}

const NewDay day(newGifts);
const Answers answers{
    {Totalpacket_type::GetGuildInfo, GetGuildInfo},     {Totalpacket_type::createguild, createguild},
    {Totalpacket_type::getmyguildinfo, getmyguildinfo}, {Totalpacket_type::joinGuild, joinGuild},
    {Totalpacket_type::agreeJoinGuild, agreeJoinGuild}, {Totalpacket_type::SetguildmembersData, SetguildmembersData},
    {Totalpacket_type::buyGuildStore, buyGuildStore},   {Totalpacket_type::changeGuildInfo, changeGuildInfo},
    {Totalpacket_type::GuildCharge, GuildCharge},       {Totalpacket_type::GuildChargeReward, GuildChargeReward}};

}  // namespace
}  // namespace server
