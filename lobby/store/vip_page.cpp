// The store's VIP page. Each level has lasting benefits, a gift and a cheap offer. Paying in the store raises the level.
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/signed_in.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/preferences.h"
#include "engine/state.h"
#include "lobby/chests/chest_opening.h"
#include "lobby/chests/opening_summary.h"
#include "lobby/shell/reward_gain.h"
#include "net/answers.h"
#include "store_page.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/screens.h"
#include "ui/windows.h"

using namespace GameDataManager;
using TextManager::GetString;

namespace ProcessButton {
namespace {

using enum vip_;
using playerinfo::ST_characterdata_int, playerinfo::ST_characterdata_string;

Node VipPopup;
PerLogin<int> selectedVipindex;  // the page shown

int level() { return int(playerinfo::Data_int[ST_characterdata_int::vip]); }
bool exists(int page) { return page > 0 && page < rows(Table::viptemplate) && !cell(Index, page).empty(); }
std::string nameOf(int vipLevel) { return "VIP " + std::to_string(vipLevel); }
std::string seenKey() { return FileManager::perAccount("vip"); }

// Lists the benefits of a level, and highlights those that are new or better than on the level before.
void drawBenefits(Node grid, int page) {
  clear(grid);
  const auto valueAt = [](int benefit, int page) { return exists(page) ? number(BenefitValue1 + benefit, page) : 0; };
  for (int benefit = 0; benefit < 9; ++benefit) {
    const int value = valueAt(benefit, page), before = valueAt(benefit, page - 1);
    if (value == 0) continue;
    const auto marked = [](const std::string& text) { return "[EB671B]" + text + "[-]"; };
    const bool inHundredths = cell(BenefitValueType1 + benefit, page) == "1";
    std::string amount = toText(inHundredths ? std::round(float(value) / 100) : float(value), "F0");
    if (before != 0 && before != value) amount = marked(amount);
    const std::string text = formatText(GetString(cell(BenefitDesc1 + benefit, page)), amount);
    const Node line = GetPrefabsBase("PopUp/VIPPopUp_Item", grid);
    line.text("BenefitText", before == 0 ? marked(text) : text);
    if (before != 0) continue;
    line.sprite("LabelIcon", "IconNew");
    line.find("LabelIcon").scaleTo(1.7f);
  }
  grid.get<Grid>()->reposition();
}

void drawRewards(Node grid, vip_ first, int page) {
  clear(grid);
  for (const Goods& goods : goodsIn(first, page, 4)) {
    const Node item = GetPrefabsBase("PopUp/VIPReward_Item", grid), icon = item.find("Reward");
    GameManager::SetSpriteAndNameForReactionReward(
        goods, {.Obj = icon, .Amount = item.find("Number"), .uiButton = icon, .legnedBoard = item.find("LegendaryBorder")});
  }
  grid.get<Grid>()->reposition();
}

bool isTaken(ST_characterdata_string list, int page) {
  return Util::getdataparse(playerinfo::Data_string[list], page, '#') == "1";
}

// A gift or an offer is available once, as soon as the player has reached its level.
void drawButton(Node place, ST_characterdata_string list, int page, std::string_view takenKey, Totalpacket_type request) {
  const bool taken = isTaken(list, page), reached = number(vip, page) <= level();
  place.show("Cover", taken || !reached);
  place.text("Cover/Label", taken ? GetString(takenKey) : formatText(GetString("PB_TEXT_CANGETVIP"), cell(vip, page)));
  onClick(place.find("BuyTxt"), sendtotalpacket, request, page);
}

void UpdateVipPopUP(int page) {
  if (!VipPopup || !exists(page)) return;
  selectedVipindex = page;
  VipPopup.show("Arrow/ArrowLeft", exists(page - 1));
  VipPopup.show("Arrow/ArrowRight", exists(page + 1));
  VipPopup.find("Page/Open").place(VipPopup.find("Page/" + std::to_string(page)).position());
  VipPopup.text("Top/VipNumber", nameOf(number(vip, page)));
  drawBenefits(VipPopup.find("VIPReward/Scroll View/Grid"), page);
  const Node gift = VipPopup.find("Bottom/JustReward"), offer = VipPopup.find("Bottom/RoyalReward");
  drawRewards(gift.find("Grid"), freert1, page);
  drawRewards(offer.find("Grid"), rt1, page);
  for (const Node price : {offer.find("Buy/BuyTxt"), offer.find("Price")})
    GameManager::SetSpriteAndNameForReactionReward(goodsIn(pricetype, page),
                                                   {.Obj = price.find("Need"), .ObjName = price.find("NeedRate")});
  const bool isLocked = number(vip, page) > level();  // the button then shows the level that the player needs
  const Node before = offer.find("Before");
  before.text(Util::ToPrice(number(originprice, page)));
  before.place({isLocked ? -62.f : 0.f, before.position().y});
  offer.show("Price", isLocked);
  drawButton(gift.find("Get"), ST_characterdata_string::vipFreereward, page, "PB_TEXT_ALREADYGET",
             Totalpacket_type::getVipFreeReward);
  drawButton(offer.find("Buy"), ST_characterdata_string::vipSalereward, page, "PB_TEXT_ENDBUY",
             Totalpacket_type::buyVipSaleRewward);
}

void drawGauge() {
  VipPopup.text("Level", std::to_string(level()));
  VipPopup.text("Mine", formatText(GetString("UI_Vip_Mine"), level()));
  const int next = level() + 1;
  if (!exists(next)) {
    VipPopup.fill("VIPGage/Gage", 1);
    return VipPopup.text("VIPGage/Gage/Label", GetString("PB_TEXT_MAXLEVEL2"));
  }
  const int64_t points = playerinfo::Data_int[ST_characterdata_int::billingChargePoint];
  VipPopup.fill("VIPGage/Gage", float(points) / float(number(point, next)));
  VipPopup.text("VIPGage/Gage/Label", formatText(GetString("PB_TEXT_NEXTVIPPOINT"), next, points, number(point, next)));
}

// Opens at the player's own level. A redraw keeps the level shown.
void ShowVipPopUp(Node parent) {
  if (!VipPopup) selectedVipindex = std::max(level(), 1);
  clear(parent);
  VipPopup = GetPrefabsBase("PopUp/VIPPopUp", parent);
  preferences::set(seenKey(), std::max(preferences::getInt(seenKey()), level()));
  drawGauge();
  for (const auto& [arrow, direction] : {std::pair{"Arrow/ArrowLeft", -1}, {"Arrow/ArrowRight", 1}})
    onClick(VipPopup.find(arrow), [direction] { UpdateVipPopUP(selectedVipindex + direction); });
  UpdateVipPopUP(selectedVipindex);
}

// Returns 1 if a gift can be claimed or the player hasn't seen the offer of a new level yet.
int checkVIPRewardDot() {
  bool hasNews = preferences::getInt(seenKey()) < level();
  for (int page = 1; exists(page) && number(vip, page) <= level(); ++page)
    hasNews |= !isTaken(ST_characterdata_string::vipFreereward, page);
  return hasNews;
}

// Reaching a new level

Window VipReachPopup{Lasts::page};

// Waits until the player is in the lobby and has seen everything they bought.
Routine DelayShowVipReach(std::string before) {
  static PerLogin<bool> bWaitingVip;
  if (std::exchange(*bWaitingVip, true)) co_return;
  co_await Seconds(0.1f);
  co_await Until([] {
    return inLobby() && !DiceChestObj && !Box_FX_a01_Obj && !DiceChestOpenObj && !DiceAllOpenObj && !areGoodsFlying();
  });
  bWaitingVip = false;
  openWindow(VipReachPopup, "PopUp/VIpRankUp");
  VipReachPopup.text("VIPUP/VIP", std::to_string(level()));
  VipReachPopup.text("Change", nameOf(parseInt(before)) + " ▶ " + nameOf(level()));
}

const GameManager::Records records{{wire::BT_::updatevippopup,
                                    [](const GameManager::Record& record) {
                                      if (VipPopup) drawGauge();
                                      UpdateVipPopUP(readInt(record.key).value_or(std::max(level(), 1)));
                                    }},
                                   {wire::BT_::updatereachVip, [](const GameManager::Record& record) {
                                      UIManager::instance->start(DelayShowVipReach(record.key));
                                    }}};

const StoreTabs tab{{.tab = vipPage, .draw = ShowVipPopUp, .dot = checkVIPRewardDot}};

}  // namespace
}  // namespace ProcessButton
