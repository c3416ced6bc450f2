// Skins and awakened forms of dice.
#include "engine/format.h"
#include "server/goods.h"
#include "server/standing.h"

namespace server {
namespace {

Row& owned(Inventory& inventory, std::string_view key) {
  Row* row = inventory.find(key);
  if (!row) refuse("SVR_TEXT_LACKMETARIAL");
  return *row;
}

bool holds(std::string_view list, std::string_view item) { return std::ranges::count(split(list, '#'), item) > 0; }

// A die wears one of its kind's skins, or none (0). The skin knows whether it is worn.
void ChangeSkinDice(Request& request) {
  Row& die = owned(request.account.dice, request.text(0));
  const std::string skin(request.text(1));
  if (skin != "0") {
    if (!holds(request.world.content.cell("DiceTemplate", parseInt(die[Dice::id]), "SkinIndex"), skin))
      throw std::runtime_error("a skin of another die");
    owned(request.account.skins, skin)[Skins::EQUIP] = "1";
  }
  const std::string before = std::exchange(die[Dice::equipSkinId], skin);
  const bool stillWorn =
      std::ranges::any_of(request.account.dice.rows, [&](const Row& other) { return other[Dice::equipSkinId] == before; });
  if (Row* old = request.account.skins.find(before); old && !stillWorn) (*old)[Skins::EQUIP] = "0";
  request.show(BT_::updatedeckinfo);
}

// The request names the price's row too: it has to be the one of this skin.
void SkinDiceUpgrade(Request& request) {
  constexpr const char* costs = "SkinDiceEnhanceTemplate";
  const Content& content = request.world.content;
  Row& skin = owned(request.account.skins, request.text(0));
  const int row = request.number(1, 1, content.rows(costs)), id = parseInt(skin[Skins::ID]),
            level = parseInt(skin[Skins::SKIN_LEVEL]), pieces = parseInt(skin[Skins::EXP]);
  if (content.cell(costs, row, "Grade") != content.cell("SkinDiceTemplate", id, "SkinGrade") ||
      content.number(costs, row, "Level") != level)
    throw std::runtime_error("the price of another skin");
  const int64_t needed = content.number(costs, row, "ExpCount");
  if (needed == 0 || level >= tunable(content, Tunable::ActMax, "value3")) refuse("SVR_TEXT_CANTBUY");
  if (pieces < needed) refuse("SVR_TEXT_LACKMETARIAL");
  pay(request, goodsType(content.number(costs, row, "CostType")), content.number(costs, row, "CostValue"));
  skin[Skins::SKIN_LEVEL] = std::to_string(level + 1);
  skin[Skins::EXP] = std::to_string(pieces - needed);
  request.reply(skin[Skins::ID]);
  request.react(ReactionType::SkinLevelUpgrade, "0#" + skin[Skins::ID]);
}

// The die becomes another kind and remembers which it was.
void AwakeDice(Request& request) {
  constexpr const char* awakenings = "AwakeHeroTemplate";
  const Content& content = request.world.content;
  Row& die = owned(request.account.dice, request.text(0));
  const int row = request.number(1, 1, content.rows(awakenings));
  if (content.cell(awakenings, row, "OriginIndex") != die[Dice::id])
    throw std::runtime_error("the awakening of another die");
  if (parseInt(die[Dice::diceClass]) < tunable(content, Tunable::possibleAwakenLv, "value1"))
    refuse("SVR_TEXT_LACKMETARIAL");
  pay(request, goodsType(content.number(awakenings, row, "CostType")), content.number(awakenings, row, "CostValue"));
  die[Dice::awake] = std::exchange(die[Dice::id], content.cell(awakenings, row, "TargetIndex"));
  request.react(ReactionType::AwakeDice, std::to_string(row) + "#" + die[Dice::diceClass]);
  recountPower(request);
}

const Answers answers{{Totalpacket_type::ChangeSkinDice, ChangeSkinDice},
                      {Totalpacket_type::SkinDiceUpgrade, SkinDiceUpgrade},
                      {Totalpacket_type::AwakeDice, AwakeDice}};

}  // namespace
}  // namespace server
