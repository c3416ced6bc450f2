// The player's name and profile.
#include "core/text_manager.h"
#include "engine/button.h"
#include "engine/preferences.h"
#include "engine/text_input.h"
#include "lobby/profile/nickname.h"
#include "lobby/profile/player_info.h"
#include "lobby/profile/question_board.h"
#include "lobby/profile/settings.h"
#include "lobby/shell/lobby.h"
#include "net/answers.h"
#include "tests/lobby/lobby_test.h"
#include "ui/ask_popup.h"
#include "ui/message_box.h"
#include "wire/nickname.h"

using namespace ProcessButton;
using playerinfo::Data_int;
using playerinfo::Data_string;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_characterdata_string;

namespace {

TEST(Nickname, WidthAndCharactersAreChecked) {
  using enum wire::NameFault;
  const struct {
    std::string_view name;
    wire::NameFault fault;
  } cases[] = {{"ab", none},
               {"a", length},
               {"가나다라마바사아", none},
               {"가나다라마바사아자", length},
               {"0123456789abcdef", none},
               {"[Mo-m_o+]", none},
               {"ㅋㅋ", none},
               {"a,b", character},
               {"あい", character},
               {"ab\xEB,#", character},
               {"ab\xEB", character}};
  for (const auto& c : cases) EXPECT_EQ(wire::faultOf(c.name), c.fault) << c.name;
}

struct Profile : LobbyTest {
  void SetUp() override {
    LobbyTest::SetUp();
    curUIState = UI_STATE::none;
    ChangeUI(UI_STATE::lobby);
    newlySent();
  }
};

TEST_F(Profile, FirstNameIsCheckedBeforeSending) {
  const struct {
    std::string_view typed, says;
  } cases[] = {{"", "PB_TEXT_INPUTNICK"},
               {"a", "PB_TEXT_NICKNAMECONDITION"},
               {"a,b", "PB_TEXT_NICKNAMECONDITION1"},
               {"Idiot7", "PB_TEXT_UNFITWORD"}};
  TutorialNickNameInit();
  const auto input = changenicknameobj.find("Input").get<TextInput>();
  for (const auto& c : cases) {
    input->set(c.typed);
    tap(changenicknameobj, "BtnOk");
    EXPECT_EQ(messageBoxpopup.textOf("DescText"), TextManager::GetString(c.says));
    destroy(messageBoxpopup);
  }
  EXPECT_EQ(newlySent(), std::vector<std::string>());
  input->set("별 하나");
  EXPECT_FALSE(changenicknameobj.shown("BtnOk/Cover"));
  input->set("가나다라마바사아자");
  EXPECT_EQ(input->value(), "별 하나") << "a name that is too long must be rejected";
  tap(changenicknameobj, "BtnOk");
  EXPECT_EQ(newlySent(), std::vector<std::string>{"6:별하나,0"});

  GameManager::ReceiveDataHeader("6,False");
  EXPECT_TRUE(changenicknameobj) << "must stay open, as another player already has this name";
  GameManager::ReceiveDataST("1,0,별하나$");
  GameManager::ReceiveDataHeader("6,True");
  EXPECT_FALSE(changenicknameobj);
  EXPECT_EQ(lobbyProfile().textOf("Profile/ID"), "별하나");
}

TEST_F(Profile, ShowsNameAndStatistics) {
  Data_string[ST_characterdata_string::nickname] = "Mira";
  Data_int[ST_characterdata_int::wincount] = 30;
  Data_int[ST_characterdata_int::losecount] = 10;
  Data_int[ST_characterdata_int::grade] = 2;
  Data_int[ST_characterdata_int::trophy] = 150;  // the class ranges from 100 to 200 trophies
  Data_int[ST_characterdata_int::crystal] = 1000;
  tap(lobbyProfile(), "TrophyGage");
  EXPECT_EQ(PlayerInfoPopup.textOf("Grid/WinRate/Value"), "75%");
  const Node scroll = PlayerInfoPopup.find("Scroll/Back");
  EXPECT_EQ(scroll.find("Grid").childCount(), 20);
  EXPECT_EQ(scroll.find("Grid").child(1).textOf("Label"), "100");
  EXPECT_NEAR(scroll.find("GageBack").get<ProgressBar>()->value(), 1.5f / 19, 0.001f);

  tap(PlayerInfoPopup, "Grid/NickName/ChangeIDButton");
  changenicknameobj2.find("Input").get<TextInput>()->set("Momo");
  tap(changenicknameobj2, "BtnDiaOk");
  EXPECT_TRUE(wasSent("6:Momo,1"));
  GameManager::ReceiveDataST("1,0,Momo$");
  GameManager::ReceiveDataHeader("6,True");
  EXPECT_EQ(PlayerInfoPopup.textOf("Grid/NickName/Value"), "Momo");

  tap(PlayerInfoPopup, "Grid/WinRate/ChangeIDButton");
  run(0.5f);
  tap(askpopupobj, "Yes");
  run(0.5f);
  EXPECT_TRUE(wasSent("24:500"));
  GameManager::ReceiveDataST("0,4,0$0,5,0$");
  GameManager::ReceiveDataHeader("24,True");
  EXPECT_EQ(PlayerInfoPopup.textOf("Grid/WinRate/Value"), "0%");
}

TEST_F(Profile, SliderUnmutesASound) {
  tap(lobbyProfile(), "MenuList/Grid/BtnSetting");
  const Node music = diceSetting.find("BGM_Sound");
  tap(music, "Button");
  EXPECT_TRUE(music.shown("Button/Mute"));
  EXPECT_EQ(preferences::getFloat("BGM_Sound_Volume", 1), 0);
  music.find("SoundSlider").get<Slider>()->set(0.5f);
  EXPECT_FALSE(music.shown("Button/Mute"));
  preferences::reload();
}

TEST_F(Profile, QuestionNeedsTitleTextAndCategory) {
  const auto type = [](Node window, const char* input, const char* text) { window.find(input).get<TextInput>()->set(text); };
  const auto refused = [](const char* key) {
    EXPECT_EQ(messageBoxpopup.textOf("DescText"), TextManager::GetString(key));
    destroy(messageBoxpopup);
  };
  const Node base = uiRoot().find("base");
  OpenFAQmain();
  const Node form = base.find("DiceOneToOneQuetion(Clone)");
  tap(form, "BtnOkay");
  refused("PB_TEXT_INPUTTITLEPLZ");
  type(form, "QnaTitle/QnaTitleContents", "Lost#");
  tap(form, "BtnOkay");
  refused("PB_TEXT_CONTENTPLZ");
  type(form, "QnaContents/QnaDescContents", "a,b#c🙂");
  tap(form, "BtnOkay");
  refused("PB_TEXT_SELECTEFAQTYPE");
  tap(form, "BtnQnaCategory");
  tap(base.find("DiceFAQQnaCategoryPopUp(Clone)"), "ButtonGrid/BugReport");
  sent.clear();
  tap(form, "BtnOkay");
  EXPECT_EQ(sent, (std::vector<std::string>{"13:61,5,Lost,abc", "13:63,,,"}));

  GameManager::ReceiveDataST("178,1,$178,2,7&0#0#0#5#Lost#0&1#a#12:00#1#0*2#Found\\nit#13:00#0#1$178,3,$");
  const Node row = base.find("FAQResponseBoard(Clone)/ResponseBoardScrollView/ResponseBoardGrid").child(0);
  EXPECT_TRUE(row.shown("Dot"));
  EXPECT_EQ(row.textOf("QnAContentsText"), "Found...");
  tap(row, "Bg");
  sent.clear();
  GameManager::ReceiveDataST("179,1,$179,2,7&0#0#0#5#Lost#0&1#a#12:00#1#0*2#Found#13:00#0#1$179,3,$");
  EXPECT_EQ(sent, std::vector<std::string>{"13:66,7,2,"});
  EXPECT_EQ(base.find("FAQChatBoard(Clone)/ChatBoardScrollView/ChatBoardGrid").childCount(), 2);
}

}  // namespace
