#include "rewards.h"

#include "click_binding.h"
#include "core/game_data_lookups.h"
#include "core/skin_data.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/sprite.h"
#include "windows.h"
#include "wire/runes.h"

using namespace GameDataManager;
using TextManager::GetString;
using wire::Goods, wire::goodsType;

namespace {

std::string plainName(goodsType type) { return GetGoodsInfoTemplateData(int(type), GoodsInfoTemplate_::name); }

std::string nameOf(const Goods& goods) {
  using enum goodsType;
  switch (goods.type) {
    case dice: return GetDiceTemplateData(goods.which, diceTemplate_::name);
    case box: return GetBoxTemplateData(goods.which, boxTemplate_::name);
    case emoticon: return "";
    case rune: return GetRuneTemplateData(goods.which, RuneTemplate_::Name);
    case bigRune: return GetBigRuneTemplateData(goods.which, BigRuneTemplate_::Name);
    case SkinDice: return GetSkinDiceTemplateData(goods.which, SkinDiceTemplate_::Name);
    default: return plainName(goods.type);
  }
}

struct Icon {
  std::string atlas, sprite;
};

// A cell such as "UIBox/Box_3" names its own atlas.
Icon readIcon(std::string_view cell, std::string_view atlas) {
  const auto parts = split(cell, '/');
  return parts.size() > 1 ? Icon{std::string(parts[0]), std::string(parts[1])} : Icon{std::string(atlas), std::string(cell)};
}

Icon iconOf(const Goods& goods) {
  using enum goodsType;
  const int row = goods.which;
  switch (goods.type) {
    case dice: return {"UIDice", std::string(cell(diceTemplate_::icon, row))};
    case box: return readIcon(cell(boxTemplate_::icon, row), "UIBox");
    case emoticon: return {"UIEmoticon", std::string(cell(emoticon_::icon, row))};
    case rune:
    case bigRune: return {"UIRune", ProcessButton::runeFrame(row, goods.type == bigRune)};
    case SkinDice: return {"UIDiceSkin", ProcessButton::GetSkinDiceImage(row)};
    default: break;
  }
  Icon icon = readIcon(cell(GoodsInfoTemplate_::icon, int(goods.type)), "UIWindow");
  if (goods.type == missionstore) icon.sprite += std::to_string(row);
  return icon.sprite.empty() ? Icon{"UIWindow", "IconGold"} : icon;
}

bool isPass(goodsType type) { return type == goodsType::specialIdle || type == goodsType::premiumPlus; }

// Returns "1,500", or "30d" for a pass.
std::string amountOf(const Goods& goods) {
  return Util::ToPrice(goods.count) + (isPass(goods.type) ? GetString("PB_TEXT_LIMIT1") : "");
}

// Returns "x1,500", or how long a rented die lasts.
std::string countOf(const Goods& goods) {
  const int64_t days = goods.seconds * secondMs / dayMs;
  if (days > 0) return formatText(GetString("PB_TEXT_RENTALDAYS"), days);
  if (goods.seconds > 0) return formatSpan(goods.seconds * secondMs);
  return isPass(goods.type) ? amountOf(goods) : "x" + amountOf(goods);
}

std::map<goodsType, std::function<void(int)>>& taps() {
  static std::map<goodsType, std::function<void(int)>> taps;
  return taps;
}

void bindTap(Node button, const Goods& goods) {
  if (goods.type == goodsType::box)  // a box has its own sound when it drops
    return ProcessButton::onSilentClick(button, [goods] { ProcessButton::openGoods(goods); });
  if (goods.isPlain() || taps().contains(goods.type)) ProcessButton::onClick(button, ProcessButton::openGoods, goods);
  else if (const auto touch = button.get<TouchArea>()) touch->clicks.clear();
}

struct Symbol {
  Icon icon;
  float size = 0;  // size and place are relative to the size of the picture
  Vec2 place;
};

// Runes have a symbol for their effect, skins a badge for their grade.
std::optional<Symbol> symbolOf(const Goods& goods) {
  using enum goodsType;
  switch (goods.type) {
    case rune:
    case bigRune:
      return Symbol{{"UIRune", std::string(cell(wire::runeColumns(goods.type == bigRune).icon, goods.which))}, 0.67f};
    case SkinDice:
      return Symbol{{"UIWindow", "CapsuleSkin" + std::string(cell(SkinDiceTemplate_::SkinGrade, goods.which))},
                    0.45f,
                    {0.36f, -0.34f}};
    default: return {};
  }
}

void showSymbol(Node picture, const Goods& goods) {
  const auto symbol = symbolOf(goods);
  Node node = picture.findOptional("Symbol");
  node.show(symbol.has_value());
  if (!symbol) return;
  if (!node) node = create("Symbol", picture);
  node.toBack();
  const auto sprite = node.get<Sprite>() ? node.get<Sprite>() : node.add<Sprite>();
  const Vec2 size = picture.get<Widget>()->size();
  sprite->setSprite(symbol->icon.atlas, symbol->icon.sprite);
  sprite->resize(size * symbol->size);
  node.place({size.x * symbol->place.x, size.y * symbol->place.y});
}

void showBadges(const Goods& goods, const RewardParts& parts) {
  const bool isDie = goods.type == goodsType::dice;
  const std::string_view tribe = isDie ? cell(diceTemplate_::tribe, goods.which) : "";
  parts.legnedBoard.show(isDie && cell(diceTemplate_::grade, goods.which) == "4");
  parts.human.show(tribe == "0");
  parts.unhuman.show(tribe == "1");
}

}  // namespace

void GameManager::SetSpriteAndNameForReactionReward(const Goods& goods, const RewardParts& parts) {
  parts.Obj.show();
  if (const auto sprite = parts.Obj.get<Sprite>()) {
    const Icon icon = iconOf(goods);
    sprite->setSprite(icon.atlas, icon.sprite);
    showSymbol(parts.Obj, goods);
  }
  const bool isAmount = !parts.Count && goods.isPlain() && goods.count > 0;
  if (parts.ObjName) parts.ObjName.text(isAmount ? amountOf(goods) : nameOf(goods));
  if (parts.Count) parts.Count.text(countOf(goods));
  if (parts.Amount)
    parts.Amount.text(goods.isPlain() ? amountOf(goods) : goods.count > 1 || goods.seconds > 0 ? countOf(goods) : "");
  showBadges(goods, parts);
  if (parts.uiButton) bindTap(parts.uiButton, goods);
}

namespace ProcessButton {

std::string runeFrame(int row, bool isBig) {
  const wire::RuneColumns columns = wire::runeColumns(isBig);
  const auto frames = isBig ? systemDataTemplateID_::BigRuneTypeTile : systemDataTemplateID_::RuneTypeTile;
  return std::string(cell(frames, number(columns.colour, row) + 1)) + std::to_string(number(columns.grade, row) + 1);
}

std::string getGoodsName(const Goods& goods, ValueSide withValue) {
  const std::string name = nameOf(goods);
  if (!goods.isPlain() || goods.count < 1 || withValue == ValueSide::none) return name;
  return withValue == ValueSide::right ? name + " " + amountOf(goods) : amountOf(goods) + " " + name;
}

std::string ownedOfPrice(int64_t owned, int64_t price) {
  return formatText("[{0}]{1:N0}[-] / {2:N0}", owned >= price ? "7FDB3C" : "FF7364", owned, price);
}

std::string GetReamainTime(int64_t span) {
  if (span <= dayMs) return formatSpan(std::max<int64_t>(span, 0));
  return std::to_string(span / dayMs) + GetString("PB_TEXT_DAY") + " " + std::to_string(span % dayMs / hourMs) +
         GetString("PB_TEXT_HOUR");
}

void openGoods(const Goods& goods) {
  const auto own = taps().find(goods.type);
  own == taps().end() ? opengoodsdetailpopup(goods) : own->second(goods.which);
}

void opengoodsdetailpopup(const Goods& goods) {
  if (!goods) return;
  static Window popup{Lasts::page};
  openWindow(popup, "MenuTap/DiceStoreList2");
  GameManager::SetSpriteAndNameForReactionReward(goods, {.Obj = popup.find("GetMonster/IconDice")});
  for (const char* title : {"TitleText/Label", "TitleText/Label2"}) popup.text(title, nameOf(goods));
  popup.text("Info/InfoInner", GetGoodsInfoTemplateData(int(goods.type), GoodsInfoTemplate_::descKey));
}

bool onRewardTap(goodsType type, std::function<void(int which)> open) {
  return taps().emplace(type, std::move(open)).second;
}

}  // namespace ProcessButton
