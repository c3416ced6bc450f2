#include "rune_screen.h"

#include "animated_number.h"
#include "best_runes.h"
#include "core/playerinfo.h"
#include "core/rune_bonus.h"
#include "core/signed_in.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/button.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/preferences.h"
#include "engine/scroll_view.h"
#include "engine/state.h"
#include "lobby/collection/dice_page.h"
#include "lobby/progression/combat_power.h"
#include "lobby/store/store_page.h"
#include "lobby/tutorial/further_lessons.h"
#include "net/handlers/inventory.h"
#include "net/reactions.h"
#include "rune_bulk.h"
#include "rune_fusion.h"
#include "rune_help.h"
#include "rune_stats.h"
#include "ui/animations.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/windows.h"

using playerinfo::ST_characterdata_int;
using TextManager::GetString;

namespace ProcessButton {
namespace {

struct Colour {
  const char *tab, *bigPlace, *places, *bonus;
};
constexpr std::array<Colour, runeColours> colours{
    {{"Bottom/RedRune", "AllRune/BigRune/RedBigRune", "AllRune/Red", "result/Red"},
     {"Bottom/YellowRune", "AllRune/BigRune/YellowBigRune", "AllRune/Yellow", "result/Yellow"},
     {"Bottom/BlueRune", "AllRune/BigRune/BlueBigRune", "AllRune/Blue", "result/Blue"}}};

constexpr int minGlowGrade = 3;  // runes of this grade and above glow

struct State {
  int colour = 0;  // of the open list
  Rune selected;   // selected in the list; a tap on a place puts it there
  bool isLocking = false;
  AnimatedNumber skillBonus;
};
PerLogin<State> s;

Node placeOf(int colour, int place) {
  const Colour& c = colours[size_t(colour)];
  return place == 0 ? diceRune.find(c.bigPlace) : diceRune.find(c.places).child(place - 1);
}

// Describes a rune. Without one, explains what to do on the open bench.
void explain(const Rune& rune) {
  constexpr std::array helpKeys{"UI_DiceRune_Help", "UI_RuneRule_Normal", "UI_RuneRule_Big", "UI_RuneRule_Enhance"};
  const Node info = diceRune.find("Bottom/RuneTypeContent/Stat");
  info.text("RuneInfo", TextManager::GetString(helpKeys[size_t(currentBench())]));
  for (const char* part : {"Name", "RuneStat", "Rune"}) info.show(part, bool(rune));
  info.show("RuneInfo", !rune);
  if (!rune) return;
  info.text("Name", rune.name());
  info.text("RuneStat", rune.effect());
  drawRune(info.find("Rune"), rune);
}

bool fits(int colour, int place) {
  return s->selected && s->selected.colour() == colour && s->selected.isBig == (place == 0);
}

// Shows where the selected rune can go, and which equipped runes are weaker.
void showPlaces() {
  for (int colour = 0; colour < runeColours; ++colour) {
    const RuneGroup group = runesOn(currentRunePage(), colour);
    for (int place = 0; place < runePlaces; ++place) {
      const Node button = placeOf(colour, place);
      const Rune& equipped = group[size_t(place)];
      button.show("Cover", s->selected && !fits(colour, place));
      button.show("SetEquip", fits(colour, place));
      button.show("SetLow", place > 0 && fits(colour, place) && equipped && equipped.strength() < s->selected.strength());
    }
  }
}

void tapTile(const Rune& rune, Node tile) {
  if (s->isLocking) return sendRuneAct(rune.isBig ? RuneAct::lockBig : RuneAct::lockSmall, {rune.row()});
  SoundManager::Play(SoundType::Button11);
  SelectedRune(rune);
  if (!s->selected) return;
  for (const Node other : tile.parent().children()) other.show(other == tile ? "Selected" : "runeCover");
}

void openList(int colour) {
  s->colour = colour;
  SetRuneReddot(colour, false);
  SelectedRune({});
  if (currentBench() == Bench::fuse || currentBench() == Bench::rankUp) InitRuneCompose();
  UpdateRuneInventory();
  diceRune.find("Bottom/RuneTypeContent/ScrollView").get<ScrollView>()->reset();
}

void tapPlace(int colour, int place) {
  const Rune equipped = runesOn(currentRunePage(), colour)[size_t(place)];
  if (s->selected && !fits(colour, place)) return;
  if (s->selected) {
    SoundManager::Play(SoundType::Button11);
    sendRuneAct(RuneAct::equipOne, {colour, place, s->selected.key});
  } else if (equipped) {
    SoundManager::Play(SoundType::Button12);
    sendRuneAct(RuneAct::unequip, {colour, place, equipped.key});
  }
  if (!s->selected && s->colour != colour) openList(colour);
}

void selectPage(int page) {
  UIManager::instance->start(
      MoveToObj(diceRune.find("DeckPage/DecSelect"), diceRune.find("DeckPage/" + std::to_string(page)), 5));
  SelectedRune({});
  sendRuneAct(RuneAct::selectPage, {page});
}

// Returns what the runes of a colour add to dice on tiles of that colour, as text.
std::string bonusOf(const RuneGroup& group) {
  constexpr std::array keys{"PB_RUNE_INFO_ATK", "PB_RUNE_INFO_CRI", "PB_RUNE_INFO_SPD"};
  const auto sums = statBonuses(group);
  std::string text;
  for (size_t stat = 0; stat < sums.size(); ++stat)
    if (sums[stat] > 0) addItem(text, '\n', formatText(GetString(keys[stat]), sums[stat]));
  return text;
}

float skillBonus() {
  float sum = 0;
  for (int colour = 0; colour < runeColours; ++colour) {
    sum += getRuneSpecialSkillAddDamagePercent(join(runesOn(currentRunePage(), colour), '#', &Rune::key));
  }
  return sum;
}

void drawTile(Node tile, const Rune& rune, int count) {
  drawRune(tile, rune, count);
  tile.show("Selected", rune == s->selected);
  tile.show("runeCover", s->selected && !(rune == s->selected));
  tile.add<Button>()->size = {96, 96};
  onSilentClick(tile, [rune, tile] { tapTile(rune, tile); });
  explainWhenHeld(tile, [rune] { return rune; });
}

constexpr const char* newRunesKey = "RuneReddot";
std::string newFlags() { return preferences::getText(FileManager::perAccount(newRunesKey), "0#0#0"); }

bool isFusing() { return currentBench() != Bench::closed; }
// Returns the runes to choose from, best first: for the page or, while the bench is open, for the bench.
std::vector<Rune> listedRunes(int colour) {
  if (!isFusing()) return freeRunes(colour);
  auto runes = fusibleRunes(colour);
  std::ranges::stable_sort(runes, std::greater(), &Rune::grade);
  return runes;
}
int copiesLeft(const Rune& rune) { return isFusing() ? fusibleCopies(rune) : freeCopies(rune); }

// True if the rune would improve the page. Big runes that are locked or used on another page don't count.
bool isWorthEquipping(const Rune& rune) { return isImprovement(rune) && (!rune.isBig || spareCopies(rune) > 0); }

void drawTab(int colour) {
  const Node tab = diceRune.find(colours[size_t(colour)].tab);
  const auto runes = listedRunes(colour);
  int copies = 0;
  for (const Rune& rune : runes) copies += copiesLeft(rune);
  tab.text("Label", std::to_string(copies));
  tab.show("Cover", colour != s->colour);
  tab.show("RedDot", isFusing() ? isWorthwhile(currentBench(), colour) : std::ranges::any_of(runes, isWorthEquipping));
  tab.show("New", !isFusing() && colour > 0 && colour != s->colour && Util::getdataparse(newFlags(), colour, '#') == "1");
}

// True for the strongest rune that would improve the page.
// If there is an empty place for each kind of small rune, true for all small runes.
bool isRecommended(const Rune& rune, const std::vector<Rune>& runes) {
  const RuneGroup group = runesOn(currentRunePage(), rune.colour());
  const auto best = std::ranges::find(runes, rune.isBig, &Rune::isBig);  // the list is sorted, best first
  const auto empty = std::count(group.begin() + 1, group.end(), Rune()),
             kinds = std::ranges::count_if(playerinfo::inventory_Rune, [&](const auto& owned) {
               const Rune other{owned.first};
               return other.row() && ownedCopies(other) > 0 && other.colour() == rune.colour();
             });
  return isImprovement(rune) && (rune.strength() == best->strength() || (!rune.isBig && kinds <= empty));
}

// Equal big runes share one tile, which represents the selected rune if it is among them.
void drawList(const std::vector<Rune>& runes) {
  const Node list = diceRune.find("Bottom/RuneTypeContent/ScrollView/Grid");
  clear(list);
  diceRune.show("Bottom/RuneTypeContent/None", runes.empty());
  for (auto rune = runes.begin(); rune != runes.end();) {
    const auto next = std::find_if(rune, runes.end(), [&](const Rune& other) {
      return other.kind() != rune->kind() || other.level() != rune->level();
    });
    const bool isChosen = std::find(rune, next, s->selected) != next;
    const Node tile = GetPrefabsBase("RunePopUp/Rune_Collect", list);
    drawTile(tile, isChosen ? s->selected : *rune, rune->isBig ? int(next - rune) : copiesLeft(*rune));
    tile.show("ArrowUp", !isFusing() && isRecommended(*rune, runes));
    tile.show("ArrowDown", !isFusing() && isOutclassed(*rune));
    rune = next;
  }
  list.get<Grid>()->reposition();
}

void redraw(const GameManager::Record&) {
  UpdateRunePlane();
  UpdateRuneInventory();
}

void EquipRune(const std::vector<std::string_view>& values) {
  if (!diceRune) return;
  const int place = parseInt(values.at(1));
  destroy(GetFxPrefab(place == 0 ? "RuneSetFX01" : "RuneSetFX02", placeOf(parseInt(values[0]), place)), 1);
}

void handleReply(const GameManager::Reply& reply) {
  const auto act = RuneAct(reply.number(2));
  const bool isEquipped = act == RuneAct::equipOne || act == RuneAct::unequip || act == RuneAct::equipBest;
  if (isEquipped || act == RuneAct::selectPage) GetCombatPowerFromServer(playerinfo::CombatPowerType::RuneGrade);
  if (isEquipped) EquipRuneComplate();
  UpdateRunePlane();
  UpdateRuneInventory();
  GameManager::updateRunePage();
}

const GameManager::Records records{{wire::BT_::updateUserRunePlane, redraw}, {wire::BT_::updateUserRuneInven, redraw}};
const GameManager::Reactions reactions{{wire::ReactionType::EquipRune, EquipRune}};
const GameManager::OnSuccess replies{{PACKETTYPE::PT_ProcessRune, handleReply}};

// Marks the colour of a new rune, unless the player is looking at its list.
void markNew(const Rune& rune) {
  if (rune.row() && !(diceRune && rune.colour() == s->colour)) SetRuneReddot(rune.colour(), true);
}
const GameManager::Gains gains{{GameManager::Gain::rune, [](int kind) { markNew({kind}); }},
                               {GameManager::Gain::bigRune, [](int key) { markNew({key, true}); }}};

}  // namespace

void OpenRuneInventory() {
  *s = {};
  resetFusion();
  openWindow(diceRune, "DiceRune/DiceRune", [] {
    SetRuneReddot(0, false);  // the tab that opens first never shows "New"
    GameManager::updateRunePage();
  });
  for (int colour = 0; colour < runeColours; ++colour) {
    onClick(diceRune.find(colours[size_t(colour)].tab), openList, colour);
    onClick(diceRune.find(colours[size_t(colour)].bonus).find("BtnRune"), ShowRuneDetailStat, colour);
    for (int place = 0; place < runePlaces; ++place) {
      onSilentClick(placeOf(colour, place), [=] { tapPlace(colour, place); });
      explainWhenHeld(placeOf(colour, place), [=] { return runesOn(currentRunePage(), colour)[size_t(place)]; });
    }
  }
  for (int page = 1; page <= 3; ++page) onClick(diceRune.find("DeckPage/" + std::to_string(page)), selectPage, page);
  onClick(diceRune.find("Goods/Gold/BtnPlus"), OnClickTopGoldAndDiaButton, diamondShop);
  onClick(diceRune.find("AutoMatch"), RuneAutoEquip);
  onClick(diceRune.find("Setting/BgSetting"), OpenRuneAutoSetting);
  onClick(diceRune.find("LockSetting/BgLockOff"), setLockMode, true);
  onClick(diceRune.find("LockSetting/BgLockOn"), setLockMode, false);
  onClick(diceRune.find("BtnGoFusion"), ShowRuneCompose);
  onClick(diceRune.find("BtnGoResolve"), [] {
    SelectedRune({});
    openBulkWindow(BulkAction::breakDown);
  });
  onClick(diceRune.find("SpecialPowerUp/BtnRule"), HelpPopupRune);
  onClick(diceRune.find("SpecialPowerUp/BtnRate"), ShowHelpShortPopUp, "UI_DiceSkin_SpecailSkillBuff",
          "UI_DiceRune_RateHelp");
  const Node marker = diceRune.find("DeckPage/DecSelect");
  marker.place(diceRune.find("DeckPage/" + std::to_string(currentRunePage())).position());
  SetRuneReddot(0, false);
  UpdateRunePlane();
  SelectedRune({});
  UpdateRuneInventory();
  explainRunes();
}

void explainWhenHeld(Node place, const std::function<Rune()>& which) {
  const auto area = place.get<TouchArea>();
  area->onHeld = [which] {
    if (const Rune rune = which()) explain(rune);
  };
  area->onPress = [](bool down) {
    if (!down) explain(s->selected);
  };
}

void setLockMode(bool on) {
  s->isLocking = on;
  SelectedRune({});
  diceRune.show("LockSetting/BgLockOn", on);
  diceRune.show("LockSetting/BgLockOff", !on);
  if (on) SimpleMessageBox("PB_TEXT_SELECTRUNE");
  UpdateRuneInventory();
}

Rune selectedRune() { return s->selected; }
int currentRuneColour() { return s->colour; }

void SelectedRune(const Rune& rune) {
  s->selected = rune == s->selected ? Rune() : rune;
  explain(s->selected);
  showPlaces();
  for (const Node tile : diceRune.find("Bottom/RuneTypeContent/ScrollView/Grid").children())
    for (const char* mark : {"Selected", "runeCover"}) tile.show(mark, false);
}

void UpdateRunePlane() {
  if (!diceRune) return;
  const int page = currentRunePage();
  for (int other = 1; other <= 3; ++other) {
    diceRune.show("DeckPage/" + std::to_string(other) + "/Up", other != page);
    diceRune.show("DeckPage/" + std::to_string(other) + "/Down", other == page);
  }
  for (int colour = 0; colour < runeColours; ++colour) {
    const RuneGroup group = runesOn(page, colour);
    for (int place = 0; place < runePlaces; ++place) {
      const Node grid = placeOf(colour, place).find("Grid");
      clear(grid);
      const Rune& rune = group[size_t(place)];
      placeOf(colour, place).show("EquipFX", rune.isBig && rune.row());
      if (!rune || !rune.row()) continue;
      const Node tile = GetPrefabsBase("RunePopUp/Rune_Collect", grid);
      drawRune(tile, rune);
      if (rune.grade() >= minGlowGrade) tile.show("fx/EquipFX_0" + std::to_string(rune.grade() + 1));
    }
    diceRune.text(colours[size_t(colour)].bonus, bonusOf(group));
  }
  s->skillBonus.show(diceRune.find("SpecialPowerUp/UpRate"), skillBonus(), "{0:F1}%", 1);
  diceRune.text("Goods/Gold/Sprite/GoldCount", Util::ToPrice(playerinfo::Data_int[ST_characterdata_int::money]));
  diceRune.text("Goods/Compose/Sprite/ComposeCount",
                Util::ToPrice(playerinfo::Data_int[ST_characterdata_int::composeStone]));
}

void UpdateRuneInventory() {
  if (!diceRune) return;
  for (int colour = 0; colour < runeColours; ++colour) drawTab(colour);
  const auto runes = listedRunes(s->colour);
  drawList(runes);
  diceRune.show("BtnGoFusion/RedDot", isFusionWorthwhile());
  diceRune.show("BtnGoResolve/RedDot", isBreakDownWorthwhile());
  if (s->selected && !std::ranges::count(runes, s->selected)) SelectedRune({});
  showPlaces();
}

bool RuneReddotUpdate() {
  return newFlags().find('1') != std::string::npos || isFusionWorthwhile() || isBreakDownWorthwhile();
}

void SetRuneReddot(int colour, bool isNew) {
  std::string flags = newFlags();
  if (const size_t place = size_t(2 * colour); place < flags.size()) flags[place] = isNew ? '1' : '0';
  preferences::set(FileManager::perAccount(newRunesKey), flags);
}

}  // namespace ProcessButton
