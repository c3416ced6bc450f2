// The capsule machine: the price of a pull and its prizes. All players see the great ones in the news.
#include "server/capsules.h"
#include "engine/date.h"
#include "engine/format.h"
#include "server/goods.h"

namespace server {
namespace {

constexpr const char* news = "capsules";

int currentMachine(const Request& request) {
  const Content& content = request.world.content;
  return content.rowWhere(Table::CapsuleGacha, [&](int row) {
    const auto start = readDate(content.cell(CapsuleGacha_::startdate, row)),
               end = readDate(content.cell(CapsuleGacha_::enddate, row));
    return start && end && *start <= request.now && request.now < midnightAfter(*end);
  });
}

// Draws one of the four grades. Their chances are in hundredths of a percent.
int drawGrade(Request& request, int machine) {
  int drawn = request.world.randomBelow(10000), grade = 0;
  for (const auto chance : split(request.world.content.cell(CapsuleGacha_::gradeprob, machine), '#')) {
    ++grade;
    if ((drawn -= parseInt(chance)) < 0) break;
  }
  return grade;
}

int drawPrize(Request& request, int machine) {
  const Content& content = request.world.content;
  const int grade = drawGrade(request, machine);
  return drawRow(request, CapsuleGachaItem_::Rate, [&](int row) {
    return content.number(CapsuleGachaItem_::GachaIndex, row) == machine &&
           content.number(CapsuleGachaItem_::Grade, row) == grade;
  });
}

// Converts a date to the game's unit: steps of 100 nanoseconds since the year 1.
int64_t ticks(int64_t date) { return (date + 62135596800000) * 10000; }

void addNews(Request& request, const std::string& prize) {
  constexpr size_t limit = 20;
  Row all = items(request.world.accounts.note(news));
  const int64_t last = all.empty() ? 0 : parseLong(item(all.back(), 0, '*'));  // each entry needs a time of its own
  all.push_back(std::to_string(std::max(ticks(request.now), last + 1)) + "*" + request.account[Text::nickname] + "*" +
                prize);
  if (all.size() > limit) all.erase(all.begin());
  request.world.accounts.setNote(news, join(all, '#'));
  ++request.world.capsulePrizes;
}

void processGacha(Request& request) {
  const Content& content = request.world.content;
  const int machine = currentMachine(request);
  if (!machine) refuse("PB_TEXT_END");
  const int kind = request.number(0, 1, 2);
  const Column amount = kind == 1 ? CapsuleGacha_::count1 : CapsuleGacha_::count2;
  int64_t& freePulls = request.account[Number::FreeGacha];
  const int64_t price = content.number(amount + 1, machine);
  if (kind == 1 && freePulls > 0) --freePulls;
  else if (request.hasPriceRisen(price)) return;
  else pay(request, goodsType::dia, price);

  std::vector<int> won(size_t(content.number(amount, machine)));
  for (int& row : won) row = drawPrize(request, machine);
  using enum CapsuleGachaItem_;
  const auto grade = [&](int row) { return content.number(Grade, row); };
  std::ranges::stable_sort(won, {}, grade);  // the best capsule comes last
  std::string list, grades;
  for (const int row : won) {
    const auto number = [&](CapsuleGachaItem_ column) { return content.number(column, row); };
    const std::string prize = formatText("{0}*{1}*{2}", number(RewardType), number(RewardValue), number(RewardCount));
    give(request, {goodsType(number(RewardType)), number(RewardValue), number(RewardCount)});
    addItem(list, '&', std::string(content.cell(Special, row)) + "*" + prize);
    addItem(grades, '*', content.cell(Grade, row));
    if (grade(row) > 2) addNews(request, prize);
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
  request.world.sessions[request.account.id].seenCapsulePrizes = request.world.capsulePrizes;
  const std::string all = request.world.accounts.note(news);
  if (!all.empty()) request.show(BT_::UpdateGachaInfoData, all);
}

void showNewCapsuleNews(Request& request) {
  if (request.world.sessions[request.account.id].seenCapsulePrizes < request.world.capsulePrizes) showCapsuleNews(request);
}

}  // namespace server
