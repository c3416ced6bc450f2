#include "chest_opening.h"

#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/button.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/state.h"
#include "lobby/collection/dice_cards.h"
#include "lobby/shell/reward_gain.h"
#include "net/reactions.h"
#include "ui/animations.h"
#include "ui/ask_popup.h"
#include "ui/back_key.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/rewards.h"

namespace ProcessButton {
namespace {

struct Won {
  goodsType type = goodsType::none;
  std::string value{};  // which one; of plain goods: how much
  int count = 1;
};

struct State {
  std::deque<Won> OpenChestResultList;  // still to be shown one by one
  std::vector<Won> AllGetGoodsList;
};
PerScene<State> s;

// These are worth a look of their own, in this order; the last won comes first.
constexpr std::array shown{goodsType::dice, goodsType::bigRune, goodsType::rune, goodsType::SkinDice};
bool isShownAlone(const Won& won) { return std::ranges::count(shown, won.type) > 0; }

std::vector<Won> read(std::string_view goods) {
  std::vector<Won> all;
  for (const auto entry : split(goods, '&')) {
    const auto fields = split(entry, '*');
    if (fields.size() < 2 || fields[0].empty() || fields[1].empty()) continue;
    all.push_back(
        {goodsType(parseInt(fields[0])), std::string(fields[1]), fields.size() > 2 ? readInt(fields[2]).value_or(1) : 1});
  }
  return all;
}

const GameManager::DiceRow* dieOf(const Won& won) {
  if (won.type != goodsType::dice) return nullptr;
  const auto key = readInt(playerinfo::GetInventoryDiceByid(parseInt(won.value), playerinfo::ST_Inventory_Dice::index));
  return key ? playerinfo::inventory_Dice.find(*key) : nullptr;
}

void draw(const Won& won, Node picture, Node name, Node count) {
  GameManager::SetSpriteAndNameForReactionReward(std::to_string(int(won.type)), won.value,
                                                 {.Obj = picture, .ObjName = name, .bGoodsName = true});
  count.text("x" + (isShownAlone(won) ? std::to_string(won.count) : won.value));
}

// The cards of a die add up on its way to the next level.
Routine UpdateGetDiceExp(GameManager::Progress now, int before) {
  const Node gauge = DiceChestOpenObj.find("Information/Gage");
  constexpr float duration = 0.8f;
  co_await RealSeconds(0.2f);
  for (float time = 0; gauge; time += Clock::tickSeconds) {
    const float cards = mix(float(before), float(now.cards), std::min(time / duration, 1.f));
    gauge.get<ProgressBar>()->set(cards / float(*now.cost));
    gauge.text("DiceNumb", std::to_string(int(cards)) + "/" + std::to_string(*now.cost));
    if (time >= duration) break;
    co_await NextTick();
  }
  DiceChestOpenObj.show("UpgradePossible", now.enough());
}

void showProgress(const Won& won) {
  const auto* die = dieOf(won);
  const Node gauge = DiceChestOpenObj.find("Information/Gage");
  const auto progress = die ? GameManager::progressOf(*die) : GameManager::Progress{};
  gauge.show(progress.cost.has_value());
  if (!progress.cost) return;
  const int before = std::max(progress.cards - won.count, 0);
  DiceChestOpenObj.show("IconDice/Notice", progress.cards == won.count - 1);  // its first card became the die itself
  UIManager::instance->start(UpdateGetDiceExp(progress, before));
}

void CheckOpenChestResult();

void ShowAllGetList() {
  s->OpenChestResultList.clear();
  destroy(DiceChestOpenObj);
  const auto all = std::exchange(s->AllGetGoodsList, {});
  if (all.size() < 2) return;
  SoundManager::Play(SoundType::SE_RewardAllItem);
  destroy(DiceAllOpenObj);
  DiceAllOpenObj = GetPrefabs("DiceChest/DiceAllOpen");
  const Node grid = DiceAllOpenObj.find("DiceGrid/ScrollView/Grid");
  for (const Won& won : all) {
    const Node item = GetPrefabsBase("DiceChest/DiceAllOpen_Item", grid);
    draw(won, item.find("Character"), item.find("DiceName"), item.find("DiceGetNumber"));
  }
  grid.get<Grid>()->reposition();
  onClick(DiceAllOpenObj.find("YesBtn2"), destroyobj, DiceAllOpenObj);
  BackKeyManager::SetBackKeyAction(DiceAllOpenObj.find("YesBtn2"));
}

void CheckOpenChestResult() {
  destroy(DiceChestOpenObj);
  if (s->OpenChestResultList.empty()) return ShowAllGetList();
  const Won won = s->OpenChestResultList.front();
  s->OpenChestResultList.pop_front();
  const auto* die = dieOf(won);
  const bool legend = die && GameManager::gradeOf(parseInt(won.value)) == GameManager::legendary;
  SoundManager::Play(legend ? SoundType::SE_LegendGhach : SoundType::SE_NormalGhach);
  DiceChestOpenObj = GetPrefabs("DiceChest/DiceChestOpen");
  draw(won, DiceChestOpenObj.find("IconDice"), DiceChestOpenObj.find("Information/DiceName"),
       DiceChestOpenObj.find("Information/DiceGetNumber"));
  DiceChestOpenObj.show("LegendFX", legend);
  showProgress(won);
  const bool last = s->OpenChestResultList.empty();
  DiceChestOpenObj.show("OpenAll", !last);
  for (const char* button : {"Yes", "Background"}) onClick(DiceChestOpenObj.find(button), CheckOpenChestResult);
  onClick(DiceChestOpenObj.find("OpenAll"), ShowAllGetList);
  BackKeyManager::SetBackKeyAction(DiceChestOpenObj.find("Yes"));
}

const Questions questions{{eAskType::CloseSale, {"GM_BELL", asks("PB_TEXT_CLOSESTOREWITHSALE")}}};

void receive(const std::vector<std::string_view>& values) { openResults(values[0]); }
const GameManager::Reactions reactions{{wire::ReactionType::openchest, receive}, {wire::ReactionType::buystore, receive}};

}  // namespace

void openResults(std::string_view goods) {
  destroy(DiceChestObj);
  s->AllGetGoodsList = read(goods);
  s->OpenChestResultList.clear();
  for (const goodsType type : shown)
    for (auto won = s->AllGetGoodsList.rbegin(); won != s->AllGetGoodsList.rend(); ++won)
      if (won->type == type) s->OpenChestResultList.push_back(*won);
  if (s->AllGetGoodsList.size() != 1 || isShownAlone(s->AllGetGoodsList[0])) return CheckOpenChestResult();
  const Won only = std::exchange(s->AllGetGoodsList, {})[0];  // a single sum of money needs no window
  PlayRewardGainEffect(only.type, std::max(15, parseInt(only.value) / 10), {});
}

}  // namespace ProcessButton
