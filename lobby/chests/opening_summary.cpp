#include "opening_summary.h"

#include "core/util.h"
#include "engine/button.h"
#include "engine/grid.h"
#include "engine/preferences.h"
#include "ui/ask_popup.h"
#include "ui/loaders.h"
#include "ui/rewards.h"
#include "won_card.h"

namespace ProcessButton {
namespace {

// The rarest cards first; all that has no card of its own comes last.
std::vector<Goods> inOrder(std::vector<Goods> won) {
  std::ranges::stable_sort(won, std::greater(),
                           [](const Goods& goods) { return std::pair(!goods.isPlain(), rarityOf(goods)); });
  return won;
}

void skipBoxes(Node toggle) {
  const std::string name = "StoreFxSkip" + FileManager::id;
  const auto skips = toggle.get<Toggle>();
  skips->set(preferences::getInt(name) == 1);
  skips->onChange = [name](bool on) { preferences::set(name, int(on)); };
}

const Questions questions{
    {eAskType::CloseSale, {"GM_BELL", asks("PB_TEXT_CLOSESTOREWITHSALE"), [](const auto&) { destroy(DiceAllOpenObj); }}}};

}  // namespace

void showSummary(const std::vector<Goods>& won, bool ofBox, Action closed) {
  SoundManager::Play(SoundType::SE_RewardAllItem);
  openWindow(DiceAllOpenObj, "DiceChest/DiceAllOpen", std::move(closed), {"YesBtn2"});
  constexpr size_t many = 16;
  const Node scroll = DiceAllOpenObj.find("DiceGrid/ScrollView"), grid = scroll.find(won.size() < many ? "Grid2" : "Grid");
  for (const Goods& goods : inOrder(won)) {
    const Node item = GetPrefabsBase("DiceChest/DiceAllOpen_Item", grid);
    drawWonCard(item, goods);
    GameManager::SetSpriteAndNameForReactionReward(goods,
                                                   {.ObjName = item.find("DiceName"), .Count = item.find("DiceGetNumber")});
    if (won.size() >= many) item.scaleTo(0.74f);
  }
  grid.get<Grid>()->reposition();
  DiceAllOpenObj.show("Toggle", ofBox);
  skipBoxes(DiceAllOpenObj.find("Toggle"));
}

}  // namespace ProcessButton
