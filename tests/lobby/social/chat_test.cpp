// Chat rooms and private messages.
#include "lobby/social/chat.h"

#include "engine/format.h"
#include "engine/preferences.h"
#include "engine/text_input.h"
#include "lobby/battle_entry/friend_room.h"
#include "lobby/social/chat_lines.h"
#include "lobby/social/whispers.h"
#include "net/answers.h"
#include "net/central_manager.h"
#include "tests/full_device.h"
#include "tests/lobby/lobby_test.h"
#include "ui/message_box.h"

using namespace ProcessButton;
using std::string;

namespace {

struct Chat : LobbyTest {
  void TearDown() override {
    for (const char* key : {"ChatDotme", "ChatUnreadme", "ChatUnansweredme"}) preferences::remove(key);
    LobbyTest::TearDown();
  }
  static void enter(const string& room, const string& friends = "", const string& chosen = "") {
    GameManager::ReceiveDataST("198," + room + ",," + friends + "," + chosen);
  }
  static void message(const string& fields) { GameManager::ParsePacket("0*" + fields + "$"); }
  static void say(const string& text) {
    ChatObj.find("Input/Input").get<TextInput>()->set(text);
    tap(ChatObj, "Input/Sprite");
  }
  // Returns the lines that can be read in the open pane.
  static std::vector<string> lines(const char* pane = "Scroll") {
    std::vector<string> texts;
    for (const Node item : ChatObj.find(string(pane) + "/Grid").children())
      for (const char* side : {"NormalBg", "OtherNormalBg"})
        if (item.shown() && item.shown(side))
          texts.push_back(item.textOf(string(side) + "/Id") + ": " + item.textOf(string(side) + "/Label"));
    return texts;
  }
  static constexpr const char* time = "2026-01-01 12:00:00";
};

TEST_F(Chat, RoomsShowTheLinesFromTheServer) {
  enter("1");
  EXPECT_EQ(newlySent(), std::vector<string>{"chat 100,1|1"});
  message("100,,1");
  message("101,1,clear");
  message(formatText("101,1,u2#0#6#Ember#120#good evening[c] all#{0}", time));
  message(formatText("101,1,u2#0#6#Ember#120#good evening[c] all#{0}", time));  // the same line again
  message("101,1,short#0");
  message(formatText("101,1,u2#2#6#Ember#120#1&2#{0}#1#4321#0", time));  // an invitation to a battle
  message("101,1,");
  EXPECT_EQ(lines(), std::vector<string>{"Ember/120%: good evening, all"});
  message("101,,LobbyChat,[전체] Ember : good evening");
  EXPECT_EQ(lobbyChat->back(), "[All] Ember : good evening") << "must be translated, as the sender plays in Korean";

  for (const char* blank : {"", "\u3000 "}) say(blank);
  say("a#b,c");
  const auto sent = newlySent();
  ASSERT_EQ(sent.size(), 2u) << "one message for the lobbies, and one for the room";
  EXPECT_TRUE(sent[1].starts_with("chat 101,1|0#1#Me#")) << sent[1];
  EXPECT_NE(sent[1].find("#a[s_3]b[c]c#"), string::npos) << sent[1];
  EXPECT_EQ(lines().size(), 1u) << "the player's own line must appear only when the server returns it";
  GameManager::onChatOpened.run();
  EXPECT_TRUE(wasSent(sent[1])) << "must be sent again after a reconnect";
  const auto said = split(std::string_view(sent[1]), '|');
  message("101,1,me#" + string(said[1]));
  newlySent();
  GameManager::onChatOpened.run();
  EXPECT_FALSE(wasSent(sent[1]));

  say("too late");
  const auto late = newlySent();
  Clock::setDeviceDate(Clock::deviceDate() + 301'000);
  GameManager::onChatOpened.run();
  EXPECT_FALSE(wasSent(late.back())) << "must not be sent again after five minutes";
}

TEST_F(Chat, PlayersCanBeInvitedAndMuted) {
  enter("1");
  const string line = formatText("u2#0#6#Ember#120#hello#{0}", time);
  message("101,1," + line);
  message("101,1,");
  const auto choose = [&](const char* button) {
    newlySent();
    tap(ChatObj.find("Scroll/Grid").child(0), "OtherNormalBg/EmblemBG");
    tap(uiRoot().find("base/Chat2_Item(Clone)"), button);
    return newlySent();
  };
  EXPECT_EQ(choose("SelectOther/BtnBattle"), std::vector<string>{"match 31,1|u2"});
  EXPECT_EQ(choose("SelectOther/BtnBattle"), (std::vector<string>{"reopen 1", "reopen 2", "match 31,1|u2"}))
      << "a second try must reopen the connections, which may be dead";
  message("45,,4321,u2");  // the room's number, and the player it was made for
  const auto invitation = newlySent();
  ASSERT_EQ(invitation.size(), 1u);
  EXPECT_TRUE(invitation[0].starts_with("chat 101,1|2#1#Me#") && invitation[0].ends_with("#1#4321#0|u2")) << invitation[0];
  EXPECT_TRUE(ChatObj.shown("Waiting"));
  message("48,,");
  EXPECT_FALSE(ChatObj.shown("Waiting"));
  EXPECT_TRUE(messageBoxpopup) << "must say that the player has declined";
  DestroymessageBoxpopup();

  EXPECT_EQ(choose("SelectOther/BtnBan"), std::vector<string>{"chat 106,1"});
  message("101,1,clearList");
  message("101,1," + line);
  message("101,1,");
  EXPECT_TRUE(lines().empty());
  const string challenge = formatText("u{0}#2#6#Ember#120#1&2#{1}#1#77#0", "{0}", time);
  message("103,," + formatText(challenge, "2"));
  EXPECT_EQ(newlySent(), std::vector<string>{"match 35,77"}) << "an invitation from a muted player must be declined";
  message("103,," + formatText(challenge, "3"));
  tap(SocietyInvitePoPUpObj, "Enter/BtnEnter");
  EXPECT_EQ(newlySent(), std::vector<string>{"match 26,77"});
  message("103,," + formatText("u3#2#6#Ember#120#1&2#{0}#1#77#1", time));
  EXPECT_FALSE(SocietyInvitePoPUpObj) << "a cancelled invitation must close";
  EXPECT_EQ(newlySent(), std::vector<string>{"match 25,0"}) << "the game must leave the room";

  tap(ChatObj, "Allow");
  message("103,," + formatText(challenge, "3"));
  EXPECT_EQ(newlySent(), std::vector<string>{"match 35,77"}) << "must be declined, as invitations are switched off";
  tap(ChatObj, "Allow");

  message("106,u2," + line);
  EXPECT_EQ(chatState->lines["u2"].size(), 1u)
      << "whispers of muted friends must arrive: the server deletes them once confirmed";
}

TEST_F(Chat, BattlesAreOfferedToTheGuild) {
  playerinfo::Data_int[playerinfo::ST_characterdata_int::guildindex] = 7;
  GameManager::ReceiveDataST("198,-700,Lamplighters,,");
  EXPECT_EQ(ChatObj.textOf("guildchat/Name"), "Lamplighters");
  const string offer = "101,-700,u2#2#6#Ember#120#1&2#" + string(time) + "#2#4321#";
  const auto offers = [] {
    size_t count = 0;
    for (const Node item : ChatObj.find("Scroll/Grid").children()) count += item.shown() && item.shown("OtherInviteBg");
    return count;
  };
  message(offer + "0#1");
  message("101,-700,");
  ASSERT_EQ(offers(), 1u);
  newlySent();
  tap(ChatObj.find("Scroll/Grid").child(0), "OtherInviteBg/BtnEnter");
  EXPECT_EQ(newlySent(), std::vector<string>{"match 26,4321"});

  tap(ChatObj, "CreateGame");
  tap(uiRoot().find("base/ChatBattlePopUp(Clone)"), "ContentObject/PVP/Yes");
  EXPECT_EQ(newlySent(), std::vector<string>{"match 31,1"});
  message("45,,99,");
  EXPECT_EQ(offers(), 0u) << "must hide other offers while the player offers a battle";
  const auto line = newlySent();
  ASSERT_EQ(line.size(), 1u);
  EXPECT_TRUE(line[0].starts_with("chat 101,-700|2#1#Me#") && line[0].ends_with("#1#99#0")) << line[0];
  tap(ChatObj, "Waiting/cancel");
  EXPECT_EQ(newlySent(), std::vector<string>{"match 32,99|"});
  EXPECT_EQ(offers(), 1u);
  message(offer + "1#1");
  message("101,-700,");
  EXPECT_EQ(offers(), 0u) << "a cancelled offer must disappear";

  tap(ChatObj, "CreateGame");
  tap(uiRoot().find("base/ChatBattlePopUp(Clone)"), "ContentObject/PVP/Yes");
  message("45,,100,");
  newlySent();
  GameManager::ReceiveDataST(formatText("0,{0},0,", playerinfo::ST_characterdata_int::guildindex));
  EXPECT_FALSE(ChatObj) << "a player who was removed from the guild must not see its chat";
  EXPECT_TRUE(wasSent("match 32,100|"));
}

TEST_F(Chat, LinesScrollByDragging) {
  enter("1");
  for (int i = 0; i < 20; ++i) message(formatText("101,1,u2#0#6#Ember#120#line {0}#{1}", i, time));
  message("101,1,");
  run(1);
  EXPECT_FALSE(ChatObj.shown("GoDown"));
  const Vec2 start = ChatObj.world() * unitsPerWorld;
  Touch::down(1, start + Vec2{100, 300});
  run(0.05f);
  for (float way = 0; way < 600; way += 40) {
    Touch::move(1, start + Vec2{100, 300 - way});
    run(0.05f);
  }
  Touch::up(1);
  run(1);
  EXPECT_TRUE(ChatObj.shown("GoDown"));
  tap(ChatObj, "GoDown/Btn");
  run(1);
  EXPECT_FALSE(ChatObj.shown("GoDown"));
}

TEST_F(Chat, WhispersStayUnreadUntilOpened) {
  const string line = formatText("a#0#5#Ann#100#psst#{0}", time);
  {
    const FullDevice full;
    message("106,a," + line);
    EXPECT_FALSE(wasSent("chat 115,a`" + line)) << "must not confirm a line that can't be stored";
  }
  errors.clear();
  message("106,a," + line);
  EXPECT_EQ(preferences::getText("ChatDotme"), "a#");
  EXPECT_TRUE(wasSent("chat 115,a`" + line)) << "must confirm the line, so that the server can delete it";
  chatState->lines.clear();  // as after a restart of the game
  GameManager::ReceiveDataST("230,10,,a#b");
  newlySent();
  enter("0", "a#5#Ann*b#6#Bo");
  const auto friends = ChatObj.find("FriendChat/FriendListScroll/Grid").children();
  ASSERT_EQ(friends.size(), 2u);
  EXPECT_TRUE(friends[1].shown("Reddot"));
  say("to nobody");
  EXPECT_TRUE(newlySent().empty());
  friends[1].get<TouchArea>()->click();
  EXPECT_EQ(lines("FriendChat/FriendChatScroll"), std::vector<string>{"Ann/100%: psst"});
  EXPECT_EQ(preferences::getText("ChatDotme"), "");
  say("yes?");
  const auto sent = newlySent();
  ASSERT_EQ(sent.size(), 1u);
  EXPECT_TRUE(sent[0].starts_with("chat 107,a|me#0#1#Me#")) << sent[0];
  GameManager::onChatOpened.run();
  EXPECT_TRUE(wasSent(sent[0])) << "must be sent again after a reconnect, as there was no answer";
  const auto said = split(std::string_view(sent[0]), '|');
  message("113,a," + string(said[1]));
  newlySent();
  GameManager::onChatOpened.run();
  EXPECT_FALSE(wasSent(sent[0]));
  EXPECT_EQ(lines("FriendChat/FriendChatScroll").size(), 2u);
  addWhispers("a`" + line + "*" + formatText("a#0#5#Ann#100#still there?#{0}", time));  // the first line is already known
  EXPECT_EQ(lines("FriendChat/FriendChatScroll").size(), 3u);
  message("106,a,a#0#5#Ann#100#overtaken#2020-01-01 12:00:00");
  EXPECT_EQ(lines("FriendChat/FriendChatScroll").front(), "Ann/100%: overtaken");
  GameManager::ReceiveDataST("230,0,$230,1,b#6#Bo#-#-$230,3,");
  EXPECT_TRUE(lines("FriendChat/FriendChatScroll").empty()) << "the lines of a former friend must disappear";
}

}  // namespace
