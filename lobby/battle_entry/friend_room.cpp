#include "friend_room.h"

#include "battle/base/battle_manager.h"
#include "engine/format.h"
#include "engine/platform.h"
#include "engine/text_input.h"
#include "entry.h"
#include "lobby/shell/clipboard.h"
#include "matchmaking.h"
#include "net/messages.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/screens.h"
#include "ui/windows.h"
#include "wire/requests.h"
#include "wire/society.h"

namespace ProcessButton {
namespace {

using Command = Totalpacket_type_battle;

void reopenRoomChoice() { onclickWithFriendPvPEnter(selectedMakeRoomType); }

void cancelFriendMatch() {
  sendMatchRequest(Command::pt_FriendMatchCancel, std::to_string(FriendMatchingRoomNum));
  reopenRoomChoice();
}

// Clears the input once an error message appears: the number was wrong, and the player will type another one.
Routine clearAfterMessage(Ref<TextInput> input) {
  co_await Until([] { return bool(messageBoxpopup); });
  input->set("");
}

void openJoin(int type) {
  openWindow(FriendMatchingObj, entryWindow("JoinRoom", type), cancelFriendMatch);
  const auto input = FriendMatchingObj.find("Input").get<TextInput>();
  onClick(FriendMatchingObj.find("BtnCopy"), [input] { input->set(platform::clipboardText()); });
  onClick(FriendMatchingObj.find("Withfriend"), [input] {
    if (!readInt(input->value())) return SimpleMessageBox("UI_Room_JoinDesc");
    sendMatchRequest(Command::pt_JoinFriendRoom, input->value());
    input->start(clearAfterMessage(input));
  });
}

// Marks the next battle as one between friends, which earns nothing.
void setFriendMatch(const GameManager::Message&) {
  if (!inBattle()) BattleManager::isFriendMatch = true;
}
const GameManager::MessagesAtOnce messages{{GameManager::BT_battle::setFriendMatch, setFriendMatch}};

}  // namespace

void onclickWithFriendPvPEnter(int type) {
  selectedMakeRoomType = type;
  FriendMatchingRoomNum = 0;
  openWindow(BattleSelectPopup, entryWindow("WihtFriend", type),
             [type] { type == Fight::duel ? leaveEntry() : reopenEntry(type); });
  BattleSelectPopup.show("ForFun", type == Fight::duel);
  onClick(BattleSelectPopup.find("Makeroom"),
          [type] { sendMatchRequest(Command::pt_CreateFriendRoom, std::to_string(type)); });
  onClick(BattleSelectPopup.find("join"), [type] {
    destroyobj(BattleSelectPopup, true);
    openJoin(type);
  });
}

void onclickWithFriendMakeRoom_Ack(std::string_view roomID) {
  FriendMatchingRoomNum = parseInt(roomID);
  destroy(BattleSelectPopup);
  openWindow(FriendMatchingObj, entryWindow("MakeRoom", selectedMakeRoomType), cancelFriendMatch,
             {"BtnClose", "Withfriend"});
  FriendMatchingObj.find("Input").get<TextInput>()->set(roomID);
  onClick(FriendMatchingObj.find("BtnCopy"), CopyText, std::string(roomID));
  onClick(FriendMatchingObj.find("FriendInvite/Bg"), sendtotalpacket, Totalpacket_type::processSociety,
          wire::SocietyRequest::invitableFriends);
}

}  // namespace ProcessButton
