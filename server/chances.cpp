#include "chances.h"

#include "engine/format.h"

namespace server {
namespace {

constexpr const char *shelves = "StoreTemplate", *boxes = "boxTemplate", *dice = "DiceTemplate";
constexpr std::array rarities{"normalValue", "rareValue", "uniqueValue", "legendValue"};

class Page {
 public:
  Page(const Content& content, int language) : content(content), language(language) {}

  std::string write() {
    add("<!doctype html><meta charset=utf-8><meta name=viewport content=\"width=device-width\"><style>"
        "body{font:18px sans-serif;color:#2B1650;background:#FFF7E4;max-width:32em;margin:auto;padding:1em}"
        "table{width:100%;border-collapse:collapse}td{border-top:1px solid #D9CBB0;padding:.3em}td+td{text-align:right}"
        "</style><title>" +
        say("UI_ProbabilityButton") + "</title><h1>" + say("UI_ProbabilityButton") + "</h1>");
    for (int shelf = 1; shelf <= content.rows(shelves); ++shelf)
      if (content.cell(shelves, shelf, "linkTemplate") == "os_boxTemplate" &&
          !content.cell(shelves, shelf, "saleint").empty())
        box(int(content.number(shelves, shelf, "linkindex")));
    for (size_t rarity = rarities.size(); rarity > 0; --rarity) kinds(int(rarity));
    return std::move(page);
  }

 private:
  void add(std::string_view text) { page += text; }
  std::string say(const std::string& key) const { return content.say(key, language); }
  std::string rarityName(int rarity) const { return say("PB_TEXT_CARD" + std::to_string(rarity + 1)); }
  void row(const std::string& name, const std::string& value) { add("<tr><td>" + name + "<td>" + value); }

  // "1#30" is one card with a chance of 30 %.
  void box(int number) {
    add("<h2>" + say(content.cell(boxes, number, "name_key")) + "</h2><table>");
    for (size_t rarity = rarities.size(); rarity > 0; --rarity) {
      const std::string& cell = content.cell(boxes, number, rarities[rarity - 1]);
      const auto parts = split(cell, '#');
      if (readInt(parts[0]).value_or(0) > 0)
        row(rarityName(int(rarity)),
            "x" + std::string(parts[0]) + (parts.size() > 1 ? " (" + std::string(parts[1]) + "%)" : ""));
    }
    add("</table>");
  }

  void kinds(int rarity) {
    const auto weight = [&](int die) {
      const bool drawn = content.cell(dice, die, "use") == "1" && content.number(dice, die, "grade") == rarity;
      return drawn ? content.number(dice, die, "rate") : 0;
    };
    int64_t all = 0;
    for (int die = 1; die <= content.rows(dice); ++die) all += weight(die);
    add("<h2>" + rarityName(rarity) + "</h2><table>");
    for (int die = 1; die <= content.rows(dice); ++die)
      if (weight(die) > 0)
        row(say(content.cell(dice, die, "name_key")), toText(100 * double(weight(die)) / double(all), "N2") + "%");
    add("</table>");
  }

  const Content& content;
  const int language;
  std::string page;
};

}  // namespace

std::string chancesPage(const Content& content, std::string_view language) {
  return Page(content, language == "ko" ? 0 : language == "ja" ? 2 : 1).write();
}

}  // namespace server
