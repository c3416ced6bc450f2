#include "battle/modes_local/battle_punitive_war.h"

#include "battle/enemies/monstergenerate.h"
#include "battle/frame/main_scene.h"
#include "battle/results/result_panel.h"
#include "battle/saved_deck.h"
#include "battle/weapons/guardian.h"
#include "core/friends.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/touch.h"
#include "net/answers.h"
#include "net/central_manager.h"
#include "net/network_manager.h"
#include "net/reactions.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using TextManager::GetString;

namespace {

const Registered<Battle_PunitiveWar> registered("Battle_PunitiveWar");

std::string formatTime(float seconds) {
  const int whole = std::max(int(seconds), 0);
  return formatText("{0}:{1:D2}", whole / 60, whole % 60);
}

Monster::Kind kindOf(int id, int row) {
  using M = PunitiveWarMonster_;
  const auto seconds = [&](M column) { return decimal(column, row) / 1000; };
  return {.id = id,
          .type = BattleManager::monster_type_(number(M::MonsterType, row)),
          .speed = number(M::DefaultSpeed, row),
          .iHPBar = number(M::HPBar, row),
          .iceSlowMax = number(systemDataTemplateID_::iceSlowMax, 1),
          .totalSlowMax = float(number(systemDataTemplateID_::totalSlowMax, 1)) / 10000,
          .skill = {std::string(cell(M::fx_casting, row)),
                    std::string(cell(M::fx_skill, row)),
                    seconds(M::BossSkillStartDelayTime),
                    seconds(M::castingTime),
                    seconds(M::ActionTime),
                    number(M::Cooldown, row),
                    {number(M::SkillCountMax1, row), number(M::SkillCountMax2, row), number(M::SkillCountMax3, row)}}};
}

// Lists the rewards of a cleared stage: goods#count*goods#count. If the result is already closed, the lobby shows them.
void PunitiveWarReward(const GameManager::Record& record) {
  if (const auto battle = Battle_PunitiveWar::instance; battle && battle->resultobj)
    listRewards(battle->resultobj.find("RewardScrollView/Grid"), wire::readGoods(record.data, '*', '#'));
}
const GameManager::Records records{{wire::BT_::PunitiveWarReward, PunitiveWarReward}};
const NetworkManager::SurvivesRestart result{wire::PACKETTYPE::PT_PUNITIVE};

}  // namespace

bool Battle_PunitiveWar::isOver() const {
  return stagetype == stage_type::finish || stagetype == stage_type::timeover || stagetype == stage_type::clear;
}

// Set-up

void Battle_PunitiveWar::init(Node battleScreen) {
  open(battleScreen, BattleManager::battletype::punitiveWar);
  GameManager::setUserState(GameManager::Friend::inWar);
  my_player_me->init(true);
  iCurrentStage = int(playerinfo::Data_int[ST_characterdata_int::punitiveWarStage]);
  seed();
  const int64_t grade = playerinfo::Data_int[ST_characterdata_int::grade];
  screen().sprite("Class", Util::medalOf(grade));
  screen().text("NickName", playerinfo::Data_string[playerinfo::ST_characterdata_string::nickname]);
  screen().text("StageSelect/Stage", formatText(GetString("PB_TEXT_CURRENTSTAGE"), iCurrentStage));
  InitField();
  Spawn_init();
  screen().get<GuardianManager>()->SetGuardianPunishBattleInit();
}

// Places the saved deck as it was at the end of a co-op battle.
void Battle_PunitiveWar::InitField() {
  player& me = *my_player_me;
  const auto deck = SavedDeck::load(int(playerinfo::Data_int[ST_characterdata_int::currentPunitiveDeck]));
  if (!deck) throw std::runtime_error("no deck is saved for the punitive war");
  me.Kenji_ComboCount = deck->combo;
  for (int tile = 0; tile < board::tiles; ++tile) {
    const auto [kind, stars] = deck->tiles[size_t(tile)];
    if (kind == 0) continue;
    const auto* known = deck->find(kind);
    const auto model = known ? *known : SavedDeck::Die{kind, 1, 1};
    const auto die =
        ProcessButton::GetPrefabsBase("DicePunish/PvpPunishHero_Item", getcombattileobj(true, tile)).get<Character>();
    me.tile_character[size_t(tile)] = die;
    die->SetCharacterData(true, tile, {kind, model.diceClass, model.power, stars}, true, false);
    if (const auto handle = die->node().get<TouchArea>()) handle->remove();  // these dice can't be moved
  }
  for (const auto& rune : deck->runes) {
    const RuneLook& look = lookOf(rune.colour);
    const auto die = me.tile_character[size_t(rune.tile)];
    const Node mark =
        ProcessButton::GetProjectileEffectBase(die ? look.equip : look.floor, getcombattileobj(true, rune.tile));
    mark.sprite("ability", look.sprite);
    if (!die) {
      mark.toBack();
      continue;
    }
    mark.place(RuneLook::badge);
    die->rune_SpriteName = look.sprite;
    die->rune_attackBonus = rune.attack;
    die->rune_criticalBonus = rune.critical;
    die->rune_AttackSpeedBonus = rune.speed;
  }
}

void Battle_PunitiveWar::Spawn_init() {
  using S = PunitiveWarStage_;
  schedule.clear();
  std::map<int, int> countByKind;  // monsters of each kind in the schedule so far
  for (int row = 1; row < rows(Table::PunitiveWarStage); ++row) {
    if (cell(S::Stage, row) != std::to_string(iCurrentStage)) continue;
    fWaveEndTime = decimal(S::StageTime, row) / 1000;
    const int id = number(S::SpawnMonsterID, row);
    const auto monster = rowWith(PunitiveWarMonster_::MonsterID, std::to_string(id));
    if (!monster) {
      logs::errorOnce("the punitive war has no monster " + std::to_string(id));
      continue;
    }
    Monster::Kind kind = kindOf(id, *monster);
    const int64_t hp =
        saturate<int64_t>(double(decimal(S::HP, row)) * number(PunitiveWarMonster_::DefaultHP, *monster) / 10000);
    kind.speed = saturate<int>(double(decimal(S::Speed, row)) * kind.speed / 10000);
    for (int i = number(S::SpawnMonsterCount, row); i > 0; --i) {
      const int milliseconds = number(S::StartSpawnTime, row) + countByKind[id]++ * number(S::SpawnIntervalSecond, row);
      schedule.push_back({kind, hp, float(milliseconds) / 1000});
    }
  }
  showTime();
}

// Stages

void Battle_PunitiveWar::changestage(stage_type type) {
  if (isOver()) return;  // the battle ends only once
  stagetype = type;
  if (type == stage_type::startwave) start(StartWave());
  if (!isOver()) return;
  stopRoutines();
  showResult(type == stage_type::clear);
}

Routine Battle_PunitiveWar::StartWave() {
  monstergenerate::instance->InitSpawnTime();
  co_await Seconds(3);
  changestage(stage_type::normal);
}

void Battle_PunitiveWar::update() {
  const auto battle = BattleManager::instance;
  if (!battle || battle->isPause || current.get() != this || !screen() || stagetype != stage_type::normal) return;
  Spawn_Update();
  fWaveTime += Clock::delta();
  showTime();
  if (schedule.empty() && !hasMonstersLeft(true)) changestage(stage_type::clear);
  else if (fWaveTime >= fWaveEndTime) changestage(stage_type::timeover);
}

void Battle_PunitiveWar::Spawn_Update() {
  const auto monsters = monstergenerate::instance;
  std::erase_if(schedule, [&](const MonsterSpawnInfo& next) {
    if (next.fSpawnTime >= fWaveTime) return false;
    const auto monster = monsters->GetMonsterPrefab(true);
    monster->SpawnMonster(next.kind, next.iHP);
    monster->indexid = monsters->SpawnTotalCountPlayer++;
    monsters->AddMonsterList(true, monster);
    monster->node().show();
    return true;
  });
}

void Battle_PunitiveWar::showTime() const { screen().text("WaveTime", formatTime(fWaveEndTime - fWaveTime)); }

void Battle_PunitiveWar::onMonsterGone(Monster& monster, int lives) {
  const bool gotThrough = lives > 0;
  iKillCount += !gotThrough;
  monstergenerate::remove(monster);
  if (gotThrough) changestage(stage_type::finish);
}

Node Battle_PunitiveWar::getcombattileobj(bool isme, int index) const {
  return isme && index >= 0 && index < board::tiles ? screen().find("DiceGrid").child(index) : Node();
}

void Battle_PunitiveWar::showResult(bool won) {
  SoundManager::StopBGM();
  SoundManager::Play(won ? SoundType::Battle_Win : SoundType::Battle_Lose);
  resultobj = createResultPanel("DicePunish/PunishResult");
  ProcessButton::onClick(resultobj.find("Button"), [this] { onbutton(true, Button::finish1, 0, false, false); });
  if (!won) {
    for (const char* part : {"Win", "ClearInfo"}) resultobj.show(part, false);
    resultobj.show("Lose");
    resultobj.text("Lose/Reason",
                   GetString(stagetype == stage_type::timeover ? "UI_Result_HuntTimeOver" : "UI_Result_HuntBreach"));
    return;
  }
  const int seconds = int(fWaveTime);
  std::string time = formatText(GetString("PB_PUNITIVERESULT_CLEARTIME_SECOND"), seconds % 60);
  if (seconds >= 60) time = formatText(GetString("PB_PUNITIVERESULT_CLEARTIME_MINUTE"), seconds / 60) + time;
  resultobj.text("Stage", formatText(GetString("PB_PUNITIVERESULT_STAGE"), iCurrentStage));
  resultobj.text("ClearInfo/KillMonsterText", formatText(GetString("PB_PUNITIVERESULT_KILLMONSTER"), iKillCount));
  resultobj.text("ClearInfo/ClearTimeText", time);
  ProcessButton::sendpackettext(wire::PACKETTYPE::PT_PUNITIVE, "3," + std::to_string(iCurrentStage));
}

void Battle_PunitiveWar::leave() {
  GameManager::setUserState(GameManager::Friend::free);
  stagetype = stage_type::none;
  endBattle();
  mainScene::closeBattle(ProcessButton::UI_STATE::battle_punitivewarLobby);
}
