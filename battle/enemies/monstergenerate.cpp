#include "battle/enemies/monstergenerate.h"

#include "core/game_data.h"
#include "engine/format.h"

using namespace GameDataManager;

namespace {
const Registered<monstergenerate> registered("monstergenerate");
}

void monstergenerate::Init(int mode) {
  CurrentMode = mode;
  WaveDefaultHP = LastSpawndMonsterHP = parseLong(cell(monsterGeneratorTemplate_::DefaultHp, mode));
}

void monstergenerate::InitSpawnTime() {
  SpawnMonsterTime = {0, interval(1), interval(2)};
  StartSpawnTime = 0;
  iSpawnStackCount_me = iSpawnStackCount_you = 0;
}

void monstergenerate::resetWave(bool growHp) {
  SpawnCount = SpawnTotalCount = SpawnTotalCountPlayer = SpawnTotalCountEnemy = 0;
  SpawnCountList = SpawnCountList_CoopEnemy = {};
  if (growHp)
    WaveDefaultHP = saturate<int64_t>(double(LastSpawndMonsterHP) *
                                      number(monsterGeneratorTemplate_::Next_Wave_Increase_HP, CurrentMode) / 10000);
}

void monstergenerate::close() {
  stopRoutines();
  ClearMonsterPool();
  myLists_ = theirLists_ = {};
}

// Lists of targets

// Collects the monsters that can be hit. Returns false if the field is empty.
bool monstergenerate::collect(bool isme, std::vector<Ref<Monster>>& all) const {
  all = monsterList(isme);
  if (BattleMode::current && !BattleMode::current->isOtherBoardRotated()) {  // both paths share a lane
    for (const auto& monster : monsterList(!isme))
      if (monster && monster->isme_coop) all.push_back(monster);
  }
  const auto isSpirit = [](const auto& monster) { return monster && monster->movetype == Monster::spirit; };
  std::erase_if(all, isSpirit);  // spirits vanish at different times on each machine: they must not count
  const bool occupied = !all.empty();
  std::erase_if(all, [](const auto& monster) { return !monster || !monster->isfield || monster->hp < 1; });
  return occupied;
}

// Sorts the highest values first and keeps the order of equal ones. An insertion sort needs no extra memory, and the lists
// are short and change little between ticks.
void monstergenerate::sort(std::vector<Ref<Monster>>& monsters, auto value) {
  const auto higher = [&](const auto& a, const auto& b) { return value(*a) > value(*b); };
  for (auto at = monsters.begin(); at != monsters.end(); ++at)
    std::rotate(std::upper_bound(monsters.begin(), at, *at, higher), at, at + 1);
}

void monstergenerate::update() {
  for (const bool isme : {true, false}) {
    Lists& side = isme ? myLists_ : theirLists_;
    side.occupied = collect(isme, side.all);
    side.byDistance = side.byHp = side.all;
    sort(side.byDistance, [](const Monster& monster) { return monster.totalwork; });
    sort(side.byHp, [](const Monster& monster) { return monster.hp; });
  }
}

std::vector<Ref<Monster>> monstergenerate::within(bool isme, Vec2 middle, float radius) const {
  std::vector<Ref<Monster>> near;
  for (const auto& monster : targets(isme))
    if (monster && isWithin(monster->node().world(), middle, radius)) near.push_back(monster);
  return near;
}

Node monstergenerate::findTopObject(bool isme, int index) const {
  const auto& monsters = lists(isme).byDistance;
  return size_t(index) < monsters.size() ? monsters[size_t(index)].node() : Node();
}

Node monstergenerate::findmonster_maxhp(bool isme) const {
  const auto& monsters = lists(isme).byHp;
  return monsters.empty() ? Node() : monsters[0].node();
}

Node monstergenerate::findnotexistbuff(bool isme, BattleManager::bufftype id) const {
  Node first;
  for (const auto& monster : lists(isme).byDistance) {
    if (!monster || !monster->isfield) continue;
    if (!monster->existbuff(id)) return monster.node();
    if (!first) first = monster.node();
  }
  return first;
}

// Draws even if no monster can be hit, because both machines must draw equally often. Only an empty field takes no draw.
Node monstergenerate::findmonster_random(int slot, bool isme) const {
  if (!lists(isme).occupied) return {};
  const auto& monsters = lists(isme).all;
  const int index = BattleManager::instance->getrandomnumber(slot, 0, int(monsters.size()));
  return monsters.empty() ? Node() : monsters[size_t(index)].node();
}

std::vector<Ref<Monster>> monstergenerate::findmonster_random_multi(bool isme, int count, Node excluded) const {
  std::vector<Ref<Monster>> monsters;
  collect(isme, monsters);
  std::erase_if(monsters, [&](const auto& monster) { return monster.node() == excluded; });
  const int found = int(monsters.size());
  const auto slot = isme ? eRandomSeed::randomTargetObj : eRandomSeed::randomTargetObjEnemy;
  for (int i = 0; found >= 2 && i < found; ++i)
    std::swap(monsters[0], monsters[size_t(BattleManager::instance->getrandomnumber(slot, 1, found))]);
  if (found > count) monsters.resize(size_t(std::max(count, 0)));
  return monsters;
}

bool monstergenerate::IsMonsterInField(bool isme) const {
  return std::ranges::any_of(lists(isme).all, [](const auto& monster) { return monster && monster->isfield; });
}

Ref<Monster> monstergenerate::FindMonsterByID(bool isme, int indexid) const {
  for (const auto& monster : monsterList(isme))
    if (monster && monster->indexid == indexid) return monster;
  return {};
}

std::string monstergenerate::streams_Hp() const {
  std::string text;
  for (const bool isme : {true, false})
    for (const auto& monster : monsterList(isme))
      if (monster && monster->isfield) addItem(text, '^', monster->stream_Hp());
  return text;
}
