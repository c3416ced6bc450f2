#include "sale.h"

#include "core/text_manager.h"
#include "lobby/shell/countdown.h"
#include "lobby/shell/lobby.h"
#include "net/reactions.h"

namespace ProcessButton {
namespace {

const GameManager::Reactions reactions{
    {wire::ReactionType::PackageButtonEffectInLobby, [](const auto&) { hasNewOffers = true; }}};
const LobbyPage lobbyHooks{UI_STATE::lobby, {.left = [](Node) { hasNewOffers = false; }}};

}  // namespace

void showSaleEnd(Node label, int64_t end) {
  countDown(label, end, "PB_TEXT_ENDAFTERTIME", [label] { label.text(TextManager::GetString("PB_TEXT_OVERTIMEBUY")); });
}

}  // namespace ProcessButton
