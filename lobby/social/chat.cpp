#include "chat.h"
#include "battle/frame/emoticons.h"

#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/clock.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/preferences.h"
#include "engine/state.h"
#include "engine/text_input.h"
#include "friends.h"
#include "lobby/battle_entry/entry.h"
#include "lobby/battle_entry/friend_room.h"
#include "lobby/shell/lobby.h"
#include "lobby/shell/status_bar.h"
#include "net/answers.h"
#include "net/central_manager.h"
#include "net/messages.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/scroll_list.h"
#include "ui/windows.h"

using GameManager::Message, GameManager::Record;
using playerinfo::Data_int, playerinfo::Data_string;
using playerinfo::ST_characterdata_int, playerinfo::ST_characterdata_string;
using TextManager::GetString;

namespace ProcessButton {
namespace {

using KzNetworkHelper::chat, KzNetworkHelper::match;
using Command = Totalpacket_type_battle;

enum Kind { text, deck, invitation, emoticon };  // of a line

struct Talks {
  std::map<std::string, std::vector<std::string>> lines;  // by room, or by friend
  std::string open;                                       // the one that is shown
  ChatTab tab = ChatTab::everybody;
  int64_t free = 0;             // when the next picture or deck may be shown
  std::set<std::string> muted;  // players
};
PerLogin<Talks> s;

const bool closes = (onUnsent.add([] { destroy(ChatObj); }), true);

// Friends whose whispers wait, over restarts.
std::string unreadKey() { return "ChatDot" + FileManager::id; }
std::string unread() { return preferences::getText(unreadKey()); }
void setUnread(const std::string& id, bool on) {
  std::string ids = unread();
  const size_t at = ids.find(id + "#");
  if (on == (at != std::string::npos)) return;
  on ? ids += id + "#" : ids.erase(at, id.size() + 1);
  preferences::set(unreadKey(), ids);
}

void drawDots() {
  const bool waiting = !unread().empty();
  if (ChatObj) ChatObj.show("Whisper/Reddot", waiting);
  if (const Node page = lobbyPage(UI_STATE::lobby)) page.show("LobbyMenu/Chat2/RedDot", waiting);
}

// Lines: sender#kind#class#name#critical damage#content#time

std::string ageText(std::string_view time) {
  const int64_t age = GameManager::GetDatetimeNow() - readDate(time).value_or(0);
  for (const auto& [unit, key] : {std::pair(dayMs, "PB_TEXT_DAYSAGO"), std::pair(hourMs, "PB_TEXT_HOURSAGO"),
                                  std::pair(minuteMs, "PB_TEXT_MINUTESAGO")})
    if (age >= unit) return std::to_string(age / unit) + GetString(key);
  return GetString("GM_TEXT_RIGHTNOW");
}

void onClickChatUser(const std::string& player, const std::string& name, const std::string& said);

void drawLine(Node item, int index) {
  const auto fields = split(s->lines[s->open].at(size_t(index)), '#');
  const bool own = fields[0] == FileManager::id;
  item.show("NormalBg", own);
  item.show("OtherNormalBg", !own);
  const Node line = item.find(own ? "NormalBg" : "OtherNormalBg"), dice = line.find("Grid");
  const int kind = parseInt(fields[1]);
  line.text("Id", fields[3]);
  line.sprite("EmblemBG", Util::medalOf(fields[2]));
  line.text("hour", ageText(fields[6]));
  line.text("Label", kind == text ? TextManager::DataReplace(fields[5]) : "");
  if (!own && s->tab != ChatTab::friends)
    onClick(line.find("EmblemBG"), [player = std::string(fields[0]), name = std::string(fields[3]),
                                    said = std::string(fields[5])] { onClickChatUser(player, name, said); });
  line.show("Emoticon", kind == emoticon);
  if (kind == emoticon)
    GameManager::SetSpriteAndNameForReactionReward({goodsType::emoticon, parseInt(fields[5])},
                                                   {.Obj = line.find("Emoticon")});
  dice.show(kind == deck);
  const auto kinds = split(fields[5], '&');
  const auto places = dice.children();
  for (size_t i = 0; i < places.size() && kind == deck; ++i) {
    places[i].show(i < kinds.size() && !kinds[i].empty());
    if (places[i].shown())
      GameManager::SetSpriteAndNameForReactionReward({goodsType::dice, parseInt(kinds[i])}, {.Obj = places[i]});
  }
}

// The newest line stays in view unless the player has scrolled away from it.
void drawLines(bool toEnd) {
  if (!ChatObj) return;
  const Node pane = ChatObj.find(s->tab == ChatTab::friends ? "FriendChat/FriendChatScroll" : "Scroll");
  const auto view = pane.get<ScrollView>();
  const auto list = pane.find("Grid").get<ScrollWrapper>();
  const int count = int(s->lines[s->open].size());
  toEnd |= view->room().y < 1 || view->share() > 0.7f;
  list->onItemRefresh = drawLine;
  if (toEnd) list->SpawnNewList("Dice/Chat_item", count, 1);
  else list->Resize(count);
  ChatObj.show("GoDown", !toEnd);
}

bool store(const std::string& where, std::string_view line) {
  const auto fields = split(line, '#');
  auto& lines = s->lines[where];
  if (fields.size() < 7 || fields[1] == std::to_string(invitation) || std::ranges::count(lines, line)) return false;
  if (s->muted.contains(std::string(fields[0]))) return false;
  lines.emplace_back(line);
  return true;
}

// The friends above their whispers

void openWhispers(const std::string& friendId) {
  s->open = friendId;
  if (!friendId.empty()) setUnread(friendId, false);
  drawDots();
  updateWhisperFriends();
  drawLines(true);
}

void whispered(const std::string& friendId, std::string_view line) {
  const size_t most = size_t(std::max(GameDataManager::number(GameDataManager::systemDataTemplateID_::SocietyMax, 2), 1));
  if (!store(friendId, line)) return;
  auto& lines = s->lines[friendId];
  if (lines.size() > most) lines.erase(lines.begin());
  if (ChatObj && s->open == friendId) return drawLines(false);
  setUnread(friendId, true);
  updateWhisperFriends();
}

// Sending

std::string lineOf(Kind kind, const std::string& content) {
  return formatText("{0}#{1}#{2}#{3}#{4}#{5}", kind, Data_int[ST_characterdata_int::grade],
                    Data_string[ST_characterdata_string::nickname], playerinfo::GetTotalCriticalDamage(), content,
                    formatDate(GameManager::GetDatetimeNow()));
}

void say(Kind kind, const std::string& content) {
  if (s->open.empty()) return SimpleMessageBox("PB_TEXT_SELECTFRIENDFIRST");
  const std::string& name = Data_string[ST_characterdata_string::nickname];
  const std::string line = lineOf(kind, content);
  const bool whispers = s->tab == ChatTab::friends;
  const char* who = whispers ? "PB_TEXT_CHATWHISPER" : s->tab == ChatTab::guild ? "PB_TEXT_CHATGUILD" : "PB_TEXT_CHATALL";
  const std::string notice =
      kind == text ? GetString(who) + name + " : " + content : "";  // for lobbies, or the friend's device
  if (whispers) {
    const std::string own = FileManager::id + "#" + line;
    store(s->open, own);
    drawLines(true);
    return DelaySendServerTCP(Command::pt_SendFriendChat, s->open + "|" + own + (notice.empty() ? "" : "|" + notice), chat,
                              0);
  }
  if (kind == text && s->tab == ChatTab::everybody) sendInBackground(Totalpacket_type::SetlobbyChat, notice);
  DelaySendServerTCP(Command::pt_SendChat, s->open + "|" + line + (notice.empty() ? "" : "||" + notice), chat, 0);
}

void SendChat() {
  OnButtonClickSoundPlay();
  const auto input = ChatObj.find("Input/Input").get<TextInput>();
  const std::string line = input->value();
  input->set("");
  if (line.empty()) return;
  if (Util::CheckForbidenWord(line)) return MessageBox(false, GetString("GM_BELL"), GetString("PB_TEXT_UNFITWORD"));
  say(text, TextManager::ReplaceToData(line));
}

void sayAfterPause(Kind kind, const std::string& content) {
  if (Clock::device() < s->free) return SimpleMessageBox("PB_TEXT_CHATCOOL");
  s->free = Clock::device() + GameDataManager::number(GameDataManager::systemDataTemplateID_::BanPenalty, 6) * secondMs;
  say(kind, content);
}

std::string currentDeck() {
  std::string dice;
  for (int place = 0; place < 5; ++place)
    if (const std::string kind = playerinfo::GetInventoryDice(playerinfo::deckDie(place), playerinfo::ST_Inventory_Dice::id);
        !kind.empty())
      addItem(dice, '&', kind);
  return dice;
}
void ShareDice() { sayAfterPause(deck, currentDeck()); }

// Other players: invited, muted, reported

void readAgain() {
  s->lines.erase(s->open);
  DelaySendServerTCP(Command::pt_UpdateChat, s->open, chat, 0);
}

void challenge(const std::string& player, int type) {
  if (type == cooperation && Data_int[ST_characterdata_int::coop_enter] < 1)
    return MessageBox_TextKey(false, "GM_BELL", "PB_TEXT_NOENTERCOUNT");
  selectedMakeRoomType = type;
  connect(match);
  DelaySendServerTCP(Command::pt_CreateFriendRoom_Chat, std::to_string(type) + "|" + player, match, 0);
}

void mute(const std::string& player, bool on) {
  on ? void(s->muted.insert(player)) : void(s->muted.erase(player));
  readAgain();
}

void report(const std::string& player, int reason, const std::string& said) {
  sendtotalpacket(Totalpacket_type::ChatReport, player, reason, said);
  mute(player, true);
}

// The window

void onClickChatUser(const std::string& player, const std::string& name, const std::string& said) {
  static Window popup{Until::page};
  OnButtonClickSoundPlay();
  openWindow(popup, "Dice/Chat2_Item");
  popup.text("Name", name);
  const auto bind = [](const char* button, Action action) {
    onClick(popup.find(button), [action] {
      destroy(popup);
      action();
    });
  };
  bind("SelectOther/BtnBattle", [player] { challenge(player, duel); });
  bind("SelectOther/BtnCooperate", [player] { challenge(player, cooperation); });
  bind("SelectOther/BtnBan", [player] { mute(player, true); });
  onClick(popup.find("SelectOther/BtnReport"), [] {
    popup.show("SelectOther", false);
    popup.show("whenReport");
  });
  int reason = 0;
  for (const char* button : {"whenReport/BtnBanAd", "whenReport/BtnNoManner", "whenReport/BtnBad", "whenReport/BtnTooMuch"})
    bind(button, [player, said, which = reason++] { report(player, which, said); });
}

void openChat() {
  openWindow(ChatObj, "Dice/Chat", [] { s->open.clear(); });
  s->muted.clear();  // only as long as the window is open
  onClick(ChatObj.find("severchat"), [] { OpenChatRequest(ChatTab::everybody); });
  onClick(ChatObj.find("guildchat"), [] { OpenChatRequest(ChatTab::guild); });
  onClick(ChatObj.find("Whisper"), [] { OpenChatRequest(ChatTab::friends); });
  ChatObj.show("guildchat", Data_int[ST_characterdata_int::guildindex] > 0);
  const auto input = ChatObj.find("Input/Input").get<TextInput>();
  input->onSubmit = SendChat;
  input->onChange = [input] { ChatObj.text("Input/Input/length", formatText("{0}/{1}", input->length(), input->limit)); };
  onClick(ChatObj.find("Input/Sprite"), SendChat);
  onClick(ChatObj.find("DeckShare"), ShareDice);
  onClick(ChatObj.find("GoDown/Btn"), [] { drawLines(true); });
  const Node panel = ChatObj.find("Input/Emozi/EmoticonContent1");
  onClick(ChatObj.find("Input/Emozi"), [panel] { panel.show(!panel.shown()); });
  int number = 0;
  for (const Node picture : panel.find("Grid").children()) {
    const std::string id = std::to_string(++number);
    picture.show(ownsEmoticon(number));
    GameManager::SetSpriteAndNameForReactionReward({goodsType::emoticon, parseInt(id)}, {.Obj = picture});
    onClick(picture, [panel, id] {
      panel.hide();
      sayAfterPause(emoticon, id);
    });
  }
}

// The game server's answer: the room, or "0" and the friends.
void EnterChatRoom(const Record& record) {
  if (!ChatObj) openChat();
  const bool whispers = record.key == "0";
  s->tab = whispers ? ChatTab::friends : record.key == "1" ? ChatTab::everybody : ChatTab::guild;
  for (const auto& [tab, button] : {std::pair(ChatTab::everybody, "severchat"), std::pair(ChatTab::guild, "guildchat"),
                                    std::pair(ChatTab::friends, "Whisper")})
    ChatObj.show(std::string(button) + "/ButtonBackOff", s->tab != tab);
  ChatObj.show("FriendChat", whispers);
  ChatObj.show("Scroll", !whispers);
  ChatObj.show("Input/Emozi/EmoticonContent1", false);
  drawDots();
  learnNames(record.extra);
  if (whispers) return openWhispers(record.extra2);
  s->open = record.key;
  drawLines(true);
  connect(chat);
  DelaySendServerTCP(Command::pt_EnterChatRoom, record.key + "|1", chat, 0);
}
const GameManager::Records records{{wire::BT_::EnterChatRoom, EnterChatRoom}};

// From the chat server

void ChatData(const Message& message) {
  if (message.data == "LobbyChat") {
    auto& session = *GameManager::session;
    session.LastChat = std::exchange(session.LastChat2, std::string(message.extra));
    return GameManager::UpdateUserInfo();
  }
  const std::string room(message.user);
  if (message.data == "clearList") s->lines.erase(room);
  if (message.data.empty() && room == s->open) drawLines(false);
  store(room, message.data);  // commands are no lines
}

void sendFriendChat(const Message& message) {
  whispered(std::string(message.user), message.data);
  drawDots();
}

// The friend isn't here: the game server keeps the line.
void sendFriendChatWebServer(const Message& message) {
  sendtotalpacket(Totalpacket_type::processSociety, "8", message.user, message.data, message.extra);
}

void SendChatBattle(const Message& message) {
  showChatInvitation(message.data, !s->muted.contains(std::string(split(message.data, '#')[0])));
}

const GameManager::Messages messages{{wire::BT_battle::ChatData, ChatData},
                                     {wire::BT_battle::SendChatBattle, SendChatBattle},
                                     {wire::BT_battle::sendFriendChat, sendFriendChat},
                                     {wire::BT_battle::sendFriendChatWebServer, sendFriendChatWebServer}};

void built(Node page) {
  onClick(page.find("LobbyMenu/Chat2"), [] { OpenChatRequest(ChatTab::everybody); });
  drawDots();
}
const LobbyPage button{UI_STATE::lobby, {.built = built}};

}  // namespace

void OpenChatRequest(ChatTab tab, const std::string& id) { sendtotalpacket(Totalpacket_type::EnterChatRoom, tab, id); }

void ShareChatGame(const std::string& partnerID) {
  const std::string line =
      lineOf(invitation, currentDeck()) + formatText("#{0}#{1}#0", *selectedMakeRoomType, *FriendMatchingRoomNum);
  DelaySendServerTCP(Command::pt_SendChat, "1|" + line + "|" + partnerID, chat, 0);
}

void updateWhisperFriends() {
  if (!ChatObj || s->tab != ChatTab::friends) return;
  const Node list = ChatObj.find("FriendChat/FriendListScroll/Grid");
  clear(list);
  for (const auto& [id, one] : friendsInOrder()) {
    const Node item = GetPrefabsBase("DiceFriend/FriendName_Item", list);
    item.text("id", one.name);
    item.sprite("Class", Util::medalOf(one.grade));
    item.show("Selected", id == s->open);
    item.show("Connecting", one.state != GameManager::Friend::away);
    item.show("Reddot", unread().find(id + "#") != std::string::npos);
    onClick(item, [id] { openWhispers(id); });
  }
  list.get<Grid>()->reposition();
  ChatObj.show("FriendChat/None", list.childCount() == 0);
}

void addWhispers(std::string_view kept) {
  for (const auto entry : split(kept, '@')) {
    const auto parts = split(entry, '`');
    if (parts.size() < 2) continue;
    for (const auto line : split(parts[1], '*')) whispered(std::string(parts[0]), line);
  }
  drawDots();
}

}  // namespace ProcessButton
