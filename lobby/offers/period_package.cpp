// Packages that feature a certain die, on sale for a few weeks.
#include "core/game_data.h"
#include "core/text_manager.h"
#include "daily_popups.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/platform.h"
#include "engine/texture.h"
#include "lobby/collection/dice_details.h"
#include "lobby/shell/countdown.h"
#include "lobby/shell/lobby_buttons.h"
#include "lobby/store/product.h"
#include "lobby/store/purchase.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/rewards.h"

using namespace GameDataManager;
using TextManager::GetString;

namespace ProcessButton {
namespace {

using enum periodPackage_;
constexpr const char* silenceKey = "PeriodPopup";

Window PeriodPackage{Lasts::page};
PerLogin<int> shown;  // row of the open package

int64_t endOf(int row) { return readDate(cell(end, row)).value_or(0); }
bool isOnSale(int row) {
  const int64_t now = GameManager::GetDatetimeNow();
  return readDate(cell(start, row)).value_or(now + 1) <= now && endOf(row) > now;
}

std::vector<Product> productsOf(int row) {
  std::vector<Product> products;
  for (int place = 0; place < 3; ++place)
    if (const Product product{readInt(cell(billingindex1 + place, row)).value_or(0)}; product.isSold())
      products.push_back(product);
  return products;
}

// Returns the package that is on sale, or 0. Skips packages that the player has bought completely.
int getPeriodPackageIndex() {
  for (const int row : filledRows(Index))
    if (isOnSale(row) && !std::ranges::all_of(productsOf(row), &Product::soldOut)) return row;
  return 0;
}

void buy(int package, int product) {
  if (isOnSale(package)) purchase(product);
  else SimpleMessageBox("PB_TEXT_SELLOVER");
}

void drawProducts() {
  const Node grid = PeriodPackage.find("Pack/Grid");
  clear(grid);
  for (const Product& product : productsOf(shown)) {
    const Node item = GetPrefabsBase("Package/PeriodPackage_Item", grid);
    if (const auto frame = cell(goods_frame, shown); !frame.empty()) item.sprite(frame);
    item.text("Name", product.name());
    listGoods(item.find("Scroll View/Grid"), product.goods());
    item.text("Mileage/Label", formatText(GetString("UI_Offer_Points"), product.points()));
    item.text("Buy/BtnText (1)", product.soldOut() ? "" : product.price());
    item.show("Buy/cover", product.soldOut());
    onClick(item.find("Buy/BtnPrice"), buy, *shown, product.row);
  }
  grid.get<Grid>()->reposition();
}

void showBenefit(Node benefit) {
  const Goods goods = goodsIn(specialtype, shown);
  const Node picture = benefit.find("GiveSkin");
  picture.show(bool(goods));
  if (goods) GameManager::SetSpriteAndNameForReactionReward(goods, {.Obj = picture, .uiButton = picture});
  benefit.text("BenefitTxt", GetString(cell(specialdesc, shown)));
}

// diceindex: "12", or "12#Badge" with a badge for the benefit.
void SetPeriodDice(std::string_view diceindex) {
  const auto fields = split(diceindex, '#');
  const Node badge = PeriodPackage.find("Benefit/Sprite"), character = PeriodPackage.find("CharaInfo");
  badge.show(fields.size() > 1 && !fields[1].empty() && fields[1] != "0");
  if (badge.shown()) badge.sprite(fields[1]);
  const int die = readInt(fields[0]).value_or(0);
  character.show(die > 0);
  if (die < 1) return;
  GameManager::SetSpriteAndNameForReactionReward({goodsType::dice, die}, {.Obj = character.find("Chara/Mainchara")});
  onClick(character, clickgetabledice, die);
}

void periodPackageTimeCheckInLobby() {
  PeriodPackage.text("LastTime/Time",
                     isOnSale(shown) ? GetReamainMinTime(endOf(shown), true) : GetString("PB_TEXT_OVERTIMEBUY"));
}

void ShowPeriodPackagePopUp(int index) {
  if (index < 1 || index >= rows(Table::periodPackage) || !isOnSale(index)) return;
  shown = index;
  openWindow(PeriodPackage, "Package/PeriodPackagePopUp");
  if (const auto effect = cell(effect_id, index); !effect.empty()) GetExplosionEffectBase(effect, PeriodPackage.find("FX"));
  if (const auto picture = cell(background, index); !picture.empty())
    PeriodPackage.find("PopUpBase/Texture").get<Texture>()->load(picture);
  PeriodPackage.text("TitleText", GetString(cell(titlekey, index)));
  PeriodPackage.text("TitleText (1)", GetString(cell(desckey, index)));
  PeriodPackage.show("BuyTerms", inKorea());
  const std::string videoUrl(cell(DescURL, index));
  PeriodPackage.show("LastTime/Video", !videoUrl.empty());
  onClick(PeriodPackage.find("LastTime/Video"), [videoUrl] { platform::openWeb(videoUrl); });
  PeriodPackage.get<Component>()->repeat("time left", 0, 1, periodPackageTimeCheckInLobby);
  showBenefit(PeriodPackage.find("Benefit"));
  SetPeriodDice(cell(diceIndex, index));
  drawProducts();
}

bool PeriodPackagePopup() {
  const int package = getPeriodPackageIndex();
  if (package < 1 || !canShowToday(silenceKey)) return false;
  ShowPeriodPackagePopUp(package);
  showSilenceToggle(PeriodPackage, silenceKey, true);
  return true;
}
const DailyPopups popup{{30, PeriodPackagePopup}};

void updateperiodpopup(const GameManager::Record& record) { ShowPeriodPackagePopUp(readInt(record.key).value_or(0)); }
void UpdateStore(const GameManager::Record&) {
  if (PeriodPackage) drawProducts();
}
const GameManager::Records records{{wire::BT_::updateperiodpopup, updateperiodpopup}, {wire::BT_::UpdateStore, UpdateStore}};

std::vector<LobbyButton> lobbyButtons() {
  const int package = getPeriodPackageIndex();
  if (package < 1) return {};
  const std::string_view iconPath = cell(icon, package);  // "Atlas/sprite"
  return {{.name = "PeriodPackage",
           .icon = iconPath.empty() ? "IconFirework" : std::string(iconPath.substr(iconPath.find('/') + 1)),
           .text = GetString("UI_Offer_Period"),
           .tap = [package] { ShowPeriodPackagePopUp(package); },
           .end = endOf(package),
           .withMinute = true}};
}
const LobbyButtons buttons{{LobbyEdge::right, 60, lobbyButtons}};

}  // namespace
}  // namespace ProcessButton
