// From the title to the lobby: sign-in, server list, game data, account, time.
#include "engine/date.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/hash.h"
#include "engine/random.h"
#include "server/battle_room.h"
#include "server/capsules.h"
#include "server/events.h"
#include "server/new_account.h"
#include "server/post.h"
#include "server/request.h"
#include "server/standing.h"
#include "server/townsfolk.h"
#include "wire/owner.h"

namespace server {
namespace {

bool isPlain(std::string_view text) {
  return std::ranges::all_of(text, [](char c) { return std::isalnum(uint8_t(c)) || c == '-' || c == '_' || c == '.'; });
}

bool isPlayerId(std::string_view id) {
  constexpr std::string_view nobody = "0";
  return !id.empty() && id != nobody && id.size() <= 64 && isPlain(id) && !isTownsfolk(id);
}

// True if too many new players come from one address. Not even a school or a mobile network brings so many in an hour.
bool hasTooManyNewAccounts(const Request& request) {
  constexpr int limit = 300;
  return !request.address.empty() && request.world.newcomers.count(request.address, request.world.steady()) > limit;
}

// True if the account belongs to this owner. Knowing a player's id isn't enough, because opponents know it, too.
bool matchesOwner(const wire::Owner& owner, Account& account) {
  // Version 13 of the server uses the note `formerKey`, and version 12 uses `secretHashNote`. So a player who goes back to
  // an older game with a server of its own can still open this account there.
  constexpr const char *key = "key", *formerKey = "owner", *secretHashNote = "device";
  const std::string known = account.note(account.notes.contains(key) ? key : formerKey), hash = account.note(secretHashNote);
  const bool fits = known.empty() ? hash.empty() || owner.knowsSecret(hash) : known == owner.key;
  if (!fits) return false;
  account.notes[key] = owner.key;
  account.notes.erase(secretHashNote);
  return true;
}

std::optional<Account> openAccount(const Request& request, const std::vector<wire::Owner>& owners) {
  const std::string& id = request.account.id;
  if (owners.empty() || !isPlayerId(id)) return {};
  auto account = request.world.accounts.load(id);
  if (!account) {
    if (hasTooManyNewAccounts(request)) return {};
    account = newAccount(id, request.world.content, request.now);
    const std::string letter = request.world.accounts.wasDamaged(id) ? "POST_LOST" : "POST_WELCOME";
    sendLetter(request.world, id, {{wire::goodsType::dia, 100}, letter + "_TITLE", letter + "_DESC"});
  }
  const bool isTheirs = std::ranges::any_of(owners, [&](const wire::Owner& owner) { return matchesOwner(owner, *account); });
  return isTheirs ? account : std::nullopt;
}

void PT_ServerLog(Request&) {}  // the game's diagnostics, which nobody reads here

void PT_GuestLogin(Request& request) { request.reply(secret()); }

void PT_GET_SERVERLIST(Request& request) {
  const std::string player = request.account.id;
  request.reply(isPlayerId(player) && request.world.accounts.load(player) ? "1*" : "0*");
  if (const auto& hosts = request.world.fileHosts; !hosts.empty()) request.reply(join(hosts, '*'));
  request.show(BT_::updateserverlist, "", "server1#Glimmerton");
}

void PT_GET_GAMEDATA(Request& request) { request.rawAnswer = request.world.content.gameData(); }

// Returns the version of the news pictures. They can change without a new version of the game.
std::string newsVersion(const World& world) {
  const auto list = world.patch / "Android/realtime/patchlist.kvo";
  return exists(list) ? Hash::of(files::read(list)).text() : "0";
}

// Refuses the sign-in with a message. Like a ban, this closes the game, which can't be played without an account.
void refuseSignIn(Request& request, const char* textKey, const std::string& value = "") {
  request.rawAnswer =
      formatText("{0},True|{1},GM_BELL,0#0#0#{2}#{3}$", PACKETTYPE::PT_BAN, BT_::messagebox_TextKey, textKey, value);
}

void PT_GET_USERDATA(Request& request) {
  World& world = request.world;
  Account& account = request.account;
  const auto owners = wire::ownersIn(request.signature);
  if (!owners.empty() && !world.isOwnHost(owners[0].host)) {
    if (isPlain(owners[0].host))  // because the server's operator may copy it into a command
      world.log(logs::warning, "a player",
                formatText("calls this server {0}; if that is its name, start it with --name {0}", owners[0].host));
    return refuseSignIn(request, "SVR_TEXT_OTHERADDRESS", world.url);
  }
  auto opened = openAccount(request, owners);
  if (!opened)
    return refuseSignIn(request, world.accounts.load(account.id) ? "SVR_TEXT_OTHEROWNER" : "NM_TEXT_SERVER_ERRORMESSAGE");
  if (!world.signIn(account.id, request.key, request.runId)) return refuseSignIn(request, "SVR_TEXT_OTHERDEVICE");
  account = std::move(*opened);
  world.sessions[account.id].address = request.address;
  beginDay(request);
  account[Text::lastconnecttime] = formatDate(request.now);
  updatePower(account, world.content);  // in case the game was closed before it asked for this
  const auto room = world.roomOf(account.id);
  const std::string battle = room ? room->reconnectData(account.id) : "";
  world.accounts.save(account);
  const std::string fields[] = {"1,True",
                                joinedNumbers(account),
                                joinedTexts(account),
                                joined(account.dice),
                                joined(account.bigRunes),
                                joined(account.runes),
                                world.sessionKeyOf(account.id),
                                battle.empty() ? "0" : battle,
                                "0",  // unused: keys of a missed battle come with a message
                                bossEvent(request.now),
                                eventPeriods(request.now),
                                world.address,  // chat server
                                joined(account.guardians),
                                joined(account.skins),
                                world.chat.lobby,
                                newsVersion(world),
                                world.address,
                                world.address};  // match and battle server
  request.rawAnswer = join(fields, '|');
}

void PT_checktime(Request& request) {
  request.show(BT_::setDateTimeDiff, "", formatDate(request.now));
  if (request.number(0, 0, std::numeric_limits<int>::max()) != request.world.content.version())
    request.show(BT_::updatefulldata);
  request.show(BT_::updateAdminRealTimeCDNVersion, newsVersion(request.world));
  showCapsuleNews(request);
}

// When dailyMission changes, the game shows new missions, and counts down to the end of that day.
void updateDates(Request& request) {
  request.account[Text::dailyMission] = request.account[Text::lastconnecttime] = formatDate(request.now);
}

// For requests that need no more than an empty answer.
void acknowledge(Request&) {}

const NewDay day(updateDates);
const AnswersBeforeSignIn visitors{{PACKETTYPE::PT_ServerLog, PT_ServerLog},
                                   {PACKETTYPE::PT_GuestLogin, PT_GuestLogin},
                                   {PACKETTYPE::PT_GET_SERVERLIST, PT_GET_SERVERLIST},
                                   {PACKETTYPE::PT_GET_GAMEDATA, PT_GET_GAMEDATA},
                                   {PACKETTYPE::PT_GET_USERDATA, PT_GET_USERDATA}};
const Answers players{{PACKETTYPE::PT_checktime, PT_checktime}};
const Answers more{{Totalpacket_type::SetGraphicsTier, acknowledge},
                   {Totalpacket_type::BattleDebugLog, acknowledge},
                   {Totalpacket_type::SetlobbyChat, acknowledge}};  // the chat server receives this as well

}  // namespace
}  // namespace server
