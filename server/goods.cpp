#include "goods.h"

#include "engine/date.h"
#include "engine/format.h"
#include "guilds.h"
#include "quests.h"
#include "runes.h"
#include "standing.h"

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
  const auto found = std::ranges::find_if(dice.rows, [&](const Row& row) { return isOfKind(row, kind) && !isLent(row); });
  if (found != dice.rows.end()) return addTo((*found)[Dice::exp], cards);
  const Content& content = request.world.content;
  if (content.cell(diceTemplate_::grade, parseInt(kind)).empty())
    throw std::runtime_error("there is no die of kind " + kind);
  dice.add({kind, to_string(++request.account[Number::invenindex_dice]), to_string(firstClass(content, kind)),
            to_string(cards - 1), firstCritical(content), "0",
            std::string(content.cell(diceTemplate_::tribe, parseInt(kind)))});
  count(request, Quest::GetCharacter);
}

void lend(Request& request, int kind, int64_t seconds) {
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

// A pass starts today, or goes on from its end.
void extend(Request& request, Text end, int64_t days) {
  std::string& date = request.account[end];
  date = formatDate(std::max(readDate(date).value_or(0), request.now) + days * dayMs);
}

void renewCoopPass(Request& request) {  // each day brings its double keys anew
  Account& account = request.account;
  const bool runs = readDate(account[Text::premiumCoopTime]).value_or(0) > request.now;
  account[Number::premiumPlus] = runs ? request.world.content.number(Tunable::premiumPlusCount, 2) : 0;
}
const NewDay day(renewCoopPass);

// Of a track of missions that goes by days, the first can be claimed at once. Others only count.
void startMissions(Request& request, int pack) {
  const Content& content = request.world.content;
  const int first = content.rowWhere(Table::MissionStoreTemplate, [&](int row) {
    return content.number(MissionStoreTemplate_::selltype, row) == pack &&
           content.number(MissionStoreTemplate_::missiontype, row) == 1;
  });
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

int drawWeighted(Request& request, Table table, const std::function<int64_t(int row)>& weightOf) {
  std::vector<std::pair<int, int64_t>> rows;
  int64_t sum = 0;
  for (int row = 1; row <= request.world.content.rows(table); ++row) rows.emplace_back(row, sum += weightOf(row));
  if (sum < 1) return 0;
  const int64_t drawn = int64_t(request.world.random() % uint64_t(sum));
  return std::ranges::find_if(rows, [&](const auto& row) { return drawn < row.second; })->first;
}

std::set<int64_t> wokenHeroes(const Request& request) {
  const Content& content = request.world.content;
  std::set<int64_t> heroes;
  for (int condition = 1; condition <= content.rows(Table::HiddenHeroCondition); ++condition)
    if (item(request.account[Text::summonHiddenHero], size_t(condition)) == "1")
      heroes.insert(content.number(HiddenHeroCondition_::hiddenHero, condition));
  return heroes;
}

// The contents of a box: amounts grow with the player's class, "a#b" means a with a chance of b percent.
class Box {
  using enum boxTemplate_;

 public:
  Box(Request& request, int row) : request(request), row(row) {}

  std::string open() {
    add(goodsType::gold, grown(gold, goldrate));
    add(goodsType::dia, grown(dia, diarate));
    for (int grade = 4; grade > 0; --grade) {
      const auto amount = [&](Column common) {  // what is legendary doesn't grow
        return grade < 4 ? grown(common + (grade - 1), normalrate + (grade - 1)) : drawn(common + 3);
      };
      cards(grade, amount(normalValue));
      skins(grade, amount(skinnormalValue));
    }
    for (int slot = 0; slot < runeSlots; ++slot) runes(slot);
    add(goodsType::composeStone, drawn(compose));
    for (const wire::Goods& more : wire::readGoods(cell(meterial), '*', '#')) append(give(request, more));
    return list;
  }

 private:
  std::string_view cell(Column column) const { return request.world.content.cell(column, row); }
  void append(const std::string& entries) {
    if (!list.empty() && !entries.empty()) list += '&';
    list += entries;
  }
  void add(goodsType type, int64_t value, int64_t count = 1) {
    if (value > 0 && count > 0) append(give(request, {type, value, count}));
  }

  int64_t drawn(Column column) {
    const auto parts = split(cell(column), '#');
    if (parts[0].empty() || (parts.size() > 1 && request.world.draw(100) >= parseInt(parts[1]))) return 0;
    return parseLong(parts[0]);
  }

  int64_t grown(Column column, Column rateColumn) {
    const int64_t amount = drawn(column);
    const std::string_view highest = cell(isAddGrade), rate = cell(rateColumn);
    if (highest.empty() || highest == "0" || rate.empty()) return amount;
    const float growth = float(parseInt(rate)) / 100;
    return amount + int64_t(double(amount) * growth * double(std::min(parseLong(highest), request.account[Number::grade])));
  }

  // All cards of a rarity fall on up to three kinds; legendary ones may come from a list of their own. Among several
  // legendary kinds are the heroes that the player has woken, each as likely as one of them.
  void cards(int grade, int64_t amount) {
    const Content& content = request.world.content;
    const bool legendary = grade == 4;
    const auto fixed = legendary ? listed(fixedDice, "0") : std::set<int64_t>{};
    const auto heroes = legendary && fixed.size() != 1 ? wokenHeroes(request) : std::set<int64_t>{};
    const auto fits = [&](int die) {
      if (!fixed.empty()) return fixed.contains(die);
      return content.cell(diceTemplate_::use, die) == "1" && content.number(diceTemplate_::grade, die) == grade;
    };
    const int64_t heroWeight = content.number(diceTemplate_::rate, content.rowWhere(Table::DiceTemplate, fits));
    const int kinds = int(std::min<int64_t>(amount, 3));
    for (int i = 0; i < kinds; ++i) {
      const int kind = drawWeighted(request, Table::DiceTemplate, [&](int die) {
        return fits(die) ? content.number(diceTemplate_::rate, die) : heroes.contains(die) ? heroWeight : 0;
      });
      add(goodsType::dice, kind, amount / kinds + (i < amount % kinds));
    }
  }

  void skins(int grade, int64_t amount) {
    const auto fixed = grade == 4 ? listed(fixedskin, "0") : std::set<int64_t>{};
    for (int i = 0; i < amount; ++i)
      add(goodsType::SkinDice, drawRow(request, SkinDiceTemplate_::rate, [&](int skin) {
            const Content& content = request.world.content;
            if (!fixed.empty()) return fixed.contains(skin);
            return content.cell(SkinDiceTemplate_::SkinUse, skin) == "1" &&
                   content.number(SkinDiceTemplate_::SkinGrade, skin) == grade;
          }));
  }

  void runes(int slot) {
    const auto own = [slot](boxTemplate_ first) { return ofSlot(first, slot); };
    if (cell(own(runegrade1)).empty()) return;
    const bool big = cell(own(isBigRune1)) == "1";
    const goodsType type = big ? goodsType::bigRune : goodsType::rune;
    const RuneColumns columns = runeColumns(big);
    const auto colours = listed(own(runetype1), "-1"), grades = listed(own(runegrade1), "-1"),
               fixed = listed(own(fixedrune1), "0");
    for (int64_t i = drawn(own(runevalue1)); i > 0; --i)
      add(type, drawRow(request, columns.rate, [&](int rune) {
            const Content& content = request.world.content;
            if (!fixed.empty()) return fixed.contains(rune);
            return (colours.empty() || colours.contains(content.number(columns.colour, rune))) &&
                   (grades.empty() || grades.contains(content.number(columns.grade, rune)));
          }));
  }

  // The numbers of a list, without their weights; none stand for any.
  std::set<int64_t> listed(Column column, std::string_view any) const {
    const std::string_view text = cell(column);
    std::set<int64_t> numbers;
    if (text.empty() || text == any) return numbers;
    for (std::string_view item : split(text, '#')) numbers.insert(parseLong(item.substr(0, item.find('*'))));
    return numbers;
  }

  Request& request;
  int row;
  std::string list;
};

}  // namespace

std::string give(Request& request, const wire::Goods& goods) {
  Account& account = request.account;
  const auto& [type, value, count, lent] = goods;
  switch (type) {
    case goodsType::box: {
      std::string list;
      for (int64_t i = 0; i < count; ++i) addItem(list, '&', Box(request, value).open());
      return list;
    }
    case goodsType::dice:
      if (lent) lend(request, value, lent);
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

bool isLent(const Row& die) { return die[Dice::period] != "0"; }
bool isHiddenHero(const Row& die) { return die[Dice::hiddenConditionIndex] != "0"; }

void hand(Request& request, const wire::Goods& goods, std::string_view more) {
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
    return {type, (amount * request.world.content.number(GoodsInfoTemplate_::value, int(type)) + 9999) / 10000};
  }
  return {};
}

int drawRow(Request& request, Column weight, const std::function<bool(int row)>& fits) {
  const Content& content = request.world.content;
  return drawWeighted(request, weight.table, [&](int row) { return fits(row) ? content.number(weight, row) : 0; });
}
int drawRow(Request& request, Table table, const std::function<bool(int row)>& fits) {
  return drawWeighted(request, table, [&](int row) { return int64_t(fits(row)); });
}

}  // namespace server
