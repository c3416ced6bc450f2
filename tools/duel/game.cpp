#include "game.h"

#include <unistd.h>

#include <fstream>
#include <thread>

#include "battle/board/character.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/frame/main_scene.h"
#include "battle/modes_live/live_battle.h"
#include "battle/modes_live/reconnect.h"
#include "core/plain_content.h"
#include "engine/clock.h"
#include "engine/enum_names.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "engine/preferences.h"
#include "engine/tcp.h"
#include "lobby/battle_entry/matchmaking.h"
#include "net/central_manager.h"
#include "net/network_manager.h"
#include "tools/network/phone_network.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/screens.h"

namespace {

using stage_type = LiveBattle::stage_type;
using wire::Totalpacket_type_battle;
using Path = std::filesystem::path;

constexpr const char* ready = "ready";        // a file: this game is ready to look for the other one
constexpr int64_t progressTimeout = 120'000;  // ms after which a battle without progress has failed

// Describes a side. Both machines should write the same text at the same time. SP are left out, as the player who pays sees
// the change first.
std::string describe(const player& side) {
  std::string text = formatText("{0}: {1} lives; dice", side.userid, side.hp);
  for (const auto& die : side.dice()) text += formatText(" {0}:{1}*{2}", die->tileindex, die->id, die->stargrade);
  std::map<int, int64_t> monsters;
  for (const auto& monster : monstergenerate::instance->targets(side.isme))
    if (monster) monsters[monster->indexid] = monster->hp;
  text += "; monsters";
  for (const auto& [serial, hp] : monsters) text += formatText(" {0}:{1}", serial, hp);
  return text;
}

std::string describe(const LiveBattle& battle) {
  std::array<std::string, 2> sides{describe(*battle.my_player_me), describe(*battle.my_player_you)};
  std::ranges::sort(sides);
  return formatText("wave {0}, stage {1} | {2} | {3}", monstergenerate::instance->WaveCount, battle.stagetype, sides[0],
                    sides[1]);
}

void playTurn(LiveBattle& battle) {
  battle.my_player_me->Battle_Auto();
  for (int slot = 0; slot < 5; ++slot)
    if (battle.my_player_me->isSpecialSkill_FireReady[size_t(slot)] && monstergenerate::instance->IsMonsterInField(true))
      battle.onbutton(true, BattleMode::Button::deck_character_levelup, slot, true, true);
}

class Game {
 public:
  Game(const Plan& plan, const std::string& server, const Path& folder, int player)
      : plan(plan),
        folder(folder),
        player(player),
        steps(plan.stepsOf(player)),
        network(server, {.delay = plan.delay[size_t(player)], .loss = plan.loss[size_t(player)]}, plan.speed) {
    std::ifstream before(folder / "battle.txt");
    for (std::string line; std::getline(before, line);)
      std::erase_if(steps, [&](const Step& step) { return line == "  " + step.text; });
    log.open(folder / "battle.txt", std::ios::app);
    logs::setSink([this](logs::Level level, std::string_view text) {
      if (level != logs::Level::info) note(text);
    });
    files::setDataFolder(folder);
    preferences::set("guest_id", folder.filename().string());
    PlainContent::open();
    visualRandom = Random(uint64_t(player));
    NetworkManager::koreaServer = network.url();
    ProcessButton::uiRoot();
    UIManager::instance->start(GameManager::Connect());
    tickUntil([] { return *GameManager::isGameStarted && ProcessButton::isConnected(KzNetworkHelper::match); });
    mainScene::open();
    tickUntil([left = Clock::ticksPerSecond]() mutable { return --left == 0; });  // waits a second, like a player
    networkBackAt = Clock::steady();
    ProcessButton::connections.SendServerTCP = [this, send = ProcessButton::connections.SendServerTCP](
                                                   const std::string& text, int channel) {
      if (channel == KzNetworkHelper::battle) detectLastLife(text);
      if (this->plan.trace) note(formatText("{0} sends to {1}: {2}", Clock::steady(), channel, text));
      send(text, channel);
    };
  }

  void play() {
    bool fought = std::filesystem::exists(folder / ready);  // true if the game was killed in its battle
    if (!fought) {
      std::ofstream(folder / ready);
      tickUntil([&] { return std::filesystem::exists(folder.parent_path() / (player ? "A" : "B") / ready); });
      ProcessButton::onclickWithFriendMatching(plan.mode);
    }
    tickUntil([&] {
      LiveBattle* const battle = LiveBattle::running();
      logReturn();
      if (!battle)  // no battle yet, or it ended while the player was in the lobby
        return fought && !GameManager::isReconnecting() && ProcessButton::curUIState == ProcessButton::UI_STATE::lobby;
      if (battle->stagetype == stage_type::none) return false;
      fought = true;
      watchStage(*battle);
      runDueSteps(*battle);
      if (battle->stagetype == stage_type::readyToStart || BattleManager::instance->isPause) return false;
      if (battle->stagetype != stage_type::reconnect) log << formatText("{0} {1}", tick(), describe(*battle)) << std::endl;
      if (!isResting) playTurn(*battle);
      return bool(battle->resultobj);
    });
    leave();
  }

 private:
  static int tick() { return int(BattleManager::instance->TotalTime * Clock::ticksPerSecond + 0.01f); }

  void note(std::string_view text) { log << "  " << text << std::endl; }

  void recordMoment(const std::string& moment) { momentTimes.try_emplace(moment, Clock::steady()); }

  void watchStage(const LiveBattle& battle) {
    const auto stage = battle.stagetype;
    if (stage != stage_type::readyToStart) recordMoment("");
    for (const std::string_view moment : {enumNames<stage_type, 13>[size_t(stage)],
                                          std::string_view(battle.hasReported&& battle.isFighting() ? "cleared" : "")}) {
      recordMoment(std::string(moment));
      recordMoment(formatText("{0}:{1}", moment, monstergenerate::instance->WaveCount));
    }
  }

  // Notices when a side loses its last life. The message is "4,serial|SP|lives|kind|on the own side".
  void detectLastLife(std::string_view text) {
    const auto type = Totalpacket_type_battle(parseInt(text.substr(0, text.find(','))));
    if (type != Totalpacket_type_battle::killmonster && type != Totalpacket_type_battle::killmonsterMulti) return;
    const auto values = split(text.substr(text.find(',') + 1), '|');
    const int lives = parseInt(values.at(2)), left = GetPlayerbyBattle(values.at(4) == "1")->hp;
    if (lives > 0 && (lives >= left || type == Totalpacket_type_battle::killmonsterMulti)) recordMoment("lastLife");
  }

  void runDueSteps(LiveBattle& battle) {
    for (size_t i = 0; i < steps.size(); ++i) {
      const Step step = steps[i];
      const auto since = momentTimes.find(step.moment);
      if (since == momentTimes.end() || Clock::steady() < since->second + int64_t(step.after * 1000)) continue;
      steps.erase(steps.begin() + ptrdiff_t(i--));
      note(step.text);
      runStep(step, battle);
    }
  }

  void runStep(const Step& step, LiveBattle& battle) {
    const int length = step.what == Step::What::moves ? 0 : int(step.length * 1000);
    switch (step.what) {
      case Step::What::dies: _exit(killedExitCode);
      case Step::What::givesup: return battle.giveUp();
      case Step::What::rests: isResting = true; return;
      case Step::What::cut: network.cut(length); break;
      case Step::What::moves: network.move(); break;
      case Step::What::silence: network.silence(length); break;
      case Step::What::away:
        Loop::setInBackground(true);
        std::this_thread::sleep_for(std::chrono::milliseconds(length / plan.speed));
        Loop::setInBackground(false);
        networkBackAt = Clock::steady();
        nextTick = std::chrono::steady_clock::now();
        return;
    }
    log << "gone " << tick() << std::endl;
    networkBackAt = Clock::steady() + length;
  }

  // Logs "back" and the seconds that a return took. After a short absence, the game just continues, and nothing synchronises
  // the two machines.
  void logReturn() {
    const bool returning = GameManager::isReturning;
    const auto battle = LiveBattle::running();
    sawReconnect |= battle && battle->stagetype == stage_type::reconnect;
    if (std::exchange(wasReturning, returning) && !returning && std::exchange(sawReconnect, false))
      log << formatText("back {0}", float(Clock::steady() - networkBackAt) / 1000) << std::endl;
  }

  // Reads the result, and leaves the battle.
  void leave() {
    const auto answered = [quiet = 0]() mutable {
      return (quiet = http::running() ? 0 : quiet + 1) > Clock::ticksPerSecond;
    };
    const auto battle = LiveBattle::running();
    log << "end " << (battle ? describe(*battle) : "") << std::endl;
    tickUntil(answered);
    if (!battle) return;
    if (plan.mode == 1) log << "won " << toText(battle->resultobj.shown("backwin")) << std::endl;
    battle->onbutton(true, BattleMode::Button::finish1, 0, false, false);
    tickUntil(answered);
  }

  void tickUntil(std::function<bool()> condition) {
    const auto tick = std::chrono::nanoseconds(1'000'000'000 / (Clock::ticksPerSecond * plan.speed));
    std::string stage;
    for (int64_t since = Clock::steady(); !condition();) {
      const auto battle = LiveBattle::running();
      const std::string now = battle ? formatText("{0} {1}", monstergenerate::instance->WaveCount, battle->stagetype) : "";
      if (std::exchange(stage, now) != now) since = Clock::steady();
      if (Clock::steady() > since + progressTimeout) throw std::runtime_error("the battle makes no progress: " + now);
      logLateActions();
      Loop::tick();
      nextTick =
          std::max(nextTick + tick, std::chrono::steady_clock::now() - 15 * tick);  // doesn't catch up after a long stop
      std::this_thread::sleep_until(nextTick);
    }
  }

  // Logs actions that arrive too late. They take effect at once here, but perhaps in another tick on the other machine.
  void logLateActions() {
    tcp::pump();
    for (const std::string& text : *GameManager::packetqueue) {
      if (plan.trace) note(formatText("{0} receives {1}", Clock::steady(), text));
      const float time = parseFloat(std::string_view(text).substr(0, text.find('*')));
      const float now = BattleManager::instance ? BattleManager::instance->TotalTime : 0;
      if (time > 0 && time < now)
        log << formatText("late {0} {1}", int(time * Clock::ticksPerSecond), now - time) << std::endl;
    }
  }

  const Plan& plan;
  const Path folder;
  const int player;
  std::vector<Step> steps;                     // that are still to come
  std::map<std::string, int64_t> momentTimes;  // moments so far, with their time
  PhoneNetwork network;
  std::ofstream log;
  std::chrono::steady_clock::time_point nextTick{};  // time of the next tick
  int64_t networkBackAt = 0;
  bool wasReturning = false, sawReconnect = false, isResting = false;
};

}  // namespace

void playBattle(const Plan& plan, const std::string& server, const Path& folder, int player) {
  Game(plan, server, folder, player).play();
}
