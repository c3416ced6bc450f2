// How a monster looks: its picture, its gauge, the numbers that fly off it.
#include "battle/base/object_pool.h"
#include "battle/enemies/monster.h"
#include "core/game_data.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "engine/tween.h"

using namespace GameDataManager;

namespace {

const char* const pictures[] = {"Monster", "Monster2", "Monster3", "Boss", "Boss1", "Boss2", "Boss3", "Boss4"};
const char* pictureOf(int id) { return pictures[id >= 1 && id <= 8 ? id - 1 : 0]; }

Vec2 sizeOf(Node picture) {
  const auto widget = picture.get<Widget>();
  return widget ? widget->size() : Vec2{66, 66};
}

Color gaugeColor(int style, int column) {
  column = std::clamp(column, int(MonsterHPBarTemaplate_::LastHPRGB1), int(MonsterHPBarTemaplate_::HPBarRGB15));
  const auto parts = split(cell(MonsterHPBarTemaplate_(column), style), '#');
  if (parts.size() != 3) return {};
  return {uint8_t(parseInt(parts[0])), uint8_t(parseInt(parts[1])), uint8_t(parseInt(parts[2]))};
}

// Returns the offset of the n-th damage number in a burst. The numbers form rows ahead of the monster, so that they cover
// neither it nor each other.
Vec2 numberOffset(int n, size_t digits, Vec2 direction) {
  constexpr int rows = 3;
  const int columns = digits < 4 ? 3 : digits < 6 ? 2 : 1;
  const float width = 108.f / float(columns), height = 18;
  const bool upright = std::abs(direction.y) > std::abs(direction.x);
  const int lines = upright ? columns : rows, ranks = 1 + (upright ? rows : columns);
  const float aside = (float((n + 1) % lines) - float(lines - 1) / 2) * (upright ? width : height);
  const float ahead = (float(n / lines % ranks) + 0.4f) * (upright ? height : width);
  return Vec2{-direction.y, direction.x} * aside + direction * ahead;
}

}  // namespace

void Monster::setPicture(Node picture) {
  setPose(standing);  // the picture that it had before returns to its normal pose
  OnPrefabObject = picture;
  sprite_ = picture.get<Sprite>();
  const std::string name = sprite_ ? sprite_->sprite() : "";
  poseSprites_ = {name, name + "_step1", name, name + "_step2", name + "_hurt"};
  flash_ = picture.findOptional("Moblight").get<Sprite>();
  if (!flash_) return;
  flash_->setSprite(name);
  if (sprite_) flash_->resize(sprite_->size());
  flash_.node().hide();
}

void Monster::setPose(int next) {
  if (next == pose_) return;
  pose_ = next;
  for (const auto& picture : {sprite_, flash_})
    if (picture) picture->setSprite(poseSprites_[size_t(next)]);
}

void Monster::animate() {
  constexpr float stepLength = 11;
  constexpr int64_t flinchTime = 170;
  setPose(BattleManager::now() - lastFlinch_ < flinchTime ? int(hurt) : int(totalwork / stepLength) % 4);
}

void Monster::updateDrawOrder(Vec2 direction) {
  if (std::abs(direction.y) < std::abs(direction.x)) return;
  if ((direction.y > 0) == BattleMode::current->isAtBottom(true)) node().toFront();
  else node().toBack();
}

void Monster::fall() {
  const auto battle = BattleManager::instance;
  const Node body = battle->addfx_battle(node().world(), "MonsterDeath_lv01").find("Body");
  const auto bodySprite = body.get<Sprite>();
  if (!bodySprite || !sprite_) return;
  bodySprite->setSprite(poseSprites_[hurt]);
  bodySprite->resize(sprite_->size());
}

// Creates the marks for stun and silence, hidden at first.
void Monster::createMarks() {
  const auto pool = ObjectPoolManager::instance;
  for (auto [mark, name] : {std::pair{&stunMark_, "StunFX"}, {&silenceMark_, "SilenceFX"}}) {
    if (!*mark) {
      *mark = pool->GetPrefab(name, node());
      pool->SetActiveCheck(*mark, false);  // the mark stays until the stun or silence is over
    }
    mark->hide();
  }
  stunMark_.scaleTo(std::min(2.f, float(iSpriteWidth) / sizeOf(node().find("Monster")).x));
}

void Monster::PrefabOnOff(int which, bool on) {
  if (on) PrefabOnOff_Spreader(0, false);
  for (const char* picture : pictures) node().show(picture, false);
  setPicture(node().find(pictureOf(which)));
  OnPrefabObject.show(on);
  resetTweens(OnPrefabObject);  // a spin or a leap may have ended early
  OnPrefabObject.color("", {});
  const Vec2 size = sizeOf(OnPrefabObject);
  iSpriteWidth = int(size.x), iSpriteHeight = int(size.y);
  createMarks();
  gaugeLayer_ = -1;
  node().show("GageBase", on && !isBoss());
  node().show("BossGageBase", on && isBoss());
  node().show("BossGageBase/GageNumber", isBoss());
  node().show("shadow", on);
  node().show("FxGrid", on);
  node().find("FxGrid").scaleTo(isBoss() ? 2.f : 1.f);
}

void Monster::PrefabOnOff_Spreader(int stargrade, bool on) {
  using enum BattleManager::battletype;
  const Node spreader = node().find("Spreader");
  spreader.show(on);
  if (!on) return;
  const Node looks =
      spreader.find(BattleMode::current && !BattleMode::current->isOtherBoardRotated() ? "Friendly" : "Enemy");
  for (const Node look : looks.children()) look.hide();
  looks.show();
  setPicture(looks.find("summon0" + std::to_string(std::clamp(stargrade, 1, 6))));
  OnPrefabObject.show();
  for (const char* part : {"shadow", "FxGrid", "GageBase"}) node().show(part);
}

// Strong monsters have their HP in layers. The gauge shows the current layer, with the colour of the next one behind it.
void Monster::SetHPBar() {
  using C = MonsterHPBarTemaplate_;
  const Node base = node().find(isBoss() ? "BossGageBase" : "GageBase");
  const int64_t fixedSize = number(C::HPBarSeparate, kind.iHPBar), count = std::max(number(C::HPBarCount, kind.iHPBar), 1);
  const int64_t layer = fixedSize >= 1 ? fixedSize : (hp_max - 1) / count + 1;
  const int64_t full = hp > 0 ? (hp - 1) / layer : 0;  // full layers below the current one
  const int64_t front = hp - full * layer;
  const int64_t capacity = full == (hp_max - 1) / layer ? hp_max - full * layer : layer;  // the top layer may be smaller
  const auto colourOf = [&](int64_t level) {  // the last three layers have colours of their own; the other colours repeat
    const int64_t others = std::max<int64_t>(count - 3, 1);
    return gaugeColor(kind.iHPBar, int(level < 3 ? 3 + level : 6 + (level - 3) % others));
  };
  base.fill("Current_Gage", float(double(front) / double(std::max<int64_t>(capacity, 1))));
  if (std::exchange(gaugeLayer_, full) == full) return;
  base.color("Current_Gage", colourOf(full));
  base.show("Next_Gage", full > 0);
  if (full > 0) base.color("Next_Gage", colourOf(full - 1));
  if (!isBoss()) return;
  base.show("GageNumber", full > 0);
  base.text("GageNumber", formatText("x{0}", full + 1));
}

void Monster::DamagedFontDraw(const Hit& hit) {
  constexpr int maxNumbers = 20;
  const std::string& rune = hit.rune_SpriteName;
  constexpr int64_t maxPause = 250;  // longest pause between two numbers of a burst, in ms
  const int64_t now = BattleManager::now();
  burstSize_ = now - std::exchange(lastNumberTime_, now) < maxPause ? burstSize_ + 1 : 0;
  const std::string text = std::to_string(hit.damage);
  const Vec2 direction = heading(), offset = numberOffset(burstSize_, text.size(), direction),
             place = direction * (0.5f * float(iSpriteWidth)) + offset;
  Vec2 at = node().world() + place / unitsPerWorld;
  const float edge = (360 - 9 * float(text.size())) / unitsPerWorld;  // keeps all digits on the screen
  at.x = std::clamp(at.x, -edge, edge);
  const Node effect = ObjectPoolManager::instance->GetPrefab("Damage_NumberUp", at, hit.DrawForce ? 0 : maxNumbers);
  const Node label = effect.find("Label");
  if (const auto drift = label.get<TweenPosition>()) drift->to = offset * 0.25f + Vec2{0, 9};  // the numbers drift apart
  label.scaleTo(hit.isCri ? 1.2f : 1.f);
  label.show("Sprite", hit.isCri);
  const bool onRune = !hit.isCri && isRune(rune);
  label.show("rune", onRune);
  if (onRune) {
    label.sprite("rune", rune);
    label.sprite("rune/border", rune == redRune      ? "Runedia_red_a01"
                                : rune == yellowRune ? "Runedia_yellow_a01"
                                                     : "Runedia_blue_a01");
  }
  label.color("", hit.isCri ? Color{255, 247, 0} : hit.DamageColor);
  if (const auto letters = label.get<Label>()) letters->setOutline(hit.isCri ? Color{255, 72, 0} : Color{0, 0, 0});
  label.text(text);
}
