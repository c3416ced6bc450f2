/*
 * Keeps the state of one side of a battle: the dice on its tiles, its deck, SP, combo counts and
 * damage sums. init resets this state and, in duels and co-op, builds the deck from the account.
 * Deck dice are full Character objects that stay off the field; they serve as models for new dice
 * on the tiles and collect the damage of their kind. The two sides run the same code and differ by
 * isme, which selects seeds, layout and what is shown or reported. update must run regularly,
 * since it drives the damage meters and the SP earned over time.
 */
#include "battle/board/player.h"

#include "battle/base/kinds.h"
#include "battle/base/object_pool.h"
#include "battle/board/character.h"
#include "battle/board/special_skill.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/weapons/missile.h"
#include "core/castle.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/signed_in.h"
#include "core/skin_data.h"
#include "core/sound_manager.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/tween.h"
#include "ui/dice_fx.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "wire/battle_messages.h"

using namespace GameDataManager;
using battletype = BattleManager::battletype;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_Inventory_Dice;

namespace {

const Registered<player> registered("player");

}  // namespace

// Tiles are numbered down the columns, three to a column. A count of 4 gives the straight
// neighbours and 8 adds the diagonal ones, so the order of the table matters. Tiles outside the
// board are left out.
std::vector<board::Neighbour> board::neighbours(int tile, int count, bool isme) {
  // The arrows for each direction: on the own board, on a turned one, and on one with flipped rows.
  static constexpr struct {
    // step must equal column * 3 + row, as in 3 - 1 = 2 for one column right and one row up.
    int step, column, row;
    const char *own, *turned, *flipped;
  } all[] = {{-1, 0, -1, "up", "down", "down"},
             {-3, -1, 0, "left", "right", "left"},
             {1, 0, 1, "down", "up", "up"},
             {3, 1, 0, "right", "left", "right"},
             {-4, -1, -1, "le_up", "ri_down", "le_down"},
             {2, 1, -1, "ri_up", "le_down", "ri_down"},
             {-2, -1, 1, "le_down", "ri_up", "le_up"},
             {4, 1, 1, "ri_down", "le_up", "ri_up"}};
  const bool turned = !BattleMode::current || BattleMode::current->isOtherBoardRotated();
  const bool below = BattleMode::current ? BattleMode::current->isAtBottom(isme) : isme;
  std::vector<Neighbour> found;
  for (const auto& neighbour : std::span(all).first(size_t(count))) {
    // The step alone can't show the edge of a column: tile 5 is in row 2, and one further would be
    // tile 6, at the top of the next column. Row 3 reveals this and the entry is skipped.
    const int column = tile / 3 + neighbour.column, row = tile % 3 + neighbour.row;
    if (column < 0 || column > 4 || row < 0 || row > 2) continue;
    found.push_back({tile + neighbour.step, below ? neighbour.own : turned ? neighbour.turned : neighbour.flipped});
  }
  return found;
}

// Gives null outside a battle mode. The cast is unchecked, so the sides of a mode must be player
// objects.
Ref<player> GetPlayerbyBattle(bool isme) {
  return BattleMode::current ? static_cast<player*>(BattleMode::current->side(isme).get()) : nullptr;
}

// Takes down the dice of both sides before the managers are released. dice() returns a copy, so a
// change to the tiles during teardown doesn't disturb the loop.
void endField() {
  for (const bool isme : {true, false})
    if (const auto side = GetPlayerbyBattle(isme))
      for (const auto& die : side->dice()) {
        die->isfield = false;
        die->teardown();
      }
  BattleManager::instance->release();
  SpecialSkillManager::instance->release();
  missilemanager::instance->close();
  monstergenerate::instance->close();
}

// The order follows the tiles. FireAssassinate picks by position in this list, so a different
// order would change its victim.
std::vector<Ref<Character>> player::dice() const {
  std::vector<Ref<Character>> all;
  for (const auto& die : tile_character)
    if (die) all.push_back(die);
  return all;
}

// Looks for the exact kind: an awakened die is not found under its first form. Returns -1 if the
// deck lacks it.
int player::deckSlotOf(int kind) const {
  for (size_t slot = 0; slot < deck_character.size(); ++slot)
    if (deck_character[slot] && deck_character[slot]->id == kind) return int(slot);
  return -1;
}

// The tile and the values are checked before anything is created, so a bad request throws and
// leaves the board as it was. The result is empty if the template has no Character.
Ref<Character> player::place(int tile, const DieSpec& spec, bool isSound, bool restored) {
  if (tile < 0 || tile >= board::tiles) throw std::runtime_error("a board has no tile " + std::to_string(tile));
  requireDie(spec.kind, spec.diceClass, spec.stargrade);
  const Node object = ProcessButton::GetPrefabsBase("Dice/Dice", BattleManager::instance->getcombattileobj(isme, tile));
  const auto die = object.get<Character>();
  if (!die) return {};
  // The summon is no longer pending once the die is there, so get_empty_tileindex may consider the
  // tile again when the die leaves.
  TileIndexSendTCP[size_t(tile)] = false;
  tile_character[size_t(tile)] = die;
  die->SetCharacterData(isme, tile, spec, isSound, restored);
  return die;
}

// Class, power-up level and skin come from the deck die, but the stars from the caller. A slot
// outside the deck throws.
Ref<Character> player::placeFromDeck(int tile, int slot, int stars) {
  const Character& model = *deck_character.at(size_t(slot));
  return place(tile, {model.id, model.diceClass, model.powUplevel, stars, model.skin}, true);
}

Ref<Character> player::summonOnto(int tile, int slot) {
  // The stars must be read before the flag is cleared, or the first summon would lose its chance
  // of more stars.
  const int stars = GetFirstSummonStargrade();
  isFirstSummon = false;
  ++spawnCount;
  return placeFromDeck(tile, slot, stars);
}

void player::init(bool isMine) {
  const auto battle = BattleManager::instance;
  // Set before the deck and the load points, which depend on the side.
  isme = isMine;
  OncePowUp_Auto = false;
  Kenji_ComboCount = Siro_ComboCount = 0;
  normalDamage = criDamage = runeDamage = 0;
  isSpecialSkill_FireReady = {};
  hasFreeSkill = false;
  skillSecondsLeft = {};
  TileIndexSendTCP = {};
  for (auto& meter : dpsData) meter.Init();
  if (battle->isDuel() || battle->isCoop()) {
    initDeck();
    sp_button = 10;
    sp_mysp = serverSP = 100;
    hp = hasGreatHall() ? 3 : 4;
    DeckCharacterRefresh();
  }
  totalCriticalDamage = std::to_string(playerinfo::GetTotalCriticalDamage());
  setBattleLoadPoint();
  if (isMine && battle->battle_type != battletype::punitiveWar) userid = FileManager::id;
  // An account with at most five duels faces an opponent that waits 5 instead of 1.5.
  const bool beginner = playerinfo::Data_int[ST_characterdata_int::PvPCount] <= 5;
  fAI_DelayTick = beginner && !isMine ? 5.f : 1.5f;
  SkinStatValue = ProcessButton::GetSkinDiceAllStatInBattle();
  isFirstSummon = true;
  isAwakeNarserdActiveSkillOn = false;
  TileRuneInfoArray = {};
}

// Sets up the deck that the account has chosen.
void player::initDeck() {
  const auto slots = BattleMode::current->getcombatdeckobj(isme);
  for (size_t i = 0; i < slots.size() && i < deck_character.size(); ++i) {
    // The key names an entry of the inventory; the kind of die is read from that entry.
    const int key = playerinfo::deckDie(int(i));
    const int kind = parseInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::id));
    setDeck(int(i), kind, parseInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::diceClass)), skinOf(key));
  }
}

// Absent or unreadable values fall back to skin 0 and level 1, so a die without a skin needs no
// special case.
DiceSkin player::skinOf(int key) {
  const int index = readInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::equipSkinId)).value_or(0);
  const int level = readInt(playerinfo::GetInventorySkin(index, playerinfo::ST_Inventory_SkinDice::SKIN_LEVEL)).value_or(1);
  const int kind = readInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::id)).value_or(0);
  const auto [attack, attackPer, speedPer] = ProcessButton::GetSkinDiceBattleStat(kind);
  return {index, level, attack, attackPer, speedPer};
}

// Replaces the die in a slot and can be called again for the same slot. The old die is found by
// its object name, so that name must match the template.
void player::setDeck(int slot, int kind, int diceClass, const DiceSkin& skin) {
  requireDie(kind, diceClass, 1);
  const Node place = BattleMode::current->getcombatdeckobj(isme).at(size_t(slot));
  for (const Node old : place.children())
    if (old.name() == "Dice(Clone)") destroy(old);
  const Node object = ProcessButton::GetPrefabsBase("Dice/Dice", place);
  const Node picture = place.find("Sprite");
  // The effects belong to the slot's picture and outlive the die, so they are added only if
  // absent.
  for (const char* effect : {"ClassFX", "AwakeFX"})
    if (!picture.findOptional(std::string(effect) + "(Clone)")) ProcessButton::GetFxPrefab(effect, picture);
  // These parts are for a die on the board; the slot has its own picture.
  for (const char* part : {"Character", "Star", "FxGrid"}) object.show(part, false);
  if (const auto area = object.get<TouchArea>()) area->remove();  // taps are for the slot itself
  const auto die = object.get<Character>();
  if (!die) throw std::runtime_error("a deck needs the template Dice/Dice");
  die->isfield = false;
  die->SetCharacterData(isme, slot, {.kind = kind, .diceClass = diceClass, .skin = skin}, false, false);
  deck_character[size_t(slot)] = die;
  specialSkill_StackCount[size_t(slot)] = 0;
}

// Sets the corners of the monsters' path relative to their zone. The factor of -1 mirrors the path
// of the other side, except that co-op paths keep their x direction. Corners that a mode doesn't
// use stay at -1, -1.
void player::setBattleLoadPoint() {
  const auto battle = BattleManager::instance;
  loadpoint.fill({-1, -1});
  const auto set = [&](std::initializer_list<Vec2> corners) { std::ranges::copy(corners, loadpoint.begin()); };
  const float side = isme ? 1.f : -1.f;
  if (battle->isDuel() || battle->battle_type == battletype::randomtotalwar)
    set({{0, 0}, {0, 360 * side}, {610 * side, 360 * side}, {610 * side, 0}});
  else if (battle->isCoop()) set({{0, 0}, {0, 435 * side}, {610, 435 * side}});
  else if (battle->battle_type == battletype::Idle) set({{0, 0}, {-435, 0}});
  else if (battle->battle_type == battletype::punitiveWar) set({{0, 0}, {-425, 0}, {-425, 395}, {180, 395}, {180, 75}});
}

void player::update() {
  const auto battle = BattleManager::instance;
  if (!battle || battle->isOnHold()) return;
  for (auto& meter : dpsData) meter.TimeCheck_Update();
  const auto& row = MasteryData_Special[size_t(MasterySpecialType_::EarnSpOverTime)];
  // The mastery row holds the interval in milliseconds and the SP to earn. An interval of 0 turns
  // this off, and the time stands still while the dice are stopped.
  if (row[0] <= 0 || (BattleMode::current && BattleMode::current->areDiceStopped())) return;
  // With an interval of 3000 the timer runs to 3 seconds; the tick after that pays out.
  if (fEarnSpOverTime * 1000 < float(row[0])) {
    fEarnSpOverTime += Clock::delta();
    return;
  }
  fEarnSpOverTime = 0;
  earnSP(row[1]);
  // Both sides earn, but only the own side shows it.
  if (!isme) return;
  const Node label = battle->battleObj.findOptional("CurrentSp/Label");
  if (!label || !(battle->isDuel() || battle->isCoop())) return;
  battle->addLabelprefabs(label.world() + Vec2{15, 0} / unitsPerWorld, "+sp " + std::to_string(row[1]), {255, 235, 4}, true);
  SoundManager::Play(SoundType::SE_Coin);
}

// Changes SP on this machine only. The deck is refreshed even if nothing was added, so that it
// matches the current SP.
void player::GainSP(int add, bool isAbsorb) {
  sp_mysp += add;
  const auto battle = BattleManager::instance;
  if (add != 0 && isme)
    if (const Node label = battle->battleObj.findOptional("CurrentSp/Label")) {
      ObjectPoolManager::instance->getPrefabOverConsole(isAbsorb ? "Absorb_SPgetfx" : "SPgetfx", label.world(), 5);
      battle->battleObj.text("CurrentSp/Label (1)", std::to_string(sp_mysp));
    }
  if (BattleMode::current) BattleMode::current->updateDeckDiceinfo();
}

// Use this for SP that the server must hear about; GainSP alone sends nothing.
void player::earnSP(int value, bool isAbsorb) {
  GainSP(value, isAbsorb);
  reportSP(value);
}

// Each player's machine reports the SP of its own side. A machine that plays on alone reports both sides.
void player::reportSP(int value) const {
  if (value == 0 || !(isme || BattleManager::instance->isSoloPlaying)) return;
  // The suffix marks the other side: 40 SP are sent as "40" for the own side and as "40|0" for the
  // other.
  ProcessButton::SendServerTCP(wire::Totalpacket_type_battle::BuffUp_SP, std::to_string(value) + (isme ? "" : "|0"));
}

// Sets the SP instead of adding to it. Only the bonus is reported, not the basic 100.
void player::InitStartSP() {
  const int bonus = MasteryData_Special[size_t(MasterySpecialType_::StartOwnSP)][0];
  sp_mysp = 100 + bonus;
  reportSP(bonus);
}

// Draws a number and walks to the empty tile with that position. With tiles 1, 4, 7 and 9 empty, a
// draw of 2 gives tile 7. A full board gives -1.
int player::get_empty_tileindex(bool isSummonerPosition) {
  const auto battle = BattleManager::instance;
  // Tiles with a pending summon are counted as empty here.
  const int empty = int(std::ranges::count_if(tile_character, [](const auto& die) { return !die; }));
  const auto slot = isme ? eRandomSeed::SummonPosition : eRandomSeed::SummonPositionEnemy;
  // A summoner's draw uses the side's shared seed; other summons use a separate random source and
  // leave that sequence untouched.
  int left = isSummonerPosition ? battle->getrandomnumber(slot, 0, empty) : ruleRandom.range(0, empty);
  int last = -1;
  for (int tile = 0; tile < board::tiles; ++tile) {
    // A summoner's tile must be the same on both machines, but only one of them knows the pending summons.
    const bool isPending = TileIndexSendTCP[size_t(tile)] && !isSummonerPosition;
    if (tile_character[size_t(tile)] || isPending) continue;
    last = tile;
    if (left-- == 0) return tile;
  }
  // Pending tiles were counted but skipped, so the walk can run out. With three empty tiles, two
  // of them pending, a draw of 2 ends here and the one free tile is returned.
  return isSummonerPosition ? -1 : last;
}

int player::GetFirstSummonStargrade() {
  if (!isFirstSummon) return 1;
  const auto& row = MasteryData_Special[size_t(MasterySpecialType_::FirstSummonThreeStar)];
  const auto slot = isme ? eRandomSeed::SummonPosition : eRandomSeed::SummonPositionEnemy;
  // The row holds the stars and the chance out of 10000: 2500 succeeds in a quarter of the draws.
  // The number is drawn even if the chance is 0.
  return BattleManager::instance->getrandomnumber(slot, 0, 10000) < row[1] ? std::max(row[0], 1) : 1;
}

// Adds the skill that is ready now, since FreeSpecialSkillCheck has already taken it off the row.
int player::freeSkills() const {
  return MasteryData_Special[size_t(MasterySpecialType_::FirstActiveSkillFree)][0] + hasFreeSkill;
}

// Withdraws a ready skill before setting the count, so that it isn't granted on top. A count of 2
// then leaves one ready and one in the row. This relies on OnFreeSpecialSkillReady to clear
// hasFreeSkill; otherwise the check below returns at once.
void player::setFreeSkills(int count) {
  if (hasFreeSkill) SpecialSkillManager::instance->OnFreeSpecialSkillReady(isme, false);
  MasteryData_Special[size_t(MasterySpecialType_::FirstActiveSkillFree)][0] = count;
  FreeSpecialSkillCheck();
}

void player::FreeSpecialSkillCheck() {
  if (hasFreeSkill) return;
  // A reference, so that taking one off changes the row itself.
  int& left = MasteryData_Special[size_t(MasterySpecialType_::FirstActiveSkillFree)][0];
  if (left <= 0) return;
  --left;
  SpecialSkillManager::instance->OnFreeSpecialSkillReady(isme, true);
}

void player::DeckCharacterRefresh() {
  const auto slots = BattleMode::current->getcombatdeckobj(isme);
  const float size = isme ? 1 : 0.45f;
  for (size_t i = 0; i < slots.size() && i < deck_character.size(); ++i) {
    const auto die = deck_character[i];
    if (!die) continue;
    const Node slot = slots[i], picture = slot.find("Sprite");
    // For a die in the deck, tileindex is its slot and not a tile.
    die->tileindex = int(i);
    GameManager::DiceFXOn(picture, die->grade, die->diceClass);
    for (const char* effect : {"ClassFX(Clone)", "AwakeFX(Clone)"}) picture.findOptional(effect).scaleTo(size);
    const bool crimy = isJoker(die->kind()) || isSpaceMatter(die->kind());
    die->node().show("CrimyFX", crimy);
    if (crimy) die->node().find("CrimyFX").scaleTo(size);
    // Both counters are switched here, so one left by an earlier die disappears when the slot gets
    // another kind.
    const auto count = [&](const char* name, bool on, int value) {
      const Node label = slot.findOptional(name);
      label.show(on);
      if (on) label.text("Count", std::to_string(value));
    };
    count("Kenji_Count", isKenji(die->kind()), Kenji_ComboCount);
    count("Siro_Count", isSiro(die->kind()), Siro_ComboCount);
  }
}

void player::showCount(const char* name, bool (*family)(dicekind), int value) {
  const auto slots = BattleMode::current->getcombatdeckobj(isme);
  for (size_t i = 0; i < slots.size(); ++i)
    if (deck_character[i] && family(deck_character[i]->kind()))
      slots[i].text(std::string(name) + "/Count", std::to_string(value));
}

// The die on the given tile gets no animation, but the count rises for the whole side and raises
// the damage of its Kenji dice in baseDamage.
void player::Kenji_ComboCountUp(int tile) {
  ++Kenji_ComboCount;
  for (const auto& die : dice())
    if (isKenji(die->kind()) && die->tileindex != tile) {
      die->node().show("Comboup");
      restartTweens(die->node().find("Comboup"));
    }
  showCount("Kenji_Count", isKenji, Kenji_ComboCount);
}

void player::Siro_ComboCountUp(int tile) {
  ++Siro_ComboCount;
  const int every = number(systemDataTemplateID_::AwakeSiro_Data, 1);
  // Points are hundredths of a percent: 150 is shown as "+1.5%".
  const auto gain = [](int points) { return formatText("+{0:0.#}%", float(points) / 100); };
  for (const auto& die : dice()) {
    if (!isSiro(die->kind()) || die->tileindex == tile) continue;
    const Node mark = ObjectPoolManager::instance->GetPrefab("Cat_active", die->node().world());
    mark.text("FillSprite (1)/Label", gain(die->GetValue(Character::DiceValueType::skill1)));
    // An interval of 0 is tested first, since the remainder would divide by it. With 5, every
    // fifth combo is critical.
    const bool critical = die->kind() == dicekind::awake_siro && every && Siro_ComboCount % every == 0;
    mark.show("cri", critical);
    if (critical) mark.text("cri/Label", gain(number(systemDataTemplateID_::AwakeSiro_Data, 2)));
  }
  showCount("Siro_Count", isSiro, Siro_ComboCount);
}

// Books a hit twice: on the deck die of its kind and on the side. A rune counts as rune damage
// even if the hit was critical. Hits by kinds outside the deck are ignored.
void player::AddDamageMeterInfo(const Hit& hit) {
  const int slot = deckSlotOf(hit.diceID);
  if (slot < 0) return;
  const std::string_view rune = hit.rune_SpriteName;
  const auto source = rune == redRune      ? Character::redRunes
                      : rune == blueRune   ? Character::blueRunes
                      : rune == yellowRune ? Character::yellowRunes
                      : hit.isCri          ? Character::criticalHits
                                           : Character::normalHits;
  int64_t& ofSide = isRune(rune) ? runeDamage : hit.isCri ? criDamage : normalDamage;
  // The sums stop at the limit of the type instead of wrapping around.
  for (int64_t* sum : {&deck_character[size_t(slot)]->totalDamage[source], &ofSide}) *sum = saturatedSum(*sum, hit.damage);
}

void player::resetTileCharacter() {
  for (const auto& die : dice()) die->DieCharacter(false);
  tile_character = {};
}

// Outside duels the table stays empty, so getCastleBuff returns 0.
void player::initcastleBuff() {
  castleBuffDict.clear();
  if (BattleManager::instance->isDuel()) castleBuffDict = ProcessButton::getCastleBuff(castle, parseInt(castle_LV));
}

// A key holds the wave times ten plus the type: 52 is type 2 from wave 5 on. Buffs of earlier
// waves stay and add up.
float player::getCastleBuff(int bufftype, int wave) const {
  float sum = 0;
  for (const auto& [key, value] : castleBuffDict)
    if (key / 10 <= wave && key % 10 == bufftype) sum += float(value);
  return sum;
}

// Only dice whose tribe matches the castle gain from it. The result rises with the wave and must
// be asked for again for each shot.
int player::castleAttackBonus(int dice) const {
  if (castle != cell(diceTemplate_::tribe, dice)) return 0;
  return number(systemDataTemplateID_::caslteAttackDefault, parseInt(castle) + 1) +
         saturate<int>(getCastleBuff(int(playerinfo::castleBuff::buff_attack), monstergenerate::instance->WaveCount));
}

// Fired and hit damage have separate counters, as a projectile can be fired without hitting.
void player::DPSData::FireCount(int64_t damage) {
  ++iCharacter_CheckAttackCount;
  iCharacter_StackDmg += damage;
  iCharacter_WaveTotalStackDamage += damage;
}

void player::DPSData::HitCount(int64_t damage) {
  ++iCheckAttackCount;
  iStackDmg += damage;
  iWaveTotalStackDamage += damage;
}

// Every 3 seconds the collected damage becomes damage per second: 3000 gives 1000. If nothing was
// counted, the last value stays. The wave totals are not reset here.
void player::DPSData::TimeCheck_Update() {
  if ((fDpsCheckTime -= Clock::delta()) > 0) return;
  fDpsCheckTime = 3;
  if (iCharacter_CheckAttackCount) iCharacter_Dps = saturate<int>(double(iCharacter_StackDmg / 3));
  if (iCheckAttackCount) iDps = saturate<int>(double(iStackDmg / 3));
  iCharacter_CheckAttackCount = iCheckAttackCount = 0;
  iCharacter_StackDmg = iStackDmg = 0;
}
