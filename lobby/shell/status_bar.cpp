#include "status_bar.h"

#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "count_up.h"
#include "countdown.h"
#include "engine/format.h"
#include "lobby.h"
#include "lobby/offers/videos.h"
#include "lobby/progression/daily_quest.h"
#include "lobby/progression/guide_quest.h"
#include "lobby/progression/trophy_road.h"
#include "lobby/social/chat.h"
#include "lobby_buttons.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "purse.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"

using namespace GameDataManager;
using playerinfo::Data_int, playerinfo::ST_characterdata_int;
using playerinfo::Data_string, playerinfo::ST_characterdata_string;
using ProcessButton::UI_STATE, ProcessButton::VideoReward, ProcessButton::drawVideoButton, ProcessButton::cooldownEnd;

namespace GameManager {
namespace {

// The upper bar

void showProfile(Node bar) {
  const int64_t grade = Data_int[ST_characterdata_int::grade];
  UILabelCountUp_Update(Counted::dia, bar.find("Goods/Dia/Sprite/DiaCount"), Data_int[ST_characterdata_int::crystal]);
  UILabelCountUp_Update(Counted::gold, bar.find("Goods/Gold/Sprite/GoldCount"), Data_int[ST_characterdata_int::money]);
  bar.text("Profile/ID", Data_string[ST_characterdata_string::nickname]);
  bar.text("TrophyGage/Class", toText(playerinfo::combatPower(), "N0"));
  bar.sprite("Medal", Util::medalOf(grade));
  bar.text("TrophyNumber", toText(Data_int[ST_characterdata_int::trophy], "N0"));
  bar.fill("TrophyGage", playerinfo::classProgress().share());
}

// The middle page

void showChestBox(Node box) {
  const int64_t keys = Data_int[ST_characterdata_int::card];
  const int needed = number(systemDataTemplateID_::cardBox, 2);
  UILabelCountUp_Update(Counted::keys, box.find("NeedKey/Sprite/Label"), keys, "/" + std::to_string(needed),
                        [=](int64_t shown) {
                          for (const char* mark : {"IconChestBox/Get_fx", "Notice"}) box.show(mark, shown >= needed);
                        });
}

void showChat(Node bar) {
  const auto& [older, last] = *ProcessButton::lobbyChat;
  bar.text("chatId", TextManager::DataReplace(older));
  bar.text("chatId2", TextManager::DataReplace(last));
}

void showCoop(Node button) {
  const int64_t premium = Data_int[ST_characterdata_int::premiumPlus];
  button.text("PVECount", std::to_string(Data_int[ST_characterdata_int::coop_enter]) + "/" +
                              std::to_string(playerinfo::maxCoopTickets()));
  button.show("PremiumPlus", premium > 0);
  button.text("PremiumPlus/BgAd/Label", std::to_string(premium));
  drawVideoButton(button, VideoReward::coopTicket, Data_int[ST_characterdata_int::coop_enter] < 1);
}

// Draws the duel button. Duels pay more gold for some time after the player has watched a video.
void showDuel(Node button) {
  const int64_t end = cooldownEnd(VideoReward::burningTime);
  const bool isBurning = Data_int[ST_characterdata_int::isBurning] > 0 && end >= GetDatetimeNow();
  button.show("Burnnig", isBurning);
  ProcessButton::onClick(button.find("Burnnig"), ProcessButton::SimpleMessageBox, "SVR_TEXT_BURNING");
  if (isBurning) ProcessButton::countDown(button.find("Burnnig/Time"), end, "", [] { UpdateUserInfo(); });
  drawVideoButton(button, VideoReward::burningTime, !isBurning);
}

void showPage(Node menu, bool NoUpdateVipReward) {
  const auto next = float(playerinfo::classProgress().to);
  menu.fill("GageBack/HighGage", next == 0 ? 1 : float(Data_int[ST_characterdata_int::highTrophy]) / next);
  // Keys claimed in the quest window fly to the chest only when the window closes.
  if (!ProcessButton::diceQuest) showChestBox(menu.find("TopButton/ChestBox"));
  ProcessButton::announceGuideQuest();
  showChat(menu.find("Chat2"));
  showCoop(menu.find("BtnPVE"));
  showDuel(menu.find("Button"));
  if (NoUpdateVipReward) return;
  VipPassUpdate(menu.find("TopButton/VipPass"), [=](int64_t trophies) {
    menu.fill("GageBack/Gage", next == 0 ? 1 : float(trophies) / next);
    menu.text("TrophyNumber", toText(trophies, "N0"));
  });
}

// Keeps the upper bar visible on the map and in the cave, where the bar has another menu than in the lobby.
class UpperBar : public Component {
 public:
  void awake() override {
    show(true);
    UpdateUserInfo();  // the account may have changed in a battle
    repeat("menu", 0, 1, ProcessButton::drawMapMenu);
  }
  void onDestroy() override {
    if (UIManager::instance) show(false);  // null when the game closes
  }

 private:
  static void show(bool on) {
    ProcessButton::lobbyProfile().show(on);
    ProcessButton::lobbyProfile().show("WorldMap", !on);
    ProcessButton::lobbyProfile().show("BtnMenu", on);
    ProcessButton::lobbyProfile().show("BtnMenu/LobbyMenuPopup", false);
  }
};
const Registered<UpperBar> upperBar("UpperBar");

void updateuserinfo(const Record& record) { UpdateUserInfo(boolOr(record.data, false)); }
const Records records{{BT_::updateuserinfo, updateuserinfo}};

}  // namespace

void UpdateUserInfo(bool NoUpdateVipReward) {
  if (const Node bar = ProcessButton::lobbyProfile()) showProfile(bar);
  if (const Node page = ProcessButton::lobbyPage(UI_STATE::lobby)) showPage(page.find("LobbyMenu"), NoUpdateVipReward);
  ProcessButton::drawPurse();
}

}  // namespace GameManager
