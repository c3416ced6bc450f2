#include "loading_gauge.h"

#include "core/signed_in.h"
#include "engine/button.h"
#include "engine/clock.h"
#include "engine/tween.h"
#include "ui/ask_popup.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "wire/battle_messages.h"

namespace ProcessButton {
namespace {

RoutineRef LoadingCoroutine;

void startLoading(Routine routine) {
  LoadingCoroutine.stop();
  LoadingCoroutine = UIManager::instance->start(std::move(routine));
}

void showProgress(int gageValue) {
  constexpr float left = -294, length = 588;
  const Node gauge = LoadingObj.find("gagebox (1)");
  const float share = std::min(float(gageValue) / 100, 1.f);
  gauge.get<ProgressBar>()->set(share);
  gauge.text("Percent", std::to_string(std::min(gageValue, 100)) + "%");
  gauge.find("mob").place({left + share * length, gauge.find("mob").position().y});
}

// Fills the gauge slowly until the battle is ready, and then quickly. A player who returns to a battle doesn't wait for it.
Routine fillGauge(Ref<BattleFrame> battle) {
  constexpr int full = 100, maxTries = 50;
  int tries = 0;
  for (int value = 0;;) {
    if (!LoadingObj || !battle) co_return;
    showProgress(value);
    const bool ready = battle->isReady();
    if (ready && (value > full || battle->isResumed())) break;
    if (!ready && value >= full && ++tries > maxTries) {
      if (!battle->isLive()) {     // it can't be resumed later
        DestroymessageBoxpopup();  // an open box would block this one, and with it the way out
        MessageBox_TextKey("GM_BELL", "TCP_TEXT_NOCONNECT", [battle] {
          DestroymessageBoxpopup();
          if (battle) battle->abandon();
        });
        co_await Until{[battle] { return !battle || battle->isReady(); }};
        if (battle) DestroymessageBoxpopup();  // the network is back: the battle can begin
        continue;
      }
      SendServerTCP(Totalpacket_type_battle::pt_Logout, "");
      SendServerlog("ReconnectFail", "[ReconnectFail] " + FileManager::id);
      askpopup(eAskType::reconnectFail, "", true, 0.2f);
      co_return;
    }
    value += ready ? 3 : 1;
    if (ready) co_await NextTick();
    else co_await Until{[=, end = Clock::steady() + 200] { return Clock::steady() >= end || !battle || battle->isReady(); }};
  }
  if (!battle->isResumed()) {
    LoadingObj.color("gagebox (1)/gagebar", {31, 248, 0});
    co_await RealSeconds(1);
    if (!LoadingObj) co_return;  // the player has left
    LoadingObj.find("Sprite").get<Tween>()->restart();
    co_await RealSeconds(0.5f);
  }
  destroy(LoadingObj);
  if (!battle) co_return;
  restartTweens(BattleManager::instance->battleObj.findOptional("black"));
  if (!battle->isResumed()) co_await RealSeconds(0.5f);
  if (battle) battle->begin();
}

Routine showFor(float waitingTime) {
  LoadingObj.show("gagebox (1)", false);
  co_await RealSeconds(waitingTime);
  for (float left = 1; left > 0 && LoadingObj; left -= Clock::tickSeconds / 0.5f) {
    LoadingObj.setAlpha(left);
    co_await NextTick();
  }
  destroy(LoadingObj);
}

void openCover() {
  destroy(LoadingObj);
  LoadingObj = GetPrefabs("PopUp/WaitingWindow");
}

}  // namespace

void showLoadingBar(Ref<BattleFrame> battle) {
  openCover();
  startLoading(fillGauge(battle));
}

void showLoadingBar(float waitingTime) {
  openCover();
  startLoading(showFor(waitingTime));
}

}  // namespace ProcessButton
