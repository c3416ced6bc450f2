// A duel in a real room of the battle server. The test mirrors this player's reports as those of the opponent, whose side
// nobody defends.
#include "battle/base/kinds.h"
#include "battle/base/object_pool.h"
#include "battle/board/character.h"
#include "battle/modes_live/battle_pvp.h"
#include "battle/weapons/collision_object.h"
#include "core/text_manager.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/touch.h"
#include "server/battle_room.h"
#include "server/message.h"
#include "server/new_account.h"
#include "server/set_up.h"
#include "tests/modes_live/accounts.h"
#include "tests/modes_local/local_battle_test.h"
#include "ui/ask_popup.h"
#include "ui/message_box.h"
#include "wire/received_texts.h"

using server::Channel;
using stage = LiveBattle::stage_type;
using wire::Totalpacket_type;
using wire::Totalpacket_type_battle;
using enum wire::Totalpacket_type_battle;

namespace {

struct Inbox final : server::Outlet {
  std::vector<std::string> texts;
  void send(std::string_view frame) override {
    wire::FrameReader frames;
    frames.add(frame);
    std::ranges::move(wire::ReceivedTexts().read(*frames.next()), std::back_inserter(texts));
  }
  void disconnect() override {}
};

struct Duel : LocalBattleTest {
  static constexpr const char* other = "zoe";
  std::vector<std::string> sentTexts;  // sent to the battle server
  std::vector<std::string> errors;
  bool isDisconnected = false;
  Inbox inbox, otherInbox;
  server::World world{server::Content(files::shippedFolder() / "data"),
                      server::Accounts(std::filesystem::temp_directory_path() / "duel_test.db"), Clock::steady,
                      Clock::steady, "127.0.0.1"};
  Ref<Battle_pvp> battle;

  void SetUp() override {
    logs::resetErrorOnce();
    logs::setSink([this](logs::Level level, std::string_view text) {
      if (level == logs::Level::error) errors.emplace_back(text);
    });
    GameManager::bUserAIMode = false;
    auto& connections = ProcessButton::connections;
    connections.isConnected = [](int) { return true; };
    connections.SendServerTCP = [this](const std::string& text, int channel) {
      if (channel != 0 || isDisconnected) return;
      sentTexts.push_back(text);
      sendToServer(FileManager::id, text);
      sendToServer(other, mirrored(text));
    };
    for (const std::string& player : {FileManager::id, std::string(other)}) createAccount(world, player);
    for (const auto channel : {Channel::match, Channel::battle}) {
      world.connections.open(channel, FileManager::id, inbox);
      world.connections.open(channel, other, otherInbox);
    }
    world.random.seed(1);
    ruleRandom = Random(1);
    mainScene::open();
  }
  void TearDown() override {
    for (const std::string& error : errors) ADD_FAILURE() << error;
    logs::setSink({});
  }
  // Opens a room for two players and runs until the battle has started.
  void begin(bool friends = false) {
    const auto room = std::make_shared<server::BattleRoom>(world, 1, 1, FileManager::id, other, friends);
    world.rooms.emplace(FileManager::id, room);
    world.rooms.emplace(other, room);
    for (const auto& [player, peer] : {std::pair(FileManager::id, std::string(other)), {other, FileManager::id}})
      sendToServer(player, "37,1|1|" + peer);
    ASSERT_TRUE(playUntil([] { return Battle_pvp::instance && Battle_pvp::instance->stagetype == stage::normal; }, 30));
    battle = Battle_pvp::instance;
    ASSERT_TRUE(playUntil([] { return BattleManager::instance->isRuneSpawnComplete; }, 5));
  }
  void sendToServer(const std::string& player, const std::string& text) {
    if (!text.empty()) server::receive(world, Channel::battle, {.user = player, .text = text});
  }
  // Returns the report that the opponent's machine would send for the same event. Empty for this player's own actions.
  static std::string mirrored(const std::string& text) {
    const size_t comma = text.find(',') + 1;
    const auto type = Totalpacket_type_battle(parseInt(text.substr(0, comma - 1)));
    std::string values = text.substr(comma);
    switch (type) {
      case killmonster: values.back() = values.back() == '1' ? '0' : '1'; break;
      case pt_settingSeed: {
        const size_t bar = values.find('|');
        values = values.substr(bar + 1) + "|" + values.substr(0, bar);
        break;
      }
      case EnterPVPRoom:
      case pt_waitForStart:
      case pt_PrepareWaveStart:
      case pt_PrepareBossSpawn:
      case pt_checkPartnerAllKill:
      case pt_sync: break;
      default: return "";
    }
    return text.substr(0, comma) + values;
  }
  void tick() {
    static int ticks = 0;
    if (++ticks % 6 == 0) world.tick();
    Loop::tick();
    for (const std::string& text : std::exchange(inbox.texts, {}))
      if (!isDisconnected) GameManager::ParsePacket(text);
  }
  bool playUntil(const std::function<bool()>& test, int seconds) {
    for (int i = 0; i < seconds * 60 && !test(); ++i) tick();
    return test();
  }
  std::string last(Totalpacket_type_battle type) const {
    const std::string number = std::to_string(int(type)) + ",";
    const auto found = std::ranges::find_if(sentTexts.rbegin(), sentTexts.rend(),
                                            [&](const auto& text) { return text.starts_with(number); });
    return found == sentTexts.rend() ? "never" : found->substr(number.size());
  }
  player& me() const { return *battle->my_player_me; }
  bool press(BattleMode::Button button, int slot = 0, bool drag = false) const {
    return battle->onbutton(true, button, slot, drag, drag);
  }
};

TEST_F(Duel, ContinuesUntilACastleFalls) {
  begin();
  ASSERT_TRUE(playUntil([] { return BattleManager::instance->isRuneSpawnComplete; }, 10));
  press(BattleMode::Button::auto_);
  const auto monsters = monstergenerate::instance;
  EXPECT_EQ(sent(Totalpacket_type::questClear).size(), 2u)
      << "must send one report for the battle itself, and one for its first wave";
  // Kills the opponent's monsters until the second wave.
  ASSERT_TRUE(playUntil(
      [&] {
        for (const auto& monster : std::vector(monsters->targets(false)))
          if (monster) monster->hp = 0, monsters->destroymonster(false, monster.node(), 0);
        return monsters->WaveCount == 2 && battle->stagetype == stage::normal;
      },
      200));
  EXPECT_GT(me().dice().size(), 2u);
  EXPECT_EQ(me().hp, 4);
  EXPECT_EQ(last(pt_settingSeed), formatText("{0}|{1}", battle->monsterHpSum / 2, battle->monsterHpSum_Enemy / 2));

  ASSERT_TRUE(playUntil([&] { return bool(battle->resultobj); }, 300));
  EXPECT_EQ(battle->stagetype, stage::finish);
  EXPECT_LT(battle->my_player_you->hp, 1);
  EXPECT_TRUE(battle->resultobj.shown("Dummy/player/Win"));
  EXPECT_EQ(sent(Totalpacket_type::BattleReward),
            std::vector{formatText("5,0#{0},False,zoe#0#0#1*0&2*0&3*0&4*0&5*0&#zoe", monsters->WaveCount)});
  EXPECT_EQ(std::ranges::count(last(pt_DamageMeterInfo_Req), '|'), 50);
  press(BattleMode::Button::finish1);
  EXPECT_EQ(last(pt_Logout), "");
  EXPECT_FALSE(LiveBattle::running());
}

// The server calculates a player's set-up from the account, and must get the same result as the player's game.
TEST_F(Duel, ServerCalculatesTheSameSetUp) {
  server::Account account = server::newAccount("me", world.content, Clock::steady());
  account.dice.add({"6", "6", "4", "1", "9"})[9] = "7";
  account[server::Number::deck1_2] = 6;
  for (int skin = 1; skin <= world.content.rows(server::Table::SkinDiceTemplate); skin += 2)
    account.skins.add({std::to_string(skin), "0", std::to_string(skin % 15 + 1)});
  account.bigRunes.add({"6", "1", "3"});
  account.bigRunes.add({"9", "2", "0"});
  account[server::Text::runePlaneData] = "&1#1#2#3#4#5*2#31#32#33#34#40*0#61#0#0#0#75&";
  account[server::Number::CurrentRunePlane] = 2;
  account[server::Number::selectedCastleType] = 1;
  account[server::Number::wincount] = 2;
  account[server::Number::losecount] = 1;
  account[server::Text::nickname] = "Mira";
  account[server::Text::MasteryData] = "0&1#2";
  const std::string nothing;
  ASSERT_TRUE(GameManager::ReceiveUserData(
      join(std::vector{std::string("1,True"), joinedNumbers(account), joinedTexts(account), joined(account.dice),
                       joined(account.bigRunes), joined(account.runes), nothing, nothing, nothing, nothing, nothing, nothing,
                       nothing, joined(account.skins), nothing, nothing},
           '|')));
  const std::string sentSetUp = LiveBattle::ownSetUp("5");
  EXPECT_EQ(record::write(server::setUpOf(account, world.content, record::read<wire::SetUp>(sentSetUp, '|')), '|'),
            sentSetUp);
}

TEST_F(Duel, ActionsTakeEffectWhenTheServerAnswers) {
  begin();
  player& own = me();
  playUntil([&] { return false; }, 6);  // time to earn the SP: the server rejects a faster gain
  own.earnSP(110);
  playUntil([&] { return false; }, 1);
  EXPECT_FALSE(press(BattleMode::Button::deck_character_levelup, 2)) << "a die can't be upgraded before the first summon";
  ASSERT_TRUE(press(BattleMode::Button::attack));
  EXPECT_FALSE(press(BattleMode::Button::attack)) << "only one summon may be pending";
  EXPECT_EQ(own.sp_mysp, 210) << "the price is due only when the server answers";
  EXPECT_TRUE(own.dice().empty());
  ASSERT_TRUE(playUntil([&] { return own.dice().size() == 1; }, 1));
  EXPECT_EQ(std::pair(own.sp_mysp, own.sp_button), std::pair(200, 20));

  ASSERT_TRUE(press(BattleMode::Button::deck_character_levelup, 2));
  EXPECT_FALSE(press(BattleMode::Button::deck_character_levelup, 3)) << "only one power-up may be pending";
  EXPECT_EQ(std::pair(own.sp_mysp, own.deck_character[2]->powUplevel), std::pair(100, 2));
  EXPECT_FALSE(battle->isPossiblePowerUp(true, 3));
  ASSERT_TRUE(playUntil([&] { return battle->isPossiblePowerUp(true, 3); }, 1));
  EXPECT_EQ(own.sp_mysp, 100);

  EXPECT_FALSE(press(BattleMode::Button::deck_character_levelup, 1, true)) << "must not fire a skill that isn't charged";
  own.isSpecialSkill_FireReady[1] = true;
  EXPECT_TRUE(press(BattleMode::Button::deck_character_levelup, 1, true));
  EXPECT_FALSE(press(BattleMode::Button::deck_character_levelup, 1, true)) << "the skill can be fired only once";
  own.TileIndexSendTCP[3] = GameManager::isReturning = true;
  battle->resume();
  EXPECT_TRUE(press(BattleMode::Button::attack))
      << "a new connection must clear pending requests, which will never be answered";
  EXPECT_EQ(last(FireSpecialSkill), "1");
}

// Abilities of dice must also reach the other machine.
TEST_F(Duel, AbilitiesOfDiceAreSentToTheServer) {
  const struct {
    dicekind kind;
    Totalpacket_type_battle type;
  } cases[] = {{dicekind::stunky, pt_installSubMissile},
               {dicekind::portal, pt_MonsterTeleport},
               {dicekind::sp_supply, BuffUp_SP},
               {dicekind::bloody, BuffUp_SP},
               {dicekind::space_matter, combinemonster}};
  Fighter owner;
  std::ranges::transform(cases, owner.dice.begin(), [](const auto& c) { return int(c.kind); });
  makeAccount(owner);
  begin();
  for (const auto& c : cases) {
    me().resetTileCharacter();
    sentTexts.clear();
    for (const int tile : {3, 4, 5}) me().place(tile, {int(c.kind), 7, 5, 3}, false);
    battle->WaveTime = 1e9f;  // no new monsters
    for (const bool isme : {true, false})
      for (const auto& monster : std::vector(monstergenerate::instance->monsterPool(isme)))
        monstergenerate::remove(*monster);
    const Node monster = monstergenerate::instance->SpawnMonster(true, 1, 70000, 1'000'000, 10, 1'000'000);
    monster.get<Monster>()->kind.speed /= 2;  // so that it is still on its path when Wonder Eggs hatch
    EXPECT_TRUE(playUntil([&] { return last(c.type) != "never"; }, 150)) << int(c.kind);
  }
  const auto& laid = CollisionObject::laid;
  EXPECT_NE(laid.begin(), laid.end()) << "the server must return the mine to this machine";
}

TEST_F(Duel, PausesWhenTheServerStopsAnswering) {
  begin();
  monstergenerate::instance->KillMonsterDict["1"] = 3;
  isDisconnected = true;
  EXPECT_FALSE(playUntil([] { return BattleManager::instance->isPause; }, 6));
  ASSERT_TRUE(playUntil([] { return BattleManager::instance->isPause; }, 4));
  EXPECT_TRUE(ProcessButton::messageBoxpopup) << "the game must offer to reconnect";
  EXPECT_EQ(sent(Totalpacket_type::killmonster), std::vector<std::string>{"56,1#,3#,"});
  const float time = BattleManager::instance->TotalTime;
  playUntil([] { return false; }, 2);
  EXPECT_EQ(BattleManager::instance->TotalTime, time);

  isDisconnected = false;
  GameManager::ParsePacket(formatText("0*23,{0},$", FileManager::id));  // the server resumes the battle
  playUntil([] { return false; }, 5);
  EXPECT_GT(BattleManager::instance->TotalTime, time + 4.5f) << "the silence must have no further effect";
}

TEST_F(Duel, IsUnaffectedByAnAbandonedOne) {
  begin();
  isDisconnected = true;
  ASSERT_TRUE(playUntil([] { return BattleManager::instance->isPause; }, 20));
  battle->abandon();
  isDisconnected = false;
  begin();
  EXPECT_FALSE(playUntil([] { return BattleManager::instance->isPause; }, 12))
      << "the battle must not pause while the server answers";
  EXPECT_GT(BattleManager::instance->TotalTime, 12);
}

TEST_F(Duel, BetweenFriendsPaysNoReward) {
  BattleManager::instance->isFriendMatch = true;
  begin(true);
  BattleManager::instance->battleObj.find("Surrender").get<TouchArea>()->click();
  ASSERT_TRUE(playUntil([] { return bool(ProcessButton::askpopupobj); }, 1));
  ProcessButton::askpopupobj.find("Yes").get<TouchArea>()->click();
  ASSERT_TRUE(playUntil([&] { return bool(battle->resultobj); }, 2));
  EXPECT_EQ(battle->stagetype, stage::giveUp);
  EXPECT_EQ(battle->resultobj.name(), "FriendResult(Clone)");
  EXPECT_TRUE(battle->resultobj.shown("Dummy/player/Lose"));
  EXPECT_TRUE(sent(Totalpacket_type::BattleReward).empty());
}

TEST_F(Duel, ContinuesWithoutTheOpponent) {
  begin();
  GameManager::ParsePacket("0*56,,$");
  ASSERT_TRUE(BattleManager::instance->isSoloPlaying);
  ASSERT_TRUE(playUntil([&] { return bool(battle->resultobj); }, 60)) << "the undefended battle must end";
  EXPECT_EQ(last(pt_changeRoomState), "2");
}

TEST_F(Duel, DiceOfAnAbsentOpponentStillTeleportMonsters) {
  begin();
  sendToServer(other, "30,");
  ASSERT_TRUE(playUntil([] { return BattleManager::instance->isSoloPlaying; }, 20));
  battle->WaveTime = 1e9f;  // no new monsters
  for (const int tile : {3, 4, 5}) battle->my_player_you->place(tile, {int(dicekind::portal), 7, 5, 3}, false);
  const auto monster = monstergenerate::instance->SpawnMonster(false, 1, 70000, 1'000'000'000, 10, 1'000'000'000);
  monster.get<Monster>()->kind.speed = 0;
  EXPECT_TRUE(playUntil([&] { return monster.get<Monster>()->TeleportCheck; }, 60));
}

// The opponent could run a modified game that never reports its boss as killed.
TEST_F(Duel, DoesNotWaitForTheOpponentsBoss) {
  begin();
  const auto monsters = monstergenerate::instance;
  const auto clear = [&](bool isme) {
    for (const auto& monster : std::vector(monsters->targets(isme)))
      if (monster) monster->hp = 0, monsters->destroymonster(isme, monster.node(), 0);
  };
  const auto bossComes = [&] {
    if (battle->stagetype == stage::bosstime) return monsters->targets(false).size() == 1;
    clear(true), clear(false);
    return false;
  };
  ASSERT_TRUE(playUntil(bossComes, 100));
  const auto boss = monsters->targets(false)[0];
  boss->kind.speed = 0;
  boss->hp = 1'000'000'000;
  isDisconnected = true;  // stops the mirrored report of the opponent
  clear(true);
  EXPECT_TRUE(playUntil([&] { return battle->hasReported; }, 1));
  isDisconnected = false;
  sendToServer(other, "30,");
  ASSERT_TRUE(playUntil([] { return BattleManager::instance->isSoloPlaying; }, 20));
  EXPECT_FALSE(battle->hasReported) << "a player who continues alone must wait for both bosses";
}

TEST_F(Duel, EmoticonsAreSentThroughTheServer) {
  begin();
  const Node screen = BattleManager::instance->battleObj, panel = screen.find("Player/PlayerEmoticon");
  panel.find("EmoticonContent/Scroll View/Grid").child(2).get<TouchArea>()->click();
  EXPECT_EQ(last(pt_SendEmoticon), "3");
  EXPECT_FALSE(panel.shown("GiveEmoticon"));
  ASSERT_TRUE(playUntil([&] { return panel.shown("GiveEmoticon"); }, 1));
  GameManager::ParsePacket("0*41,zoe,9$");
  ASSERT_TRUE(playUntil([&] { return screen.shown("Enemmy/EnemyEmoticon"); }, 1));
  EXPECT_EQ(screen.find("Enemmy/EnemyEmoticon/EmoticonToYou").child(0).name(), "Shine(Clone)")
      << "the emoticon must be the animated one";
  EXPECT_TRUE(playUntil([&] { return !panel.shown("GiveEmoticon") && !screen.shown("Enemmy/EnemyEmoticon"); }, 3));
}

}  // namespace
