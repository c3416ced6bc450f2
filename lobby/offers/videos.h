// Videos that earn the player something: so many a day, and each kind of reward again only after a while.
#pragma once
#include "engine/node.h"
#include "engine/platform.h"
#include "wire/videos.h"

namespace ProcessButton {

using wire::VideoReward;

inline std::array<VideoAds, 2> videoNetworks;  // the second one is asked when the first has no video

// Plays one. Who watches it to its end is rewarded; nothing happens while the reward can't be earned again yet.
void SendAdvertisingCheckInit(VideoReward reward);

bool canBeEarned(VideoReward reward);  // now, by a video
int64_t pauseEnd(VideoReward reward);  // from then on it can be earned again; 0: it never was

// "Advertising/BgAd", which plays one, or "AdReady/Time", a clock for as long as the reward can't be earned again. Neither
// is there when it isn't offered, or when the player has watched the day's last video.
void drawVideoButton(Node place, VideoReward reward, bool offered);

}  // namespace ProcessButton
