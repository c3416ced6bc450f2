#include "runes.h"

#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/rune_bonus.h"
#include "core/text_manager.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "wire/requests.h"

using namespace GameDataManager;
using playerinfo::ST_Inventory_BigRune;
using playerinfo::ST_Inventory_Rune;
using TextManager::GetString;

namespace ProcessButton {
namespace {

std::string bigField(int key, ST_Inventory_BigRune field) {
  const auto* rune = playerinfo::inventory_BigRune.find(key);
  return rune ? (*rune)[field] : "";
}

// "Attack +3.00%"
std::string effectOfSmall(int row, std::string_view share) {
  constexpr std::array keys{"PB_RUNE_INFO_ATK", "PB_RUNE_INFO_CRI", "PB_RUNE_INFO_SPD"};
  constexpr std::array values{RuneTemplate_::Attack, RuneTemplate_::Critical, RuneTemplate_::Speed};
  const size_t stat = size_t(number(RuneTemplate_::Type2, row) % 3);
  return formatText(GetString(keys[stat]), formatText(share, float(number(values[stat], row)) / 100));
}

struct Buff {
  int row;
  float share;
};
std::vector<Buff> buffs(const RuneKind& big, int level) {
  wire::RuneBuffs own;
  if (big.isBig) wire::addBuffs(own, tables(), big.row, level);
  std::vector<Buff> all;
  for (const wire::RuneBuff& buff : own)
    if (buff.row > 0) all.push_back({buff.row, shareOfBuff(buff.row, level)});
  return all;
}

std::string effectOfBig(const RuneKind& big, int level) {
  std::array<std::string, 3> lines;
  size_t filled = 0;
  for (const Buff& buff : buffs(big, level))
    lines[filled++] = formatText(GetString(cell(BigRuneBuffTypeTemplate_::desc, buff.row)), buff.share * 100);
  std::string text = formatText(GetString(cell(BigRuneTemplate_::Desc, big.row)), lines[0], lines[1], lines[2]);
  while (text.ends_with('\n')) text.pop_back();
  return text;
}

// Returns the runes of the current page that this rune could replace. An empty place counts as an empty rune.
std::vector<Rune> replaceableBy(const Rune& rune) {
  const RuneGroup group = runesOn(currentRunePage(), rune.colour());
  return rune.isBig ? std::vector{group[0]} : std::vector(group.begin() + 1, group.end());
}

}  // namespace

std::string nameOfColour(int colour, bool isBig) {
  constexpr std::array names{"PB_TEXT_REDRUNE", "PB_TEXT_YELLOWRUNE", "PB_TEXT_BLUERUNE"};
  return GetString(names[size_t(colour)]) + GetString(isBig ? "PB_TEXT_BIGRUNE" : "PB_TEXT_RUNE");
}

int RuneKind::colour() const { return number(wire::runeColumns(isBig).colour, row); }
int RuneKind::grade() const { return number(wire::runeColumns(isBig).grade, row); }
std::string RuneKind::name() const {
  return isBig ? GetBigRuneTemplateData(row, BigRuneTemplate_::Name) : GetRuneTemplateData(row, RuneTemplate_::Name);
}
std::string RuneKind::effect(int level, std::string_view share) const {
  return isBig ? effectOfBig(*this, level) : effectOfSmall(row, share);
}

std::vector<std::pair<int, float>> buffsOf(const RuneKind& big, int level) {
  std::vector<std::pair<int, float>> all;
  for (const Buff& buff : buffs(big, level))
    all.emplace_back((number(BigRuneBuffTypeTemplate_::BuffType, buff.row) + 2) % 3, buff.share);
  return all;
}

int Rune::row() const {
  const int row = isBig ? readInt(bigField(key, ST_Inventory_BigRune::id)).value_or(0) : key;
  const Column name = wire::runeColumns(isBig).name;
  return row > 0 && row < rows(name.table) && !cell(name, row).empty() ? row : 0;
}
int Rune::stat() const { return number(RuneTemplate_::Type2, row()) % 3; }
int Rune::strength() const { return isBig ? grade() + 1 : number(RuneTemplate_::Compare, row()); }
int Rune::level() const { return isBig ? readInt(bigField(key, ST_Inventory_BigRune::level)).value_or(0) : 0; }

bool Rune::isLocked() const {
  if (isBig) return bigField(key, ST_Inventory_BigRune::Lock) == "1";
  const auto* rune = playerinfo::inventory_Rune.find(key);
  return rune && (*rune)[ST_Inventory_Rune::Lock] == "1";
}

RuneGroup runesOn(int page, int colour) {
  const std::string& planes = playerinfo::Data_string[playerinfo::ST_characterdata_string::runePlaneData];
  const auto at = [](std::string_view text, char separator, int place) {
    const auto items = split(text, separator);
    return size_t(place) < items.size() ? items[size_t(place)] : std::string_view();
  };
  const std::string_view group = at(at(planes, '&', page - 1), '*', colour);
  RuneGroup runes;
  for (int place = 0; place < runePlaces; ++place) {
    Rune& rune = runes[size_t(place)] = {readInt(at(group, '#', place)).value_or(0), place == 0};
    if (!rune.row()) rune.key = 0;  // unknown rune: the place counts as free
  }
  return runes;
}

int currentRunePage() {
  return std::clamp(int(playerinfo::Data_int[playerinfo::ST_characterdata_int::CurrentRunePlane]), 1, 3);
}

int copiesOn(int page, const Rune& rune) { return int(std::ranges::count(runesOn(page, rune.colour()), rune)); }

int ownedCopies(const Rune& rune) {
  const auto* owned = playerinfo::inventory_Rune.find(rune.key);
  return rune.isBig ? 1 : owned ? readInt((*owned)[ST_Inventory_Rune::count]).value_or(0) : 0;
}

int freeCopies(const Rune& rune) { return std::max(ownedCopies(rune) - copiesOn(currentRunePage(), rune), 0); }

int spareCopies(const Rune& rune) {
  int used = 0;
  for (int page = 1; page <= 3; ++page) used = std::max(used, copiesOn(page, rune));
  return rune.isLocked() ? 0 : std::max(ownedCopies(rune) - used, 0);
}

std::vector<Rune> spareRunes(int colour, bool isBig) {
  std::vector<Rune> runes;
  const auto add = [&](const Rune& rune) {
    if (rune.row() && rune.colour() == colour && spareCopies(rune) > 0) runes.push_back(rune);
  };
  if (isBig)
    for (const auto& [key, row] : playerinfo::inventory_BigRune) add({key, true});
  else
    for (const auto& [key, row] : playerinfo::inventory_Rune) add({key});
  std::ranges::sort(runes, {}, [](const Rune& rune) { return std::tuple(rune.grade(), rune.level(), rune.key); });
  return runes;
}

std::vector<Rune> freeRunes(int colour) {
  std::vector<Rune> runes;
  const auto add = [&](const Rune& rune) {
    if (rune && rune.row() && rune.colour() == colour && freeCopies(rune) > 0) runes.push_back(rune);
  };
  for (const auto& [key, row] : playerinfo::inventory_BigRune) add({key, true});
  for (const auto& [key, row] : playerinfo::inventory_Rune) add({key});
  std::ranges::stable_sort(runes, std::greater(), [](const Rune& rune) {
    return std::tuple(rune.isBig, rune.strength(), rune.level(), -rune.row());
  });
  return runes;
}

bool isImprovement(const Rune& rune) {
  return std::ranges::any_of(replaceableBy(rune),
                             [&](const Rune& equipped) { return !equipped || equipped.strength() < rune.strength(); });
}

bool isOutclassed(const Rune& rune) {
  return std::ranges::all_of(replaceableBy(rune),
                             [&](const Rune& equipped) { return equipped && equipped.strength() > rune.strength(); });
}

void drawRune(Node tile, const RuneKind& kind, int level) {
  tile.show("Rune", !kind.isBig);
  tile.show("BigRune", kind.isBig);
  tile.sprite(kind.isBig ? "BigRune/bigRune" : "Rune/rune", runeFrame(kind.row, kind.isBig));
  tile.sprite(kind.isBig ? "BigRune/BigRunetype" : "Rune/Runetype", cell(wire::runeColumns(kind.isBig).icon, kind.row));
  tile.text("BigRune/EnhanceLv", "+" + std::to_string(level));
  tile.show("BigRune/EnhanceLv", level > 0);
}

void drawRune(Node tile, const Rune& rune, int count) {
  drawRune(tile, rune.kind(), rune.level());
  tile.text("Label", "x" + std::to_string(count));
  tile.show("Label", count > 0);
  tile.show("Lock", rune.isLocked());
}

void sendRuneAct(RuneAct act, std::initializer_list<TextValue> values) {
  std::string data = std::to_string(int(act));
  for (const TextValue& value : values) addItem(data, ',', value);
  sendpackettext(PACKETTYPE::PT_ProcessRune, data);
}

}  // namespace ProcessButton
