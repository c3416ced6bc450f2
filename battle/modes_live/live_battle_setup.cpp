// When a room opens, both players send their decks and bonuses to the battle server, which passes them on to both machines.
#include "battle/frame/board_profile.h"
#include "battle/modes_live/live_battle.h"
#include "net/central_manager.h"
#include "net/message_values.h"
#include "ui/requests.h"
#include "wire/requests.h"

using GameManager::BT_battle, GameManager::Message;
using wire::Totalpacket_type, wire::Totalpacket_type_battle;

std::string LiveBattle::ownSetUp(std::string_view roomData, std::string_view peer) {
  wire::SetUp mine = BoardProfile::ofAccount();
  mine.room = roomData;
  if (!peer.empty()) mine.combatPower = peer;  // a returning player sends the other player's id in this field
  return record::write(mine, '|');
}

void LiveBattle::receiveSetUp(const Message& message) {
  BoardProfile profile = BoardProfile::ofPeer(message.extra3);
  profile.nickname = message.data;
  profile.trophy = message.extra;
  profile.castle = message.extra2;
  player& side = *GetPlayer(message.user);
  if (side.userid.empty()) side.userid = message.user;
  applyProfile(side, profile);
  onSetUpReceived(side);
}

namespace {

void roomUID(const Message& message) {
  const MessageValues values(message.data);
  const int mode = values.number(1);
  if (mode != Fight::duel && mode != Fight::coop) return;
  using enum Totalpacket_type_battle;
  ProcessButton::SendServerTCP(mode == Fight::duel ? EnterPVPRoom : EnterMultiRoom, LiveBattle::ownSetUp(values.text(0)));
}

template <int mode>
void settingdiceinfo(const Message& message) {
  if (const auto battle = LiveBattle::running(mode)) battle->receiveSetUp(message);
}

// Tells the game server where this battle is, so that the player can return after a lost connection.
template <int mode>
void setRoomInfo(const Message& message) {
  const auto battle = LiveBattle::running(mode);
  if (!battle) return;
  const MessageValues values(message.data, '#');
  battle->roomID = values.text(1);
  battle->roomType = values.number(2);
  std::string& info = GameManager::tempBattleInfo;
  info = formatText("{0}#{1}#{2}#{3}#{4}", battle->my_player_me->userid, battle->my_player_you->userid, values.text(0),
                    battle->roomID, battle->roomType);
  ProcessButton::sendInBackground(Totalpacket_type::SetBattleInfo, info, mode);
  GameManager::setUserState(mode);
}

const GameManager::Messages messages{{BT_battle::roomUID, roomUID},
                                     {BT_battle::settingdiceinfoPVP, settingdiceinfo<Fight::duel>},
                                     {BT_battle::settingdiceinfoMulti, settingdiceinfo<Fight::coop>},
                                     {BT_battle::setRoomInfoPvP, setRoomInfo<Fight::duel>},
                                     {BT_battle::setRoomInfoMulti, setRoomInfo<Fight::coop>}};

}  // namespace
