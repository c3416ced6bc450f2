// Two store pages that draw themselves: the premium page with passes and packs, and the limited offer of the day.
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "lobby/chests/box_contents.h"
#include "lobby/progression/trophy_road.h"
#include "lobby/shell/countdown.h"
#include "net/server_clock.h"
#include "package_contents.h"
#include "product.h"
#include "store_page.h"
#include "ui/ask_popup.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/rewards.h"
#include "wire/requests.h"

using namespace GameDataManager;
using TextManager::GetString;

namespace ProcessButton {
namespace {

using playerinfo::ST_characterdata_int, playerinfo::ST_characterdata_string;

// Replaces a card's price with a text such as "Bought".
void coverPrice(Node card, const std::string& text) {
  card.find("Price").hide();
  card.show("Cover");
  card.text("Cover", text);
}

void UpdateFalconPackage(Node card, const Product& pass) {
  card.text("Mode", pass.name());
  card.sprite("Falcon", cell(billingTemplate_::background, pass.row));
  card.text("Info1", formatText(GetString("PB_TEXT_ADDTROPHYVIP"), cell(UserClassDataTemplate_::addvipTrophy, 1)));
  countCards(card.find("PackContent"), pass.goods().at(0).which);
  card.text("Price/Label", pass.price());
  if (pass.soldOut()) {
    coverPrice(card, "");
    countDown(card.find("Cover"), seasonEnd().value_or(0), "PB_TEXT_ENDAFTERTIME",
              [card] { card.text("Cover", GetString("PB_TEXT_ENDBUY")); });
  }
  onClick(card, ShowPackageDetailpopUp, pass.row);
}

void drawEmoticons(Node card, int shelf) {
  const Goods emoticons(goodsType::primeumEmoticon, 1);
  card.text("Name", getGoodsName({emoticons.type, 0}));
  card.text("Info", GetString("UI_Premium_Emoticons"));
  GameManager::SetSpriteAndNameForReactionReward(emoticons, {.Obj = card.find("Icon")});
  card.show("Price/Icon");
  card.text("Price/Label", cell(StoreTemplate_::pricevalue, shelf));
  if (playerinfo::Data_int[ST_characterdata_int::isPremiumEmoticon] > 0) {
    coverPrice(card, GetString("PB_TEXT_ENDBUY"));
    return onClick(card, SimpleMessageBox, "SVR_TEXT_ALREADYBUY");
  }
  onClick(card, [shelf] { askpopup(eAskType::buyPremiumEmoticon, std::to_string(shelf)); });
}

const Questions questions{{eAskType::buyPremiumEmoticon,
                           {"GM_BELL",
                            [](const Question::Parts& shelf) {
                              return formatText(GetString("PB_TEXT_BUYPREMIUMEMOTICON"),
                                                cell(StoreTemplate_::pricevalue, parseInt(shelf[0])));
                            },
                            sends(wire::Totalpacket_type::buyPremiumEmoticon)}}};

void drawPremiumPage(Node place);

void describe(Node card, const Product& product) {
  card.text("Name", product.name());
  card.text("Info", product.info());
  GameManager::SetSpriteAndNameForReactionReward(product.goods().at(0), {.Obj = card.find("Icon")});
  card.text("Price/Label", product.price());
  onClick(card, ShowPackageDetailpopUp, product.row);
}

void drawProduct(Node card, const Product& product, Node page) {
  describe(card, product);
  if (!product.soldOut()) return;
  coverPrice(card, GetString("PB_TEXT_ENDBUY"));
  const int64_t end = product.passEnd(), left = end - GameManager::GetDatetimeNow();
  if (left >= dayMs) card.text("Cover", formatText(GetString("PB_TEXT_ENDAFTERDAY"), left / dayMs));
  else if (left > 0) countDown(card.find("Cover"), end, "PB_TEXT_ENDAFTERTIME", [page] { drawPremiumPage(page); });
}

void drawPremiumPage(Node place) {
  clear(place);
  const Node page = GetPrefabsBase("MenuTap/StorePreimium_Item", place), grid = page.find("Grid");
  using enum StoreTemplate_;
  for (int row = 1; row < rows(Table::StoreTemplate); ++row) {
    if (cell(id, row).empty() || cell(tab, row) != cell(StoreTabTemplate_::tab, premiumPage)) continue;
    const std::string_view kind = cell(prefebs, row);
    const Product product{number(linkindex, row)};
    const Node pass = page.find("Falcon_Item");
    if (kind == "Falcon_Item") {
      pass.show(product.isSold());
      if (pass.shown()) UpdateFalconPackage(pass, product);
      else grid.place({grid.position().x, 0});
      continue;
    }
    if (kind != "Emozi" && !product.isSold()) continue;
    const Node card = GetPrefabsBase("MenuTap/StorePremium_Item", grid);
    if (kind == "Emozi") drawEmoticons(card, row);
    else drawProduct(card, product, place);
  }
  grid.get<Grid>()->reposition();
}

// Returns a field of the limited offer, which the account stores as date#product#bought.

std::string limitedField(int place) {
  return Util::getdataparse(playerinfo::Data_string[ST_characterdata_string::premiumStore], place, '#');
}
bool hasLimited() { return Product{readInt(limitedField(1)).value_or(0)}.isSold(); }

// Draws the limited offer. If it's a box, the card shows the best cards in it.
void drawLimited(Node place) {
  clear(place);
  const Product product{parseInt(limitedField(1))};
  const Node card = GetPrefabsBase("MenuTap/StoreLimited_Item", place).find("Offer");
  describe(card, product);
  const auto parts = contentsOf(product.goods().at(0).which).parts;
  const auto best = std::ranges::max_element(parts, {}, &wire::BoxPart::rarity);
  card.show("Best", best != parts.end());  // false if it isn't a box
  if (card.shown("Best")) {
    card.sprite("Best", "Card" + std::to_string(best->rarity + 1));
    card.text("Best/Label", (best->percent < 100 ? "0 ~ " : "") + std::to_string(best->count));
  }
  const int worth = number(billingTemplate_::valueper, product.row);
  card.text("Worth/Label", formatText(GetString("PB_TEXT_VALUEPER"), worth));
  card.show("Worth", worth > 100);
  card.text("Before", product.originalPrice());
  card.text("Discount", formatText("{0}%↓", product.discount()));
  const bool isBought = limitedField(2) == "1";
  for (const char* price : {"Before", "Discount"}) card.show(price, !isBought && product.discount() > 0);
  if (!isBought) return;
  coverPrice(card, GetString("PB_TEXT_ENDBUY"));
  onClick(card, SimpleMessageBox, "SVR_TEXT_ALREADYBUY");
}

const StoreTabs pages{{.tab = premiumPage, .draw = drawPremiumPage},
                      {.tab = limitedOffer, .draw = drawLimited, .sells = hasLimited}};

}  // namespace
}  // namespace ProcessButton
