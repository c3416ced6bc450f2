// watch picture.png [seconds] [single|tutorial|coop|totalwar|punitivewar]: the computer plays a battle, which is drawn after
// so many seconds of its time. The tutorial waits for its first tap.
#include <SDL_stdinc.h>

#include <iostream>
#include <thread>

#include "battle/frame/main_scene.h"
#include "core/plain_content.h"
#include "core/playerinfo.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "engine/window.h"
#include "net/central_manager.h"
#include "net/network_manager.h"
#include "server/server.h"
#include "ui/loaders.h"

using battletype = BattleManager::battletype;
using playerinfo::ST_characterdata_int;

namespace {

// Has no "tutorial": main() turns that into a single battle with a flag. For an unknown mode, at()
// throws, which main() reports.
const std::map<std::string, battletype> battles{{"single", battletype::single},
                                                {"coop", battletype::coop_ai},
                                                {"totalwar", battletype::randomtotalwar},
                                                {"punitivewar", battletype::punitiveWar}};

// Ticks until the test is true, at most 600 times. Before each tick it waits for the server to be
// idle, so a slow answer doesn't use up the ticks.
void waitFor(const std::function<bool()>& test, server::Server& server) {
  for (int i = 0; i < 600 && !test(); ++i) {
    while (!server.idle()) std::this_thread::yield();
    Loop::tick();
  }
  // Tests again, because the last tick may have made it true.
  if (!test()) throw std::runtime_error("the server did not answer");
}

void watch(const std::string& picture, int seconds, battletype type, bool tutorial) {
  const auto data = std::filesystem::temp_directory_path() / ("watch" + std::to_string(getpid()));
  files::setDataFolder(data);
  {
    // Lives in a block of its own, so that the server is gone before its folder is deleted.
    server::Server server({.data = data / "server", .content = files::shippedFolder()});
    Window::open("watch", 720, 1280);
    PlainContent::open();
    Loop::onTickStart(http::pump);
    NetworkManager::koreaServer = server.url();
    ProcessButton::uiRoot().get<UIManager>()->start(GameManager::Connect());
    waitFor([] { return GameManager::session->isLoadUserData; }, server);
    // Comes after the wait, as loading the user data could overwrite it. This changes the game's
    // values, not the server's account.
    if (!tutorial) playerinfo::Data_int[ST_characterdata_int::tutorialindex] = 20;
    GameManager::bUserAIMode = !tutorial;
    mainScene::startBattle(type);
    waitFor([] { return BattleManager::instance->stands() || BattleManager::instance->nextBosskind != 0; }, server);
    // 30 seconds are 1800 ticks. They run without pauses and, unlike in waitFor(), without waiting
    // for the server.
    for (int i = 0; i < seconds * 60; ++i) Loop::tick();
    Window::screenshot(picture);
  }
  std::filesystem::remove_all(data);
}

}  // namespace

int main(int argc, char** argv) {
  try {
    // Must be set before the window opens, since SDL reads it when it starts its video.
    SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
    const std::string picture = argc > 1 ? argv[1] : "battle.png", mode = argc > 3 ? argv[3] : "single";
    watch(picture, argc > 2 ? parseInt(argv[2]) : 30, mode == "tutorial" ? battletype::single : battles.at(mode),
          mode == "tutorial");
  } catch (const std::exception& error) {
    std::cerr << "watch: " << error.what() << "\n";
    return 1;
  }
}
