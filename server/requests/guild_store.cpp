// What members gain: attendance rewards, the guild store and gifts for purchases.
#include "engine/date.h"
#include "engine/format.h"
#include "guild.h"
#include "server/goods.h"

namespace server {
namespace {

using std::to_string;

constexpr const char *points = "guildPoints", *visited = "guildVisit";  // an account's notes

int64_t pointsOf(const Account& account) { return readLong(account.note(points)).value_or(0); }

void gain(Request& request, Guild& guild, goodsType type, int64_t amount) {
  if (type == goodsType::guildExp) return gainExperience(request.world.content, guild, amount);
  if (type == goodsType::guildmypoint)
    return void(request.account.notes[points] = to_string(pointsOf(request.account) + amount));
  give(request, {type, amount});
}

void buyGuildStore(Request& request) {
  const Guild guild = ownGuild(request);
  const Content& content = request.world.content;
  const int row = request.number(0, 1, content.rows(Table::guildstore));
  if (guild.number(ST_Guild::level) < content.number(guildstore_::LimitGuildLevel, row)) refuse("SVR_TEXT_CANTBUY");
  countPurchase(request.account[Text::binary_GuildStore], size_t(row), content.number(guildstore_::MaxCount, row));
  const int64_t price = content.number(guildstore_::pricevalue, row), owned = pointsOf(request.account);
  if (owned < price) refuse("SVR_TEXT_LACKGUILDPOINTS");
  request.account.notes[points] = to_string(owned - price);
  giveAndShow(request, content.goodsIn(guildstore_::rewardtype, row));
  showOwnRecord(request);
  show(request, GuildNews::store);
}

void GuildCharge(Request& request) {
  const Guild guild = ownGuild(request);
  std::string names;
  for (const std::string& shopper : guild.shoppers) names += shopper + "#";
  show(request, GuildNews::changed, guild.text());
  request.reply("0", names);
}

void GuildChargeReward(Request& request) {
  const Guild guild = ownGuild(request);
  const Content& content = request.world.content;
  const int row = request.number(0, 1, content.rows(Table::GuildChargeTemplate));
  const auto place = size_t(content.number(GuildChargeTemplate_::dailyindex, row));
  std::string& claimed = request.account[Text::GuildCharge];
  if (item(claimed, place) == "1") refuse("SVR_TEXT_ALREADYREWARD");
  if (guild.number(ST_Guild::guildcharge) < content.number(GuildChargeTemplate_::needCount, row))
    refuse("SVR_TEXT_NOTYETREWARD");
  setItem(claimed, place, "1");
  request.react(ReactionType::buystore, giveAll(request, content.goodsIn(GuildChargeTemplate_::rt1, row, 5)));
}

void newGifts(Request& request) {
  std::string& claimed = request.account[Text::GuildCharge];
  std::ranges::replace(claimed, '1', '0');
  request.account.notes.erase(visited);
}

const NewDay day(newGifts);
const Answers answers{{Totalpacket_type::buyGuildStore, buyGuildStore},
                      {Totalpacket_type::GuildCharge, GuildCharge},
                      {Totalpacket_type::GuildChargeReward, GuildChargeReward}};

}  // namespace

void showOwnRecord(Request& request) {
  Row record(size_t(wire::ST_Guildmember::max), "0");
  record[wire::ST_Guildmember::id] = request.account.id;
  record[wire::ST_Guildmember::guildindex] = to_string(request.account[Number::guildindex]);
  record[wire::ST_Guildmember::joindatetime] = request.account.note(joinedOn);
  record[wire::ST_Guildmember::myguildpoint] = to_string(pointsOf(request.account));
  show(request, GuildNews::ownRecord, join(record, '#'));
}

bool hasAttended(const Request& request) {  // also true if the date was ahead then
  return readLong(request.account.note(visited)) >= request.now / dayMs;
}

void attend(Request& request) {
  Guild guild = ownGuild(request);
  if (hasAttended(request)) refuse("SVR_TEXT_ALREADYREWARD");
  request.account.notes[visited] = to_string(request.now / dayMs);
  for (const int value : {1, 2, 3}) {
    const auto goods = split(request.world.content.cell(Tunable::guildAttendance, value), '#');
    if (goods.size() > 1) gain(request, guild, goodsType(parseInt(goods[0])), parseLong(goods[1]));
  }
  updateFromMembers(request.world, guild);
  saveGuild(request.world, guild);
  show(request, GuildNews::attendance, "GetAttention");
  show(request, GuildNews::changed, guild.text());
  showOwnRecord(request);
}

}  // namespace server
