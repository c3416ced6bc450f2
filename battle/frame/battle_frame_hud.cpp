// Shows the figures of both sides.
#include "battle/base/explain.h"
#include "battle/frame/battle_frame.h"
#include "core/castle.h"
#include "core/game_data.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "ui/loaders.h"
#include "wire/battle_pay.h"

using namespace GameDataManager;

namespace {

constexpr Color white{255, 255, 255}, unaffordable{255, 93, 84};

}  // namespace

int BattleFrame::powerUpCost(int level) const { return wire::powerUpPrice(level); }

bool BattleFrame::isPossiblePowerUp(bool isme, int slot) const {
  const auto owner = GetPlayerbyBattle(isme);
  const auto die = owner ? owner->deck_character.at(size_t(slot)) : Ref<Character>();
  return die && die->powUplevel < wire::maxPowerLevel && owner->sp_mysp >= powerUpCost(die->powUplevel);
}

void BattleFrame::UpdateDeckDicePowerUpState() {
  const auto owner = GetPlayerbyBattle(true);
  const auto slots = getcombatdeckobj(true);
  for (size_t i = 0; owner && i < slots.size(); ++i) {
    const auto die = owner->deck_character[i];
    if (!die) continue;
    const bool isMaxLevel = die->powUplevel >= wire::maxPowerLevel;
    slots[i].text("Cost",
                  isMaxLevel ? TextManager::GetString("PB_TEXT_MAXLEVEL2") : std::to_string(powerUpCost(die->powUplevel)));
    slots[i].color("Cost", isMaxLevel || isPossiblePowerUp(true, int(i)) ? white : unaffordable);
  }
}

void BattleFrame::showSlots(bool isme) {
  const auto owner = GetPlayerbyBattle(isme);
  const auto slots = getcombatdeckobj(isme);
  for (size_t i = 0; owner && i < slots.size(); ++i) {
    const auto die = owner->deck_character[i];
    if (!die) continue;
    slots[i].text("Lv", formatText("{0}/5", die->powUplevel));
    BattleManager::instance->SetDiceIcon(slots[i].find("Sprite"), die->id, die->skin.index);
    if (!isme) continue;
    BattleManager::instance->SetDiceIcon(slots[i].find("DragChar"), die->id, die->skin.index);
    slots[i].show("LegendDiceBorder", die->grade == 4);
  }
}

void BattleFrame::updateDeckDiceinfo() {
  if (!screen()) return;
  showSlots(false);
  showSlots(true);
  UpdateDeckDicePowerUpState();
  if (const auto owner = GetPlayerbyBattle(true)) {
    screen().text("Attack/needsp", std::to_string(owner->sp_button));
    screen().text("CurrentSp/Label (1)", std::to_string(owner->sp_mysp));
  }
}

void BattleFrame::updateUserInfo() {
  for (const bool isme : {true, false}) {
    const auto owner = GetPlayerbyBattle(isme);
    if (!owner) continue;
    const Node name = owner->screenPart().find("NickName");
    const bool isDebugging = GameManager::IsLogDebuggingMode && !owner->Debuggingnickname.empty();
    name.show(!owner->nickname.empty());  // new players have none yet
    if (!owner->nickname.empty()) name.text(isDebugging ? owner->Debuggingnickname : owner->nickname);
    name.sprite("Sprite", Util::medalOf(owner->grade));
  }
}

void BattleFrame::updateCastleInfo() {
  if (!my_player_me || !my_player_you || my_player_me->castle.empty() || my_player_you->castle.empty()) return;
  for (const bool isme : {true, false}) {
    const auto owner = GetPlayerbyBattle(isme);
    const bool hasFourLives = owner->castle == "0";
    const Node box = screen().find(isme ? "Life" : "EnemmyLife");
    box.sprite("Castle", ProcessButton::CastleSpriteName(owner->castle, owner->castle_LV));
    box.show("BgLife2", !hasFourLives);
    owner->hp = hasFourLives ? 4 : 3;
    owner->screenPart().show("life", hasFourLives);
    owner->screenPart().show("life2", !hasFourLives);
    owner->screenPart().show("life2/Sprite (3)", false);
  }
}

void BattleFrame::updateSummonButton(bool isme, const char* name) {
  const auto owner = GetPlayerbyBattle(isme);
  if (!owner) return;
  const bool canSummon =
      isButtonEnabled(isme, Button::attack) && owner->sp_mysp >= owner->sp_button && GetEmptyTileCharacterCount(isme) > 0;
  const Node button = screen().find(name);
  button.show("NoSummon", !canSummon);
  button.show("Summonlight", canSummon);
}
