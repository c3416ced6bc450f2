// Opens and closes all windows and pages repeatedly. The back key or a tap beside a window must close it, and no objects may
// be left.
#include "ui/windows.h"

#include "battle/base/battle_manager.h"
#include "battle/modes_local/battle_idle.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/scroll_view.h"
#include "engine/touch.h"
#include "lobby/battle_entry/entry.h"
#include "lobby/battle_entry/friend_room.h"
#include "lobby/battle_entry/guardian_calculator.h"
#include "lobby/battle_entry/guardian_setting.h"
#include "lobby/battle_entry/hidden_fort.h"
#include "lobby/battle_entry/punitive_deck.h"
#include "lobby/collection/awakening.h"
#include "lobby/collection/dice_details.h"
#include "lobby/collection/mastery.h"
#include "lobby/collection/skins.h"
#include "lobby/profile/nickname.h"
#include "lobby/profile/player_info.h"
#include "lobby/progression/castle_popup.h"
#include "lobby/progression/daily_quest.h"
#include "lobby/progression/trophy_road.h"
#include "lobby/runes/rune_screen.h"
#include "lobby/shell/battle_history.h"
#include "lobby/shell/lobby.h"
#include "lobby/shell/notices.h"
#include "lobby/shell/shortage.h"
#include "lobby/social/friends.h"
#include "net/answers.h"
#include "tests/lobby/lobby_test.h"
#include "tools/text_faults.h"
#include "ui/ask_popup.h"
#include "ui/back_key.h"
#include "ui/message_box.h"
#include "ui/rewards.h"

using namespace ProcessButton;

namespace {

int countObjects(Node node) {
  int count = 1;
  for (const Node child : node.children()) count += countObjects(child);
  return count;
}

using GameDataManager::diceTemplate_;

int kindWith(diceTemplate_ column) {
  int kind = 1;
  while (readInt(GameDataManager::cell(column, kind)).value_or(0) == 0) ++kind;
  return kind;
}

struct Windows : LobbyTest {
  void SetUp() override {
    LobbyTest::SetUp();
    curUIState = UI_STATE::none;
    playerinfo::Data_int[playerinfo::ST_characterdata_int::coop_enter] = 1;
    auto& guardian = playerinfo::inventory_Guardian[1];
    for (size_t field = 0; field < guardian.size(); ++field) guardian[int(field)] = "1";
    go(UI_STATE::lobby);
  }
  // Changes the page and stops the small battle behind the lobby, which would create more objects.
  static void go(UI_STATE state) {
    ChangeUI(state);
    StopBattle_Idle();
    run(2);
  }
  static Node base() { return uiRoot().find("base"); }
};

const struct {
  const char* name;
  void (*open)();
} windows[] = {
    {"profile", clickuserinfo},
    {"nickname", changenicknamepopup},
    {"history", lobbymenupopup_BattleRecord},
    {"notices", lobbymenupopup_Notice},
    {"friends", OpenSociety},
    {"quests", onclicklobbyquestbutton},
    {"trophy road", OnClickShowTrophyRewardList},
    {"duel", [] { onclickpvpenter(true); }},
    {"co-op", [] { onclickpveenter(true); }},
    {"friend's room", [] { onclickWithFriendPvPEnter(Fight::duel); }},
    {"fort", OpenHiddenFortPopUp},
    {"guardians", OpenGuardianSetting},
    {"guardian's calculator", [] { OnClickGuardianAllEnhancePopup(1); }},
    {"decks for the hunt", [] { OpnePunitiveDeckSetting(); }},
    {"mastery", ShowMasteryPopup},
    {"runes", OpenRuneInventory},
    {"own die", [] { diceinfo_collect_usedice(1, {}); }},
    {"die to be found", [] { clickgetabledice(7); }},
    {"awakening", [] { ClickDice_Awake(kindWith(diceTemplate_::Awake), 0); }},
    {"skins", [] { SetSkinDicePage(kindWith(diceTemplate_::SkinIndex), 1, 0); }},
    {"castle", OnClickCastlePopUp},
    {"castle's levels", [] { getCastleBuffText_ALL(0); }},
    {"goods", [] { opengoodsdetailpopup({goodsType::gold, 100}); }},
    {"no gold", OnClickGoldMovePage},
    {"no diamonds", OnClickDiaMovePage},
    {"message", [] { MessageBox("GM_BELL", "text"); }},
    {"note", [] { DiceMessageBox("GM_BELL", "text"); }},
    {"help", [] { ShowHelpShortPopUp("GM_BELL", "GM_BELL"); }},
    {"question", [] { askpopup(eAskType::ResetQuest, "1"); }},
    {"event", [] { CreateEventMessageBox("GM_BELL", "GM_BELL", {}); }},
};

TEST_F(Windows, CloseByBackKeyAndByATapOutside) {
  go(UI_STATE::dicesetting);
  go(UI_STATE::lobby);
  for (const auto& window : windows) {
    SCOPED_TRACE(window.name);
    int before = 0;
    for (const bool byKey : {true, false, true}) {
      window.open();
      run(0.6f);
      const Node opened = base().children().back();
      if (byKey) {
        BackKeyManager::press();
      } else {
        const Node background =
            opened.findOptional("Back") ? opened.findOptional("Back") : opened.findOptional("Background");
        background ? background.get<TouchArea>()->click() : BackKeyManager::press();
      }
      run(3);  // until short notices have disappeared
      EXPECT_FALSE(opened);
      destroy(opened);
      if (before) EXPECT_EQ(countObjects(root()), before);
      before = countObjects(root());
    }
  }
}

std::vector<std::string> textsThatDoNotFit() {
  std::vector<std::string> faults;
  for (const auto& label : root().all<Label>())
    if (const std::string fault = label->node().visible() ? textFaults::of(*label) : ""; !fault.empty())
      faults.push_back('"' + label->text() + "\" of " + label->node().parent().name() + " " + fault);
  return faults;
}

TEST_F(Windows, FitTheirTextsInAllLanguages) {
  const std::vector<std::string> none;
  for (const std::string_view language : TextManager::languages) {
    SCOPED_TRACE(language);
    TextManager::SelectLanguage(language, false);
    for (const UI_STATE page : {UI_STATE::store, UI_STATE::dicesetting, UI_STATE::guild, UI_STATE::Event, UI_STATE::lobby}) {
      go(page);
      EXPECT_EQ(textsThatDoNotFit(), none) << "page " << int(page);
    }
    for (const auto& window : windows) {
      window.open();
      run(0.6f);
      EXPECT_EQ(textsThatDoNotFit(), none) << window.name;
      BackKeyManager::press();
      run(3);
    }
  }
}

TEST_F(Windows, LongNoticesScrollInsteadOfShrinking) {
  lobbymenupopup_Notice();
  const std::string letters(900, 'x');
  GameManager::ReceiveDataHeader("13,True,33,0#" + letters + "#" + letters + "##1##Lanterns##1#0##########0,0");
  tap(noticemessageListobj.find("BigNotice/Scroll View/Grid").child(0), "BtnMailGet");
  const Node view = noticemessageobj.find("ScrollView"), content = view.find("Grid/Content");
  const auto first = content.find("explanation").get<Label>(), second = content.find("explanation2").get<Label>();
  EXPECT_EQ(second->shownSize(), second->fontSize());
  EXPECT_GT(first.node().position().y - first->size().y, second.node().position().y);
  EXPECT_GT(view.get<ScrollView>()->scrollRange().y, 0);
}

TEST_F(Windows, PagesLeaveNoObjectsBehind) {
  int before = 0;
  for (int round = 0; round < 4; ++round) {
    for (const UI_STATE state : {UI_STATE::store, UI_STATE::dicesetting, UI_STATE::worldmap, UI_STATE::secret_temple,
                                 UI_STATE::battle_punitivewarLobby, UI_STATE::lobby})
      go(state);
    if (round > 1) EXPECT_EQ(countObjects(root()), before);
    before = countObjects(root());
  }
}

TEST_F(Windows, CloseWhenABattleStarts) {
  for (const auto& window : windows) {
    window.open();
    run(0.3f);
  }
  ChangeUI(UI_STATE::battle_totalwar);
  run(3);
  for (const Node child : base().children())
    EXPECT_TRUE(!child.shown() || child == BattleManager::instance->battleObj) << child.name();
}

}  // namespace
