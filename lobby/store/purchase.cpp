#include "purchase.h"

#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "engine/platform.h"
#include "lobby/shell/lobby.h"
#include "net/answers.h"
#include "product.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"

namespace ProcessButton {
namespace {

Window sheet{Lasts::screen};

// In place of the device's own. What closes it in any other way cancels the payment.
void openSheet(const shop::Product& product, shop::Paid answer) {
  openWindow(sheet, "DiceShop/Payment", [answer] { answer(shop::Outcome::canceled); });
  sheet.text("Name", product.name);
  sheet.text("Price", product.price);
  for (const auto& [button, outcome] : {std::pair{"BtnPay", shop::Outcome::paid}, {"BtnFail", shop::Outcome::failed}})
    onClick(sheet.find(button), [answer, outcome] {
      destroy(sheet);
      answer(outcome);
    });
}

// The receipt goes to the server until it is settled, one after the other: also what was paid before the game ended.
void send() {
  const auto receipts = shop::receipts(FileManager::id);
  if (receipts.empty()) return;
  const std::string& latest = receipts.back();
  constexpr int byBilling = 3;
  sendpackettext(PACKETTYPE::PT_buyitem, formatText("{0},{1}#{2}", byBilling, split(latest, '.')[0], latest));
}

void answered(const GameManager::Reply& reply) {
  if (reply.text(2).empty()) return;  // the server has trouble: again when the lobby opens
  shop::settle(reply.text(2));
  send();
}

// Paid for, but not here yet: a second payment might find it sold out.
bool isOnItsWay(int product) {
  return std::ranges::any_of(shop::receipts(FileManager::id), [start = std::to_string(product) + "."](const auto& receipt) {
    return receipt.starts_with(start);
  });
}

const bool stands = (shop::sheet = openSheet, true);
const LobbyPage unsettled{UI_STATE::lobby, {.built = [](Node) { send(); }}};
const GameManager::Replies replies{{PACKETTYPE::PT_buyitem, answered}};

}  // namespace

void purchase(int product) {
  const Product wanted{product};
  if (wanted.soldOut()) return SimpleMessageBox("SVR_TEXT_ALREADYBUY");
  if (isOnItsWay(product)) {
    send();
    return SimpleMessageBox("UI_Payment_OnItsWay");
  }
  shop::pay(FileManager::id, {std::to_string(product), wanted.name(), wanted.price()}, [](shop::Outcome outcome) {
    if (outcome == shop::Outcome::paid) send();
    if (outcome == shop::Outcome::failed) SimpleMessageBox("UI_Payment_Failed");
  });
}

}  // namespace ProcessButton
