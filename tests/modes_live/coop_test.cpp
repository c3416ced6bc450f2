// A whole live co-op battle. The test plays the battle server, including the partner's part.
#include "battle/base/object_pool.h"
#include "battle/frame/battle_chat.h"
#include "battle/modes_live/battle_coop.h"
#include "battle/results/coop_result.h"
#include "engine/format.h"
#include "engine/text_input.h"
#include "net/answers.h"
#include "tests/modes_local/local_battle_test.h"

using stage = LiveBattle::stage_type;
using GameManager::BT_battle;
using wire::Totalpacket_type;
using enum wire::Totalpacket_type_battle;

namespace {

struct LiveCoop : LocalBattleTest {
  int wave = 0;
  std::vector<std::string> sentTexts;  // sent to the battle server
  std::vector<std::string> next;       // the battle server's messages, delivered one tick later
  std::vector<int> bossStages;
  Ref<Battle_coop> battle;

  LiveCoop() {
    GameManager::bUserAIMode = false;
    auto& connections = ProcessButton::connections;
    connections.isConnected = [](int) { return true; };
    connections.SendServerTCP = [this](const std::string& text, int channel) {
      if (channel == 0) sentTexts.push_back(text), answer(text);
    };
    begin(BattleManager::battletype::coop, 1);
    queueMessages("17," + setUp("me", "Me") + "$17," + setUp("u2", "Mira") + "$32,,77#77#2$19,," + seeds() +
                  "|me|1|u2|2|0$4,,10|2");
    for (int i = 0; i < 3; ++i) tick();
    battle = Battle_coop::instance;
  }
  static std::string setUp(const std::string& id, const std::string& name) {
    return id + "," + name +
           ",1200,0,5|135|1|3|2|3|3|3|4|3|5|3|0|0|0|0|0|0|0|0|0||0_1_0_0_0#0_1_0_0_0#0_1_0_0_0#0_1_0_0_0#0_1_0_0_0|1500|0|0|"
           "0|1|64|0_0_0_0_0_0_0_0|####";
  }
  static std::string seeds() {
    std::string text = "1";
    for (int i = 2; i <= 74; ++i) text += "#" + std::to_string(i * 97 % 10000);
    return text;
  }
  void queueMessages(const std::string& messages) { next.push_back("0*" + messages + "$"); }
  void deliverMessages() {
    for (const auto& text : std::exchange(next, {})) GameManager::ParsePacket(text);
  }
  void prepare() { queueMessages(formatText("42,,{0}|2$4,,5|2", ++wave)); }
  void answer(const std::string& text) {
    const auto fields = split(text, ',');
    const auto type = wire::Totalpacket_type_battle(parseInt(fields[0]));
    if (type == pt_waitForStart_coop || type == pt_checkPartnerAllKill) prepare();
    if (type == pt_PingCheck) queueMessages("73,,");
    if (type == pt_PrepareWaveStart) queueMessages("4,,1|2");
    if (type == pt_PrepareBossSpawn) bossStages.push_back(wave), queueMessages("4,,7|2");
    if (type != killmonsterMulti) return;
    const auto values = split(fields[1], '|');
    if (parseInt(values[2]) > 0) queueMessages("4,,2|2");
  }
  void tick() {
    Loop::tick();
    deliverMessages();
  }
  // Runs until `test` is true. Until stage `lastStage`, each monster dies as soon as it appears.
  bool playUntil(const std::function<bool()>& test, int seconds, int lastStage = 1000) {
    for (int i = 0; i < seconds * 60 && !test(); ++i) {
      tick();
      for (const bool isme : {true, false})
        for (const auto& monster : std::vector(monstergenerate::instance->targets(isme))) {
          if (!monster || wave >= lastStage) continue;
          monster->hp = 0;
          monstergenerate::instance->destroymonster(monster->isme, monster.node(), 0);
        }
    }
    return test();
  }
  size_t count(wire::Totalpacket_type_battle type) const {
    return size_t(std::ranges::count_if(
        sentTexts, [&](const auto& text) { return text.starts_with(std::to_string(int(type)) + ","); }));
  }
};

TEST_F(LiveCoop, ServerControlsTheStagesUntilAMonsterGetsThrough) {
  ASSERT_TRUE(battle);
  EXPECT_EQ(battle->my_player_you->nickname, "Mira");
  ASSERT_TRUE(playUntil([&] { return bool(battle->resultobj); }, 36000, 56));
  EXPECT_EQ(wave, 56);
  EXPECT_EQ(bossStages, (std::vector{10, 20, 30, 40, 50, 52, 54, 56}));
  EXPECT_EQ(count(pt_checkPartnerAllKill), 55u) << "must report each stage once";
  EXPECT_EQ(battle->stagetype, stage::finish);

  for (int i = 0; i < 600; ++i) tick();  // late events must not end the battle a second time
  const auto rewards = sent(Totalpacket_type::BattleRewardCard);
  ASSERT_EQ(rewards.size(), 1u);
  EXPECT_TRUE(rewards[0].starts_with("35,56,True#77#u2,Mira#1200#")) << rewards[0];
  GameManager::ReceiveSereverData("13,True,35,12,0", rewards[0]);
  EXPECT_TRUE(battle->onbutton(true, BattleMode::Button::finish1, 0, false, false));
  EXPECT_EQ(sent(Totalpacket_type::BattleRewardCardAddReward).size(), 1u);
  EXPECT_EQ(count(pt_Logout), 1u);
  EXPECT_FALSE(LiveBattle::running());
}

TEST_F(LiveCoop, LeftoverMonstersAreRemovedAtTheNextStage) {
  const auto left = monstergenerate::instance->SpawnMonster(true, 1, 999, 100, 30, 100).get<Monster>();
  battle->changestage(stage::startwave);
  EXPECT_FALSE(left->isfield)
      << "monsters of the previous stage must go, as the partner's machine may already have finished it";
  BattleManager::instance->mySeedNumber = "2";
  monstergenerate::instance->SpawnBossForce_Coop();
  EXPECT_FALSE(monstergenerate::instance->FindMonsterByID(true, 0)) << "player 1's boss must come first on both machines";
}

TEST_F(LiveCoop, PartnersCanChat) {
  const Node screen = BattleManager::instance->battleObj, lines = screen.find("Chat/Scroll/Grid");
  for (const char* line : {"hi[c] you", "ready?"}) queueMessages(std::string("76,u2,") + line);
  tick();
  EXPECT_TRUE(screen.shown("Player/ChatIcon/Sprite"));
  screen.find("Player/ChatIcon/BtnEmoticon").get<TouchArea>()->click();
  ASSERT_EQ(lines.childCount(), 2);
  EXPECT_EQ(lines.child(0).textOf("Label"), "Partner: hi, you");
  EXPECT_FALSE(screen.shown("Player/ChatIcon/Sprite"));

  const auto input = screen.find("Chat/Label").get<TextInput>();
  const auto send = screen.find("Chat/Send").get<TouchArea>();
  input->set(" a#1 " + std::string(30, 'b'));
  EXPECT_EQ(screen.textOf("Chat/Label2"), "25/25");
  send->click();
  EXPECT_EQ(lines.child(2).textOf("Label"), "Me: a#1 " + std::string(20, 'b'));
  tick();
  EXPECT_EQ(sentTexts.back(), "53,a[s_3]1 " + std::string(20, 'b'));
  send->click();  // the field is empty, so this only closes the chat
  EXPECT_FALSE(screen.shown("Chat"));
  ProcessButton::ShowBattleChat(true);
  input->set("and on second thoughts");
  screen.find("Player/ChatIcon/BtnEmoticon").get<TouchArea>()->click();
  EXPECT_FALSE(screen.shown("Chat")) << "closing the chat must not send the text";
}

}  // namespace
