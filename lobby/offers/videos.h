// Videos that earn the player a reward. They have a daily limit, and each kind of reward has a cooldown.
#pragma once
#include "engine/node.h"
#include "engine/platform.h"
#include "wire/videos.h"

namespace ProcessButton {

using wire::VideoReward;

inline std::array<VideoAds, 2> videoNetworks;  // the second one is used when the first has no video

// Plays a video and rewards a player who watches it to the end. Does nothing while the reward can't be earned.
void SendAdvertisingCheckInit(VideoReward reward);

bool canBeEarned(VideoReward reward);     // false during the cooldown and after the day's last video
int64_t cooldownEnd(VideoReward reward);  // end of the reward's cooldown; 0: never earned yet

// Shows the button "Advertising/BgAd", which plays a video, or during the cooldown the clock "AdReady/Time". Hides both if
// the reward isn't offered or the player has watched the day's last video.
void drawVideoButton(Node place, VideoReward reward, bool isOffered);

}  // namespace ProcessButton
