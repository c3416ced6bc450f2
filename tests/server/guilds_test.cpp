// Guilds: founding, joining, leading and leaving.
#include "rooms.h"

#include "engine/date.h"
#include "engine/format.h"
#include "server/chat.h"
#include "server/guilds.h"

using server::Account, server::Number, server::Text;
using std::string;

namespace {

struct Guilds : Rooms {
  void SetUp() override {
    for (Player* player : {a.get(), b.get()}) {
      change(*player, [&](Account& account) {
        account[Text::nickname] = player->id == "A" ? "Mira" : "별빛";
        account[Number::crystal] = 1000;
        account[Number::trophy] = player->id == "A" ? 500 : 100;
      });
    }
  }
  Account account(Player& player) { return world->accounts.load(player.id).value(); }
  void change(Player& player, const std::function<void(Account&)>& how) {
    Account changed = account(player);
    how(changed);
    world->accounts.save(changed);
  }
  // Returns the records about guilds as "key,data", and refusals as the key of their text.
  static std::vector<string> guildRecords(const string& answer) {
    std::vector<string> records;
    for (const auto record : split(std::string_view(answer).substr(answer.find('|') + 1), '$'))
      if (const auto fields = split(record, ','); fields.size() > 2 && (fields[0] == "184" || fields[0] == "204"))
        records.push_back(string(fields[1]) + (fields[2].empty() ? "" : "," + string(fields[2])));
    return records;
  }
  std::vector<string> ask(Player& player, const string& data) { return guildRecords(player.post(13, data)); }
  int64_t guildOf(Player& player) { return account(player)[Number::guildindex]; }
  static bool hasRecord(const std::vector<string>& records, std::string_view beginning) {
    return std::ranges::any_of(records, [&](const string& record) { return record.starts_with(beginning); });
  }
  static constexpr const char* createGuild = "createguild,Night Owls#We play late#1#50,,";
};

TEST_F(Guilds, ANewServerHasTownsfolkGuilds) {
  const auto list = ask(*a, "GetGuildInfo,,,");
  ASSERT_GE(list.size(), 5u);
  EXPECT_EQ(list.front(), "1");
  EXPECT_EQ(list.back(), "3");
  EXPECT_TRUE(list[1].starts_with("2,4#")) << list[1] << ": the newest guild must come first";
  EXPECT_TRUE(hasRecord(ask(*a, "GetGuildInfo,lampl,,"), "2,1#Lamplighters#")) << "the search must ignore case";
  EXPECT_TRUE(hasRecord(ask(*a, "GetGuildInfo,1,1,"), "6,ai"));
  ask(*a, "joinGuild,1,,");
  EXPECT_EQ(guildOf(*a), 1) << "must join at once, as this guild accepts everybody";
  ask(*b, "joinGuild,3,,");
  EXPECT_EQ(guildOf(*b), 0);
  EXPECT_EQ(account(*b)[Number::waitingguildindex], 3);
  EXPECT_TRUE(hasRecord(ask(*b, "GetGuildInfo,,,"), "4,3#")) << "the guild's master must have accepted the player";
}

TEST_F(Guilds, ADroppedApplicantCanApplyAgain) {
  ask(*a, "GetGuildInfo,,,");
  ask(*b, "joinGuild,3,,");
  auto guild = server::loadGuild(*world, 3).value();
  for (int stranger = 0; stranger < 49; ++stranger) guild.applicants.push_back("stranger" + std::to_string(stranger));
  server::saveGuild(*world, guild);
  EXPECT_EQ(account(*b)[Number::waitingguildindex], 3);
  ask(*a, "joinGuild,3,,");
  EXPECT_EQ(account(*b)[Number::waitingguildindex], 0);
  EXPECT_NE(b->post(22, "0").find("SVR_TEXT_GUILDDECLINED"), string::npos);
}

TEST_F(Guilds, TellsWhyJoiningFailed) {
  ask(*a, "createguild,Night Owls#We play late#0#500,,");
  ask(*b, "joinGuild,3,,");
  EXPECT_EQ(ask(*b, "joinGuild,5,,"), std::vector<string>{"SVR_TEXT_GUILDTROPHIES"});
  auto guild = server::loadGuild(*world, 5).value();
  guild[server::ST_Guild::needtrophy] = "0";
  guild[server::ST_Guild::guildmembermax] = "1";
  server::saveGuild(*world, guild);
  EXPECT_EQ(ask(*b, "joinGuild,5,,"), std::vector<string>{"SVR_TEXT_GUILDFULL"});
  EXPECT_EQ(server::loadGuild(*world, 3)->applicants, std::vector<string>{"B"}) << "the other guild's request must stay";
}

TEST_F(Guilds, TheMasterAcceptsAndRemovesMembers) {
  EXPECT_EQ(ask(*a, "createguild, #about#0#0,,"), std::vector<string>{"PB_TEXT_CANTCREATEGUILD"});
  EXPECT_TRUE(hasRecord(ask(*a, createGuild), "4,5#Night Owls#1#"));
  EXPECT_EQ(account(*a)[Number::crystal], 700);
  EXPECT_EQ(ask(*b, createGuild), std::vector<string>{"SVR_TEXT_GUILDNAMETAKEN"});
  EXPECT_EQ(ask(*b, "createguild,Night Owls #about#0#0,,"), std::vector<string>{"SVR_TEXT_GUILDNAMETAKEN"});
  EXPECT_EQ(ask(*b, "getmyguildinfo,2,,").back(), "SVR_TEXT_NOTINGUILD");
  const string asked = b->post(13, "joinGuild,5,,");
  EXPECT_EQ(guildRecords(asked), std::vector<string>{"SVR_TEXT_GUILDASKED"});
  EXPECT_NE(asked.find("230,11,A$"), string::npos) << "A's game must be told to look for news";
  EXPECT_NE(a->post(22, "0").find(",23,1,3$"), string::npos) << "two computer players must have asked, too";
  EXPECT_TRUE(hasRecord(ask(*a, "getmyguildinfo,2,,"), "6,B#별빛#100#"));
  ask(*a, "agreeJoinGuild,B,1,");
  EXPECT_EQ(guildOf(*b), 5);
  EXPECT_NE(b->post(22, "0").find("SVR_TEXT_GUILDWELCOME#Night Owls"), string::npos);
  EXPECT_EQ(b->post(22, "0").find("SVR_TEXT_GUILDWELCOME"), string::npos) << "must be shown only once";
  EXPECT_EQ(b->send("100,-500|1", server::Channel::chat), "0*100,,-500$101,-500,clearList$101,-500,clear$101,-500,$");

  EXPECT_EQ(ask(*b, "SetguildmembersData,5,A,"), std::vector<string>{"SVR_TEXT_GUILDRIGHTS"});
  EXPECT_EQ(ask(*b, "changeGuildInfo,Day Owls,2,"), std::vector<string>{"SVR_TEXT_GUILDRIGHTS"});
  ask(*a, "SetguildmembersData,3,B,");
  for (const char* forMaster :
       {"SetguildmembersData,3,A,", "SetguildmembersData,4,B,", "SetguildmembersData,5,A,", "changeGuildInfo,Day Owls,2,"})
    EXPECT_EQ(ask(*b, forMaster), std::vector<string>{"SVR_TEXT_GUILDRIGHTS"})
        << "a deputy must not be allowed: " << forMaster;
  ask(*a, "SetguildmembersData,4,B,");
  ask(*b, "SetguildmembersData,4,A,");
  ask(*a, "changeGuildInfo,Day Owls,2,");
  const int64_t diamonds = account(*a)[Number::crystal];
  ask(*a, "changeGuildInfo,5,4,");
  EXPECT_EQ(account(*a)[Number::crystal], diamonds - 100) << "a new emblem must cost diamonds";
  ask(*a, "changeGuildInfo,5,3,");
  EXPECT_TRUE(hasRecord(ask(*a, "getmyguildinfo,1,,"), "5,5#Day Owls#1#"));
  EXPECT_NE(a->post(13, "SetguildmembersData,5,B,").find("230,11,B$"), string::npos)
      << "B's game must be told to look for news";
  const string news = b->post(22, "0");
  EXPECT_NE(news.find("$0,38,0$"), string::npos);
  EXPECT_NE(news.find("SVR_TEXT_GUILDREMOVED#Day Owls"), string::npos);
  EXPECT_EQ(b->send("101,-500|0#1#B#100#hello#2026-01-01 12:00:00", server::Channel::chat), "")
      << "a removed member must not be able to write in the guild's chat room";

  ask(*a, "changeGuildInfo,about#2#0,1,");
  ask(*b, "joinGuild,5,,");
  ask(*a, "agreeJoinGuild,B,1,");
  ask(*a, "SetguildmembersData,1,,");
  const string own = b->post(13, "getmyguildinfo,1,,");
  EXPECT_TRUE(hasRecord(guildRecords(own), "6,B#별빛#100#1#1970-01-01 00:16:40#1"))
      << "the last member must become the master";
  EXPECT_NE(own.find("SVR_TEXT_GUILDLED#Day Owls"), string::npos) << "and must be told so";
  ask(*a, "joinGuild,5,,");
  ask(*b, "SetguildmembersData,1,,");
  EXPECT_EQ(ask(*b, "GetGuildInfo,5,1,"), std::vector<string>{"SVR_TEXT_NOGUILD"});
  EXPECT_NE(a->post(22, "0").find("SVR_TEXT_GUILDDECLINED#Day Owls"), string::npos) << "the request must end with the guild";
}

TEST_F(Guilds, ReplacesAnAbsentMaster) {
  const auto master = [&] { return server::loadGuild(*world, 5).value()[server::ST_Guild::guildmasterid]; };
  const auto openGame = [&](Player& player) {
    const string news = player.post(22, "0");
    return news + player.post(13, "GetGuildInfo,,,");
  };
  const auto visitDaily = [&](Player& player, int days) {
    string last;
    for (int day = 0; day < days; ++day) time += dayMs, last = openGame(player);
    return last;
  };
  const auto join = [&](Player& player) { return ask(player, "joinGuild,5,,"); };
  const auto leave = [&](Player& player) { return ask(player, "SetguildmembersData,1,,"); };
  ask(*a, "createguild,Night Owls#We play late#0#0,,");
  ask(*b, "createguild,Day Owls#We play early#0#0,,");
  const string neighbour = server::loadGuild(*world, 5)->applicants[0];
  ask(*a, "agreeJoinGuild," + neighbour + ",1,");
  EXPECT_TRUE(hasRecord(ask(*b, "agreeJoinGuild," + neighbour + ",1,"), "SVR_TEXT_GUILDTOOLATE"));
  leave(*b);
  join(*b);
  leave(*a);
  EXPECT_EQ(master(), "B") << "a player must come before the computer player who joined first";
  join(*a);
  visitDaily(*a, 29);
  time += 1000;
  openGame(*b);
  visitDaily(*a, 29);
  EXPECT_EQ(master(), "B") << "a master who is away for 29 days, twice, must stay";
  EXPECT_NE(visitDaily(*a, 1).find("SVR_TEXT_GUILDLED#Night Owls"), string::npos);
  EXPECT_EQ(master(), "A");
  EXPECT_NE(openGame(*b).find("SVR_TEXT_GUILDPASSED#Night Owls"), string::npos) << "the former master must be told";
  EXPECT_EQ(master(), "A");

  time += 60 * dayMs;
  visitDaily(*b, 23);
  EXPECT_EQ(master(), "A") << "days on which the server was off must not count";
  visitDaily(*b, 1);
  EXPECT_EQ(master(), "B") << "must replace a master who has been away for long enough";

  leave(*a);
  time += 7 * dayMs;
  join(*a);
  visitDaily(*a, 29);
  EXPECT_EQ(master(), "B") << "a new member must not become the master at once";
  visitDaily(*a, 2);
  EXPECT_EQ(master(), "A");
  auto guild = server::loadGuild(*world, 5).value();
  guild[server::ST_Guild::guildmasterid] = neighbour;
  guild.members.emplace_back("somebody whose account is lost");
  server::saveGuild(*world, guild);
  openGame(*b);
  EXPECT_EQ(master(), "B") << "a player must replace a computer player as master";
  guild = server::loadGuild(*world, 5).value();
  EXPECT_EQ(guild.members.size(), 3u);

  Account oldest = account(*b);
  oldest.id = "C";
  oldest[Text::lastconnecttime] = formatDate(time - 21 * dayMs);
  world->accounts.save(oldest);
  guild.members.insert(guild.members.begin(), "C");
  server::saveGuild(*world, guild);
  leave(*b);
  EXPECT_EQ(master(), "A") << "an active member must come first";
  time += 60 * dayMs;
  leave(*a);
  EXPECT_EQ(master(), "C") << "an absent player must come before computer players and lost accounts";
}

TEST_F(Guilds, ANewMemberReplacesADeletedMaster) {
  ask(*a, "createguild,Night Owls#We play late#0#0,,");
  auto guild = server::loadGuild(*world, 5).value();
  guild[server::ST_Guild::guildmasterid] = "a player whose data was deleted";
  server::saveGuild(*world, guild);
  ask(*a, "GetGuildInfo,,,");
  EXPECT_EQ(server::loadGuild(*world, 5).value()[server::ST_Guild::guildmasterid], "A");
}

// On each change, the games of the other members ask for news. These requests are limited.
TEST_F(Guilds, LimitsNewsAboutJoiningAndLeaving) {
  ask(*a, "createguild,Night Owls#We play late#0#0,,");
  a->send("109," + server::guildRoom(5), server::Channel::chat);
  for (int i = 0; i < 20; ++i) {
    ask(*b, "joinGuild,5,,");
    ask(*b, "SetguildmembersData,1,,");
  }
  for (const char* news : {"0*111,,Lobby$", "0*111,,Lobby$", ""}) {
    EXPECT_EQ(a->receive(), news) << "the last change must not get lost";
    wait(2.1);
  }
}

TEST_F(Guilds, ANewGuildDoesNotGetTheChatOfAnOldOne) {
  ask(*a, "createguild,Night^^Owls#We play late ^^#0#0,,");
  EXPECT_EQ(guildOf(*a), 5) << "must accept a name that contains separators of the protocol";
  a->send("101,-500|0#1#Mira#100#our secret#2026-01-01 12:00:00", server::Channel::chat);
  ask(*a, "SetguildmembersData,1,,");
  ask(*b, createGuild);
  EXPECT_EQ(guildOf(*b), 6);
  EXPECT_FALSE(world->chat.rooms.contains("-500"));
}

TEST_F(Guilds, AttendancePaysOncePerDay) {
  ask(*a, createGuild);
  const auto first = ask(*a, "SetguildmembersData,2,,");
  EXPECT_TRUE(hasRecord(first, "8,GetAttention"));
  EXPECT_NE(first.back().find("#0#10#0#"), string::npos) << "must add ten points: " << first.back();
  EXPECT_EQ(account(*a)[Number::crystal], 720);
  EXPECT_EQ(ask(*a, "SetguildmembersData,2,,"), std::vector<string>{"SVR_TEXT_ALREADYREWARD"});
  time += dayMs;
  ask(*a, "SetguildmembersData,2,,");
  const auto own = ask(*a, "getmyguildinfo,1,,");
  EXPECT_TRUE(hasRecord(own, "5,5#Night Owls#2#0#21#1#")) << "20 points must lead to level 2: " << own[0];
  EXPECT_EQ(ask(*a, "buyGuildStore,2,,"), std::vector<string>{"SVR_TEXT_CANTBUY"})
      << "must refuse an item that needs level 3";
  const int64_t gold = account(*a)[Number::money];
  ask(*a, "buyGuildStore,1,,");
  EXPECT_EQ(account(*a)[Number::money], gold + 10);
  EXPECT_EQ(ask(*a, "buyGuildStore,1,,"), std::vector<string>{"SVR_TEXT_LACKGUILDPOINTS"});
}

TEST_F(Guilds, MembersPurchasesUnlockGifts) {
  ask(*a, createGuild);  // founding a guild costs diamonds, which counts as shopping
  EXPECT_TRUE(a->post(13, "GuildCharge,,,").starts_with("13,True,98,0,Mira#"));
  EXPECT_EQ(ask(*a, "GuildChargeReward,2,,"), std::vector<string>{"SVR_TEXT_NOTYETREWARD"});
  const int64_t gold = account(*a)[Number::money];
  ask(*a, "GuildChargeReward,1,,");
  EXPECT_EQ(account(*a)[Number::money], gold + 3000);
  EXPECT_EQ(ask(*a, "GuildChargeReward,1,,"), std::vector<string>{"SVR_TEXT_ALREADYREWARD"});
  time += dayMs;
  ask(*a, "GuildChargeReward,1,,");
  EXPECT_EQ(account(*a)[Number::money], gold + 6000) << "must pay the next morning for the day before";
  time += dayMs;
  EXPECT_EQ(ask(*a, "GuildChargeReward,1,,"), std::vector<string>{"SVR_TEXT_NOTYETREWARD"});
}

}  // namespace
