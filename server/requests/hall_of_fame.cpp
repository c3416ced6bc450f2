// The hall of fame: who leads each ranking, and what milestones pay. Ranking events have boards of their own.
#include "server/hall_of_fame.h"

#include "engine/date.h"
#include "engine/format.h"
#include "server/goods.h"
#include "server/guilds.h"
#include "server/history.h"
#include "server/ranking_events.h"
#include "server/rankings.h"
#include "server/standing.h"
#include "server/townsfolk.h"
#include "wire/ranking.h"

namespace server {
namespace {

using std::to_string;

constexpr const char* firstHolders = "first holders";

std::string person(const Account& account) { return account[Text::nickname] + "#" + to_string(account[Number::grade]); }

std::string deckOf(const Account& account) {
  std::string deck;
  for (const Row& die : currentDeck(account)) deck += die[Dice::id] + "&" + die[Dice::equipSkinId] + "*";
  return deck;
}

// Converts a deck from the history's format, kind*skin&kind*skin&, to the hall's, kind&skin*kind&skin*.
std::string swapped(std::string_view deck) {
  std::string text;
  for (const auto die : split(deck, '&'))
    if (const auto parts = split(die, '*'); !die.empty())
      text += std::string(parts[0]) + "&" + std::string(parts.size() > 1 ? parts[1] : "0") + "*";
  return text;
}

// Returns the partner with whom the player got farthest in co-op: name, class and deck. Empty if there is none yet.
std::string partnerOf(Request& request, const Account& account) {
  if (isTownsfolk(account.id)) {
    const auto neighbour =
        request.world.accounts.load(townsperson((parseInt(std::string_view(account.id).substr(2)) + 1) % townsfolkCount));
    return neighbour ? person(*neighbour) + "#" + deckOf(*neighbour) : "";
  }
  std::string partner;
  int64_t farthest = -1;
  const std::string battles = account.note(farthestBattle) + ";" + account.note("history");
  for (const auto battle : split(battles, ';')) {
    const auto fields = split(battle, '#');  // COOP, lost, name, -, class, its text, deck, wave
    if (fields.size() < 8 || fields[0] != "COOP" || parseLong(fields[7]) <= farthest) continue;
    farthest = parseLong(fields[7]);
    partner = std::string(fields[2]) + "#" + std::string(fields[4]) + "#" + swapped(fields[6]);
  }
  return partner;
}

struct Standings {
  std::string rows, own;  // the best players' rows, joined by ^, and the player's own
};

// Returns the rows of a board. They are cached for five seconds, because each row needs an account. A player whose own row
// has changed sees it at once.
Standings standingsOn(Request& request, const Board& board, int64_t limit,
                      const std::function<std::string(const Score&, int64_t place)>& rowOf) {
  constexpr int64_t cacheTime = 5000;
  Accounts& accounts = request.world.accounts;
  const std::string& id = request.account.id;
  const int64_t place = accounts.rankOn(board, id), now = request.world.steady();
  const std::string own = place > 0 ? rowOf(accounts.scoreOn(board, id), place) : "";
  auto& [rows, end] = request.world.cachedBoards[to_string(board.ranking) + " " + board.period];
  const bool isOwnRowMissing =
      place > 0 && place <= limit && std::ranges::count(split(std::string_view(rows), '^'), own) == 0;
  if (now < end && !isOwnRowMissing) return {rows, own};
  rows.clear();
  end = now + cacheTime;
  int64_t next = 0;
  for (const Score& score : accounts.topScores(board, int(limit)))
    if (const std::string row = rowOf(score, ++next); !row.empty()) addItem(rows, '^', row);
  return {rows, own};
}

std::string rowOf(Request& request, const Score& score, int64_t place, int ranking) {
  const auto account = request.world.accounts.load(score.id);
  if (!account) return "";
  const std::string row = to_string(place) + "#" + to_string(score.value) + "#" + person(*account) + "#" + deckOf(*account);
  if (ranking != coop) return row;
  const std::string partner = partnerOf(request, *account);
  return row + "#-#" + (partner.empty() ? "##" : partner) + "#-";
}

std::optional<Account> leader(World& world, int ranking) {
  const auto first = world.accounts.topScores({ranking}, 1);
  return first.empty() ? std::nullopt : world.accounts.load(first[0].id);
}

void GetHallofFameMain(Request& request) {
  createTownsfolk(request.world);
  request.show(BT_::UpdateHallofFame, "0");
  for (int ranking = duels; ranking <= vip; ++ranking)
    if (const auto first = leader(request.world, ranking))
      request.show(BT_::UpdateHallofFame, to_string(ranking),
                   to_string(valueOf(*first, ranking)) + "#" + person(*first) + "#-");
}

Standings standingsOn(Request& request, int ranking) {
  createTownsfolk(request.world);
  return standingsOn(request, {ranking}, request.world.content.number(Tunable::RankingMax, 1),
                     [&](const Score& score, int64_t place) { return rowOf(request, score, place, ranking); });
}

void GetHallofFameType(Request& request) {
  const int ranking = request.number(0, duels, lastRanking);
  const auto [rows, own] = standingsOn(request, ranking);
  request.show(BT_::UpdateHallofFameTypeRank, "0", to_string(ranking));
  request.show(BT_::UpdateHallofFameTypeRank, ranking == coop ? "3" : "1", rows);
  request.show(BT_::UpdateHallofFameTypeRank, ranking == coop ? "4" : "2", own);
}

void PT_GetPVPRankingData(Request& request) {
  const Standings standings = standingsOn(request, request.number(0, duels, lastRanking));
  for (const auto row : record::list(standings.rows, '^')) {
    const auto fields = split(row, '#');  // rank, score, name, class, deck
    wire::RankedPlayer player{parseInt(fields[0]), std::string(fields[2]), parseInt(fields[3]), parseLong(fields[1]), {}};
    const auto deck = record::list(fields[4], '*');
    for (size_t i = 0; i < std::min(deck.size(), player.dice.size()); ++i) player.dice[i] = parseInt(split(deck[i], '&')[0]);
    request.show(BT_::rankingdata, "", record::write(player, '#'));
  }
}

// Milestones

struct Milestone {
  int row;
  std::string index;
  int64_t need;
};
std::vector<Milestone> milestonesOf(const Content& content, int ranking) {
  std::vector<Milestone> all;
  for (int row = 1; row <= content.rows(Table::HallofFameTemplate); ++row)
    if (content.number(HallofFameTemplate_::type, row) == ranking)
      all.push_back(
          {row, std::string(content.cell(HallofFameTemplate_::index, row)), content.number(HallofFameTemplate_::need, row)});
  return all;
}

void showValue(Request& request, int ranking) {
  request.show(BT_::UpdateHallofFameReward, "", to_string(bestOf(request.account, ranking)));
}

// Returns who was first to reach a milestone, as "12###ai7", or nothing. The last entry counts: a new holder is added when
// the former one's data has been deleted. Older entries have a name and class as well, and the oldest no id: "12#Mira#6#-".
std::string noteOf(World& world, const Milestone& milestone) {
  const std::string all = world.accounts.note(firstHolders);
  std::string last;
  for (const auto line : split(all, '\n'))
    if (item(line, 0) == milestone.index) last = line;
  return last;
}

// Returns the milestone's holder with their current name; empty if there is none.
std::string holderOf(World& world, const Milestone& milestone) {
  const std::string note = noteOf(world, milestone);
  if (note.empty()) return "";
  const std::string id = item(note, 3);
  if (const auto account = world.accounts.load(id)) return person(*account) + "#-";
  return id == "-" ? item(note, 1) + "#" + item(note, 2) + "#-" : "";
}

// Stores the first holder of a milestone. This is also called when somebody looks at the hall: it may find a holder who
// wasn't stored when they reached the milestone, such as one of the townsfolk.
void saveFirstHolder(World& world, int ranking, const Milestone& milestone, const Account* candidate = nullptr) {
  if (!holderOf(world, milestone).empty()) return;
  const auto first = leader(world, ranking);
  if (first && valueOf(*first, ranking) >= milestone.need) candidate = &*first;
  if (candidate)
    world.accounts.setNote(firstHolders, world.accounts.note(firstHolders) + milestone.index + "###" + candidate->id + "\n");
}

void GetHallofFameRewardData(Request& request) {
  createTownsfolk(request.world);
  const int ranking = request.number(0, duels, lastRanking);
  for (const Milestone& milestone : milestonesOf(request.world.content, ranking)) {
    saveFirstHolder(request.world, ranking, milestone);
    if (const std::string holder = holderOf(request.world, milestone); !holder.empty())
      request.show(BT_::UpdateHallofFameIndexUser, milestone.index, holder);
  }
  showValue(request, ranking);
}

void GetHallofFameReward(Request& request) {
  const int ranking = request.number(0, duels, lastRanking);
  const Content& content = request.world.content;
  const auto all = milestonesOf(content, ranking);
  const auto milestone = std::ranges::find(all, request.text(1), &Milestone::index);
  if (milestone == all.end()) throw std::runtime_error("there is no such milestone");
  std::string& claimed = request.account[Text::HallofFameRewardIndex];
  if (std::ranges::count(split(claimed, '#'), milestone->index) > 0) refuse("SVR_TEXT_ALREADYREWARD");
  if (bestOf(request.account, ranking) < milestone->need) refuse("SVR_TEXT_NOTYETREWARD");
  addItem(claimed, '#', milestone->index);
  const std::string gained =
      give(request, {goodsType::gold, content.number(HallofFameTemplate_::goldReward, milestone->row)}) + "&" +
      give(request, {goodsType::dia, content.number(HallofFameTemplate_::diaReward, milestone->row)});
  request.react(ReactionType::buystore, gained);
  showValue(request, ranking);
}

// Ranking events: duels for players, co-op for groups

void showEvent(Request& request, BT_ record, bool isGroup) {
  constexpr int limit = 50;
  const std::string key(split(request.text(0), '_')[0]);  // such as 1_2026-01-01
  const RankingEvent event = rankingEvent(request.world.content, parseInt(key), request.now);
  if (event.isGroup != isGroup) throw std::runtime_error("there is no such event");
  updateTownsfolkScores(request.world, event);
  Accounts& accounts = request.world.accounts;
  const Board board = event.board();
  const auto [rows, own] = standingsOn(request, board, limit, [&](const Score& score, int64_t place) -> std::string {
    const auto account = accounts.load(score.id);
    if (!account) return "";
    const auto guild = isGroup ? std::nullopt : loadGuild(request.world, (*account)[Number::guildindex]);
    std::string row = to_string(score.value) + "#" + to_string(place - 1) + "#" + (*account)[Text::nickname];
    if (guild) row += "#" + (*guild)[ST_Guild::guild_emblem];
    if (isGroup && score.reached > 0) row += "#-#" + formatDate(score.reached, "yyyy-MM-dd HH:mm");
    return row;
  });
  request.show(record, "1", isGroup ? key + "#" + to_string(accounts.sizeOf(board)) : key);
  for (const auto row : record::list(rows, '^')) request.show(record, "2", std::string(row));
  if (!own.empty()) request.show(record, "3", own);
}
void GetEventRankinList(Request& request) { showEvent(request, BT_::rankingeventdata, false); }
void GetEventRankinList_Group(Request& request) { showEvent(request, BT_::rankingeventdata_Group, true); }

const Answers ranking{{PACKETTYPE::PT_GetPVPRankingData, PT_GetPVPRankingData}};
const Answers answers{{Totalpacket_type::GetHallofFameMain, GetHallofFameMain},
                      {Totalpacket_type::GetHallofFameType, GetHallofFameType},
                      {Totalpacket_type::GetHallofFameRewardData, GetHallofFameRewardData},
                      {Totalpacket_type::GetHallofFameReward, GetHallofFameReward},
                      {Totalpacket_type::GetEventRankinList, GetEventRankinList},
                      {Totalpacket_type::GetEventRankinList_Group, GetEventRankinList_Group}};

}  // namespace

void recordMilestones(World& world, const Account& before, const Account& now) {
  if (now[Text::nickname].empty()) return;
  for (int ranking = duels; ranking <= lastRanking; ++ranking) {
    const int64_t was = valueOf(before, ranking), is = valueOf(now, ranking);
    if (is <= was) continue;
    for (const Milestone& milestone : milestonesOf(world.content, ranking))
      if (was < milestone.need && milestone.need <= is) saveFirstHolder(world, ranking, milestone, &now);
  }
}

}  // namespace server
