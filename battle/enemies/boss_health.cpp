// While bosses fight, the middle of a duel shows how much health they have left on each side.
#include "battle/enemies/monstergenerate.h"

namespace {

class BossHealth : public Component {
 public:
  void update() override {
    const auto monsters = monstergenerate::instance;
    if (!monsters) return;
    show(node().find("Mine"), monsters->playerMonsterList);
    show(node().find("Theirs"), monsters->enemyMonsterList);
  }

 private:
  static void show(Node bar, const std::vector<Ref<Monster>>& monsters) {
    int64_t left = 0, full = 0;
    int kind = 0;
    for (const auto& monster : monsters) {
      if (!monster || !monster->isBoss()) continue;
      left += monster->hp;
      full += monster->hp_max;
      kind = int(monster->bosskind());
    }
    bar.show(full > 0);
    if (full < 1) return;
    bar.fill("", float(double(left) / double(full)));
    bar.sprite("Boss", Monster::pictureOfBoss(kind));
  }
};

const Registered<BossHealth> registered("BossHealth");

}  // namespace
