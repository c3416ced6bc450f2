#include "reward_gain.h"

#include "battle/frame/loading_gauge.h"
#include "battle/results/coop_result.h"
#include "core/sound_manager.h"
#include "count_up.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/random.h"
#include "engine/tween.h"
#include "lobby.h"
#include "lobby/chests/opening_summary.h"
#include "lobby/progression/trophy_road.h"
#include "lobby/tutorial/lobby_tutorial.h"
#include "net/reactions.h"
#include "popup_queue.h"
#include "purse.h"
#include "ui/animations.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/screens.h"
#include "ui/sprite_trail.h"
#include "ui/windows.h"

namespace ProcessButton {
namespace {

struct Kind {
  const char *sprite, *counter;
  bool onPage;  // true: the counter is on the lobby's middle page; false: in the bar above
  SoundType startSound, arrivalSound;
  const char* effect = "Gold_acquire_a01";  // effect at the counter
};
const std::map<goodsType, Kind> kinds{
    {goodsType::gold,
     {"IconGold", "Goods/Gold/IconDia", false, SoundType::Coin_Spread, SoundType::Coin_Gether, "Goldgaherfx"}},
    {goodsType::dia, {"Dia", "Goods/Dia/IconDia", false, SoundType::Dia_Spread, SoundType::Dia_Gether, "Diagaherfx"}},
    {goodsType::card,
     {"IconKey", "LobbyMenu/TopButton/ChestBox/NeedKey/Sprite (1)", true, SoundType::Coin_Spread, SoundType::Coin_Gether,
      "Key_gaherfx"}},
    {goodsType::trophy,
     {"IconTrophy1", "LobbyMenu/TopButton/VipPass", true, SoundType::SE_TrophyGain, SoundType::SE_TrophyGain_Gether,
      "Trophy_gaherfx"}},
    {goodsType::composeStone, {"FusionStone", "TrophyGage", false, SoundType::Coin_Spread, SoundType::Coin_Gether}},
    {goodsType::FireEssence, {"heart2", "TrophyGage", false, SoundType::Coin_Spread, SoundType::Coin_Gether}},
    {goodsType::windEssence, {"heart", "TrophyGage", false, SoundType::Coin_Spread, SoundType::Coin_Gether}},
    {goodsType::guildExp, {"IconGuildExp", nullptr, false, SoundType::Coin_Spread, SoundType::Coin_Gether}},
    {goodsType::guildmypoint, {"IconGuildMyPoint", nullptr, false, SoundType::Coin_Spread, SoundType::Coin_Gether}}};

struct Icon {
  Node object;
  Vec2 direction;
};

void showArrival(const Kind& kind, Node counter, bool isAudible, int index) {
  constexpr int iconsPerEffect = 5;
  if (isAudible) {
    GameManager::resumeCounters();
    SoundManager::Play(kind.arrivalSound);
  }
  if (index % iconsPerEffect == 0) destroy(GetProjectileEffectBase(kind.effect, counter), 1);
  if (const Node glow = counter.findOptional("gaherfx")) {
    glow.show();
    glow.get<TweenAlpha>()->restart();
  }
  for (const Node part : {counter, counter.parent().findOptional("Sprite"), counter.findOptional("Trophy")})
    if (const auto pulse = part.get<TweenScale>()) pulse->restart();
}

Node makeIcon(const Kind& kind, Vec2 from, float scale) {
  const Node object = GetPrefabs("effect/RewardGain");
  object.sprite("sprite", kind.sprite);
  object.find("trail").get<UISpriteTrail>()->setSprite(kind.sprite);
  object.placeWorld(from);
  object.scaleTo(scale);
  return object;
}

// The icons drift apart, slowing down, and then fly to the counter, speeding up.
Routine flyWave(goodsType type, int count, Vec2 from, Node counter, float driftSeconds, float acceleration) {
  const Kind& kind = kinds.at(type);
  std::vector<Icon> icons;
  const float maxDrift = counter.world().length();
  for (int i = 0; i < count; ++i) {
    icons.push_back({makeIcon(kind, from, visualRandom.range(0.9f, 1.f)),
                     {visualRandom.range(-maxDrift, maxDrift), visualRandom.range(-maxDrift, maxDrift)}});
  }
  const OnScopeExit cleanup([icons] {
    for (const Icon& icon : icons) destroy(icon.object);
  });
  float driftSpeed = 0.5f;
  for (float time = 0; time < driftSeconds; time += Clock::tickSeconds, driftSpeed -= Clock::tickSeconds * 0.55f) {
    for (const Icon& icon : icons) {
      icon.object.placeWorld(icon.object.world() + icon.direction * (Clock::tickSeconds * driftSpeed));
      icon.object.rotate(icon.object.rotation() + Clock::tickSeconds * 250 * (std::abs(icon.direction.x) + 1));
    }
    co_await NextTick();
  }
  constexpr float arrivalDistance = 0.05f, goldSoundInterval = 0.25f;
  int arrived = 0;
  float lastSound = 0;
  for (float speed = 0; !icons.empty() && counter; speed += Clock::tickSeconds) {
    std::erase_if(icons, [&](const Icon& icon) {
      const Vec2 left = counter.world() - icon.object.world();
      icon.object.placeWorld(icon.object.world() + left.direction() * std::min(left.length(), speed * acceleration));
      if (left.length() > arrivalDistance) return false;
      destroy(icon.object);
      const bool isAudible = arrived == 0 || (type == goodsType::gold && speed - lastSound >= goldSoundInterval);
      if (isAudible) lastSound = speed;
      showArrival(kind, counter, isAudible, arrived);
      ++arrived;
      return true;
    });
    co_await NextTick();
  }
}

// Above an open window, fewer icons fly, and they fly to the purse.
// Goods that the purse doesn't show wait until the window is closed.
Routine flyWaves(goodsType type, int count, Vec2 from, Node counter) {
  const Kind& kind = kinds.at(type);
  const bool isGold = type == goodsType::gold;
  co_await Until([] { return DiceAllOpenObj || !isLessonOpen(); });  // waits for lessons, but not for the summary of boxes
  if (const Node purse = windowIsOpen() ? openPurse(type) : Node()) {
    counter = purse;
    count = std::min(count, isGold ? 90 : 45);
  } else {
    co_await Until([] { return !windowIsOpen() && !isLessonOpen(); });
  }
  const int fullWaves = count / (isGold ? 30 : 15), minWaves = type == goodsType::card ? 2 : 1;
  const int waveCount = fullWaves > 0 ? fullWaves : minWaves,
            iconsPerWave = 2 * std::max(1, count / (isGold ? 150 : 50)) + 2;
  SoundManager::Play(kind.startSound);
  for (int i = 1; i <= waveCount && counter; ++i) {
    lobby()->start(
        flyWave(type, iconsPerWave, from, counter, std::max(0.1f, 1 - 0.07f * float(i)), 0.7f + 0.05f * float(i)));
    co_await Seconds(0.15f);
  }
}

// False once the player opens another page or the trophy road: the flight ends.
bool isCounterVisible(Node counter) { return counter && curUIState == UI_STATE::lobby && !TrophyRewardList; }

// A trophy flies on a random curve, hovers for a moment and then drops to its counter.
Routine flyTrophy(Kind kind, Vec2 from, Node counter, int index) {
  constexpr float arrivalDistance = 0.09f, hoverStart = 0.3f, hoverSeconds = 0.5f;
  const bool isAudible = index % 2 == 0;
  const Node icon = makeIcon(kind, from, 1.3f);
  const OnScopeExit cleanup([icon] { destroy(icon); });
  const Vec2 up{0, visualRandom.range(-0.5f, 0.5f)}, aside{visualRandom.range(-0.7f, 0.7f), 0};
  if (isAudible) SoundManager::Play(kind.startSound);
  float progress = 0, hovered = 0;
  while (isCounterVisible(counter) && progress < 1 && distance(icon.world(), counter.world()) > arrivalDistance) {
    icon.placeWorld(CalculateCubicBezierPoint(progress, from, from + up, from + aside, counter.world()));
    const bool isHovering = progress >= hoverStart && hovered < hoverSeconds;
    if (isHovering) hovered += Clock::tickSeconds;
    progress += Clock::tickSeconds * (isHovering ? 0.05f : 1);
    co_await NextTick();
  }
  if (isCounterVisible(counter)) showArrival(kind, counter, isAudible, index);
}

Routine flyTrophies(goodsType type, int count, Vec2 from, Node counter) {
  constexpr int maxIcons = 40;
  for (int i = 0; i < std::min(count, maxIcons) && isCounterVisible(counter); ++i) {
    lobby()->start(flyTrophy(kinds.at(type), from, counter, i));
    co_await Seconds(0.1f);
  }
  co_await Until([counter] { return !isCounterVisible(counter) || !areGoodsFlying(); });
  GameManager::resumeCounters();  // even if none has arrived
}

// Trophies wait for their turn in the queue of pop-ups that follow a battle.
void rewardGainEffect(const std::vector<std::string_view>& values) {
  const auto type = goodsType(parseInt(values[0]));
  const int count = values.size() < 2 || values[1].empty() ? 100 : parseInt(values[1]);
  if (type != goodsType::trophy) {
    const bool fromMiddle = type == goodsType::dia || type == goodsType::card;
    PlayRewardGainEffect(type, count, fromMiddle ? Vec2{} : tappedPlace);
    return;
  }
  if (count < 1) return;  // after a loss, only the counter goes down
  GameManager::SetCountUpUpdate(true);
  const auto fly = [icons = std::clamp(count / 5, 1, 20)] {  // few, so that the next pop-ups needn't wait long
    PlayRewardGainEffect(goodsType::trophy, icons, {});
    SetIsEventPopup();  // opens the next pop-up
  };
  AddListPopupInLobby(fly);
  SetIsEventPopup();
}
const GameManager::Reactions reactions{{wire::ReactionType::rewardGainEffect, rewardGainEffect}};

// Keys won in the last co-op battle fly once the loading screen is gone.
Routine showKeys(int keys) {
  constexpr int minIcons = 50;  // so that there is something to see
  co_await NextTick();
  co_await Until{[] { return !LoadingObj; }};
  PlayRewardGainEffect(goodsType::card, std::max(keys, minIcons), {});
}
void opened(Node) {
  const int keys = std::exchange(*GameManager::waveFinishCardCount, 0);
  if (keys < 1) return;
  GameManager::SetCountUpUpdate(true);
  lobby()->start(showKeys(keys));
  sendtotalpacket(Totalpacket_type::BattleRewardCard, "0", "False");
}
const LobbyPage lobbyPageKeys{UI_STATE::lobby, {.opened = opened}};

}  // namespace

bool areGoodsFlying() { return bool(uiRoot().find("base").findOptional("RewardGain(Clone)")); }

bool PlayRewardGainEffect(goodsType rewardtype, int count, Vec2 vSpawnPosition, Node target) {
  constexpr int maxIcons = 200;
  const auto kind = kinds.find(rewardtype);
  if (kind == kinds.end() || !inLobby()) return false;
  const Node place = kind->second.onPage ? lobbyPage(UI_STATE::lobby) : lobbyProfile();
  if (!target && place && kind->second.counter) target = place.find(kind->second.counter);
  if (!target) return false;
  GameManager::SetCountUpUpdate(true);
  const auto fly = rewardtype == goodsType::trophy ? flyTrophies : flyWaves;
  lobby()->start(fly(rewardtype, std::min(count, maxIcons), vSpawnPosition, target));
  return true;
}

}  // namespace ProcessButton
