#include "chat.h"

#include "battle/frame/emoticons.h"
#include "chat_games.h"
#include "chat_lines.h"
#include "core/forbidden_words.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/signed_in.h"
#include "core/text_lookups.h"
#include "engine/clock.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/state.h"
#include "engine/text_input.h"
#include "friends.h"
#include "lobby/battle_entry/entry.h"
#include "lobby/battle_entry/friend_room.h"
#include "lobby/shell/lobby.h"
#include "lobby/shell/status_bar.h"
#include "net/account_load.h"
#include "net/answers.h"
#include "net/central_manager.h"
#include "net/kz_connector.h"
#include "net/messages.h"
#include "net/server_clock.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/windows.h"
#include "whispers.h"
#include "wire/rate_limit.h"
#include "wire/text.h"

using GameManager::Message, GameManager::Record;
using playerinfo::Data_int, playerinfo::Data_string;
using playerinfo::ST_characterdata_int, playerinfo::ST_characterdata_string;
using TextManager::GetString;

namespace ProcessButton {
namespace {

using KzNetworkHelper::chat;
using Command = Totalpacket_type_battle;

PerLogin<std::map<LineKind, int64_t>> nextSendTime;  // when the next emoticon or deck may be sent

const bool closes = (onUnsent.add([] { destroy(ChatObj); }), true);

// Sending

std::string makeLine(LineKind kind, const std::string& content) {
  return formatText("{0}#{1}#{2}#{3}#{4}#{5}", kind, Data_int[ST_characterdata_int::grade],
                    Data_string[ST_characterdata_string::nickname], playerinfo::GetTotalCriticalDamage(), content,
                    formatDate(GameManager::GetDatetimeNow()));
}

// Lines sent to a room that hasn't shown them yet. They are sent again after a reconnect, because a connection that seems
// open may be dead. They expire after a while, because some never appear, such as those in a room that the player has left.
struct SentLine {
  std::string line;
  int64_t sentAt;
};
PerLogin<std::vector<SentLine>> unconfirmed;

void removeConfirmed(std::string_view line) {
  using Field = wire::ChatLine::Field;
  const auto fields = split(line, '#');
  if (fields.at(Field::sender) != FileManager::id) return;
  const std::string end = formatText("#{0}#{1}", fields.at(Field::content), fields.at(Field::time));
  std::erase_if(*unconfirmed, [&](const SentLine& sent) { return sent.line.find(end) != std::string::npos; });
}

void sendLine(LineKind kind, const std::string& content) {
  const std::string& name = Data_string[ST_characterdata_string::nickname];
  const std::string line = makeLine(kind, content);
  const bool isWhisper = chatState->tab == ChatTab::friends;
  const char* prefixKey = isWhisper                          ? "PB_TEXT_CHATWHISPER"
                          : chatState->tab == ChatTab::guild ? "PB_TEXT_CHATGUILD"
                                                             : "PB_TEXT_CHATALL";
  const std::string notice = kind == LineKind::text ? GetString(prefixKey) + name + " : " + content
                                                    : "";  // shown in lobbies, or on the friend's device
  if (isWhisper) {
    const std::string ownLine = FileManager::id + "#" + line;
    storeLine(chatState->current, ownLine);
    drawLines(true);
    playNewestEmoticon(true);
    return sendWhisper(chatState->current, ownLine, notice);
  }
  if (kind == LineKind::text && chatState->tab == ChatTab::everybody)
    sendInBackground(Totalpacket_type::SetlobbyChat, notice);
  const std::string packet = chatState->current + "|" + line + (notice.empty() ? "" : "||" + notice);
  if (isConnected(chat)) unconfirmed->push_back({packet, Clock::deviceDate()});
  DelaySendServerTCP(Command::pt_SendChat, packet, chat, 0);
}

// True if the rate limit allows another line. Whispers aren't limited.
bool isWithinRateLimit() {
  static PerLogin<wire::RateLimit> rateLimit;
  const bool allowed = chatState->tab == ChatTab::friends || rateLimit->allows(Clock::steady());
  if (!allowed) SimpleMessageBox("PB_TEXT_CHATCOOL");
  return allowed;
}

bool hasRecipient() {
  if (chatState->current.empty()) SimpleMessageBox("PB_TEXT_SELECTFRIENDFIRST");
  return !chatState->current.empty();
}

void SendChat() {
  if (!hasRecipient()) return;
  OnButtonClickSoundPlay();
  const auto input = ChatObj.find("Input/Input").get<TextInput>();
  const std::string line = TextManager::ReplaceToData(input->value());
  if (wire::isBlank(line) || !isWithinRateLimit()) return;
  input->set("");
  if (Util::CheckForbidenWord(TextManager::DataReplace(line)))
    return MessageBox(GetString("GM_BELL"), GetString("PB_TEXT_UNFITWORD"));
  sendLine(LineKind::text, line);
}

// Counts down on the button until the next emoticon or deck may be sent.
void showCooldown(LineKind kind) {
  const bool isEmoticon = kind == LineKind::emoticon;
  const auto label = ChatObj.find(isEmoticon ? "Input/Emozi/BtnEmoticon" : "DeckShare/BtnShareDeck").get<Label>();
  label->repeat("pause", 0, 1, [=] {
    const int64_t left = (*nextSendTime)[kind] - Clock::steady();
    const std::string name = GetString(isEmoticon ? "UI_Chat_BtnEmoticon" : "UI_Chat_BtnShareDeck");
    label.node().text(left > 0 ? std::to_string((left + secondMs - 1) / secondMs) : name);
    if (left <= 0) label->cancel("pause");
  });
}

void sendWithCooldown(LineKind kind, const std::string& content) {
  if (!hasRecipient()) return;
  if (Clock::steady() < (*nextSendTime)[kind]) return SimpleMessageBox("PB_TEXT_CHATCOOL");
  if (!isWithinRateLimit()) return;
  if (kind == LineKind::deck) OnButtonClickSoundPlay();  // emoticons play a sound of their own
  sendLine(kind, content);
  const int cooldown = GameDataManager::number(GameDataManager::systemDataTemplateID_::BanPenalty, 6);
  (*nextSendTime)[kind] = Clock::steady() + cooldown * secondMs;
  showCooldown(kind);
}

std::string currentDeck() {
  std::string dice;
  for (int place = 0; place < 5; ++place)
    if (const std::string kind = playerinfo::GetInventoryDice(playerinfo::deckDie(place), playerinfo::ST_Inventory_Dice::id);
        !kind.empty())
      addItem(dice, '&', kind);
  return dice;
}
void ShareDice() { sendWithCooldown(LineKind::deck, currentDeck()); }

// Muting and reporting other players

void mute(const std::string& player) {
  chatState->muted.insert(player);
  // The server sends the room's lines again, and those of muted players are skipped.
  DelaySendServerTCP(Command::pt_UpdateChat, chatState->current, chat, 0);
}

void report(const std::string& player, int reason, const std::string& message) {
  sendtotalpacket(Totalpacket_type::ChatReport, player, reason, message);
  mute(player);
}

// The window

// Withdraws the player's offer of a battle whenever the window closes: nobody would be there to play it.
Routine leaveWhenClosed() {
  co_await Until([] { return !ChatObj; });
  leaveChatGame();
  chatState->current.clear();
}

void openChat() {
  openWindow(ChatObj, "Dice/Chat");
  uiRoot().get<UIManager>()->start(leaveWhenClosed());
  chatState->muted.clear();  // players stay muted until the window is opened again
  onClick(ChatObj.find("severchat"), [] { OpenChatRequest(ChatTab::everybody); });
  onClick(ChatObj.find("guildchat"), [] { OpenChatRequest(ChatTab::guild); });
  onClick(ChatObj.find("Whisper"), [] { OpenChatRequest(ChatTab::friends); });
  ChatObj.show("guildchat", Data_int[ST_characterdata_int::guildindex] > 0);
  const auto input = ChatObj.find("Input/Input").get<TextInput>();
  input->onSubmit = [input] {
    SendChat();
    input->focus();  // for the next line
  };
  input->onChange = [input] { ChatObj.text("Input/Input/length", formatText("{0}/{1}", input->length(), input->limit)); };
  onSilentClick(ChatObj.find("Input/Sprite"), SendChat);
  onSilentClick(ChatObj.find("DeckShare"), ShareDice);
  onClick(ChatObj.find("GoDown/Btn"), [] { drawLines(true); });
  for (const LineKind kind : {LineKind::emoticon, LineKind::deck}) showCooldown(kind);
  const Node panel = ChatObj.find("Input/Emozi/EmoticonContent1");
  onClick(ChatObj.find("Input/Emozi"), [panel] { panel.show(!panel.shown()); });
  int number = 0;
  for (const Node picture : panel.find("Grid").children()) {
    drawEmoticon(picture, ++number);
    onSilentClick(picture, [panel, number] {
      panel.show(Clock::steady() < (*nextSendTime)[LineKind::emoticon]);  // stays open if the player has to wait
      sendWithCooldown(LineKind::emoticon, std::to_string(number));
    });
  }
}

// Opens the room that the game server has sent. The key "0" stands for whispers.
void EnterChatRoom(const Record& record) {
  SoundManager::Play(SoundType::Button14);
  if (!ChatObj) openChat();
  const bool isWhisper = record.key == "0";
  chatState->tab = isWhisper ? ChatTab::friends : record.key == "1" ? ChatTab::everybody : ChatTab::guild;
  for (const auto& [tab, button] : {std::pair(ChatTab::everybody, "severchat"), std::pair(ChatTab::guild, "guildchat"),
                                    std::pair(ChatTab::friends, "Whisper")})
    ChatObj.show(std::string(button) + "/ButtonBackOff", chatState->tab != tab);
  ChatObj.show("FriendChat", isWhisper);
  ChatObj.show("Scroll", !isWhisper);
  ChatObj.show("Input/Emozi/EmoticonContent1", false);
  if (!record.data.empty()) ChatObj.text("guildchat/Name", record.data);
  bindChatGames(chatState->tab == ChatTab::guild);
  drawWhisperDots();
  updateFriendNames(record.extra);
  if (isWhisper) return openWhispers(record.extra2);
  chatState->current = record.key;
  drawLines(true);
  connect(chat);
  DelaySendServerTCP(Command::pt_EnterChatRoom, record.key + "|1", chat, 0);
}

// Joins the guild's chat room when the player joins a guild, and closes the chat when the player is no longer a member.
void followGuild(const Record& record) {
  static PerLogin<int64_t> joined;
  if (parseInt(record.key) != int(ST_characterdata_int::guildindex)) return;
  const int64_t guild = parseLong(record.data);
  if (std::exchange(*joined, guild) != guild && guild > 0)
    DelaySendServerTCP(Command::pt_JoinChatRoom, std::to_string(-100 * guild) + "|1", chat, 0);
  if (guild < 1 && ChatObj && chatState->tab == ChatTab::guild) destroy(ChatObj);
}

const GameManager::Records records{{wire::BT_::EnterChatRoom, EnterChatRoom}, {wire::BT_::characterdata_int, followGuild}};

// From the chat server

// Translates the room's name in a line like "[All] Mira : hello", which comes in the sender's language.
std::string translateRoomName(std::string_view line) {
  for (const char* room : {"PB_TEXT_CHATALL", "PB_TEXT_CHATGUILD"})
    for (const std::string& name : TextManager::inAllLanguages(room))
      if (line.starts_with(name)) return GetString(room) + std::string(line.substr(name.size()));
  return std::string(line);
}

void loadLobbyChat(std::string_view text) {
  const auto lines = split(text, '&');
  const bool hasTwo = lines.size() > 1 && !lines[1].empty();
  if (hasTwo) lobbyChat->front() = translateRoomName(lines[0]);
  lobbyChat->back() = translateRoomName(lines[hasTwo ? 1 : 0]);
}
const GameManager::AccountParts parts{{GameManager::AccountPart::chatLines, loadLobbyChat}};

PerLogin<bool> isReplaying;  // true while the server sends a room's earlier lines again

void ChatData(const Message& message) {
  if (message.data == "LobbyChat") {
    *lobbyChat = {lobbyChat->back(), translateRoomName(message.extra)};
    return GameManager::UpdateUserInfo();
  }
  const std::string room(message.user);
  if (message.data == "clearList") chatState->lines.erase(room);
  if (message.data == "clear") *isReplaying = true;
  if (message.data.empty()) {
    const bool repeated = std::exchange(*isReplaying, false);
    if (room != chatState->current) return;
    drawLines(false);
    return playNewestEmoticon(!repeated);
  }
  const bool isMuted = chatState->muted.contains(std::string(split(message.data, '#')[0]));
  if (!isMuted && storeLine(room, message.data)) removeConfirmed(message.data);  // false for commands, which aren't lines
}

const GameManager::Messages messages{{wire::BT_battle::ChatData, ChatData}};

void rejoinRoom() {
  constexpr int64_t maxAge = 300 * secondMs;
  std::erase_if(*unconfirmed, [](const SentLine& sent) { return Clock::deviceDate() > sent.sentAt + maxAge; });
  for (const SentLine& sent : *unconfirmed) SendServerTCP(Command::pt_SendChat, sent.line, chat);
  if (ChatObj && chatState->tab != ChatTab::friends)
    SendServerTCP(Command::pt_EnterChatRoom, chatState->current + "|1", chat);
}
const bool rejoins = (GameManager::onChatOpened.add(rejoinRoom), true);

void built(Node page) {
  onClick(page.find("LobbyMenu/Chat2"), [] { OpenChatRequest(ChatTab::everybody); });
  drawWhisperDots();
}
const LobbyPage button{UI_STATE::lobby, {.built = built}};

}  // namespace

void onClickChatUser(Node line, Node emblem, std::string player, std::string message) {
  static Window popup{Lasts::page};
  constexpr float below = 0.1f, lowest = -0.5f;  // keeps the menu on the screen
  const Action unmark = [line] { line.show("SelectOther", false); };
  openWindow(popup, "Dice/Chat2_Item", unmark, {"Back"});
  popup.placeWorld({emblem.world().x, std::max(emblem.world().y - below, lowest)});
  popup.text("SelectOther/BtnCooperate/Label (2)", coopTickets());
  line.show("SelectOther");
  const auto bind = [unmark](const char* button, Action action) {
    onClick(popup.find(button), [unmark, action] {
      destroy(popup);
      unmark();
      action();
    });
  };
  bind("SelectOther/BtnBattle", [player] { onclickChatMakeRoom(Fight::duel, player); });
  bind("SelectOther/BtnCooperate", [player] { onclickChatMakeRoom(Fight::coop, player); });
  bind("SelectOther/BtnBan", [player] { mute(player); });
  onClick(popup.find("SelectOther/BtnReport"), [] {
    popup.show("SelectOther", false);
    popup.show("whenReport");
  });
  int reason = 0;
  for (const char* button : {"whenReport/BtnBanAd", "whenReport/BtnNoManner", "whenReport/BtnBad", "whenReport/BtnTooMuch"})
    bind(button, [player, message, which = reason++] { report(player, which, message); });
}

void OpenChatRequest(ChatTab tab, const std::string& id) { sendtotalpacket(Totalpacket_type::EnterChatRoom, tab, id); }

void ShareChatGame(const std::string& partnerID) {
  const std::string line = makeLine(LineKind::invitation, currentDeck()) +
                           formatText("#{0}#{1}#0", *selectedMakeRoomType, *FriendMatchingRoomNum);
  DelaySendServerTCP(Command::pt_SendChat, chatState->current + "|" + line + (partnerID.empty() ? "" : "|" + partnerID),
                     chat, 0);
}

}  // namespace ProcessButton
