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

// Changes the skin of a die. It must be one for this kind; 0 means none.
void ChangeSkinDice(Request& request) {
  Row& die = owned(request.account.dice, request.text(0));
  const std::string skin(request.text(1));
  if (skin != "0") {
    if (!holds(request.world.content.cell(diceTemplate_::SkinIndex, parseInt(die[Dice::id])), skin))
      throw std::runtime_error("the skin is for another die");
    owned(request.account.skins, skin);
  }
  die[Dice::equipSkinId] = skin;
  updateWornSkins(request.account);
  request.show(BT_::updatedeckinfo);
}

// The request also names the row with the price, which must be the one for this skin.
void SkinDiceUpgrade(Request& request) {
  const Content& content = request.world.content;
  Row& skin = owned(request.account.skins, request.text(0));
  const int row = request.number(1, 1, content.rows(Table::SkinDiceEnhanceTemplate)), id = parseInt(skin[Skins::ID]),
            level = parseInt(skin[Skins::SKIN_LEVEL]), pieces = parseInt(skin[Skins::EXP]);
  if (content.cell(SkinEnhanceTemplate_::Grade, row) != content.cell(SkinDiceTemplate_::SkinGrade, id) ||
      content.number(SkinEnhanceTemplate_::Level, row) != level)
    throw std::runtime_error("the price is for another skin");
  const int64_t needed = content.number(SkinEnhanceTemplate_::ExpCount, row);
  if (needed == 0 || level >= content.number(Tunable::ActMax, 3)) refuse("SVR_TEXT_CANTBUY");
  if (pieces < needed) refuse("SVR_TEXT_LACKMETARIAL");
  pay(request, SkinEnhanceTemplate_::CostType, row);
  skin[Skins::SKIN_LEVEL] = std::to_string(level + 1);
  skin[Skins::EXP] = std::to_string(pieces - needed);
  request.reply(skin[Skins::ID]);
  request.react(ReactionType::SkinLevelUpgrade, "0#" + skin[Skins::ID]);
}

// Awakens a die. It becomes another kind, and stores the original one.
void AwakeDice(Request& request) {
  const Content& content = request.world.content;
  Row& die = owned(request.account.dice, request.text(0));
  const int row = request.number(1, 1, content.rows(Table::AwakeHeroTemplate));
  if (content.cell(AwakeHeroTemplate_::OriginIndex, row) != die[Dice::id])
    throw std::runtime_error("the awakening is for another die");
  if (parseInt(die[Dice::diceClass]) < content.number(Tunable::possibleAwakenLv, 1)) refuse("SVR_TEXT_LACKMETARIAL");
  pay(request, AwakeHeroTemplate_::CostType, row);
  die[Dice::awake] = std::exchange(die[Dice::id], content.cell(AwakeHeroTemplate_::TargetIndex, row));
  request.react(ReactionType::AwakeDice, std::to_string(row) + "#" + die[Dice::diceClass]);
  requestPowerUpdate(request);
}

const Answers answers{{Totalpacket_type::ChangeSkinDice, ChangeSkinDice},
                      {Totalpacket_type::SkinDiceUpgrade, SkinDiceUpgrade},
                      {Totalpacket_type::AwakeDice, AwakeDice}};

}  // namespace
}  // namespace server
