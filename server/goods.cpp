#include "goods.h"

#include "engine/date.h"
#include "engine/format.h"
#include "guilds.h"
#include "quests.h"
#include "runes.h"
#include "standing.h"
#include "wire/battle_pay.h"
#include "wire/boxes.h"

namespace server {
namespace {

using std::to_string;

int64_t* amountOf(Request& request, goodsType type) {
  switch (type) {
    case goodsType::gold: return &request.account[Number::money];
    case goodsType::dia: return &request.account[Number::crystal];
    case goodsType::card: return &request.account[Number::card];
    default: break;
  }
  const std::string_view slot = request.world.content.cell(GoodsInfoTemplate_::linkintdata, int(type));
  return slot.empty() ? nullptr : &request.account.numbers.at(parseInt(slot));
}

void addTo(std::string& field, int64_t amount) { field = to_string(parseLong(field) + amount); }

void giveCards(Request& request, const std::string& kind, int64_t cards) {
  auto& dice = request.account.dice;
  const auto found = std::ranges::find_if(dice.rows, [&](const Row& row) { return isOfKind(row, kind) && !isRented(row); });
  if (found != dice.rows.end()) return addTo((*found)[Dice::exp], cards);
  const Content& content = request.world.content;
  if (content.cell(diceTemplate_::grade, parseInt(kind)).empty())
    throw std::runtime_error("there is no die of kind " + kind);
  dice.add({kind, to_string(++request.account[Number::invenindex_dice]), to_string(initialClass(content, kind)),
            to_string(cards - 1), initialCriticalDamage(content), "0",
            std::string(content.cell(diceTemplate_::tribe, parseInt(kind)))});
  count(request, Quest::GetCharacter);
}

void rentOut(Request& request, int kind, int64_t seconds) {
  Row& die = request.account.dice.add({to_string(kind), to_string(++request.account[Number::invenindex_dice]), "7"});
  die[Dice::period] = formatDate(request.now + seconds * secondMs);
}

void giveBigRune(Request& request, int64_t id) {
  using enum BigRuneTemplate_;
  const auto buff = [&](BigRuneTemplate_ column) {
    const std::string_view row = request.world.content.cell(column, int(id));
    return std::string(row.empty() ? "0" : row);
  };
  request.account.bigRunes.add({to_string(id), to_string(++request.account[Number::BigRuneInvenCount]), "0", "0",
                                buff(BuffType1), buff(BuffType2), buff(BuffType3)});
}

void giveSkin(Request& request, int64_t id, int64_t pieces) {
  if (Row* owned = request.account.skins.find(to_string(id))) return addTo((*owned)[Skins::EXP], pieces);
  request.account.skins.add(
      {to_string(id), "0", "1", to_string(pieces - 1), "0", to_string(++request.account[Number::UserSkinGetIndex])});
}

// Extends a pass by some days, from today or from its current end.
void extend(Request& request, Text end, int64_t days) {
  std::string& date = request.account[end];
  date = formatDate(std::max(readDate(date).value_or(0), request.now) + days * dayMs);
}

void renewCoopPass(Request& request) {  // the pass brings new double keys each day
  Account& account = request.account;
  const bool runs = readDate(account[Text::premiumCoopTime]).value_or(0) > request.now;
  account[Number::premiumPlus] = runs ? request.world.content.number(Tunable::premiumPlusCount, 2) : 0;
}
const NewDay day(renewCoopPass);

// Starts a mission pack. If it has daily missions, the first one can be claimed at once. Others only count progress.
void startMissions(Request& request, int pack) {
  const Content& content = request.world.content;
  const int first = content.rowWith({{MissionStoreTemplate_::selltype, pack}, {MissionStoreTemplate_::missiontype, 1}});
  if (first > 0)
    request.account.texts.at(size_t(content.number(MissionStoreTemplate_::linkdata, first))) =
        formatDate(request.now - request.now % dayMs) + "#1";
}

std::string givePackage(Request& request, int row) {
  using enum CompletePackage_;
  std::string list;
  for (const CompletePackage_ slot : {rt1, rt2, rt3, rt4, rt5, rt6}) {
    const auto number = [&](int further) { return request.world.content.number(slot + further, row); };
    if (number(0) > 0) addItem(list, '&', give(request, {goodsType(number(0)), number(1), number(2)}));
  }
  return list;
}

int draw(Request& request, const std::vector<wire::Chance>& chances) {
  int64_t sum = 0;
  for (const wire::Chance& chance : chances) sum += chance.weight;
  int64_t drawn = sum > 0 ? int64_t(request.world.random() % uint64_t(sum)) : 0;
  for (const wire::Chance& chance : chances)
    if ((drawn -= chance.weight) < 0) return chance.row;
  return 0;
}

std::vector<wire::Goods> drawBox(Request& request, int row) {
  const Account& account = request.account;
  const wire::Box box = wire::readBox(request.world.content, row, {account[Number::grade], account[Text::summonHiddenHero]});
  std::vector<wire::Goods> all;
  for (const wire::BoxPart& part : box.parts) {
    if (part.percent < 100 && request.world.randomBelow(100) >= part.percent) continue;
    if (part.kinds.empty()) {
      all.emplace_back(part.type, part.count);
      continue;
    }
    // Cards come in up to three stacks.
    const int64_t draws = part.type == goodsType::dice ? std::min<int64_t>(part.count, 3) : part.count;
    for (int64_t i = 0; i < draws; ++i)
      all.emplace_back(part.type, draw(request, part.kinds), part.count / draws + (i < part.count % draws));
  }
  std::ranges::copy(box.further, std::back_inserter(all));
  return all;
}

}  // namespace

std::string give(Request& request, const wire::Goods& goods) {
  Account& account = request.account;
  const auto& [type, value, count, lent] = goods;
  switch (type) {
    case goodsType::box: {
      std::string list;
      for (int64_t i = 0; i < count; ++i) addItem(list, '&', giveAll(request, drawBox(request, value)));
      return list;
    }
    case goodsType::dice:
      if (lent) rentOut(request, value, lent);
      else giveCards(request, to_string(value), count);
      break;
    case goodsType::rune:
      if (Row* owned = account.runes.find(to_string(value))) addTo((*owned)[Runes::count], count);
      else account.runes.add({to_string(value), to_string(count)});
      server::count(request, Quest::GetRune, count);
      break;
    case goodsType::bigRune:
      for (int64_t i = 0; i < count; ++i) giveBigRune(request, value);
      break;
    case goodsType::SkinDice: giveSkin(request, value, count); break;
    case goodsType::specialIdle: extend(request, Text::SpecialIdleTime, count); break;
    case goodsType::premiumPlus:
      extend(request, Text::premiumCoopTime, count);
      renewCoopPass(request);
      break;
    case goodsType::missionstore: startMissions(request, value); break;
    case goodsType::completePackage: return givePackage(request, value);
    default:
      int64_t* amount = amountOf(request, type);
      if (!amount) throw std::runtime_error("goods " + to_string(int(type)) + " have no place in the account");
      *amount += count;
  }
  return goods.text();
}

std::string giveAll(Request& request, const std::vector<wire::Goods>& all) {
  std::string list;
  for (const wire::Goods& goods : all) addItem(list, '&', give(request, goods));
  return list;
}

bool isOfKind(const Row& die, std::string_view kind) { return die[Dice::id] == kind || die[Dice::awake] == kind; }

bool isRented(const Row& die) { return die[Dice::period] != "0"; }
bool isHiddenHero(const Row& die) { return die[Dice::hiddenConditionIndex] != "0"; }

void giveAndShow(Request& request, const wire::Goods& goods, std::string_view more) {
  std::string list = give(request, goods);
  if (goods.type != goodsType::box) return request.react(ReactionType::buystore, list);
  if (!more.empty()) addItem(list, '&', more);
  count(request, Quest::OpenBox, goods.count);
  request.react(ReactionType::openchest, list + "#" + to_string(goods.which) + "#" + to_string(goods.count));
}

void pay(Request& request, goodsType type, int64_t amount) {
  if (amount == 0) return;
  int64_t* owned = amountOf(request, type);
  if (!owned || amount < 0) throw std::runtime_error("a price that can't be paid");
  if (*owned < amount) {
    if (type == goodsType::gold) refuse(ReactionType::buyGoldPopup);
    if (type == goodsType::dia) refuse(ReactionType::buyDiaPopup);
    refuse(type == goodsType::card ? "SVR_TEXT_CARDBOX_LACK" : "SVR_TEXT_LACKMETARIAL");
  }
  *owned -= amount;
  if (type == goodsType::gold) count(request, Quest::GoldUse, amount);
  if (type != goodsType::dia) return;
  count(request, Quest::DiaUse, amount);
  request.account.notes[shopped] = to_string(request.now / dayMs);
}

void pay(Request& request, const wire::Goods& price) {
  if (price) pay(request, price.type, price.count);
}

void pay(Request& request, Column price, int row) {
  const Content& content = request.world.content;
  const Column amount = price + 1;
  if (content.number(price, row) == 0) return;
  if (content.cell(amount, row).empty()) throw std::runtime_error(wire::nameOf(amount, row) + " has no price");  // not free
  pay(request, goodsType(content.number(price, row)), content.number(amount, row));
}

void countPurchase(std::string& bought, size_t place, int64_t limit) {
  const int64_t before = readInt(item(bought, place)).value_or(0);
  if (limit > 0 && before >= limit) refuse("SVR_TEXT_ALREADYBUY");
  setItem(bought, place, to_string(before + 1));
}

Buff useBuff(Request& request, int64_t amount, std::initializer_list<goodsType> strongestFirst) {
  for (const goodsType type : strongestFirst) {
    int64_t* left = amountOf(request, type);
    if (!left || *left < 1) continue;
    --*left;
    return {type, wire::addedByBuff(request.world.content, type, amount)};
  }
  return {};
}

int drawRow(Request& request, Column weight, const std::function<bool(int row)>& fits) {
  return draw(request, wire::chancesOf(request.world.content, weight, fits));
}
int drawRow(Request& request, Table table, const std::function<bool(int row)>& fits) {
  std::vector<wire::Chance> chances;
  for (int row = 1; row <= request.world.content.rows(table); ++row)
    if (fits(row)) chances.push_back({row, 1});
  return draw(request, chances);
}

}  // namespace server
