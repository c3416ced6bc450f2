// Premium emoticons, and the present at the start of a new season.
#include "engine/format.h"
#include "server/goods.h"

namespace server {
namespace {

void buyPremiumEmoticon(Request& request) {
  const Content& content = request.world.content;
  const int row = request.number(0, 1, content.rows(Table::StoreTemplate));
  if (content.cell(StoreTemplate_::prefebs, row) != "Emozi") throw std::runtime_error("no emoticons are sold there");
  if (request.account[Number::isPremiumEmoticon] > 0) refuse("SVR_TEXT_ALREADYBUY");
  pay(request, StoreTemplate_::pricetype, row);
  request.react(ReactionType::buystore, give(request, {goodsType::primeumEmoticon, 1}));
  request.show(BT_::UpdateStore);
}

int64_t seasonOf(const Account& account) { return readInt(item(account[Text::UserSeasonData], 0)).value_or(0); }

// Returns the diamonds for a new season, or 0. Only players who have seen an earlier season get them.
int64_t presentFor(Request& request) {
  Account& account = request.account;
  const std::string season = std::to_string(seasonOf(account));
  std::string& first = account.notes["firstSeason"];
  if (first.empty()) first = season;
  if (first == season || std::ranges::count(split(account[Text::RoyalPassSeasonNoticeReward], '#'), season) > 0) return 0;
  return request.world.content.number(Tunable::RoyalPassSeasonNoticeReward, 1);
}

// Sends the last season as number#start#end#present.
void GetRoyalPassSeasonData(Request& request) {
  const int64_t present = presentFor(request);
  if (present < 1) return request.reply(0);
  request.reply(formatText("{0}#0#0#{1}", seasonOf(request.account) - 1, present));
}

void GetRoyalPassSeasonReward(Request& request) {
  const int64_t present = presentFor(request);
  if (present < 1) refuse("PB_TEXT_ALREADYGET");
  addItem(request.account[Text::RoyalPassSeasonNoticeReward], '#', std::to_string(seasonOf(request.account)));
  request.react(ReactionType::buystore, give(request, {goodsType::dia, present}));
}

const Answers answers{{Totalpacket_type::buyPremiumEmoticon, buyPremiumEmoticon},
                      {Totalpacket_type::GetRoyalPassSeasonData, GetRoyalPassSeasonData},
                      {Totalpacket_type::GetRoyalPassSeasonReward, GetRoyalPassSeasonReward}};

}  // namespace
}  // namespace server
