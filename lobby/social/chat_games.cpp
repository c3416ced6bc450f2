#include "chat_games.h"

#include "chat_lines.h"
#include "core/playerinfo.h"
#include "core/signed_in.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/tween.h"
#include "lobby/battle_entry/entry.h"
#include "lobby/battle_entry/friend_room.h"
#include "lobby/battle_entry/matchmaking.h"
#include "net/kz_connector.h"
#include "net/messages.h"
#include "ui/click_binding.h"
#include "ui/message_box.h"
#include "ui/requests.h"

using GameManager::Message;
using playerinfo::Data_int, playerinfo::ST_characterdata_int;
using TextManager::GetString;

namespace ProcessButton {
namespace {

using KzNetworkHelper::chat, KzNetworkHelper::match;
using Command = Totalpacket_type_battle;

PerLogin<int> ChatSelectedRoomType;   // kind of battle that the player offers; 0: none
PerLogin<bool> inviteChatGame{true};  // true if others may invite the player

void send(Command command, const std::string& values) {
  connect(match);
  sendMatchRequest(command, values);
}

void stopOffering() {
  ChatSelectedRoomType = 0;
  if (!ChatObj) return;
  ChatObj.show("Waiting", false);
  drawLines(false);  // shows the battles of others again
}

void OpenChatGamePopup() {
  static Window ChatGameObj{Lasts::page};
  SoundManager::Play(SoundType::Button14);
  openWindow(ChatGameObj, "DicePopUp/ChatBattlePopUp");
  const Node content = ChatGameObj.find("ContentObject");
  content.text("Cooperate/Yes/Label", GetString("PB_TEXT_MAKEROOM") + "\n" + coopTickets());
  for (const auto& [button, type] : {std::pair("PVP/Yes", Fight::duel), std::pair("Cooperate/Yes", Fight::coop)})
    onClick(content.find(button), [type] {
      if (!lacksTicket(type)) destroy(ChatGameObj);
      onclickChatMakeRoom(type);
    });
}

void SetInviteMode() {
  inviteChatGame = !inviteChatGame;
  ChatObj.show("Allow/NotAllow", !inviteChatGame);
}

// message.user: 1 the player's offer has ended, 2 somebody has accepted it, 3 the match server has closed the room. This
// version's server never closes one.
void UpdateChat(const Message& message) {
  if (message.user == "1" && message.data == FileManager::id)
    DelaySendServerTCP(Command::pt_EndChatGameRoom, chatState->current + "|" + std::to_string(FriendMatchingRoomNum), chat,
                       0);
  if (message.user == "2" && message.extra == std::to_string(FriendMatchingRoomNum)) stopOffering();
  if (message.user == "3") cancelChatMakeRoom("1");
}

void receiveInvitation(const Message& message) {
  const std::string sender(split(message.data, '#')[0]);
  showChatInvitation(message.data, inviteChatGame && !chatState->muted.contains(sender));
}

const GameManager::Messages messages{{wire::BT_battle::UpdateChat, UpdateChat},
                                     {wire::BT_battle::SendChatBattle, receiveInvitation}};

}  // namespace

void bindChatGames(bool guild) {
  ChatObj.show("CreateGame", guild);
  ChatObj.show("Allow/NotAllow", !inviteChatGame);
  onSilentClick(ChatObj.find("CreateGame"), OpenChatGamePopup);
  onClick(ChatObj.find("Allow"), SetInviteMode);
  onClick(ChatObj.find("Waiting/cancel"), cancelChatMakeRoom, "");
}

std::string coopTickets() {
  return formatText("({0}/{1})", Data_int[ST_characterdata_int::coop_enter], playerinfo::maxCoopTickets());
}

bool isPreparingChatGame() { return ChatSelectedRoomType > 0; }

void onclickChatMakeRoom(int roomtype, const std::string& partner) {
  if (ChatObj.shown("Waiting")) return MessageBox_TextKey("GM_BELL", "PB_TEXT_ALREADYMATCHING");
  if (lacksTicket(roomtype)) return MessageBox_TextKey("GM_BELL", "PB_TEXT_NOENTERCOUNT");
  if (isPreparingChatGame())  // the last request got no reply: the connection may be dead
    for (const int channel : {chat, match}) connections.reopen(channel);
  ChatSelectedRoomType = selectedMakeRoomType = roomtype;
  send(Command::pt_CreateFriendRoom_Chat, std::to_string(roomtype) + (partner.empty() ? "" : "|" + partner));
}

void showChatGame(std::string_view room, const std::string& partner) {
  FriendMatchingRoomNum = parseInt(room);
  // The player has closed the chat or withdrawn the offer.
  if (!ChatObj || !isPreparingChatGame()) return cancelChatMakeRoom("");
  const bool coop = ChatSelectedRoomType == Fight::coop;
  const Node waiting = ChatObj.find("Waiting");
  waiting.text("Battle", GetString(coop ? "GM_TEXT_COOP" : "GM_TEXT_PVP"));
  waiting.sprite("IconBattle", coop ? "IconCoop" : "icon_battle");
  waiting.show();
  restartTweens(waiting);
  drawLines(false);  // hides the battles of others
  ShareChatGame(partner);
}

bool refuseChatGame() {
  if (!isPreparingChatGame()) return false;
  stopOffering();
  MessageBox_TextKey("GM_BELL", "GM_TEXT_REJECT");
  return true;
}

void cancelChatMakeRoom(const std::string& NoUpdate) {
  stopOffering();
  send(Command::pt_FriendMatchCancel_Chat, std::to_string(FriendMatchingRoomNum) + "|" + NoUpdate);
}

void leaveChatGame() {
  if (isPreparingChatGame()) cancelChatMakeRoom("");
}

void EnterChatMadeRoom(std::string battleRoomID) { send(Command::pt_JoinFriendRoom, battleRoomID); }

}  // namespace ProcessButton
