#include "engine/format.h"
#include "goods.h"
#include "quests.h"
#include "runes.h"
#include "wire/runes.h"

namespace server {
namespace {

using wire::Goods;

struct Kind {
  int64_t colour = 0, grade = 0;
  bool operator==(const Kind&) const = default;
};
Kind kindOf(const Content& content, bool isBig, std::string_view rune) {
  const wire::RuneColumns columns = wire::runeColumns(isBig);
  const int row = parseInt(rune);
  if (content.cell(columns.grade, row).empty()) return {-1, -1};
  return {content.number(columns.colour, row), content.number(columns.grade, row)};
}

wire::RuneWork fusionOf(const Content& content, bool isBig, int64_t grade, size_t runes) {
  const auto fusion = wire::fusionCost(content, isBig, grade, int64_t(runes));
  if (!fusion) refuse("PB_TEXT_ISMAXGRADERUNE");
  return *fusion;
}

// Returns how many copies no page needs.
int64_t spareCopies(const Account& account, int64_t colour, const Row& rune) {
  int64_t equipped = 0;
  for (int page = 0; page < runePages; ++page)
    equipped = std::max(equipped, copiesOn(account, page, int(colour), rune[Runes::id]));
  return rune[Runes::Lock] == "1" ? 0 : std::max<int64_t>(parseLong(rune[Runes::count]) - equipped, 0);
}

bool isSpare(const Row& big) { return big[BigRunes::equip] != "1" && big[BigRunes::Lock] != "1"; }

void useUp(Account& account, int64_t colour, std::string_view rune, int64_t copies = 1) {
  Row* owned = account.runes.find(rune);
  if (!owned || spareCopies(account, colour, *owned) < copies) refuse("SVR_TEXT_LACKMETARIAL");
  (*owned)[Runes::count] = std::to_string(parseLong((*owned)[Runes::count]) - copies);
}

void useUpBig(Account& account, std::string_view key) {
  const Row* owned = account.bigRunes.find(key);
  if (!owned || !isSpare(*owned)) refuse("SVR_TEXT_LACKMETARIAL");
  account.bigRunes.rows.erase(account.bigRunes.rows.begin() + (owned - account.bigRunes.rows.data()));
}

int drawKind(Request& request, bool isBig, const Kind& kind) {
  return drawRow(request, wire::runeColumns(isBig).rate,
                 [&](int row) { return kindOf(request.world.content, isBig, std::to_string(row)) == kind; });
}

// Fuses runes into one of the next grade. If that fails, the player gets the stones back.
Goods fuseSmall(Request& request, const std::vector<std::string>& runes) {
  const Content& content = request.world.content;
  if (int(runes.size()) < wire::minRunesToFuse || int(runes.size()) > wire::maxRunesToFuse)
    throw std::runtime_error("that many runes can't be fused");
  const Kind kind = kindOf(content, false, runes[0]);
  const auto [gold, stones, chance] = fusionOf(content, false, kind.grade, runes.size());
  for (const std::string& rune : runes) {
    if (kindOf(content, false, rune) != kind) throw std::runtime_error("these runes don't go together");
    useUp(request.account, kind.colour, rune);
  }
  pay(request, goodsType::gold, gold);
  pay(request, goodsType::composeStone, stones);
  count(request, Quest::ComeposeRune);
  if (request.world.randomBelow(10'000) >= chance) return {goodsType::composeStone, stones};
  return {goodsType::rune, drawKind(request, false, {kind.colour, kind.grade + 1})};
}

// Turns big runes into one of the next grade. This always succeeds.
Goods fuseBig(Request& request, const std::vector<std::string>& keys) {
  const Content& content = request.world.content;
  if (int(keys.size()) != wire::bigRunesToRankUp) refuse("SVR_RUNE_COMPOSE_FAIL_NOREGISTRUNE_ALL");
  const auto kindOfKey = [&](const std::string& key) {
    const Row* rune = request.account.bigRunes.find(key);
    if (!rune) refuse("SVR_TEXT_LACKMETARIAL");
    return kindOf(content, true, (*rune)[BigRunes::id]);
  };
  const Kind kind = kindOfKey(keys[0]);
  const wire::RuneWork fusion = fusionOf(content, true, kind.grade, keys.size());
  for (const std::string& key : keys) {
    if (kindOfKey(key) != kind) throw std::runtime_error("these big runes don't go together");
    useUpBig(request.account, key);
  }
  pay(request, goodsType::gold, fusion.gold);
  pay(request, goodsType::composeStone, fusion.stones);
  count(request, Quest::ComeposeRune);
  return {goodsType::bigRune, drawKind(request, true, {kind.colour, kind.grade + 1})};
}

// Repeats fusions while unequipped runes and stones last. The answer lists each result, as in "15#12&13#4".
void repeat(Request& request, bool isBig) {
  const Content& content = request.world.content;
  const int grade = request.number(2, 0, 5);
  const size_t each = isBig ? wire::bigRunesToRankUp : wire::maxRunesToFuse;
  const int64_t stones = fusionOf(content, isBig, grade, each).stones;
  int left = request.number(4, 0, 10'000);
  std::string results;
  for (const std::string& colour : items(request.text(1))) {
    const Kind kind{parseInt(colour), grade};
    std::vector<std::string> runes;
    for (const Row& rune : isBig ? request.account.bigRunes.rows : request.account.runes.rows) {
      if (kindOf(content, isBig, rune[0]) != kind) continue;
      const int64_t copies =
          isBig ? int64_t(isSpare(rune) && rune[BigRunes::level] == "0") : spareCopies(request.account, kind.colour, rune);
      runes.insert(runes.end(), size_t(copies), isBig ? rune[BigRunes::index] : rune[Runes::id]);
    }
    for (size_t first = 0; first + each <= runes.size() && left > 0; first += each, --left) {
      if (request.account[Number::composeStone] < stones) break;
      const std::vector<std::string> next(runes.begin() + int(first), runes.begin() + int(first + each));
      const Goods made = isBig ? fuseBig(request, next) : fuseSmall(request, next);
      give(request, made);
      addItem(results, '&', std::to_string(int(made.type)) + "#" + std::to_string(made.which ? made.which : made.count));
    }
  }
  request.reply(results);
}

}  // namespace

void fuse(Request& request) {
  const Goods made = fuseSmall(request, items(request.text(1)));
  const std::string list = give(request, made);
  if (made.type == goodsType::rune) request.reply(made.which);
  else request.reply(0, list);
}

void rankUp(Request& request) {
  const Goods made = fuseBig(request, items(request.text(1)));
  give(request, made);
  request.reply(made.which);
}

void fuseAll(Request& request) { repeat(request, false); }
void rankUpAll(Request& request) { repeat(request, true); }

// Tries to raise a big rune's level. The other rune is used up either way.
void enhance(Request& request) {
  const Content& content = request.world.content;
  const std::string main(request.text(1)), other(request.text(2));
  Row* rune = request.account.bigRunes.find(main);
  const Row* material = request.account.bigRunes.find(other);
  if (!rune || !material || main == other) refuse("SVR_RUNE_COMPOSE_FAIL_NOREGISTRUNE");
  const Kind kind = kindOf(content, true, (*rune)[BigRunes::id]);
  if (kindOf(content, true, (*material)[BigRunes::id]) != kind) refuse("PB_TEXT_NOSAMETYPEANDGRADE");
  const int64_t level = parseInt((*rune)[BigRunes::level]);
  const auto work = wire::enhancementCost(content, kind.grade, level);
  if (!work) refuse("PB_TEXT_BIGRUNE_NOT_INHANCE1");
  pay(request, goodsType::gold, work->gold);
  const bool succeeds = request.world.randomBelow(10'000) < work->chance;
  if (succeeds) (*rune)[BigRunes::level] = std::to_string(level + 1);
  useUpBig(request.account, other);
  request.reply(succeeds ? 1 : 0);
}

// Breaks down all unequipped runes of the given colours and grade.
void breakDown(Request& request) {
  const Content& content = request.world.content;
  const int grade = request.number(2, 0, 5);
  int64_t broken = 0;
  for (const std::string& colour : items(request.text(1)))
    for (const Row& rune : request.account.runes.rows) {
      const Kind kind{parseInt(colour), grade};
      if (kindOf(content, false, rune[Runes::id]) != kind) continue;
      const int64_t spare = spareCopies(request.account, kind.colour, rune);
      useUp(request.account, kind.colour, rune[Runes::id], spare);
      broken += spare;
    }
  if (broken == 0) refuse("PB_TEXT_NOALLDECOMPOSE");
  const int row = content.rowWith({{runeDecomposition_::type, 0}, {runeDecomposition_::grade, grade}});
  if (row == 0) refuse("PB_TEXT_ISMAXGRADERUNE");
  pay(request, goodsType::gold, broken * content.number(runeDecomposition_::needGold, row));
  count(request, Quest::decomposeRune, broken);
  request.reply(give(request, {goodsType::composeStone, broken * content.number(runeDecomposition_::rateindex, row)}));
}

}  // namespace server
