#include "badges.h"

#include "engine/format.h"
#include "engine/preferences.h"
#include "engine/state.h"
#include "engine/widget.h"
#include "lobby.h"
#include "lobby/collection/dice_badges.h"
#include "lobby_buttons.h"
#include "net/answers.h"
#include "ui/loaders.h"
#include "ui/requests.h"

namespace ProcessButton {
namespace {

using GameManager::Record;

PerLogin<std::map<RedDot, int>> counts;

void draw(const RedDotSign& sign) {
  const Node dot = uiRoot().find("base").findOptional(sign.path);
  showCount(dot, badge(sign.which));
}

// For some badges, the server sends only that there is something new, not how much.
void UpdateReddot(const Record& record) {
  const int count = record.extra.empty() ? 0 : parseInt(record.extra);
  setBadge(RedDot(parseInt(record.key)), std::max(count, int(parseInt(record.data) == 1)));
}

// Each new version of a notice counts as unread.
void NoticeDot(const Record& record) {
  int unread = 0;
  for (const auto notice : split(record.data, '&')) {
    const auto fields = split(notice, '#');
    unread += fields.size() > 1 && preferences::getText("NoticeSee" + std::string(fields[0]), "0") != fields[1];
  }
  setBadge(RedDot::notice, unread);
}

const GameManager::Records records{{wire::BT_::UpdateReddot, UpdateReddot}, {wire::BT_::NoticeDot, NoticeDot}};

void opened(Node) {
  drawBadges();
  askForBadges();
}
const LobbyPage lobbyPageBadges{UI_STATE::lobby, {.opened = opened}};

}  // namespace

int badge(RedDot which) {
  const auto found = counts->find(which);
  return found == counts->end() ? 0 : found->second;
}

void setBadge(RedDot which, int count) {
  (*counts)[which] = count;
  for (const RedDotSign& sign : RedDotSigns::all())
    if (sign.which == which) draw(sign);
  drawLobbyButtons();
}

void showCount(Node dot, int count) {
  dot.show(count > 0);
  const Node number = dot.findOptional("Label");
  if (!number) return;
  number.text(std::to_string(count));
  constexpr float padding = 9;
  const auto background = dot.get<Widget>();
  background->resize({std::max(number.get<Widget>()->size().x + 2 * padding, background->size().y), background->size().y});
}

void drawBadges() {
  for (const RedDotSign& sign : RedDotSigns::all()) draw(sign);
}

void askForBadges() { sendpackettext(PACKETTYPE::PT_ReddotLobbyCheck, std::to_string(GetLevelUpDiceCount())); }

}  // namespace ProcessButton
