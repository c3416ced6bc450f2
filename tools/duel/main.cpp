// duel [pvp | coop] [--battles=1] [--speed=4] [--giveup=SECOND] [what happens to a game]
// Two games without windows meet on a server of their own and play by themselves. Prints how each battle ended, when the two
// machines first saw it differently, and how long it took a game to come back. It fails when they end differently, when a
// game had to come back more often than it was told to leave, or when the battles part although every action came in time.
// On a busy machine a lower speed keeps actions from coming late.
//   --giveup   the first player surrenders in that second of a duel
// To the second player's game, or with --both=1 to both:
//   --delay=MS --loss=PERCENT  how its network is: each way, and of what it sends
//   --cut=SECOND               in that second of the battle the network is gone
//   --silence=SECOND           it seems to be there, but nothing gets through
//   --leave=SECOND             the player looks at another app
//   --for=3                    for so many seconds
//   --kill=SECOND              the game dies, and is started again
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <iostream>
#include <thread>

#include "battle/board/character.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/frame/main_scene.h"
#include "battle/modes_live/live_battle.h"
#include "battle/modes_live/reconnect.h"
#include "core/plain_content.h"
#include "core/util.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/loop.h"
#include "engine/random.h"
#include "engine/tcp.h"
#include "engine/tree.h"
#include "link.h"
#include "lobby/battle_entry/entry.h"
#include "net/central_manager.h"
#include "net/network_manager.h"
#include "server/server.h"
#include "tools/arguments.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"

namespace {

using wire::Totalpacket_type_battle;
using Path = std::filesystem::path;

constexpr int longest = 30 * 60;  // seconds
constexpr int killed = 9;
constexpr int searchAgain = 4 * Clock::ticksPerSecond;

struct Options {
  int mode = 1, battles = 1, speed = 4, giveUp = -1, delay = 0, loss = 0, cut = -1, silence = -1, leave = -1, kill = -1,
      length = 3, both = 0;

  // By their names on the command line.
  auto numbers() {
    return std::to_array<std::pair<std::string_view, int*>>({{"mode", &mode},
                                                             {"battles", &battles},
                                                             {"speed", &speed},
                                                             {"giveup", &giveUp},
                                                             {"delay", &delay},
                                                             {"loss", &loss},
                                                             {"cut", &cut},
                                                             {"silence", &silence},
                                                             {"leave", &leave},
                                                             {"kill", &kill},
                                                             {"for", &length},
                                                             {"both", &both}});
  }
  int departures() const { return int(cut >= 0) + int(silence >= 0) + int(leave >= 0) + int(kill >= 0); }
};

// One game

// What is on a side: both machines should write the same at the same time. SP are left out: who pays sees it first.
std::string describe(const player& side) {
  std::string text = formatText("{0}: {1} lives; dice", side.userid, side.hp);
  for (const auto& die : side.dice()) text += formatText(" {0}:{1}*{2}", die->tileindex, die->id, die->stargrade);
  std::map<int, int64_t> monsters;
  for (const auto& monster : monstergenerate::instance->targets(side.isme))
    if (monster) monsters[monster->indexid] = monster->hp;
  text += "; monsters";
  for (const auto& [serial, hp] : monsters) text += formatText(" {0}:{1}", serial, hp);
  text += "; draws";
  const auto& draws = BattleManager::instance->randCountList();
  for (size_t i = 0; i < 36 && !draws.empty(); ++i) text += " " + std::to_string(draws[i + (side.isme ? 0 : 36)]);
  return text;
}

std::string describe(const LiveBattle& battle) {
  std::array<std::string, 2> sides{describe(*battle.my_player_me), describe(*battle.my_player_you)};
  std::ranges::sort(sides);
  return formatText("wave {0}, stage {1} | {2} | {3}", monstergenerate::instance->WaveCount, battle.stagetype, sides[0],
                    sides[1]);
}

void act(LiveBattle& battle) {
  battle.my_player_me->Battle_Auto();
  for (int slot = 0; slot < 5; ++slot)
    if (battle.my_player_me->isSpecialSkill_FireReady[size_t(slot)] && monstergenerate::instance->IsMonsterInField(true))
      battle.onbutton(true, BattleMode::Button::deck_character_levelup, slot, true, true);
}

class Game {
 public:
  Game(const Options& options, const std::string& server, const Path& folder, int number)
      : options(options),
        link(server, {options.delay, options.loss}, options.speed),
        log(folder / "battle.txt", std::ios::app) {
    logs::setSink([this](logs::Level level, std::string_view text) {
      if (level != logs::Level::info) log << "  " << text << std::endl;
    });
    files::setDataFolder(folder);
    PlainContent::open();
    looks = Random(uint64_t(number));
    NetworkManager::koreaServer = link.url();
    ProcessButton::uiRoot();
    UIManager::instance->start(GameManager::Connect());
    tickUntil([] { return *GameManager::isGameStarted && ProcessButton::isConnected(KzNetworkHelper::match); });
    mainScene::open();
    networkIsBack = Clock::steady();
  }

  void play() {
    const auto search = options.mode == 1 ? Totalpacket_type_battle::MatchReq : Totalpacket_type_battle::MatchMultiReq;
    if (!GameManager::hasBattleToResume()) ProcessButton::SendServerTCP(search, "1|0|0|0", KzNetworkHelper::match);
    int moment = -1, ticks = 0;
    tickUntil([&] {
      LiveBattle* const battle = LiveBattle::running();
      if (!battle && !ProcessButton::Matchingobj && !GameManager::isReturning && ++ticks % searchAgain == 0)
        ProcessButton::SendServerTCP(search, "1|0|0|0", KzNetworkHelper::match);  // the other game isn't there yet
      watchReturn();
      const auto stage = battle ? battle->stagetype : LiveBattle::stage_type::none;
      const auto manager = BattleManager::instance;
      if (stage == LiveBattle::stage_type::none || stage == LiveBattle::stage_type::readyToStart || manager->isPause)
        return false;
      const int tick = int(manager->TotalTime * Clock::ticksPerSecond + 0.01f), now = tick / Clock::ticksPerSecond;
      if (stage != LiveBattle::stage_type::reconnect) log << formatText("{0} {1}", tick, describe(*battle)) << std::endl;
      if (stage != LiveBattle::stage_type::reconnect && now > moment) {
        moment = now;
        if (moment == options.kill) _exit(killed);
        if (moment == options.giveUp) battle->giveUp();
        if (moment == options.cut) depart(), link.cut(options.length * 1000);
        if (moment == options.silence) depart(), link.silence(options.length * 1000);
        if (moment == options.leave) lookAway();
      }
      act(*battle);
      return bool(battle->resultobj);
    });
    log << "end " << describe(*LiveBattle::running()) << std::endl;
  }

 private:
  void depart() { networkIsBack = Clock::steady() + options.length * 1000; }

  void lookAway() {
    Tree::away(true);
    std::this_thread::sleep_for(std::chrono::milliseconds(1000 * options.length / options.speed));
    networkIsBack = Clock::steady();
    Tree::away(false);
  }

  // "back" and the seconds that it took.
  void watchReturn() {
    const bool returning = GameManager::isReturning;
    if (std::exchange(wasReturning, returning) && !returning)
      log << formatText("back {0}", float(Clock::steady() - networkIsBack) / 1000) << std::endl;
  }

  void tickUntil(const std::function<bool()>& condition) {
    const auto tick = std::chrono::nanoseconds(1'000'000'000 / (Clock::ticksPerSecond * options.speed));
    auto next = std::chrono::steady_clock::now();
    for (int left = longest * Clock::ticksPerSecond; !condition(); --left) {
      if (left == 0) throw std::runtime_error("it took too long");
      reportLate();
      Loop::tick();
      next = std::max(next + tick, std::chrono::steady_clock::now() - 15 * tick);  // a long stop isn't made up for
      std::this_thread::sleep_until(next);
    }
  }

  // What has come after its time counts at once here, and perhaps not in the same tick there.
  void reportLate() {
    tcp::pump();
    for (const std::string& text : *GameManager::packetqueue) {
      const float time = parseFloat(std::string_view(text).substr(0, text.find('*')));
      const float now = BattleManager::instance ? BattleManager::instance->TotalTime : 0;
      if (time > 0 && time < now) log << formatText("  late by {0} s: {1}", now - time, text) << std::endl;
    }
  }

  const Options& options;
  Link link;
  std::ofstream log;
  int64_t networkIsBack = 0;
  bool wasReturning = false;
};

// Both together

// What a game has written of its battle.
struct Story {
  std::map<int, std::string> states;  // by tick
  std::set<int> late, back;           // ticks in which an action came after its time; in which the game was back
  std::string end = "no end";

  explicit Story(const Path& folder) {
    std::ifstream file(folder / "battle.txt");
    for (std::string line; std::getline(file, line);) {
      const bool isBack = line.starts_with("back"), isNote = isBack || line.starts_with("  ");
      const int tick = states.empty() ? 0 : states.rbegin()->first;
      if (isNote) std::cout << folder.filename().string() << ": " << line << '\n';
      if (isBack) back.insert(tick);
      if (line.starts_with("  late by")) late.insert(tick);
      const size_t space = line.find(' ');
      if (line.starts_with("end")) end = line;
      else if (!isNote) states[parseInt(line.substr(0, space))] = line.substr(space + 1);
    }
    std::cout << end << '\n';
  }
  // A machine may count the ticks a little differently after a return.
  bool saw(int tick, const std::string& state) const {
    const auto first = states.lower_bound(tick - 2), last = states.upper_bound(tick + 2);
    return std::any_of(first, last, [&](const auto& entry) { return entry.second == state; });
  }
};

// Without the monsters' health and the draws.
std::string boardsOf(std::string state) {
  for (size_t at; (at = state.find("; monsters")) != state.npos;) {
    const size_t end = std::min(state.find(" | ", at), state.size());
    state.erase(at, end - at);
  }
  return state;
}

int64_t monstersHealth(std::string_view state) {
  int64_t sum = 0;
  for (const auto part : split(state, ';')) {
    if (!part.starts_with(" monsters ")) continue;
    for (const auto monster : split(part.substr(10), ' ')) sum += parseLong(monster.substr(monster.find(':') + 1));
  }
  return sum;
}

// Compares the battles once a second. A shot may count a tick later here than there, but no more than that. What came late
// shows in the monsters until a return makes both equal again.
bool wentAlike(const Story& one, const Story& other) {
  int moments = 0, same = 0, apart = 0;
  bool disturbed = false, parted = false;
  for (const auto& [tick, state] : one.states) {
    const auto either = [&](auto ticks) { return (one.*ticks).contains(tick) || (other.*ticks).contains(tick); };
    disturbed = either(&Story::late) || (disturbed && !either(&Story::back));
    if (tick % Clock::ticksPerSecond || !other.states.contains(tick)) continue;
    const bool alike = other.saw(tick, state);
    if (!alike && same == moments) std::cout << "first difference:\n  " << state << "\n  " << other.states.at(tick) << '\n';
    ++moments;
    same += alike;
    const int64_t here = monstersHealth(state), there = monstersHealth(other.states.at(tick));
    const bool far = !alike && std::abs(here - there) > std::max(here, there) / 20;
    apart = far && !disturbed ? apart + 1 : 0;
    if (apart == 3 && !std::exchange(parted, true)) std::cout << "parted in second " << tick / Clock::ticksPerSecond << '\n';
  }
  std::cout << "alike in " << same << " of " << moments << " seconds\n";
  return !parted;
}

bool compare(const std::array<Path, 2>& folders, const Options& options) {
  const Story first(folders[0]), second(folders[1]);
  const auto cameBack = [](const Story& story, int departures) { return int(story.back.size()) <= departures; };
  return wentAlike(first, second) && cameBack(first, options.both ? options.departures() : 0) &&
         cameBack(second, options.departures()) && first.end != "no end" && boardsOf(first.end) == boardsOf(second.end);
}

// The first game knows only of what happens to both.
int startGame(Options options, const std::string& server, const Path& folder, int number, bool again) {
  if (number == 0 && !options.both) options = {.mode = options.mode, .speed = options.speed, .giveUp = options.giveUp};
  if (number == 1) options.giveUp = -1;
  if (again) options.kill = -1;
  std::vector<std::string> all{"duel", "--game", server, folder.string(), std::to_string(number)};
  for (const auto& [name, value] : options.numbers()) all.push_back(formatText("--{0}={1}", name, *value));
  std::vector<char*> arguments;
  for (std::string& argument : all) arguments.push_back(argument.data());
  arguments.push_back(nullptr);
  const int process = fork();
  if (process != 0) return process;
  execv("/proc/self/exe", arguments.data());
  _exit(1);
}

bool meet(const Options& options, const Path& folder) {
  const auto start = std::chrono::steady_clock::now();
  server::Server server({.data = folder / "server", .content = files::shippedFolder(), .steady = [&] {
                           return (std::chrono::steady_clock::now() - start) / std::chrono::microseconds(1000) *
                                  options.speed;
                         }});
  const std::array<Path, 2> folders{folder / "1", folder / "2"};
  std::map<int, int> games;  // their numbers, by process
  for (int i = 0; i < 2; ++i) {
    std::filesystem::create_directories(folders[size_t(i)]);
    games[startGame(options, server.url(), folders[size_t(i)], i, false)] = i;
  }
  for (int status = 0, process; (process = wait(&status)) > 0;)
    if (const int number = games[process]; WEXITSTATUS(status) == killed)
      games[startGame(options, server.url(), folders[size_t(number)], number, true)] = number;
  return compare(folders, options);
}

Options read(std::span<char*> words) {
  Options options;
  for (const auto& [name, value] : argumentsIn(words)) {
    const auto numbers = options.numbers();
    const auto number =
        std::ranges::find_if(numbers, [&, name](const auto& one) { return name == "--" + std::string(one.first); });
    if (name == "pvp") options.mode = 1;
    else if (name == "coop") options.mode = 2;
    else if (number != numbers.end()) *number->second = parseInt(value);
    else throw std::runtime_error("unknown: " + std::string(name));
  }
  return options;
}

}  // namespace

int main(int argc, char** argv) try {
  if (argc > 5 && std::string_view(argv[1]) == "--game") {
    const Options options = read({argv + 5, argv + argc});
    Game(options, argv[2], argv[3], parseInt(argv[4])).play();
    return 0;
  }
  const Options options = read({argv + 1, argv + argc});
  const Path folder = std::filesystem::temp_directory_path() / ("duel_" + std::to_string(getpid()));
  std::cout << "logs in " << folder.string() << std::endl;
  bool alike = true;
  for (int battle = 0; battle < options.battles; ++battle) alike = meet(options, folder / std::to_string(battle)) && alike;
  std::cout << (alike ? "both ended alike\n" : "they ended differently\n");
  return alike ? 0 : 1;
} catch (const std::exception& error) {
  std::cerr << "duel: " << error.what() << '\n';
  return 1;
}
