// Boxes sold for diamonds. The player can claim the price back a day later.
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "daily_popups.h"
#include "engine/date.h"
#include "engine/format.h"
#include "lobby/chests/box_contents.h"
#include "lobby/shell/countdown.h"
#include "lobby/shell/lobby_buttons.h"
#include "lobby/store/offer_card.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "sale.h"
#include "ui/click_binding.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/rewards.h"

using namespace GameDataManager;
using playerinfo::Data_string, playerinfo::ST_characterdata_string;
using TextManager::GetString;

namespace ProcessButton {
namespace {

constexpr int slots = 3;
constexpr const char* silenceKey = "FreePackage";

Window zeroStoreObj{Lasts::page};

// A box in the account, such as "1*2026-02-01 12:00:00": its state, and when its price can be claimed back.
struct Slot {
  enum State { open, bought, refunded } state = open;
  int64_t refund = 0;
  explicit Slot(int place) {
    const std::string text = Util::getdataparse(Data_string[ST_characterdata_string::FreePackageState], place, '#');
    const auto fields = split(text, '*');
    state = State(std::clamp(readInt(fields[0]).value_or(0), int(open), int(refunded)));
    refund = readDate(fields.back()).value_or(0);
  }
  bool canRefund() const { return state == bought && refund <= GameManager::GetDatetimeNow(); }
};

int64_t saleEnd() { return readDate(Data_string[ST_characterdata_string::FreePackage]).value_or(0); }
bool isOnSale() { return saleEnd() > GameManager::GetDatetimeNow(); }

void draw();

void buy(const Offer& offer) {
  if (isOnSale()) OnClickOneSaleInfo(offer);
  else SimpleMessageBox("PB_TEXT_SELLOVER");
}

void drawPurchase(Node item, const Slot& slot, const Offer& offer) {
  const Node purchase = item.find("BtnBuy"), after = purchase.find("AfterBuy");
  const bool open = slot.state == Slot::open;
  purchase.sprite("BtnBg", open ? "button_yellow" : "button_grey");
  purchase.show("BeforeBuy", open);
  after.show(!open);
  stopCountDown(after);
  after.text(GetString("PB_TEXT_ENDBUY"));
  if (slot.state == Slot::bought && !slot.canRefund()) countDown(after, slot.refund, "PB_TEXT_REMAINRETURN", draw);
  const Node button = purchase.find("BtnBg"), picture = item.find("Texture");
  if (open) {
    for (const Node each : {button, picture}) onClick(each, buy, offer);
  } else {
    onClick(button, SimpleMessageBox, "SVR_TEXT_ALREADYBUY");
    onClick(picture, openBoxContents, offer.goods.which);
  }
}

void drawRefund(Node item, const Slot& slot, int place) {
  const Node button = item.find("BtnReturn/BtnBg");
  button.sprite(slot.canRefund() ? "button_green" : "button_grey");
  button.show("fx", slot.canRefund());
  if (slot.canRefund()) return onClick(button, sendtotalpacket, Totalpacket_type::getReturnPackage, place);
  constexpr std::array refusals{"SVR_TEXT_BEFOREBUYRETURN", "SVR_TEXT_BEFORETIMERETURN", "SVR_TEXT_AFTERRETURN"};
  onClick(button, [text = refusals.at(size_t(slot.state))] { SimpleMessageBox(text); });
}

void draw() {
  for (int place = 0; place < slots; ++place) {
    const auto row = systemDataTemplateID_(int(systemDataTemplateID_::zeroStore1) + place);
    const int storeRow = number(row, 1), box = number(StoreTemplate_::linkindex, storeRow);
    const Offer offer{.goods = {goodsType::box, box},
                      .price = goodsIn(StoreTemplate_::pricetype, storeRow),
                      .request = Totalpacket_type::OpenChestBox,
                      .index = std::to_string(box),
                      .extra = "1"};
    const Node item = zeroStoreObj.find("Package" + std::to_string(place));
    const auto show = [item](const Goods& goods, const std::string& path) {
      GameManager::SetSpriteAndNameForReactionReward(
          goods, {.Obj = item.find(path + "/Material"), .ObjName = item.find(path + "/Price")});
    };
    GameManager::SetSpriteAndNameForReactionReward(offer.goods,
                                                   {.Obj = item.find("Texture"), .ObjName = item.find("ProductName")});
    show(offer.price, "BtnBuy/BeforeBuy");
    show(goodsIn(row, 2), "BtnReturn");
    const Slot slot(place);
    drawPurchase(item, slot, offer);
    drawRefund(item, slot, place);
  }
}

void ShowZeroStore() {
  openWindow(zeroStoreObj, "Package/FreePackagePopUp");
  showSaleEnd(zeroStoreObj.find("LastTime/Time"), saleEnd());
  draw();
}

bool CheckShowFreePackagePopUp() {
  if (!isOnSale() || !canShowToday(silenceKey)) return false;
  ShowZeroStore();
  showSilenceToggle(zeroStoreObj, silenceKey);
  return true;
}
const DailyPopups popup{{20, CheckShowFreePackagePopUp}};

void UpdateFreePackage(const GameManager::Record&) {
  if (zeroStoreObj) draw();
}
const GameManager::Records records{{wire::BT_::UpdateFreePackage, UpdateFreePackage}};

// The button stays after the sale while a price can still be claimed back.
std::vector<LobbyButton> lobbyButtons() {
  int refundableCount = 0, boughtCount = 0;
  for (int place = 0; place < slots; ++place) {
    const Slot slot(place);
    refundableCount += slot.canRefund();
    boughtCount += slot.state == Slot::bought;
  }
  if (!isOnSale() && boughtCount == 0) return {};
  return {{.name = "FreePackage",
           .icon = "GiftBox",
           .text = GetString("UI_Offer_Refund"),
           .tap = ShowZeroStore,
           .dot = refundableCount,
           .end = isOnSale() ? saleEnd() : 0,
           .isHighlighted = hasNewOffers}};
}
const LobbyButtons buttons{{LobbyEdge::right, 40, lobbyButtons}};

}  // namespace
}  // namespace ProcessButton
