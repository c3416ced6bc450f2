// Founding a guild, and what its master can change.
#include "engine/format.h"
#include "guild.h"
#include "server/goods.h"
#include "server/townsfolk.h"
#include "wire/text.h"

namespace server {
namespace {

using std::to_string;

// Games remove special characters before sending.
std::string checkedText(const Content& content, std::string_view text, size_t maxSize) {
  const bool special = wire::plain(text) != text || std::ranges::any_of(text, [](char c) { return uint8_t(c) < ' '; });
  if (text.size() > maxSize || special) throw std::runtime_error("an invalid text for a guild");
  if (content.forbids(text)) refuse("PB_TEXT_UNFITWORD");
  return std::string(text);
}

std::string checkedName(World& world, std::string_view written) {
  constexpr size_t maxSize = 48;
  const std::string_view name = trim(written);  // keyboards add a space after a completed word
  if (wire::isBlank(name)) refuse("PB_TEXT_CANTCREATEGUILD");
  if (isGuildName(world, std::string(name))) refuse("SVR_TEXT_GUILDNAMETAKEN");
  return checkedText(world.content, name, maxSize);
}

void setTerms(const Content& content, Guild& guild, std::string_view about, std::string_view type,
              std::string_view trophies) {
  constexpr size_t maxSize = 300;
  constexpr int maxTrophies = 40000;
  const int kind = parseInt(type), needed = trophies.empty() ? 0 : parseInt(trophies);
  if (kind < 0 || kind > 2 || needed < 0 || needed > maxTrophies) throw std::runtime_error("invalid terms for a guild");
  guild[ST_Guild::title] = checkedText(content, about, maxSize);
  guild[ST_Guild::jointype] = to_string(kind);
  guild[ST_Guild::needtrophy] = to_string(needed);
}

void payFor(Request& request, Tunable row) {
  const Content& content = request.world.content;
  pay(request, content.goodsIn(row, 1));
}

// Returns two townsfolk without a guild who have enough trophies. They apply to a new guild.
Players townsfolkApplicants(World& world, int64_t trophies) {
  Players players;
  for (int number = townsfolkCount; number-- > 0 && players.size() < 2;)
    if (const auto account = world.accounts.load(townsperson(number));
        account && (*account)[Number::guildindex] < 1 && (*account)[Number::trophy] >= trophies)
      players.push_back(account->id);
  return players;
}

void createguild(Request& request) {
  const auto fields = split(request.text(0), '#');
  if (loadGuild(request.world, request.account[Number::guildindex])) refuse("SVR_TEXT_INGUILD");
  Guild guild = newGuild(request.world, checkedName(request.world, fields.at(0)), request.account);
  setTerms(request.world.content, guild, fields.at(1), fields.at(2), fields.at(3));
  payFor(request, Tunable::createGuild);
  withdraw(request);
  guild.members.clear();
  enter(request, guild, request.account);
  guild.applicants = townsfolkApplicants(request.world, guild.number(ST_Guild::needtrophy));
  saveGuild(request.world, guild);
  showMap(request, guild);
}

void changeGuildInfo(Request& request) {
  using enum wire::GuildChange;
  Guild guild = ledGuild(request, true);
  const std::string value(request.text(0));
  std::string& owned = guild[ST_Guild::guild_Haveemblem];
  const auto owns = [&] { return std::ranges::count(split(owned, '&'), value) > 0; };
  switch (wire::GuildChange(request.number(1, int(terms), int(newEmblem)))) {
    case terms: {
      const auto fields = split(value, '#');
      setTerms(request.world.content, guild, fields.at(0), fields.at(1), fields.at(2));
      request.show(BT_::SimpleTextMessage, "SVR_TEXT_GUILDSAVED");
      break;
    }
    case name:
      guild[ST_Guild::name] = checkedName(request.world, value);
      payFor(request, Tunable::changeGuildName);
      break;
    case emblem:
      if (!owns()) throw std::runtime_error("the guild doesn't have this emblem");
      guild[ST_Guild::guild_emblem] = value;
      break;
    case newEmblem: {
      const Content& content = request.world.content;
      const int row = request.number(0, 1, content.rows(Table::guildemblem));
      if (owns()) refuse("SVR_TEXT_ALREADYBUY");
      pay(request, guildemblem_::pricetype, row);
      owned += "&" + to_string(row);
    }
  }
  saveGuild(request.world, guild);
  show(request, GuildNews::changed, guild.text());
  show(request, GuildNews::settings);
}

const Answers answers{{Totalpacket_type::createguild, createguild}, {Totalpacket_type::changeGuildInfo, changeGuildInfo}};

}  // namespace
}  // namespace server
