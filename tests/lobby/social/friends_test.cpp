// Finding, listing and inviting friends.
#include "lobby/social/friends.h"

#include "engine/text_input.h"
#include "lobby/battle_entry/friend_room.h"
#include "net/answers.h"
#include "net/central_manager.h"
#include "tests/lobby/lobby_test.h"

using namespace ProcessButton;
using std::string;

namespace {

struct Friends : LobbyTest {
  static void record(const string& fields) { GameManager::ReceiveDataST("230," + fields); }
  static void message(const string& fields) { GameManager::ParsePacket("0*" + fields + "$"); }
  static Node window(const char* name) { return uiRoot().find("base").findOptional(name); }
};

TEST_F(Friends, FreeFriendsAreListedFirst) {
  OpenSociety();
  EXPECT_EQ(newlySent(), std::vector<string>{"13:103,0,,"});
  record("0,,$230,1,a#5#Ann#-#-$230,1,b#9#Bo#-#-$230,1,c#7#Cy#-#-$230,1,short#1$230,3,,");
  EXPECT_EQ(newlySent(), std::vector<string>{"chat 112,a|b|c"});
  message("112,a#b#c#stranger,-1#2#0#0");
  const auto rows = SocietyObj.find("Scroll1/Grid").children();
  ASSERT_EQ(rows.size(), 3u);
  for (size_t i = 0; i < 3; ++i) EXPECT_EQ(rows[i].textOf("Label"), (std::array{"Cy", "Bo", "Ann"})[i]);
  record("0,,$230,1,a#5#Ann#-#-$230,1,b#9#Bo#-#-$230,1,c#7#Cy#-#-$230,3,,");
  EXPECT_EQ(SocietyObj.find("Scroll1/Grid").child(0).textOf("Label"), "Cy") << "a new list must keep the friends' states";
  newlySent();

  SocietyObj.find("Input/Input").get<TextInput>()->set("a,b#c");
  tap(SocietyObj, "Input/Sprite");
  record("4,d#3#Di,");
  tap(SocietyObj, "SearchResult/Result1/Invite");
  EXPECT_EQ(newlySent(), (std::vector<string>{"13:103,1,abc,", "13:103,2,d,"}));
  record("4,a#5#Ann,");
  EXPECT_FALSE(SocietyObj.shown("SearchResult/Result1/Invite"))
      << "must not offer to invite a player who is already a friend";
  record("4,SVR_TEXT_NOPLAYER,");
  EXPECT_FALSE(SocietyObj.shown("SearchResult/Result1"));

  record("2,e#2#Eve,");
  tap(window("FriendGameInvite(Clone)").find("ScrollView/Grid/e"), "InviteWaiting/Check/Filter");
  EXPECT_EQ(newlySent(), std::vector<string>{"13:103,3,e,1"});
}

TEST_F(Friends, FreeFriendsCanBeInvited) {
  record("10,,a#b");
  EXPECT_EQ(newlySent(), std::vector<string>{"chat 112,a|b"});
  message("112,a#b,0#1");
  record("5,a#5#Ann*b#9#Bo,");
  EXPECT_FALSE(window("FriendGameInvite(Clone)")) << "must not open before there is a room";
  onclickWithFriendMakeRoom_Ack("4821");
  record("5,a#5#Ann*b#9#Bo,");
  const auto row = [](const char* id) { return window("FriendGameInvite(Clone)").find("ScrollView/Grid").findOptional(id); };
  EXPECT_FALSE(row("b")) << "must not list Bo, who is in a duel";
  tap(row("a"), "FriendInvite/Bg");
  EXPECT_EQ(newlySent(), std::vector<string>{"chat 108,a|me#Me#1#1@&2@&3@&4@&5@&#4821#1"});
  EXPECT_FALSE(row("a").shown("FriendInvite/Bg"));
  message("112,b,0");
  EXPECT_TRUE(row("b").shown("FriendInvite/Bg"));
  const string waiting = row("a").textOf("FriendInvite/BtnInvite");
  message("110,a,");
  EXPECT_NE(row("a").textOf("FriendInvite/BtnInvite"), waiting);
  for (const char* state : {"1", "0"}) message("112,a," + string(state));
  EXPECT_TRUE(row("a").shown("FriendInvite/Bg")) << "must offer to invite Ann again, as she is free";
}

}  // namespace
