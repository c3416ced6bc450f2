#include "offer_card.h"

#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "lobby/chests/box_contents.h"
#include "lobby/shell/busy.h"
#include "lobby/shell/countdown.h"
#include "lobby/shell/shortage.h"
#include "net/server_clock.h"
#include "package_contents.h"
#include "product.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/windows.h"

namespace ProcessButton {
namespace {

Window DiceStoreList{Lasts::page};  // the goods that the player is about to buy, or none

// Shows how much the player has of what the offer costs. Gold and diamonds are already visible in the upper bar.
void showOwned(Node label, goodsType price) {
  using namespace GameDataManager;
  const bool isInUpperBar = price == goodsType::gold || price == goodsType::dia;
  label.show(!isInUpperBar && !cell(GoodsInfoTemplate_::linkintdata, int(price)).empty());
  label.text(formatText(TextManager::GetString("UI_Pair"), GetGoodsInfoTemplateData(int(price), GoodsInfoTemplate_::name),
                        Util::ToPrice(playerinfo::GetUserGoodsInfo(int(price)))));
}

void buy(const Offer& offer) {
  if (*isBuying) return;
  *isBuying = offer.request;
  if (offer.price.type == goodsType::dia) Lastpricevalue = std::to_string(offer.price.count);
  destroy(DiceStoreList);
  sendtotalpacket(offer.request, offer.index, offer.extra, "", offer.seen);
}

}  // namespace

void handleSaleEnd() {
  destroy(DiceStoreList);
  onOffersEnd.run();
}

void showPrice(Node price, const Offer& offer) {
  const Node icon = price.find("Icon"), label = price.find("Label");
  const bool isCheaper = offer.fullPrice > offer.price.count;
  if (const Node sale = price.findOptional("Sale")) {
    sale.show(isCheaper);
    sale.text("Full", Util::ToPrice(offer.fullPrice));
    if (isCheaper)
      sale.text("Discount", formatText("{0:N0}%↓", 100 - 100 * double(offer.price.count) / double(offer.fullPrice)));
  }
  if (offer.priceText.empty())
    return GameManager::SetSpriteAndNameForReactionReward(offer.price, {.Obj = icon, .ObjName = label});
  icon.hide();
  label.text(offer.priceText);
  label.place({0, label.position().y});
}

void drawOffer(Node card, const Offer& offer) {
  GameManager::SetSpriteAndNameForReactionReward(
      offer.goods,
      {.Obj = card.find("Icon"), .Count = card.findOptional("Count"), .legnedBoard = card.findOptional("LegendaryBorder")});
  if (!offer.picture.empty()) card.sprite("Icon", offer.picture);
  card.text("Name", offer.nameOnCard.empty() ? offer.name : offer.nameOnCard);
  card.findOptional("Count").show(offer.nameOnCard.empty() && offer.goods.type != goodsType::box);
  card.text("Limit", offer.limit);
  if (offer.saleEnd > 0) countDown(card.find("Limit"), offer.saleEnd, "PB_TEXT_REMAINTIME", handleSaleEnd, "H:mm:ss");
  if (const Node contents = card.findOptional("Goods")) listGoods(contents, Product{offer.product}.goods(), 1);
  showPrice(card.find("Price"), offer);
  if (!offer.whyClosed.empty()) {
    card.find("Price").hide();
    card.show("Cover");
    card.text("Cover/Label", offer.whyClosed);
  }
  onClick(card, OnClickOneSaleInfo, offer);
}

void OnClickOneSaleInfo(const Offer& offer) {
  if (offer.product) return ShowPackageDetailpopUp(offer.product);
  if (!offer.whyClosed.empty()) return SimpleMessageBox(offer.refusal, "", offer.refusalValue);
  if (offer.isFree()) return buy(offer);
  const goodsType type = offer.goods.type;
  openWindow(DiceStoreList, type == goodsType::box ? "MenuTap/DiceStoreBox" : "MenuTap/DiceStoreList", [offer] {
    if (offer.saleEnd > GameManager::GetDatetimeNow()) SimpleMessageBox("PB_TEXT_SALEUNTIL");
  });
  if (type == goodsType::box) {
    SoundManager::PlaySoundStartPoint(SoundType::SE_BoxDrop, 0.3f);
    showBoxContents(DiceStoreList, offer.goods);
  } else {
    const Node icon = DiceStoreList.find("Icon");
    GameManager::SetSpriteAndNameForReactionReward(offer.goods, {.Obj = icon,
                                                                 .Count = DiceStoreList.find("Count"),
                                                                 .uiButton = type == goodsType::dice ? icon : Node{},
                                                                 .legnedBoard = DiceStoreList.find("LegendaryBorder")});
    if (!offer.picture.empty()) icon.sprite(offer.picture);
    DiceStoreList.text("Name", offer.name);
    DiceStoreList.text("Info", offer.info);
    showOwned(DiceStoreList.find("Owned"), offer.price.type);
  }
  showPrice(DiceStoreList.find("Buy"), offer);
  onClick(DiceStoreList.find("Buy"), buy, offer);
}

}  // namespace ProcessButton
