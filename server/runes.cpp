#include "runes.h"

#include "engine/format.h"
#include "wire/runes.h"

namespace server {
namespace {

std::string pageOf(const Account& account, int page) { return item(account[Text::runePlaneData], size_t(page), '&'); }

}  // namespace

int currentRunePage(const Account& account) {
  return int(std::clamp<int64_t>(account[Number::CurrentRunePlane], 1, runePages)) - 1;
}

std::string runeAt(const Account& account, const RunePlace& at) {
  return item(item(pageOf(account, at.page), size_t(at.colour), '*'), size_t(at.place));
}

void putRune(Account& account, const RunePlace& at, std::string_view rune) {
  std::string page = pageOf(account, at.page), group = item(page, size_t(at.colour), '*');
  setItem(group, size_t(at.place), rune);
  setItem(page, size_t(at.colour), group, '*');
  setItem(account[Text::runePlaneData], size_t(at.page), page, '&');
}

int64_t copiesOn(const Account& account, int page, int colour, std::string_view rune) {
  int64_t copies = 0;
  for (int place = 1; place < runePlaces; ++place) copies += runeAt(account, {page, colour, place}) == rune;
  return copies;
}

std::string runesOf(const Account& account, int colour) {
  return item(pageOf(account, currentRunePage(account)), size_t(colour), '*');
}

float runesForSkills(const Account& account, const Content& content, int colour) {
  const std::string group = runesOf(account, colour);
  const Row* const big = account.bigRunes.find(item(group, 0));
  return wire::runesForSkills(content, group, big ? parseInt((*big)[BigRunes::id]) : 0);
}

int64_t runePower(const Account& account, const Content& content) {
  const auto byGrade = [&](Tunable row, Column gradeOf, std::string_view kind) {
    const std::string_view grade = content.cell(gradeOf, readInt(kind).value_or(0));
    return grade.empty() ? 0 : content.number(row, parseInt(grade) + 1);
  };
  int64_t power = 0;
  for (int colour = 0; colour < runeColours; ++colour) {
    const int page = currentRunePage(account);
    if (const Row* big = account.bigRunes.find(runeAt(account, {page, colour, 0})))
      power += byGrade(Tunable::CombatPower_BigRune, BigRuneTemplate_::Grade, (*big)[BigRunes::id]) +
               parseInt((*big)[BigRunes::level]) * content.number(Tunable::CombatPower_BigRuneRainforce, 1);
    for (int place = 1; place < runePlaces; ++place)
      power += byGrade(Tunable::CombatPower_RuneGrade, RuneTemplate_::Grade, runeAt(account, {page, colour, place}));
  }
  return power;
}

}  // namespace server
