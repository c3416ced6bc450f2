#include "opening_summary.h"

#include "core/util.h"
#include "engine/button.h"
#include "engine/grid.h"
#include "engine/preferences.h"
#include "ui/loaders.h"
#include "ui/rewards.h"
#include "won_card.h"

namespace ProcessButton {
namespace {

// The cards first, as they came; then all that has no card of its own.
std::vector<Goods> inOrder(std::vector<Goods> won) {
  std::ranges::stable_partition(won, [](const Goods& goods) { return !goods.isPlain(); });
  return won;
}

void skipBoxes(Node toggle) {
  const std::string name = "StoreFxSkip" + FileManager::id;
  const auto skips = toggle.get<Toggle>();
  skips->set(preferences::getInt(name) == 1);
  skips->onChange([name](bool on) { preferences::set(name, int(on)); });
}

}  // namespace

void showSummary(const std::vector<Goods>& won, int box) {
  SoundManager::Play(SoundType::SE_RewardAllItem);
  openWindow(DiceAllOpenObj, "DiceChest/DiceAllOpen", {}, {"YesBtn2"});
  constexpr size_t many = 16;
  const Node scroll = DiceAllOpenObj.find("DiceGrid/ScrollView"), grid = scroll.find(won.size() < many ? "Grid2" : "Grid");
  for (const Goods& goods : inOrder(won)) {
    const Node item = GetPrefabsBase("DiceChest/DiceAllOpen_Item", grid);
    drawWonCard(item, goods);
    GameManager::SetSpriteAndNameForReactionReward(
        goods, {.ObjName = item.find("DiceName"), .Count = item.find("DiceGetNumber")});
    if (won.size() >= many) item.scaleTo(0.74f);
  }
  grid.get<Grid>()->reposition();
  DiceAllOpenObj.show("Toggle", box > 0);
  skipBoxes(DiceAllOpenObj.find("Toggle"));
}

}  // namespace ProcessButton
