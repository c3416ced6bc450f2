#include "network_manager.h"

#include "account_load.h"
#include "answers.h"
#include "central_manager.h"
#include "core/client_version.h"
#include "core/game_data.h"
#include "core/local_log.h"
#include "core/signed_in.h"
#include "core/util.h"
#include "country.h"
#include "engine/clock.h"
#include "engine/display.h"
#include "engine/format.h"
#include "engine/hash.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "engine/platform.h"
#include "engine/preferences.h"
#include "engine/state.h"
#include "engine/tree.h"
#include "notices.h"
#include "sign_in.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/screens.h"
#include "wire/envelope.h"

namespace NetworkManager {
namespace {

using wire::Totalpacket_type;

struct Exchange {
  PACKETTYPE type;
  std::string data;
  bool login = false;           // sent without an account
  bool showsIndicator = false;  // the indicator is visible until the answer arrives
  bool refused = false;         // the server didn't accept its key
  int64_t sent = 0;
  http::Request request{};
  std::string idempotencyKey{};  // if the request is sent again, the server doesn't do it twice
  bool isRetry = false;
  bool givenUp = false;  // the player knows that it failed; the game only asks whether the server did it after all
};

// A request stays in `running` until its answer arrives. If it fails and has an idempotency key, the game sends it again at
// once. If it fails again, it moves to `waiting`:
//
// - A MustArrive request is sent every three seconds until it arrives. A SurvivesRestart request is also in the
//   preferences, so that the next start of the game can send it.
// - Any other request is given up, and its handlers receive a refusal. But perhaps only the answer got lost. So the game
//   asks for that answer once more, when the player is in the lobby and the server responds again. If the player makes the
//   same request before that, it counts as the old one.
//
// While a box stops the game, new requests are ignored. Only SurvivesRestart requests wait until it closes.
struct State {
  std::vector<Exchange> running, waiting;       // the oldest first
  std::optional<Exchange> planned;              // see planRequest()
  int64_t nextRetry = 0;                        // when to send the waiting requests
  bool isServerReachable = false;               // true if the last request was answered
  int64_t newestNumber = 0, newestArrival = 0;  // the number of the newest answer, and when it arrived
  std::map<PACKETTYPE, std::function<void()>> onReceive;
  int indicatorCount = 0, idempotencyKeys = 0;
  int64_t authKeyArrival = 0;
};
PerLogin<State> s;
PerLogin<bool> isAccountOutdated;  // the account here may be out of date, for example after a lost answer
PerLogin<std::string> startId;     // names this start of the game: a delayed sign-in must not look like another device
Node popup, indicator;
PerRun<std::vector<http::Request>> abandoned;  // requests of players who have signed out; their answers are ignored

using GameManager::AccountPart;
const GameManager::AccountParts parts{{AccountPart::authKey, [](std::string_view text) { authKey = std::string(text); }}};

constexpr int64_t retryInterval = 3000;  // before a failed request is sent again

bool hasRequest(auto test) { return std::ranges::any_of(s->running, test) || std::ranges::any_of(s->waiting, test); }

int subCommand(const Exchange& exchange) { return readInt(Util::GetDataExist(exchange.data, 0)).value_or(0); }

// True for requests without which the game can't start.
bool isStartupRequest(const Exchange& exchange) {
  constexpr std::array types{PACKETTYPE::PT_GuestLogin, PACKETTYPE::PT_GET_SERVERLIST, PACKETTYPE::PT_GET_GAMEDATA,
                             PACKETTYPE::PT_GET_USERDATA};
  return std::ranges::count(types, exchange.type);
}

std::string form(const Exchange& exchange) {
  wire::Form fields{{"data", exchange.data},
                    {"type", std::to_string(int(exchange.type))},
                    {"User", FileManager::id},
                    {"version", wire::version},
                    {"clientVersion", ClientVersion::PackageVersion}};
  if (!exchange.login) fields["authkey"] = authKey;
  if (!exchange.idempotencyKey.empty()) fields["once"] = exchange.idempotencyKey;
  if (exchange.givenUp) fields["givenUp"] = "1";
  if (exchange.type == PACKETTYPE::PT_GET_USERDATA) {
    if (startId->empty()) startId = formatText("{0}.{1}", platform::deviceId(), Clock::realDate());
    fields["start"] = startId;
    fields["signature"] = FirebaseAuthManager::signatureFor(regionServer());
  }
  return wire::writeForm(fields);
}

void send(Exchange exchange) {
  if (exchange.showsIndicator) SetIndicator(true);
  exchange.sent = Clock::steady();
  exchange.request = http::post(regionServer() + "/Server.aspx", form(exchange));
  s->running.push_back(std::move(exchange));
}

bool changesAccount(const Exchange& exchange) {
  return !isStartupRequest(exchange) && exchange.type != PACKETTYPE::PT_ServerLog;
}

// True after a double tap: the same request was sent a moment ago. Reports don't count, because they can rightly come twice.
bool isDoubleTap(const Exchange& request) {
  constexpr int64_t doubleTapTime = 100;
  const bool reports = request.type == PACKETTYPE::PT_ServerLog || (changesAccount(request) && !request.showsIndicator);
  return !reports && std::ranges::any_of(s->running, [&](const Exchange& other) {
    return !other.givenUp && other.type == request.type && other.data == request.data &&
           Clock::steady() - other.sent <= doubleTapTime;
  });
}

// True if the same sign-in request is already running. Two of them would make two guest accounts.
bool isSignInPending(const Exchange& request) {
  return request.type != PACKETTYPE::PT_ServerLog &&
         hasRequest([&](const Exchange& other) { return other.login && other.type == request.type; });
}

using Kind = std::pair<PACKETTYPE, int>;  // the type and the sub-command; 0 if there is none
Kind kindOf(const Exchange& exchange) {
  return {exchange.type, exchange.type == PACKETTYPE::PT_Totalpacket ? subCommand(exchange) : 0};
}

bool isPending(const Kind& kind) {
  return hasRequest([&](const Exchange& exchange) { return kindOf(exchange) == kind; });
}

std::map<Kind, bool>& mustArriveKinds() {  // the MustArrive requests; true for those that are also SurvivesRestart
  static std::map<Kind, bool> kinds;
  return kinds;
}
bool mustArrive(const Exchange& exchange) {
  return isStartupRequest(exchange) || mustArriveKinds().contains(kindOf(exchange));
}
bool survivesRestart(const Exchange& exchange) {
  const auto found = mustArriveKinds().find(kindOf(exchange));
  return found != mustArriveKinds().end() && found->second;
}

void scheduleRetry(Exchange exchange) {
  s->waiting.push_back(std::move(exchange));
  s->nextRetry = Clock::steady() + retryInterval;
}

void retryWaiting(bool givenUp) {
  for (Exchange& exchange : std::exchange(s->waiting, {}))
    if (exchange.givenUp != givenUp) s->waiting.push_back(std::move(exchange));
    else send(std::move(exchange));
}

std::string unsentKey() { return FileManager::perAccount("Unsent"); }

// Stores the SurvivesRestart requests in the preferences, each as a line type|idempotency key|data.
void saveUnsent() {
  std::set<std::string> lines;  // sorted, so that the text only changes if the requests do
  const auto keep = [&](const Exchange& exchange) {
    if (survivesRestart(exchange))
      lines.insert(formatText("{0}|{1}|{2}", exchange.type, exchange.idempotencyKey, exchange.data));
  };
  for (const auto* exchanges : {&s->running, &s->waiting}) std::ranges::for_each(*exchanges, keep);
  if (s->planned) keep(*s->planned);
  const std::string saved = join(lines, '\n');
  if (saved == preferences::getText(unsentKey())) return;
  saved.empty() ? preferences::remove(unsentKey()) : preferences::set(unsentKey(), saved);
  preferences::saveQuickly();
}

void sendSaved() {
  const std::string saved = preferences::getText(unsentKey());
  for (const auto line : record::list(saved, '\n')) {
    const auto fields = GameManager::parts(line, '|', 3);
    send(
        {.type = PACKETTYPE(parseInt(fields[0])), .data = std::string(fields[2]), .idempotencyKey = std::string(fields[1])});
  }
}
const bool sendsSaved = (GameManager::onGameStart.add(sendSaved), true);

void Clear() {
  destroy(popup);
  retryWaiting(false);
}

void GoToStore() { platform::openWeb(ClientVersion::storePage); }  // the box stays open, because this version can't continue

// Tells the player and the handlers that a request has failed. Sends it again later if necessary.
void handleFailure(Exchange exchange, const std::string& why) {
  s->isServerReachable = false;
  const std::string type = std::to_string(int(exchange.type));
  const std::string sub = exchange.type == PACKETTYPE::PT_Totalpacket ? "," + std::to_string(subCommand(exchange)) : "";
  logs::warning("request " + type + sub + " failed: " + why);
  if (exchange.login) LocalLog::localLog(why + " " + regionServer());
  if (isStartupRequest(exchange)) {
    if (!popup && !GameManager::isGameStarted)
      popup = CommonFunction::ShowMessagePopup_TextKey("NM_TEXT_SERVER_ERROR", "NM_TEXT_SERVER_ERRORMESSAGE", Clear);
  } else if (exchange.showsIndicator) {
    ProcessButton::SimpleMessageBox(mustArrive(exchange) ? "UI_Network_KeepsTrying" : "NM_TEXT_SERVER_ERRORMESSAGE");
  }
  if (changesAccount(exchange)) isAccountOutdated = true;
  exchange.showsIndicator = false;  // the player knows that it failed
  if (mustArrive(exchange)) return scheduleRetry(std::move(exchange));
  const bool isFirstFailure = !std::exchange(exchange.givenUp, true);
  if (!exchange.idempotencyKey.empty()) scheduleRetry(std::move(exchange));
  if (isFirstFailure) GameManager::ReceiveDataHeader(type + ",False" + sub);
}

// Sends waiting requests. In the lobby, also asks for lost answers, such as to a purchase.
void retryRequests() {
  const bool isTime = Clock::steady() >= s->nextRetry;
  if (isTime && !popup) retryWaiting(false);
  if (ProcessButton::inBattle()) return;
  if (isTime || s->isServerReachable) retryWaiting(true);
  if (s->isServerReachable && std::exchange(*isAccountOutdated, false)) SendGetUserData();
}

// Returns the idempotency key for a request. If the same request was planned or given up before, it keeps its key: the
// player means the same purchase. The key of a payment is always the same, even after a restart.
std::string idempotencyKeyOf(const Exchange& request) {
  if (s->planned && s->planned->data == request.data) return std::exchange(s->planned, {})->idempotencyKey;
  for (auto* exchanges : {&s->waiting, &s->running}) {
    const auto before = std::ranges::find_if(*exchanges, [&](const Exchange& other) {
      return other.givenUp && other.type == request.type && other.data == request.data;
    });
    if (before == exchanges->end()) continue;
    const std::string key = before->idempotencyKey;
    exchanges->erase(before);
    return key;
  }
  if (request.type == PACKETTYPE::PT_buyitem) return Hash::of(request.data).text();
  return formatText("{0}.{1}", Clock::realDate(), ++s->idempotencyKeys);
}

// True if the server has restarted and doesn't know the game's key. Loading the account again brings a new key.
bool isKeyRefused(const wire::Answer& answer, const GameManager::Reply& reply) {
  return !reply.success && std::ranges::count(answer.records, int(wire::BT_::updateuserdata), &wire::Record::type);
}

// The only button of this box quits the game.
void showBan(const wire::Answer& answer) {
  if (popup) return;
  const auto [title, reason] = GameManager::readNotice(answer.records.at(0));
  popup = CommonFunction::ShowMessagePopup(title, reason, Display::quit);
}

// The server needs a newer version of the game. SurvivesRestart requests wait for the update, and local battles continue.
void askForUpdate(Exchange exchange) {
  using enum ProcessButton::UI_STATE;
  const bool isLive = ProcessButton::curUIState == battle_pvp || ProcessButton::curUIState == battle_coop;
  const bool isReport = survivesRestart(exchange), isNeeded = exchange.showsIndicator || (mustArrive(exchange) && !isReport);
  if (isReport) scheduleRetry(std::move(exchange));
  if (ProcessButton::inBattle() && !isLive && !isNeeded) return;
  destroy(popup);
  popup = CommonFunction::ShowMessagePopup_TextKey("TITLE_VERSION_ERROR_TITLE", "TITLE_VERSION_ERROR_DESC", GoToStore);
}

// True if a newer answer has overtaken this one, so that its account data is old. After a restart, the server numbers its
// answers from 1 again. So a lower number only counts if the request was sent before the newest answer arrived.
bool isOutdated(const Exchange& exchange) {
  const int64_t number = wire::sequenceNumberOf(exchange.request.text());
  if (number < s->newestNumber && exchange.sent < s->newestArrival) return true;
  s->newestNumber = number;
  s->newestArrival = Clock::steady();
  return false;
}

// Handles an answer. Returns false if the server doesn't know the game's key.
bool handleAnswer(const Exchange& exchange, std::string_view text) {
  const wire::Answer answer = wire::readAnswer(text);
  const GameManager::Reply reply(answer.header);
  if ((mustArrive(exchange) || !exchange.refused) && isKeyRefused(answer, reply)) return false;
  if (exchange.showsIndicator && !reply.success)
    isAccountOutdated = true;  // the server refused what the game offered, so the account here may be out of date
  if (!answer.records.empty() && isOutdated(exchange)) isAccountOutdated = true;
  GameManager::ReceiveSereverData(answer, reply, exchange.data);
  s->isServerReachable = true;
  return true;
}

void receive(Exchange exchange) {
  if (exchange.showsIndicator) SetIndicator(false);
  if (const std::string why = exchange.request.error(); !exchange.request.ok()) {
    if (exchange.idempotencyKey.empty() || std::exchange(exchange.isRetry, true))
      return handleFailure(std::move(exchange), why);
    s->isServerReachable = false;
    isAccountOutdated = true;  // the lost answer may have begun a new day
    return send(std::move(exchange));
  }
  const std::string_view text = split(exchange.request.text(), '\r')[0];
  if (text == "versionerror") return askForUpdate(std::move(exchange));
  const PACKETTYPE type = exchange.type;
  const auto answered = readInt(text.substr(0, text.find_first_of(",|")));
  if (!answered) return handleFailure(std::move(exchange), "no answer of a game server");
  if (*answered == int(PACKETTYPE::PT_BAN)) return showBan(wire::readAnswer(text));
  if (type == PACKETTYPE::PT_GET_GAMEDATA) {
    if (!GameDataManager::LoadGameData(std::string(text))) return handleFailure(std::move(exchange), "damaged game data");
  } else if (type == PACKETTYPE::PT_GET_USERDATA) {
    if (isOutdated(exchange)) return SendGetUserData();
    if (!GameManager::ReceiveUserData(text)) return handleFailure(std::move(exchange), "a damaged account");
    GameManager::StartGame();
    if (Clock::steady() - std::exchange(s->authKeyArrival, Clock::steady()) > retryInterval)
      retryWaiting(false);  // those that the server refused because of the old key
  } else if (!handleAnswer(exchange, text)) {
    exchange.refused = true;
    SendGetUserData();
    return scheduleRetry(std::move(exchange));
  }
  if (const auto found = s->onReceive.extract(type)) found.mapped()();
}

void pump() {
  http::pump();
  std::erase_if(*abandoned, &http::Request::done);
  std::vector<Exchange> answered;
  for (auto at = s->running.begin(); at != s->running.end();)
    if (at->request.done()) {
      answered.push_back(std::move(*at));
      at = s->running.erase(at);
    } else {
      ++at;
    }
  std::ranges::stable_sort(answered, {}, [](const Exchange& each) { return wire::sequenceNumberOf(each.request.text()); });
  const bool hadSaved = std::ranges::any_of(answered, survivesRestart);
  for (Exchange& exchange : answered)
    guarded("the answer to request", std::to_string(int(exchange.type)), [&] { receive(std::move(exchange)); });
  if (hadSaved) saveUnsent();
  retryRequests();
}

const bool setsConnections = [] {
  Loop::onTickStart(pump);
  ProcessButton::connections = {
      .SendPacket = SendPacket,
      .SendServerTCP = SendServerTCP,
      .SendServerlog = [](const std::string& type, const std::string& text) { SendServerlog(type, text); },
      .isAwaiting = [] { return s->indicatorCount > 0; },
      .isConnected =
          [](int channel) { return GameManager::instance && GameManager::instance->connector(channel).isConnected(); },
      .reopen = [](int channel) { GameManager::instance->reconnect(channel); }};
  return true;
}();

}  // namespace

// An unknown country counts as Korea.
const std::string& regionServer() { return country() == "SG" || country() == "PH" ? southEastAsiaServer : koreaServer; }

MustArrive::MustArrive(std::initializer_list<Totalpacket_type> requests, bool survivesRestart) {
  for (const auto request : requests) mustArriveKinds()[{PACKETTYPE::PT_Totalpacket, int(request)}] = survivesRestart;
}
MustArrive::MustArrive(std::initializer_list<PACKETTYPE> requests, bool survivesRestart) {
  for (const auto request : requests) mustArriveKinds()[{request, 0}] = survivesRestart;
}

void SendPacket(PACKETTYPE type, const std::string& data, bool bShowIndicator) {
  Exchange exchange{.type = type, .data = data, .showsIndicator = bShowIndicator};
  const bool isSaved = survivesRestart(exchange);
  if ((popup && !isSaved) || isDoubleTap(exchange)) return;  // an open box stops the game
  if ((exchange.showsIndicator || mustArrive(exchange)) && changesAccount(exchange)) {
    exchange.idempotencyKey = idempotencyKeyOf(exchange);
    if (std::ranges::count(s->running, exchange.idempotencyKey, &Exchange::idempotencyKey))
      return;  // this payment is already running
  }
  popup ? scheduleRetry(std::move(exchange)) : send(std::move(exchange));
  if (isSaved) saveUnsent();
}

bool isPending(Totalpacket_type type) { return isPending({PACKETTYPE::PT_Totalpacket, int(type)}); }
bool isPending(PACKETTYPE type) { return isPending({type, 0}); }

void sendPlanned() {
  if (s->planned) send(*std::exchange(s->planned, {}));
}

void planRequest(const std::string& data) {
  Exchange exchange{.type = PACKETTYPE::PT_Totalpacket, .data = data};
  exchange.idempotencyKey = idempotencyKeyOf(exchange);
  s->planned = std::move(exchange);
  saveUnsent();
}

void SendGetGameData() { SendPacket(PACKETTYPE::PT_GET_GAMEDATA, "", false); }
void SendGetUserData() { SendPacket(PACKETTYPE::PT_GET_USERDATA, "0", false); }
void markAccountOutdated() { isAccountOutdated = true; }

void ignorePendingAnswers() {
  for (Exchange& exchange : std::exchange(s->running, {})) abandoned->push_back(std::move(exchange.request));
  indicator.hide();
}

void SendPacketLoginServer(PACKETTYPE type, const std::string& data) {
  Exchange exchange{type, data.empty() ? "0" : data, true};
  if (!isSignInPending(exchange)) send(std::move(exchange));
}

void SendServerlog(const std::string& log) { SendPacket(PACKETTYPE::PT_ServerLog, log, false); }
void SendServerlog(const std::string& type, const std::string& log, const std::string& deviceid) {
  if (regionServer().empty()) return;  // no server is known yet
  SendPacketLoginServer(PACKETTYPE::PT_ServerLog, type + "*" + log + (deviceid.empty() ? "" : "*" + deviceid));
}

void sendTrace(const std::string& step) { SendServerlog("Usertrace", step, platform::deviceId()); }

void SetOnReceivePacket(PACKETTYPE type, std::function<void()> call) { s->onReceive[type] = std::move(call); }

void SetIndicator(bool show) {
  s->indicatorCount = std::max(0, s->indicatorCount + (show ? 1 : -1));
  if (show && !indicator) indicator = ProcessButton::GetPrefabs("GlobalItem/Indicator");
  if (show) indicator.toFront();
  indicator.show(s->indicatorCount > 0);
}

bool isErrorOpen() { return bool(popup); }

void SendServerTCP(const std::string& command, int channel) {
  const Ref<CentralManager> manager = GameManager::instance;
  if (!manager) return;
  KzConnector& connection = manager->connector(channel);
  using enum ProcessButton::UI_STATE;
  constexpr std::array localBattles{battle_single, battle_totalwar, battle_randomtotalwar};
  if (channel == KzNetworkHelper::battle && std::ranges::count(localBattles, ProcessButton::curUIState)) return;
  tcpPacketTime = Clock::steady();
  connection.SendMsg(wire::commandFrame({.user = FileManager::id,
                                         .version = wire::version,
                                         .clientVersion = ClientVersion::PackageVersion,
                                         .text = command,
                                         .authKey = authKey}));
}

}  // namespace NetworkManager
