#include "capsule_machine.h"

#include "capsule_news.h"
#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/state.h"
#include "lobby/shell/busy.h"
#include "lobby/shell/countdown.h"
#include "lobby/shell/lobby_buttons.h"
#include "lobby/shell/shortage.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "net/web_page.h"
#include "ui/ask_popup.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/rewards.h"

using namespace GameDataManager;
using playerinfo::Data_int, playerinfo::ST_characterdata_int;
using TextManager::GetString;

namespace ProcessButton {
namespace {

int64_t freePulls() { return Data_int[ST_characterdata_int::FreeGacha]; }
int64_t endOf(int machine) { return midnightAfter(readDate(cell(CapsuleGacha_::enddate, machine)).value_or(0)); }

// Returns the first machine that is available today; 0 if there is none.
int GetNowGachaIndex() {
  const int64_t now = GameManager::GetDatetimeNow();
  for (int row = 1; row < rows(Table::CapsuleGacha); ++row) {
    const auto start = readDate(cell(CapsuleGacha_::startdate, row));
    if (start && *start <= now && now < endOf(row)) return row;
  }
  return 0;
}

// Capsules beyond ten are a bonus: "10 + 1".
std::string pullLabel(int capsules) {
  return capsules > 10 ? "10 + " + std::to_string(capsules - 10) : std::to_string(capsules);
}

// Pulls

struct Pull {
  std::string kind;  // the server's name for this pull
  int capsules;
  int64_t price;  // in diamonds
};

void confirmPull(const Pull& pull) {
  if (*isBuying) return;
  askpopup(eAskType::GachaAsk, formatText("{0},{1},{2}", pull.kind, pullLabel(pull.capsules), pull.price), false, 0.2f);
}

void drawPull(Node button, const Pull& pull) {
  button.text("BtnAwake", formatText(GetString("PB_TEXT_GACHA"), pullLabel(pull.capsules)));
  button.text("Price/Label", Util::ToPrice(pull.price));
  onClick(button, [pull] { confirmPull(pull); });
}

std::string pullText(const Question::Parts& pull) {
  const int price = parseInt(pull.at(2));
  return price == 0 ? GetString("PB_TEXT_GACHAFREEASK")
                    : formatText(GetString("PB_TEXT_GACHAASK"), pull[1], Util::ToPrice(price));
}
void send(const Question::Parts& pull) {
  isBuying->emplace(Totalpacket_type::processGacha);
  GachaObj.show("Chat", false);  // until the window is redrawn
  Lastpricevalue = pull.at(2);
  sendtotalpacket(Totalpacket_type::processGacha, pull[0], "", "", pull.at(2));
}
const Questions questions{{eAskType::GachaAsk, {"GM_BELL", pullText, send}}};

// The window

void showTimeLeft(int machine) {
  constexpr int64_t maxCountdown = 100 * dayMs;
  const Node clock = GachaObj.find("BtnUse/UseText (1)");
  const int64_t left = endOf(machine) - GameManager::GetDatetimeNow();
  GachaObj.show("BtnUse", left < maxCountdown);
  if (left > dayMs) return clock.text(std::to_string(left / dayMs) + GetString("PB_TEXT_DAY"));
  countDown(clock, endOf(machine), "", [clock] { clock.text(GetString("PB_TEXT_END")); });
}

void drawPrizes(int machine) {
  const Node grid = GachaObj.find("PickUp/WishGrid");
  clear(grid);
  for (const Goods& goods : wire::pairGoods(cell(CapsuleGacha_::rt, machine), cell(CapsuleGacha_::rv, machine))) {
    const Node item = GetPrefabsBase("DiceGacha/GachaWish_Item", grid);
    GameManager::SetSpriteAndNameForReactionReward(goods, {.Obj = item.find("Goods"), .uiButton = item});
  }
  grid.get<Grid>()->reposition();
}

void drawChances(int machine) {
  const auto chances = split(cell(CapsuleGacha_::gradeprob, machine), '#');
  for (size_t i = 0; i < chances.size(); ++i)
    GachaObj.text("Chances/Chance" + std::to_string(i + 1) + "/Label",
                  formatText("{0:0.##}%", float(readInt(chances[i]).value_or(0)) / 100));
  const std::string_view page = cell(CapsuleGacha_::probinfo, machine);
  GachaObj.show("Rate", !page.empty());
  onClick(GachaObj.find("Rate"), NetworkManager::openWebPage, page);
}

std::vector<LobbyButton> lobbyButton() {
  const int machine = GetNowGachaIndex();
  if (!machine) return {};
  return {{.name = "HeroGacha",
           .icon = "capsule_machine",
           .text = GetString("UI_Gacha_Lobby"),
           .tap = ShowGachaPopUP,
           .dot = int(freePulls())}};
}
const LobbyButtons lobbyButtons{{LobbyEdge::right, 55, lobbyButton}};

// The server sends these records after each pull, and whenever the player's diamonds or the day change.
void redraw(const GameManager::Record&) {
  if (GachaObj) ShowGachaPopUP();
}
const GameManager::Records records{{wire::BT_::UpdateGacha, redraw}, {wire::BT_::UpdateStore, redraw}};

}  // namespace

void ShowGachaPopUP() {
  const int machine = GetNowGachaIndex();
  if (!machine) return;
  if (!GachaObj) openWindow(GachaObj, "DiceGacha/DiceGacha");
  GachaObj.text("DiaRate/Number", Util::ToPrice(Data_int[ST_characterdata_int::crystal]));
  showTimeLeft(machine);
  drawPrizes(machine);
  drawChances(machine);
  const Node one = GachaObj.find("one");
  const bool isFree = freePulls() > 0;
  drawPull(one, {"1", number(CapsuleGacha_::count1, machine), isFree ? 0 : number(CapsuleGacha_::countvalue1, machine)});
  drawPull(GachaObj.find("ten"), {"2", number(CapsuleGacha_::count2, machine), number(CapsuleGacha_::countvalue2, machine)});
  one.sprite(isFree ? "button_green" : "button_yellow");
  one.show("Price", !isFree);
  one.find("BtnAwake").place({0, isFree ? 6.f : 32.f});
  if (isFree) one.text("BtnAwake", formatText(GetString("PB_TEXT_GACHAFREE"), freePulls()));
  UpdateGachaInfoData();
}

}  // namespace ProcessButton
