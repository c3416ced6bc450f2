// The guardians of the punitive war: buying, equipping, evolving and placing them.
#include "engine/format.h"
#include "server/goods.h"

namespace server {
namespace {

// Fields of a guardian. Those for equipment belong to the first of its three pieces.
constexpr auto evolution = size_t(Guardians::EVOLUTION), equipEvolution = size_t(Guardians::EQUIP_EVOLUTION1),
               equipType = size_t(Guardians::EQUIP_TYPE1), equipLevel = size_t(Guardians::EQUIP_LEVEL1);

void buy(Request& request, const std::string& id) {
  const Content& content = request.world.content;
  const std::string_view goods = content.cell(GuardianTemplate_::buyType, parseInt(id));
  if (request.account.guardians.find(id)) refuse("SVR_TEXT_ALREADYBUY");
  if (goods.empty()) refuse("SVR_TEXT_CANTBUY");
  pay(request, goodsType(parseInt(goods)), content.number(GuardianTemplate_::buyPrice, parseInt(id)));
  request.account.guardians.add({id, "0", "0", "0", "0", "1", "2", "3", "1", "1", "1"});
  setItem(request.account[Text::punitiveGuardian], size_t(parseInt(id) - 1), id, '#');  // placed at once
}

// Returns the row with the current step of a piece of equipment; 0 if there is none.
int stepOf(const Content& content, const Row& guardian, size_t piece) {
  using Step = GuardianEnchant_;
  return content.rowWith({{Step::guardianIndex, parseInt(guardian[Guardians::ID])},
                          {Step::evolution, parseInt(guardian[evolution])},
                          {Step::equipType, parseInt(guardian[equipType + piece])}});
}

void increment(std::string& field) { field = std::to_string(parseInt(field) + 1); }

void enhance(Request& request, Row& guardian, size_t piece) {
  const Content& content = request.world.content;
  const int row = stepOf(content, guardian, piece), level = parseInt(guardian[equipLevel + piece]);
  if (!row || level < content.number(GuardianEnchant_::startLevel, row) ||
      level >= content.number(GuardianEnchant_::endLevel, row))
    refuse("SVR_GUARDIANSETTING_ENHANCE_FALE");
  pay(request, GuardianEnchant_::materialType, row);
  pay(request, GuardianEnchant_::materialType2, row);
  increment(guardian[equipLevel + piece]);
}

void evolve(Request& request, Row& guardian) {  // possible once all three pieces have reached the end of their step
  const Content& content = request.world.content;
  bool finished = true;
  for (size_t piece = 0; piece < 3; ++piece) {
    const int row = stepOf(content, guardian, piece), level = parseInt(guardian[equipLevel + piece]);
    if (!row || level < content.number(GuardianEnchant_::endLevel, row)) refuse("SVR_GUARDIANSETTING_EVOLUTION_FALE");
    finished &= content.number(GuardianEnchant_::startLevel, row) == level;
  }
  if (finished) refuse("SVR_GUARDIANSETTING_EVOLUTION_FALE");
  for (size_t field = evolution; field < equipEvolution + 3; ++field) increment(guardian[field]);
}

void placeGuardians(Request& request) {  // ten places, each with the number of an owned guardian or 0
  std::string places;
  const auto wanted = split(request.text(4), '#');
  for (size_t place = 0; place < 10; ++place) {
    const std::string id(place < wanted.size() && !wanted[place].empty() ? wanted[place] : "0");
    if (id != "0" && !request.account.guardians.find(id)) refuse("SVR_TEXT_CANTBUY");
    places += id + "#";
  }
  request.account[Text::punitiveGuardian] = places;
}

void PT_ProcessGuardian(Request& request) {
  const int action = request.number(0, 0, 5);
  request.reply(action);
  if (action == 5) return placeGuardians(request);
  const std::string id(request.text(2));
  if (action == 0) return buy(request, id);
  Row* guardian = request.account.guardians.find(id);
  if (!guardian) refuse("SVR_TEXT_CANTBUY");
  if (action == 1) return enhance(request, *guardian, size_t(request.number(3, 0, 2)));
  if (action == 2) return evolve(request, *guardian);
  throw std::runtime_error("an unknown action for guardians: " + std::to_string(action));
}

const Answers answers{{PACKETTYPE::PT_ProcessGuardian, PT_ProcessGuardian}};

}  // namespace
}  // namespace server
