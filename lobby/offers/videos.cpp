#include "videos.h"

#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/signed_in.h"
#include "core/util.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/state.h"
#include "lobby/shell/countdown.h"
#include "net/network_manager.h"
#include "net/server_clock.h"
#include "ui/click_binding.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "wire/requests.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_characterdata_string;

namespace ProcessButton {
namespace {

PerLogin<bool> isPlaying;

void logError(std::string_view what) { SendServerlog("ClientError", formatText("UserID {0}\n{1}", FileManager::id, what)); }

void load(size_t network) {
  constexpr std::array units{1, 6};
  videoNetworks[network].load(std::string(cell(systemDataTemplateID_::ads, units[network])), [](VideoAds::Event event) {
    if (event == VideoAds::Event::notLoaded) logError("Condition fail Load Ads");
  });
}

void play(VideoReward reward, size_t network = 0) {
  if (network == videoNetworks.size()) return MessageBox_TextKey("GM_BELL", "AD_PREPARE");
  if (!videoNetworks[network].ready()) {
    load(network);
    return play(reward, network + 1);
  }
  isPlaying = true;
  videoNetworks[network].show([=](VideoAds::Event event) {
    isPlaying = false;
    switch (event) {
      case VideoAds::Event::notShown:
        logError("Condition fail Show Ads");
        load(network);
        return play(reward, network + 1);
      case VideoAds::Event::rewarded:
        return sendpackettext(PACKETTYPE::PT_advertising_checkinit, formatText("{0},{1}", int(reward), network));
      case VideoAds::Event::closed: return load(network);
      default: return;
    }
  });
}

const NetworkManager::SurvivesRestart watched{PACKETTYPE::PT_advertising_checkinit};

const bool registered = (onLoad([] {
                           for (size_t network = 0; network < videoNetworks.size(); ++network) load(network);
                         }),
                         true);

bool isOnCooldown(VideoReward reward) { return cooldownEnd(reward) >= GameManager::GetDatetimeNow(); }

bool hasVideosLeft() {
  const int64_t watchedToday = playerinfo::Data_int[ST_characterdata_int::DailyAdvertisingMax];
  return watchedToday < number(systemDataTemplateID_::DailyAdvertisingMax, 1);
}

}  // namespace

int64_t cooldownEnd(VideoReward reward) {
  const std::string& ends = playerinfo::Data_string[ST_characterdata_string::adsCoolTime];
  return readDate(Util::getdataparse(ends, int(reward), '#')).value_or(0);
}

bool canBeEarned(VideoReward reward) { return hasVideosLeft() && !isOnCooldown(reward); }

void SendAdvertisingCheckInit(VideoReward reward) {
  if (canBeEarned(reward) && !isPlaying) play(reward);
}

void drawVideoButton(Node place, VideoReward reward, bool isOffered) {
  const Node clock = place.find("AdReady"), button = place.find("Advertising");
  const bool isAvailable = isOffered && hasVideosLeft(), isWaiting = isAvailable && isOnCooldown(reward);
  button.show(isAvailable && !isWaiting);
  onClick(button.find("BgAd"), SendAdvertisingCheckInit, reward);
  clock.show(isWaiting);
  if (isWaiting) countDown(clock.find("Time"), cooldownEnd(reward), "", [=] { drawVideoButton(place, reward, true); });
  else stopCountDown(clock.find("Time"));
}

}  // namespace ProcessButton
