// The snapshot of the field: monsters, projectiles, and what dice have laid on the path. The records below define its
// fields. Times are in milliseconds, relative to the moment of writing.
#include "battle/enemies/monstergenerate.h"
#include "battle/modes_live/live_battle.h"
#include "battle/modes_live/snapshot.h"
#include "battle/weapons/collision_object.h"
#include "battle/weapons/missile.h"
#include "core/game_data.h"
#include "engine/format.h"
#include "engine/state.h"
#include "net/messages.h"
#include "wire/record.h"

using GameManager::Message;
using stage = LiveBattle::stage_type;

namespace {

struct Debuff {
  BattleManager::bufftype type{};
  int red = 0, green = 0, blue = 0, level = 0, value = 0, tick = 0;
  int64_t last = 0;
  int stacks = 0, duration = 0;
  bool isRemain = false, isme = false;
  auto fields() { return std::tie(type, red, green, blue, level, value, tick, last, stacks, duration, isRemain, isme); }
};

struct MonsterHead {
  bool isme = false, isme_coop = false;
  int kind = 0, serial = 0, speed = 0, type = 0;
  bool isfield = false;
  int64_t hp = 0, hp_max = 0;
  int sp = 0, leg = 0;
  float walked = 0;
  int skills = 0, lives = 0;
  bool isAutoGen = true;
  int debuffs = 0;  // number of debuff records that follow
  auto fields() {
    return std::tie(isme, isme_coop, kind, serial, speed, type, isfield, hp, hp_max, sp, leg, walked, skills, lives,
                    isAutoGen, debuffs);
  }
};

struct MonsterTail {
  int slow = 0;
  int64_t firstSkill = 0, nextSkill = 0;
  int boss = 0;
  Vec2 place;           // in its side's monster zone
  int nextCalled = -1;  // serial number of the next monster that this boss summons
  bool exists = true;   // only the server sets it
  auto fields() { return std::tie(slow, firstSkill, nextSkill, boss, place.x, place.y, nextCalled, exists); }
};

struct Shot {
  bool isme = false;
  int dice = 0, variant = 1;
  int64_t damage = 0;
  int skill1 = 0, skill2 = 0, speed = 0, skill3 = 0, skill4 = 0;
  bool isCri = false, isDeath = false;
  int makeHistory = 2, tile = 0, runeCritical = 0;
  std::string rune;
  int shots = 0, hitsOnTarget = 0, form = 1, target = 0, rate = 0, totalRate = 0;
  bool isLife = true, targetIsme = false;
  Vec2 start, place, right;  // start and place: in the writer's monster zone
  auto fields() {
    return std::tie(isme, dice, variant, damage, skill1, skill2, speed, skill3, skill4, isCri, isDeath, makeHistory, tile,
                    runeCritical, rune, shots, hitsOnTarget, form, target, rate, totalRate, isLife, targetIsme, start.x,
                    start.y, place.x, place.y, right.x, right.y);
  }
};

struct Ground {
  bool isme = false;
  int dice = 0;
  bool isCri = false;
  float duration = 0, speed = 0;
  Vec2 place, arrival;  // in its side's monster zone
  int64_t damage = 0;
  int tick = 0;
  snapshot::FloatColor tint;
  int rate = 0, totalRate = 0, index = 0, runeCritical = 0;
  std::string rune = "None";
  auto fields() {
    return std::tie(isme, dice, isCri, duration, speed, place.x, place.y, arrival.x, arrival.y, damage, tick, tint, rate,
                    totalRate, index, runeCritical, rune);
  }
};

struct MonsterRecord {
  MonsterHead head;
  std::vector<Debuff> debuffs;
  MonsterTail tail;
};

MonsterRecord readMonster(std::string_view text) {
  constexpr size_t headSize = std::tuple_size_v<decltype(MonsterHead().fields())>, minTailSize = 6;
  const auto fields = split(text, '&');
  MonsterRecord monster{.head = record::read<MonsterHead>(fields)};
  const size_t count = size_t(std::max(monster.head.debuffs, 0));
  if (fields.size() < headSize + minTailSize || fields.size() - headSize - minTailSize < count)
    throw std::runtime_error("a monster lacks fields: " + std::string(text));
  const std::span rest = std::span(fields).subspan(headSize);
  for (const auto debuff : rest.first(count)) monster.debuffs.push_back(record::read<Debuff>(debuff, '`'));
  monster.tail = record::read<MonsterTail>(rest.subspan(count));
  return monster;
}

// Reads all monsters, the writer's own first, before anything is replaced.
std::array<std::vector<MonsterRecord>, 2> readMonsters(std::string_view text) {
  std::array<std::vector<MonsterRecord>, 2> sides;
  const auto lists = split(text, '#');
  for (size_t i = 0; i < sides.size() && i < lists.size(); ++i)
    for (const auto entry : record::list(lists[i], '^')) sides[i].push_back(readMonster(entry));
  return sides;
}

void restore(Monster& monster, const MonsterRecord& from, bool own) {
  const auto& [head, debuffs, tail] = from;
  const int64_t now = BattleManager::now();
  monster.hp = head.hp;
  monster.hp_max = std::max(head.hp_max, std::max<int64_t>(head.hp, 1));
  monster.rewardsp = head.sp;
  monster.isme_coop = head.isme_coop;
  monster.kind.speed = head.speed;
  monster.SkillCount = std::max(head.skills, 0);
  monster.damage = head.lives;
  monster.fieldobjslow = tail.slow;
  monster.kind.skill.startDelay = float(tail.firstSkill) / 1000;
  monster.skillticktime = now + tail.nextSkill;
  monster.SummonMonsterIndex = tail.nextCalled;
  monster.buff_list.clear();
  for (const Debuff& debuff : debuffs)
    monster.buff_list.push_back({.id = debuff.type,
                                 .damagecolor = {uint8_t(debuff.red), uint8_t(debuff.green), uint8_t(debuff.blue)},
                                 .level = debuff.level,
                                 .value1 = debuff.value,
                                 .tick = debuff.tick,
                                 .lasttick = now + debuff.last,
                                 .stackCount = debuff.stacks,
                                 .duration = debuff.duration,
                                 .isRemain = debuff.isRemain,
                                 .isme = debuff.isme == own});
  monster.continueFrom(head.leg, own ? tail.place : BattleMode::current->mirrored(tail.place), head.walked);
  monster.isfield = head.hp > 0 && tail.exists;
  monster.SetHPBar();
  if (!monster.isfield) monstergenerate::remove(monster);
}

bool acceptsMonsters(std::initializer_list<stage> stages) {
  const auto duel = LiveBattle::running(Fight::duel);
  return !duel || std::ranges::count(stages, duel->stagetype);
}

void streamdataMonster(const Message& message) {
  if (!acceptsMonsters({stage::normal, stage::bosstime, stage::bossspawn, stage::reconnect})) return;
  const bool own = message.isOwn();
  const auto sides = readMonsters(message.data);
  const auto monsters = monstergenerate::instance;
  const std::pair counters(monsters->SpawnTotalCountPlayer, monsters->SpawnTotalCountEnemy);
  for (size_t i = 0; i < sides.size(); ++i) {
    const bool isme = (i == 0) == own;
    if (message.extra == "1") monsters->disableMonsterPool(isme);
    for (const MonsterRecord& from : sides[i]) {
      const auto& [head, debuffs, tail] = from;
      const Node object = monsters->SpawnMonster(isme, head.kind, head.serial, head.hp, head.sp, head.hp_max);
      if (const auto monster = object.get<Monster>()) restore(*monster, from, own);
    }
    // Dice keep their target.
    if (const auto side = GetPlayerbyBattle(isme))
      for (const auto& die : side->dice())
        if (const auto target = monsters->FindMonsterByID(isme, die->LastTartgetIndexID)) die->LastAttackObj = target.node();
  }
  // These monsters were already counted when they first came.
  std::tie(monsters->SpawnTotalCountPlayer, monsters->SpawnTotalCountEnemy) = counters;
}

void streamdataMonster_Exist(const Message& message) {
  if (!acceptsMonsters({stage::normal, stage::bossspawn, stage::reconnect})) return;
  const bool own = message.isOwn();
  for (const auto& side : readMonsters(message.data))
    for (const MonsterRecord& from : side)
      if (const auto monster = monstergenerate::instance->FindMonsterByID(from.head.isme == own, from.head.serial))
        restore(*monster, from, own);
}

// Projectiles

Transform zoneOf(bool isme) { return GetPlayerbyBattle(isme)->monsterZone().transform(); }

void launch(Missile& missile, const Shot& shot, const Ref<Monster>& target, bool own) {
  missile.hit = {
      .isme = shot.isme == own,
      .diceID = shot.dice,
      .damage = shot.damage,
      .isCri = shot.isCri,
      .DamageColor = parseColor(GameDataManager::cell(GameDataManager::diceTemplate_::effect_damage_RGB, shot.dice)),
      .rune_SpriteName = shot.rune,
      .tileindex = std::clamp(shot.tile, 0, board::tiles - 1),
      .RateDamage = shot.rate,
      .TotalRateDamage = shot.totalRate};
  missile.skill1Value = shot.skill1;
  missile.skill2Value = shot.skill2;
  missile.skill3Value = shot.skill3;
  missile.skill4Value = shot.skill4;
  missile.missilespeed = shot.speed;
  missile.isDeath = shot.isDeath;
  missile.MakeHistory = shot.makeHistory;
  missile.rune_addCriDmg = shot.runeCritical;
  missile.shootCount = shot.shots;
  missile.LastAttackCount = shot.hitsOnTarget;
  missile.windSpiritState = shot.form;
  missile.IsGrardianMissile = false;
  const Transform zone = zoneOf(own);
  const auto placed = [&](Vec2 place) { return zone(own ? place : BattleMode::current->mirrored(place)) / unitsPerWorld; };
  missile.launch(placed(shot.place), target.node());
  missile.vStartPosition = placed(shot.start);
}

void streamdataMissile(const Message& message) {
  const auto missiles = missilemanager::instance;
  const bool own = message.isOwn();
  std::vector<Shot> shots;
  for (const auto entry : record::list(message.data, '^')) shots.push_back(record::read<Shot>(entry, '&'));
  if (message.extra == "1") {
    missiles->disableMissilePool();
    CollisionObject::removeAll();
  }
  for (const Shot& shot : shots) {
    const auto target = monstergenerate::instance->FindMonsterByID(shot.targetIsme == own, shot.target);
    if (!shot.isLife || !target) continue;
    if (const auto missile = missiles->GetMissilePrefab(shot.dice, shot.variant).get<Missile>())
      launch(*missile, shot, target, own);
  }
}

// Ground objects: first all texts are collected, then all objects are laid.

PerBattle<OrderedMap<std::string, std::vector<Ground>>> collected;

void streamdataSubMissileCombine(const Message& message) {
  for (const auto entry : record::list(message.data, '^')) {
    const auto parts = split(entry, '#');
    if (parts.size() < 2) continue;
    std::vector<Ground> ground;
    for (const auto text : record::list(parts[1], '&')) ground.push_back(record::read<Ground>(text, '`'));
    auto& all = (*collected)[std::string(parts[0])];
    all.insert(all.end(), ground.begin(), ground.end());
  }
}

void streamdataSubMissile(const Message& message) {
  const bool own = message.isOwn();
  const auto placed = [own](Vec2 place) { return own ? place : BattleMode::current->mirrored(place); };
  for (const auto& [effect, all] : *collected)
    for (const Ground& from : all) {
      const Hit hit{.isme = from.isme == own,
                    .diceID = from.dice,
                    .damage = from.damage,
                    .isCri = from.isCri,
                    .DamageColor = from.tint.color(),
                    .rune_SpriteName = isRune(from.rune) ? from.rune : "None",
                    .RateDamage = from.rate,
                    .TotalRateDamage = from.totalRate};
      const auto ground = CollisionObject::lay(
          effect, {hit, placed(from.place), placed(from.arrival), from.duration, from.speed, from.tick, from.runeCritical});
      if (!ground) continue;
      ground->index = from.index;
    }
  collected->clear();
}

using GameManager::BT_battle;
const GameManager::MessagesOnlyAtOnce messages{{BT_battle::streamdataMonster, streamdataMonster},
                                               {BT_battle::streamdataMonster_Exist, streamdataMonster_Exist},
                                               {BT_battle::streamdataMissile, streamdataMissile},
                                               {BT_battle::streamdataSubMissileCombine, streamdataSubMissileCombine},
                                               {BT_battle::streamdataSubMissile, streamdataSubMissile}};

}  // namespace

std::string Monster::stream() const {
  const int64_t now = BattleManager::now();
  std::string text =
      record::write(MonsterHead{isme, isme_coop, id(), indexid, kind.speed, int(kind.type), isfield, hp, hp_max, rewardsp,
                                movetype, totalwork, SkillCount, damage, true, int(buff_list.size())},
                    '&');
  for (const auto& buff : buff_list) {
    const auto& [r, g, b, a] = buff.damagecolor;
    text += "&" + record::write(Debuff{buff.id, r, g, b, buff.level, buff.value1, buff.tick, buff.lasttick - now,
                                       buff.stackCount, buff.duration, buff.isRemain, buff.isme},
                                '`');
  }
  const std::string tail =
      record::write(MonsterTail{fieldobjslow, int64_t(kind.skill.startDelay * 1000), skillticktime - now, int(bosskind()),
                                node().position(), SummonMonsterIndex},
                    '&');
  return text + "&" + tail.substr(0, tail.rfind('&'));
}

// Keeps the order of the list, because both machines draw their targets by it.
std::string monstergenerate::streams(bool isme) const {
  std::string text;
  for (const auto& monster : monsterList(isme))
    if (monster && monster.node().shown() && monster->isfield) addItem(text, '^', monster->stream());
  return text;
}

std::string snapshot::monsters() {
  monstergenerate::instance->finishSpawns();
  return monstergenerate::instance->streams(true) + "#" + monstergenerate::instance->streams(false);
}

std::string Missile::stream() const {
  const Transform toZone = zoneOf(true).inverse();
  const float angle = node().rotation() * float(M_PI / 180);
  return record::write(Shot{hit.isme,
                            hit.diceID,
                            IndexId,
                            hit.damage,
                            skill1Value,
                            skill2Value,
                            missilespeed,
                            skill3Value,
                            skill4Value,
                            hit.isCri,
                            isDeath,
                            MakeHistory,
                            hit.tileindex,
                            rune_addCriDmg,
                            hit.rune_SpriteName,
                            shootCount,
                            LastAttackCount,
                            windSpiritState,
                            TargetId,
                            hit.RateDamage,
                            hit.TotalRateDamage,
                            isLife,
                            targetMon && targetMon->isme,
                            toZone(vStartPosition * unitsPerWorld),
                            toZone(node().world() * unitsPerWorld),
                            {std::cos(angle), std::sin(angle)}},
                       '&');
}

std::string missilemanager::stream() const {
  std::string text;
  for (const Node object : missiles_)
    if (const auto missile = object.get<Missile>(); missile && missile->isLife) addItem(text, '^', missile->stream());
  return text;
}

std::string snapshot::groundObjects() {
  std::string text;
  for (const auto& [name, objects] : CollisionObject::laid) {
    std::string records;
    for (const Node object : objects) {
      const auto ground = object.get<CollisionObject>();
      if (!ground || !ground->isLife || !object.shown()) continue;
      const Hit& hit = ground->hit;
      const Vec2 place = zoneOf(hit.isme).inverse()(object.world() * unitsPerWorld);
      records += record::write(Ground{hit.isme, hit.diceID, hit.isCri, ground->fDuration, ground->fSpeed, place,
                                      ground->fSpeed == 0 ? place : ground->vArrivePosition, hit.damage, ground->iTickTime,
                                      hit.DamageColor, hit.RateDamage, hit.TotalRateDamage, ground->index,
                                      ground->rune_addCriDmg, hit.rune_SpriteName},
                               '`') +
                 "&";
    }
    if (!records.empty()) text += name + "#" + records + "^";
  }
  return text;
}
