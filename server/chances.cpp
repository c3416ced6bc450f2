#include "chances.h"

#include "engine/format.h"
#include "web_page.h"
#include "wire/goods.h"

namespace server {
namespace {

constexpr const char *shelves = "StoreTemplate", *boxes = "boxTemplate", *dice = "DiceTemplate";
constexpr std::array rarities{"normalValue", "rareValue", "uniqueValue", "legendValue"};

class Page {
 public:
  Page(const Content& content, int language) : content(content), language(language) {}

  std::string write() {
    add(webPageHead(say("UI_ProbabilityButton")) + "<p>" + say("UI_BoxesGrow"));
    std::vector<int> sold;
    for (int shelf = 1; shelf <= content.rows(shelves); ++shelf)
      if (content.cell(shelves, shelf, "linkTemplate") == "os_boxTemplate" &&
          !content.cell(shelves, shelf, "saleint").empty())
        sold.push_back(int(content.number(shelves, shelf, "linkindex")));
    for (const int number : sold) box(number);
    for (size_t rarity = rarities.size(); rarity > 0; --rarity)
      kinds(rarityName(int(rarity)), dice, "name_key", "rate", [&](int die) {
        return content.cell(dice, die, "use") == "1" && content.number(dice, die, "grade") == int(rarity);
      });
    for (const int number : sold) {
      for (const char* slot : {"1", "2", "3"}) runes(number, slot);
      for (size_t rarity = rarities.size(); rarity > 0; --rarity) skins(number, int(rarity));
    }
    return std::move(page);
  }

 private:
  void add(std::string_view text) { page += text; }
  std::string say(const std::string& key) const { return content.say(key, language); }
  std::string rarityName(int rarity) const { return say("PB_TEXT_CARD" + std::to_string(rarity + 1)); }
  void row(const std::string& name, const std::string& value) { add("<tr><td>" + name + "<td>" + value); }

  std::string nameOf(int box) const { return say(content.cell(boxes, box, "name_key")); }
  std::string nameOf(wire::goodsType type) const { return say("GOODS_NAME" + std::to_string(int(type))); }

  // "1#30" is one with a chance of 30 %.
  void amount(const std::string& name, const std::string& cell) {
    const auto parts = split(cell, '#');
    if (readInt(parts[0]).value_or(0) < 1) return;
    row(name, "x" + std::string(parts[0]) + (parts.size() > 1 ? " (" + std::string(parts[1]) + "%)" : ""));
  }

  void box(int number) {
    const auto cell = [&](const std::string& column) { return content.cell(boxes, number, column); };
    add("<h2>" + nameOf(number) + "</h2><table>");
    for (size_t rarity = rarities.size(); rarity > 0; --rarity) amount(rarityName(int(rarity)), cell(rarities[rarity - 1]));
    for (const std::string slot : {"1", "2", "3"}) amount(nameOf(runeType(number, slot)), cell("runevalue" + slot));
    for (size_t rarity = rarities.size(); rarity > 0; --rarity)
      amount(skinName(int(rarity)), cell(std::string("skin") + rarities[rarity - 1]));
    add("</table>");
  }

  // How likely each of those is that can be drawn.
  void kinds(const std::string& title, const char* table, const char* name, const char* rate,
             const std::function<bool(int)>& fits, const char* stars = nullptr) {
    int64_t all = 0;
    for (int kind = 1; kind <= content.rows(table); ++kind)
      if (fits(kind)) all += content.number(table, kind, rate);
    add("<h2>" + title + "</h2><table>");
    for (int kind = 1; kind <= content.rows(table); ++kind) {
      if (!fits(kind) || content.number(table, kind, rate) < 1) continue;
      std::string text = say(content.cell(table, kind, name));
      for (int64_t star = stars ? content.number(table, kind, stars) : -1; star >= 0; --star) text += "★";
      row(text, toText(100 * double(content.number(table, kind, rate)) / double(all), "N2") + "%");
    }
    add("</table>");
  }

  wire::goodsType runeType(int box, const std::string& slot) const {
    return content.cell(boxes, box, "isBigRune" + slot) == "1" ? wire::goodsType::bigRune : wire::goodsType::rune;
  }

  void runes(int box, const std::string& slot) {
    const std::string& listed = content.cell(boxes, box, "runegrade" + slot);
    if (listed.empty()) return;
    const auto grades = split(listed, '#');
    const bool big = runeType(box, slot) == wire::goodsType::bigRune;
    const char* table = big ? "BigRuneTemplate" : "RuneTemplate";
    kinds(
        nameOf(box) + ": " + nameOf(runeType(box, slot)), table, "Name_key", big ? "Rate" : "rate",
        [&](int rune) { return std::ranges::count(grades, content.cell(table, rune, "Grade")) > 0; }, "Grade");
  }

  std::string skinName(int rarity) const { return nameOf(wire::goodsType::SkinDice) + " (" + rarityName(rarity) + ")"; }

  void skins(int box, int rarity) {
    constexpr const char* table = "SkinDiceTemplate";
    const auto parts = split(content.cell(boxes, box, std::string("skin") + rarities[size_t(rarity) - 1]), '#');
    if (readInt(parts[0]).value_or(0) < 1) return;
    kinds(nameOf(box) + ": " + skinName(rarity), table, "NameKey", "rate", [&](int skin) {
      return content.cell(table, skin, "SkinUse") == "1" && content.number(table, skin, "SkinGrade") == rarity;
    });
  }

  const Content& content;
  const int language;
  std::string page;
};

}  // namespace

std::string chancesPage(const Content& content, int language) { return Page(content, language).write(); }

}  // namespace server
