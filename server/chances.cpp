/*
 * Writes two HTML pages with odds that are computed from the content tables: one for the boxes on
 * sale, one for the capsule machines. Each public function makes a Page for a single call. The
 * page's methods append to one string, which is moved out at the end, so a Page can't be used
 * twice. A box is first read into a SoldBox and then printed in two places: its amounts near the
 * top, the chances of its contents further down.
 */
#include "chances.h"

#include "engine/format.h"
#include "web_page.h"
#include "wire/boxes.h"
#include "wire/runes.h"

namespace server {
namespace {

using wire::BoxPart, wire::goodsType;

class Page {
 public:
  Page(const Content& content, int language) : content(content), language(language) {}

  std::string boxes() {
    add(webPageHead(translation("UI_ProbabilityButton")) + "<p>" + translation("UI_BoxesGrow") + "<p>" +
        translation("UI_Chances_Heroes"));
    const std::vector<SoldBox> sold = soldBoxes();
    for (const SoldBox& box : sold) addAmounts(box);
    // Dice parts that don't list their own dice share these four sections, the highest rarity
    // first. That's why the loop over the parts skips dice unless isListed is set.
    for (int rarity = 4; rarity > 0; --rarity)
      addKinds(rarityName(rarity), goodsType::dice, wire::chancesOf(content, diceTemplate_::rate, [&](int die) {
                 return content.cell(diceTemplate_::use, die) == "1" && content.number(diceTemplate_::grade, die) == rarity;
               }));
    for (const SoldBox& box : sold)
      for (const BoxPart& part : box.parts)
        if (part.type != goodsType::dice || part.isListed) addKinds(box.name + ": " + nameOf(part), part.type, part.kinds);
    return std::move(page);
  }

  std::string capsules() {
    add(webPageHead(translation("UI_Gacha_Lobby")));
    for (int machine = 1; machine <= content.rows(Table::CapsuleGacha); ++machine) {
      const auto shares = split(content.cell(CapsuleGacha_::gradeprob, machine), '#');
      // Shares are in hundredths of a percent, and the first one belongs to grade 1. With
      // "9000#950#50", grade 3 comes first and gets 50 / 100. = 0.5%. The point in 100. prevents
      // an integer division, which would give 0.
      for (size_t grade = shares.size(); grade > 0; --grade)
        addCapsule(machine, int(grade), parseInt(shares[grade - 1]) / 100.);
    }
    return std::move(page);
  }

 private:
  struct SoldBox {
    std::string name;
    std::vector<BoxPart> parts;  // only those with random contents
  };

  void add(std::string_view text) { page += text; }
  std::string translation(std::string_view key) const { return content.translation(key, language); }
  void addRow(const std::string& name, const std::string& value) { add("<tr><td>" + name + "<td>" + value); }

  SoldBox read(int box) const {
    auto parts = wire::readBox(content, box, {}).parts;
    // Parts without random contents have no chances to show. Removing them here also keeps them
    // out of the table of amounts.
    std::erase_if(parts, [](const BoxPart& part) { return part.kinds.empty(); });
    // The sort is stable, so parts of the same type keep the box's order.
    std::ranges::stable_sort(parts, {}, &BoxPart::type);
    return {translation(content.cell(boxTemplate_::name_key, box)), std::move(parts)};
  }

  // Includes the lobby's box, because its keys are sold as well. It is listed once for each range of player classes in which
  // its legendary dice or their odds differ.
  std::vector<SoldBox> soldBoxes() const {
    std::vector<SoldBox> sold;
    // Each class is compared only with the one before it. If classes 1 to 3 have equal cells and
    // class 4 differs, there are two entries: one without a class and one marked with class 4.
    // Class 1 is always listed, because even two empty cells give ",", which differs from this
    // empty string.
    std::string before;
    for (int grade = 1; grade <= content.rows(Table::UserClassDataTemplate); ++grade) {
      const int box = int(content.number(UserClassDataTemplate_::cardBox, grade));
      const std::string legendary =
          formatText("{0},{1}", content.cell(boxTemplate_::legendValue, box), content.cell(boxTemplate_::fixedDice, box));
      if (std::exchange(before, legendary) == legendary) continue;
      sold.push_back(read(box));
      if (grade > 1) sold.back().name += formatText(" ({0})", formatText(translation("PB_TEXT_NEEDCLASS"), grade));
    }
    for (int shelf = 1; shelf <= content.rows(Table::StoreTemplate); ++shelf)
      if (content.cell(StoreTemplate_::linkTemplate, shelf) == "os_boxTemplate" &&
          !content.cell(StoreTemplate_::saleint, shelf).empty())
        sold.push_back(read(int(content.number(StoreTemplate_::linkindex, shelf))));
    return sold;
  }

  void addAmounts(const SoldBox& box) {
    add("<h2>" + box.name + "</h2><table>");
    // The percentage is shown only below 100: a count of 3 gives "x3 (40%)" at 40 percent, but
    // "x3" at 100.
    for (const BoxPart& part : box.parts)
      addRow(nameOf(part), formatText(part.percent < 100 ? "x{0} ({1}%)" : "x{0}", part.count, part.percent));
    add("</table>");
  }

  void addKinds(const std::string& title, goodsType type, const std::vector<wire::Chance>& chances) {
    // Weights count only in relation to their sum: 1, 1 and 2 become 25%, 25% and 50%.
    int64_t all = 0;
    for (const wire::Chance& kind : chances) all += kind.weight;
    add("<h2>" + title + "</h2><table>");
    for (const auto& [kind, weight] : chances)
      addRow(nameOf(type, kind), toText(100 * double(weight) / double(all), "N2") + "%");
    add("</table>");
  }

  // Lists each prize with its chance among all capsules.
  void addCapsule(int machine, int grade, double percent) {
    using enum CapsuleGachaItem_;
    // Two passes are needed, because each row depends on the complete sum of rates. In a grade
    // with 2% of all capsules, prizes with rates 1 and 3 get 0.5% and 1.5%.
    std::vector<int> prizes;
    int64_t all = 0;
    for (int prize = 1; prize <= content.rows(Table::CapsuleGachaItem); ++prize) {
      if (content.number(GachaIndex, prize) != machine || content.number(Grade, prize) != grade) continue;
      prizes.push_back(prize);
      all += content.number(Rate, prize);
    }
    add("<h2>" + translation("PB_TEXT_CAPSULE" + std::to_string(grade)) + " " + toText(percent, "0.##") + "%</h2><table>");
    for (const int prize : prizes)
      addRow(nameOf(wire::Goods(goodsType(content.number(RewardType, prize)), content.number(RewardValue, prize),
                                content.number(RewardCount, prize))),
             toText(percent * double(content.number(Rate, prize)) / double(all), "0.000") + "%");
    add("</table>");
  }

  // The text keys are one ahead: rarity 4 uses PB_TEXT_CARD5.
  std::string rarityName(int rarity) const { return translation("PB_TEXT_CARD" + std::to_string(rarity + 1)); }
  std::string nameOf(goodsType type) const { return translation("GOODS_NAME" + std::to_string(int(type))); }
  std::string nameOf(const BoxPart& part) const {
    if (part.type == goodsType::dice) return rarityName(part.rarity);
    return part.rarity > 0 ? nameOf(part.type) + " (" + rarityName(part.rarity) + ")" : nameOf(part.type);
  }
  // The kind is a row of the table that belongs to the type. Whatever is neither a die nor a skin
  // is looked up among the runes.
  std::string nameOf(goodsType type, int kind) const {
    if (type == goodsType::dice) return translation(content.cell(diceTemplate_::name_key, kind));
    if (type == goodsType::SkinDice) return translation(content.cell(SkinDiceTemplate_::NameKey, kind));
    const wire::RuneColumns columns = wire::runeColumns(type == goodsType::bigRune);
    std::string name = translation(content.cell(columns.name, kind));
    // Grades start at 0, so grade 0 gets one star and grade 2 gets three.
    for (int64_t star = content.number(columns.grade, kind); star >= 0; --star) name += "★";
    return name;
  }
  std::string nameOf(const wire::Goods& goods) const {
    std::string name = nameOf(goods.type);
    // A die's own name replaces the name of its type, while a skin's name follows it.
    if (goods.type == goodsType::dice) name = nameOf(goods.type, goods.which);
    if (goods.type == goodsType::SkinDice) name += ": " + nameOf(goods.type, goods.which);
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
