// economy [--days=60] [--players=12]
// Players of 10, 30 and 90 minutes a day live with the real server's answers, faster than its clock. It prints what their
// play brings. They win 55 % of their duels, reach stage 20 to 28 in co-op, open and claim whatever they can, belong to a
// guild and send dice on missions.
#include <unistd.h>

#include <iostream>

#include "arguments.h"
#include "engine/date.h"
#include "engine/files.h"
#include "engine/format.h"
#include "server/quests.h"
#include "server/request.h"

using namespace server;
using T = wire::Totalpacket_type;

namespace {

// The last entry is no source but their number, which sizes the arrays below. sourceNames follows
// the same order.
enum Source { duels, coop, quests, events, missions, road, idle, guild, fame, sources };
constexpr const char* sourceNames[sources] = {"duels",       "co-op",     "quests", "events",      "missions",
                                              "trophy road", "idle gold", "guild",  "hall of fame"};

struct Purse {
  int64_t gold = 0, dia = 0, keys = 0;
  // 500 gold, 3 diamonds and 2 keys are worth 500 + 300 + 1400 = 2200.
  int64_t inGold() const { return gold + 100 * dia + 700 * keys; }  // at the shop's own prices
};

// Plays one account through the server's own requests. It loads the account again for each look,
// so it sees what the last answer changed. Within a visit, only fight moves the time.
class Player {
 public:
  Player(World& world, int64_t& now, std::string name) : world(world), now(now), id(std::move(name)) {
    // Has to come first, as account() throws while the id has no account.
    send(wire::PACKETTYPE::PT_GET_USERDATA, "0");
    Account learned = account();
    learned[Number::tutorialindex] = 9;  // the lessons are over
    world.accounts.save(learned);
  }

  // Collects what has gathered since the last visit, then plays until the time is up. A game is
  // never cut short: after a co-op of 7.5 minutes in a visit of 10, one more duel starts and ends
  // 2.5 minutes late.
  void visit(int minutes) {
    const int64_t end = now + minutes * minuteMs;
    const int before = upgrades;
    earn(idle, [&] { ask(T::GetIdleReward, ""); });
    earn(guild, [&] {
      // Tries the guilds 1 to 19 until the account shows one. A player who is still in a guild
      // skips the loop.
      for (int one = 1; one < 20 && account()[Number::guildindex] == 0; ++one) ask(T::joinGuild, std::to_string(one));
      ask(T::SetguildmembersData, "2");
      for (int gift = 1; gift <= 6; ++gift) ask(T::GuildChargeReward, std::to_string(gift));
    });
    earn(fame, [&] {
      // Ten milestones share one first number: 1 to 10 go with 1, and 71 to 80 with 8.
      for (int milestone = 1; milestone <= 80; ++milestone)
        ask(T::GetHallofFameReward, formatText("{0},{1}", (milestone - 1) / 10 + 1, milestone));
    });
    earn(missions, [&] {
      // Goes through each list from its end, so that the places still to come stay right even if a
      // claimed entry is removed.
      for (const auto& [list, reward] :
           {std::pair{Text::DailyTribe, T::missionReward}, {Text::RemainDipatch, T::remainMissionReward}})
        for (size_t place = split(account()[list], '#').size(); place-- > 0;) ask(reward, formatText("0,0,0#{0}", place));
      for (size_t place = 0; place < split(account()[Text::DailyTribe], '#').size(); ++place) sendDice(place);
    });
    while (now < end) {
      // A co-op game needs an entry and more than 7 minutes left, though it takes 7.5.
      const bool together = account()[Number::coop_enter] > 0 && end - now > 7 * minuteMs;
      together ? playCoop() : playDuel();
      claim();
      openBoxes();
      improve();
    }
    ++visits;
    visitsWithUpgrade += upgrades > before;
  }
  Account account() const { return world.accounts.load(id).value(); }

  std::array<Purse, sources> earned;
  int visits = 0, visitsWithUpgrade = 0, wins = 0, winsWithBox = 0, upgrades = 0;
  std::optional<int64_t> firstLegend;

 private:
  // Calls the server's code directly. Success means that "True" stands before the first '|' of the
  // answer; without a '|' the whole text is searched.
  bool send(wire::PACKETTYPE type, const std::string& data) {
    const std::string text = answer(world, {{"data", data},
                                            {"type", std::to_string(int(type))},
                                            {"User", id},
                                            {"version", "10"},
                                            {"clientVersion", "1.0.26"},
                                            {"authkey", world.keyOf(id)},
                                            {"deviceKey", id}});
    return text.substr(0, text.find('|')).find("True") != std::string::npos;
  }
  bool ask(T type, const std::string& values) {
    return send(wire::PACKETTYPE::PT_Totalpacket, formatText("{0},{1},,", type, values));
  }
  Purse purse() const {
    const Account now = account();
    return {now[Number::money], now[Number::crystal], now[Number::card]};
  }
  // Books what the purse gained during play. Spending in there would lower the income, so
  // openBoxes and improve run outside of it. Nested calls would count a gain twice.
  void earn(Source source, const std::function<void()>& play) {
    const Purse before = purse();
    play();
    const Purse after = purse();
    earned[source].gold += after.gold - before.gold;
    earned[source].dia += after.dia - before.dia;
    earned[source].keys += after.keys - before.keys;
  }

  // Plays no battle but reports made-up results of one. The clock moves after the search for an
  // opponent and before the reports, so the server sees them a game's length apart.
  void fight(int kind, Quest quest, int64_t length) {
    ask(T::FindAI, std::to_string(kind));
    now += length;
    const Quest castle = world.draw(2) ? Quest::playCastle : Quest::playHall;
    // The quests stand before the comma and their amounts behind it, in the same order: six
    // quests, six times 1.
    ask(T::questClear, formatText("{0}#{1}#{2}#{3}#{4}#{5}#,1#1#1#1#1#1#", Quest::Play, quest, Quest::withDice,
                                  Quest::WithhumanDeck, Quest::WithunhumanDeck, castle));
    ask(T::questClear,
        formatText("{0}#{1}#{2}#,300000#100000#50000#", Quest::normaldamage, Quest::cridamage, Quest::runedamage));
    for (int stars = 3; stars <= 5; ++stars) ask(T::questClear, formatText("{0},{1}", Quest::makestar, stars));
    ask(T::killmonster, "1#2#3#4#,180#25#8#2#");
    for (const int boss : {4, 5, 6, 7, 8})
      if (world.draw(5) < 2) ask(T::addBossMonster, std::to_string(boss));
  }

  // The first dice that may go.
  void sendDice(size_t place) {
    constexpr const char* table = "RewardBoardTemplate";
    const Content& content = world.content;
    const Account me = account();
    const std::string mission = item(me[Text::DailyTribe], place);
    if (item(mission, 0, '*') != "0") return;
    const int row = parseInt(item(mission, 1, '*'));
    // Dice named in either list are passed over, and so are those already chosen for this mission,
    // which join the set below.
    std::set<std::string> busy;
    for (const Text slot : {Text::Dispatching, Text::RemainDipatchHero})
      for (const auto dice : split(me[slot], '#'))
        for (const auto die : split(dice, '*')) busy.emplace(die);
    std::string chosen;
    for (size_t i = 0; i < split(content.cell(table, row, "Tribe_type"), '#').size(); ++i) {
      // The columns are lists in the same order: entry i of each describes the die for slot i.
      // Level and grade are minimums, while the tribe has to match.
      const auto asked = [&](const char* column) { return parseInt(item(content.cell(table, row, column), i)); };
      const auto die = std::ranges::find_if(me.dice.rows, [&](const Row& die) {
        const auto own = [&](const char* column) { return content.number("DiceTemplate", parseInt(die[0]), column); };
        return die[10] == "0" && !busy.contains(die[0]) && parseInt(die[2]) >= asked("Tribe_level") &&
               own("grade") >= asked("Tribe_Grade") && own("tribe") == asked("Tribe_type");
      });
      // One slot without a fitting die is enough to send none at all.
      if (die == me.dice.rows.end()) return;
      busy.insert((*die)[0]);
      addItem(chosen, '*', (*die)[0]);
    }
    ask(T::missionInfo, formatText("{0},{1}", chosen, place));
  }
  void playDuel() {
    fight(1, Quest::battlePlay, 5 * minuteMs);
    const bool won = world.draw(100) < 55;
    earn(duels, [&] { ask(T::BattleReward, won ? "0" : "1"); });
    wins += won;
    // Looked up after the reward, so the keys of this win are included.
    winsWithBox += won && account()[Number::card] >= 10;
  }
  void playCoop() {
    fight(2, Quest::cooperatePlay, 15 * minuteMs / 2);
    earn(coop, [&] {
      ask(T::BattleRewardCard, std::to_string(20 + world.draw(9)));
      ask(T::BattleRewardCardAddReward, "0,0");
    });
  }

  void claim() {
    // The daily quests are asked for blindly, and the guide quest again and again until the server
    // refuses.
    earn(quests, [&] {
      for (int place = 0; place < 9; ++place) ask(T::OnClickDailyQuestButton, formatText("{0},1", place));
      for (int box = 1; box <= 5; ++box) ask(T::OnClickDailyQuestButton, formatText("{0},2", box));
      while (ask(T::getGuideQuest, "")) continue;
    });
    earn(events, [&] {
      const Account me = account();
      claimEvent(me[Text::SpecialEvent], "2");
      claimEvent(me[Text::MonthlyEvent], "3");
      int place = 0;
      // The text up to '_' isn't part of the list. place tells the rankings apart: "4,0", "4,1"
      // and so on.
      for (const auto ranking : split(me[Text::RankingEvent], '&'))
        claimEvent(ranking.substr(ranking.find('_') + 1), formatText("4,{0}", place++));
      for (const char* goal : {"0", "1", "2"}) ask(T::getBossEventReward, goal);
    });
    earn(road, [&] {
      const std::string steps = account()[Text::trophyreward];
      int row = 0;
      // row also counts the steps that aren't claimed, as the request names a step by its place.
      for (const auto step : split(steps, '#')) {
        if (step == "1") ask(T::GetTrophyReward, std::to_string(row));
        ++row;
      }
    });
  }
  void claimEvent(std::string_view list, const std::string& event) {
    const auto quests = split(list, '#');
    for (size_t place = 0; place < quests.size(); ++place) {
      // An empty entry is skipped but keeps its place, so the later ones are still named rightly.
      if (quests[place].empty()) continue;
      const ListedQuest quest = ListedQuest::read(quests[place]);
      if (quest.taken == "0" && quest.progress >= world.content.number("EventQuestTemplate", quest.row, "questvalue"))
        ask(T::EventQuestReward, formatText("{0},{1}", place, event));
    }
  }
  void openBoxes() {
    const int64_t grade = account()[Number::grade];
    const int64_t box = world.content.number("UserClassDataTemplate", int(grade), "cardBox");
    while (ask(T::OpenCardBox, formatText("{0},1", box))) continue;
  }
  // Spends what the games brought: first on dice in the order of the list, then on goods for the
  // castles, then on the castles. The order decides what goes without when gold is short.
  void improve() {
    const Account grown = account();
    for (const Row& die : grown.dice.rows) {
      const int64_t grade = world.content.number("DiceTemplate", parseInt(die[0]), "grade");
      if (grade == 4 && die[10] == "0" && !firstLegend) firstLegend = now;
      // Upgrades until the server refuses. The second number counts 20 levels to a grade: grade 4,
      // level 3 is 20 * 3 + 3 = 63. die still holds the level from before the first upgrade, so
      // the loop has to count on by itself.
      for (int64_t level = parseInt(die[2]); ask(T::DiceUpgrade, formatText("{0},{1}", die[1], 20 * (grade - 1) + level));
           ++level)
        ++upgrades;
    }
    constexpr int saved = 5000;  // gold that waits for dice
    const Content& content = world.content;
    for (int shelf = 1; shelf <= content.rows("StoreTemplate"); ++shelf) {
      const int64_t goods = content.number("StoreTemplate", shelf, "linkindex");
      // Goods 2, 3 and 4 of the gold store. The gold is checked before each purchase, so the last
      // one may take it below the reserve.
      const bool forCastles =
          content.cell("StoreTemplate", shelf, "linkTemplate") == "os_GoldStoreTemplate" && goods > 1 && goods < 5;
      while (forCastles && account()[Number::money] > saved && ask(T::buyGold, std::to_string(shelf))) continue;
    }
    for (const char* castle : {"0", "1"})
      while (ask(T::UpgradeCastle, castle)) continue;
  }

  World& world;
  // The variable that the world's clocks read, so moving it moves the server's time. It has to
  // outlive the player.
  int64_t& now;
  const std::string id;
};

struct Plan {
  std::vector<int> visits;  // minutes each, two hours apart
};

void report(const std::string& what, double value) { std::cout << formatText("  {0}: {1:0.#}\n", what, value); }

// Lets the players live one after another in one world. Their names begin with the number of
// visits, which keeps the plans apart in the shared database: 3-0 is the first player with three
// visits a day.
void live(const std::filesystem::path& folder, const Plan& plan, int days, int players) {
  const int64_t start = parseDate("2026-01-05 08:00");
  int64_t now = start;
  const auto clock = [&] { return now; };
  std::filesystem::create_directories(folder);
  World world{Content(files::shippedFolder() / "data"), Accounts(folder / "accounts.db"), clock, clock, ""};
  std::array<Purse, sources> earned;
  Purse all;
  double visits = 0, upgraded = 0, wins = 0, boxes = 0, legend = 0, castle = 0, hall = 0;
  for (int i = 0; i < players; ++i) {
    // Turns the clock back, so that each player begins on the same day.
    now = start;
    Player player(world, now, formatText("{0}-{1}", plan.visits.size(), i));
    for (int day = 0; day < days; ++day) {
      // Set anew and not added up, so long games don't shift the next day. The two hours between
      // visits begin when the last game is over.
      now = start + day * dayMs;
      for (const int minutes : plan.visits) {
        player.visit(minutes);
        now += 2 * hourMs;
      }
    }
    for (int source = 0; source < sources; ++source) {
      const Purse& part = player.earned[size_t(source)];
      for (Purse* sum : {&earned[size_t(source)], &all})
        *sum = {sum->gold + part.gold, sum->dia + part.dia, sum->keys + part.keys};
    }
    visits += player.visits, upgraded += player.visitsWithUpgrade, wins += player.wins, boxes += player.winsWithBox;
    // A player who found none counts with the end of the simulation, so the average is a lower
    // bound.
    legend += double(player.firstLegend.value_or(now) - start) / dayMs;
    castle += double(player.account()[Number::castleLv]), hall += double(player.account()[Number::greatHallLv]);
  }
  // As doubles, so that the divisions below keep their fractions.
  const double lives = players, livedDays = lives * days;
  std::cout << formatText("{0} visits a day\n", plan.visits.size());
  report("wins with a box to open, %", 100 * boxes / wins);
  report("visits with an upgrade, %", 100 * upgraded / visits);
  // The first day is day 1: an average of 36 hours shows as 2.5.
  report("first legendary die, day", legend / lives + 1);
  report("gold a day", double(all.gold) / livedDays);
  report("diamonds a day", double(all.dia) / livedDays);
  report("keys a day", double(all.keys) / livedDays);
  for (int source = 0; source < sources; ++source) {
    const Purse& part = earned[size_t(source)];
    const auto aDay = [&](int64_t amount) { return double(amount) / livedDays; };
    std::cout << formatText("  {0}: {1:0.#} %, a day {2:0} gold, {3:0.#} diamonds, {4:0.#} keys\n", sourceNames[source],
                            100 * double(part.inGold()) / double(all.inGold()), aDay(part.gold), aDay(part.dia),
                            aDay(part.keys));
  }
  report("castle", castle / lives);
  report("hall", hall / lives);
}

}  // namespace

int main(int count, char** words) try {
  int days = 60, players = 12;
  for (const auto& [name, value] : argumentsIn({words + 1, words + count})) {
    if (name == "--days") days = parseInt(value);
    else if (name == "--players") players = parseInt(value);
    else throw std::runtime_error("what is " + std::string(name) + "?");
  }
  // The process number keeps runs at the same time apart.
  const auto folder = std::filesystem::temp_directory_path() / formatText("economy-{0}", getpid());
  for (const Plan& plan : {Plan{{10}}, Plan{{10, 10, 10}}, Plan{{20, 20, 25, 25}}}) live(folder, plan, days, players);
  std::filesystem::remove_all(folder);
} catch (const std::exception& error) {
  std::cerr << "economy: " << error.what() << '\n';
  return 1;
}
