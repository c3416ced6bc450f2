// Hidden heroes: woken by strong dice, and kept from resting by cool items.
#include "engine/date.h"
#include "engine/format.h"
#include "server/goods.h"

namespace server {
namespace {

constexpr const char* format = "yyyyMMddHHmm";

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

// The free times of the heroes: condition#end, joined by *.
std::map<int, int64_t> freeTimes(const Account& account) {
  std::map<int, int64_t> ends;
  for (const auto entry : split(account[Text::availableTimeHiddenHero], '*'))
    if (const auto fields = split(entry, '#'); fields.size() > 1)
      ends[parseInt(fields[0])] = readDate(fields[1], format).value_or(0);
  return ends;
}
void setFreeTimes(Account& account, const std::map<int, int64_t>& ends) {
  std::string list;
  for (const auto& [condition, end] : ends) addItem(list, '*', std::to_string(condition) + "#" + formatDate(end, format));
  account[Text::availableTimeHiddenHero] = list;
}

void UseHiddenHeroCoolItem(Request& request) {
  const int goods = request.number(0, 26, 28),
            condition = request.number(1, 1, request.world.content.rows(Table::HiddenHeroCondition));
  if (item(request.account[Text::summonHiddenHero], size_t(condition)) != "1") refuse("SVR_TEXT_CANTBUY");
  pay(request, goodsType(goods), 1);
  if (goods == 26) {
    constexpr int64_t battles = 10;
    std::string& left = request.account[Text::availableCountHiddenHero];
    const int64_t most = request.world.content.number(HiddenHeroCondition_::maxcontract, condition);
    const int64_t now = readInt(item(left, size_t(condition))).value_or(0);
    if (now + battles > most) refuse("SVR_HIDDENHERO_RESTED");
    setItem(left, size_t(condition), std::to_string(now + battles));
  } else {
    auto ends = freeTimes(request.account);
    int64_t& end = ends[condition];
    end = std::max(end, request.now) + (goods == 27 ? 1 : 7) * dayMs;
    setFreeTimes(request.account, ends);
  }
  request.show(BT_::updateHiddenHeroExtension, "", std::to_string(goods) + "#" + std::to_string(condition));
}

void ExpirationHiddenHero(Request& request) {
  auto ends = freeTimes(request.account);
  std::erase_if(ends, [&](const auto& entry) { return entry.second < request.now; });
  setFreeTimes(request.account, ends);
}

const Answers answers{{Totalpacket_type::WakeHiddenHero, WakeHiddenHero},
                      {Totalpacket_type::UseHiddenHeroCoolItem, UseHiddenHeroCoolItem},
                      {Totalpacket_type::ExpirationHiddenHero, ExpirationHiddenHero}};

}  // namespace
}  // namespace server
