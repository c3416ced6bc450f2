#include "chances.h"

#include "engine/format.h"
#include "runes.h"
#include "web_page.h"
#include "wire/goods.h"

namespace server {
namespace {

class Page {
  using enum boxTemplate_;

 public:
  Page(const Content& content, int language) : content(content), language(language) {}

  std::string boxes() {
    add(webPageHead(say("UI_ProbabilityButton")) + "<p>" + say("UI_BoxesGrow") + "<p>" + say("UI_Chances_Heroes"));
    std::vector<int> sold;
    for (int shelf = 1; shelf <= content.rows(Table::StoreTemplate); ++shelf)
      if (content.cell(StoreTemplate_::linkTemplate, shelf) == "os_boxTemplate" &&
          !content.cell(StoreTemplate_::saleint, shelf).empty())
        sold.push_back(int(content.number(StoreTemplate_::linkindex, shelf)));
    for (const int number : sold) box(number);
    for (int rarity = legendary; rarity > 0; --rarity)
      kinds(rarityName(rarity), diceTemplate_::name_key, diceTemplate_::rate, [&](int die) {
        return content.cell(diceTemplate_::use, die) == "1" && content.number(diceTemplate_::grade, die) == rarity;
      });
    for (const int number : sold) {
      for (int slot = 0; slot < runeSlots; ++slot) runes(number, slot);
      for (int rarity = legendary; rarity > 0; --rarity) skins(number, rarity);
    }
    return std::move(page);
  }

  std::string capsules() {
    add(webPageHead(say("UI_Gacha_Lobby")));
    for (int machine = 1; machine <= content.rows(Table::CapsuleGacha); ++machine) {
      const auto shares = split(content.cell(CapsuleGacha_::gradeprob, machine), '#');
      for (size_t grade = shares.size(); grade > 0; --grade)
        capsule(machine, int(grade), parseInt(shares[grade - 1]) / 100.);
    }
    return std::move(page);
  }

 private:
  static constexpr int legendary = 4;

  void add(std::string_view text) { page += text; }
  std::string say(std::string_view key) const { return content.say(key, language); }
  std::string rarityName(int rarity) const { return say("PB_TEXT_CARD" + std::to_string(rarity + 1)); }
  void row(const std::string& name, const std::string& value) { add("<tr><td>" + name + "<td>" + value); }

  std::string nameOf(int box) const { return say(content.cell(boxTemplate_::name_key, box)); }
  std::string nameOf(wire::goodsType type) const { return say("GOODS_NAME" + std::to_string(int(type))); }

  // "1#30" is one with a chance of 30 %.
  void amount(const std::string& name, std::string_view cell) {
    const auto parts = split(cell, '#');
    if (readInt(parts[0]).value_or(0) < 1) return;
    row(name, "x" + std::string(parts[0]) + (parts.size() > 1 ? " (" + std::string(parts[1]) + "%)" : ""));
  }

  void box(int number) {
    add("<h2>" + nameOf(number) + "</h2><table>");
    for (int rarity = legendary; rarity > 0; --rarity)
      amount(rarityName(rarity), content.cell(normalValue + (rarity - 1), number));
    for (int slot = 0; slot < runeSlots; ++slot)
      amount(nameOf(runeType(number, slot)), content.cell(ofSlot(runevalue1, slot), number));
    for (int rarity = legendary; rarity > 0; --rarity)
      amount(skinName(rarity), content.cell(skinnormalValue + (rarity - 1), number));
    add("</table>");
  }

  // How likely each of those is that can be drawn.
  void kinds(const std::string& title, Column name, Column rate, const std::function<bool(int)>& fits,
             std::optional<Column> stars = {}) {
    int64_t all = 0;
    for (int kind = 1; kind <= content.rows(rate.table); ++kind)
      if (fits(kind)) all += content.number(rate, kind);
    add("<h2>" + title + "</h2><table>");
    for (int kind = 1; kind <= content.rows(rate.table); ++kind) {
      if (!fits(kind) || content.number(rate, kind) < 1) continue;
      std::string text = say(content.cell(name, kind));
      for (int64_t star = stars ? content.number(*stars, kind) : -1; star >= 0; --star) text += "★";
      row(text, toText(100 * double(content.number(rate, kind)) / double(all), "N2") + "%");
    }
    add("</table>");
  }

  wire::goodsType runeType(int box, int slot) const {
    return content.cell(ofSlot(isBigRune1, slot), box) == "1" ? wire::goodsType::bigRune : wire::goodsType::rune;
  }

  void runes(int box, int slot) {
    const std::string_view listed = content.cell(ofSlot(runegrade1, slot), box);
    if (listed.empty()) return;
    const auto grades = split(listed, '#');
    const RuneColumns columns = runeColumns(runeType(box, slot) == wire::goodsType::bigRune);
    const auto fits = [&](int rune) { return std::ranges::count(grades, content.cell(columns.grade, rune)) > 0; };
    kinds(nameOf(box) + ": " + nameOf(runeType(box, slot)), columns.name, columns.rate, fits, columns.grade);
  }

  std::string skinName(int rarity) const { return nameOf(wire::goodsType::SkinDice) + " (" + rarityName(rarity) + ")"; }

  void skins(int box, int rarity) {
    const auto parts = split(content.cell(skinnormalValue + (rarity - 1), box), '#');
    if (readInt(parts[0]).value_or(0) < 1) return;
    kinds(nameOf(box) + ": " + skinName(rarity), SkinDiceTemplate_::NameKey, SkinDiceTemplate_::rate, [&](int skin) {
      return content.cell(SkinDiceTemplate_::SkinUse, skin) == "1" &&
             content.number(SkinDiceTemplate_::SkinGrade, skin) == rarity;
    });
  }

  // Each prize with its share of all capsules.
  void capsule(int machine, int grade, double percent) {
    using enum CapsuleGachaItem_;
    std::vector<int> prizes;
    int64_t all = 0;
    for (int prize = 1; prize <= content.rows(Table::CapsuleGachaItem); ++prize) {
      if (content.number(GachaIndex, prize) != machine || content.number(Grade, prize) != grade) continue;
      prizes.push_back(prize);
      all += content.number(Rate, prize);
    }
    add("<h2>" + say("PB_TEXT_CAPSULE" + std::to_string(grade)) + " " + toText(percent, "0.##") + "%</h2><table>");
    for (const int prize : prizes)
      row(nameOf(wire::Goods(wire::goodsType(content.number(RewardType, prize)), content.number(RewardValue, prize),
                             content.number(RewardCount, prize))),
          toText(percent * double(content.number(Rate, prize)) / double(all), "0.000") + "%");
    add("</table>");
  }

  std::string nameOf(const wire::Goods& goods) const {
    std::string name = nameOf(goods.type);
    if (goods.type == wire::goodsType::dice) name = say(content.cell(diceTemplate_::name_key, goods.which));
    if (goods.type == wire::goodsType::SkinDice) name += ": " + say(content.cell(SkinDiceTemplate_::NameKey, goods.which));
    return goods.count > 1 ? name + " x" + toText(goods.count, "N0") : name;
  }

  const Content& content;
  const int language;
  std::string page;
};

}  // namespace

std::string chancesPage(const Content& content, int language) { return Page(content, language).boxes(); }
std::string capsulesPage(const Content& content, int language) { return Page(content, language).capsules(); }

}  // namespace server
