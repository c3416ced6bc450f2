#include "rune_bulk.h"

#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/button.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/state.h"
#include "engine/tween.h"
#include "lobby/chests/chest_opening.h"
#include "lobby/tutorial/further_lessons.h"
#include "net/answers.h"
#include "rune_screen.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/rewards.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using TextManager::GetString;

namespace ProcessButton {
namespace {

Window RuneAllFusionPopUpObj{Lasts::page}, AllFusionResultPopUpObj{Lasts::page};

constexpr int none = -1, gradeCount = 5;

struct State {
  BulkAction action = BulkAction::fuse;
  std::vector<int> colours;  // in the order they were ticked
  int grade = none;
  int wanted = none;  // number of fusions the player chose; none: all possible ones
};
PerLogin<State> s;

struct Sum {
  int possible = 0, wanted = 0;
  int64_t gold = 0, stones = 0;
  float percent = 0;  // chance of success of each fusion
};

// Counts spare runes, except enhanced big ones: players must use those up by hand, one by one.
int countSpare(int colour, int grade) {
  int copies = 0;
  for (const Rune& rune : spareRunes(colour, s->action == BulkAction::rankUp))
    if (rune.grade() == grade && rune.level() == 0) copies += spareCopies(rune);
  return copies;
}

Sum sumUpBreakDown() {
  const int row = tables().rowWith({{runeDecomposition_::type, 0}, {runeDecomposition_::grade, s->grade}});
  Sum sum;
  for (const int colour : s->colours) sum.possible += row ? countSpare(colour, s->grade) : 0;
  sum.wanted = sum.possible;
  sum.gold = int64_t(sum.wanted) * number(runeDecomposition_::needGold, row);
  return sum;
}

// If there are too few fusion stones, the colours ticked first get them.
Sum sumUpFusion() {
  const bool isBig = s->action == BulkAction::rankUp;
  const int runesPerFusion = isBig ? wire::bigRunesToRankUp : wire::maxRunesToFuse;
  const auto fusion = wire::fusionCost(tables(), isBig, s->grade, runesPerFusion);
  if (!fusion) return {};
  int64_t stonesLeft = playerinfo::Data_int[ST_characterdata_int::composeStone];
  Sum sum{.percent = fusion->percent()};
  for (const int colour : s->colours) {
    int64_t fusions = countSpare(colour, s->grade) / runesPerFusion;
    if (fusion->stones > 0) fusions = std::min(fusions, stonesLeft / fusion->stones);
    stonesLeft -= fusions * fusion->stones;
    sum.possible += int(fusions);
  }
  sum.wanted = s->wanted == none ? sum.possible : std::min(s->wanted, sum.possible);
  sum.gold = int64_t(sum.wanted) * fusion->gold;
  sum.stones = int64_t(sum.wanted) * fusion->stones;
  return sum;
}

Sum sumUp() {
  if (s->colours.empty() || s->grade == none) return {};
  return s->action == BulkAction::breakDown ? sumUpBreakDown() : sumUpFusion();
}

std::string priceText(int64_t price, ST_characterdata_int owned) {
  return (price > playerinfo::Data_int[owned] ? "[FF7364]" : "") + Util::ToPrice(price);
}

void draw() {
  const Node popup = RuneAllFusionPopUpObj;
  const Sum sum = sumUp();
  popup.sprite("GoAhead/BtnGo", sum.wanted < 1 ? "button_grey" : "button_green");
  popup.text("GoAhead/NeedMaterial", priceText(sum.gold, ST_characterdata_int::money));
  popup.text(
      "NeedGoods/NeedFusionStone/NeedFusionStoneCount",
      formatText(GetString("UI_Store_Owned"), Util::ToPrice(playerinfo::Data_int[ST_characterdata_int::composeStone])));
  if (s->action == BulkAction::breakDown) return popup.text("Count", "x" + std::to_string(sum.wanted));
  popup.text("GoAhead/NeedMaterial2", Util::ToPrice(sum.stones));
  popup.text("PlusMinus/Number", "x" + std::to_string(sum.wanted));
  popup.text("PlusMinus/Percent", sum.percent > 0 ? formatText("{0:0.##}%", sum.percent) : "");
  popup.text("NumberSlider/FusionNumber/Label", std::to_string(sum.wanted));
}

void chooseNumber(float share) {
  s->wanted = int(std::lround(share * float(sumUp().possible)));
  draw();
}

void showSlider() {
  const int possible = sumUp().possible;
  const Node slider = RuneAllFusionPopUpObj.find("NumberSlider");
  if (possible < 1) return slider.hide();
  slider.find("Slider").get<Slider>()->steps = possible + 1;
  slider.show(!slider.shown());
  slider.get<TweenScale>()->restart();
}

struct TickBox {
  const char* path;
  int value;
};
constexpr std::array<TickBox, runeColours> colourTickBoxes{
    {{"CheckFireRune", 0}, {"CheckLightRune", 1}, {"CheckWindRune", 2}}};

Ref<Toggle> toggleOf(const std::string& path) {
  return RuneAllFusionPopUpObj.find("Check/" + path + "/Toggle").get<Toggle>();
}

// Stores the choice and sets all tick boxes to match.
void choose(std::vector<int> colours, int grade) {
  s->colours = std::move(colours);
  s->grade = grade;
  for (const auto& [path, colour] : colourTickBoxes)
    toggleOf(std::string("CheckRune/") + path)->set(std::ranges::count(s->colours, colour) > 0);
  toggleOf("CheckRune/CheckAll")->set(int(s->colours.size()) == runeColours);
  for (int i = 0; i < gradeCount; ++i) toggleOf("StarCheck/CheckBox" + std::to_string(i + 1))->set(i == s->grade);
  if (s->action != BulkAction::breakDown) {
    RuneAllFusionPopUpObj.show("NumberSlider", false);
    RuneAllFusionPopUpObj.find("NumberSlider/Slider").get<Slider>()->set(1);
  }
  s->wanted = none;  // the slider's callback may have set a number
  draw();
}

void tapColour(int colour) {
  auto colours = s->colours;
  if (std::erase(colours, colour) == 0) colours.push_back(colour);
  choose(colours, s->grade);
}

void tapAllColours() {
  auto colours = s->colours;
  if (int(colours.size()) == runeColours) colours.clear();
  else
    for (int colour = 0; colour < runeColours; ++colour)
      if (!std::ranges::count(colours, colour)) colours.push_back(colour);
  choose(colours, s->grade);
}

void tapGrade(int grade) { choose(s->colours, s->grade == grade ? none : grade); }

void send() {
  constexpr std::array acts{RuneAct::fuseMany, RuneAct::rankUpMany, RuneAct::breakDownMany};
  std::string colours;
  for (const int colour : s->colours) colours += std::to_string(colour) + "#";
  sendRuneAct(acts[size_t(s->action)],
              {colours, s->grade, true, s->action == BulkAction::breakDown ? none : sumUp().wanted});
}

std::string namesOfColours() {
  constexpr std::array colourTags{"[E8324A]", "[C98A00]", "[2A7FE0]"};
  std::string names;
  for (const int colour : s->colours) addItem(names, '/', colourTags[size_t(colour)] + nameOfColour(colour) + "[-]");
  return names;
}

void confirm() {
  const Sum sum = sumUp();
  const bool isBreakDown = s->action == BulkAction::breakDown;
  if (s->colours.empty()) return SimpleMessageBox("PB_TEXT_SELECTTYPE");
  if (s->grade == none) return SimpleMessageBox("PB_TEXT_SELECTGRADE");
  if (sum.wanted < 1) return SimpleMessageBox(isBreakDown ? "PB_TEXT_NOALLDECOMPOSE" : "PB_TEXT_NOALLCOMPOSE");
  if (playerinfo::Data_int[ST_characterdata_int::money] < sum.gold) return SimpleMessageBox("PB_TEXT_NOTENOUGHGOLD");
  if (!isBreakDown) return send();
  CreateEventMessageBox("GM_BELL", "UI_RuneResolvePopup_Desc", send)
      .text("JustLabel", formatText(GetString("UI_RuneResolvePopup_Desc"), namesOfColours(), s->grade + 1, sum.wanted));
}

void drawResult(Node row, const Goods& made) {
  const RuneKind rune{made.which, made.type == goodsType::bigRune};
  for (const char* part : {"Texture", "success", "Rune", "RuneInfo"}) row.show(part, bool(rune));
  row.show("faild", !rune);
  row.text("Name", rune ? rune.name() : GetString("UI_DiceRune_Failed"));
  if (rune) {
    drawRune(row.find("Rune"), rune);
    return row.text("RuneInfo", rune.effect());
  }
  GameManager::SetSpriteAndNameForReactionReward(made, {.Obj = row.find("faild/ByProducts/Essence")});
  row.text("faild/ByProducts/GetByProduct", formatText(GetString("PB_TEXT_GETITEM"), getGoodsName(made), made.count));
}

void showResults(std::string_view results) {
  openWindow(AllFusionResultPopUpObj, "RunePopUp/AllFusionResultPopUp");
  SoundManager::Play(SoundType::SE_RewardAllItem);
  const Node list = AllFusionResultPopUpObj.find("ScrollView/Grid");
  for (const Goods& made : wire::readGoods(results, '&', '#'))
    drawResult(GetPrefabsBase("RunePopUp/AllFusionResult_Item", list), made);
  list.get<Grid>()->reposition();
}

void handleReply(const GameManager::Reply& reply) {
  const auto act = RuneAct(reply.number(2));
  if (act != RuneAct::fuseMany && act != RuneAct::rankUpMany && act != RuneAct::breakDownMany) return;
  destroy(RuneAllFusionPopUpObj);
  if (act != RuneAct::breakDownMany) return showResults(reply.text(3));
  openResults(reply.text(3));
  PlayTutorialCastleEvent();
}
const GameManager::OnSuccess replies{{PACKETTYPE::PT_ProcessRune, handleReply}};

}  // namespace

void openBulkWindow(BulkAction action) {
  *s = {.action = action};
  const bool isBreakDown = action == BulkAction::breakDown;
  openWindow(RuneAllFusionPopUpObj, isBreakDown ? "RunePopUp/RuneResolvePopUp" : "RunePopUp/RuneAllFusionPopUp",
             UpdateRuneInventory);
  for (const auto& [path, colour] : colourTickBoxes)
    onClick(toggleOf(std::string("CheckRune/") + path).node(), tapColour, colour);
  onClick(toggleOf("CheckRune/CheckAll").node(), tapAllColours);
  for (int i = 0; i < gradeCount; ++i) onClick(toggleOf("StarCheck/CheckBox" + std::to_string(i + 1)).node(), tapGrade, i);
  onClick(RuneAllFusionPopUpObj.find("GoAhead/BtnGo"), confirm);
  if (!isBreakDown) {
    onClick(RuneAllFusionPopUpObj.find("PlusMinus/Bg"), showSlider);
    RuneAllFusionPopUpObj.find("NumberSlider/Slider").get<Slider>()->onChange = chooseNumber;
  }
  draw();
}

bool isBreakDownWorthwhile() {
  for (int colour = 0; colour < runeColours; ++colour) {
    int weakest = std::numeric_limits<int>::max(), weakerCount = 0;
    for (int page = 1; page <= 3; ++page)
      for (const Rune& rune : runesOn(page, colour))
        if (!rune.isBig && rune.row()) weakest = std::min(weakest, rune.strength());
    if (weakest == std::numeric_limits<int>::max()) continue;
    for (const Rune& rune : spareRunes(colour))
      if (rune.strength() < weakest) weakerCount += spareCopies(rune);
    if (weakerCount >= number(systemDataTemplateID_::Rune_ResolveCount, 1)) return true;
  }
  return false;
}

}  // namespace ProcessButton
