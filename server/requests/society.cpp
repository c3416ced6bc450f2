// Friends and friend requests.
#include "wire/society.h"
#include "engine/date.h"
#include "engine/format.h"
#include "server/request.h"
#include "server/townsfolk.h"
#include "server/whispers.h"

namespace server {
namespace {

using News = wire::SocietyNews;

constexpr const char *friends = "friends", *requestsNote = "friendRequests", *askedTownsfolk = "asked townsfolk";

using Players = std::vector<std::string>;

Players listOf(const Account& account, const char* note) { return items(account.note(note)); }
bool has(const Account& account, const char* note, std::string_view player) {
  return std::ranges::count(listOf(account, note), player) > 0;
}
void setList(Account& account, const char* note, const Players& players) { account.notes[note] = join(players, '#'); }
void add(Account& account, const char* note, const std::string& player) {
  if (has(account, note, player)) return;
  Players players = listOf(account, note);
  players.push_back(player);
  setList(account, note, players);
}
void remove(Account& account, const char* note, const std::string& player) {
  Players players = listOf(account, note);
  std::erase(players, player);
  setList(account, note, players);
}

std::string personOf(const Account& account) {
  return record::write(wire::Person{account.id, account[Number::grade], account[Text::nickname]}, '#');
}
std::string peopleIn(Request& request, const char* note) {
  std::string people;
  for (const std::string& player : listOf(request.account, note))
    if (const auto account = request.world.accounts.load(player)) addItem(people, '*', personOf(*account));
  return people;
}

Account other(Request& request) {
  const std::string player(request.text(1));
  auto account = player == request.account.id ? std::nullopt : request.world.accounts.load(player);
  if (!account) refuse("SVR_TEXT_NOPLAYER");
  return std::move(*account);
}

void show(Request& request, News what, std::string data = "", std::string extra = "") {
  request.show(BT_::updateSociety, std::to_string(int(what)), std::move(data), std::move(extra));
}

// Sends news to another player. This player's game passes them on, because it is connected to the chat server.
void notify(Request& request, News what, const std::string& player, std::string extra = "") {
  request.world.friends.news[request.account.id].insert(player);
  show(request, what, player, std::move(extra));
}

// True if a player's list of friends is full. Townsfolk have no list, and accept everybody.
bool isFull(const Request& request, const Account& account) {
  const int64_t limit = request.world.content.number(Tunable::SocietyMax, 1);
  return !isTownsfolk(account.id) && int64_t(listOf(account, friends).size()) >= limit;
}

// Townsfolk accept friend requests by the player's next visit.
void acceptTownsfolk(Request& request) {
  for (const std::string& person : listOf(request.account, askedTownsfolk))
    if (!isFull(request, request.account)) add(request.account, friends, person);
  request.account.notes.erase(askedTownsfolk);
}

void load(Request& request) {
  acceptTownsfolk(request);
  show(request, News::listBegins);
  for (const std::string& player : listOf(request.account, friends))
    if (const auto account = request.world.accounts.load(player))
      show(request, News::friendEntry, personOf(*account) + "#" + (*account)[Text::lastconnecttime] + "#-");
  show(request, News::listEnds);
}

void search(Request& request) {
  const std::string found = request.world.accounts.findByNickname(std::string(request.text(1)), "");
  const auto account = found.empty() ? std::nullopt : request.world.accounts.load(found);
  show(request, News::found, account ? personOf(*account) : "SVR_TEXT_NOPLAYER");
}

// Adds a friend request. Only the newest ones are kept.
void addRequest(Account& asked, const std::string& player) {
  constexpr size_t limit = 50;
  Players players = listOf(asked, requestsNote);
  players.push_back(player);
  if (players.size() > limit) players.erase(players.begin());
  setList(asked, requestsNote, players);
}

void addFriend(Request& request, Account& asker) {
  if (isFull(request, request.account) || isFull(request, asker)) refuse("SVR_TEXT_FRIENDSFULL");
  remove(request.account, requestsNote, asker.id);
  add(request.account, friends, asker.id);
  if (!isTownsfolk(asker.id)) {
    add(asker, friends, request.account.id);
    remove(asker, requestsNote, request.account.id);  // in case both have asked each other
    request.world.accounts.save(asker);
    notify(request, News::listChanged, asker.id);
  }
  load(request);
}

void ask(Request& request) {
  Account asked = other(request);
  if (has(request.account, friends, asked.id)) refuse("SVR_TEXT_ALREADYFRIENDS");
  if (has(request.account, requestsNote, asked.id)) {
    addFriend(request, asked);
    request.show(BT_::SimpleTextMessage, "SVR_TEXT_FRIENDSNOW");
    return request.showDot(wire::RedDot::friendRequest, size_t(friendRequests(request.account)));
  }
  if (isFull(request, request.account) || isFull(request, asked)) refuse("SVR_TEXT_FRIENDSFULL");
  if (isTownsfolk(asked.id)) {
    add(request.account, askedTownsfolk, asked.id);
  } else if (!has(asked, requestsNote, request.account.id)) {
    addRequest(asked, request.account.id);
    request.world.accounts.save(asked);
    refreshGame(request, asked.id);
  }
  request.show(BT_::SimpleTextMessage, "SVR_TEXT_FRIENDASKED");
}

void showRequests(Request& request) { show(request, News::pendingRequests, peopleIn(request, requestsNote)); }

void answerRequest(Request& request) {
  Account asker = other(request);
  const bool accepted = request.number(2, 0, 1) == 1;
  if (!has(request.account, requestsNote, asker.id)) return showRequests(request);  // answered already
  accepted ? addFriend(request, asker) : remove(request.account, requestsNote, asker.id);
  showRequests(request);
}

void endFriendship(Request& request) {
  Account former = other(request);
  remove(request.account, friends, former.id);
  if (has(former, friends, request.account.id)) {
    remove(former, friends, request.account.id);
    request.world.accounts.save(former);
    notify(request, News::listChanged, former.id, "del");
  }
  load(request);
}

void showInvitable(Request& request) { show(request, News::invitableFriends, friendsOf(request)); }
void dropInvitation(Request&) {}  // nothing to do: invitations aren't stored for friends who are offline

// Townsfolk can't write, so they answer a whisper with a friendly emoticon.
void answerWhisper(Request& request, const Account& person) {
  const std::string hello = "3#0#0#100#1#" + formatDate(request.now);
  show(request, News::whispers, person.id + "`" + signedLine(request.world.content, person, hello));
}

void whisper(Request& request) {
  const Account to = other(request);
  if (isTownsfolk(to.id)) return answerWhisper(request, to);
  if (has(to, friends, request.account.id)) sendWhisper(request.world, request.account, to.id, request.text(2));
}

void signedIn(Request& request) {
  acceptTownsfolk(request);
  show(request, News::friendIds, "", request.account.note(friends));
}

void processSociety(Request& request) {
  using What = wire::SocietyRequest;
  switch (What(request.number(0, 0, int(What::signedIn)))) {
    case What::friends: return load(request);
    case What::search: return search(request);
    case What::ask: return ask(request);
    case What::answer: return answerRequest(request);
    case What::endFriendship: return endFriendship(request);
    case What::invitableFriends: return showInvitable(request);
    case What::dropInvitation: return dropInvitation(request);
    case What::pendingRequests: return showRequests(request);
    case What::whisper: return whisper(request);
    case What::signedIn: return signedIn(request);
  }
}

void getTCPIP(Request& request) {
  const int channel = request.number(0, 0, 2);
  request.show(BT_::SetTCPIP, std::to_string(channel), request.world.address);
}

// After a player's first duels, one of the townsfolk asks to be their friend.
void sendFirstRequest(Request& request) {
  constexpr int firstDuels = 3;
  if (request.account[Number::wincount] + request.account[Number::losecount] < firstDuels) return;
  createTownsfolk(request.world);
  request.account.notes.try_emplace(requestsNote, townsperson(request.world.randomBelow(townsfolkCount)));
}

const NewDay day(sendFirstRequest);
const Answers answers{{Totalpacket_type::processSociety, processSociety}, {Totalpacket_type::getTCPIP, getTCPIP}};

}  // namespace

void refreshGame(Request& request, const std::string& player) { notify(request, News::hasNews, player); }

std::string friendsOf(Request& request) { return peopleIn(request, friends); }
int friendRequests(const Account& account) { return int(listOf(account, requestsNote).size()); }
std::vector<std::string> friendsIn(const Account& account) { return listOf(account, friends); }
bool isFriend(const Account& account, std::string_view other) { return has(account, friends, other); }

}  // namespace server
