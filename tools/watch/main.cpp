// watch 'STEP' 'STEP' ... plays the game without a window, with a server and a new account of its own. Time passes in its
// steps alone, as fast as the machine can, and each run draws the same. Without steps it reads them line by line, and one
// that fails doesn't end it; lines that begin with # are printed.
//
// How it begins, before all other steps. The lobby opens to a player who has finished the lessons.
//   account NAME VALUE       a number or a text of the account: account grade 8, account crystal 5000, account tutorialindex
//   account dice 12 12 5     a row of an inventory: dice, bigRunes, runes, guardians or skins; the rest of it is 0
//   account note day=20812   what only the server knows: on that day no new quests come
//   language korean          or japanese
//   size 720 1560            of the screen
//   title, title again       before the sign-in: on a new device, or where this player has been a guest
//   guest URL DATA           of a glimmerton-server that runs already, and its folder: several can play there together,
//                            each with a nickname of its own, under which they come back. Time passes as it does
//                            outside, also between the steps
//   unpaid                   its server sells nothing for money, as those for strangers
//   network 20 150           a phone's: each way takes 20 to 150 ms, so that answers overtake each other, and now and then
//                            nothing gets through for a while. Time passes as it does outside, and with a third number
//                            so many times as fast: for long battles
// What happens. A PLACE is the name of an object (BtnClose, DiceQuest/BtnClose), a text that is to be read, or x,y from
// the middle of the screen. What isn't there yet is waited for.
//   tap PLACE, double PLACE    double: twice, as fast as fingers do
//   correct PLACE > PLACE    the wrong one first, and the right one within half a second
//   both PLACE + PLACE       at the same time, with two fingers; the same place, too
//   hold PLACE               until "release"
//   drag PLACE > PLACE
//   wander TAPS              anywhere
//   type TEXT                into the input that was tapped
//   erase LETTERS            from its end
//   compose TEXT             what its input method is still putting together
//   back                     the phone's key
//   screen battle_single     one of ProcessButton::UI_STATE
//   auto                     the computer plays the player's side of battles
//   boss Glare               comes to both sides of a duel, by its name
//   until PLACE              at most five minutes
//   run SECONDS
//   hear TEXT                what a server says: 0*44,,1$ from those of battles, 176,GM_BELL,False#0#0#SVR_TEXT_BATTLEOVER#$
//   lose 2                   the next answers get lost: the server has done what it was asked. 0: no more
//   late SECONDS             each answer takes so long; 0: no longer
//   away, online             the connection goes and comes back
//   move                     behind "network": the phone goes into another one. Requests and connections that stand are
//                            dead, and neither side hears of it
//   stall SECONDS            behind "network": they stand, and nothing gets through until then
//   doze SECONDS             the phone sleeps: the game is told, and stands still; its connections are left as they are
//   restart                  the game is closed at once, with whatever it waits for, and started again
//   elsewhere crystal 5000   as "account": the player has played on another device meanwhile
//   sleep DAYS               the server's calendar goes ahead; the game hears of it within a minute
//   shot FILE.png
//   text                     prints what can be read or tapped, with its names, and which texts don't fit
//   changes                  what the server's account has gained and lost since the last time, and where the game is wrong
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
        const auto nodes = seen(place);
        const auto node = std::ranges::find_if(nodes, isOnTop);
        if (node != nodes.end()) at = middleOf(*node);
        return at.has_value();
      },
      10);
  if (at) return *at;
  const auto hidden = seen(place);
  if (hidden.empty()) throw std::runtime_error("nothing like that is on the screen");
  const auto cover = Touch::at(middleOf(hidden[0]));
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
  game->run(0.6f);  // or the next one might count as tapped in haste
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
  BattleManager::instance->isFirstBoss = false;  // which would use no skill
  for (int boss = 1; boss <= 5; ++boss)
    if (TextManager::GetString("MONSTER_NAME" + std::to_string(boss + 3)) == name)
      return monsters->SpawnBossForce(boss, 0, 0);
  throw std::runtime_error("no boss has this name");
}

// As a child would; out of battles, unless it begins there. What goes wrong is printed behind the tap that did it.
void wander(Text taps) {
  const bool fights = ProcessButton::inBattle();
  std::mt19937 random(unsigned(parseInt(taps)));
  for (int left = parseInt(taps); left > 0; --left) {
    if (ProcessButton::inBattle() && !fights) openScreen("lobby");
    std::vector<Node> all;
    forEachSeen(root(), [&](Node node) {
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
  if (middle == places.npos) throw std::runtime_error("and the second place?");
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

void until(Text place) {
  if (!game->runUntil([=] { return !seen(place).empty(); }, 300)) throw std::runtime_error("it did not come");
}

// The network

int toLose = 0;
float lateness = 0;

// What runs by itself is spared, or it might be lost in place of what a tap has asked.
network::Delivery deliver(const std::string& address, const std::string& form) {
  if (form.empty() && !game->atTitle) return {};
  wire::Form request = wire::readForm(form);
  for (const auto type : {wire::PACKETTYPE::PT_ServerLog, wire::PACKETTYPE::PT_checktime})
    if (request["type"] == std::to_string(int(type))) return {};
  const bool lost = toLose > 0;
  toLose -= lost;
  if (lost)
    std::cout << "(lost: the answer to " << (form.empty() ? address : request["type"] + "*" + request["data"]) << ")\n";
  return {lost, int64_t(lateness * 1000)};
}

void leaveNetwork(Text) {
  network::away = true;
  if (!GameManager::instance) return;  // the title has no connections yet
  for (const int channel : {KzNetworkHelper::battle, KzNetworkHelper::chat, KzNetworkHelper::match}) {
    KzConnector& connection = GameManager::instance->connector(channel);
    const bool breaks = connection.isConnected();
    connection.DisConnect();
    if (breaks && channel == KzNetworkHelper::battle) KzConnector::onBattleLost({});
  }
}

PhoneNetwork& phoneNetwork() {
  if (!game->network) throw std::runtime_error("it must begin with a network");
  return *game->network;
}

// The account, as the server keeps it

// Who comes through the title plays with a new one.
server::Account load(server::Accounts& accounts) {
  return accounts.load(FileManager::id.empty() ? game->player.id : FileManager::id).value();
}

void playElsewhere(Text field) {
  server::Accounts accounts(game->accounts / "accounts.db");
  server::Account player = load(accounts);
  change(player, field);
  accounts.save(player);
}

void showChanges(Text) {
  server::Accounts accounts(game->accounts / "accounts.db");
  printChanges(load(accounts));
}

// How it begins

void visit(Text place) {
  const auto parts = split(place, ' ');
  game->host = parts.at(0);
  game->accounts = parts.at(1);
}

void setNetwork(Text numbers) {
  const auto parts = split(numbers, ' ');
  const int least = parseInt(parts.at(0)), most = parseInt(parts.at(1));
  game->weather = {.delay = least, .jitter = most - least, .stalls = true};
  if (parts.size() > 2) game->speed = parseInt(parts[2]);
}

void setLanguage(Text language) {
  if (!std::ranges::count(TextManager::languages, language)) throw std::runtime_error("korean, english or japanese?");
  game->language = language;
}

void setSize(Text size) {
  const auto sides = split(size, ' ');
  game->size = {parseFloat(sides.at(0)), parseFloat(sides.at(1))};
}

const std::map<Text, void (*)(Text)> preparations{{"account", [](Text field) { change(game->player, field); }},
                                                  {"language", setLanguage},
                                                  {"size", setSize},
                                                  {"guest", visit},
                                                  {"network", setNetwork},
                                                  {"unpaid", [](Text) { game->takesMoney = false; }},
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
          {"until", until},
          {"lose", [](Text answers) { toLose = parseInt(answers); }},
          {"late", [](Text seconds) { lateness = parseFloat(seconds); }},
          {"away", leaveNetwork},
          {"online", [](Text) { network::away = false; }},
          {"move", [](Text) { phoneNetwork().move(); }},
          {"stall", [](Text seconds) { phoneNetwork().silence(int(parseFloat(seconds) * 1000)); }},
          {"doze", [](Text seconds) { game->doze(parseFloat(seconds)); }},
          {"restart", [](Text) { game->restart(); }},
          {"sleep", [](Text days) { game->ahead += parseInt(days) * dayMs; }},
          {"run", [](Text seconds) { game->run(parseFloat(seconds)); }},
          {"hear",
           [](Text text) {
             text.find('*') < text.find(',') ? GameManager::ParsePacket(text) : GameManager::ReceiveDataST(text);
           }},
          {"elsewhere", playElsewhere},
          {"changes", showChanges},
          {"shot", [](Text file) { Display::screenshot(file); }},
          {"text", [](Text) { printTexts(); }}};

void play(Text line) {
  const Text name = line.substr(0, line.find(' ')), rest = line.substr(std::min(name.size() + 1, line.size()));
  const auto preparation = preparations.find(name);
  if (preparation != preparations.end()) {
    if (game->begun) throw std::runtime_error("the game has begun already");
    return preparation->second(rest);
  }
  const auto step = steps.find(name);
  if (step == steps.end()) throw std::runtime_error("there is no such step");
  if (!game->begun) game->start();
  step->second(rest);
}

// False: it couldn't be done.
bool tryTo(const std::string& line) {
  try {
    if (line.starts_with('#')) std::cout << line << std::endl;
    else if (!line.empty()) play(line);
    return true;
  } catch (const std::exception& error) {
    std::cerr << "watch: " << line << ": " << error.what() << std::endl;
    return false;
  }
}

// Others go on playing while nobody types.
bool nextLine(std::string& line) {
  pollfd input{.fd = STDIN_FILENO, .events = POLLIN, .revents = 0};
  while (game->begun && game->isTimed() && !std::cin.rdbuf()->in_avail() && poll(&input, 1, 0) == 0)
    game->run(1.f / Clock::ticksPerSecond);
  return bool(std::getline(std::cin, line));
}

}  // namespace

int main(int argc, char** argv) {
  std::ios::sync_with_stdio(false);  // so that it is known which lines have been read ahead
  SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
  SDL_setenv("SDL_NO_SIGNAL_HANDLERS", "1", 1);  // else it couldn't be ended
  logs::setSink([](logs::Level level, Text text) {
    if (level != logs::Level::info) std::cerr << text << '\n';
  });
  network::deliver = deliver;
  Game played;
  game = &played;
  bool done = true;
  for (int i = 1; i < argc && done; ++i) done = tryTo(argv[i]);
  for (std::string line; argc == 1 && nextLine(line);) done &= tryTo(line);
  return done ? 0 : 1;
}
