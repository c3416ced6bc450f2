// Replaces the video screen of an ad network. A player who stays until the end earns the reward.
#include "engine/component.h"
#include "engine/platform.h"
#include "ui/windows.h"

namespace ProcessButton {
namespace {

Window screen{Lasts::screen};

struct Video : Component {
  std::function<void(VideoAds::Event)> onEnded;

  Routine play() {
    constexpr int lanterns = 5;
    for (int lit = 0; lit < lanterns; ++lit) {
      co_await RealSeconds(1);
      node().show("Lantern" + std::to_string(lit + 1) + "/Lit");
    }
    co_await RealSeconds(1);
    result = VideoAds::Event::rewarded;
    destroy(node());
  }
  void onDestroy() override { onEnded(result); }  // also when another screen closes the video

 private:
  VideoAds::Event result = VideoAds::Event::skipped;
};

const bool registered = (VideoAds::screen = [](std::function<void(VideoAds::Event)> onEnded) {
  openWindow(screen, "PopUp/Video");
  const auto video = screen.add<Video>();
  video->onEnded = std::move(onEnded);
  video->start(video->play());
}, true);

}  // namespace
}  // namespace ProcessButton
