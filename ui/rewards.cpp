#include "rewards.h"

#include "animations.h"
#include "click_binding.h"
#include "core/game_data_lookups.h"
#include "core/skin_data.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/sprite.h"
#include "loaders.h"
#include "windows.h"

using namespace GameDataManager;
using TextManager::GetString;
using wire::goodsType;

namespace {

struct Goods {
  goodsType type;
  int64_t value;
  int row() const { return saturate<int>(double(value)); }  // of their own table
};

Goods readGoods(std::string_view type, std::string_view value, bool isBigRune) {
  const Goods goods{goodsType(type.empty() ? 0 : parseInt(type)), value.empty() ? 0 : parseLong(value)};
  return isBigRune && goods.type == goodsType::rune ? Goods{goodsType::bigRune, goods.value} : goods;
}

std::string plainName(goodsType type) { return GetGoodsInfoTemplateData(int(type), GoodsInfoTemplate_::name); }

std::string nameOf(const Goods& goods) {
  using enum goodsType;
  switch (goods.type) {
    case dice: return GetDiceTemplateData(goods.row(), diceTemplate_::name);
    case box: return GetBoxTemplateData(goods.row(), boxTemplate_::name);
    case emoticon: return "";
    case rune: return GetRuneTemplateData(goods.row(), RuneTemplate_::Name);
    case bigRune: return GetBigRuneTemplateData(goods.row(), BigRuneTemplate_::Name);
    case SkinDice: return GetSkinDiceTemplateData(goods.row(), SkinDiceTemplate_::Name);
    default: return plainName(goods.type);
  }
}

struct Icon {
  std::string atlas, sprite;
};

// "UIBox/Box_3" names its atlas.
Icon iconIn(std::string_view cell, std::string_view atlas) {
  const auto parts = split(cell, '/');
  return parts.size() > 1 ? Icon{std::string(parts[0]), std::string(parts[1])} : Icon{std::string(atlas), std::string(cell)};
}

Icon runeIcon(systemDataTemplateID_ prefixes, int kind, int grade) {
  return {"UIRune", std::string(cell(prefixes, kind + 1)) + std::to_string(grade + 1)};
}

Icon iconOf(const Goods& goods, std::string_view atlas) {
  using enum goodsType;
  const int row = goods.row();
  switch (goods.type) {
    case dice: return {"UIDice", std::string(cell(diceTemplate_::icon, row))};
    case box: return iconIn(cell(boxTemplate_::icon, row), "UIBox");
    case emoticon: return {"UIEmoticon", std::string(cell(emoticon_::icon, row))};
    case rune:
      return runeIcon(systemDataTemplateID_::RuneTypeTile, number(RuneTemplate_::Type1, row),
                      number(RuneTemplate_::Grade, row));
    case bigRune:
      return runeIcon(systemDataTemplateID_::BigRuneTypeTile, number(BigRuneTemplate_::Type, row),
                      number(BigRuneTemplate_::Grade, row));
    case SkinDice: return {"UIDiceSkin", ProcessButton::GetSkinDiceImage(row)};
    default: break;
  }
  Icon icon = iconIn(cell(GoodsInfoTemplate_::icon, int(goods.type)), atlas);
  if (goods.type == missionstore) icon.sprite += std::to_string(goods.value);
  return icon;
}

bool isPlain(goodsType type) {
  using enum goodsType;
  constexpr std::array special{dice, box, emoticon, rune, bigRune, SkinDice, missionstore};
  return std::ranges::find(special, type) == special.end();
}

std::string textOf(const Goods& goods, const RewardParts& parts) {
  const std::string amount = Util::ToPrice(goods.value);
  if (!isPlain(goods.type)) return goods.type == goodsType::box && parts.withX ? "x 1" : nameOf(goods);
  if (parts.withX) return "x " + amount;
  const bool days = goods.type == goodsType::specialIdle;
  if (goods.value >= 1 && parts.NameAndValue)
    return nameOf(goods) + " " + amount + GetString(days ? "PB_TEXT_LIMIT1" : "GM_VAL");
  if (goods.value >= 1 && !parts.bGoodsName) return amount + (days ? GetString("PB_TEXT_LIMIT1") : "");
  return nameOf(goods);
}

std::map<goodsType, std::function<void(int)>>& taps() {
  static std::map<goodsType, std::function<void(int)>> taps;
  return taps;
}

void bindTap(Node button, const Goods& goods) {
  if (const auto touch = button.get<TouchArea>()) touch->clicks.clear();
  if (const auto own = taps().find(goods.type); own != taps().end())
    ProcessButton::onClick(button, [open = own->second, row = goods.row()] { open(row); });
  else if (isPlain(goods.type))
    ProcessButton::onClick(button, ProcessButton::opengoodsdetailpopup, std::to_string(int(goods.type)),
                           std::to_string(goods.value));
}

void showBadges(const Goods& goods, const RewardParts& parts) {
  const int row = goods.row();
  const auto badge = [](Node node, std::string_view sprite) {
    if (!node) return;
    node.show();
    node.sprite(sprite);
  };
  switch (goods.type) {
    case goodsType::dice:
      parts.legnedBoard.show(cell(diceTemplate_::grade, row) == "4");
      parts.human.show(cell(diceTemplate_::tribe, row) == "0");
      parts.unhuman.show(cell(diceTemplate_::tribe, row) == "1");
      break;
    case goodsType::rune: badge(parts.RuneType, cell(RuneTemplate_::Icon, row)); break;
    case goodsType::bigRune: badge(parts.RuneType, cell(BigRuneTemplate_::Icon, row)); break;
    case goodsType::SkinDice: badge(parts.skin, "CapsuleSkin" + std::string(cell(SkinDiceTemplate_::SkinGrade, row))); break;
    default: break;
  }
}

}  // namespace

void GameManager::SetSpriteAndNameForReactionReward(std::string_view stdType, std::string_view stdVal,
                                                    const RewardParts& parts) {
  const Goods goods = readGoods(stdType, stdVal, parts.isBigRune);
  const Icon icon = iconOf(goods, parts.atlasPath);
  parts.Obj.show();
  if (const auto sprite = parts.Obj.get<Sprite>())
    icon.sprite.empty() ? sprite->setSprite("UIWindow", "IconGold") : sprite->setSprite(icon.atlas, icon.sprite);
  if (parts.ObjName) parts.ObjName.text(textOf(goods, parts));
  showBadges(goods, parts);
  if (parts.uiButton) bindTap(parts.uiButton, goods);
}

namespace ProcessButton {

std::string getGoodsName(std::string_view stdType, std::string_view stdVal, ValueSide withValue, bool isBigRune) {
  const Goods goods = readGoods(stdType, stdVal, isBigRune);
  const std::string name = nameOf(goods);
  if (!isPlain(goods.type) || goods.value < 1 || withValue == ValueSide::none) return name;
  const std::string amount = Util::ToPrice(goods.value);
  return withValue == ValueSide::right ? name + " " + amount : amount + " " + name;
}

std::string ownedOfPrice(int64_t owned, int64_t price) {
  return (owned >= price ? "[7FDB3C]" : "[FF7364]") + std::to_string(owned) + "[-] / " + std::to_string(price);
}

std::string GetReamainTime(int64_t span) {
  if (span <= 0) return "Data error";
  if (span <= dayMs) return formatSpan(span);
  return std::to_string(span / dayMs) + GetString("PB_TEXT_DAY") + " " + std::to_string(span % dayMs / hourMs) +
         GetString("PB_TEXT_HOUR");
}

void opengoodsdetailpopup(std::string_view rewardtype, std::string_view rewardvalue) {
  if (rewardtype.empty()) return;
  static Window popup{Until::page};
  openWindow(popup, "MenuTap/DiceStoreList2", {}, "Background");
  for (const char* unused : {"Sprite (2)", "Label"}) popup.findOptional(unused).hide();
  const Node name = popup.find("TitleText/Label");
  GameManager::SetSpriteAndNameForReactionReward(
      rewardtype, rewardvalue, {.Obj = popup.find("GetMonster/IconDice"), .ObjName = name, .bGoodsName = true});
  popup.text("TitleText/Label2", name.textOf());
  popup.text("Info/InfoInner", GetGoodsInfoTemplateData(parseInt(rewardtype), GoodsInfoTemplate_::descKey));
}

bool onRewardTap(goodsType type, std::function<void(int value)> open) {
  return taps().emplace(type, std::move(open)).second;
}

}  // namespace ProcessButton
