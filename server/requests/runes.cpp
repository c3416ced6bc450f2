// The three pages of runes. Each holds three colours, each of these a big rune and five small ones.
#include "engine/format.h"
#include "server/goods.h"
#include "server/quests.h"

namespace server {
namespace {

constexpr int colours = 3, places = 6;

struct Place {
  int page, colour, place;
};

std::string pageOf(const Account& account, int page) { return item(account[Text::runePlaneData], size_t(page), '&'); }
std::string runeAt(const Account& account, const Place& at) {
  return item(item(pageOf(account, at.page), size_t(at.colour), '*'), size_t(at.place));
}

void put(Account& account, const Place& at, std::string_view rune) {
  std::string page = pageOf(account, at.page), group = item(page, size_t(at.colour), '*');
  setItem(group, size_t(at.place), rune);
  setItem(page, size_t(at.colour), group, '*');
  setItem(account[Text::runePlaneData], size_t(at.page), page, '&');
}

int currentPage(const Account& account) { return int(std::clamp<int64_t>(account[Number::CurrentRunePlane], 1, 3)) - 1; }

// It has to be of that colour and size, and a copy has to be left for this page.
void equip(Request& request, const Place& at, std::string_view rune) {
  constexpr size_t kindOfBig = 0, copies = 1;
  const Content& content = request.world.content;
  Account& account = request.account;
  const bool isBig = at.place == 0;
  const Row* owned = isBig ? account.bigRunes.find(rune) : account.runes.find(rune);
  if (!owned) refuse("SVR_TEXT_LACKMETARIAL");
  const int64_t colour = isBig ? content.number("BigRuneTemplate", parseInt((*owned)[kindOfBig]), "Type") : content.number("RuneTemplate", parseInt(rune), "Type1");
  if (colour != at.colour) throw std::runtime_error("a rune in a place of another colour");
  put(account, at, "0");
  int64_t used = 0;
  for (int place = 1; place < places; ++place) used += runeAt(account, {at.page, at.colour, place}) == rune;
  if (!isBig && used >= parseInt((*owned)[copies])) refuse("SVR_TEXT_LACKMETARIAL");
  put(account, at, rune);
  count(request, Quest::EquipRune);
}

// Big runes know whether they stand on any page.
void markBigRunes(Account& account) {
  constexpr size_t key = 1, isEquipped = 3;
  std::set<std::string> used;
  for (int page = 0; page < 3; ++page)
    for (int colour = 0; colour < colours; ++colour) used.insert(runeAt(account, {page, colour, 0}));
  for (Row& rune : account.bigRunes.rows) rune[isEquipped] = used.contains(rune[key]) ? "1" : "0";
}

void equipAll(Request& request) {
  const int page = currentPage(request.account);
  const auto bigOnes = split(request.text(4), '#');
  for (int colour = 0; colour < colours; ++colour) {
    const auto small = split(request.text(size_t(1 + colour)), '#');
    for (int place = 0; place < places; ++place) put(request.account, {page, colour, place}, "0");
    if (size_t(colour) < bigOnes.size() && !bigOnes[size_t(colour)].empty() && bigOnes[size_t(colour)] != "0")
      equip(request, {page, colour, 0}, bigOnes[size_t(colour)]);
    for (int place = 1; place < places && size_t(place) <= small.size(); ++place)
      if (!small[size_t(place - 1)].empty()) equip(request, {page, colour, place}, small[size_t(place - 1)]);
  }
}

// Locked runes are safe from being used up.
std::string turnLock(Inventory& inventory, size_t field, size_t lock, std::string_view value) {
  std::string now;
  for (Row& rune : inventory.rows) {
    if (rune[field] != value) continue;
    if (now.empty()) now = rune[lock] == "1" ? "0" : "1";
    rune[lock] = now;
  }
  if (now.empty()) refuse("SVR_TEXT_LACKMETARIAL");
  return now;
}

void ProcessRune(Request& request) {
  enum { turnPage, equipOne, takeOff, lockSmall = 15, lockBig, equipBest, setOrder };
  constexpr size_t lockOfSmall = 2, lockOfBig = 7;
  Account& account = request.account;
  const int command = request.number(0, turnPage, setOrder);
  request.reply(command);
  const auto place = [&] { return Place{currentPage(account), request.number(1, 0, colours - 1), request.number(2, 0, places - 1)}; };
  switch (command) {
    case turnPage: account[Number::CurrentRunePlane] = request.number(1, 1, 3); return;
    case equipOne:
      equip(request, place(), request.text(3));
      request.react(ReactionType::EquipRune, std::to_string(place().colour) + "#" + std::to_string(place().place));
      break;
    case takeOff: put(account, place(), "0"); break;
    case lockSmall: request.reply(turnLock(account.runes, 0, lockOfSmall, request.text(1))); return;
    case lockBig: request.reply(turnLock(account.bigRunes, 0, lockOfBig, request.text(1))); return;
    case equipBest: equipAll(request); break;
    case setOrder: account[Text::runeAutoSetting] = request.text(1); return;
    default: throw std::runtime_error("runes can't do that yet: " + std::to_string(command));
  }
  markBigRunes(account);
  request.show(BT_::updateUserRunePlane);
}

const Answers answers{{PACKETTYPE::PT_ProcessRune, ProcessRune}};

}  // namespace
}  // namespace server
