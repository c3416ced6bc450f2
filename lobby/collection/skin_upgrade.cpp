// Shows the bonuses of skins, and the window of a skin that has reached a new level.
#include "core/game_data_lookups.h"
#include "core/sound_manager.h"
#include "core/text_lookups.h"
#include "dice_upgrade.h"
#include "engine/format.h"
#include "engine/tween.h"
#include "lobby/progression/combat_power.h"
#include "net/reactions.h"
#include "skins.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/windows.h"

using namespace GameDataManager;
using playerinfo::ST_Inventory_SkinDice;

namespace ProcessButton {
namespace {

using enum SkinDiceBuffType;

struct Row {
  const char *row, *value, *icon;
  SkinDiceBuffType type;
  int current = 0, target = 0;
  int step = 0;  // a tenth of the gain, but at least 1, or 0.1%
};

bool isWhole(SkinDiceBuffType type, bool isPlainAttack) {
  return type == CRITICAL || (type == DICE_DAMAGE && isPlainAttack);
}

// False if players would read the gain as "+0".
bool isGainVisible(SkinDiceBuffType type, int gain, bool isPlainAttack) {
  return gain >= (isWhole(type, isPlainAttack) ? 1 : 5);
}

Routine countUp(Node popup, std::vector<Row> rows, bool isPlainAttack) {
  co_await Seconds(1.1f);
  while (popup) {
    std::erase_if(rows, [](const Row& row) { return row.current == row.target; });
    if (rows.empty()) co_return;
    for (Row& row : rows) {
      row.current = std::min(row.current + row.step, row.target);
      const Node value = popup.find(std::string(row.row) + "/" + row.value);
      value.text(bonusText(row.type, row.current, isPlainAttack));
      value.get<TweenScale>()->restart();
    }
    SoundManager::Play(SoundType::SE_GageUping);
    co_await Seconds(0.1f);
  }
}

SkinStats statsAt(int skin, int level) {
  SkinRow row = playerinfo::inventory_SkinDice[skin];
  row[ST_Inventory_SkinDice::SKIN_LEVEL] = std::to_string(level);
  SkinStats stats{};
  AddSkinDiceAllStat(stats, row);
  return stats;
}

void SkinLevelUpgrade(const std::vector<std::string_view>& values) {
  const int skin = parseInt(values.at(1));
  if (values[0] != "0" || !playerinfo::inventory_SkinDice.contains(skin)) return;
  GetCombatPowerFromServer(playerinfo::CombatPowerType::SkinCombatPower);
  SoundManager::Play(SoundType::DeckUpgrade);
  openWindow(DiceUpgradePopup, "Dice/UpgradeSkin", {}, {"button", "Sprite"});
  const Node popup = DiceUpgradePopup;
  const int level = parseInt(playerinfo::GetInventorySkin(skin, ST_Inventory_SkinDice::SKIN_LEVEL));
  SettingSkinIcon(popup.find("Dice"), skin);
  popup.text("Class", TextManager::levelText(level));
  popup.text("Name", GetSkinDiceTemplateData(skin, SkinDiceTemplate_::Name));
  const auto common = bonusesForAll(skin);
  std::vector<Row> rows{{"Cri", "Cri", "", DICE_DAMAGE},
                        {"SpecialAt", "SAt", "", DICE_ASPEED},
                        {"CastleAt", "At", "AtText", common[0]},
                        {"CastleAts", "Ats", "AtsText", common[1]}};
  const SkinStats before = statsAt(skin, level - 1), after = statsAt(skin, level);
  for (Row& row : rows) {
    row.current = before[size_t(row.type)];
    row.target = after[size_t(row.type)];
    row.step = std::max((row.target - row.current + 9) / 10, isWhole(row.type, isPlainAttack(skin)) ? 1 : 10);
    const Node line = popup.find(row.row);
    line.text(row.value, bonusText(row.type, row.current, isPlainAttack(skin)));
    line.text("upvalue", "+" + bonusText(row.type, row.target - row.current, isPlainAttack(skin)));
    line.show("upvalue", isGainVisible(row.type, row.target - row.current, isPlainAttack(skin)));
    if (*row.icon) line.sprite(row.icon, skinBonus(row.type).icon);
  }
  UIManager::instance->start(countUp(popup, rows, isPlainAttack(skin)));
}

const GameManager::Reactions reactions{{wire::ReactionType::SkinLevelUpgrade, SkinLevelUpgrade}};

}  // namespace

SkinBonus skinBonus(SkinDiceBuffType type) {
  constexpr std::array<SkinBonus, size_t(MAX)> all{{{"IconCriDmg", "UI_DiceSkin_Upgrade_Demage"},
                                                    {"IconWinRate", "UI_DiceSkin_SpecailSkillBuff"},
                                                    {"UnionAT", "UI_DiceSkin_CastleBuff1"},
                                                    {"UnionATS", "UI_DiceSkin_CastleASBuff1"},
                                                    {"EmpireAT", "UI_DiceSkin_CastleBuff2"},
                                                    {"EmpireATS", "UI_DiceSkin_CastleASBuff2"},
                                                    {"IconAttackPoint", "UI_DiceSkin_DiceAttack"},
                                                    {"IconAttackSpeed", "UI_DiceSkin_DiceAS"}}};
  return all[size_t(type)];
}

// value and gain: points for plain attack, whole percent for critical damage, hundredths of a percent for all others.
std::string bonusText(SkinDiceBuffType type, int value, bool isPlainAttack, int gain) {
  const bool points = type == DICE_DAMAGE && isPlainAttack, whole = isWhole(type, isPlainAttack);
  const auto number = [&](int n) { return whole ? formatText("{0:N0}", n) : formatText("{0:0.#}", float(n) / 100); };
  return number(value) + (isGainVisible(type, gain, isPlainAttack) ? "[00FF00](+" + number(gain) + ")[-]" : "") +
         (points ? "" : "%");
}

bool isPlainAttack(int skin) { return cell(SkinDiceTemplate_::AttackType, skin) == "1"; }

std::array<SkinDiceBuffType, 2> bonusesForAll(int skin) {
  if (cell(SkinDiceTemplate_::PublicType, skin) == "1") return {CRITICAL, SPECIALSKILL_DAMAGE};
  if (cell(SkinDiceTemplate_::Tribetype, skin) == "0") return {CASTLE_ATTACK, CASTLE_ATTACKSPEED};
  return {GREATHALL_ATTACK, GREATHALL_ATTACKSPEED};
}

}  // namespace ProcessButton
