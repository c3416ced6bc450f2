#include "opening_summary.h"

#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/signed_in.h"
#include "core/text_manager.h"
#include "engine/button.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/preferences.h"
#include "engine/state.h"
#include "engine/tween.h"
#include "lobby/progression/combat_power.h"
#include "lobby/runes/runes.h"
#include "lobby/shell/shortage.h"
#include "lobby/store/offer_card.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "ui/ask_popup.h"
#include "ui/back_key.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/rewards.h"
#include "ui/screens.h"
#include "won_card.h"

using TextManager::GetString;

namespace ProcessButton {
namespace {

PerLogin<int> summaryBox;  // the box whose contents are shown, or 0

// Keeps the order, but moves plain amounts such as gold to the end.
std::vector<Goods> sortGoods(std::vector<Goods> won) {
  std::ranges::stable_partition(won, std::not_fn(&Goods::isPlain));
  return won;
}

// True for runes with many stars.
bool isHighlighted(const Goods& won) {
  if (won.type != goodsType::rune && won.type != goodsType::bigRune) return false;
  const int minStars = GameDataManager::number(wire::systemDataTemplateID_::packageMultiple, 6);
  return RuneKind{won.which, won.type == goodsType::bigRune}.grade() + 1 >= minStars;
}

std::string skipKey() { return "StoreFxSkip" + FileManager::id; }

void bindSkipToggle(Node toggle) {
  const auto control = toggle.get<Toggle>();
  control->set(skipsBoxes());
  control->onChange = [name = skipKey()](bool on) { preferences::set(name, int(on)); };
}

void updateCombatPower() { GetCombatPowerFromServer(playerinfo::CombatPowerType::Damage); }

void close() {
  destroy(DiceAllOpenObj);
  updateCombatPower();
}

void buyAgain(const Offer& offer) {
  Lastpricevalue = std::to_string(offer.price.count);
  if (playerinfo::Data_int[playerinfo::ST_characterdata_int::crystal] < offer.price.count) return OnClickDiaMovePage();
  close();
  OnClickOneSaleInfo(offer);
}

void drawRepeatOffer(Node button, const Offer& offer) {
  const bool isShort = playerinfo::Data_int[playerinfo::ST_characterdata_int::crystal] < offer.price.count;
  button.text("Onemore", offer.goods.count > 1 ? formatText(GetString("PB_TEXT_MULTIBOXOPEN"), offer.goods.count)
                                               : GetString("UI_Chest_Again"));
  showPrice(button, offer);
  if (isShort) button.text("Label", "[FF0000]" + button.textOf("Label"));
  onClick(button, buyAgain, offer);
}

// Closes the list and says that the discount is still on. If it has just run out, asks before closing.
void confirmClose(const Offer& offer) {
  if (offer.saleEnd <= GameManager::GetDatetimeNow()) return askpopup(eAskType::CloseSale, "", true);
  close();
  SimpleMessageBox("PB_TEXT_SALEUNTIL");
}
const Questions questions{
    {eAskType::CloseSale, {"GM_BELL", asks("PB_TEXT_CLOSESTOREWITHSALE"), [](const auto&) { close(); }}}};

// Offers the same box again while it is cheaper.
void drawRepeatOffers() {
  const auto offers = followUpOffers(*summaryBox);
  const Node again = DiceAllOpenObj.find("Again"), yes = DiceAllOpenObj.find("YesBtn");
  for (const Node part : {again, yes}) part.show(!offers.empty());
  DiceAllOpenObj.show("YesBtn2", offers.empty());
  constexpr std::array buttons{"OneMoreBtn", "ReOneMoreBtn", "ReOneMoreBtn2"};
  for (size_t i = 0; i < buttons.size(); ++i) {
    const Node button = again.find(buttons[i]);
    button.show(i < offers.size());
    if (i < offers.size()) drawRepeatOffer(button, offers[i]);
  }
  if (offers.empty()) onClick(yes, close);  // hidden, but the back key uses it
  else onClick(yes, confirmClose, offers[0]);
}

void updateRepeatOffers() {
  if (DiceAllOpenObj && DiceAllOpenObj.shown("Again")) drawRepeatOffers();
}
const bool registered = (onOffersEnd.add(updateRepeatOffers), true);
const GameManager::Records records{{wire::BT_::UpdateStore, [](const GameManager::Record&) { updateRepeatOffers(); }}};

// Pops up the cards one by one, all within half a second.
void popUp(const std::vector<Node>& cards, float size) {
  for (size_t i = 0; i < cards.size(); ++i) {
    const auto pop = cards[i].get<TweenScale>();
    pop->to = {size, size};
    pop->delay = 0.1f + std::min(0.04f, 0.5f / float(cards.size())) * float(i);
    pop->restart();
  }
}

// Makes the window lower if it shows only a few goods, and centres a single line of them.
void fit(Node grid) {
  constexpr float listHeight = 712;
  const auto layout = grid.get<Grid>();
  const int items = grid.childCount(), lines = (items - 1) / layout->perLine + 1;
  shrinkWindow(DiceAllOpenObj, std::max(listHeight - float(lines) * layout->cell.y, 0.f), {"DiceGrid"},
               {"Toggle", "YesBtn2", "YesBtn", "Again"});
  const int emptyPlaces = std::max(layout->perLine - items, 0);
  grid.place(grid.position() + Vec2{float(emptyPlaces) * layout->cell.x / 2, 0});
}

}  // namespace

bool skipsBoxes() { return preferences::getInt(skipKey()) == 1; }

void showSummary(const std::vector<Goods>& won, int box, Action onClosed) {
  SoundManager::Play(SoundType::SE_RewardAllItem);
  openWindow(DiceAllOpenObj, "DiceChest/DiceAllOpen",
             [onClosed = std::move(onClosed)] {
               updateCombatPower();
               if (onClosed) onClosed();
             },
             {"YesBtn2"});
  constexpr size_t smallCardsFrom = 7;  // seven or more don't fit as large cards
  const Node scroll = DiceAllOpenObj.find("DiceGrid/ScrollView"),
             grid = scroll.find(won.size() < smallCardsFrom ? "Grid2" : "Grid");
  for (const Goods& goods : sortGoods(won)) {
    const Node item = GetPrefabsBase("DiceChest/DiceAllOpen_Item", grid);
    drawWonCard(item, goods, item.find("DiceGetNumber"));
    item.show("fx", isHighlighted(goods));
  }
  popUp(grid.children(), won.size() < smallCardsFrom ? 1 : 0.74f);
  grid.get<Grid>()->reposition();
  bindSkipToggle(DiceAllOpenObj.find("Toggle"));
  summaryBox = box;
  if (curUIState == UI_STATE::store) {
    drawRepeatOffers();
    BackKeyManager::SetBackKeyAction(DiceAllOpenObj.find("YesBtn"));
  }
  fit(grid);
}

}  // namespace ProcessButton
