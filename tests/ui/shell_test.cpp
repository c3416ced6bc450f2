// Templates, clicks, message boxes and questions.
#include "battle/results/result_panel.h"
#include "core/castle.h"
#include "core/text_manager.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "engine/tween.h"
#include "tests/game_test.h"
#include "ui/ask_popup.h"
#include "ui/back_key.h"
#include "ui/click_binding.h"
#include "ui/close_button.h"
#include "ui/dice_fx.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/screens.h"
#include "wire/requests.h"

using namespace ProcessButton;

namespace {

struct Shell : GameTest {
  std::vector<std::string> sent;

  void SetUp() override {
    GameTest::SetUp();
    connections.SendPacket = [this](wire::PACKETTYPE type, const std::string& data, bool) {
      sent.push_back(std::to_string(int(type)) + ":" + data);
    };
  }
  void TearDown() override {
    connections = {};
    GameTest::TearDown();
  }
  static void tap(Node button) { button.get<TouchArea>()->click(); }
};

std::vector<std::string> calls;
void operation(int number, const std::string& text, bool flag) {
  calls.push_back(std::to_string(number) + text + (flag ? "!" : ""));
}

TEST_F(Shell, LoadersAttachObjectsToParent) {
  const Node box = GetPrefabs("PopUp/DiceMessageBox");
  EXPECT_EQ(box.parent(), uiRoot().find("base"));
  EXPECT_NE(GetPrefabs("PopUp/DiceMessageBox"), box);
  EXPECT_FALSE(GetPrefabsBase("PopUp/Missing", box));
  EXPECT_EQ(std::exchange(errors, {}).size(), 1u);
  destroy(box, 0.5f);
  run(0.45f);
  EXPECT_TRUE(box);
  run(0.1f);
  EXPECT_FALSE(box);
}

TEST_F(Shell, LastBoundActionRunsOnTap) {
  const Node button = create("button");
  button.add<Button>();
  onClick(button, operation, 1);
  onClick(button, operation, 2, "x", true);
  tap(button);
  onClick(button, operation, 3);
  AddOnClickEvent(button, [] { calls.push_back("too"); });
  tap(button);
  EXPECT_EQ(calls, (std::vector<std::string>{"2x!", "3", "too"}));
  onClick(button, sendtotalpacket, Totalpacket_type::createguild, "name");
  tap(button);
  EXPECT_EQ(sent, std::vector<std::string>{"13:20,name,,"});
  onClick({}, operation);  // an empty node logs no second error
  onClick(create("no button"), operation);
  EXPECT_EQ(std::exchange(errors, {}).size(), 1u);
}

TEST_F(Shell, BackKeyClosesMessageBox) {
  curUIState = UI_STATE::lobby;
  MessageBox("a", "b");
  MessageBox("c", "d");
  const Node box = messageBoxpopup;
  EXPECT_EQ(box.textOf("TitleText"), "a");
  BackKeyManager::press();
  EXPECT_FALSE(box);
  BackKeyManager::press();  // asks whether to quit, as no window is open
  run(0.3f);
  EXPECT_EQ(askpopupobj.textOf("Name"), TextManager::GetString("PB_TEXT_QUITGAME"));
  BackKeyManager::press();  // answers no
  run(0.3f);
  EXPECT_FALSE(askpopupobj);
}

TEST_F(Shell, LongerNoticesStayLonger) {
  for (const auto& [key, seconds] : {std::pair("UI_No", 1.f), {"UI_Payment_Failed", 2.3f}}) {
    SimpleMessageBox(key);
    run(seconds);
    const Node notice = uiRoot().find("base/NoResourse(Clone)");
    EXPECT_EQ(notice.alpha(), 1) << key;
    run(1.1f);
    EXPECT_FALSE(notice) << key;
  }
}

TEST_F(Shell, QuestionSendsRequestOnlyOnYes) {
  for (const char* answer : {"BtnNo1", "BtnYes1"}) {
    askpopup(eAskType::buyGuildStore, "7,Gold", true, 0);
    askpopup(eAskType::ResetQuest, "1");  // ignored while another question is open
    EXPECT_NE(askpopupobj.textOf("DescText").find("Gold"), std::string::npos);
    tap(askpopupobj.find(answer));
    EXPECT_FALSE(askpopupobj);
    run(0.3f);
  }
  EXPECT_EQ(sent, std::vector<std::string>{"13:26,7,,"});
  askpopup(eAskType::buyGuildStore, "7");
  EXPECT_FALSE(askpopupobj) << "must not open when a value is missing";
  EXPECT_EQ(std::exchange(errors, {}).size(), 1u);
}

TEST_F(Shell, EveryQuestionHasTexts) {
  using enum eAskType;
  for (int type = int(createGuild); type <= int(GachaAsk); ++type) {
    if (type == int(userReviewEvent)) continue;  // has its own window
    askpopup(eAskType(type), "1,1,1");
    const bool dice = bool(askpopupobj.findOptional("DescText"));
    EXPECT_NE(askpopupobj.textOf(dice ? "TitleText" : "Name"), "") << type;
    if (type != int(FAQFinish)) EXPECT_NE(askpopupobj.textOf(dice ? "DescText" : "JustLabel"), "") << type;
    destroy(askpopupobj);
  }
}

TEST_F(Shell, CloseButtonReversesOpeningAnimation) {
  const Node popup = GetPrefabs("PopUp/YesOrNoPopup");
  const Node button = create("close", popup);
  button.add<UICloseButton>();
  run(0.5f);
  tap(button);
  EXPECT_TRUE(popup);
  run(0.3f);
  EXPECT_FALSE(popup);
}

TEST_F(Shell, DoubleTapDoesNotCloseNewWindow) {
  static Window window{ProcessButton::Lasts::page};
  int closed = 0;
  const auto button = create("button", uiRoot()).add<Button>();
  button->size = {100, 100};
  button->middle = {0, 500};
  button->clicks.add([&] { openWindow(window, "PopUp/DiceMessageBox2", [&] { ++closed; }); });
  for (int tap = 1; tap <= 2; ++tap) {
    Touch::down(1, button->middle);
    Touch::up(1);
    run(0.1f);
  }
  const Node first = window;
  run(0.3f);
  EXPECT_TRUE(first);
  for (const char* button : {"Back", "BtnClose"}) tap(window.find(button));  // the second tap has no effect
  run(0.5f);
  EXPECT_FALSE(first);
  EXPECT_EQ(closed, 1);
  openWindow(window, "PopUp/DiceMessageBox2", [&] { ++closed; });
  BackKeyManager::press();
  run(0.5f);
  EXPECT_FALSE(window);
  EXPECT_EQ(closed, 2);
}

TEST_F(Shell, BackKeyRemembersHiddenWindows) {
  const Node page = create("page", uiRoot()), popup = GetPrefabsBase("PopUp/YesOrNoPopup", page),
             above = GetPrefabs("PopUp/YesOrNoPopup");
  int closed = 0;
  for (const Node window : {popup, above}) {
    window.find("No").get<Button>()->clicks.add([&] { ++closed; });
    BackKeyManager::SetBackKeyAction(window.find("No"));
  }
  page.hide();
  BackKeyManager::press();
  page.show();
  EXPECT_EQ(closed, 1);
  BackKeyManager::press();
  EXPECT_EQ(closed, 2);
  EXPECT_FALSE(askpopupobj);
}

TEST_F(Shell, RewardsShowNameOrAmount) {
  const Node icon = create("icon"), name = create("name");
  icon.add<Sprite>();
  name.add<Label>();
  const auto shown = [&](const Goods& goods) {
    GameManager::SetSpriteAndNameForReactionReward(goods, {.Obj = icon, .ObjName = name});
    return name.textOf();
  };
  const std::string gold = getGoodsName({goodsType::gold, 1});
  EXPECT_EQ(shown({goodsType::gold, 1500}), "1,500");
  EXPECT_EQ(shown({goodsType::gold, 0}), gold);
  EXPECT_EQ(shown({goodsType::dice, 1}), getGoodsName({goodsType::dice, 1}));
  EXPECT_EQ(getGoodsName({goodsType::gold, 1500}, ValueSide::right), gold + " 1,500");
  EXPECT_EQ(ownedOfPrice(500, 2000), "[FF7364]500[-] / 2,000");
  EXPECT_EQ(GetReamainTime(90 * 60 * 1000), "01:30:00");
  EXPECT_EQ(GetReamainTime(-5000), "00:00:00") << "a time in the past must show as zero";
  opengoodsdetailpopup({goodsType::gold, 1500});
  EXPECT_EQ(uiRoot().find("base/DiceStoreList2(Clone)").textOf("TitleText/Label"), gold);
}

TEST_F(Shell, CastleBuffsGrowWithLevel) {
  EXPECT_TRUE(getCastleBuff("0", 0).empty());
  EXPECT_FALSE(getCastleBuff("0", 1).empty());
  int attack = 0;
  for (const auto& [key, sum] : getCastleBuff("0", 100)) attack += key % 10 == 0 ? sum : 0;
  EXPECT_GT(attack, 0);
  EXPECT_EQ(addCastleBuff("0", 100), attack);
  EXPECT_EQ(CastleSpriteName("1", "x"), "GreatHall1");
}

TEST_F(Shell, DiceGlowGrowsWithClass) {
  const Node die = create("die");
  const Node classes = create("ClassFX(Clone)", die), awake = create("AwakeFX02", die);
  for (int i = 0; i < 7; ++i) create("", classes), create("", awake);
  const auto glow = [](Node node) {
    std::string on;
    for (int i = 0; node.shown() && i < node.childCount(); ++i)
      if (node.child(i).shown()) on += std::to_string(i);
    return on;
  };
  struct Case {
    int grade, diceClass;
    const char *classes, *awake;
  };
  for (const Case& c : {Case{4, 15, "6", ""},
                        {2, 5, "", ""},
                        {1, 9, "0", ""},
                        {1, 10, "1", ""},
                        {5, 9, "", "0"},
                        {5, 15, "", "3"},
                        {5, 16, "", ""},
                        {6, 12, "", ""}}) {
    GameManager::DiceFXOn(die, c.grade, c.diceClass);
    EXPECT_EQ(glow(classes), c.classes) << c.grade << " " << c.diceClass;
    EXPECT_EQ(glow(awake), c.awake) << c.grade << " " << c.diceClass;
  }
}

}  // namespace
