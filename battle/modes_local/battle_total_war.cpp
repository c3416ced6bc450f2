#include "battle/modes_local/battle_total_war.h"

#include "battle/base/kinds.h"
#include "battle/base/object_pool.h"
#include "battle/board/character.h"
#include "battle/boss_event.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/frame/board_profile.h"
#include "battle/frame/main_scene.h"
#include "battle/results/fight.h"
#include "core/friends.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/signed_in.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/preferences.h"
#include "engine/random.h"
#include "engine/tween.h"
#include "net/central_manager.h"
#include "ui/click_binding.h"
#include "wire/requests.h"

using namespace GameDataManager;
using battletype = BattleManager::battletype;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_Inventory_Dice;

namespace {

const Registered<Battle_RandomTotalWar> registered("Battle_RandomTotalWar");

constexpr int maxLives = 5, randomDeck = 1;
constexpr Color upperGround{148, 64, 111}, lowerGround{31, 122, 128};

}  // namespace

// Set-up

void Battle_RandomTotalWar::init(Node battleScreen) {
  open(battleScreen, battletype::randomtotalwar);
  GameManager::setUserState(GameManager::Friend::inWar);
  for (const bool isme : {true, false}) {
    player& board = *GetPlayerbyBattle(isme);
    board.init(isme);
    BoardProfile::ofAccount().applyBonuses(board);
    board.InitStartSP();
    board.sp_button = 10;
    board.hp = isme ? 3 : 2;
  }
  monstergenerate::instance->Init(wire::totalWar);
  seed();
  makeDeck();
  reportStart({Quest::Play});
  processHP();
  bindButtons();
  needsGuide_ = preferences::getInt("TotalWarGuide" + FileManager::id) == 0;
  ProcessButton::AddOnClickEvent(screen().find("Attack2"), [this] { tap(false, Button::attack, 0); });
  for (const Node slot : getcombatdeckobj(true)) {  // there are no special skills here
    slot.show("GageBase", false);
    for (const char* part : {"Sprite", "CostSp", "Cost"}) slot.find(part).place(slot.find(part).position() + Vec2{14, 0});
  }
  updateDeckDiceinfo();
  repeat("earn", 1, 1, [this] { earnBossSp(); });
}

// Both boards draw from the same five dice, so powering one up counts for both.
void Battle_RandomTotalWar::makeDeck() {
  std::vector<int> kinds;
  for (int slot = 0; slot < 5; ++slot) {
    int key = playerinfo::deckDie(slot);
    if (playType == randomDeck) {
      kinds.push_back(getRandomDice(kinds));
      key =
          readInt(playerinfo::GetInventoryDiceByid(kinds.back(), ST_Inventory_Dice::index)).value_or(0);  // maybe not owned
    } else {
      kinds.push_back(parseInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::id)));
    }
    const int diceClass = readInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::diceClass)).value_or(1);
    my_player_me->setDeck(slot, kinds.back(), diceClass, player::skinOf(key));
  }
  my_player_you->deck_character = my_player_me->deck_character;
}

int Battle_RandomTotalWar::getRandomDice(std::span<const int> excluded) const {
  std::map<int, int> weights;  // by kind
  int total = 0;
  for (int row = 1; row < rows(Table::DiceTemplate); ++row) {
    const auto kind = readInt(cell(diceTemplate_::id, row));
    if (!kind || cell(diceTemplate_::use, row) != "1" || std::ranges::count(excluded, *kind)) continue;
    total += weights[*kind] = number(diceTemplate_::rate, row);
  }
  int left = ruleRandom.range(1, total + 1);
  for (const auto& [kind, weight] : weights)
    if ((left -= weight) <= 0) return kind;
  throw std::runtime_error("there are no dice for a random deck");
}

// Stages

void Battle_RandomTotalWar::changestage(stage_type type) {
  if (stagetype == stage_type::finish) return;  // the battle ends only once
  stagetype = type;
  const auto monsters = monstergenerate::instance;
  if (type == stage_type::bossselect) {
    for (const auto& board : {my_player_me, my_player_you})
      for (const auto& die : board->dice()) die->lastattackcount = 1;
    monsters->InitSpawnTime();
    monsters->WaveTime = 0;
    monsters->WaveCount = ++wave;
    fight::saveProgress(makeReport());
    start(Boss_Select_MonsterFieldCheck());
  } else if (type == stage_type::normal) {
    isProcessHp = isDamageWave = false;
    monsters->SpawnBossForce_RandomTotalWar(BattleManager::instance->nextBosskind);
  } else if (type == stage_type::finish) {
    stopRoutines();
    cancelTimers();
    showResult();
  }
}

Routine Battle_RandomTotalWar::Boss_Select_MonsterFieldCheck() {
  const auto battle = BattleManager::instance;
  const Node banner = screen().find("BossSelectFX"), notice = screen().find("Wave");
  co_await Until{[this] { return !hasMonstersLeft(true) && !hasMonstersLeft(false); }};
  co_await Seconds(0.5f);
  if (wave == 1) spawnRunes();
  banner.hide();
  monstergenerate::instance->resetWave(wave > 1);
  notice.text("Select/WaveNotice", formatText(TextManager::GetString("UI_Result_Wave"), wave));
  notice.show();
  restartTweens(notice);
  co_await Seconds(2);

  chooseBoss();
  battle->PlayBossSound();
  banner.sprite("NextBossIcon (1)", Monster::pictureOfBoss(battle->nextBosskind));
  banner.show();
  restartTweens(banner);
  SoundManager::Play(SoundType::Battle_Start);
  resetForWave();
  co_await Seconds(decimal(monsterGeneratorTemplate_::StartSpawnMonsterTime, wire::totalWar) / 1000);
  SoundManager::PlaySoundStartPoint(SoundType::Battle_Boss_Respawn, 1.6f);
  changestage(stage_type::normal);
}

// Chooses the boss by the last digit of the wave. If no boss has that digit, the boss of the last wave comes again.
void Battle_RandomTotalWar::chooseBoss() const {
  using M = monsterTemplate_;
  for (int row = 1; row < rows(Table::MonsterTemplate); ++row) {
    if (cell(M::MonsterGroup, row) != std::to_string(wire::totalWar) || cell(M::type, row) != "2") continue;
    const int digit = number(M::SpawnWave, row);
    if (wave % 10 == digit || wave % 10 == (digit + 5) % 10)
      BattleManager::instance->nextBosskind = number(M::MonsterID, row) - 3;
  }
}

void Battle_RandomTotalWar::update() {
  const auto battle = BattleManager::instance;
  if (!battle || battle->isPause || current.get() != this || !screen() || stagetype == stage_type::finish) return;
  if (GameManager::bUserAIMode && battle->isRuneSpawnComplete)
    for (const auto& board : {my_player_me, my_player_you}) board->UserAIProcess();
  updateSummonButton(true, "Attack");
  updateSummonButton(false, "Attack2");
  if (needsGuide_) updateGuide();
  if (stagetype != stage_type::normal) return;

  monstergenerate::instance->SpawnProcess_randomtotalwar();
  if (!allSpawned() || hasMonstersLeft(false)) return;
  if (!isProcessHp && !isDamageWave) processHP();
  if (hasMonstersLeft(true)) return;
  my_player_you->GainSP(wave * number(systemDataTemplateID_::randomtotalwarSP, 1), false);
  changestage(stage_type::bossselect);
}

bool Battle_RandomTotalWar::allSpawned() const {
  const auto counts = split(cell(monsterGeneratorTemplate_::WaveSpawnGeneralMonsterCount, wire::totalWar), '#');
  for (size_t row = 0; row < 3; ++row)
    if (monstergenerate::instance->SpawnCountList_CoopEnemy[row] < parseInt(counts.at(row))) return false;
  return true;
}

void Battle_RandomTotalWar::earnBossSp() {
  if (BattleManager::instance->isPause || current.get() != this) return;
  if (std::ranges::any_of(monstergenerate::instance->targets(true),
                          [](const auto& monster) { return monster && monster->isBoss(); }))
    my_player_you->GainSP(wave * number(systemDataTemplateID_::randomtotalwarSP, 3), false);
}

void Battle_RandomTotalWar::onMonsterGone(Monster& monster, int lives) {
  const bool isme = monster.isme, killed = monster.hp <= 0;
  if (killed) ProcessButton::CheckEventMonster(monster.id());
  if (killed && !isme) my_player_me->GainSP(monster.rewardsp, false);  // kills on the upper board pay the lower one
  if (!killed && !isme) isDamageWave = true;
  monstergenerate::remove(monster);
  BattleManager::instance->HeartBreak(lives, 0, isme);
}

// Lives

void Battle_RandomTotalWar::processHP() {
  int &lower = my_player_me->hp, &upper = my_player_you->hp;
  isProcessHp = true;
  if (upper < maxLives) ++upper;
  if (upper >= maxLives && lower < maxLives) upper = 1, ++lower;
  showLives();
}

void Battle_RandomTotalWar::processHP_reverse() {
  int &lower = my_player_me->hp, &upper = my_player_you->hp;
  if (lower > 1 && upper < 1) --lower, upper += maxLives;
  showLives();
}

void Battle_RandomTotalWar::onLifeLost() {
  processHP_reverse();
  if (my_player_me->hp < 1 || my_player_you->hp < 1) changestage(stage_type::finish);
}

void Battle_RandomTotalWar::showLives() const {
  for (const bool isme : {true, false}) {
    const player& board = *GetPlayerbyBattle(isme);
    const Node row = board.screenPart().find("life");
    for (int life = 1; life <= maxLives; ++life) {
      const Node heart = row.child(maxLives - life);
      for (const auto& tween : heart.all<Tween>(true)) tween->enable(false);
      heart.scaleTo(1);
      heart.setAlpha(1);
      heart.show(board.hp >= life);
      heart.show("LifeFX", board.hp >= life);
    }
    const Node fire = screen().find(isme ? "firefx" : "Enemyfirefx");
    fire.show("step01", board.hp <= 2);
    fire.show("step02", board.hp <= 1);
  }
}

// What the player sees and does

std::vector<Node> Battle_RandomTotalWar::getcombatdeckobj(bool) const { return screen().find("LvGrid").children(); }

void Battle_RandomTotalWar::updateDeckDiceinfo() {
  showSlots(true);
  UpdateDeckDicePowerUpState();
  const auto show = [&](const player& board, const char* sp, const char* price) {
    screen().text(sp, std::to_string(board.sp_mysp));
    screen().text(price, std::to_string(board.sp_button));
  };
  show(*my_player_me, "DownCurrentSp/Label (1)", "Attack/needsp");
  show(*my_player_you, "UpCurrentSp/Label (1)", "Attack2/needsp");
}

bool Battle_RandomTotalWar::allows(bool isme, Button button) const {  // the lower board pays for power-ups
  return stagetype != stage_type::finish && (isme || button == Button::attack);
}

bool Battle_RandomTotalWar::summon(player& owner) {
  const bool done = BattleFrame::summon(owner);
  if (done && !owner.isme)
    ObjectPoolManager::instance->getPrefabOverConsole("CombatButton_lv01", screen().find("Attack2").world(), 1);
  return done;
}

bool Battle_RandomTotalWar::canMerge(const Character& dragged, const Character& target) const {
  return dragged.id == target.id || isJoker(dragged.kind()) || dragged.kind() == dicekind::doppelganger ||
         target.kind() == dicekind::doppelganger;
}

void Battle_RandomTotalWar::combineMonster(Node drag, Node drop) {
  const auto dragged = drag.get<Character>(), target = drop.get<Character>();
  if (!dragged || !target || dragged->isme != target->isme) return;
  if (!canMerge(*dragged, *target)) return;
  if (dragged->id == target->id || !isJoker(dragged->kind())) return target->mergeWith(*dragged);
  dragged->CharacterChange(target->id, dragged->stargrade);
  ObjectPoolManager::instance->GetPrefab("Pub_Transformer_lv01", drag, 1);
}

// In the player's first total war, a finger points to each summon button until it is used.
void Battle_RandomTotalWar::updateGuide() {
  const bool lower = my_player_me->spawnCount == 0, upper = my_player_you->spawnCount == 0;
  screen().show("Attack/Finger", lower);
  screen().show("Attack2/Finger", upper);
  screen().show("Guide", lower || upper);
  needsGuide_ = lower || upper;
  if (!needsGuide_) preferences::set("TotalWarGuide" + FileManager::id, 1);
}

void Battle_RandomTotalWar::swapBoards(bool swapped) {
  BattleFrame::swapBoards(swapped);
  for (const auto& [lower, upper] : {std::pair{"Attack", "Attack2"}, {"DownCurrentSp", "UpCurrentSp"}}) {
    const Node a = screen().find(lower), b = screen().find(upper);
    const Vec2 place = a.position();
    a.place(b.position());
    b.place(place);
  }
  screen().color("Payer", Rotate ? upperGround : lowerGround);
}

void Battle_RandomTotalWar::leave() {
  GameManager::setUserState(GameManager::Friend::free);
  endBattle();
  mainScene::closeBattle(ProcessButton::UI_STATE::worldmap);
}
