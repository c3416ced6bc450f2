#include "battle/base/mode.h"
#include "core/playerinfo.h"
#include "core/skin_data.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "entry.h"
#include "entry_deck.h"
#include "friend_room.h"
#include "lobby/social/chat_games.h"
#include "lobby/tutorial/lobby_tutorial.h"
#include "matchmaking.h"
#include "net/answers.h"
#include "net/kz_connector.h"
#include "net/messages.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/screens.h"
#include "ui/windows.h"
#include "wire/chat.h"
#include "wire/society.h"

namespace ProcessButton {
namespace {

using KzNetworkHelper::chat, KzNetworkHelper::match;
using Command = Totalpacket_type_battle;
using wire::RoomInvitation;

// dice: kind@skin for each die, such as "12@0&31@3".
void showDeck(Node deck, std::string_view dice) {
  int slot = 0;
  for (const auto die : split(dice, '&')) {
    const auto fields = split(die, '@');
    if (die.empty() || slot == 5) continue;
    showDie(deck.find(formatText("Sprite ({0})", slot++)), parseInt(fields[0]),
            fields.size() > 1 ? readInt(fields[1]).value_or(0) : 0);
  }
}

void send(Command command, const std::string& value, int channel) {
  connect(channel);
  DelaySendServerTCP(command, value, channel, 0);
}

PerLogin<std::string> invitedRoom;            // room of the open invitation; empty once the friend has withdrawn it
PerLogin<bool> isAccepted;                    // the player has accepted the invitation and waits for the battle
PerLogin<std::set<std::string>> closedRooms;  // rooms closed before their invitation could be shown

// Refuses the invitation when its window closes for any reason, so that the friend doesn't wait in vain.
Routine refuseWhenClosed(Action refuse) {
  co_await Until([] { return !SocietyInvitePoPUpObj; });
  if (isAccepted && isMatchFound()) co_return;  // the battle with the friend begins
  if (!invitedRoom->empty()) refuse();
  if (!isAccepted) co_return;
  sendMatchRequest(Command::pt_FriendMatchCancel, "0");  // stops waiting for a friend who is away
  leaveChatGame();                                       // the player's own chat battle, given up for the friend's
  co_await Until([] { return !messageBoxpopup; });       // the message that the battle can't take place
  if (!FriendMatchingObj) co_return;
  destroy(FriendMatchingObj);  // the player's own room, given up for the friend's
  onclickWithFriendPvPEnter(selectedMakeRoomType);
}

void show(const RoomInvitation& invitation, Action refuse) {
  openWindow(SocietyInvitePoPUpObj, "DiceFriend/DiceGameInvite", {}, {"BtnClose", "NoEnter/BtnNoEnter"});
  invitedRoom = invitation.room;
  isAccepted = false;
  uiRoot().get<UIManager>()->start(refuseWhenClosed(refuse));
  const Node popup = SocietyInvitePoPUpObj;
  popup.text("FriendDeck/UserInfo/id", invitation.name);
  popup.sprite("FriendDeck/UserInfo/Class", Util::medalOf(invitation.grade));
  popup.text("ConditionTxt", TextManager::GetString("PB_TEXT_GAMEINVITE" + std::to_string(invitation.battle)));
  showDeck(popup.find("FriendDeck/Deck"), invitation.deck);
  ShowMyDice_Friend(playerinfo::currentDeckPage());
  for (int page = 1; page <= 3; ++page)
    onClick(popup.find("PlayerDeck/MyDeck/DeckPage/" + std::to_string(page)), ChangeDeck_Friend, page);
  onClick(popup.find("Enter/BtnEnter"), [room = invitation.room] {
    if (!CheckHiddenHero()) return;
    isAccepted = true;
    connect(match);
    sendMatchRequest(Command::pt_JoinFriendRoom, room);
  });
}

bool isShowingResult() { return inBattle() && BattleMode::current && BattleMode::current->resultobj; }

// Waits while the player opens a box, answers a question, takes a lesson or reads a battle's result.
Routine showWhenFree(RoomInvitation invitation, Action refuse) {
  closedRooms->erase(invitation.room);
  co_await Until([] { return !isLessonOpen() && !isShowingResult(); });
  if (closedRooms->contains(invitation.room) || (SocietyInvitePoPUpObj && *invitedRoom == invitation.room)) co_return;
  if (SocietyInvitePoPUpObj || inBattle()) co_return refuse();
  show(invitation, refuse);
}

void queueInvitation(const RoomInvitation& invitation, const Action& refuse) {
  uiRoot().get<UIManager>()->start(showWhenFree(invitation, refuse));
}

}  // namespace

void DelayShowSocietyGamePopUp(std::string_view Data) {
  const auto invitation = record::read<RoomInvitation>(Data, '#');
  if (!readInt(invitation.room)) return;
  queueInvitation(invitation, [inviter = invitation.id] { send(Command::pt_RejectFriendinvite, inviter, chat); });
}

void showChatInvitation(std::string_view line, bool isAllowed) {
  using Field = wire::ChatLine::Field;
  const auto fields = GameManager::parts(line, '#', Field::over + 1);
  const std::string room(fields[Field::room]);
  if (fields[Field::over] == "1") {
    closedRooms->insert(room);
    if (SocietyInvitePoPUpObj && *invitedRoom == room) {
      invitedRoom = "";
      destroy(SocietyInvitePoPUpObj);
      SimpleMessageBox("PB_TEXT_GAMEINVITEOVER");
    }
    return;
  }
  const auto refuse = [room] { send(Command::pt_RejectFriendRoom, room, match); };
  const int battle = parseInt(fields[Field::game]);
  if (!isAllowed || lacksTicket(battle)) return refuse();
  queueInvitation({std::string(fields[Field::sender]), formatText("{0}/{1}%", fields[Field::name], fields[Field::critical]),
                   parseLong(fields[Field::grade]), std::string(fields[Field::content]), room, battle},
                  refuse);
}

}  // namespace ProcessButton
