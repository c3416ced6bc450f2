// Replaces the video screen of an ad network. A player who stays until the end earns the reward.
#include "engine/component.h"
#include "engine/platform.h"
#include "ui/windows.h"

namespace ProcessButton {
namespace {

Window screen{Lasts::screen};

struct Video : Component {
  std::function<void(VideoAds::Event)> ended;

  Routine play() {
    constexpr int lanterns = 5;
    for (int lit = 0; lit < lanterns; ++lit) {
      co_await RealSeconds(1);
      node().show("Lantern" + std::to_string(lit + 1) + "/Lit");
    }
    co_await RealSeconds(1);
    ending = VideoAds::Event::rewarded;
    destroy(node());
  }
  void onDestroy() override { ended(ending); }  // also when another screen closes the video

 private:
  VideoAds::Event ending = VideoAds::Event::skipped;
};

const bool stands = (VideoAds::screen = [](std::function<void(VideoAds::Event)> ended) {
  openWindow(screen, "PopUp/Video");
  const auto video = screen.add<Video>();
  video->ended = std::move(ended);
  video->start(video->play());
}, true);

}  // namespace
}  // namespace ProcessButton
