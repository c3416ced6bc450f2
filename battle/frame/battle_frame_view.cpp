// Swaps the two boards on the screen, so that the other one is near the thumb. The rules stay the same.
#include "battle/base/object_pool.h"
#include "battle/frame/battle_frame.h"

namespace {

struct OnField : Component {  // marks the parts of a screen's template that swap places with the boards
  float lift = 0;             // offset of the centre around which the part is turned
  void read(const Attributes& attributes) override { lift = attributes.number("lift"); }
};
const Registered<OnField> registered("OnField");

}  // namespace

void BattleFrame::swapBoards(bool swapped) {
  Rotate = swapped;
  std::optional<Vec2> middle;
  if (swapped) middle = (my_player_me.node().position() + my_player_you.node().position()) * 0.5f;
  for (const auto& part : screen().all<OnField>(true))
    part.node().showUpsideDown(middle ? std::optional(*middle + Vec2{0, part->lift}) : middle);
  const auto pool = ObjectPoolManager::instance;
  for (const Node objects :
       {pool->PlayerMonsterPoolObject.parent(), pool->MissilePoolObject, pool->PoolObject, pool->PoolObjectBack})
    objects.showUpsideDown(middle);
  for (const auto& board : {my_player_me, my_player_you})
    for (const auto& die : board ? board->dice() : std::vector<Ref<Character>>())
      die->actionbuffCheck(false);  // redraws the arrows to its neighbours
}
