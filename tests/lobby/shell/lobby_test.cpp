// The lobby: its pages and bars, the trophy road's land, and the way into a battle and back.
#include "lobby/shell/lobby.h"
#include "battle/frame/loading_gauge.h"
#include "battle/frame/main_scene.h"
#include "battle/modes_local/battle_idle.h"
#include "core/text_manager.h"
#include "engine/button.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/scroll_view.h"
#include "engine/texture.h"
#include "lobby/progression/daily_quest.h"
#include "lobby/progression/trophy_road.h"
#include "lobby/shell/act_map.h"
#include "lobby/shell/badges.h"
#include "lobby/shell/class_popup.h"
#include "lobby/shell/count_up.h"
#include "lobby/shell/countdown.h"
#include "lobby/shell/lobby_buttons.h"
#include "lobby/shell/popup_queue.h"
#include "lobby/shell/post_box.h"
#include "lobby/shell/reward_gain.h"
#include "lobby/shell/status_bar.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "tests/game_test.h"
#include "tests/modes_local/fighters.h"
#include "ui/ask_popup.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/windows.h"

using namespace ProcessButton;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_characterdata_string;

namespace {

int64_t& account(ST_characterdata_int number) { return playerinfo::Data_int[number]; }

struct Lobby : GameTest {
  const Connections before = connections;

  void SetUp() override {
    GameTest::SetUp();
    makeAccount();
    connections = {.SendPacket = [](auto, const std::string&, bool) {}};
  }
  void TearDown() override {
    connections = before;
    GameTest::TearDown();
  }
  static Node page() { return lobbyPage(UI_STATE::lobby); }
  static void tap(Node button) {
    button.get<TouchArea>()->click();
    run(0.1f);
  }
  static void drag(Vec2 from, Vec2 to, float rest = 1) {
    Touch::down(0, from);
    run(0.05f);
    for (int i = 1; i <= 5; ++i) {
      Touch::move(0, mix(from, to, float(i) / 5));
      run(0.02f);
    }
    Touch::up(0);
    run(rest);
  }
};

TEST_F(Lobby, PagesChangeByButtonAndBySwipe) {
  ChangeUI(UI_STATE::lobby);
  run(0.1f);
  EXPECT_NEAR(page().world().x, 0, 0.01f);
  EXPECT_EQ(BattleMode::current, Battle_Idle::instance);
  diceMail = GetPrefabs("DicePopUp/DiceMail");

  tap(lobbyMenu().find("BtnDice"));
  EXPECT_EQ(curUIState, UI_STATE::dicesetting);
  EXPECT_FALSE(BattleMode::current) << "the small battle must stop while its page is hidden";
  EXPECT_FALSE(diceMail) << "the window must close with its page";
  run(1);
  EXPECT_NEAR(lobbyPage(UI_STATE::dicesetting).world().x, 0, 0.01f);

  drag({0, -480}, {-200, -480});
  EXPECT_EQ(curUIState, UI_STATE::lobby);
  EXPECT_NEAR(page().world().x, 0, 0.01f);
  ChangeUI(UI_STATE::Event);
  run(1);
  drag({0, -480}, {-300, -480});
  EXPECT_EQ(curUIState, UI_STATE::Event) << "must stay on the last page";
  EXPECT_NEAR(lobbyPage(UI_STATE::Event).world().x, 0, 0.01f);
  for (const UI_STATE next : {UI_STATE::guild, UI_STATE::lobby, UI_STATE::dicesetting}) {
    drag({0, -480}, {150, -480}, 0.02f);
    EXPECT_EQ(curUIState, next) << "a swipe must count even while the previous page is still moving";
  }
}

TEST_F(Lobby, MissingPagesShowANotice) {
  ChangeUI(UI_STATE::lobby);
  ChangeUI(UI_STATE(99));
  const Node notice = uiRoot().find("base/NoResourse(Clone)");
  EXPECT_EQ(notice.textOf("NotEnough"), TextManager::GetString("PB_TEXT_NOTYETOPEN"));
  EXPECT_EQ(curUIState, UI_STATE::lobby);
}

TEST_F(Lobby, ComesBackAfterABattle) {
  ChangeUI(UI_STATE::lobby);
  run(0.1f);
  ChangeUI(UI_STATE::battle_totalwar);
  EXPECT_FALSE(page());
  EXPECT_FALSE(lobbyMenu().visible());
  EXPECT_TRUE(inBattle());
  BattleMode::current->giveUp();
  mainScene::closeBattle();
  run(0.1f);
  EXPECT_TRUE(page().visible());
  EXPECT_TRUE(LoadingObj) << "the loading screen must cover the change";
  run(2);
  EXPECT_FALSE(LoadingObj);
}

TEST_F(Lobby, TheLandIsOpenUpToThePlayersAct) {
  const struct {
    int trophies, grade, act, page;
    float width;
  } cases[] = {{0, 1, 1, 1, 1357}, {0, 8, 8, 3, 2614}, {131, 1, 2, 1, 2614}, {20000, 1, 20, 7, 2614}, {0, 3, 3, 1, 3771}};
  ChangeUI(UI_STATE::lobby);
  for (const auto& c : cases) {
    account(ST_characterdata_int::trophy) = c.trophies;
    account(ST_characterdata_int::grade) = c.grade;
    GameManager::UpdateUserTrophyRewardScroll();
    EXPECT_EQ(*GameManager::maxAct, c.act);
    EXPECT_EQ(*GameManager::maxPage, c.page);
    EXPECT_EQ(page().find("ScrollView/LandAct/Land1").get<Texture>()->size().x, c.width);
    run(0.1f);
    EXPECT_EQ(page().textOf("LobbyMenu/Act/Label"), "Act " + std::to_string(c.act));
  }
}

TEST_F(Lobby, EarlierPagesOfTheLandAreFullyOpen) {
  account(ST_characterdata_int::grade) = 7;
  ChangeUI(UI_STATE::lobby);
  run(0.1f);
  const auto land = page().find("ScrollView/LandAct/Land1").get<Texture>();
  ChangeTrophyRewardPage(-1, PageTurn::left, true);
  run(0.1f);
  EXPECT_EQ(land->size().x, 3771);
  EXPECT_EQ(*GameManager::currentAct, 6);
  ChangeTrophyRewardPage(1, PageTurn::right, true);
  run(0.1f);
  EXPECT_EQ(land->size().x, 1357);
  page().find("ScrollView").get<ScrollView>()->jumpTo(1);
  run(2);
  EXPECT_LT(page().find("ScrollView").get<ScrollView>()->share(), 0.73f)
      << "the locked part of the land must push the view back";
}

TEST_F(Lobby, CountersWaitForFlyingGoods) {
  ChangeUI(UI_STATE::lobby);
  const auto gold = [] {
    std::string text = lobbyProfile().textOf("Goods/Gold/Sprite/GoldCount");
    std::erase(text, ',');
    return parseInt(text);
  };
  account(ST_characterdata_int::money) = 1000;
  GameManager::SetCountUpUpdate(true);
  GameManager::UpdateUserInfo();
  run(1);
  EXPECT_EQ(gold(), 0);
  GameManager::resumeCounters();
  run(1);
  EXPECT_NEAR(gold(), 500, 20);
  run(1.1f);
  EXPECT_EQ(gold(), 1000);
  account(ST_characterdata_int::money) = 300;
  GameManager::UpdateUserInfo();
  EXPECT_EQ(gold(), 300) << "spent gold must be subtracted at once";

  static Window window{Lasts::page};
  openWindow(window, "PopUp/CouponPopUp");
  PlayRewardGainEffect(goodsType::gold, 100, {});
  account(ST_characterdata_int::money) = 900;
  run(0.5f);
  destroy(window);
  run(1);
  EXPECT_NEAR(gold(), 600, 20) << "rewards that flew to a closed window must not delay the counter";
  run(1.1f);

  openWindow(window, "PopUp/CouponPopUp");
  PlayRewardGainEffect(goodsType::gold, 100, {});
  account(ST_characterdata_int::money) = 1500;
  run(0.5f);
  GameManager::UpdateUserInfo();
  run(3.3f);
  EXPECT_EQ(uiRoot().find("base").textOf("Purse(Clone)/Gold/Label"), "1,500")
      << "another update must not disturb the counter";
  destroy(window);
  run(0.1f);

  const auto trophies = [] { return parseInt(page().textOf("LobbyMenu/TrophyNumber")); };
  account(ST_characterdata_int::trophy) = 70;
  GameManager::UpdateUserInfo();
  run(2.1f);
  account(ST_characterdata_int::trophy) = 45;
  GameManager::UpdateUserInfo();
  run(0.3f);
  EXPECT_NEAR(trophies(), 60, 1) << "lost trophies must count down one by one";
  run(0.5f);
  EXPECT_EQ(trophies(), 45);
  LoadingObj = GetPrefabs("PopUp/DiceMessageBox");
  account(ST_characterdata_int::trophy) = 30;
  GameManager::UpdateUserInfo();
  run(2);
  EXPECT_EQ(trophies(), 45) << "must wait until the loading screen is gone";
  destroy(LoadingObj);
  run(1);
  EXPECT_EQ(trophies(), 30);
}

TEST_F(Lobby, QueuedPopupsWaitUntilNothingElseIsOpen) {
  ChangeUI(UI_STATE::lobby);
  bool isOpen = false;
  AddListPopupInLobby([&] { isOpen = true; });
  MessageBox("Notice", "The night is over.");
  OpenListPopupInLobby();  // the game calls this after calculating the combat power
  run(2);
  EXPECT_FALSE(isOpen);
  DestroymessageBoxpopup();
  run(2);
  EXPECT_TRUE(std::exchange(isOpen, false));

  tap(lobbyProfile().find("WorldMap"));  // the menu
  AddListPopupInLobby([&] { isOpen = true; });
  OpenListPopupInLobby();
  run(2);
  EXPECT_FALSE(isOpen);
  tap(lobbyProfile().find("WorldMap"));
  run(2);
  EXPECT_TRUE(std::exchange(isOpen, false));

  AddListPopupInLobby([&] { isOpen = true; }, false, true);
  ChangeUI(UI_STATE::battle_totalwar);
  OpenListPopupInLobby();
  EXPECT_FALSE(isOpen) << "must not open, because a battle has started";
}

TEST_F(Lobby, TheMenuIsClosedAfterABattle) {
  ChangeUI(UI_STATE::lobby);
  tap(lobbyProfile().find("WorldMap"));
  ASSERT_TRUE(lobbyProfile().shown("MenuList"));
  ChangeUI(UI_STATE::battle_single);
  ChangeUI(UI_STATE::lobby);
  EXPECT_FALSE(lobbyProfile().shown("MenuList"));
}

TEST_F(Lobby, PopupsFromTheServerWaitForTheLobby) {
  for (const auto& [answer, window] :
       {std::pair("13,True,0|102,27,0$", "DiceAppraisalPopUp(Clone)"), {"13,True,111,6#0#0#100|", "SeasonNotice(Clone)"}}) {
    ChangeUI(UI_STATE::battle_single);
    GameManager::ReceiveSereverData(answer);  // the answer arrives during a battle
    run(0.5f);
    EXPECT_FALSE(uiRoot().find("base").findOptional(window));
    ChangeUI(UI_STATE::lobby);
    run(3);
    EXPECT_TRUE(uiRoot().find("base").findOptional(window));
  }
}

TEST_F(Lobby, ThePassShowsTheFirstClaimableReward) {
  const auto shown = [](const std::string& free, const std::string& paid, int pass) {
    playerinfo::Data_string[ST_characterdata_string::trophyreward] = free;
    playerinfo::Data_string[ST_characterdata_string::vipTrophyReward] = paid;
    account(ST_characterdata_int::RoyalPassRewardCheck) = pass;
    GameManager::UpdateUserInfo();
    return page().textOf("LobbyMenu/TopButton/VipPass/TrophyNumber");
  };
  // Rewards at 10, 30, 60 and 100 trophies.
  account(ST_characterdata_int::trophy) = account(ST_characterdata_int::highTrophy) = 70;
  ChangeUI(UI_STATE::lobby);
  EXPECT_EQ(shown("0#-1#-1#-1#0", "0#0#0#0#0", 0), "70/100");
  EXPECT_EQ(shown("0#-1#1#1#0", "0#1#1#1#0", 0), "70/30");
  EXPECT_EQ(shown("0#-1#1#1#0", "0#1#1#1#0", 1), "70/10");
}

TEST_F(Lobby, ABattleThatDoesNotLoadCanBeLeft) {
  ChangeUI(UI_STATE::battle_single);  // the request gets no answer
  run(20);
  ASSERT_TRUE(LoadingObj);
  EXPECT_EQ(LoadingObj.textOf("gagebox (1)/Percent"), "100%");
  run(12);
  ASSERT_TRUE(messageBoxpopup) << "the game must offer to leave, as this battle can't be continued";
  tap(messageBoxpopup.find("BtnYes2"));
  run(2);
  EXPECT_EQ(curUIState, UI_STATE::lobby);
  EXPECT_FALSE(inBattle() || LoadingObj || messageBoxpopup);
}

TEST_F(Lobby, ClaimedQuestsFillTheGauge) {
  std::vector<std::string> sent;
  connections.SendPacket = [&](auto, const std::string& data, bool) { sent.push_back(data); };
  auto& quests = playerinfo::Data_string[ST_characterdata_string::dailyQuestInfo];
  playerinfo::Data_string[ST_characterdata_string::dailyQuestReward] = "0#0#0#0#0#0";
  quests = "0*1*1#0*2*1#0*3*2";  // attendance is done, one of three duels, both victories
  ChangeUI(UI_STATE::lobby);
  EXPECT_EQ(badge(RedDot::quest), 2);
  tap(page().find("LobbyMenu/TopButton/Quest"));
  const Node first = diceQuest.find("QuestScrollView/Grid").child(0);
  EXPECT_EQ(first.textOf("QuestGage/Label"), "Max") << "quests that can be claimed must come first";
  sent.clear();
  tap(first.find("BtnReward/BtnRewardGet"));
  EXPECT_EQ(sent, std::vector<std::string>{"7,2,1,"});

  quests = "0*1*1#0*2*1#1*3*2";
  account(ST_characterdata_int::dailyQuestPoint) = 20;
  GameManager::ReceiveDataST("182,2,3$");
  EXPECT_TRUE(first.shown("BtnReward/BtnRewardComplete"));
  EXPECT_FALSE(diceQuest.shown("AchivementGauge/box/Box1/DiaFx01")) << "must wait until the bar has reached the box";
  run(1.2f);
  EXPECT_EQ(diceQuest.find("QuestScrollView/Grid").child(0).textOf("QuestGage/Label"), "1 / 3");
  EXPECT_TRUE(diceQuest.shown("AchivementGauge/box/Box1/DiaFx01"));
  sent.clear();
  tap(diceQuest.find("AchivementGauge/box/Box1"));
  EXPECT_EQ(sent, std::vector<std::string>{"7,1,2,"});
  tap(diceQuest.find("BtnClose"));
  run(0.5f);
  EXPECT_FALSE(diceQuest);
  EXPECT_TRUE(uiRoot().find("base").findOptional("RewardGain(Clone)"));
  EXPECT_EQ(badge(RedDot::quest), 2);  // attendance and the box
}

int64_t offerEnd = 0;
std::vector<LobbyButton> offer() {
  if (GameManager::GetDatetimeNow() >= offerEnd) return {};
  return {{.name = "Offer", .icon = "IconPackage", .text = "Offer", .tap = [] { offerEnd = 0; }, .dot = 2, .end = offerEnd}};
}
const LobbyButtons offers{{LobbyEdge::right, 0, offer}};

TEST_F(Lobby, CountdownsCanEndAtTheSameTime) {
  Clock::setDeviceDate(Clock::realDate());  // restarts the clock, which then follows the game's ticks
  ChangeUI(UI_STATE::lobby);
  int ended = 0;
  for (const char* name : {"one", "another"}) {
    const Node label = create(name).add<Label>().node();
    countDown(label, GameManager::GetDatetimeNow() + secondMs, "", [&ended, label] {
      ++ended;
      destroy(label);
    });
  }
  run(3);
  EXPECT_EQ(ended, 2);
}

TEST_F(Lobby, ButtonsOfOffersAppearAndDisappear) {
  ChangeUI(UI_STATE::lobby);
  const Node column = page().find("LobbyMenu/TopButton/grid/List");
  EXPECT_FALSE(column.findOptional("Offer"));
  offerEnd = GameManager::GetDatetimeNow() + 26 * hourMs + 500;
  run(1.1f);
  EXPECT_EQ(column.textOf("Offer/Time/Label"), "1d 2h");
  EXPECT_TRUE(column.shown("Offer/RedDot"));
  tap(column.find("Offer"));
  run(1);
  EXPECT_FALSE(column.findOptional("Offer"));
}

TEST_F(Lobby, TrophyRoadRewardsAreClaimedInOrder) {
  std::vector<std::string> sent;
  playerinfo::Data_string[ST_characterdata_string::trophyreward] = "0#-1#1#1#0";
  // Rewards at 10, 30, 60 and 100 trophies.
  account(ST_characterdata_int::trophy) = account(ST_characterdata_int::highTrophy) = 70;
  ChangeUI(UI_STATE::lobby);
  tap(page().find("LobbyMenu/TopButton/VipPass/IconVipPass"));
  connections.SendPacket = [&](auto, const std::string& data, bool) { sent.push_back(data); };
  const auto reward = [](int milestone) {
    for (const Node item : TrophyRewardList.find("Reward/ScrollView/Grid").children())
      if (item.shown() && item.textOf("ReachTrophy/Label") == std::to_string(milestone)) return item.find("JustReward");
    return Node();
  };
  EXPECT_TRUE(reward(1).shown("Label")) << "must be marked as claimed";
  tap(reward(3));
  EXPECT_TRUE(sent.empty()) << "the second reward must be claimed first";
  tap(reward(2));
  EXPECT_EQ(sent, std::vector<std::string>{"16,2,,"});
  tap(reward(4));
  EXPECT_EQ(sent.size(), 1u) << "a reward out of reach must only show its description";
}

TEST_F(Lobby, ANewClassOpensTheNextAct) {
  account(ST_characterdata_int::grade) = 2;
  ChangeUI(UI_STATE::lobby);
  const Node gauges = page().find("LobbyMenu/GageBack");
  const float share = gauges.find("Gage").get<ProgressBar>()->value();
  GameManager::ReceiveDataST("102,12,1#1#2$");
  run(2);
  EXPECT_TRUE(gauges.shown("ClassUpEffect"));
  EXPECT_EQ(gauges.find("Gage").get<ProgressBar>()->value(), 0);
  ASSERT_TRUE(ClassPopup);
  tap(ClassPopup.find("BtnClose"));
  while (ClassPopup) Loop::tick();
  const auto land = page().find("ScrollView").get<ScrollView>();
  EXPECT_LT(land->share(), 0.45f) << "must start at the end of the previous act";
  EXPECT_TRUE(uiRoot().find("base").findOptional("cover"));
  run(5);
  EXPECT_GT(land->share(), 0.85f);
  EXPECT_FALSE(gauges.shown("ClassUpEffect"));
  EXPECT_EQ(gauges.find("Gage").get<ProgressBar>()->value(), share);
  EXPECT_FALSE(uiRoot().find("base").findOptional("cover"));
}

}  // namespace
