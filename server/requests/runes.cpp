// The three pages of runes. Each holds three colours, each of these a big rune and five small ones.
#include "engine/format.h"
#include "server/goods.h"
#include "server/quests.h"
#include "server/standing.h"

namespace server {
namespace {

constexpr int colours = 3, places = 6;
constexpr const char* fusions = "RuneComposeTemaplate";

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

int64_t copiesOn(const Account& account, int page, int colour, std::string_view rune) {
  int64_t copies = 0;
  for (int place = 1; place < places; ++place) copies += runeAt(account, {page, colour, place}) == rune;
  return copies;
}

// It has to be of that colour and size, and a copy has to be left for this page.
void equip(Request& request, const Place& at, std::string_view rune) {
  constexpr size_t kindOfBig = 0, copies = 1;
  const Content& content = request.world.content;
  Account& account = request.account;
  const bool isBig = at.place == 0;
  const Row* owned = isBig ? account.bigRunes.find(rune) : account.runes.find(rune);
  if (!owned) refuse("SVR_TEXT_LACKMETARIAL");
  const int64_t colour = isBig ? content.number("BigRuneTemplate", parseInt((*owned)[kindOfBig]), "Type")
                               : content.number("RuneTemplate", parseInt(rune), "Type1");
  if (colour != at.colour) throw std::runtime_error("a rune in a place of another colour");
  put(account, at, "0");
  if (!isBig && copiesOn(account, at.page, at.colour, rune) >= parseInt((*owned)[copies])) refuse("SVR_TEXT_LACKMETARIAL");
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

// The row of what fusing runes of this grade takes.
int fusionOf(const Content& content, const std::string& grade) {
  if (parseInt(grade) < tunable(content, wire::systemDataTemplateID_::runecomposegrade, "value1"))
    for (int row = 1; row <= content.rows(fusions); ++row)
      if (content.cell(fusions, row, "type") == "0" && content.cell(fusions, row, "Grade") == grade) return row;
  refuse("PB_TEXT_ISMAXGRADERUNE");
}

// One copy that no page needs.
void useUp(Account& account, int colour, std::string_view rune) {
  constexpr size_t copies = 1;
  Row* owned = account.runes.find(rune);
  if (!owned) refuse("SVR_TEXT_LACKMETARIAL");
  int64_t equipped = 0;
  for (int page = 0; page < 3; ++page) equipped = std::max(equipped, copiesOn(account, page, colour, rune));
  const int64_t left = parseInt((*owned)[copies]) - 1;
  if (left < equipped) refuse("SVR_TEXT_LACKMETARIAL");
  (*owned)[copies] = std::to_string(left);
}

// Three to eight runes of one colour and grade become one of the next grade, or they are lost but for the stones.
void fuse(Request& request) {
  constexpr int fewest = 3, most = 8;
  const Content& content = request.world.content;
  const auto runes = split(request.text(1), '#');
  const int further = int(runes.size()) - fewest;
  if (further < 0 || int(runes.size()) > most) throw std::runtime_error("a fusion takes three to eight runes");
  const auto kindOf = [&](int rune) {
    return std::pair(content.cell("RuneTemplate", rune, "Type1"), content.cell("RuneTemplate", rune, "Grade"));
  };
  const auto [colour, grade] = kindOf(parseInt(runes[0]));
  const int fusion = fusionOf(content, grade);
  for (const auto rune : runes) {
    if (kindOf(parseInt(rune)) != std::pair(colour, grade)) throw std::runtime_error("these runes don't go together");
    useUp(request.account, parseInt(colour), rune);
  }
  const auto value = [&](const char* column) { return content.number(fusions, fusion, column); };
  pay(request, goodsType::gold, value("NeedGold") + further * value("AddGold"));
  pay(request, goodsType::composeStone, value("NeedComposeStone"));
  count(request, Quest::ComeposeRune);
  const int64_t chance = value("Rate") + value("AddComposeStoneRate") + further * value("AddRuneRate");
  if (request.world.draw(10'000) >= chance)
    return request.reply(0, give(request, {goodsType::composeStone, value("NeedComposeStone")}));
  const std::pair better(colour, std::to_string(parseInt(grade) + 1));
  const int rune = drawRow(request, "RuneTemplate", "rate", [&](int row) { return kindOf(row) == better; });
  give(request, {goodsType::rune, rune});
  request.reply(rune);
}

void ProcessRune(Request& request) {
  enum { turnPage, equipOne, takeOff, fuseThem, fuseHighest = 7, lockSmall = 15, lockBig, equipBest, setOrder };
  constexpr size_t lockOfSmall = 2, lockOfBig = 7;
  Account& account = request.account;
  const int command = request.number(0, turnPage, setOrder);
  request.reply(command);
  const auto place = [&] {
    return Place{currentPage(account), request.number(1, 0, colours - 1), request.number(2, 0, places - 1)};
  };
  switch (command) {
    case turnPage: account[Number::CurrentRunePlane] = request.number(1, 1, 3); return;
    case equipOne:
      equip(request, place(), request.text(3));
      request.react(ReactionType::EquipRune, std::to_string(place().colour) + "#" + std::to_string(place().place));
      break;
    case takeOff: put(account, place(), "0"); break;
    case fuseThem:
    case fuseHighest: return fuse(request);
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
