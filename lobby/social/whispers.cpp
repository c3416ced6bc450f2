#include "whispers.h"

#include "chat_lines.h"
#include "core/game_data.h"
#include "core/signed_in.h"
#include "core/util.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/preferences.h"
#include "friends.h"
#include "lobby/shell/lobby.h"
#include "net/answers.h"
#include "net/central_manager.h"
#include "net/messages.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "wire/requests.h"
#include "wire/society.h"

namespace ProcessButton {
namespace {

using Command = Totalpacket_type_battle;

// Friends with unread whispers, and the lines themselves. Both are stored on the device.
std::string unreadKey() { return FileManager::perAccount("ChatDot"); }
std::string linesKey() { return FileManager::perAccount("ChatUnread"); }
std::vector<std::string> unreadFriends() {
  const std::string ids = preferences::getText(unreadKey());
  const auto waiting = record::list(ids, '#');
  return {waiting.begin(), waiting.end()};
}
bool hasUnread(std::string_view id) { return std::ranges::count(unreadFriends(), id) > 0; }
void setUnread(const std::string& id, bool on) {
  std::vector<std::string> ids = unreadFriends();
  std::erase(ids, id);
  if (on) ids.push_back(id);
  preferences::set(unreadKey(), join(ids, '#') + (ids.empty() ? "" : "#"));
  preferences::set(linesKey(), join(ids, '@', [](const std::string& waiting) {
                     return waiting + "`" + join(chatState->lines[waiting], '*');
                   }));
}

void storeWhisper(const std::string& friendId, std::string_view line) {
  const int limit = readInt(GameDataManager::cell(GameDataManager::systemDataTemplateID_::SocietyMax, 2)).value_or(0);
  if (!storeLine(friendId, line)) return;
  auto& lines = chatState->lines[friendId];
  const auto timeOf = [](const std::string& said) { return split(std::string_view(said), '#')[wire::ChatLine::time]; };
  std::ranges::stable_sort(lines, {}, timeOf);  // lines come from two servers, sometimes out of order
  if (lines.size() > size_t(limit < 1 ? 20 : limit)) lines.erase(lines.begin());
  if (ChatObj && chatState->current == friendId) {
    drawLines(false);
    return playNewestEmoticon(true);
  }
  setUnread(friendId, true);
  updateWhisperFriends();
}

// Whispers that no server has confirmed yet.
// They are sent again after a reconnect, because a connection that seems open may be dead.
std::string unconfirmedKey() { return FileManager::perAccount("ChatUnanswered"); }
std::vector<std::string> unconfirmed() {
  const std::string stored = preferences::getText(unconfirmedKey());
  const auto whispers = record::list(stored, '\n');
  return {whispers.begin(), whispers.end()};
}
void setUnconfirmed(const std::vector<std::string>& whispers) { preferences::set(unconfirmedKey(), join(whispers, '\n')); }

void send(const std::string& whisper) {
  if (isConnected(KzNetworkHelper::chat)) SendServerTCP(Command::pt_SendFriendChat, whisper, KzNetworkHelper::chat);
}
const bool repeats = (GameManager::onChatOpened.add([] { std::ranges::for_each(unconfirmed(), send); }), true);

void removeConfirmed(std::string_view friendId, std::string_view line) {
  auto whispers = unconfirmed();
  const std::string start = formatText("{0}|{1}", friendId, line);
  std::erase_if(whispers, [&](const std::string& whisper) { return whisper.starts_with(start); });
  setUnconfirmed(whispers);
}

void processSociety(const GameManager::Reply&) {
  using GameManager::requestValue;
  if (requestValue(1) == toText(wire::SocietyRequest::whisper)) removeConfirmed(requestValue(2), requestValue(3));
}
const GameManager::Replies replies{{Totalpacket_type::processSociety, processSociety}};

using GameManager::Message;

void heardFriendChat(const Message& message) { removeConfirmed(message.user, message.data); }

// The friend is offline: asks the game server to store the line.
void sendFriendChatWebServer(const Message& message) {
  sendInBackground(PACKETTYPE::PT_Totalpacket, dataOf(Totalpacket_type::processSociety, wire::SocietyRequest::whisper,
                                                      message.user, message.data, message.extra));
}

// Tells the server that a whisper is saved on this device. Until then, the server sends it again with each connection.
void acknowledge(const std::string& whisper) {
  if (preferences::saveQuickly() && isConnected(KzNetworkHelper::chat))
    SendServerTCP(Command::pt_HeardFriendChat, whisper, KzNetworkHelper::chat);
}

void receive(const Message& message) {
  storeWhisper(std::string(message.user), message.data);
  drawWhisperDots();
  acknowledge(formatText("{0}`{1}", message.user, message.data));
}

const GameManager::MessagesAtOnce messages{{wire::BT_battle::sendFriendChat, receive},
                                           {wire::BT_battle::sendFriendChatWebServer, sendFriendChatWebServer},
                                           {wire::BT_battle::heardFriendChat, heardFriendChat}};

}  // namespace

void sendWhisper(const std::string& friendId, const std::string& line, const std::string& notice) {
  auto whispers = unconfirmed();
  whispers.push_back(friendId + "|" + line + (notice.empty() ? "" : "|" + notice));
  setUnconfirmed(whispers);
  send(whispers.back());
}

void openWhispers(const std::string& friendId) {
  chatState->current = friendId;
  if (!friendId.empty()) setUnread(friendId, false);
  drawWhisperDots();
  updateWhisperFriends();
  drawLines(true);
  playNewestEmoticon(false);
}

void updateWhisperFriends() {
  if (!ChatObj || chatState->tab != ChatTab::friends) return;
  const Node list = ChatObj.find("FriendChat/FriendListScroll/Grid");
  clear(list);
  for (const auto& [id, contact] : sortedFriends()) {
    const Node item = GetPrefabsBase("DiceFriend/FriendName_Item", list);
    item.text("id", contact.name);
    item.sprite("Class", Util::medalOf(contact.grade));
    item.show("Selected", id == chatState->current);
    item.show("Connecting", contact.state != GameManager::Friend::away);
    item.show("Reddot", hasUnread(id));
    onClick(item, [id] { openWhispers(id); });
  }
  list.get<Grid>()->reposition();
  ChatObj.show("FriendChat/None", list.childCount() == 0);
}

void drawWhisperDots() {
  const bool waiting = !unreadFriends().empty();
  if (ChatObj) ChatObj.show("Whisper/Reddot", waiting && chatState->tab != ChatTab::friends);
  if (SocietyObj)
    for (const Node row : SocietyObj.find("Scroll1/Grid").children()) row.show("Chat/Reddot", hasUnread(row.name()));
  if (const Node page = lobbyPage(UI_STATE::lobby)) page.show("LobbyMenu/Chat2/RedDot", waiting);
}

void addWhispers(std::string_view stored) {
  for (const auto entry : record::list(stored, '@')) {
    const size_t end = entry.find('`');  // lines may contain more backquotes
    if (end == entry.npos) continue;
    for (const auto line : record::list(entry.substr(end + 1), '*')) storeWhisper(std::string(entry.substr(0, end)), line);
  }
  drawWhisperDots();
}

void restoreWhispers() { addWhispers(preferences::getText(linesKey())); }

void forgetFormerFriends() {
  for (const std::string& id : unreadFriends())
    if (!GameManager::friendDict->contains(id)) setUnread(id, false);
  drawWhisperDots();
  if (ChatObj && chatState->tab == ChatTab::friends && !GameManager::friendDict->contains(chatState->current))
    openWhispers("");
}

}  // namespace ProcessButton
