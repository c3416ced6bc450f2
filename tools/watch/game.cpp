/*
 * Runs the game against a server, either its own in the same process or a given one. start()
 * prepares the device's folder, the account and the server before it opens the game; restart()
 * opens it again with the same folder and server. Ticks pass in runUntil(), paced by the real
 * clock or by the end of all requests.
 */
#include "game.h"

#include <SDL_stdinc.h>

#include <iostream>
#include <thread>

#include "account.h"
#include "core/plain_content.h"
#include "core/resources.h"
#include "core/signed_in.h"
#include "core/text_manager.h"
#include "engine/clock.h"
#include "engine/display.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "engine/preferences.h"
#include "engine/random.h"
#include "net/central_manager.h"
#include "net/country.h"
#include "net/network_manager.h"
#include "server/accounts.h"
#include "startup/identity_dialogue.h"
#include "startup/title.h"
#include "ui/back_key.h"
#include "ui/loaders.h"
#include "ui/requests.h"

Game::Game() : player(experiencedPlayer()) {}
Game::~Game() {
  // Stops the server first. As a member it would otherwise outlive this body, and so the folder it
  // works in.
  server.reset();
  std::filesystem::remove_all(data);
}

void Game::start() {
  started = true;
  // On a given server, the nickname tells the accounts and device folders of several games apart.
  if (!host.empty()) player.id += player[server::Text::nickname];
  const files::Path device = host.empty() ? data : accounts / player.id;
  files::setDataFolder(device);
  SDL_setenv("XDG_DATA_HOME", device.c_str(), 1);  // for files::userFolder()
  // An account that is already stored stays as it is; the prepared one is then not saved. The
  // database object is gone before the server starts.
  if (server::Accounts stored(accounts / "accounts.db"); !stored.load(player.id)) stored.save(player);
  if (host.empty()) startServer();
  // Puts the network between game and server, and host becomes its address. Needs the server's
  // address, so it comes after startServer().
  if (conditions) host = network.emplace(host, *conditions, speed).url();
  Display::open("watch", int(size.x), int(size.y));
  if (!isNewDevice) preferences::set("guest_id", player.id);
  preferences::save();
  NetworkManager::koreaServer = host;
  ProcessButton::connections.SetupLogout = [] { std::cout << "(the title would open)" << std::endl; };
  open();
}

void Game::startServer() {
  // Both clocks read their offset at each call, so later changes take effect while the server
  // runs.
  server.emplace(server::Options{.data = accounts,
                                 .content = files::shippedFolder(),
                                 .standInShop = sellsForMoney,
                                 .now = [this] { return Clock::realDate() + serverDateOffset; },
                                 .steady = [this] { return Clock::steady() + serverClockOffset; },
                                 .seed = 1});
  host = server->url();
}

void Game::open() {
  if (atTitle) return openTitle();
  PlainContent::open(int(std::ranges::find(TextManager::languages, language) - TextManager::languages.begin()));
  visualRandom = Random(1);
  BackKeyManager::Init();
  ProcessButton::uiRoot().get<UIManager>()->start(GameManager::Connect());
  if (!runUntil([] { return *GameManager::isGameStarted; }, 10)) throw std::runtime_error("the lobby doesn't open");
  run(1);
}

void Game::openTitle() {
  ResourceLoader::openBuiltIn();
  TextManager::SelectLanguage(language);
  TextManager::InitLangauge();
  NetworkManager::findCountry({{host + "/country", "countryCode"}});
  BackKeyManager::Init();
  identity::dialogue = askForIdentity;
  TitleManager::open({.server = host});
  run(1);
}

void Game::restart() {
  const int64_t now = Clock::steady();
  Loop::reset();
  // Keeps the server's clock from jumping when the reset changes the game's: if that goes from
  // 90000 to 0 ms, the offset grows by 90000.
  serverClockOffset += now - Clock::steady();
  FileManager::id.clear();
  preferences::reload();
  open();
}

void Game::doze(float seconds) {
  const auto time = std::chrono::milliseconds(std::lround(seconds * 1000));
  Loop::setInBackground(true);
  // At speed 5, dozing for 10 seconds really sleeps for 2.
  if (runsInRealTime()) std::this_thread::sleep_for(time / speed);
  else serverClockOffset += time.count();  // only the server's time passes
  Loop::setInBackground(false);
}

// Runs ticks until the test is true or the time is over. If the game isn't timed, all requests are answered between two
// ticks.
bool Game::runUntil(const std::function<bool()>& test, float seconds) {
  const auto tick = std::chrono::nanoseconds(1'000'000'000 / (Clock::ticksPerSecond * speed));
  for (int left = int(std::lround(seconds * Clock::ticksPerSecond)); left > 0 && !test(); --left) {
    Loop::tick();
    // At most about 15 late ticks are made up for by running them without a pause.
    nextTick =
        std::max(nextTick + tick, std::chrono::steady_clock::now() - 15 * tick);  // doesn't catch up after a long stop
    // Without real time there is a server of its own, so server can be dereferenced here.
    while (runsInRealTime() ? std::chrono::steady_clock::now() < nextTick : !server->idle() || http::running()) {
      http::pump();
      std::this_thread::sleep_for(std::chrono::microseconds(runsInRealTime() ? 1000 / speed : 20));
    }
  }
  return test();
}
void Game::run(float seconds) {
  runUntil([] { return false; }, seconds);
}
