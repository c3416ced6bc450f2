#include "friends.h"

#include "chat.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/signed_in.h"
#include "core/skin_data.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/state.h"
#include "engine/text_input.h"
#include "guild.h"
#include "lobby/battle_entry/entry.h"
#include "lobby/battle_entry/entry_deck.h"
#include "lobby/battle_entry/friend_room.h"
#include "lobby/shell/badges.h"
#include "lobby/shell/lobby.h"
#include "lobby/shell/lobby_buttons.h"
#include "net/answers.h"
#include "net/central_manager.h"
#include "net/kz_connector.h"
#include "net/messages.h"
#include "net/network_manager.h"
#include "ui/ask_popup.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/screens.h"
#include "ui/windows.h"
#include "whispers.h"
#include "wire/nickname.h"
#include "wire/society.h"

using GameManager::Friend, GameManager::friendDict, GameManager::Record;
using TextManager::GetString;
using wire::Person, wire::SocietyRequest;

namespace ProcessButton {
namespace {

using KzNetworkHelper::chat;
using Command = Totalpacket_type_battle;

// The list of friend requests, and the list of friends who can be invited into the player's room.
Window requests{Lasts::page}, invitations{Lasts::page};
PerLogin<std::map<std::string, const char*>> invited;  // who has been invited, with the answer as a text key

void sendRequest(SocietyRequest request, const std::string& value = "", const std::string& value2 = "") {
  sendtotalpacket(Totalpacket_type::processSociety, request, value, value2);
}
void sendCommand(Command command, const std::string& values) { DelaySendServerTCP(command, values, chat, 0); }

std::string stateText(int state) {
  return GetString(state == Friend::away ? "UI_FriendList_Offline" : "UI_FriendList_Online_type" + std::to_string(state));
}

const Questions questions{{eAskType::DelFriend, {"GM_BELL", asks("PB_TEXT_DELFRIEND", 1), [](const auto& who) {
                                                   sendRequest(SocietyRequest::endFriendship, who[0]);
                                                 }}}};

void drawFriends() {
  if (!SocietyObj) return;
  const auto friends = sortedFriends();
  const Node list = SocietyObj.find("Scroll1/Grid");
  clear(list);
  for (const auto& [id, contact] : friends) {
    const Node row = GetPrefabsBase("Dice/Society_item", list);
    row.rename(id);
    row.text("Label", contact.name);
    row.sprite("Sprite", Util::medalOf(contact.grade));
    row.text("Label (1)", (contact.state == Friend::away ? "" : "[1D7C45]") + stateText(contact.state));
    row.show("Chat", contact.state != Friend::away);
    onClick(row.find("Chat"), [id = id] { OpenChatRequest(ChatTab::friends, id); });
    onClick(row.find("Cancel"), [who = id + "," + contact.name] { askpopup(eAskType::DelFriend, who, false, 0.2f); });
  }
  list.get<Grid>()->reposition();
  SocietyObj.text("Label", formatText(GetString("PB_TEXT_FRIENDLIST"), friends.size(),
                                      GameDataManager::number(GameDataManager::systemDataTemplateID_::SocietyMax, 1)));
  SocietyObj.show("None", friends.empty());
  drawWhisperDots();
}

// Shows on the lobby's button how many friends are online.
void drawOnline(Node page) {
  const auto onlineCount =
      std::ranges::count_if(*friendDict, [](const auto& entry) { return entry.second.state >= Friend::free; });
  const Node sign = page.find("LobbyMenu/Friend/RewardNotice");
  sign.show(!friendDict->empty());
  sign.text("Label", std::to_string(onlineCount));
}

// Windows that list people, one per row

std::vector<Person> peopleIn(std::string_view list) {
  std::vector<Person> people;
  for (const auto entry : split(list, '*'))
    if (const auto person = record::read<Person>(entry, '#'); !person.name.empty()) people.push_back(person);
  return people;
}

Node prepareList(Window& window, const char* title) {
  if (!window) openWindow(window, "DiceFriend/FriendGameInvite");
  window.text("TitleText", GetString(title));
  const Node list = window.find("ScrollView/Grid");
  clear(list);
  return list;
}

Node addPerson(Node list, const Person& person, const char* part) {
  const Node row = GetPrefabsBase("DiceFriend/FriendGameInvite_Item", list);
  row.rename(person.id);
  row.text("UserInfo/id", person.name);
  row.sprite("UserInfo/Class", Util::medalOf(person.grade));
  row.show(part);
  return row.find(part);
}

void finishList(Window& window, Node list, const char* emptyKey) {
  list.get<Grid>()->reposition();
  window.text("None", list.childCount() == 0 ? GetString(emptyKey) : "");
}

void showRequests(std::string_view people) {
  const auto requesters = peopleIn(people);
  setBadge(RedDot::friendRequest, int(requesters.size()));
  if (!SocietyObj) return;  // the player has closed the window
  const Node list = prepareList(requests, "UI_FriendList_PopUp_WaitTitle");
  for (const Person& person : requesters) {
    const Node buttons = addPerson(list, person, "InviteWaiting");
    onClick(buttons.find("Check/Filter"), [id = person.id] { sendRequest(SocietyRequest::answer, id, "1"); });
    onClick(buttons.find("Cancel/Filter"), [id = person.id] { sendRequest(SocietyRequest::answer, id, "0"); });
  }
  finishList(requests, list, "UI_Friends_NoRequests");
}

// Inviting friends who are free into the player's room

void invite(const std::string& id) {
  using playerinfo::ST_characterdata_int, playerinfo::ST_characterdata_string;
  sendCommand(
      Command::pt_SendFriendinvite,
      id + "|" +
          record::write(
              wire::RoomInvitation{FileManager::id, playerinfo::Data_string[ST_characterdata_string::nickname],
                                   playerinfo::Data_int[ST_characterdata_int::grade], GetCurrentDeckSkinDatas("@", "&"),
                                   std::to_string(FriendMatchingRoomNum), selectedMakeRoomType},
              '#'));
}

void drawInvitations() {
  if (!invitations) return;
  const Node list = prepareList(invitations, "UI_FriendList_PopUp_InviteTitle");
  const auto friends = sortedFriends();
  for (const auto& [id, contact] : friends) {
    if (contact.state != Friend::free) continue;
    const Node button = addPerson(list, {id, contact.grade, contact.name}, "FriendInvite");
    const auto answer = invited->find(id);
    const bool isInvited = answer != invited->end();
    button.show("Bg", !isInvited);
    button.text("BtnInvite", isInvited ? GetString(answer->second) : "");
    onClick(button.find("Bg"), [id] {
      invite(id);
      (*invited)[id] = "PB_TEXT_WAITINGFRIEND";
      drawInvitations();
    });
  }
  finishList(invitations, list, friends.empty() ? "UI_Friends_None" : "UI_Friends_Nobody");
}

Routine closeAfterRoom() {
  co_await Until([] { return !FriendMatchingObj; });
  destroy(invitations);
}

void openInvitations(std::string_view people) {
  if (!FriendMatchingObj || inBattle()) return;
  updateFriendNames(people);
  invited->clear();
  prepareList(invitations, "UI_FriendList_PopUp_InviteTitle");
  uiRoot().get<UIManager>()->start(closeAfterRoom());
  drawInvitations();
}

void redraw() {
  drawFriends();
  drawInvitations();
  updateWhisperFriends();
  if (const Node page = lobbyPage(UI_STATE::lobby)) drawOnline(page);
}

// The friends window

void showNoResult(const std::string& why) {
  SocietyObj.show("SearchResult/Result1", false);
  SocietyObj.show("SearchResult/Result2");
  SocietyObj.text("SearchResult/Result2/Label", why);
}
std::string ownName() {
  return formatText(GetString("UI_Friends_Own"), playerinfo::Data_string[playerinfo::ST_characterdata_string::nickname]);
}

void search() {
  const Node input = SocietyObj.find("Input/Input");
  const std::string name(trim(input.get<TextInput>()->value()));
  // typedText() leaves out "_", which names may have.
  sendRequest(SocietyRequest::search, wire::faultOf(name) == wire::NameFault::none ? name : typedText(input));
}

void showFound(std::string_view person) {
  if (!SocietyObj) return;
  const auto found = peopleIn(person);
  if (found.empty()) return showNoResult(GetString(person));
  if (found[0].id == FileManager::id) return showNoResult(ownName());
  SocietyObj.show("SearchResult/Result1");
  SocietyObj.show("SearchResult/Result2", false);
  const Node result = SocietyObj.find("SearchResult/Result1");
  result.text("ID", found[0].name);
  result.sprite("Class", Util::medalOf(found[0].grade));
  const Node invite = result.find("Invite");
  invite.show(!friendDict->contains(found[0].id));
  onClick(invite, [invite, id = found[0].id] {
    sendRequest(SocietyRequest::ask, id);
    invite.hide();
    SocietyObj.find("Input/Input").get<TextInput>()->set("");  // for the next name
  });
}

// Messages from the servers

// The previous friend list. A new list takes over each friend's state until the chat server sends the current one.
PerLogin<OrderedMap<std::string, Friend>> previousFriends;

void storeFriend(std::string_view entry) {
  updateFriendNames(entry);
  const std::string id = record::read<Person>(entry, '#').id;
  const Friend* before = previousFriends->find(id);
  if (Friend* contact = friendDict->find(id); contact && before) contact->state = before->state;
}

void addFriendIds(std::string_view ids) {
  for (const auto id : split(ids, '#'))
    if (!id.empty()) (*friendDict)[std::string(id)];
  GameManager::watchFriends();
}

void finishFriendList() {
  GameManager::watchFriends();
  forgetFormerFriends();
  redraw();
}

void updateSociety(const Record& record) {
  using enum wire::SocietyNews;
  switch (wire::SocietyNews(parseInt(record.key))) {
    case listBegins: previousFriends = std::exchange(*friendDict, {}); return;
    case friendEntry: return storeFriend(record.data);
    case pendingRequests: return showRequests(record.data);
    case listEnds: return finishFriendList();
    case found: return showFound(record.data);
    case invitableFriends: return openInvitations(record.data);
    case invitation: return DelayShowSocietyGamePopUp(record.data);
    case deckChanged: return redrawDeck_Friend();
    case whispers: return addWhispers(record.data);
    case listChanged: return sendCommand(Command::pt_RefreshFriend, record.data);
    case friendIds: restoreWhispers(); return addFriendIds(record.extra);
    case hasNews: return sendCommand(Command::pt_UpdateLobbyReddot, record.data);
  }
}
const GameManager::Records records{{wire::BT_::updateSociety, updateSociety}};

using GameManager::Message;

void setFriendState(const Message& message) {
  const auto ids = split(message.user, '#'), states = split(message.data, '#');
  for (size_t i = 0; i < std::min(ids.size(), states.size()); ++i) {
    const std::string id(ids[i]);
    const int state = parseInt(states[i]);
    if (Friend* contact = friendDict->find(id)) contact->state = state;
    if (state != Friend::free) invited->erase(id);  // can be invited again when free
  }
  redraw();
}

void receiveInvitation(const Message& message) { DelayShowSocietyGamePopUp(message.data); }
void sendFriendinviteWebServer(const Message& message) {
  sendRequest(SocietyRequest::dropInvitation, std::string(message.user), std::string(message.data));
}
void rejectFriendinvite(const Message& message) {
  (*invited)[std::string(message.user)] = "PB_TEXT_REJECTFRIEND";
  drawInvitations();
}

void requestUpdates() {
  if (inBattle()) return;  // the lobby asks when it opens again
  sendInBackground(PACKETTYPE::PT_ReddotWorldCheck, "");
  if (requests) sendRequest(SocietyRequest::pendingRequests);
  refreshGuildCamp();
}
void refreshFriend(const Message& message) {
  message.data == "Lobby" ? requestUpdates() : sendRequest(SocietyRequest::friends);
}

// After connecting to the chat server: asks for friends, whispers and friend requests, and resets the invitations.
void refreshAfterConnect() {
  sendInBackground(Totalpacket_type::processSociety, SocietyRequest::signedIn);
  requestUpdates();
  invited->clear();
  drawInvitations();
}
const bool refreshes = (GameManager::onChatOpened.add(refreshAfterConnect), true);
const NetworkManager::MustArrive arrives{Totalpacket_type::processSociety};

const GameManager::MessagesAtOnce messages{{wire::BT_battle::setFriendState, setFriendState},
                                           {wire::BT_battle::sendFriendinvite, receiveInvitation},
                                           {wire::BT_battle::sendFriendinviteWebServer, sendFriendinviteWebServer},
                                           {wire::BT_battle::rejectFriendinvite, rejectFriendinvite},
                                           {wire::BT_battle::refreshFriend, refreshFriend}};

void built(Node page) {
  onClick(page.find("LobbyMenu/Friend"), OpenSociety);
  drawOnline(page);
}
const LobbyPage button{UI_STATE::lobby, {.built = built}};
const RedDotSigns signs{{"Scroll/Grid/DiceLobby(Clone)/LobbyMenu/Friend/New", RedDot::friendRequest},
                        {"Society(Clone)/Search/Notice", RedDot::friendRequest}};

std::vector<LobbyButton> menuEntry() {
  return {{.name = "BtnFriend",
           .icon = "IconShake",
           .text = GetString("UI_Lobby_Friend"),
           .tap = OpenSociety,
           .dot = badge(RedDot::friendRequest)}};
}
const LobbyButtons menu{{LobbyEdge::menu, 60, menuEntry}};

}  // namespace

std::vector<std::pair<std::string, Friend>> sortedFriends() {
  std::vector<std::pair<std::string, Friend>> list;
  for (const auto& [id, contact] : *friendDict)
    if (!contact.name.empty()) list.emplace_back(id, contact);
  std::ranges::stable_sort(list, std::greater(), [](const auto& entry) {
    const Friend& contact = entry.second;
    return std::pair(contact.state == Friend::free ? 100 : contact.state, contact.grade);
  });
  return list;
}

void updateFriendNames(std::string_view people) {
  for (const Person& person : peopleIn(people)) {
    Friend& contact = (*friendDict)[person.id];
    contact.name = person.name;
    contact.grade = int(person.grade);
  }
}

void OpenSociety() {
  openWindow(SocietyObj, "Dice/Society", [] { sendpacket(PACKETTYPE::PT_ReddotWorldCheck); });
  drawBadges();
  showNoResult(ownName());
  onClick(SocietyObj.find("ResetIcon"), [] { sendRequest(SocietyRequest::friends); });
  onClick(SocietyObj.find("Search/Sprite"), [] { sendRequest(SocietyRequest::pendingRequests); });
  onSilentClick(SocietyObj.find("Input/Sprite"), search);
  SocietyObj.find("Input/Input").get<TextInput>()->onSubmit = search;
  drawFriends();
  sendRequest(SocietyRequest::friends);
}

}  // namespace ProcessButton
