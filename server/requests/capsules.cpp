// The capsule machine: what a pull costs and brings. Others hear of great prizes.
#include "server/capsules.h"
#include "engine/date.h"
#include "engine/format.h"
#include "server/goods.h"

namespace server {
namespace {

constexpr const char *machines = "CapsuleGacha", *prizes = "CapsuleGachaItem", *news = "capsules";

int currentMachine(const Request& request) {
  const Content& content = request.world.content;
  return content.rowWhere(machines, [&](int row) {
    const auto start = readDate(content.cell(machines, row, "startdate")),
               end = readDate(content.cell(machines, row, "enddate"));
    return start && end && *start <= request.now && request.now < *end + dayMs;
  });
}

// The chances of the four grades are parts of 10000.
int drawGrade(Request& request, int machine) {
  int drawn = request.world.draw(10000), grade = 0;
  for (const auto chance : split(request.world.content.cell(machines, machine, "gradeprob"), '#')) {
    ++grade;
    if ((drawn -= parseInt(chance)) < 0) break;
  }
  return grade;
}

int drawPrize(Request& request, int machine) {
  const Content& content = request.world.content;
  const int grade = drawGrade(request, machine);
  return drawRow(request, prizes, "Rate", [&](int row) {
    return content.number(prizes, row, "GachaIndex") == machine && content.number(prizes, row, "Grade") == grade;
  });
}

// The game counts in steps of 100 nanoseconds from the year 1 on.
int64_t ticks(int64_t date) { return (date + 62135596800000) * 10000; }

void tell(Request& request, const std::string& prize) {
  constexpr size_t most = 20;
  const std::string before = request.world.accounts.note(news);
  std::vector<std::string> all;
  if (!before.empty())
    for (const auto notice : split(before, '#')) all.emplace_back(notice);
  const int64_t last = all.empty() ? 0 : parseLong(item(all.back(), 0, '*'));  // no two happen at the same time
  all.push_back(std::to_string(std::max(ticks(request.now), last + 1)) + "*" + request.account[Text::nickname] + "*" +
                prize);
  if (all.size() > most) all.erase(all.begin());
  request.world.accounts.setNote(news, join(all, '#'));
  ++request.world.capsulePrizes;
}

void processGacha(Request& request) {
  const Content& content = request.world.content;
  const int machine = currentMachine(request);
  if (!machine) refuse("PB_TEXT_END");
  const std::string kind = std::to_string(request.number(0, 1, 2));
  int64_t& freePulls = request.account[Number::FreeGacha];
  const int64_t price = content.number(machines, machine, "countvalue" + kind);
  if (kind == "1" && freePulls > 0) --freePulls;
  else if (request.sawLess(price)) return;
  else pay(request, goodsType::dia, price);

  std::vector<int> won(size_t(content.number(machines, machine, "count" + kind)));
  for (int& row : won) row = drawPrize(request, machine);
  const auto grade = [&](int row) { return content.number(prizes, row, "Grade"); };
  std::ranges::stable_sort(won, {}, grade);  // the best capsule comes last
  std::string list, grades;
  for (const int row : won) {
    const auto number = [&](const char* column) { return content.number(prizes, row, column); };
    const std::string prize = formatText("{0}*{1}*{2}", number("RewardType"), number("RewardValue"), number("RewardCount"));
    give(request, {goodsType(number("RewardType")), number("RewardValue"), number("RewardCount")});
    addItem(list, '&', content.cell(prizes, row, "Special") + "*" + prize);
    addItem(grades, '*', content.cell(prizes, row, "Grade"));
    if (grade(row) > 2) tell(request, prize);
  }
  request.react(ReactionType::openGacha, list + "#" + grades + "#" + std::to_string(won.size()));
  request.show(BT_::UpdateGacha, "1");
  showCapsuleNews(request);
}

void giveFreePull(Request& request) {
  int64_t& pulls = request.account[Number::FreeGacha];
  if (currentMachine(request)) pulls = std::max<int64_t>(pulls, 1);
  request.show(BT_::UpdateGacha);
}

const NewDay day(giveFreePull);
const Answers answers{{Totalpacket_type::processGacha, processGacha}};

}  // namespace

void showCapsuleNews(Request& request) {
  request.world.sessions[request.account.id].capsulePrizes = request.world.capsulePrizes;
  const std::string all = request.world.accounts.note(news);
  if (!all.empty()) request.show(BT_::UpdateGachaInfoData, all);
}

void showFreshCapsuleNews(Request& request) {
  if (request.world.sessions[request.account.id].capsulePrizes < request.world.capsulePrizes) showCapsuleNews(request);
}

}  // namespace server
