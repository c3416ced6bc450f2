// Equipping, locking and upgrading runes.
#include "server/runes.h"

#include "engine/format.h"
#include "server/quests.h"
#include "wire/runes.h"

namespace server {
namespace {

// Equips a rune. It must have the right colour and size, and the page can't use more copies than the player owns.
void equip(Request& request, const RunePlace& at, std::string_view rune) {
  const Content& content = request.world.content;
  Account& account = request.account;
  const bool isBig = at.place == 0;
  const Row* owned = isBig ? account.bigRunes.find(rune) : account.runes.find(rune);
  if (!owned) refuse("SVR_TEXT_LACKMETARIAL");
  const std::string& kind = isBig ? (*owned)[BigRunes::id] : (*owned)[Runes::id];
  if (content.number(wire::runeColumns(isBig).colour, parseInt(kind)) != at.colour)
    throw std::runtime_error("a rune in a place of another colour");
  putRune(account, at, "0");
  if (!isBig && copiesOn(account, at.page, at.colour, rune) >= parseInt((*owned)[Runes::count]))
    refuse("SVR_TEXT_LACKMETARIAL");
  putRune(account, at, rune);
}

std::vector<std::string> onCurrentPage(const Account& account) {
  std::vector<std::string> runes;
  for (int colour = 0; colour < runeColours; ++colour)
    for (int place = 0; place < runePlaces; ++place)
      runes.push_back(runeAt(account, {currentRunePage(account), colour, place}));
  return runes;
}

void countEquipped(Request& request, const std::vector<std::string>& before) {
  const auto now = onCurrentPage(request.account);
  int64_t fresh = 0;
  for (size_t place = 0; place < now.size(); ++place) fresh += now[place] != "0" && now[place] != before[place];
  if (fresh > 0) count(request, Quest::EquipRune, fresh);
}

// Updates for each big rune whether any page uses it.
void markBigRunes(Account& account) {
  std::set<std::string> used;
  for (int page = 0; page < runePages; ++page)
    for (int colour = 0; colour < runeColours; ++colour) used.insert(runeAt(account, {page, colour, 0}));
  for (Row& rune : account.bigRunes.rows) rune[BigRunes::equip] = used.contains(rune[BigRunes::index]) ? "1" : "0";
}

void equipAll(Request& request) {
  const int page = currentRunePage(request.account);
  const auto bigOnes = split(request.text(4), '#');
  for (int colour = 0; colour < runeColours; ++colour) {
    const auto small = split(request.text(size_t(1 + colour)), '#');
    for (int place = 0; place < runePlaces; ++place) putRune(request.account, {page, colour, place}, "0");
    if (size_t(colour) < bigOnes.size() && !bigOnes[size_t(colour)].empty() && bigOnes[size_t(colour)] != "0")
      equip(request, {page, colour, 0}, bigOnes[size_t(colour)]);
    for (int place = 1; place < runePlaces && size_t(place) <= small.size(); ++place)
      if (!small[size_t(place - 1)].empty()) equip(request, {page, colour, place}, small[size_t(place - 1)]);
  }
}

// Locks or unlocks all runes of a kind. If at least one is unlocked, all get locked. Locked runes can't be used up.
template <class Field>
std::string turnLock(Inventory& inventory, Field kind, Field lock, std::string_view value) {
  std::vector<Row*> runes;
  for (Row& rune : inventory.rows)
    if (rune[kind] == value) runes.push_back(&rune);
  if (runes.empty()) refuse("SVR_TEXT_LACKMETARIAL");
  const std::string now = std::ranges::any_of(runes, [=](const Row* rune) { return (*rune)[lock] != "1"; }) ? "1" : "0";
  for (Row* rune : runes) (*rune)[lock] = now;
  return now;
}

void processRune(Request& request) {
  using enum wire::RuneAct;
  Account& account = request.account;
  const auto before = onCurrentPage(account);
  const auto act = wire::RuneAct(request.number(0, int(selectPage), int(setOrder)));
  request.reply(int(act));
  const auto place = [&] {
    return RunePlace{currentRunePage(account), request.number(1, 0, runeColours - 1), request.number(2, 0, runePlaces - 1)};
  };
  switch (act) {
    case selectPage: account[Number::CurrentRunePlane] = request.number(1, 1, 3); return;
    case equipOne:
      equip(request, place(), request.text(3));
      request.react(ReactionType::EquipRune, std::to_string(place().colour) + "#" + std::to_string(place().place));
      break;
    case unequip: putRune(account, place(), "0"); break;
    case fuseSelected:
    case fuseHighest: return fuse(request);
    case enhanceBig: return enhance(request);
    case rankUpBig: return rankUp(request);
    case fuseMany: return fuseAll(request);
    case rankUpMany: return rankUpAll(request);
    case breakDownMany: return breakDown(request);
    case lockSmall: request.reply(turnLock(account.runes, Runes::id, Runes::Lock, request.text(1))); return;
    case lockBig: request.reply(turnLock(account.bigRunes, BigRunes::id, BigRunes::Lock, request.text(1))); return;
    case equipBest: equipAll(request); break;
    case setOrder: account[Text::runeAutoSetting] = request.text(1); return;
    default: throw std::runtime_error("runes can't do that yet: " + std::to_string(int(act)));
  }
  markBigRunes(account);
  countEquipped(request, before);
  request.show(BT_::updateUserRunePlane);
}

const Answers answers{{PACKETTYPE::PT_ProcessRune, processRune}};

}  // namespace
}  // namespace server
