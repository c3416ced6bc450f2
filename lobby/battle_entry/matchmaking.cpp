#include "matchmaking.h"

#include "battle/modes_live/reconnect.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/component.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/random.h"
#include "engine/state.h"
#include "entry.h"
#include "friend_room.h"
#include "net/answers.h"
#include "net/central_manager.h"
#include "net/messages.h"
#include "ui/back_key.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/screens.h"

using namespace GameDataManager;
using playerinfo::Data_int;
using TextManager::GetString;

namespace ProcessButton {
namespace {

using KzNetworkHelper::battle, KzNetworkHelper::chat, KzNetworkHelper::match;
using Battle = Totalpacket_type_battle;

struct Ping {
  bool answered = false;
  int sent = 0;  // seconds after the search began
};
PerLogin<Ping> ping;

PerLogin<bool> isAwaitingFriend;  // the player waits in a room for a battle with a friend

void pongMatch(const GameManager::Message&) {
  (*GameManager::pingcount)[match] = 0;
  ping->answered = true;
}
const GameManager::MessagesAtOnce messages{{GameManager::BT_battle::pongMatch, pongMatch}};

// A battle was found but did not begin. The reply says whether the game server knows of one.
void checkReconnect(const GameManager::Reply& reply) {
  if (inBattle() || reply.text(3) == "0") return;  // it has begun, or the other player is still on their way
  for (const Window* window : {&Matchingobj, &FriendMatchingObj, &BattleSelectPopup}) destroy(*window);
  if (!reply.success) return MessageBox_TextKey("GM_BELL", "TCP_TEXT_NOCONNECT");
  GameManager::tempBattleInfo = reply.text(3);
  ShowReconnectMessageBox("", false, true);
}
const GameManager::Replies replies{{Totalpacket_type::checkReconnect, checkReconnect}};

const bool registered = (onUnsent.add([] { destroy(Matchingobj); }), true);

std::string playerStats() {
  using enum playerinfo::ST_characterdata_int;
  return formatText("{0}|{1}|{2}|{3}", Data_int[grade], Data_int[highCombatPower], Data_int[highTrophy],
                    Data_int[PVP_WinStreak]);
}

// The window of a search. Its timers and routines end when it closes.
class Search : public Component {
 public:
  int type = Fight::duel;
  bool isRequested = false, isAnswered = false;  // was the match server asked, and has it answered?
  bool found = false;

  void begin(int entryType);
  void sendRequest();
  void setExpectedTime(int seconds);

 private:
  Routine countSeconds();
  bool isServerDown();
  void showTimes();
  void showTip(int tip);
  void startTipTimer();  // shows another tip every few seconds
  void switchTip(int offset);

  static int tipCount() { return number(systemDataTemplateID_::dailyFAQCount, 2); }

  int expected_ = 20, elapsed_ = 0;  // seconds
  int tip_ = 1;
};

void Search::begin(int entryType) {
  type = entryType;
  showTip(tip_ = visualRandom.range(1, tipCount() + 1));
  startTipTimer();
  onClick(node().find("Tip/TipArrow1"), [this] { switchTip(1); });
  onClick(node().find("Tip/TipArrow2"), [this] { switchTip(-1); });
  start(countSeconds());
}

void Search::sendRequest() {
  isRequested = true;
  sendMatchRequest(type == Fight::duel ? Battle::MatchReq : Battle::MatchMultiReq, playerStats());
}

void Search::setExpectedTime(int seconds) {
  expected_ = seconds;
  showTimes();
}

Routine Search::countSeconds() {
  constexpr int retryInterval = 12;  // seconds without news before the game asks the servers again
  constexpr int noticeDelay = 3;     // seconds before the window says that it waits for the other player
  for (int waited = 0;;) {
    showTimes();
    co_await RealSeconds(1);
    if (found) {
      if (++waited == noticeDelay) node().text("MatchingTxt", GetString("BM_TEXT_WAITENEMY"));
      if (waited % retryInterval == 0) sendtotalpacket(Totalpacket_type::checkReconnect);
      continue;
    }
    if (isServerDown()) {
      connections.reopen(match);
      enterAIBattle(type);
      co_return;
    }
    if (++elapsed_ % retryInterval != 0 || !isRequested || !isConnected(match)) continue;
    connections.reopen(match);  // the answer may have been lost with a dead connection
    sendRequest();
  }
}

// True if the match server is disconnected or doesn't answer a ping. Always false in the first seconds of a search.
bool Search::isServerDown() {
  constexpr int gracePeriod = 20, pingInterval = 5;
  if (elapsed_ < gracePeriod - 2) ping->answered = true;
  if (elapsed_ <= gracePeriod) return false;
  if (elapsed_ % pingInterval == 0 && elapsed_ != ping->sent && ping->answered) {
    DelaySendServerTCP(Battle::pt_PingCheckMatch, "", match, 0);
    *ping = {.sent = elapsed_};
  }
  return !isConnected(match) || (!ping->answered && elapsed_ > ping->sent + pingInterval);
}

void Search::showTimes() {
  const auto clock = [](const char* key, int seconds) { return formatText(GetString(key), formatSpan(seconds * secondMs)); };
  node().text("Matching1", clock("PB_TEXT_MATCHINGTIME", expected_));
  node().text("Matching2", clock("PB_TEXT_MATCHINGTIME2", elapsed_));
}

void Search::showTip(int tip) { node().find("Tip/TipText").get<Label>()->setKey("UI_TipMessage_" + std::to_string(tip)); }

void Search::startTipTimer() {
  const float seconds = float(number(systemDataTemplateID_::dailyFAQCount, 3));
  cancel("tip");
  repeat("tip", seconds, seconds, [this] { showTip(visualRandom.range(1, tipCount() + 1)); });
}

void Search::switchTip(int offset) {
  tip_ = (tip_ - 1 + offset + tipCount()) % tipCount() + 1;
  showTip(tip_);
  startTipTimer();
}

const char* cancelButton(int type) { return type == Fight::duel ? "Cancle" : "MatchCancel"; }

void cancelSearch(int type) {
  destroyobj(Matchingobj, true);
  sendMatchRequest(Battle::MatchCancel, "");
  if (isConnected(battle)) SendServerTCP(Battle::pt_Logout, "", battle);
  if (type == Fight::duel) leaveEntry();
  else reopenEntry(type);
}

Ref<Search> openSearch(int type) {
  destroy(Matchingobj);
  Matchingobj = GetPrefabs(entryWindow("Matching", type));
  for (const char* button : {"BtnClose", cancelButton(type)}) onClick(Matchingobj.find(button), cancelSearch, type);
  BackKeyManager::SetBackKeyAction(Matchingobj.find("BtnClose"));
  const auto search = Matchingobj.add<Search>();
  search->begin(type);
  return search;
}

// True if the next duel is against the computer. The table can demand this for each class: for all but every n-th duel, and
// after a number of defeats in a row.
bool isAgainstComputer() {
  using C = AI_MatchingBalance_;
  using enum playerinfo::ST_characterdata_int;
  const int row = int(Data_int[grade]), interval = number(C::AI_MatchItv, row), losses = number(C::LoseStreakCount, row);
  return (interval > 0 && (Data_int[PvPCount] + 1) % interval != 0) || (losses > 0 && Data_int[PVP_LoseStreak] >= losses);
}

}  // namespace

void sendMatchRequest(Battle what, const std::string& values) {
  using enum Battle;
  isAwaitingFriend = what == pt_CreateFriendRoom || what == pt_CreateFriendRoom_Chat || what == pt_JoinFriendRoom;
  DelaySendServerTCP(what, values, match, 0);
}

void onclickWithFriendMatching(int type) {
  const auto search = openSearch(type);
  if (type == Fight::duel && isAgainstComputer()) {
    search->setExpectedTime(5);
    return search->after("computer", 3, [] { enterAIBattle(Fight::duel); });
  }
  search->sendRequest();
}

bool isSearching(int type) {
  const auto search = Matchingobj.get<Search>();
  return search && search->type == type;
}

void onclickWithFriendMatching_Ack(int type, std::string_view time) {
  if (!isSearching(type)) return;  // the player has cancelled
  const int seconds = readInt(time).value_or(0) / 1000;
  const auto search = Matchingobj.get<Search>();
  search->isAnswered = true;
  search->setExpectedTime(time.empty() || time == "0" ? 20 : seconds < 1 ? visualRandom.range(3, 6) : seconds);
}

bool isAwaitingBattle(int type) {
  const auto search = Matchingobj.get<Search>();
  return isAwaitingFriend || (search && (search->found || (search->isAnswered && search->type == type)));
}

// A player who is searching asks again. If the battle belongs to that search after all, the server offers it once more.
void declineBattle(int type) {
  const auto search = Matchingobj.get<Search>();
  const bool hasRequested = search && search->isRequested;
  if (!hasRequested || search->type != type) sendMatchRequest(Battle::MatchCancel, "");
  if (hasRequested) search->sendRequest();
}

void FriendMatchingPopup(int type) {
  isShowReconnectMessage = false;
  if (!Matchingobj.get<Search>()) openSearch(type)->setExpectedTime(5);
  Matchingobj.show(cancelButton(Matchingobj.get<Search>()->type), false);
  Matchingobj.text("MatchingTxt", GetString("UI_Matching_ing"));
}

void showMatchFound(int type) {
  DestroymessageBoxpopup();  // the message that the other player is away
  for (const Window* window : {&BattleSelectPopup, &FriendMatchingObj, &SocietyInvitePoPUpObj}) destroy(*window);
  FriendMatchingPopup(type);
  const auto search = Matchingobj.get<Search>();
  search->found = true;
  search->cancel("computer");
}

bool isMatchFound() {
  const auto search = Matchingobj.get<Search>();
  return search && search->found;
}

void enterAIBattle(int type) {
  GameManager::setUserState(type);
  ChangeUI(type == Fight::duel ? UI_STATE::battle_single : UI_STATE::battle_coop_ai);
  destroy(Matchingobj);
}

}  // namespace ProcessButton
