// The page with all looks of a die: the plain one and its skins, with their bonuses.
#include "core/game_data_lookups.h"
#include "core/skin_data.h"
#include "core/text_manager.h"
#include "dice_details.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/scroll_view.h"
#include "engine/state.h"
#include "net/answers.h"
#include "skins.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/windows.h"

using namespace GameDataManager;
using playerinfo::ST_Inventory_Dice;
using playerinfo::ST_Inventory_SkinDice;
using TextManager::GetString;

namespace ProcessButton {
namespace {

using enum SkinDiceBuffType;

struct State {
  int kind = 0, key = 0;
  int look = 0;  // the chosen one; 0: the plain die
};
PerLogin<State> s;

constexpr std::array ownBonuses{DICE_DAMAGE, DICE_ASPEED};
constexpr std::array commonBonuses{CRITICAL,           SPECIALSKILL_DAMAGE, CASTLE_ATTACK,
                                   CASTLE_ATTACKSPEED, GREATHALL_ATTACK,    GREATHALL_ATTACKSPEED};

std::vector<std::string_view> skinsOf(int kind) { return split(cell(diceTemplate_::SkinIndex, kind), '#'); }

void fill(Node grid, const char* templateName, std::span<const SkinDiceBuffType> types, const SkinStats& stats,
          const SkinStats& gains, bool isPlain = false) {
  clear(grid);
  for (const SkinDiceBuffType type : types) {
    const Node row = GetPrefabsBase(templateName, grid);
    row.sprite("IconType", skinBonus(type).icon);
    row.text("TypeTitle", GetString(skinBonus(type).title));
    row.text("TypeText", bonusText(type, stats[size_t(type)], isPlain, gains[size_t(type)]));
  }
  grid.get<Grid>()->reposition();
}

int firstSkin() {
  for (const auto skin : skinsOf(s->kind))
    if (const int id = readInt(skin).value_or(0)) return id;
  return 0;
}

// Returns an owned skin at its level, any other skin at its first level.
SkinRow rowOf(int skin) {
  if (const auto* row = playerinfo::inventory_SkinDice.find(skin)) return *row;
  SkinRow row;
  row[ST_Inventory_SkinDice::ID] = std::to_string(skin);
  row[ST_Inventory_SkinDice::SKIN_LEVEL] = "1";
  return row;
}

int equippedSkin() { return readInt(playerinfo::GetInventoryDice(s->key, ST_Inventory_Dice::equipSkinId)).value_or(0); }

bool isOwned(int look) { return !look || playerinfo::inventory_SkinDice.contains(look); }
int gradeOf(int look) { return look ? number(SkinDiceTemplate_::SkinGrade, look) : 1; }

void drawPortrait(int look) {
  const Node page = SkinDiceObj, picture = page.find("IconDice");
  if (look) SettingSkinIcon(picture, look);
  else SetDiceImage(picture, cell(diceTemplate_::icon, s->kind));
  const int tribe = tribeOf(s->kind, look);
  picture.show("Assign/Union", tribe == 0);
  picture.show("Assign/Empire", tribe != 0);
  page.text("BgDiceOriginName/Name", look ? GetSkinDiceTemplateData(look, SkinDiceTemplate_::Name)
                                          : GetDiceTemplateData(s->kind, diceTemplate_::name));
  page.show("BgDiceName/DiceRare", look != 0);  // the plain look has no rarity
  const int grade = gradeOf(look);
  page.text("BgDiceName/DiceRare/DiceGradeText",
            std::string(getgradecolorstringbyindex(grade)) + getgradestringbyindex(grade) + "[-]");
}

// Shows the bonuses, what the next level adds, and its price.
void drawBonuses(int look) {
  SkinStats stats{}, gains{};
  const bool canUpgrade = look && isOwned(look) && GameManager::skinProgress(look).hasEnoughCards();
  if (look) AddSkinDiceAllStat(stats, rowOf(look));
  if (canUpgrade) AddLevelUpAllStat(gains, rowOf(look));
  const int sampleSkin = look ? look : firstSkin();  // the plain look shows the same lines with 0
  constexpr const char* rowTemplate = "DiceSetting/DiceSkinGain_Item";
  const Node own = SkinDiceObj.find("BgDiceName/Buff/BuffGrid"),
             party = SkinDiceObj.find("BgDiceName/PartyBuff/PartyBuffGrid ");
  fill(own, rowTemplate, ownBonuses, stats, gains, isPlainAttack(sampleSkin));
  fill(party, rowTemplate, bonusesForAll(sampleSkin), stats, gains);
  if (!look)
    for (const Node grid : {own, party})
      for (const Node row : grid.children()) row.text("TypeText", "0");
  SkinDiceObj.show("BtnUpgrade", canUpgrade);
  if (!canUpgrade) return;
  const int row = GetSkinEnhanceIndex(gradeOf(look), parseInt(rowOf(look)[ST_Inventory_SkinDice::SKIN_LEVEL]));
  SkinDiceObj.text("BtnUpgrade/Price", formatText("{0:N0}", number(SkinEnhanceTemplate_::CostValue, row)));
}

void drawSelected() {
  const bool isEquipped = s->look == equippedSkin();
  SkinDiceObj.sprite("BtnUse", isOwned(s->look) && !isEquipped ? "button_green" : "button_grey");
  SkinDiceObj.text("BtnUse/Label", GetString(isEquipped ? "UI_DiceSkin_Worn" : "UI_DiceSkin_Wear"));
  drawPortrait(s->look);
  drawBonuses(s->look);
}

void drawTotals() {
  SkinStats ofDie{}, all{};
  for (const auto& [skin, row] : playerinfo::inventory_SkinDice) {
    if (skin == 0) continue;
    AddSkinDiceAllStat(all, row);
    const auto looks = skinsOf(s->kind);
    if (std::ranges::count(looks, std::string_view(std::to_string(skin)))) AddSkinDiceAllStat(ofDie, row);
  }
  SkinDiceObj.text("Buff/Label",
                   formatText(GetString("UI_DiceSkin_diceAllStat_Text"), GetDiceTemplateData(s->kind, diceTemplate_::name)));
  constexpr const char* rowTemplate = "DiceSetting/DiceSkinType_Item";
  const Node sums = SkinDiceObj.find("Buff/BuffGrid");
  fill(sums, rowTemplate, ownBonuses, ofDie, {}, isPlainAttack(firstSkin()));
  sums.child(0).text("TypeTitle", GetString("UI_SkinDice_DiceAllStat_Text1"));
  sums.child(1).text("TypeTitle", GetString("UI_SkinDice_DiceAllStat_Text2"));
  fill(SkinDiceObj.find("SkinBuffText"), rowTemplate, commonBonuses, all, {});
}

void drawLooks();

void selectLook(int look) {
  s->look = look;
  drawLooks();
  drawSelected();
}

Node addLook(Node list, int look) {
  constexpr const char* item = "DiceSetting/DiceSkin_Item";
  if (look && isOwned(look)) {
    const Node card = GameManager::addSkinCard(list, item, look);
    card.show("RedDot", GameManager::skinProgress(look).hasEnoughCards());
    return card;
  }
  const Node card = GetPrefabsBase(item, list);
  for (const char* part : {"Gage", "Arrow", "NeedPiece", "Label"}) card.show(part, false);
  if (look) {
    GameManager::drawSkin(card, look, "Label (1)");
    GameManager::colorSkinCard(card, look);
    card.show("DisAble");
  } else {
    SetDiceImage(card.find("Character"), cell(diceTemplate_::icon, s->kind));
    card.text("Label (1)", GetDiceTemplateData(s->kind, diceTemplate_::name));
    GameManager::showTribe(card, tribeOf(s->kind, look));
  }
  return card;
}

void drawLooks() {
  const Node list = SkinDiceObj.find("SkinScrollView/Grid");
  clear(list);
  const auto add = [list](int look) {
    const Node card = addLook(list, look);
    card.show("SelectBorder", look == s->look);
    card.show("Select", look == equippedSkin());
    onClick(card, selectLook, look);
  };
  add(0);
  for (const auto skin : skinsOf(s->kind))
    if (const int id = readInt(skin).value_or(0); id && GameManager::isListed(id)) add(id);
  list.get<Grid>()->reposition();
}

void draw() {
  if (!SkinDiceObj) return;
  drawLooks();
  drawSelected();
  drawTotals();
}

void equipSkin() {
  if (!isOwned(s->look)) return SimpleMessageBox("PB_TEXT_SKIN_NONDATA");
  if (!playerinfo::inventory_Dice.contains(s->key)) return SimpleMessageBox("PB_TEXT_SKIN_NONHERO");
  if (s->look == equippedSkin()) return;
  sendtotalpacket(Totalpacket_type::ChangeSkinDice, s->key, s->look);
}

void levelUp() {
  const int level = parseInt(playerinfo::GetInventorySkin(s->look, ST_Inventory_SkinDice::SKIN_LEVEL));
  const int row = GetSkinEnhanceIndex(number(SkinDiceTemplate_::SkinGrade, s->look), level);
  if (playerinfo::GetUserGoodsInfo(number(SkinEnhanceTemplate_::CostType, row)) <
      number(SkinEnhanceTemplate_::CostValue, row))
    return SimpleMessageBox("SVR_TEXT_LACKMETARIAL");
  sendtotalpacket(Totalpacket_type::SkinDiceUpgrade, s->look, row);
}

void changed(const GameManager::Reply&) {
  if (!SkinDiceObj) return;
  draw();
  DiceInfoPopupUpdate(s->key);
  SimpleMessageBox("UI_Diceskin_Toast_1");
}

void upgraded(const GameManager::Reply&) { draw(); }

const GameManager::OnSuccess replies{{Totalpacket_type::ChangeSkinDice, changed},
                                     {Totalpacket_type::SkinDiceUpgrade, upgraded}};

}  // namespace

void SetSkinDicePage(int kind, int key, int look) {
  *s = {kind, key};
  if (firstSkin() == 0) return;
  s->look = look ? look : equippedSkin();
  openWindow(SkinDiceObj, "DiceSetting/DiceSkin");
  onClick(SkinDiceObj.find("BtnUse"), equipSkin);
  onClick(SkinDiceObj.find("BtnUpgrade"), levelUp);
  draw();
  const Node row = SkinDiceObj.find("SkinScrollView");
  for (const Node card : row.find("Grid").children())
    if (card.shown("SelectBorder")) row.get<ScrollView>()->showInMiddle(card, true);
}

}  // namespace ProcessButton
