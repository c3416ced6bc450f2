// duel [pvp | coop | random] [--battles=1] [--speed=4] [--late=MS,MS] [--loss=PERCENT,PERCENT] ['STEP' ...]
// Two games without windows meet on their own server, play by themselves and follow a plan. The tool reports a failure if a
// battle makes no progress, if the machines differ though no action came late, if they end differently, or if a player's
// reward doesn't match the result they saw. On a busy machine, a lower speed keeps actions from coming late.
//   --late, --loss   the networks of both players: the delay each way, and how much must be sent again
//   --dice           the five kinds in each deck, with their skins, runes and masteries: 6.8.12.33.40,1.2.3.4.5
//   --trace          also logs what the games receive and send
//   random           each battle has its own random plan, which is printed
// A step is PLAYER WHAT WHEN [SECONDS], such as '2 away bossspawn+0.3 5':
//   away             switches to another app
//   cut, silence     cut: the network is gone. silence: it seems to be there, but nothing gets through
//   moves            the phone changes to another network: its connections are dead, but neither side notices
//   dies             the game is killed, and started again
//   givesup, rests   rests: stops summoning and merging
// WHEN is a second of the battle, or a moment: a stage with its name in the code (readyToStart, startwave, normal,
// bossspawn_prevReaction, bossspawn, bosstime), "cleared" when the last monster of a wave has fallen, or "lastLife" when a
// player loses the last life. normal:2 is the stage in the second wave; +0.3 means 0.3 seconds later.
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <iostream>

#include "battle_log.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/format.h"
#include "game.h"
#include "server/accounts.h"
#include "server/new_account.h"
#include "server/server.h"

namespace {

using Path = std::filesystem::path;
using Words = std::vector<std::string>;
using server::Number;

constexpr std::array<const char*, 2> players{"A", "B"};
constexpr int trophies = 500;  // of each player before the battle

// Gives the account a deck of these kinds, with a skin for each that has one, and with runes and masteries.
void equip(server::Account& account, const std::vector<int>& kinds, const server::Content& content) {
  for (size_t slot = 0; slot < kinds.size(); ++slot) {
    const int key = 101 + int(slot);
    const auto skin = split(content.cell(server::diceTemplate_::SkinIndex, kinds[slot]), '#')[0];
    account.dice.add({std::to_string(kinds[slot]), std::to_string(key), "9"})[server::Dice::equipSkinId] = skin;
    if (skin != "0") account.skins.add({std::string(skin), std::to_string(key), "3"});
    account.numbers[size_t(Number::deck1_1) + slot] = key;
  }
  account[Number::selectedCastleType] = kinds[0] % 2;
  account[server::Text::runePlaneData] = "0#1#2#3#0#0*0#1#2#3#0#0*0#1#2#3#0#0&&";
  for (int line = 0; line < 16; ++line) account[server::Text::MasteryData] += line ? "#0&1&1&2" : "0&1&1&2";
}

void openAccounts(server::Accounts& accounts, const Plan& plan) {
  const server::Content content(files::shippedFolder() / "data");
  for (size_t i = 0; i < players.size(); ++i) {
    const char* const player = players[i];
    auto account = server::newAccount(player, content, Clock::realDate());
    account[Number::tutorialindex] = 20;
    account[Number::trophy] = trophies;
    account[Number::highCombatPower] = 100'000;  // equal, so that players with unequal decks meet, too
    account[server::Text::nickname] = player;
    if (!plan.dice[i].empty()) equip(account, plan.dice[i], content);
    accounts.save(account);
  }
}

pid_t startGame(const Words& words, const std::string& server, const Path& folder, int player) {
  Words all{"duel", "--game", server, folder.string(), std::to_string(player)};
  all.insert(all.end(), words.begin(), words.end());
  std::vector<char*> arguments;
  for (std::string& argument : all) arguments.push_back(argument.data());
  arguments.push_back(nullptr);
  const pid_t process = fork();
  if (process != 0) return process;
  prctl(PR_SET_PDEATHSIG, SIGTERM);
  execv("/proc/self/exe", arguments.data());
  _exit(1);
}

// Starts a server and both games, and waits for their end. If one game fails, the other is stopped.
void runGames(const Words& words, const Path& folder, int speed) {
  const auto start = std::chrono::steady_clock::now();
  const auto steady = [&] { return (std::chrono::steady_clock::now() - start) / std::chrono::microseconds(1000) * speed; };
  const server::Server server({.data = folder / "server", .content = files::shippedFolder(), .steady = steady});
  std::map<pid_t, int> games;
  for (int player = 0; player < 2; ++player)
    games[startGame(words, server.url(), folder / players[size_t(player)], player)] = player;
  for (int status = 0; !games.empty();) {
    const auto ended = games.extract(wait(&status));
    const int player = ended.mapped(), code = WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    if (code == killedExitCode) games[startGame(words, server.url(), folder / players[size_t(player)], player)] = player;
    else if (code != 0)
      for (const auto& [process, other] : games) kill(process, SIGTERM);
  }
}

// Checks that each player's reward matches the result they saw.
void checkRewards(server::Accounts& accounts, int mode, const std::array<BattleLog, 2>& battleLogs, Words& faults) {
  std::array<int64_t, 2> rewards{};
  for (size_t i = 0; i < 2; ++i) {
    const auto account = accounts.load(players[i]).value();
    rewards[i] = mode == 1 ? account[Number::trophy] - trophies : account[Number::card];
    if (mode == 1 && battleLogs[i].won && *battleLogs[i].won != (rewards[i] > 0))
      faults.push_back(formatText("{0} saw that they {1}, but got {2} trophies", players[i],
                                  *battleLogs[i].won ? "won" : "lost", rewards[i]));
  }
  const bool wasAborted =
      battleLogs[0].end.empty() && battleLogs[1].end.empty() && rewards[0] == rewards[1];  // there was no result
  const bool won = rewards[0] > 0, otherWon = rewards[1] > 0;
  const bool fair = wasAborted || (mode == 1 ? won != otherWon : won && otherWon);  // the pay may differ in co-op
  if (!fair) faults.push_back(formatText("the players were paid {0} and {1}", rewards[0], rewards[1]));
}

bool runBattle(const Words& words, const Path& folder) {
  const Plan plan(words);
  for (const char* name : {"server", players[0], players[1]}) std::filesystem::create_directories(folder / name);
  server::Accounts accounts(folder / "server/accounts.db");
  openAccounts(accounts, plan);
  runGames(words, folder, plan.speed);
  const std::array<BattleLog, 2> battleLogs{BattleLog(folder / "A/battle.txt"), BattleLog(folder / "B/battle.txt")};
  auto [seconds, alike, late, faults] = compare(battleLogs[0], battleLogs[1]);
  checkRewards(accounts, plan.mode, battleLogs, faults);
  std::cout << formatText("alike in {0} of {1} seconds, {2} actions late\n", alike, seconds, late);
  for (const std::string& fault : faults) std::cout << "  " << fault << '\n';
  if (!faults.empty())
    for (size_t i = 0; i < 2; ++i)
      for (const std::string& note : battleLogs[i].notes) std::cout << "  " << players[i] << " in second " << note << '\n';
  std::cout.flush();
  if (faults.empty() && !plan.trace) std::filesystem::remove_all(folder);
  return faults.empty();
}

}  // namespace

int main(int argc, char** argv) try {
  const std::vector<std::string> words(argv + 1, argv + argc);
  if (argc > 4 && words[0] == "--game") {
    playBattle(Plan(std::span(words).subspan(4)), words[1], words[2], parseInt(words[3]));
    return 0;
  }
  const Plan plan(words);
  const Path folder = std::filesystem::temp_directory_path() / ("duel_" + std::to_string(getpid()));
  int failed = 0;
  for (int battle = 0; battle < plan.battles; ++battle) {
    Words all = words;
    if (plan.random) {
      all = randomPlan(ruleRandom);
      all.push_back("--speed=" + std::to_string(plan.speed));
      std::cout << "duel";
      for (const std::string& word : all) std::cout << (word.find(' ') == word.npos ? " " + word : " '" + word + "'");
      std::cout << std::endl;
    }
    failed += !runBattle(all, folder / std::to_string(battle));
  }
  if (failed) std::cout << failed << " of " << plan.battles << " failed\n";
  if (failed || plan.trace) std::cout << "logs in " << folder.string() << '\n';
  else std::filesystem::remove_all(folder);
  return failed > 0;
} catch (const std::exception& error) {
  std::cerr << "duel: " << error.what() << '\n';
  return 1;
}
