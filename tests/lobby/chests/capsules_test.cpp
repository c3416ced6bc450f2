// The capsule machine: questions before a pull, and the opening of capsules.
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/date.h"
#include "engine/format.h"
#include "lobby/chests/capsule_machine.h"
#include "net/answers.h"
#include "tests/lobby/lobby_test.h"
#include "ui/ask_popup.h"
#include "ui/back_key.h"

using namespace ProcessButton;
using playerinfo::ST_characterdata_int;

namespace {

struct Capsules : LobbyTest {
  void SetUp() override {
    LobbyTest::SetUp();
    playerinfo::Data_int[ST_characterdata_int::crystal] = 5000;
    uiRoot();
    ShowGachaPopUP();
  }
  static Node scene() { return uiRoot().findOptional("base/DiceGachaOpen(Clone)"); }
  static std::string button() { return scene().textOf("Sprite (2)/Yes"); }
  static void receive(const std::string& records) {
    GameManager::ReceiveDataST(records);
    run(3);
  }
};

TEST_F(Capsules, PullIsConfirmedOnceAndTheFreeOneComesFirst) {
  EXPECT_EQ(GachaObj.textOf("one/Price/Label"), "30");
  playerinfo::Data_int[ST_characterdata_int::FreeGacha] = 1;
  ShowGachaPopUP();
  EXPECT_EQ(GachaObj.textOf("one/BtnAwake"), formatText(TextManager::GetString("PB_TEXT_GACHAFREE"), 1));
  tap(GachaObj, "one");
  run(0.3f);
  EXPECT_EQ(askpopupobj.textOf("JustLabel"), TextManager::GetString("PB_TEXT_GACHAFREEASK"));
  searchaskYesNo(true, eAskType::GachaAsk, "1,1,0");
  EXPECT_EQ(newlySent(), std::vector<std::string>{"13:109,1,,,0"});
  tap(GachaObj, "ten");
  EXPECT_FALSE(askpopupobj) << "must not ask again while the first pull is pending";
}

TEST_F(Capsules, OpenOneByOneOrAllAtOnce) {
  receive("102,32,0*1*3000*1&0*4*2*20&1*4*30*1#1*1*4#3$");
  EXPECT_EQ(scene().find("10capsule").childCount(), 2);
  EXPECT_EQ(button(), TextManager::GetString("PB_TEXT_OPENALL"));
  const Node first = scene().find("10capsule").child(0), large = scene().find("Bead").child(0);
  first.get<TouchArea>()->click();
  run(0.5f);
  EXPECT_TRUE(first.shown("Item"));
  EXPECT_FALSE(large.shown("Item"));
  tap(scene(), "Sprite (2)");
  run(2);
  EXPECT_TRUE(large.shown("Item"));
  EXPECT_EQ(button(), TextManager::GetString("PB_TEXT_CLOSE"));
  tap(scene(), "Sprite (2)");
  EXPECT_FALSE(scene());
  EXPECT_TRUE(wasSent("25:1,1")) << "new dice must count towards combat power";
}

TEST_F(Capsules, BackKeyStepsThroughAPull) {
  for (const char* pull : {"0*4*2*20#1#1", "0*1*3000*1&0*4*2*20&1*4*30*1#1*1*4#3"}) {
    GameManager::ReceiveDataST("102,32," + std::string(pull) + "$");
    run(0.2f);
    for (int i = 0; i < 10 && (i == 0 || scene()); ++i) {
      BackKeyManager::press();
      run(1.5f);
    }
    EXPECT_FALSE(scene()) << pull;
    EXPECT_TRUE(GachaObj.visible()) << pull;
    EXPECT_FALSE(askpopupobj) << pull;
  }
}

TEST_F(Capsules, NewestNoticeIsOnTop) {
  receive("234,1*Ada*4*30*1#2*Ben*1*3000*1,$");
  EXPECT_EQ(GachaObj.textOf("Chat/chatId2"),
            formatText(TextManager::GetString("PB_GACHA_NOTICE"), "Ben", TextManager::GetString("GOODS_NAME1"), "3,000"));
  receive("234,0,$");
  EXPECT_TRUE(GachaObj.shown("Chat")) << "an empty list must leave the last notice";
}

}  // namespace
