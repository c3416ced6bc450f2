// Who comes back into a battle finds it as it was: what one machine writes, another restores and would write alike.
#include "battle/board/kinds.h"
#include "battle/enemies/collision_object.h"
#include "battle/enemies/missile.h"
#include "battle/modes_live/live_battle.h"
#include "tests/modes_local/field_test.h"

namespace {

using GameManager::BT_battle;

struct Texts {
  std::string boards, monsters, shots, ground;
};

// Equal but for the last digits of numbers.
testing::AssertionResult alike(std::string_view one, std::string_view other) {
  const auto field = [](std::string_view& rest) {
    const size_t end = std::min(rest.find_first_of("#^|~&`_"), rest.size());
    const std::string_view found = rest.substr(0, end);
    rest.remove_prefix(std::min(end + 1, rest.size()));
    return found;
  };
  for (std::string_view a = one, b = other; !a.empty() || !b.empty();) {
    const size_t at = one.size() - a.size();
    const auto left = field(a), right = field(b);
    if (left == right) continue;
    const auto x = readFloat(left), y = readFloat(right);
    if (x && y && std::abs(*x - *y) <= 0.01f + std::abs(*x) * 1e-5f) continue;
    return testing::AssertionFailure() << left << " is not " << right << " behind " << one.substr(at > 200 ? at - 200 : 0, std::min<size_t>(at, 200));
  }
  return testing::AssertionSuccess();
}

struct Snapshot : FieldTest {
  static Texts write() {
    return {BattleManager::instance->streamUser(), BattleManager::instance->streamMonster(), missilemanager::instance->stream(),
            ObjectPoolManager::instance->SubMissileStream(false)};
  }
  static void receive(BT_battle type, const std::string& user, const std::string& data) {
    GameManager::ParsePacket("0*" + std::to_string(int(type)) + "," + user + "," + data + ",1$");
  }
  void beginAnew() {
    close();
    open();
    battle = beginEmpty();
    for (const bool isme : {true, false}) {
      side(isme).RedRune = side(isme).YellowRune = side(isme).BlueRune = {100, 100, 100, 0};
      side(isme).TileRuneInfoArray = {};
    }
  }
  void restore(const Texts& texts, const std::string& writer) {
    beginAnew();
    const auto draws = BattleManager::instance->randCountList();
    receive(BT_battle::streamdataUser, writer, texts.boards);
    receive(BT_battle::streamdataMonster, writer, texts.monsters);
    receive(BT_battle::streamdataMissile, writer, texts.shots);
    receive(BT_battle::streamdataSubMissileCombine, writer, texts.ground);
    receive(BT_battle::streamdataSubMissile, writer, "");
    EXPECT_EQ(BattleManager::instance->randCountList(), draws) << "a restore must leave the shared chance alone";
  }
  // Thirty kinds on both boards, against monsters and a boss.
  void fill(int firstKind) {
    beginAnew();
    for (const bool isme : {true, false}) {
      player& owner = side(isme);
      for (int colour = 1; colour <= 3; ++colour) {
        owner.TileRuneInfoArray[size_t(colour * 4)] = {true, colour, 3, colour * 2};
        owner.layRune(colour * 4);
      }
      for (int tile = 0; tile < board::tiles; ++tile) {
        const int kind = (firstKind + (isme ? tile : tile + board::tiles)) % (int(dicekind::max) - 1) + 1;
        owner.place(tile, kind, 1 + tile % 15, 1, 1 + tile % 7, {}, false);
      }
      owner.specialSkill_StackCount = {3, 12, 5, 0, 7};
      owner.hp = isme ? 3 : 2;
      for (int i = 0; i < 6; ++i) send(1 + i % 3, 10'000'000'000, isme), run(0.3f);
      send(4 + firstKind / 30, 20'000'000'000, isme);
    }
    run(4);
    side().dice()[3]->Stun(3000);
    side(false).dice()[5]->stone(4000);
    int index = 0;
    for (const auto& [name, objects] : ObjectPoolManager::instance->SubMissilePoolDict)
      for (const Node object : objects) object.get<CollisionObject>()->index = ++index;
  }
  static void expectAlike(const Texts& one, const Texts& other) {
    EXPECT_TRUE(alike(one.boards, other.boards));
    EXPECT_TRUE(alike(one.monsters, other.monsters));
    EXPECT_TRUE(alike(one.shots, other.shots));
    EXPECT_TRUE(alike(one.ground, other.ground));
  }
};

TEST_F(Snapshot, IsWrittenAgainAsItWasRestored) {
  for (const int firstKind : {0, 30, 60}) {
    fill(firstKind);
    const Texts before = write();
    EXPECT_GT(before.shots.size() + before.ground.size(), 100u);
    restore(before, "me");
    expectAlike(before, write());
    restore(before, "other");   // there the sides are exchanged and turned, and here once more
    const Texts there = write();
    EXPECT_FALSE(alike(before.monsters, there.monsters));
    restore(there, "other");
    expectAlike(before, write());
    run(3);
  }
}

}  // namespace
