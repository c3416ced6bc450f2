#include "rune_fusion.h"

#include "animated_number.h"
#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "engine/state.h"
#include "fusion_moment.h"
#include "lobby/tutorial/further_lessons.h"
#include "net/answers.h"
#include "rune_bulk.h"
#include "rune_screen.h"
#include "ui/back_key.h"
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

struct BenchInfo {
  Bench bench;
  const char *title, *tab, *panel;
  size_t minRunes, maxRunes;  // how many runes the bench takes
  bool isBig;
};
constexpr std::array<BenchInfo, 3> benches{
    {{Bench::fuse, "UI_DiceRune_Fuse", "BtnNormalRune", "NormalRuneFusion", wire::minRunesToFuse, wire::maxRunesToFuse,
      false},
     {Bench::rankUp, "UI_DiceRune_RankUp", "TabRankUp", "BossRune/BossGradeUp", wire::bigRunesToRankUp,
      wire::bigRunesToRankUp, true},
     {Bench::enhance, "UI_Guardian_Enhance", "TabUpgrade", "BossRune/BossRuneFusion", 2, 2, true}}};

struct State {
  Bench bench = Bench::closed;
  std::array<Rune, wire::maxRunesToFuse> places;
  AnimatedNumber percent;
  Outcome outcome;  // of the fusion sent to the server; the reply completes it
};
PerLogin<State> s;

const BenchInfo& benchInfo() { return benches[size_t(s->bench) - 1]; }
Node panel() { return diceRune.find("RuneFusion").find(benchInfo().panel); }
Node placeOf(size_t place) { return panel().find("Places").child(int(place)); }

std::vector<Rune> runesOnBench() {
  std::vector<Rune> runes;
  std::ranges::copy_if(s->places, std::back_inserter(runes), [](const Rune& rune) { return bool(rune); });
  return runes;
}

// True if the bench can't improve the rune any further.
bool isMaxed(const Rune& rune, Bench bench) {
  const auto limit = [](int column) { return number(systemDataTemplateID_::runecomposegrade, column); };
  if (bench == Bench::enhance) return rune.level() >= limit(2);
  return rune.grade() >= limit(bench == Bench::fuse ? 1 : 3);
}

// Returns the price and the chance of success, which includes the bonus for the fusion stones. All zeros if the runes on the
// bench can't be improved.
wire::RuneWork priceOf(const std::vector<Rune>& runes) {
  if (runes.empty() || (s->bench == Bench::enhance && runes.size() < benchInfo().minRunes)) return {};
  auto price = s->bench == Bench::enhance
                   ? wire::enhancementCost(tables(), runes[0].grade(), runes[0].level())
                   : wire::fusionCost(tables(), benchInfo().isBig, runes[0].grade(), int64_t(runes.size()));
  if (price && s->bench == Bench::fuse && runes.size() < benchInfo().minRunes) price->chance = 0;
  return price.value_or(wire::RuneWork());
}

void drawEnhancing(const std::vector<Rune>& runes, const wire::RuneWork& price) {
  const Rune main = s->places[0];
  panel().show("NeedGoods", runes.size() == 2);
  panel().text("NeedGoods/Percent", formatText("{0:F0}%", price.percent()));
  panel().show("RuneAttackAbility", bool(main));
  if (!main) return;
  panel().text("RuneAttackAbility/PowerBefore", main.effect());
  panel().text("RuneAttackAbility/PowerAfter", main.kind().effect(main.level() + 1));
  panel().show("RuneAttackAbility/PowerAfter", !isMaxed(main, Bench::enhance));
}

// Returns how many spare runes the player has of the grade with the most of them.
int maxSameGrade(Bench bench, int colour) {
  std::map<int, int> byGrade;
  int highest = 0;
  for (const Rune& rune : spareRunes(colour, bench == Bench::rankUp))
    if (!isMaxed(rune, bench) && rune.level() == 0) highest = std::max(highest, byGrade[rune.grade()] += spareCopies(rune));
  return highest;
}

bool isAnyWorthwhile(Bench bench) {
  for (int colour = 0; colour < runeColours; ++colour)
    if (isWorthwhile(bench, colour)) return true;
  return false;
}

void draw() {
  const Node controls = panel();
  for (size_t place = 0; place < benchInfo().maxRunes; ++place) {
    const Node grid = placeOf(place).find("Grid");
    clear(grid);
    if (const Rune rune = s->places[place]) drawRune(GetPrefabsBase("RunePopUp/Rune_Collect", grid), rune);
  }
  const auto runes = runesOnBench();
  if (runes.size() == benchInfo().maxRunes) SelectedRune({});  // there is no place left
  const wire::RuneWork price = priceOf(runes);
  controls.text("BtnUpgrade/NeedGoldCount", Util::ToPrice(price.gold));
  controls.sprite("BtnUpgrade", runes.size() < benchInfo().minRunes ? "button_grey" : "button_green");
  if (s->bench == Bench::enhance) drawEnhancing(runes, price);
  else {
    const Node percent = controls.find("Percent/PercentText");
    if (benchInfo().isBig) percent.text(ownedOfPrice(int64_t(runes.size()), int64_t(benchInfo().maxRunes)));
    else s->percent.show(percent, price.percent(), "{0:0.##}%", 0.4f);
    controls.text("NeedFusionStoneCount",
                  ownedOfPrice(playerinfo::Data_int[ST_characterdata_int::composeStone], price.stones));
  }
  for (const BenchInfo& each : benches)
    diceRune.show(std::string("RuneFusion/") + each.tab + "/RedDot", isAnyWorthwhile(each.bench));
  UpdateRuneInventory();
}

const char* refusalKey(const Rune& rune, size_t place) {
  const auto others = runesOnBench();
  const bool hasMinimum =
      std::ranges::all_of(std::span(s->places).first(benchInfo().minRunes), [](const Rune& one) { return bool(one); });
  if (s->bench == Bench::enhance && place == 1 && !s->places[0]) return "PB_TEXT_BIGRUNE_NOT_INHANCE2";
  if (s->bench == Bench::fuse && place >= benchInfo().minRunes && !hasMinimum) return "PB_TEXT_RUNESLOTERROR1";
  if (others.empty()) return nullptr;
  const bool isSameColour = others[0].colour() == rune.colour(), isSameGrade = others[0].grade() == rune.grade();
  if (!isSameColour && !isSameGrade) return "PB_TEXT_NOSAMETYPEANDGRADE";
  if (!isSameColour) return "PB_TEXT_NOSAMETYPE";
  if (!isSameGrade) return "PB_TEXT_NOSAMEGRADE";
  return nullptr;
}

// Selects a rune of the same colour and grade: one tap then fills the next place. Enhanced runes must be selected by hand.
void selectSimilar(const Rune& rune) {
  const auto runes = fusibleRunes(rune.colour());
  const auto next =
      std::ranges::find_if(runes, [&](const Rune& other) { return other.grade() == rune.grade() && other.level() == 0; });
  if (next != runes.end()) SelectedRune(*next);
}

void flash(size_t place) { destroy(GetFxPrefab(benchInfo().isBig ? "RuneSetFX01" : "RuneSetFX02", placeOf(place)), 1); }

void OnClickRuneComposeSlot(size_t place) {
  Rune& placed = s->places[place];
  const Rune rune = selectedRune();
  if (placed) {
    SoundManager::Play(SoundType::Button12);
    if (!(rune == placed)) SelectedRune(placed);  // so that a tap can put it elsewhere
    placed = {};
    if (s->bench == Bench::enhance && place == 0) s->places = {};
  } else if (rune) {
    const char* key = refusalKey(rune, place);
    if (!key || !rune.isBig) SoundManager::Play(SoundType::Button11);
    if (key) return rune.isBig && !runesOnBench().empty() ? SimpleMessageBox(key) : MessageBox_TextKey("GM_BELL", key);
    placed = rune;
    if (s->bench == Bench::rankUp) selectSimilar(rune);
  }
  draw();
  if (placed) flash(place);
}

// Returns the runes on the bench, filled up with others of their colour and grade. If the bench is empty, returns runes of
// the lowest grade that has enough.
std::vector<Rune> filledBench() {
  auto runes = runesOnBench();
  const bool hasRunes = !runes.empty();
  const int colour = hasRunes ? runes[0].colour() : currentRuneColour();
  const auto all = fusibleRunes(colour);
  for (int grade = hasRunes ? runes[0].grade() : 0; grade < 6; ++grade) {
    for (const Rune& rune : all)
      for (int copies = rune.grade() == grade ? fusibleCopies(rune) : 0; copies > 0 && runes.size() < benchInfo().maxRunes;
           --copies)
        runes.push_back(rune);
    if (hasRunes || runes.size() >= benchInfo().minRunes) break;
    runes.clear();
  }
  return runes;
}

// Returns the rune on the bench and a second one as material. Enhanced runes are never picked as material.
std::vector<Rune> withMaterial() {
  auto runes = runesOnBench();
  if (runes.size() != 1) return runes;
  for (const Rune& rune : fusibleRunes(runes[0].colour()))
    if (rune.grade() == runes[0].grade() && rune.level() == 0) return {runes[0], rune};
  return {};
}

const char* tooFewKey() {
  constexpr std::array keys{"PB_TEXT_RUNE_NOT_COMPOSE1", "SVR_RUNE_COMPOSE_FAIL_NOREGISTRUNE_ALL",
                            "SVR_RUNE_COMPOSE_FAIL_NOREGISTRUNE"};
  return keys[size_t(s->bench) - 1];
}

void OnClickRuneComposeAutoSetting() {
  const size_t before = runesOnBench().size();
  if (before == benchInfo().maxRunes) return;
  const auto runes = s->bench == Bench::enhance ? withMaterial() : filledBench();
  if (s->places[0] && runes.empty()) return SimpleMessageBox("SVR_TEXT_LACKMETARIAL");
  if (runes.size() < benchInfo().minRunes) return SimpleMessageBox(tooFewKey());
  SoundManager::Play(SoundType::Button11);
  auto next = runes.begin();
  if (benchInfo().isBig) next += ptrdiff_t(before);  // big runes keep their places, small ones move up
  else if (before > 0) {
    SoundManager::Play(SoundType::Button12);
    s->places = {};
  }
  for (size_t place = 0; next != runes.end(); ++place) {
    if (s->places[place]) continue;
    s->places[place] = *next++;
    flash(place);
  }
  draw();
}

void send(const std::vector<Rune>& runes) {
  if (s->bench == Bench::enhance) return sendRuneAct(RuneAct::enhanceBig, {runes[0].key, runes[1].key});
  const std::string keys = join(runes, '#', &Rune::key);
  if (s->bench == Bench::rankUp) return sendRuneAct(RuneAct::rankUpBig, {keys, true});
  const int next =
      tables().rowWith({{RuneComposeTemaplate_::type, 0}, {RuneComposeTemaplate_::Grade, runes[0].grade() + 1}});
  next == 0 ? sendRuneAct(RuneAct::fuseHighest, {keys}) : sendRuneAct(RuneAct::fuseSelected, {keys, 1});
}

void OnClickRuneCompose() {
  const auto runes = runesOnBench();
  const wire::RuneWork price = priceOf(runes);
  if (runes.size() < benchInfo().minRunes) return SimpleMessageBox(tooFewKey());
  if (isMaxed(runes[0], s->bench)) return SimpleMessageBox("PB_TEXT_BIGRUNE_NOT_INHANCE1");
  if (playerinfo::Data_int[ST_characterdata_int::money] < price.gold) return SimpleMessageBox("PB_TEXT_NOTENOUGHGOLD");
  if (playerinfo::Data_int[ST_characterdata_int::composeStone] < price.stones)
    return SimpleMessageBox("SVR_RUNE_COMPOSE_FAIL_MSG2");
  s->outcome = {.title = benchInfo().title, .chance = price.percent()};
  for (const Rune& rune : runes) s->outcome.used.push_back(rune.kind());
  send(runes);
}

void explainRules() {
  std::string text = GetString(s->bench == Bench::fuse ? "UI_RuneRule_Normal" : "UI_RuneRule_Big");
  if (s->bench != Bench::fuse) text += "\n\n" + GetString("UI_RuneRule_Enhance");
  DiceMessageBox(GetString("UI_RuneRule_Title"), text);
}

// Shows or hides the red dots on the back buttons: a new rune is waiting on the rune page.
void showBackDots(bool on) {
  for (const BenchInfo& each : benches) diceRune.find("RuneFusion").find(each.panel).show("BtnBack/RedDot", on);
}

void open(Bench bench) {
  *s = {.bench = bench};
  const Node area = diceRune.find("RuneFusion");
  area.show(bench != Bench::closed);
  for (const char* part : {"AllRune", "DeckPage", "BtnGoFusion", "AutoMatch"}) diceRune.show(part, bench == Bench::closed);
  for (const BenchInfo& each : benches) {
    area.show(each.panel, each.bench == bench);
    area.show(each.tab + std::string("/Cover"), each.bench != bench);
  }
  setLockMode(false);
  if (bench == Bench::closed) return showBackDots(false);
  BackKeyManager::SetBackKeyAction(panel().find("BtnBack"));
  draw();
}

// Takes runes off the bench that have been used up, broken down or locked.
void removeUsedRunes() {
  for (Rune& rune : s->places)
    if (!rune.row() || fusibleCopies(rune) < 0) rune = {};
  draw();
}

// Plays a sound and reveals the result one second later.
Routine ComplateBigRuneEnhance(bool succeeded) {
  const OnScopeExit noTaps = blockTaps();
  SoundManager::Play(SoundType::SE_Rune_LevelUp);
  co_await Seconds(1);
  SoundManager::Play(succeeded ? SoundType::SE_Rune_Success : SoundType::SE_Rune_Failed);
  if (!diceRune || s->bench == Bench::closed) co_return;
  SelectedRune({});
  removeUsedRunes();  // the enhanced rune stays, ready for the next time
  if (succeeded) showBackDots(true);
}

void handleReply(const GameManager::Reply& reply) {
  using enum RuneAct;
  const auto act = RuneAct(reply.number(2));
  if (!diceRune || s->bench == Bench::closed) return;
  const int made = readInt(reply.text(3)).value_or(0);  // missing for requests that make nothing
  if (act == enhanceBig) return void(UIManager::instance->start(ComplateBigRuneEnhance(made > 0)));
  if (act != fuseSelected && act != fuseHighest && act != rankUpBig) return removeUsedRunes();
  SelectedRune({});
  InitRuneCompose();
  Outcome outcome = std::exchange(s->outcome, {});
  if (made > 0) outcome.made = {made, act == rankUpBig};
  outcome.consolation = firstOf(wire::readGoods(reply.text(4)));
  if (outcome.made) showBackDots(true);
  else PlayTutorialCastleEvent();
  showFusion(outcome);
}
const GameManager::OnSuccess replies{{PACKETTYPE::PT_ProcessRune, handleReply}};

}  // namespace

void ShowRuneCompose() {
  for (const BenchInfo& each : benches) {
    const Node bench = diceRune.find("RuneFusion"), controls = bench.find(each.panel);
    onClick(bench.find(each.tab), open, each.bench);
    for (size_t place = 0; place < each.maxRunes; ++place) {
      const Node slot = controls.find("Places").child(int(place));
      onSilentClick(slot, [place] { OnClickRuneComposeSlot(place); });
      explainWhenHeld(slot, [place] { return s->places[place]; });
    }
    onSilentClick(controls.find("BtnAutoSetting"), OnClickRuneComposeAutoSetting);
    onClick(controls.find("BtnRule"), explainRules);
    onClick(controls.find("BtnUpgrade"), OnClickRuneCompose);
    onClick(controls.find("BtnBack"), open, Bench::closed);
    if (each.bench != Bench::enhance)
      onClick(controls.find("AllFusion/All"), openBulkWindow, each.isBig ? BulkAction::rankUp : BulkAction::fuse);
  }
  onClick(diceRune.find("RuneFusion/NormalRuneFusion/BtnAllClear"), InitRuneCompose);
  open(Bench::fuse);
}

void InitRuneCompose() {
  s->places = {};
  draw();
}

void resetFusion() { *s = {}; }
Bench currentBench() { return s->bench; }

std::vector<Rune> fusibleRunes(int colour) {
  auto runes = spareRunes(colour, benchInfo().isBig);
  std::erase_if(runes, [](const Rune& rune) { return isMaxed(rune, s->bench) || fusibleCopies(rune) < 1; });
  return runes;
}

int fusibleCopies(const Rune& rune) { return spareCopies(rune) - int(std::ranges::count(s->places, rune)); }

bool isWorthwhile(Bench bench, int colour) {
  if (bench == Bench::enhance) return false;
  return maxSameGrade(bench, colour) >=
         (bench == Bench::rankUp ? wire::bigRunesToRankUp : number(systemDataTemplateID_::Rune_ResolveCount, 2));
}

bool isFusionWorthwhile() { return isAnyWorthwhile(Bench::fuse) || isAnyWorthwhile(Bench::rankUp); }

}  // namespace ProcessButton
