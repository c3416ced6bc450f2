// The mission board: dice go away for hours and come back with a reward.
#include "engine/date.h"
#include "engine/format.h"
#include "server/goods.h"
#include "wire/idle.h"

namespace server {
namespace {

constexpr const char* nobody = "0*0*0";
constexpr size_t newMissionCount = 3, maxMissions = 7;

// An account stores today's missions, and earlier ones whose reward hasn't been claimed yet.
struct Slots {
  Text missions, dice, ends;
};
constexpr Slots today{Text::DailyTribe, Text::Dispatching, Text::MissionTime},
    earlier{Text::RemainDipatch, Text::RemainDipatchHero, Text::RemainDipatchTime};

enum State { ready, away, claimed };
struct Mission {
  int state, row;
  std::string dice, end;
};
using Missions = std::vector<Mission>;

Missions read(const Account& account, const Slots& slots) {
  Missions missions;
  for (const auto mission : split(account[slots.missions], '#')) {
    const size_t place = missions.size();
    missions.push_back({parseInt(item(mission, 0, '*')), parseInt(item(mission, 1, '*')), item(account[slots.dice], place),
                        item(account[slots.ends], place)});
  }
  return missions;
}

void write(Request& request, const Slots& slots, Missions missions) {
  if (missions.empty()) missions.push_back({claimed, 1, nobody, formatDate(request.now)});  // the lists must not be empty
  for (Text slot : {slots.missions, slots.dice, slots.ends}) request.account[slot].clear();
  for (size_t place = 0; const Mission& mission : missions) {
    setItem(request.account[slots.missions], place, std::to_string(mission.state) + "*" + std::to_string(mission.row));
    setItem(request.account[slots.dice], place, mission.dice);
    setItem(request.account[slots.ends], place++, mission.end);
  }
}

void newMissions(Request& request) {
  const Content& content = request.world.content;
  const int64_t level = request.account[Number::MissionLevel];
  Missions underWay = read(request.account, earlier), fresh;
  std::ranges::move(read(request.account, today), std::back_inserter(underWay));
  std::erase_if(underWay, [](const Mission& mission) { return mission.state != away; });
  while (fresh.size() < newMissionCount && underWay.size() + fresh.size() < maxMissions) {
    const int row = drawRow(request, RewardBoardTemplate_::Grade, [&](int row) {
      return content.number(RewardBoardTemplate_::Level, row) <= level &&
             content.number(RewardBoardTemplate_::Group, row) <=
                 content.number(RewardBoardLvTemplate_::Maxgroup, int(level)) &&
             std::ranges::count(fresh, row, &Mission::row) == 0;
    });
    if (row == 0) break;
    fresh.push_back({ready, row, nobody, formatDate(request.now)});
  }
  write(request, today, std::move(fresh));
  write(request, earlier, std::move(underWay));
}

// True if the player has this die and it fits the place: tribe, rarity and level. Rented dice can't go.
bool canGo(const Request& request, const std::string& kind, int row, size_t place) {
  const Content& content = request.world.content;
  const auto asked = [&](RewardBoardTemplate_ column) { return parseInt(item(content.cell(column, row), place)); };
  return std::ranges::any_of(request.account.dice.rows, [&](const Row& die) {
    return die[Dice::id] == kind && !isRented(die) &&
           parseInt(die[Dice::diceClass]) >= asked(RewardBoardTemplate_::Tribe_level) &&
           content.number(diceTemplate_::grade, parseInt(kind)) >= asked(RewardBoardTemplate_::Tribe_Grade) &&
           content.number(diceTemplate_::tribe, parseInt(kind)) == asked(RewardBoardTemplate_::Tribe_type);
  });
}

void missionInfo(Request& request) {
  if (request.isNewDay) return;  // it was yesterday's mission, and the game now shows today's
  const Content& content = request.world.content;
  Missions missions = read(request.account, today);
  Mission& mission = missions.at(size_t(request.number(1, 0, maxMissions - 1)));
  if (mission.state != ready) refuse();
  std::set<std::string> busy;
  for (Text slot : {today.dice, earlier.dice})
    for (const auto dice : split(request.account[slot], '#'))
      for (const auto die : split(dice, '*')) busy.emplace(die);
  mission.dice = nobody;
  const size_t places = split(content.cell(RewardBoardTemplate_::Tribe_type, mission.row), '#').size();
  for (size_t place = 0; place < places; ++place) {
    const std::string die = item(request.text(0), place, '*');
    if (!canGo(request, die, mission.row, place) || !busy.insert(die).second)
      throw std::runtime_error("a die that can't go on this mission: " + die);
    setItem(mission.dice, place, die, '*');
  }
  mission.state = away;
  mission.end = formatDate(request.now + wire::missionTime(content, mission.row, request.account[Number::vip]));
  write(request, today, std::move(missions));
}

void addExperience(Request& request, int64_t experience) {
  int64_t& now = request.account[Number::MissionExp];
  now += experience;
  for (int row = 1; row <= request.world.content.rows(Table::RewardBoardLvTemplate); ++row)
    if (now >= request.world.content.number(RewardBoardLvTemplate_::Need_exp, row))
      request.account[Number::MissionLevel] = request.world.content.number(RewardBoardLvTemplate_::Level, row);
}

void claim(Request& request, const Slots& slots) {
  if (request.isNewDay) return;  // the mission has just moved to the other list
  const Content& content = request.world.content;
  Missions missions = read(request.account, slots);
  Mission& mission = missions.at(size_t(parseInt(item(request.text(2), 1))));
  if (mission.state != away || parseDate(mission.end) > request.now) refuse("SVR_TEXT_NOTYETREWARD");
  mission.state = claimed;
  mission.dice = nobody;
  addExperience(request, content.number(RewardBoardTemplate_::Exp, mission.row));
  giveAndShow(request, content.goodsIn(RewardBoardTemplate_::Reward_Type, mission.row));
  write(request, slots, std::move(missions));
}

const NewDay day(newMissions);
const Answers answers{{Totalpacket_type::missionInfo, missionInfo},
                      {Totalpacket_type::missionReward, [](Request& request) { claim(request, today); }},
                      {Totalpacket_type::remainMissionReward, [](Request& request) { claim(request, earlier); }}};

}  // namespace
}  // namespace server
