#include "badges.h"

#include "core/util.h"
#include "engine/format.h"
#include "engine/preferences.h"
#include "lobby.h"
#include "lobby/collection/dice_badges.h"
#include "net/answers.h"
#include "net/central_manager.h"
#include "ui/loaders.h"
#include "ui/requests.h"

namespace ProcessButton {
namespace {

using GameManager::Record;

PerRun<std::map<RedDot, int>> counts;

struct Sign {
  std::string_view path;  // below "base"; its "Label", where it has one, shows the number
  std::vector<RedDot> of;
};

const std::vector<Sign>& signs() {
  using enum RedDot;
  static const std::vector<Sign> all{
      {"DiceLobbyMenu/BtnStoreOff/Notice", {store}},
      {"DiceLobbyMenu/Event/Notice", {event}},
      {"Scroll/Grid/DiceLobby(Clone)/LobbyMenu/TopButton/Quest/Notice", {quest}},
      {"Scroll/Grid/DiceLobby(Clone)/LobbyMenu/Friend/New", {friendRequest}},
      {"DiceLobbyProfile/WorldMap/Notice", {post, notice, friendInvitation, inventory, worldMap}},
      {"DiceLobbyProfile/MenuList/Grid/BtnMail/Notice", {post}},
      {"DiceLobbyProfile/MenuList/Grid/BtnNotice/Notice", {notice}},
      {"DiceLobbyProfile/MenuList/Grid/BtnWorldmap/Notice", {worldMap}},
      {"DiceLobbyProfile/MenuList/Grid/BtnFriend/Notice", {friendRequest}},
      {"DiceLobbyProfile/MenuList/Grid/BtnFriendInvite/Notice", {friendInvitation}},
      {"DiceLobbyProfile/MenuList/Grid/BtnInventory/Notice", {inventory}}};
  return all;
}

void draw(const Sign& sign) {
  const Node dot = uiRoot().find("base").findOptional(sign.path);
  int sum = 0;
  for (const RedDot which : sign.of) sum += badge(which);
  dot.show(sum > 0);
  if (const Node label = dot.findOptional("Label")) label.text(std::to_string(sum));
}

// Of some the server only says that there is something.
void UpdateReddot(const Record& record) {
  const int count = record.extra.empty() ? 0 : parseInt(record.extra);
  setBadge(RedDot(parseInt(record.key)), std::max(count, int(parseInt(record.data) == 1)));
}

// A notice is new in each of its versions.
void NoticeDot(const Record& record) {
  int unread = 0;
  for (const auto notice : split(record.data, '&')) {
    const auto fields = split(notice, '#');
    unread += fields.size() > 1 && preferences::getText("NoticeSee" + std::string(fields[0]), "0") != fields[1];
  }
  setBadge(RedDot::notice, unread);
}

const GameManager::Records records{{wire::BT_::UpdateReddot, UpdateReddot}, {wire::BT_::NoticeDot, NoticeDot}};

void ask(Node) {
  drawBadges();
  sendpackettext(PACKETTYPE::PT_ReddotLobbyCheck, std::to_string(GetLevelUpDiceCount()));
}
const LobbyPage lobbyPageBadges{UI_STATE::lobby, {.opened = ask}};

}  // namespace

int badge(RedDot which) {
  const auto found = counts->find(which);
  return found == counts->end() ? 0 : found->second;
}

void setBadge(RedDot which, int count) {
  (*counts)[which] = count;
  for (const Sign& sign : signs())
    if (std::ranges::count(sign.of, which)) draw(sign);
}

void drawBadges() {
  for (const Sign& sign : signs()) draw(sign);
}

void ResetInventoryRedDot() { setBadge(RedDot::inventory, int(GameManager::session->newGoodsDatas.size())); }

}  // namespace ProcessButton
