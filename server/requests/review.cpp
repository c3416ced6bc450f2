// Asks players who win a lot to rate the game, at most once a week, and thanks those who do.
#include "server/review.h"

#include "server/calendar.h"
#include "server/goods.h"
#include "server/post.h"

namespace server {
namespace {

constexpr const char* asked = "asked for a review";  // a note: the week in which the player was asked, or `agreed`
constexpr const char* agreed = "agreed";

int64_t maxTimes(const Content& content) { return content.number(Tunable::ReviewEvent, 2); }

wire::Goods thanks(const Content& content) { return {goodsType::dia, content.number(Tunable::ReviewEvent, 1)}; }

void AttendReviewEvent(Request& request) {
  enum Answer { later, yes, never, thanked };
  int64_t& times = request.account[Number::UserReviewCount];
  std::string& state = request.account.notes[asked];
  switch (Answer(request.number(0, later, thanked))) {
    case later: ++times; break;
    case never: times = maxTimes(request.world.content); break;
    case yes:
      if (state.empty() || times >= maxTimes(request.world.content)) refuse("SVR_TEXT_ALREADYREWARD");
      times = maxTimes(request.world.content);
      state = agreed;
      request.react(ReactionType::ReviewPopup, "1");
      break;
    case thanked:
      if (state != agreed) return;  // the thanks have come by post meanwhile
      state.clear();
      giveAndShow(request, thanks(request.world.content));
  }
}

// Sends the thanks by post if the game was closed while the store's page was open.
void sendLateThanks(Request& request) {
  if (request.account.note(asked) != agreed) return;
  request.account.notes[asked].clear();
  sendLetter(request, {thanks(request.world.content), "UI_ReviewPopup_Final_Title", "UI_ReviewPopup_Final_Desc"});
}

const NewDay day(sendLateThanks);
const Answers answers{{Totalpacket_type::AttendReviewEvent, AttendReviewEvent}};

}  // namespace

void askForReview(Request& request) {
  const std::string week = std::to_string(periodOf(Every::week, request.now).number);
  std::string& state = request.account.notes[asked];
  if (request.account[Number::UserReviewCount] >= maxTimes(request.world.content) || state == week) return;
  state = week;
  request.react(ReactionType::ReviewPopup, "0");
}

}  // namespace server
