#include "castle_popup.h"

#include "castle_choice.h"
#include "core/castle.h"
#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/sound_manager.h"
#include "core/text_lookups.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/random.h"
#include "engine/scroll_view.h"
#include "engine/state.h"
#include "lobby/shell/lobby.h"
#include "net/answers.h"
#include "ui/animations.h"
#include "ui/ask_popup.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/windows.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using TextManager::GetString;

namespace ProcessButton {
namespace {

PerLogin<int> shownType;  // the castle in the window

void upgradeCastle() {
  const CastleStep step = nextCastleStep(shownType);
  const std::string type = std::to_string(shownType);
  if (step.isLast) return SimpleMessageBox("PB_TEXT_MAXLEVEL");
  if (!step.affordable()) return SimpleMessageBox("SVR_TEXT_LACKMETARIAL");
  if (step.isEvolution) return askpopup(eAskType::castleUpgrade, type, true, 0.2f);
  sendtotalpacket(Totalpacket_type::UpgradeCastle, type);
}

const Questions questions{
    {eAskType::castleUpgrade, {"GM_BELL", asks("PB_TEXT_CASTLEEVOLUTION"), sends(Totalpacket_type::UpgradeCastle)}}};

void draw() {
  const Node window = CastleHallPopUpObj;
  const bool isHuman = shownType == 0;
  const std::string type = std::to_string(shownType);
  const int level = castleLevel(shownType);
  window.sprite("castle", CastleSpriteName(type, ""));
  window.text("TitleText", GetString(isHuman ? "PB_TEXT_UPHUMAN" : "PB_TEXT_UPUNHUMAN"));
  window.text("AtrackTxt", GetString(isHuman ? "UI_DiceSetting_CastleName1" : "UI_DiceSetting_CastleName2") + " " +
                               TextManager::levelText(level));
  constexpr int boss = 5;
  const auto minDamage = isHuman ? monsterTemplate_::HumanDamageMin : monsterTemplate_::UnHumanDamageMin;
  window.text("BossDamage/BossDamageNumber",
              std::string(cell(minDamage, boss)) + "~" + std::string(cell(minDamage + 1, boss)));
  window.text("PlusAttack", getCastleBuffText(type, level));

  const CastleStep step = nextCastleStep(shownType);
  const Node price = window.find("Enhance/BgBtn"), button = window.find("Enhance/BtnEnhance");
  price.show(!step.isLast);
  if (!step.isLast) price.sprite("Material", cell(GoodsInfoTemplate_::icon, step.material));
  price.text("NeedMaterial", ownedOfPrice(step.owned, step.price));
  price.show("RedDot", step.affordable());
  button.text("Label", GetString(step.isLast        ? "PB_TEXT_MAXLEVEL2"
                                 : step.isEvolution ? "PB_TEXT_EVOLUTION"
                                                    : "UI_CastleHallPopUp_Btn_Reinforce"));
  button.sprite(step.isLast ? "button_grey" : "button_green");
  onClick(button, upgradeCastle);
  window.show("CloseCollider", false);
  SelectCastle();
}

// The material flies into the castle, which then shows its new level.
Routine castlePowerUpEffect(std::string picture, bool isEvolution) {
  const Node window = CastleHallPopUpObj, from = window.find("Enhance/BgBtn/Material"), to = window.find("castle");
  const std::string color = shownType == 0 ? "" : "Red";
  destroy(GetFxPrefab(color + "StonePowerup", from), 1);
  co_await Seconds(0.2f);
  const Node trail = GetFxPrefab("Stone_trail_a01", window);
  trail.sprite("Sprite", picture);
  trail.show("Trail01_Ab", shownType == 0);
  trail.show("Trail02_Ab", shownType != 0);
  const Vec2 start = from.world(), bend1 = start + Vec2{0, visualRandom.range(-0.1f, 0.1f)}, bend2 = start + Vec2{0.1f, 0};
  for (float t = 0; t < 1 && trail; t += Clock::tickSeconds) {
    trail.placeWorld(CalculateCubicBezierPoint(t, start, bend1, bend2, to.world()));
    co_await NextTick();
  }
  if (!trail) co_return;
  destroy(trail);
  SoundManager::Play(SoundType::SE_CastleUpgrade);
  destroy(GetFxPrefab(color + "CastlePowerup", to), 1);
  if (isEvolution) {
    const char* tribe = shownType == 0 ? "Castlechange/human/step0" : "Castlechange/unhuman/step0";
    to.show(tribe + std::to_string((castleLevel(shownType) + 1) / 10));
  }
  co_await Seconds(isEvolution ? 0.2f : 0.5f);
  if (window) draw();
}

void UpgradeUserCastle(const GameManager::Record& record) {
  if (!CastleHallPopUpObj) return OnClickCastlePopUp();
  SelectCastle();  // updates the page behind the window, which may close during the animation
  const int essence = int(parseInt(record.key) == 0 ? wire::goodsType::windEssence : wire::goodsType::FireEssence),
            material = readInt(record.data).value_or(essence);
  CastleHallPopUpObj.show("CloseCollider");
  UIManager::instance->start(
      castlePowerUpEffect(std::string(cell(GoodsInfoTemplate_::icon, material)), material != essence));
}

const GameManager::Records records{{wire::BT_::UpgradeUserCastle, UpgradeUserCastle}};

void addBenefit(const std::string& level, const std::string& ability) {
  const Node item = GetPrefabsBase("DiceSetting/EvolveBenefit_Item", EvolveBenefitPopUpObj.find("ScrollView/Grid"));
  item.text("HallCastleLv", level);
  item.text("Ability", ability);
}

const LobbyPage castle{UI_STATE::lobby,
                       {.built = [](Node page) { onClick(page.find("ScrollView/BootyGoods/Castle"), OnClickCastlePopUp); }}};

}  // namespace

void OnClickCastlePopUp() {
  shownType = playerinfo::Data_int[ST_characterdata_int::selectedCastleType] == 0 ? 0 : 1;
  openWindow(CastleHallPopUpObj, "DiceSetting/CastleHallPopUp");
  onClick(CastleHallPopUpObj.find("EvolveBenefit/BtnBenefit"), getCastleBuffText_ALL, shownType);
  onClick(CastleHallPopUpObj.find("BtnRule"), ShowHelpShortPopUp, "UI_DiceMessageBox2_Title", "PB_TEXT_ESSENCEGETHELP");
  draw();
}

void getCastleBuffText_ALL(int type) {
  openWindow(EvolveBenefitPopUpObj, "DiceSetting/EvolveBenefitPopUp");
  const std::string castle = std::to_string(type);
  for (int level = 1; GetCastleEnchanceIndex(level, type); ++level)
    addBenefit(formatText(GetString(type == 0 ? "PB_TEXT_NEEDCASTLELV" : "PB_TEXT_NEEDGREADTHALLLV"), level),
               getCastleBuffText(castle, level, false));
  const Node list = EvolveBenefitPopUpObj.find("ScrollView/Grid");
  list.get<Grid>()->reposition();
  list.getAbove<ScrollView>()->showInMiddle(list.child(castleLevel(type) - 1), true);
}

void ShowCastleEvolutionInfo() {
  openWindow(EvolveBenefitPopUpObj, "DiceSetting/EvolveBenefitPopUp");
  int gold = 0;
  for (const int row : filledRows(castleGold_::index)) {
    gold += number(castleGold_::addper, row);
    addBenefit(formatText(GetString("PB_TEXT_NEEDCASTLELV"), cell(castleGold_::castleLv, row)) + "\n" +
                   formatText(GetString("PB_TEXT_NEEDGREADTHALLLV"), cell(castleGold_::greatHallLv, row)),
               formatText(GetString("PB_TEXT_ADDAUTOBATTLEGOLD"), float(gold) / 100));
  }
  EvolveBenefitPopUpObj.find("ScrollView/Grid").get<Grid>()->reposition();
}

}  // namespace ProcessButton
