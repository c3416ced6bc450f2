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
#include "ui/ask_popup.h"
#include "ui/back_key.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/rewards.h"
#include "ui/windows.h"

namespace ProcessButton {
namespace {

struct State {
  std::deque<Goods> OpenChestResultList;  // still to be shown one by one
  std::vector<Goods> AllGetGoodsList;
};
PerLogin<State> s;

// These are worth a look of their own, in this order; the last won comes first.
constexpr std::array shown{goodsType::dice, goodsType::bigRune, goodsType::rune, goodsType::SkinDice};
bool isShownAlone(const Goods& won) { return std::ranges::count(shown, won.type) > 0; }

// Equal goods count as one; lent dice stay apart from owned ones.
std::vector<Goods> addedUp(const std::vector<Goods>& won) {
  std::vector<Goods> all;
  for (const Goods& goods : won) {
    const auto same = std::ranges::find_if(all, [&](const Goods& other) {
      return std::tie(other.type, other.which, other.seconds) == std::tie(goods.type, goods.which, goods.seconds);
    });
    if (same == all.end()) all.push_back(goods);
    else same->count += goods.count;
  }
  return all;
}

const GameManager::DiceRow* dieOf(const Goods& won) {
  if (won.type != goodsType::dice || won.seconds > 0) return nullptr;
  const auto key = readInt(playerinfo::GetInventoryDiceByid(won.which, playerinfo::ST_Inventory_Dice::index));
  return key ? playerinfo::inventory_Dice.find(*key) : nullptr;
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

void showProgress(const Goods& won) {
  const auto* die = dieOf(won);
  const Node gauge = DiceChestOpenObj.find("Information/Gage");
  const auto progress = die ? GameManager::progressOf(*die) : GameManager::Progress{};
  gauge.show(progress.cost.has_value());
  if (!progress.cost) return;
  const int before = std::max(progress.cards - int(won.count), 0);
  DiceChestOpenObj.show("IconDice/Notice", progress.cards == won.count - 1);  // its first card became the die itself
  UIManager::instance->start(UpdateGetDiceExp(progress, before));
}

void CheckOpenChestResult();

void ShowAllGetList() {
  s->OpenChestResultList.clear();
  destroy(DiceChestOpenObj);
  const auto all = std::exchange(s->AllGetGoodsList, {});
  if (all.empty() || (all.size() == 1 && isShownAlone(all[0]))) return;
  SoundManager::Play(SoundType::SE_RewardAllItem);
  openWindow(DiceAllOpenObj, "DiceChest/DiceAllOpen", {}, {"YesBtn2"});
  const Node grid = DiceAllOpenObj.find("DiceGrid/ScrollView/Grid");
  for (const Goods& won : all) {
    const Node item = GetPrefabsBase("DiceChest/DiceAllOpen_Item", grid);
    GameManager::SetSpriteAndNameForReactionReward(
        won, {.Obj = item.find("Character"), .ObjName = item.find("DiceName"), .Count = item.find("DiceGetNumber")});
  }
  grid.get<Grid>()->reposition();
}

void CheckOpenChestResult() {
  destroy(DiceChestOpenObj);
  if (s->OpenChestResultList.empty()) return ShowAllGetList();
  const Goods won = s->OpenChestResultList.front();
  s->OpenChestResultList.pop_front();
  const auto* die = dieOf(won);
  const bool legend = die && GameManager::gradeOf(won.which) == GameManager::legendary;
  SoundManager::Play(legend ? SoundType::SE_LegendGhach : SoundType::SE_NormalGhach);
  DiceChestOpenObj = GetPrefabs("DiceChest/DiceChestOpen");
  GameManager::SetSpriteAndNameForReactionReward(won, {.Obj = DiceChestOpenObj.find("IconDice"),
                                                       .ObjName = DiceChestOpenObj.find("Information/DiceName"),
                                                       .Count = DiceChestOpenObj.find("Information/DiceGetNumber")});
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
  s->AllGetGoodsList = addedUp(wire::readGoods(goods));
  s->OpenChestResultList.clear();
  for (const goodsType type : shown)
    for (auto won = s->AllGetGoodsList.rbegin(); won != s->AllGetGoodsList.rend(); ++won)
      if (won->type == type) s->OpenChestResultList.push_back(*won);
  const auto flies = [](const Goods& only) {
    return PlayRewardGainEffect(only.type, saturate<int>(std::max(15., double(only.count) / 10)), {});
  };
  if (s->AllGetGoodsList.size() == 1 && flies(s->AllGetGoodsList[0])) s->AllGetGoodsList.clear();  // it needs no window
  else CheckOpenChestResult();
}

}  // namespace ProcessButton
