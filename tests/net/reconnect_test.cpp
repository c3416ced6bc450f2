// A battle that was lost: the game server offers it, and its battle server decides.
#include "battle/modes_live/reconnect.h"
#include "core/text_manager.h"
#include "engine/touch.h"
#include "net/answers.h"
#include "online.h"
#include "ui/message_box.h"
#include "ui/requests.h"

namespace {

struct Reconnect : Online {
  static void answer(const std::string& header) {
    ProcessButton::DestroymessageBoxpopup();
    GameManager::ReceiveDataHeader(header);
  }
  static std::string shown() {
    return ProcessButton::messageBoxpopup ? ProcessButton::messageBoxpopup.textOf("DescText") : "";
  }
  static void close() { ProcessButton::messageBoxpopup.find("BtnClose").get<TouchArea>()->click(); }
};

TEST_F(Reconnect, TheServerOffersABattleAndMayRefuseIt) {
  ASSERT_TRUE(signIn());
  answer("13,False,105");
  EXPECT_EQ(shown(), TextManager::GetString("TCP_TEXT_NOCONNECT"));

  answer("13,True,105," + FileManager::id + "#peer#1#77#1");
  EXPECT_EQ(shown(), TextManager::GetString("TCP_TEXT_NETWORKERROR2"));
  close();
  EXPECT_EQ(*GameManager::currentBattleInfo, FileManager::id + "#peer#1#77#1");
  EXPECT_TRUE(*GameManager::isReturning);
  EXPECT_TRUE(runUntil(
      [&] {  // there is no such room any more
        std::this_thread::sleep_for(std::chrono::microseconds(200));
        return shown() == TextManager::GetString("SVR_TEXT_BATTLEOVER");
      },
      60));
}

TEST_F(Reconnect, WithoutABattleItLeadsToTheTitle) {
  ASSERT_TRUE(signIn());
  bool title = false;
  ProcessButton::connections.SetupLogout = [&] { title = true; };
  answer("13,True,105,");
  close();
  EXPECT_TRUE(title);
  EXPECT_FALSE(ProcessButton::messageBoxpopup);
  ProcessButton::connections.SetupLogout = {};
}

}  // namespace
