#include "rune_fusion.h"

#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/state.h"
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

constexpr int fewest = 3, most = 8;

struct State {
  bool isOpen = false;
  std::array<Rune, most> places;
};
PerLogin<State> s;

Node panel() { return diceRune.find("RuneFusion"); }
Node placeOf(int place) { return panel().find("NormalRuneFusion/RuneMaterial" + std::to_string(place + 1)); }

std::vector<Rune> chosen() {
  std::vector<Rune> runes;
  std::ranges::copy_if(s->places, std::back_inserter(runes), [](const Rune& rune) { return bool(rune); });
  return runes;
}

int lastGrade() { return number(systemDataTemplateID_::runecomposegrade, 1); }

struct Price {
  int gold = 0, stones = 0;
  float chance = 0;  // in percent
};

// The stones are always paid, so what they add always counts.
Price priceOf(const std::vector<Rune>& runes) {
  using enum RuneComposeTemaplate_;
  const int row = runes.empty() ? 0 : readInt(GetRuneComposeTemplateIndex(runes[0].grade(), "0")).value_or(0);
  if (row == 0) return {};
  const int further = std::max(int(runes.size()) - fewest, 0);
  const int rate = number(Rate, row) + number(AddComposeStoneRate, row) + further * number(AddRuneRate, row);
  return {number(NeedGold, row) + further * number(AddGold, row), number(NeedComposeStone, row),
          int(runes.size()) < fewest ? 0 : std::min(float(rate) / 100, 100.f)};
}

void draw() {
  const Node controls = panel().find("NormalRuneFusion");
  for (int place = 0; place < most; ++place) {
    const Node grid = placeOf(place).find("Grid");
    clear(grid);
    if (!s->places[size_t(place)]) continue;
    const Node tile = instantiate("RunePopUp/Rune_Collect", grid);
    drawRune(tile, s->places[size_t(place)]);
  }
  const Price price = priceOf(chosen());
  controls.text("Percent/PercentText", toText(price.chance, "0.#") + "%");
  controls.text("NeedFusionStoneCount",
                ownedOfPrice(playerinfo::Data_int[ST_characterdata_int::composeStone], price.stones));
  controls.text("BtnUpgrade/NeedGoldCount", std::to_string(price.gold));
  UpdateRuneInventory();
}

const char* refusal(const Rune& rune, int place) {
  const auto others = chosen();
  if (!others.empty() && others[0].colour() != rune.colour()) return "PB_TEXT_NOSAMETYPE";
  if (!others.empty() && others[0].grade() != rune.grade()) return "PB_TEXT_NOSAMEGRADE";
  const bool firstOnes =
      std::all_of(s->places.begin(), s->places.begin() + fewest, [](const Rune& one) { return bool(one); });
  return place >= fewest && !firstOnes ? "PB_TEXT_RUNESLOTERROR1" : nullptr;
}

void OnClickRuneComposeSlot(int place) {
  Rune& there = s->places[size_t(place)];
  const Rune rune = selectedRune();
  if (there) {
    SoundManager::Play(SoundType::Button12);
    there = {};
  } else if (rune) {
    if (const char* key = refusal(rune, place)) return MessageBox_TextKey(false, "GM_BELL", key);
    SoundManager::Play(SoundType::Button11);
    there = rune;
  }
  draw();
}

// The weakest group of the open list that is large enough; or more of those that lie there already.
void OnClickRuneComposeAutoSetting() {
  auto runes = chosen();
  const bool goesOn = !runes.empty();
  const int colour = goesOn ? runes[0].colour() : openRuneColour();
  for (int grade = goesOn ? runes[0].grade() : 0; grade < lastGrade(); ++grade) {
    for (const Rune& rune : fusibleRunes(colour))
      for (int copies = rune.grade() == grade ? fusibleCopies(rune) : 0; copies > 0 && int(runes.size()) < most; --copies)
        runes.push_back(rune);
    if (goesOn || int(runes.size()) >= fewest) break;
    runes.clear();
  }
  if (int(runes.size()) < fewest) return SimpleMessageBox("PB_TEXT_RUNE_NOT_COMPOSE1", "", "", true);
  SoundManager::Play(SoundType::Button11);
  s->places = {};
  std::ranges::copy(runes, s->places.begin());
  draw();
}

void OnClickRuneCompose() {
  OnButtonClickSoundPlay();
  const auto runes = chosen();
  const Price price = priceOf(runes);
  if (int(runes.size()) < fewest) return SimpleMessageBox("PB_TEXT_RUNE_NOT_COMPOSE1");
  if (playerinfo::Data_int[ST_characterdata_int::money] < price.gold) return SimpleMessageBox("PB_TEXT_NOTENOUGHGOLD");
  if (playerinfo::Data_int[ST_characterdata_int::composeStone] < price.stones)
    return SimpleMessageBox("SVR_RUNE_COMPOSE_FAIL_MSG2");
  const std::string keys = join(runes, '#', &Rune::key);
  const bool isHighest = GetRuneComposeTemplateIndex(runes[0].grade() + 1, "0").empty();
  sendpackettext(PACKETTYPE::PT_ProcessRune, isHighest ? "7," + keys : "3," + keys + ",1");
}

// It lies where the rune page is otherwise.
void open(bool on) {
  OnButtonClickSoundPlay();
  *s = {.isOpen = on};
  panel().show(on);
  for (const char* part : {"AllRune", "DeckPage", "BtnGoFusion", "BtnGoResolve"}) diceRune.show(part, !on);
}

void close() {
  open(false);
  SelectedRune({});
  UpdateRuneInventory();
}

// What came in the place of a rune.
std::string byProduct(const std::string& list) {
  const Goods goods = firstOf(wire::readGoods(list));
  return goods ? formatText(GetString("PB_TEXT_GETITEM"), getGoodsName(goods), goods.count) : "";
}

}  // namespace

void ShowRuneCompose() {
  open(true);
  const Node controls = panel().find("NormalRuneFusion");
  for (int place = 0; place < most; ++place) onClick(placeOf(place), OnClickRuneComposeSlot, place);
  onClick(controls.find("BtnAutoSetting"), OnClickRuneComposeAutoSetting);
  onClick(controls.find("BtnAllClear"), InitRuneCompose);
  onClick(controls.find("BtnUpgrade"), OnClickRuneCompose);
  onClick(controls.find("AllFusion/All"), openBulk, Bulk::fuse);
  onClick(controls.find("BtnBack"), close);
  BackKeyManager::SetBackKeyAction(controls.find("BtnBack"));
  onClick(panel().find("Result/Back"), SetActiveObject, panel().find("Result"), false);
  SelectedRune({});
  InitRuneCompose();
}

void InitRuneCompose() {
  s->places = {};
  draw();
}

void forgetFusion() { *s = {}; }
bool isFusing() { return s->isOpen; }

std::vector<Rune> fusibleRunes(int colour) {
  auto runes = spareRunes(colour);
  std::erase_if(runes, [](const Rune& rune) { return rune.grade() >= lastGrade() || fusibleCopies(rune) < 1; });
  return runes;
}

bool isFusionWorthwhile() {
  const int enough = number(systemDataTemplateID_::Rune_ResolveCount, 2);
  std::map<std::pair<int, int>, int> groups;  // copies that stand on no page, by colour and grade
  for (const auto& [key, row] : playerinfo::inventory_Rune) {
    const Rune rune{key};
    if (!rune.row() || rune.grade() >= lastGrade()) continue;
    groups[{rune.colour(), rune.grade()}] += ownedCopies(rune) - copiesOn(1, rune) - copiesOn(2, rune) - copiesOn(3, rune);
  }
  return std::ranges::any_of(groups, [enough](const auto& group) { return group.second >= enough; });
}

int fusibleCopies(const Rune& rune) { return spareCopies(rune) - int(std::ranges::count(s->places, rune)); }

void runeComposed(const GameManager::Reply& reply) {
  const int command = reply.number(2);
  if (!diceRune || (command != 3 && command != 7)) return;
  const Rune rune{reply.number(3)};
  const Node result = panel().find("Result");
  SoundManager::Play(rune ? SoundType::SE_Rune_Success : SoundType::SE_Rune_Failed);
  result.show("success", bool(rune));
  result.show("Rune", bool(rune));
  if (rune) drawRune(result.find("Rune"), rune);
  result.text("Name", rune ? rune.name() : GetString("UI_DiceRune_Failed"));
  result.text("RuneInfo", rune ? rune.effect() : byProduct(reply.text(4)));
  result.show();
  SelectedRune({});
  InitRuneCompose();
}

}  // namespace ProcessButton
