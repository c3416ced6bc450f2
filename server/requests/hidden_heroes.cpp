// Hidden heroes. Strong dice wake them, and items let them fight longer before they must rest.
#include "wire/hidden_heroes.h"
#include "engine/date.h"
#include "engine/format.h"
#include "server/goods.h"

namespace server {
namespace {

bool isReady(const Request& request, int condition, HiddenHeroCondition_ material) {
  const Content& content = request.world.content;
  const std::string_view kind = content.cell(material, condition);
  const int64_t level = content.number(material + 1, condition);
  return kind.empty() || std::ranges::any_of(request.account.dice.rows, [&](const Row& die) {
           return isOfKind(die, kind) && parseInt(die[Dice::diceClass]) >= level;
         });
}

void WakeHiddenHero(Request& request) {
  const Content& content = request.world.content;
  const int condition = request.number(0, 1, content.rows(Table::HiddenHeroCondition));
  std::string& woken = request.account[Text::summonHiddenHero];
  if (item(woken, size_t(condition)) == "1") refuse("SVR_HIDDENHEROWAKE_HAVEDICEWARING");
  if (content.cell(HiddenHeroCondition_::use, condition) != "1") refuse("PB_TEXT_NOTYETOPEN");
  using enum HiddenHeroCondition_;
  for (const HiddenHeroCondition_ material : {materialHero1Id, materialHero2Id, materialHero3Id})
    if (!isReady(request, condition, material)) refuse("PB_HIDDENHEROWAKE_NON_CONFORMITY");
  const std::string kind(content.cell(hiddenHero, condition));
  give(request, {goodsType::dice, parseInt(kind)});
  const auto hero = std::ranges::find(request.account.dice.rows, kind, [](const Row& die) { return die[Dice::id]; });
  (*hero)[Dice::hiddenConditionIndex] = std::to_string(condition);
  setItem(woken, size_t(condition), "1");
  setItem(request.account[Text::availableCountHiddenHero], size_t(condition), content.cell(basecontract, condition));
  request.show(BT_::UpdateHiddenHero, "1", std::to_string(condition));
}

void UseHiddenHeroCoolItem(Request& request) {
  const int goods = request.number(0, 26, 28),
            condition = request.number(1, 1, request.world.content.rows(Table::HiddenHeroCondition));
  if (item(request.account[Text::summonHiddenHero], size_t(condition)) != "1") refuse("SVR_TEXT_CANTBUY");
  pay(request, goodsType(goods), 1);
  if (goods == 26) {
    constexpr int64_t battles = 10;
    std::string& left = request.account[Text::availableCountHiddenHero];
    const int64_t max = request.world.content.number(HiddenHeroCondition_::maxcontract, condition);
    const int64_t now = readInt(item(left, size_t(condition))).value_or(0);
    if (now + battles > max) refuse("SVR_HIDDENHERO_RESTED");
    setItem(left, size_t(condition), std::to_string(now + battles));
  } else {
    std::string& list = request.account[Text::availableTimeHiddenHero];
    auto free = wire::readFreeHeroes(list);
    free[condition] = std::max(free[condition], request.now) + (goods == 27 ? 1 : 7) * dayMs;
    list = wire::writeFreeHeroes(free);
  }
  request.show(BT_::updateHiddenHeroExtension, "", std::to_string(goods) + "#" + std::to_string(condition));
}

void ExpirationHiddenHero(Request& request) {
  std::string& list = request.account[Text::availableTimeHiddenHero];
  auto free = wire::readFreeHeroes(list);
  std::erase_if(free, [&](const auto& hero) { return hero.second < request.now; });
  list = wire::writeFreeHeroes(free);
}

const Answers answers{{Totalpacket_type::WakeHiddenHero, WakeHiddenHero},
                      {Totalpacket_type::UseHiddenHeroCoolItem, UseHiddenHeroCoolItem},
                      {Totalpacket_type::ExpirationHiddenHero, ExpirationHiddenHero}};

}  // namespace
}  // namespace server
