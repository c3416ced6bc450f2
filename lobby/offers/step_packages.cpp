// Two packages with several steps. The three days of the first one open when the player has spent enough money. The second
// one is a staircase, whose steps must be bought in order.
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/state.h"
#include "lobby/shell/lobby_buttons.h"
#include "lobby/store/product.h"
#include "lobby/store/purchase.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "sale.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/rewards.h"

using namespace GameDataManager;
using playerinfo::Data_string, playerinfo::ST_characterdata_string;
using TextManager::GetString;

namespace ProcessButton {
namespace {

struct Steps {
  const char* window;
  systemDataTemplateID_ products;
  int count;
  ST_characterdata_string offer;  // end of the sale; for the staircase also the next product
};
constexpr Steps days{"Package/FirstBuyPopUp", systemDataTemplateID_::firstPack, 3, ST_characterdata_string::firstPacakge};
constexpr Steps staircase{"Package/StepPackagePopUp", systemDataTemplateID_::orderPacakge, 4,
                          ST_characterdata_string::orderPacakge};

Window FirstBuyPopUpObj{Lasts::page};
struct Selection {
  const Steps* steps = &days;
  int step = 0;
};
PerLogin<Selection> selection;

Product productOf(const Steps& steps, int step) { return {number(steps.products, step + 1)}; }
int packageOf(const Product& product) { return number(billingTemplate_::rewardValue, product.row); }
int64_t endOf(const Steps& steps) { return readDate(Util::getdataparse(Data_string[steps.offer], 0, '#')).value_or(0); }
int spent() {  // in Korean won, whatever the player's currency
  return readInt(Data_string[ST_characterdata_string::totalPrice]).value_or(0);
}
int needed(int step) { return number(AccumulateBilling_::needbilling1, step + 1); }

// Returns the key of a text that says why a step can't be bought now; empty if it can.
std::string refusalOf(const Steps& steps, int step) {
  const Product product = productOf(steps, step);
  if (product.soldOut()) return "SVR_TEXT_ALREADYBUY";
  if (&steps == &days) return spent() < needed(step) ? "SVR_TEXT_CANTBUY" : "";
  const std::string nextProduct = Util::getdataparse(Data_string[steps.offer], 1, '#');
  return nextProduct == std::to_string(product.row) ? "" : "SVR_TEXT_BUYBEFOREITEM";
}

std::string stateOf(const Steps& steps, int step) {
  const std::string refusal = refusalOf(steps, step);
  if (refusal.empty()) return GetString("PB_TEXT_AVAILABLEBUY");
  return GetString(refusal == "SVR_TEXT_ALREADYBUY" ? "PB_TEXT_ENDBUY" : "PB_TEXT_NOTBUY");
}

void draw();

void drawTabs() {
  const Steps& steps = *selection->steps;
  for (int step = 0; step < steps.count; ++step) {
    const Node tab = FirstBuyPopUpObj.find("Button/" + std::to_string(step + 1) + "Day");
    const std::string name = GetString(cell(CompletePackage_::maindesc, packageOf(productOf(steps, step))));
    for (const char* label : {"BtnDay/Label", "Cover/Label"}) tab.text(label, name);
    tab.text("add/text", stateOf(steps, step));
    tab.show("Cover", step != selection->step);
    onClick(tab.find("BtnDay"), [step] {
      selection->step = step;
      draw();
    });
  }
}

void drawGoods(Node icon, Node border, const Goods& goods, Node name = {}) {
  GameManager::SetSpriteAndNameForReactionReward(goods,
                                                 {.Obj = icon, .ObjName = name, .uiButton = icon, .legnedBoard = border});
}

void drawContents(const Product& product) {
  const Node window = FirstBuyPopUpObj, hero = window.find("Product"), combination = window.find("Combination");
  const int package = packageOf(product);
  const auto goods = product.goods();
  window.text("TitleText", product.name());
  window.text("Info", GetString(cell(CompletePackage_::desc, package)));
  hero.text("ProductName1", GetString(cell(CompletePackage_::maindesc, package)));
  hero.text("ProductName3", GetString(cell(CompletePackage_::subdesc, package)));
  drawGoods(hero.find("ProductHero"), hero.find("Legendery"), goods.at(0), hero.find("ProductName2"));

  const auto dice = split(cell(CompletePackage_::combi, package), '#');
  combination.show(dice.size() == 2);
  for (size_t i = 0; i < 2 && dice.size() == 2; ++i) {
    const Node place = combination.find("Combination" + std::to_string(i + 1));
    drawGoods(place.find("ProductHero"), place.find("Legendery"), {goodsType::dice, parseInt(dice[i])});
  }

  const Node grid = window.find("Grid");
  clear(grid);
  for (const Goods& more : std::span(goods).subspan(1)) {
    const Node item = GetPrefabsBase("Package/FirstBuy_Item", grid);
    GameManager::SetSpriteAndNameForReactionReward(
        more, {.Obj = item.find("Material"), .Amount = item.find("DescText"), .uiButton = item});
  }
  grid.get<Grid>()->reposition();
}

void buy(const Steps& steps, int step) {
  if (endOf(steps) <= GameManager::GetDatetimeNow()) return SimpleMessageBox("PB_TEXT_SELLOVER");
  purchase(productOf(steps, step).row);
}

void draw() {
  const Steps& steps = *selection->steps;
  const int step = selection->step;
  const Product product = productOf(steps, step);
  const Node window = FirstBuyPopUpObj;
  drawTabs();
  drawContents(product);
  window.text("Mileage/Label", formatText(GetString("UI_Offer_Points"), product.points()));
  if (&steps == &days) {
    const float progress = float(spent()) / float(needed(step));
    const int price = inKorea() ? needed(step) : number(AccumulateBilling_::needbilling2, step + 1);
    window.text("NeedBilling", formatText(GetString("UI_AccumulateBilling_1"), GetBillingProductPriceWithMark2(price)));
    window.text("Gage/GageFullTxt", toText(std::min(progress, 1.f) * 100, "0.##") + "%");
    window.fill("Gage", progress);
  }
  const std::string refusal = refusalOf(steps, step);
  window.text("Buy/BtnPrice/Price", product.price());
  window.text("Buy/cover/Price", refusal == "SVR_TEXT_ALREADYBUY" ? stateOf(steps, step) : product.price());
  window.show("Buy/cover", !refusal.empty());
  onClick(window.find("Buy/cover"), [refusal] { SimpleMessageBox(refusal); });
  onClick(window.find("Buy/BtnPrice"), [&steps, step] { buy(steps, step); });
}

void open(const Steps& steps, int step) {
  *selection = {&steps, step};
  openWindow(FirstBuyPopUpObj, steps.window);
  FirstBuyPopUpObj.show("BuyTerms", inKorea());
  showSaleEnd(FirstBuyPopUpObj.find("LastTime/Time"), endOf(steps));
  draw();
}

void UpdateStore(const GameManager::Record&) {
  if (FirstBuyPopUpObj) draw();
}
const GameManager::Records records{{wire::BT_::UpdateStore, UpdateStore}};

// Adds a package's button to the lobby until all its steps are bought. The button opens the first step that isn't.
void addButton(std::vector<LobbyButton>& buttons, const Steps& steps, const char* name, const char* icon, const char* text) {
  if (endOf(steps) <= GameManager::GetDatetimeNow() || !productOf(steps, 0).isSold()) return;
  for (int step = 0; step < steps.count; ++step)
    if (!productOf(steps, step).soldOut())
      return buttons.push_back({.name = name,
                                .icon = icon,
                                .text = GetString(text),
                                .tap = [&steps, step] { open(steps, step); },
                                .end = endOf(steps),
                                .isHighlighted = hasNewOffers});
}

std::vector<LobbyButton> lobbyButtons() {
  std::vector<LobbyButton> buttons;
  addButton(buttons, days, "FirstPackage", "IconDiaRangeBox", "UI_Offer_Days");
  addButton(buttons, staircase, "FirstPackage2", "icon_staircase", "UI_Offer_Staircase");
  return buttons;
}
const LobbyButtons buttons{{LobbyEdge::right, 50, lobbyButtons}};

}  // namespace
}  // namespace ProcessButton
