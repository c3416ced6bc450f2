// Friends and chat rooms.
#include "engine/date.h"
#include "engine/format.h"
#include "rooms.h"
#include "tests/full_device.h"

using server::Channel;

namespace {

struct Society : Rooms {
  void SetUp() override {
    for (Player* player : {a.get(), b.get()}) {
      player->post(1, "0");
      auto account = world->accounts.load(player->id).value();
      account[server::Text::nickname] = player->id == "A" ? "Mira" : "별빛";
      account.notes.erase("friendRequests");  // removes the request of a computer player
      world->accounts.save(account);
      player->send("109,1|1", Channel::chat);
    }
  }
  void befriend() {
    a->post(13, "processSociety,2,B,");
    b->post(13, "processSociety,3,A,1");
  }
  static std::string body(const std::string& answer) { return answer.substr(answer.find('|') + 1); }
  static std::string roomOf(const std::string& answer) { return std::string(split(std::string_view(answer), ',').at(2)); }
  std::string openRoom() { return roomOf(a->send("31,1|", Channel::match)); }
};

}  // namespace

TEST_F(Society, FindsAndAddsFriends) {
  EXPECT_EQ(body(a->post(13, "processSociety,1,별빛,")), "230,4,B#1#별빛$");
  EXPECT_EQ(body(b->post(13, "processSociety,1,mira,")), "230,4,A#1#Mira$") << "the search must ignore case";
  for (const std::string nobody : {"nobody", ""})
    EXPECT_EQ(body(a->post(13, "processSociety,1," + nobody + ",")), "230,4,SVR_TEXT_NOPLAYER$");
  a->post(13, "processSociety,2,B,");
  a->post(13, "processSociety,2,B,");
  EXPECT_EQ(body(b->post(13, "processSociety,7,,")), "230,2,A#1#Mira$");
  EXPECT_TRUE(body(b->post(13, "processSociety,3,A,1")).starts_with("230,9,A$230,0,$230,1,A#1#Mira#"));
  EXPECT_EQ(body(a->post(13, "processSociety,9,,")), "230,10,,B$");
  EXPECT_TRUE(body(a->post(13, "processSociety,0,,")).starts_with("230,0,$230,1,B#1#별빛#"));
  EXPECT_TRUE(body(a->post(13, "processSociety,4,B,")).starts_with("230,9,B,del$"));
  EXPECT_TRUE(body(a->post(13, "processSociety,4,B,")).starts_with("230,0,$"))
      << "an answer without changes must not notify the other player";
  EXPECT_EQ(body(b->post(13, "processSociety,9,,")), "230,10,$");
  a->post(13, "processSociety,2,B,");
  const std::string agreed = body(b->post(13, "processSociety,2,A,"));
  EXPECT_TRUE(agreed.starts_with("230,9,A$230,0,$230,1,A#")) << "two mutual requests must make a friendship";
  EXPECT_NE(agreed.find("SVR_TEXT_FRIENDSNOW"), agreed.npos);
}

TEST_F(Society, KeepsTheNewestFriendRequests) {
  auto account = world->accounts.load("B").value();
  for (int stranger = 0; stranger < 50; ++stranger) addItem(account.notes["friendRequests"], '#', stranger);
  world->accounts.save(account);
  a->post(13, "processSociety,2,B,");
  const std::string asking = world->accounts.load("B")->note("friendRequests");
  EXPECT_TRUE(asking.starts_with("1#2#") && asking.ends_with("#49#A")) << asking;
}

TEST_F(Society, PassesNewsAndInvitationsOnlyBetweenFriends) {
  const std::string rest = "1@0&2@0#" + openRoom() + "#1", invitation = "A#Mira#1#" + rest, forged = "B#Lumi#7#" + rest;
  EXPECT_EQ(a->send("108,B|" + invitation, Channel::chat) + b->receive(), "")
      << "strangers must not be able to invite each other";
  EXPECT_EQ(a->send("111,B", Channel::chat) + a->send("114,B", Channel::chat) + b->receive(), "")
      << "without changes, the other player must receive nothing";
  befriend();
  for (const char* once : {"0*111,,Lobby$", ""}) {
    a->send("114,B", Channel::chat);
    EXPECT_EQ(b->receive(), once);
  }
  EXPECT_EQ(a->send("112,B|C", Channel::chat), "0*112,B,0$") << "C is a stranger, whose state must stay hidden";
  b->send("113,1", Channel::chat);
  EXPECT_EQ(a->receive(), "0*112,B,1$");
  a->send("108,B|" + forged, Channel::chat);
  EXPECT_EQ(b->receive(), "0*108,A," + invitation + "$");
  b->send("110,A", Channel::chat);
  EXPECT_EQ(a->receive(), "0*110,B,$");
  b->disconnect(Channel::chat);
  EXPECT_EQ(a->receive(), "0*112,B,-1$");
  EXPECT_EQ(a->send("107,B|A#0#1#Mira#105#hello#2026-01-01 12:00:00|Mira writes", Channel::chat),
            "0*107,B,A#0#1#Mira#105#hello#2026-01-01 12:00:00,Mira writes$");
  a->post(13, "processSociety,8,B,A#0#1#Mira#105#hello#2026-01-01 12:00:00");
  b->connect(Channel::chat);
  EXPECT_EQ(b->receive(), "0*106,A,A#0#1#Mira#105#hello#2026-01-01 12:00:00$");
  EXPECT_EQ(body(b->post(13, "processSociety,9,,")), "230,10,,A$");
  b->post(13, "processSociety,4,A,");
  EXPECT_EQ(a->send("107,B|A#0#1#Mira#105#still there?#2026-01-01 12:00:00", Channel::chat),
            "0*113,B,A#0#1#Mira#105#still there?#2026-01-01 12:00:00$ 0*111,,$")
      << "the game must reload its friends";
}

TEST_F(Society, RepeatsMessagesAfterAReconnect) {
  befriend();
  const std::string line = "A#0#1#Mira#105#hello#2026-01-01 12:00:00";
  const auto comeBack = [&] {
    b->connect(Channel::chat);
    return b->receive();
  };
  EXPECT_EQ(a->send("107,B|" + line, Channel::chat), "0*113,B," + line + "$");
  EXPECT_EQ(b->receive(), "0*106,A," + line + "$");
  a->send("107,B|" + line, Channel::chat);  // sends the line again, as if the answer had got lost
  b->receive();
  for (int times = 0; times < 2; ++times) EXPECT_EQ(comeBack(), "0*106,A," + line + "$");
  b->send("115,A`" + line, Channel::chat);
  EXPECT_EQ(comeBack(), "") << "a confirmed line must not be repeated";
  {
    const FullDevice full;
    a->send("107,B|" + line, Channel::chat);
  }
  EXPECT_EQ(b->receive(), "0*106,A," + line + "$") << "must be delivered even if it can't be stored";
  a->post(13, "103,8,B," + line);
  EXPECT_EQ(b->receive(), "0*106,A," + line + "$") << "must be delivered at once if the friend is back";
  b->send("115,A`" + line, Channel::chat);

  const std::string invites = "A#Mira#1#1@0#" + openRoom() + "#1", invitation = "0*108,A," + invites + "$";
  a->send("108,B|" + invites, Channel::chat);
  EXPECT_EQ(b->receive(), invitation);
  EXPECT_EQ(comeBack(), invitation);
  b->send("110,A", Channel::chat);
  EXPECT_EQ(comeBack(), "") << "a declined invitation must not be repeated";
  a->send("25,", Channel::match);
  a->send("108,B|" + invites, Channel::chat);
  EXPECT_EQ(b->receive() + comeBack(), "") << "an invitation to a closed room must not be delivered";
}

// Each whisper costs its receiver an answer, and answers are limited, too. An invitation covers the whole screen.
TEST_F(Society, LimitsWhispersAndInvitations) {
  befriend();
  const std::string invitation = "108,B|A#Mira#1#1@0#" + openRoom() + "#1";
  const auto countReceived = [&](int times, const std::function<void(int)>& sendOne) {
    b->receive();
    for (int i = 0; i < times; ++i) sendOne(i);
    const std::string all = b->receive();
    return std::ranges::count(all, '$');
  };
  const auto whisper = [&](int i) {
    const std::string line = formatText("A#0#1#Mira#105#{0}#2026-01-01 12:00:00", i);
    // The second request is for friends who are away.
    i % 2 ? void(a->send("107,B|" + line, Channel::chat)) : void(a->post(13, "103,8,B," + line));
  };
  const auto invite = [&](int) { a->send(invitation, Channel::chat); };
  EXPECT_EQ(countReceived(600, whisper), 30);
  EXPECT_EQ(countReceived(10, invite), 3);
  wait(10);
  EXPECT_EQ(countReceived(600, whisper), 10);
  EXPECT_EQ(countReceived(10, invite), 1);
  wait(21);
  const std::string rest = b->receive();
  EXPECT_EQ(std::ranges::count(rest, '$'), 30) << "the remaining lines must follow later";
  for (int i = 0; i < 20; ++i) a->send(formatText("101,1|0#1##100#{0}#2026-01-01 12:00:00", i), Channel::chat);
  EXPECT_EQ(world->chat.rooms["1"].lines.size(), 8u) << "a chat room must limit lines, too";
}

TEST_F(Society, ChatRoomStoresItsLines) {
  const std::string line = "0#9#Somebody else#100#hello#2026-01-01 12:00:00",
                    signedLine = "A#0#1#Mira#105#hello#2026-01-01 12:00:00";
  a->send("101,1|" + line + "||Mira : hello", Channel::chat);
  EXPECT_EQ(b->receive(), "0*101,1," + signedLine + "$101,1,$101,,LobbyChat,Mira : hello$");
  EXPECT_EQ(b->send("100,1|1", Channel::chat), "0*100,,1$101,1,clearList$101,1,clear$101,1," + signedLine + "$101,1,$");
  std::string together;
  for (const std::string shown : {"Somebody else : 1", "Elmira : 2", "Mira and Mira : 3", "Mira : 4&Elmira : 5"}) {
    const std::string said = shown.substr(shown.find(':') + 2);
    a->send("101,1|0#1#Mira#100#" + said + "#2026-01-01 12:00:00||" + shown, Channel::chat);
    together += "101,1,A#0#1#Mira#105#" + said + "#2026-01-01 12:00:00$";
  }
  a->send("101,1|" + line, Channel::chat);  // again, as a game does after a reconnect
  EXPECT_EQ(b->receive(), "") << "lines must be collected for a moment";
  wait(1);
  EXPECT_EQ(b->receive(), "0*" + together + "101,1,$") << "a line in another player's name must not reach lobbies";
  EXPECT_EQ(world->chat.lobby, "Mira : hello") << "players who come later must get this line";
  for (const char* unreadable :
       {"1#1##100#a&b", "1#1##100#999", "2#1##100#1*99", "3#1##100#-5", "7#1##100#hi", "x#1##100#hi"}) {
    a->send("101,1|" + std::string(unreadable) + "#2026-01-01 12:00:00#1#4321#0", Channel::chat);
    wait(1);
    EXPECT_EQ(b->receive(), "") << unreadable << " must be refused, as it would make games drop the lines after it";
  }
  EXPECT_EQ(b->send("100,-700|1", Channel::chat), "") << "must refuse players from outside the guild";
  const std::string room = openRoom(), offer = "2#1#Mira#105#1&2#2026-01-01 12:00:00#1#" + room;
  a->send("101,1|" + offer + "#0", Channel::chat);
  b->receive();
  a->send("104,1|" + room, Channel::chat);  // the battle is over
  EXPECT_EQ(b->receive(), "0*101,1,A#" + offer + "#1$101,1,$");
  a->send("32," + room + "|1", Channel::match);
  a->send("101,1|" + offer + "#0", Channel::chat);
  wait(1);
  EXPECT_EQ(b->receive(), "") << "an invitation to a closed room must not be sent";
  time += 2 * dayMs;
  wait(1);
  EXPECT_EQ(world->chat.lobby, "") << "old lines must be removed";
}

TEST_F(Society, BlocksForbiddenWords) {
  befriend();
  b->receive();
  for (const char* said :
       {"101,1|0#1#Mira#100#how rude#2026-01-01 12:00:00", "107,B|A#0#1#Mira#105#how rude#2026-01-01 12:00:00"})
    a->send(said, Channel::chat);
  wait(1);
  EXPECT_EQ(b->receive(), "");
  a->send("101,1|0#1#Mira#100#hello#2026-01-01 12:00:00||Mira : how rude", Channel::chat);
  EXPECT_EQ(b->receive().find("rude"), std::string::npos) << "a forbidden word must not reach lobbies";
  for (const auto& [type, data] :
       {std::pair(6, "rude1"), {13, "createguild,how rude#hello#0#0,,"}, {13, "createguild,The Polite#how rude#0#0,,"}})
    EXPECT_NE(a->post(type, data).find("PB_TEXT_UNFITWORD"), std::string::npos) << data;
}

TEST_F(Society, LimitsChatLinesByAddress) {
  for (const char* player : {"A", "B"}) world->sessions[player].address = "192.0.2.7";
  std::set<std::string> lines;
  std::string answers;
  for (int second = 0; second < 60; ++second, wait(1))
    for (Player* player : {a.get(), b.get()}) {
      answers += player->send(formatText("101,1|0#1##100#{0}#2026-01-01 12:00:00", second), Channel::chat);
      for (const std::string& line : world->chat.rooms["1"].lines) lines.insert(line);
    }
  EXPECT_EQ(lines.size(), 89) << "the limit for an address must leave 89 of 120 lines";
  EXPECT_NE(answers.find("PB_TEXT_CHATCOOL"), std::string::npos);
}

TEST_F(Society, EndsInvitationsWhenTheRoomCloses) {
  const std::string offer = "2#1#Mira#105#1&2#2026-01-01 12:00:00#1#";
  for (Player* player : {a.get(), b.get()}) player->connect(Channel::match);
  const std::string room = roomOf(a->send("31,1|B", Channel::match));
  a->send("101,1|" + offer + room + "#0|B", Channel::chat);
  EXPECT_EQ(b->receive(), "0*103,,A#" + offer + room + "#0$");
  a->send("32," + room + "|", Channel::match);
  EXPECT_EQ(b->receive(), "0*103,,A#" + offer + room + "#1$");
  const std::string open = roomOf(a->send("31,1|", Channel::match));
  a->send("101,1|" + offer + open + "#0", Channel::chat);
  b->receive();
  const std::string joined = b->send("26," + open, Channel::match);
  EXPECT_NE(joined.find("101,1,A#" + offer + open + "#1$"), joined.npos)
      << "must end the invitation when the room is full: " << joined;
  a->receive();
  const auto inviteAgain = [&] {
    return a->send("101,1|" + offer + roomOf(a->send("31,1|B", Channel::match)) + "#0|B", Channel::chat);
  };
  EXPECT_EQ(inviteAgain() + b->receive(), "0*48,,$") << "must be refused for a while after the player has declined";
  wait(11);
  EXPECT_EQ(inviteAgain(), "");
  b->disconnect(Channel::chat);
  EXPECT_EQ(inviteAgain(), "0*48,,$") << "must refuse, as the invited player is offline";
}

TEST_F(Society, TownsfolkBecomeFriends) {
  a->post(13, "FindAI,1,,");  // a battle against the computer
  auto account = world->accounts.load("A").value(), neighbour = world->accounts.load("ai107").value();
  account.notes["friendRequests"] = "ai107";
  for (int i = 0; i < 50; ++i) addItem(neighbour.notes["friends"], '#', i);  // an old account with a full list of friends
  for (const auto& one : {account, neighbour}) world->accounts.save(one);
  a->post(13, "processSociety,2,ai107,");
  a->post(13, "processSociety,3,ai107,1");
  EXPECT_EQ(body(a->post(13, "processSociety,9,,")), "230,10,,ai107$");
  EXPECT_EQ(a->send("107,ai107|A#0#1#Mira#105#hello#2026-01-01 12:00:00", Channel::chat),
            "0*107,ai107,A#0#1#Mira#105#hello#2026-01-01 12:00:00,$");
  const std::string answer = body(a->post(13, "processSociety,8,ai107,A#0#1#Mira#105#hello#2026-01-01 12:00:00"));
  EXPECT_TRUE(answer.starts_with("230,8,ai107`ai107#3#")) << answer;
  account.notes["friends"] = "ai100#ai101#ai102#ai103#ai104#ai105#ai106#ai107#ai108";
  world->accounts.save(account);
  const std::string all = a->send("112,ai100|ai101|ai102|ai103|ai104|ai105|ai106|ai107|ai108", Channel::chat);
  const std::string states = all.substr(all.rfind(','));
  EXPECT_NE(states.find("-1"), states.npos) << "some friends must be offline";
  EXPECT_TRUE(states.find("#1") != states.npos || states.find("#2") != states.npos) << "some friends must be online";
}
