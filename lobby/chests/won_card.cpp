#include "won_card.h"

#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/skin_data.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/sprite.h"
#include "lobby/collection/dice_cards.h"
#include "ui/rewards.h"

using namespace GameDataManager;
using playerinfo::ST_Inventory_Dice;
using playerinfo::ST_Inventory_SkinDice;

namespace ProcessButton {
namespace {

// True if the player has just got the first die or skin of this kind. Its first card became the die or skin itself, so the
// account counts one card less.
bool isNew(const Goods& won) {
  const std::string cards = std::to_string(won.count - 1);
  if (won.type == goodsType::SkinDice)
    return playerinfo::GetInventorySkin(won.which, ST_Inventory_SkinDice::EXP) == cards &&
           playerinfo::GetInventorySkin(won.which, ST_Inventory_SkinDice::SKIN_LEVEL) == "1";
  if (won.type != goodsType::dice || won.seconds > 0) return false;
  const int firstClass =
      readInt(cell(systemDataTemplateID_::DiceClassInitValue, GameManager::gradeOf(won.which))).value_or(0);
  const auto* die = playerinfo::inventory_Dice.find(GameManager::keyOf(won.which));
  return die && (*die)[ST_Inventory_Dice::exp] == cards &&
         (*die)[ST_Inventory_Dice::diceClass] == std::to_string(std::max(firstClass, 1));
}

}  // namespace

Rarity rarityOf(const Goods& won) {
  const auto clamped = [](int grade, Rarity maxRarity) { return Rarity(std::clamp(grade, 0, int(maxRarity))); };
  switch (won.type) {
    case goodsType::dice: return clamped(GameManager::gradeOf(won.which) - 1, Rarity::legendary);
    case goodsType::SkinDice:  // only the best skins are marked
      return number(SkinDiceTemplate_::SkinGrade, won.which) > 3 ? Rarity::legendary : Rarity::ordinary;
    case goodsType::rune: return clamped(number(RuneTemplate_::Grade, won.which) - 1, Rarity::hero);
    case goodsType::bigRune: return clamped(number(BigRuneTemplate_::Grade, won.which) + 1, Rarity::hero);
    default: return Rarity::ordinary;
  }
}

Color lightOf(Rarity rarity) {
  constexpr std::array<Color, 4> lights{{{0xB7, 0xC6, 0xF0}, {0x35, 0xB4, 0xF7}, {0x9A, 0x6C, 0xFF}, {0xFF, 0xC9, 0x3A}}};
  return lights[size_t(rarity)];
}

std::string wearerText(const Goods& won) {
  if (won.type != goodsType::SkinDice) return "";
  return formatText(TextManager::GetString("UI_Chest_SkinFor"),
                    GetDiceTemplateData(wearerOf(won.which), diceTemplate_::name));
}

void drawWonCard(Node card, const Goods& won, Node count) {
  constexpr std::array frames{"card_normal", "card_rare", "card_hero", "card_legend"};
  const auto frame = card.find("Frame").get<Sprite>();
  const Vec2 before = frame->designSize(), size = frame->size();
  frame->setSprite("Main", frames[size_t(rarityOf(won))]);
  const float scale = size.x / before.x;  // the legendary frame is higher: flames rise from it
  frame->resize(frame->designSize() * scale);
  frame.node().place(frame.node().position() + Vec2{0, (frame->designSize().y - before.y) * scale / 2});
  GameManager::SetSpriteAndNameForReactionReward(
      won, {.Obj = card.find("Icon"), .ObjName = card.find("DiceName"), .Count = count});
  card.show("Notice", isNew(won));
}

}  // namespace ProcessButton
