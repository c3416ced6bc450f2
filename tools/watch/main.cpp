// watch 'STEP' 'STEP' ... plays the game without a window, with its own server and a new account. Time only passes during
// steps, as fast as the machine can, and each run gives the same pictures. Without arguments, it reads steps from the input,
// one per line, and continues if a step fails. Lines that start with # are printed.
//
// Preparations, before all other steps. The lobby opens for a player who has finished the tutorial.
//   account NAME VALUE       a number or a text of the account: account grade 8, account crystal 5000, account tutorialindex
//   account dice 12 12 5     a row of an inventory: dice, bigRunes, runes, guardians or skins; missing values are 0
//   account note day=20812   a value that only the server knows: on that day no new quests come
//   language korean          or japanese
//   size 720 1560            of the screen
//   title, title again       starts before the sign-in: on a new device, or on one where this player has been a guest
//   guest URL DATA           uses a glimmerton-server that is already running, and its folder. Any number of games can play
//                            there together. Each needs its own nickname, which also opens the same account the next time.
//                            Time passes as in the real world, also between steps
//   unpaid                   the server doesn't sell for money, as on servers for strangers
//   network 20 150           a phone's network: each way takes 20 to 150 ms, so answers may overtake each other. Sometimes
//                            nothing gets through for a while. Time passes as in the real world; a third number makes it
//                            that many times faster, for long battles
// Steps. A PLACE is the name of an object (BtnClose, DiceQuest/BtnClose), a visible text, or x,y from the middle of the
// screen. Steps wait for a PLACE that isn't there yet.
//   tap PLACE, double PLACE  double: a quick double tap
//   correct PLACE > PLACE    taps the wrong place first, and the right one within half a second
//   both PLACE + PLACE       taps with two fingers at the same time; both places may be the same
//   hold PLACE               until "release"
//   drag PLACE > PLACE
//   wander TAPS              taps anywhere
//   type TEXT                into the input that was tapped
//   erase LETTERS            this many, from the input's end
//   compose TEXT             text that the input method is still composing
//   back                     the phone's back key
//   screen battle_single     one of ProcessButton::UI_STATE
//   auto                     the computer plays the player's side of battles
//   boss Glare               sends the boss with this name to both sides of a duel
//   until PLACE              waits for it, at most five minutes
//   run SECONDS
//   receive TEXT             a message from a server: 0*44,,1$ for battles, 176,GM_BELL,False#0#0#SVR_TEXT_BATTLEOVER#$
//   lose 2                   the next two answers get lost, after the server has handled the requests. 0: ends this
//   late SECONDS             delays each answer. 0: ends this
//   away, online             the connection breaks, and comes back
//   move                     needs "network": the phone changes to another network. Open requests and connections are dead,
//                            but neither side notices
//   stall SECONDS            needs "network": connections stay open, but nothing gets through during this time
//   doze SECONDS             the phone sleeps: the game is notified, and stops; its connections stay as they are
//   restart                  closes the game without warning, whatever it is waiting for, and starts it again
//   elsewhere crystal 5000   like "account": the player has meanwhile played on another device
//   sleep DAYS               moves the server's date forward; the game notices within a minute
//   shot FILE.png
//   text                     prints what can be read or tapped, with its names, and which texts don't fit
//   changes                  prints how the server's account has changed since the last time, and where the game is wrong
#include <SDL_stdinc.h>
#include <poll.h>

#include <iostream>
#include <random>

#include "account.h"
#include "battle/base/battle_manager.h"
#include "battle/enemies/monstergenerate.h"
#include "core/signed_in.h"
#include "core/text_manager.h"
#include "engine/clock.h"
#include "engine/date.h"
#include "engine/display.h"
#include "engine/enum_names.h"
#include "engine/format.h"
#include "engine/network.h"
#include "engine/text_input.h"
#include "engine/touch.h"
#include "game.h"
#include "net/answers.h"
#include "net/central_manager.h"
#include "screen.h"
#include "server/accounts.h"
#include "ui/back_key.h"
#include "ui/screens.h"
#include "wire/http_text.h"

namespace {

using Text = std::string_view;

Game* game;

// Fingers

std::optional<Vec2> point(Text place) {
  const auto parts = split(place, ',');
  const auto x = readFloat(parts[0]), y = readFloat(parts.back());
  return parts.size() == 2 && x && y ? std::optional(Vec2{*x, *y}) : std::nullopt;
}

Vec2 find(Text place) {
  if (const auto at = point(place)) return *at;
  std::optional<Vec2> at;
  game->runUntil(
      [&] {
        const auto nodes = findVisible(place);
        const auto node = std::ranges::find_if(nodes, isReachable);
        if (node != nodes.end()) at = middleOf(*node);
        return at.has_value();
      },
      10);
  if (at) return *at;
  const auto hidden = findVisible(place);
  if (hidden.empty()) throw std::runtime_error("not on the screen");
  const auto cover = Touch::areaAt(middleOf(hidden[0]));
  throw std::runtime_error(cover ? "it lies behind " + cover.node().name() : "it can't be touched");
}

void hold(Text place) {
  Touch::down(0, find(place));
  game->run(0.6f);
}

void release(Text) {
  Touch::up(0);
  game->run(1.f / Clock::ticksPerSecond);
}

void touch(Vec2 at) {
  Touch::down(0, at);
  game->run(0.05f);
  release({});
}

void tap(Text place) {
  touch(find(place));
  game->run(0.6f);  // otherwise the next tap could be too soon to count
}

void openScreen(Text name) {
  const auto screen = enumNamed<ProcessButton::UI_STATE, 64>(name);
  if (!screen) throw std::runtime_error("there is no such screen");
  ProcessButton::ChangeUI(*screen);
  game->run(1.f / Clock::ticksPerSecond);
}

void sendBoss(Text name) {
  const auto monsters = monstergenerate::instance;
  if (!monsters) throw std::runtime_error("there is no battle");
  BattleManager::instance->isFirstBoss = false;  // the first boss uses no skill
  for (int boss = 1; boss <= 5; ++boss)
    if (TextManager::GetString("MONSTER_NAME" + std::to_string(boss + 3)) == name)
      return monsters->SpawnBossForce(boss, 0, 0);
  throw std::runtime_error("no boss has this name");
}

// Taps at random. Stays out of battles, unless it starts in one. Prints each tap first, so that errors appear after the tap
// that caused them.
void wander(Text taps) {
  const bool fights = ProcessButton::inBattle();
  std::mt19937 random(unsigned(parseInt(taps)));
  for (int left = parseInt(taps); left > 0; --left) {
    if (ProcessButton::inBattle() && !fights) openScreen("lobby");
    std::vector<Node> all;
    forEachVisible(root(), [&](Node node) {
      if (canBeTapped(node)) all.push_back(node);
    });
    if (!all.empty()) {
      const Node node = all[random() % all.size()];
      std::cout << pathOf(node) << std::endl;
      touch(middleOf(node));
    }
    game->run(0.6f);
  }
}

void doubleTap(Text place) {
  const Vec2 at = find(place);
  touch(at);
  game->run(0.1f);
  touch(at);
}

std::pair<Vec2, Vec2> findTwo(Text places, Text between) {
  const size_t middle = places.find(between);
  if (middle == places.npos) throw std::runtime_error("the second place is missing");
  return {find(places.substr(0, middle)), find(places.substr(middle + between.size()))};
}

void correct(Text places) {
  const auto [wrong, right] = findTwo(places, " > ");
  touch(wrong);
  game->run(0.4f);
  touch(right);
}

void tapBoth(Text places) {
  const auto [first, second] = findTwo(places, " + ");
  Touch::down(0, first);
  Touch::down(1, second);
  game->run(0.05f);
  Touch::up(0);
  Touch::up(1);
  game->run(0.3f);
}

void drag(Text places) {
  const auto [from, to] = findTwo(places, " > ");
  Touch::down(0, from);
  for (int step = 1; step <= 15; ++step) {
    Touch::move(0, from + (to - from) * (float(step) / 15));
    game->run(1.f / Clock::ticksPerSecond);
  }
  release({});
}

void waitFor(Text place) {
  if (!game->runUntil([=] { return !findVisible(place).empty(); }, 300))
    throw std::runtime_error("it didn't appear within five minutes");
}

// The network

int answersToLose = 0;
float answerDelay = 0;

// Spares requests that the game sends by itself. Otherwise these might get lost instead of a tap's request.
network::Delivery deliver(const std::string& address, const std::string& form) {
  if (form.empty() && !game->atTitle) return {};
  wire::Form request = wire::readForm(form);
  for (const auto type : {wire::PACKETTYPE::PT_ServerLog, wire::PACKETTYPE::PT_checktime})
    if (request["type"] == std::to_string(int(type))) return {};
  const bool lost = answersToLose > 0;
  answersToLose -= lost;
  if (lost)
    std::cout << "(lost: the answer to " << (form.empty() ? address : request["type"] + "*" + request["data"]) << ")\n";
  return {lost, int64_t(answerDelay * 1000)};
}

void leaveNetwork(Text) {
  network::offline = true;
  if (!GameManager::instance) return;  // at the title, there are no connections yet
  for (const int channel : {KzNetworkHelper::battle, KzNetworkHelper::chat, KzNetworkHelper::match}) {
    KzConnector& connection = GameManager::instance->connector(channel);
    const bool breaks = connection.isConnected();
    connection.DisConnect();
    if (breaks && channel == KzNetworkHelper::battle) KzConnector::onBattleLost({});
  }
}

PhoneNetwork& phoneNetwork() {
  if (!game->network) throw std::runtime_error("this needs the preparation \"network\"");
  return *game->network;
}

// The account on the server

// A player who came through the title has a new account.
server::Account loadAccount(server::Accounts& accounts) {
  return accounts.load(FileManager::id.empty() ? game->player.id : FileManager::id).value();
}

void playElsewhere(Text field) {
  server::Accounts accounts(game->accounts / "accounts.db");
  server::Account player = loadAccount(accounts);
  change(player, field);
  accounts.save(player);
}

void showChanges(Text) {
  server::Accounts accounts(game->accounts / "accounts.db");
  printChanges(loadAccount(accounts));
}

// Preparations

void useServer(Text place) {
  const auto parts = split(place, ' ');
  game->host = parts.at(0);
  game->accounts = parts.at(1);
}

void setNetwork(Text numbers) {
  const auto parts = split(numbers, ' ');
  const int min = parseInt(parts.at(0)), max = parseInt(parts.at(1));
  game->conditions = {.delay = min, .jitter = max - min, .stalls = true};
  if (parts.size() > 2) game->speed = parseInt(parts[2]);
}

void setLanguage(Text language) {
  if (!std::ranges::count(TextManager::languages, language))
    throw std::runtime_error("the language must be korean, english or japanese");
  game->language = language;
}

void setSize(Text size) {
  const auto sides = split(size, ' ');
  game->size = {parseFloat(sides.at(0)), parseFloat(sides.at(1))};
}

const std::map<Text, void (*)(Text)> preparations{{"account", [](Text field) { change(game->player, field); }},
                                                  {"language", setLanguage},
                                                  {"size", setSize},
                                                  {"guest", useServer},
                                                  {"network", setNetwork},
                                                  {"unpaid", [](Text) { game->sellsForMoney = false; }},
                                                  {"title",
                                                   [](Text again) {
                                                     game->atTitle = true;
                                                     game->isNewDevice = again.empty();
                                                   }}},
    steps{{"tap", tap},
          {"double", doubleTap},
          {"correct", correct},
          {"both", tapBoth},
          {"hold", hold},
          {"release", release},
          {"drag", drag},
          {"wander", wander},
          {"type", Keyboard::type},
          {"erase",
           [](Text letters) {
             for (int left = parseInt(letters); left > 0; --left) Keyboard::erase();
           }},
          {"compose", Keyboard::compose},
          {"back", [](Text) { BackKeyManager::press(); }},
          {"screen", openScreen},
          {"auto", [](Text) { GameManager::bUserAIMode = true; }},
          {"boss", sendBoss},
          {"until", waitFor},
          {"lose", [](Text answers) { answersToLose = parseInt(answers); }},
          {"late", [](Text seconds) { answerDelay = parseFloat(seconds); }},
          {"away", leaveNetwork},
          {"online", [](Text) { network::offline = false; }},
          {"move", [](Text) { phoneNetwork().move(); }},
          {"stall", [](Text seconds) { phoneNetwork().silence(int(parseFloat(seconds) * 1000)); }},
          {"doze", [](Text seconds) { game->doze(parseFloat(seconds)); }},
          {"restart", [](Text) { game->restart(); }},
          {"sleep", [](Text days) { game->serverDateOffset += parseInt(days) * dayMs; }},
          {"run", [](Text seconds) { game->run(parseFloat(seconds)); }},
          {"receive",
           [](Text text) {
             text.find('*') < text.find(',') ? GameManager::ParsePacket(text) : GameManager::ReceiveDataST(text);
           }},
          {"elsewhere", playElsewhere},
          {"changes", showChanges},
          {"shot", [](Text file) { Display::screenshot(file); }},
          {"text", [](Text) { printTexts(); }}};

void runStep(Text line) {
  const Text name = line.substr(0, line.find(' ')), rest = line.substr(std::min(name.size() + 1, line.size()));
  const auto preparation = preparations.find(name);
  if (preparation != preparations.end()) {
    if (game->started) throw std::runtime_error("preparations must come before all other steps");
    return preparation->second(rest);
  }
  const auto step = steps.find(name);
  if (step == steps.end()) throw std::runtime_error("there is no such step");
  if (!game->started) game->start();
  step->second(rest);
}

// False if the step failed.
bool tryStep(const std::string& line) {
  try {
    if (line.starts_with('#')) std::cout << line << std::endl;
    else if (!line.empty()) runStep(line);
    return true;
  } catch (const std::exception& error) {
    std::cerr << "watch: " << line << ": " << error.what() << std::endl;
    return false;
  }
}

// A timed game continues while it waits for input.
bool nextLine(std::string& line) {
  pollfd input{.fd = STDIN_FILENO, .events = POLLIN, .revents = 0};
  while (game->started && game->runsInRealTime() && !std::cin.rdbuf()->in_avail() && poll(&input, 1, 0) == 0)
    game->run(1.f / Clock::ticksPerSecond);
  return bool(std::getline(std::cin, line));
}

}  // namespace

int main(int argc, char** argv) {
  std::ios::sync_with_stdio(false);  // so that in_avail() knows about lines that have already been read
  SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
  SDL_setenv("SDL_NO_SIGNAL_HANDLERS", "1", 1);  // otherwise it couldn't be stopped
  logs::setSink([](logs::Level level, Text text) {
    if (level != logs::Level::info) std::cerr << text << '\n';
  });
  network::deliver = deliver;
  Game played;
  game = &played;
  bool done = true;
  for (int i = 1; i < argc && done; ++i) done = tryStep(argv[i]);
  for (std::string line; argc == 1 && nextLine(line);) done &= tryStep(line);
  return done ? 0 : 1;
}
