#include "purchase.h"

#include "core/signed_in.h"
#include "engine/format.h"
#include "engine/platform.h"
#include "lobby/shell/lobby.h"
#include "net/answers.h"
#include "product.h"
#include "ui/click_binding.h"
#include "ui/message_box.h"
#include "ui/requests.h"

namespace ProcessButton {
namespace {

Window sheet{Lasts::screen};

// The payment sheet for desktops, where no real money is paid. Closing it cancels the payment.
void openSheet(const shop::Product& product, shop::OnPaid answer) {
  openWindow(sheet, "DiceShop/Payment", [answer] { answer(shop::Outcome::canceled); });
  sheet.text("Name", product.name);
  sheet.text("Price", product.price);
  for (const auto& [button, outcome] : {std::pair{"BtnPay", shop::Outcome::paid}, {"BtnFail", shop::Outcome::failed}})
    onClick(sheet.find(button), [answer, outcome] {
      destroy(sheet);
      answer(outcome);
    });
}

void send(const std::string& product) {
  constexpr int byBilling = 3;
  sendpackettext(PACKETTYPE::PT_buyitem, formatText("{0},{1}", byBilling, product));
}

// The account that pays. Players have a separate account on each server.
std::string account() { return FileManager::perAccount(""); }

// Returns all receipts that aren't settled. Some name only the player, not the server: any server may settle those.
std::vector<std::string> receipts() {
  auto all = shop::receipts(account());
  std::ranges::copy(shop::receipts(FileManager::id), std::back_inserter(all));
  return all;
}

// Sends all unsettled receipts to the server. Runs every minute, because a receipt or its reply can get lost.
void sendReceipts() {
  if (inBattle()) return;
  for (const std::string& receipt : receipts()) send(std::string(split(receipt, '.')[0]) + "#" + receipt);
}

void pay(const Product& product) {
  shop::pay(account(), {std::to_string(product.row), product.name(), product.price()}, [](shop::Outcome outcome) {
    if (outcome == shop::Outcome::paid) sendReceipts();
    if (outcome == shop::Outcome::failed) SimpleMessageBox("UI_Payment_Failed");
  });
}

// Handles the reply to a receipt or, if it names none, to the question whether the player may pay.
void handleReply(const GameManager::Reply& reply) {
  const std::string receipt = reply.text(2);
  if (receipt.empty()) {
    if (reply.success) pay({reply.number(3)});
  } else if (reply.success) {
    shop::settle(receipt);
  } else {
    shop::refund(receipt);
    SimpleMessageBox("UI_Payment_Refunded");
  }
}

// True if the product is paid for but hasn't arrived yet. A second payment could be for something that is sold out.
bool isDeliveryPending(int product) {
  return std::ranges::any_of(receipts(), [start = std::to_string(product) + "."](const std::string& receipt) {
    return receipt.starts_with(start);
  });
}

const bool setsSheet = (shop::paymentSheet = openSheet, true);
const LobbyPage unsettled{UI_STATE::lobby, {.built = [](Node) { sendReceipts(); }}};
const GameManager::Records everyMinute{{wire::BT_::setDateTimeDiff, [](const GameManager::Record&) { sendReceipts(); }}};
const GameManager::Replies replies{{PACKETTYPE::PT_buyitem, handleReply}};

}  // namespace

void purchase(int product) {
  const Product wanted{product};
  if (wanted.soldOut()) return SimpleMessageBox("SVR_TEXT_ALREADYBUY");
  if (!isDeliveryPending(product)) return send(std::to_string(product));
  sendReceipts();
  SimpleMessageBox("UI_Payment_OnItsWay");
}

}  // namespace ProcessButton
