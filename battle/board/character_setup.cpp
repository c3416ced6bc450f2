// Creates a die with the look and permanent effects of its kind, and cleans up after it.
#include "battle/base/kinds.h"
#include "battle/base/object_pool.h"
#include "battle/board/character.h"
#include "battle/weapons/collision_object.h"
#include "core/game_data.h"
#include "core/skin_data.h"
#include "core/sound_manager.h"
#include "engine/format.h"
#include "engine/tween.h"
#include "ui/loaders.h"

using namespace GameDataManager;
using battletype = BattleManager::battletype;
using bufftype = BattleManager::bufftype;

namespace {

const Registered<Character> registered("Character");
constexpr int maxChains = 7;  // one per star

std::string starSprite(int stars) { return stars < 2 ? "Star" : "Star" + std::to_string(stars); }

}  // namespace

void requireDie(int kind, int diceClass, int stars) {
  if (kind < 1 || kind >= int(dicekind::max) || diceClass < 1 || diceClass > 20 || stars < 1 || stars > 7)
    throw std::runtime_error(formatText("there is no die of kind {0}, class {1} and {2} stars", kind, diceClass, stars));
}

void Character::awake() {
  if (const auto area = node().get<TouchArea>()) area->onPress = [this](bool down) { OnPress(down); };
}

void Character::SetCharacterData(bool mine, int tile, const DieSpec& spec, bool isSound, bool restored) {
  if (isSound) {
    SoundManager::Play(SoundType::SE_Character_Spwan);
    playDiceVoice(spec.kind);
  }
  id = spec.kind;
  diceClass = spec.diceClass;
  powUplevel = spec.powUpLevel;
  stargrade = spec.stargrade;
  isme = mine;
  tileindex = tile;
  crirate = number(systemDataTemplateID_::DefaultCharacterCriticalRate, 1);
  seedtileindex = BattleManager::streamOf(mine, tile);
  skin = spec.skin;
  grade = number(diceTemplate_::grade, id);
  isStreamInstance = restored;
  UpdateSkinDiceData();
  if (isfield) CharacterTransCheck(restored ? 0 : -1);  // a restored die must not draw from its stream
}

void Character::ready() {
  if (!isfield || id == 0 || std::exchange(isStreamInstance, false)) return;
  BattleManager::instance->addfx_battle(node().parent().world(), "Fusion_a01").findOptional("BorderEffect (2)").scaleTo(-1);
  begin();
  if (isSiro(kind()) && isRune(rune_SpriteName)) side()->Siro_ComboCountUp(-1);
}

void Character::begin() {
  fieldRuneCheck();
  PassiveInit();
  ResetAttackSpeed();
}

// Sets up the permanent effects and buffs of the die's kind.
void Character::PassiveInit() {
  makeEffects();
  fFlameMaxRangeDuration = 0;
  buff_list.clear();
  const auto skill = [this](int n) { return GetValue(DiceValueType(n)); };
  const auto tick = [this](bufftype type, int value, int milliseconds) {
    addbuff(type, value, milliseconds, 0, effectColor());
  };
  for (const char* part : {"gage", "CrimyFX", "ChaLight"}) node().show(part, false);
  StopTweenEffect(1);

  const bool grows = isSpaceMatter(kind()) && stargrade <= 6;
  if (kind() == dicekind::sp_supply) tick(bufftype::makesp, 0, skill(2));
  if (kind() == dicekind::liz) tick(bufftype::liz, 0, skill(2));
  if (isIceQueen(kind())) tick(bufftype::worldIce, skill(1), skill(2));
  if (isWindSpirit(kind())) tick(bufftype::windsprit, 0, skill(1));
  if (grows) tick(bufftype::growth, 1, skill(1));
  node().show("gage", grows);
  if (grows || isJoker(kind())) {
    node().show("CrimyFX");
    PlayTweenEffect(1);
  }
  if (isHadver(kind())) node().show("ChaLight", transformState == 2);
  if (kind() == dicekind::tungguri) checkTungguri();
  if (isArchon(kind())) checkarchon();
  if (kind() == dicekind::balrog) checkBalrog();
  if (isChain(kind())) armChains(ChainObjlist, skill(1), skill(2));
  if (kind() == dicekind::hella) {
    armChains(HigherChainObjlist, skill(1), skill(2));
    HellaFx.show();
  }
  if (isGodsTears(kind())) checkGodsTears();
  if (kind() == dicekind::rete) ReteFx.show();
  if (isSiro(kind())) siroBuffCheck();
  actionbuffcheck4bay(tileindex);
}

// Updates the die after a change of kind or stars. The deck die of its kind stores the class, power-up and skin.
void Character::CharacterReset() {
  const auto owner = side();
  if (const int slot = owner ? owner->deckSlotOf(id) : -1; slot >= 0) {
    const Character& model = *owner->deck_character[size_t(slot)];
    diceClass = model.diceClass;
    powUplevel = model.powUplevel;
    skin = model.skin;
  }
  PassiveInit();
  PlayTweenEffect(0);
  UpdateSkinDiceData();
  ResetAttackSpeed();
  transformState_Update();
}

// Applies a power-up at once, even to chains and buffs that are already active.
void Character::RefreshPowerUpLevel(int value) {
  powUplevel = value;
  const int first = GetValue(DiceValueType::skill1);
  for (const auto* chains : {&ChainObjlist, &HigherChainObjlist})
    for (const Node chain : *chains) {
      if (const auto turn = chain.get<TweenRotation>()) turn->duration = float(poweredValue(DiceValueType::skill2)) / 1000;
      if (const auto weapon = chain.get<CollisionObject>()) weapon->hit.RateDamage = first;
    }
  for (auto& buff : buff_list) {
    if (buff.id == bufftype::worldIce) buff.value1 = first;
    if (buff.id == bufftype::growth) buff.tick = first;
  }
  if (isSiro(kind())) siroBuffCheck();
  actionbuffcheck4bay(tileindex);
}

void Character::UpdateSkinDiceData() {
  const Node picture = node().find("Character");
  if (skin.index != 0) {
    ProcessButton::SettingSkinIcon(picture, skin.index);
  } else {
    skin = {};
    ProcessButton::SetDiceImage(picture, cell(diceTemplate_::icon, id));
  }
  node().sprite("Star", starSprite(stargrade));
}

void Character::transformState_Update() {
  static const std::map<dicekind, std::vector<const char*>> forms{
      {dicekind::wind_spirit, {"Dice_20", "Dice_20_1", "Dice_20_2"}},
      {dicekind::awake_wind_spirit, {"Dice_20", "Dice_20_1", "Dice_20_2"}},
      {dicekind::liz, {"Dice_43", "Dice_43_1"}},
      {dicekind::gods_tears, {"Dice_49", "Dice_49_1"}},
      {dicekind::awake_gods_tears, {"Dice_49", "Dice_49_1"}}};
  if (isHadver(kind())) node().show("ChaLight", transformState == 2);
  const auto found = forms.find(kind());
  const size_t form = size_t(transformState - 1);
  if (found == forms.end() || form >= found->second.size()) return;
  const Node picture = node().find("Character");
  if (skin.index == 0) return ProcessButton::SetDiceImage(picture, found->second[form]);
  const auto pictures = split(cell(SkinDiceTemplate_::Icon, skin.index), '#');
  if (form < pictures.size() && !pictures[form].empty()) ProcessButton::SetSkinImage(picture, pictures[form]);
}

void Character::PlayTweenEffect(int group) {
  for (const auto& tween : node().all<TweenScale>(true))
    if (tween->group == group) tween->restart();
}

void Character::StopTweenEffect(int group) {
  for (const auto& tween : node().all<TweenScale>(true))
    if (tween->group == group) {
      tween->reset();
      tween->enable(false);
    }
  node().scaleTo(1);
}

// Creates the permanent effects of the die's kind, hidden until the rules show them. Hides those of its former kind.
void Character::makeEffects() {
  for (const Node effect : {LazerFx, LazerExpFx, SuperArchonFx, SuperBalrogFx, TungguriFx, ReteFx, HellaFx, SiroRuneBuffFx,
                            GreenPostionBuffFx, PurplePostionBuffFx})
    effect.hide();
  const Node grid = node().find("FxGrid");
  const auto make = [](Node& effect, std::string_view name, Node parent) {
    if (!effect) effect = ProcessButton::GetExplosionEffectBase(name, parent);
    effect.hide();
  };
  const auto own = [&](Node& effect) { make(effect, cell(diceTemplate_::action_fx, id), grid); };
  const auto pool = ObjectPoolManager::instance;
  if (kind() == dicekind::photo_cannon) {
    make(LazerExpFx, "Lazer_Exp_Loop_lv01", pool->MissilePoolObject);
    make(LazerFx, "Lazer_a01", pool->MissilePoolObject);
  }
  if (isArchon(kind())) own(SuperArchonFx);
  if (kind() == dicekind::balrog) own(SuperBalrogFx);
  if (kind() == dicekind::tungguri) own(TungguriFx);
  if (kind() == dicekind::rete) own(ReteFx);
  if (kind() == dicekind::hella) make(HellaFx, "HighChain_Loopfx_lv01", grid);
  if (isSiro(kind())) make(SiroRuneBuffFx, "Siro_runebuffFx", grid);
  if (isGodsTears(kind())) {
    make(GreenPostionBuffFx, "Greenpotion_buff_lv01", grid);
    make(PurplePostionBuffFx, "Purplepotion_buff_lv01", grid);
  }
  const auto chains = [&](std::vector<Node>& list, std::string_view name, bool wanted) {
    if (wanted && list.empty()) list.resize(maxChains);
    for (Node& chain : list) make(chain, name, pool->PoolObject);
  };
  const std::string_view chain = skin.index == 14 || skin.index == 15 ? "Chain_lv01_blue"
                                 : skin.index == 16                   ? "Chain_lv01_magen"
                                                                      : "Chain_lv01";
  chains(ChainObjlist, chain, isChain(kind()));
  chains(HigherChainObjlist, "Chainhigher_lv01", kind() == dicekind::hella);
  PrivateObjectReposition();
}

// Places one chain per star evenly around the die.
void Character::armChains(const std::vector<Node>& chains, int rateDamage, int period) {
  SoundManager::Play(SoundType::Set_Chain);
  const bool coop = BattleManager::instance->isCoop(), flipped = !isme && coop;  // co-op flips the other board's rows
  for (int k = 0; k < stargrade && k < int(chains.size()); ++k) {
    const Node chain = chains[size_t(k)];
    chain.show();
    const float sign = flipped ? -1 : 1, first = sign * float(360 / stargrade * (k + 1)) + (isme || coop ? 0.f : 180.f);
    chain.scaleTo({1, sign});
    if (const auto turn = chain.get<TweenRotation>()) {
      turn->from = first;
      turn->to = first + sign * 360;
      turn->duration = float(period) / 1000;
      turn->restart();
    }
    if (const auto weapon = chain.get<CollisionObject>()) {
      weapon->init({.isme = isme, .diceID = id, .RateDamage = rateDamage});
      weapon->index = -(10000 + tileindex + 100 * k) - (isme ? 0 : 10000);
    }
  }
}

void Character::PrivateObjectReposition() {
  for (const auto* chains : {&ChainObjlist, &HigherChainObjlist})
    for (const Node chain : *chains) chain.placeWorld(node().parent().world());
}

void Character::teardown() {
  for (Node* effect : {&LazerFx, &LazerExpFx, &SuperArchonFx, &TungguriFx, &GreenPostionBuffFx, &PurplePostionBuffFx})
    destroy(std::exchange(*effect, {}));
  for (auto* chains : {&ChainObjlist, &HigherChainObjlist})
    for (const Node chain : std::exchange(*chains, {})) destroy(chain);
}

void Character::onDestroy() { teardown(); }
