// The hall of fame: who leads on which board, and what its milestones pay. Ranking events count on the same boards.
#include "engine/format.h"
#include "server/goods.h"
#include "server/guilds.h"
#include "server/standing.h"
#include "server/townsfolk.h"

namespace server {
namespace {

using std::to_string;

constexpr const char *milestones = "HallofFameTemplate", *events = "EventRankingTemplate", *firstHolders = "first holders";
enum Board { duels = 1, coop, levels, trophies, gold, diamonds, vip, power };

int64_t valueOf(const Account& account, const Content& content, int board) {
  int64_t sum = 0;
  switch (board) {
    case duels: return account[Number::wincount];
    case coop: return account[Number::highWave];
    case levels:
      for (const Row& die : account.dice.rows) sum += parseInt(die[2]);
      return sum;
    case trophies: return account[Number::trophy];
    case gold: return account[Number::money];
    case diamonds: return account[Number::crystal];
    case vip: return account[Number::vip];
    case power: return combatPower(account, content);
    default: throw std::runtime_error("there is no such board");
  }
}

struct Place {
  int64_t value;
  Account account;
};

// The best first; whoever has nothing to show or no name is left out.
std::vector<Place> ranking(Request& request, int board) {
  settle(request.world);
  std::vector<Place> places;
  for (Account& account : request.world.accounts.all()) {
    if (account.id == request.account.id) account = request.account;
    const int64_t value = valueOf(account, request.world.content, board);
    if (value > 0 && !account[Text::nickname].empty()) places.push_back({value, std::move(account)});
  }
  std::ranges::stable_sort(places, std::greater(), &Place::value);
  return places;
}

std::string person(const Account& account) { return account[Text::nickname] + "#" + to_string(account[Number::grade]); }

std::string deckOf(const Account& account) {
  std::string deck;
  for (const Row& die : currentDeck(account)) deck += die[0] + "&" + (die[9].empty() ? "0" : die[9]) + "*";
  return deck;
}

// The history writes a deck as kind*skin&kind*skin&, the hall as kind&skin*kind&skin*.
std::string swapped(std::string_view deck) {
  std::string text;
  for (const auto die : split(deck, '&'))
    if (const auto parts = split(die, '*'); !die.empty())
      text += std::string(parts[0]) + "&" + std::string(parts.size() > 1 ? parts[1] : "0") + "*";
  return text;
}

// Whom the player got farthest with: name, class and deck; empty when they have played with nobody yet.
std::string partnerOf(Request& request, const Account& account) {
  if (isTownsfolk(account.id)) {
    const auto neighbour =
        request.world.accounts.load(townsperson((parseInt(std::string_view(account.id).substr(2)) + 1) % townsfolk));
    return neighbour ? person(*neighbour) + "#" + deckOf(*neighbour) : "";
  }
  std::string partner;
  int64_t farthest = -1;
  const std::string history = account.note("history");
  for (const auto battle : split(history, ';')) {
    const auto fields = split(battle, '#');  // COOP, lost, name, -, class, its text, deck, wave
    if (fields.size() < 8 || fields[0] != "COOP" || parseLong(fields[7]) <= farthest) continue;
    farthest = parseLong(fields[7]);
    partner = std::string(fields[2]) + "#" + std::string(fields[4]) + "#" + swapped(fields[6]);
  }
  return partner;
}

std::string rowOf(Request& request, const Place& place, int64_t rank, int board) {
  const std::string row =
      to_string(rank) + "#" + to_string(place.value) + "#" + person(place.account) + "#" + deckOf(place.account);
  if (board != coop) return row;
  const std::string partner = partnerOf(request, place.account);
  return partner.empty() ? "" : row + "#-#" + partner + "#-";
}

void GetHallofFameMain(Request& request) {
  request.show(BT_::UpdateHallofFame, "0");
  for (int board = duels; board <= vip; ++board)
    if (const auto places = ranking(request, board); !places.empty())
      request.show(BT_::UpdateHallofFame, to_string(board),
                   to_string(places[0].value) + "#" + person(places[0].account) + "#-");
}

void GetHallofFameType(Request& request) {
  const int board = request.number(0, duels, power);
  const auto most = size_t(tunable(request.world.content, wire::systemDataTemplateID_::RankingMax, "value1"));
  const auto places = ranking(request, board);
  std::string rows, own;
  for (size_t i = 0; i < places.size(); ++i) {
    const bool isOwn = places[i].account.id == request.account.id;
    if (i >= most && !isOwn) continue;
    const std::string row = rowOf(request, places[i], int64_t(i) + 1, board);
    if (isOwn) own = row;
    if (i < most && !row.empty()) addItem(rows, '^', row);
  }
  request.show(BT_::UpdateHallofFameTypeRank, "0", to_string(board));
  request.show(BT_::UpdateHallofFameTypeRank, board == coop ? "3" : "1", rows);
  request.show(BT_::UpdateHallofFameTypeRank, board == coop ? "4" : "2", own);
}

// Milestones

struct Milestone {
  int row;
  std::string index;
  int64_t need;
};
std::vector<Milestone> milestonesOf(const Content& content, int board) {
  std::vector<Milestone> all;
  for (int row = 1; row <= content.rows(milestones); ++row)
    if (content.number(milestones, row, "type") == board)
      all.push_back({row, content.cell(milestones, row, "index"), content.number(milestones, row, "need")});
  return all;
}

void showValue(Request& request, int board) {
  request.show(BT_::UpdateHallofFameReward, "", to_string(valueOf(request.account, request.world.content, board)));
}

// Whoever has reached a milestone when somebody first looks stays its first holder: "12#Mira#6#-" in a line.
void GetHallofFameRewardData(Request& request) {
  const int board = request.number(0, duels, power);
  std::string firsts = request.world.accounts.note(firstHolders);
  std::map<std::string, std::string> holders;
  for (const auto line : split(firsts, '\n'))
    if (const size_t end = line.find('#'); end != line.npos) holders.emplace(line.substr(0, end), line.substr(end + 1));
  const auto places = ranking(request, board);
  for (const Milestone& milestone : milestonesOf(request.world.content, board)) {
    if (!holders.contains(milestone.index) && !places.empty() && places[0].value >= milestone.need) {
      holders[milestone.index] = person(places[0].account) + "#-";
      firsts += milestone.index + "#" + holders[milestone.index] + "\n";
    }
    if (holders.contains(milestone.index))
      request.show(BT_::UpdateHallofFameIndexUser, milestone.index, holders[milestone.index]);
  }
  request.world.accounts.setNote(firstHolders, firsts);
  showValue(request, board);
}

void GetHallofFameReward(Request& request) {
  const int board = request.number(0, duels, power);
  const Content& content = request.world.content;
  const auto all = milestonesOf(content, board);
  const auto milestone = std::ranges::find(all, request.text(1), &Milestone::index);
  if (milestone == all.end()) throw std::runtime_error("there is no such milestone");
  std::string& claimed = request.account[Text::HallofFameRewardIndex];
  if (std::ranges::count(split(claimed, '#'), milestone->index) > 0) refuse("SVR_TEXT_ALREADYREWARD");
  if (valueOf(request.account, content, board) < milestone->need) refuse("SVR_TEXT_NOTYETREWARD");
  addItem(claimed, '#', milestone->index);
  const std::string gained = give(request, {goodsType::gold, content.number(milestones, milestone->row, "goldReward")}) +
                             "&" + give(request, {goodsType::dia, content.number(milestones, milestone->row, "diaReward")});
  request.react(ReactionType::buystore, gained);
  showValue(request, board);
}

// Ranking events: duels for players, co-op for groups

void showEvent(Request& request, BT_ record, bool isGroup) {
  constexpr size_t most = 50;
  const std::string key(split(request.text(0), '_')[0]);  // 1_2026-01-01
  const Content& content = request.world.content;
  const int event = parseInt(key);
  if (content.cell(events, event, "id").empty() || (content.cell(events, event, "isGroup") == "1") != isGroup)
    throw std::runtime_error("there is no such event");
  const auto places = ranking(request, isGroup ? coop : duels);
  const Guilds guilds = readGuilds(request.world);
  request.show(record, "1", isGroup ? key + "#" + to_string(places.size()) : key);
  for (size_t i = 0; i < places.size(); ++i) {
    const Account& account = places[i].account;
    const auto guild = guilds.find(account[Number::guildindex]);
    std::string row = to_string(places[i].value) + "#" + to_string(i) + "#" + account[Text::nickname];
    if (guild != guilds.end() && !isGroup) row += "#" + guild->second[ST_Guild::guild_emblem];
    if (i < most) request.show(record, "2", row);
    if (account.id == request.account.id) request.show(record, "3", row);
  }
}
void GetEventRankinList(Request& request) { showEvent(request, BT_::rankingeventdata, false); }
void GetEventRankinList_Group(Request& request) { showEvent(request, BT_::rankingeventdata_Group, true); }

// All events of the table; the game shows those that are running.
void announceEvents(Request& request) {
  std::string& announced = request.account[Text::RankingEvent];
  announced.clear();
  for (int event = 1; event <= request.world.content.rows(events); ++event)
    announced += (event > 1 ? "&" : "") + to_string(event) + "_";
}

const NewDay day(announceEvents);
const Answers answers{{Totalpacket_type::GetHallofFameMain, GetHallofFameMain},
                      {Totalpacket_type::GetHallofFameType, GetHallofFameType},
                      {Totalpacket_type::GetHallofFameRewardData, GetHallofFameRewardData},
                      {Totalpacket_type::GetHallofFameReward, GetHallofFameReward},
                      {Totalpacket_type::GetEventRankinList, GetEventRankinList},
                      {Totalpacket_type::GetEventRankinList_Group, GetEventRankinList_Group}};

}  // namespace
}  // namespace server
