#include "player_info.h"
#include "core/util.h"

#include "core/game_data.h"
#include "core/playerinfo.h"
#include "engine/button.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/scroll_view.h"
#include "engine/widget.h"
#include "lobby/collection/dice_cards.h"
#include "lobby/shell/badges.h"
#include "lobby/shell/battle_history.h"
#include "lobby/shell/lobby.h"
#include "lobby/shell/notices.h"
#include "lobby/shell/post_box.h"
#include "lobby/shell/shortage.h"
#include "net/answers.h"
#include "nickname.h"
#include "settings.h"
#include "ui/ask_popup.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/windows.h"

using namespace GameDataManager;
using playerinfo::Data_int;
using playerinfo::ST_characterdata_int;

namespace ProcessButton {
namespace {

std::string numberText(ST_characterdata_int number) { return toText(Data_int[number], "N0"); }

int resetPrice() { return number(systemDataTemplateID_::UserInfoChangePrice, 2); }

// Counts all dice kinds except awakened ones, as an awakened die replaces its old form.
int totalKinds() {
  int kinds = 0;
  for (int kind = 1; kind < rows(Table::DiceTemplate); ++kind)
    kinds += cell(diceTemplate_::use, kind) == "1" && GameManager::gradeOf(kind) != GameManager::awakened;
  return kinds;
}

int64_t ownedKinds() {
  return std::ranges::count_if(playerinfo::inventory_Dice,
                               [](const auto& die) { return !playerinfo::isRented(die.second); });
}

bool hasFought() { return Data_int[ST_characterdata_int::wincount] > 0 || Data_int[ST_characterdata_int::losecount] > 0; }

void showBattles(Node grid) {
  grid.text("Win/Value", numberText(ST_characterdata_int::wincount));
  grid.text("Lose/Value", numberText(ST_characterdata_int::losecount));
  grid.text("WinRate/Value", playerinfo::GetPlayerWinRate() + "%");
  if (!hasFought()) grid.sprite("WinRate/ChangeIDButton", "button_grey");
}

// Shows a medal where each class begins, and scrolls to the player's position.
void showClasses(Node scroll) {
  const Node medals = scroll.find("Back/Grid"), gauge = scroll.find("Back/GageBack");
  int minTrophies = 0;
  for (int grade = 1; grade < rows(Table::UserClassDataTemplate); ++grade) {
    const Node item = GetPrefabsBase("Dice/PlayerInfo_item", medals);
    item.sprite("Icon", Util::medalOf(grade));
    item.text("Label", toText(minTrophies, "N0"));
    minTrophies = number(UserClassDataTemplate_::NeedNextTrophy, grade);
    if (minTrophies == 0) break;
  }
  medals.get<Grid>()->reposition();

  const float steps = float(medals.childCount() - 1),
              progress = float(Data_int[ST_characterdata_int::grade] - 1) + playerinfo::classProgress().share();
  const float share = std::clamp(progress / steps, 0.f, 1.f);
  gauge.get<ProgressBar>()->set(share);
  const float width = gauge.get<Widget>()->size().x, visibleWidth = width - 2 * gauge.position().x;
  const Node mark = gauge.find("Sprite/PlayerRate");
  mark.place({(share - 0.5f) * width, mark.position().y});
  mark.text("TrophyRate", numberText(ST_characterdata_int::trophy));
  scroll.get<ScrollView>()->moveTo({-std::clamp(share * width - visibleWidth / 2, 0.f, width - visibleWidth), 0});
}

void UserWinRateResetPopup() {
  if (!hasFought()) return SimpleMessageBox("PB_TEXT_WINRATE_FAIL");
  if (Data_int[ST_characterdata_int::crystal] < resetPrice()) return OnClickDiaMovePage();
  askpopup(eAskType::resestWinRate, std::to_string(resetPrice()), true, 0.2f);
}

const Questions questions{{eAskType::resestWinRate, {"GM_BELL", asks("PB_TEXT_WINRATE_MESSAGE_BUY"), [](const auto& price) {
                                                       sendpacketvalue(PACKETTYPE::PT_WinRate_Reset, parseInt(price[0]));
                                                     }}}};

void ClickUserInfoUpdate(const GameManager::Reply&) {
  if (PlayerInfoPopup) showBattles(PlayerInfoPopup.find("Grid"));
}
const GameManager::Replies replies{{wire::PACKETTYPE::PT_WinRate_Reset, ClickUserInfoUpdate}};

const LobbyPage lobbyHooks{UI_STATE::lobby,
                           {.built = [](Node) { onClick(lobbyProfile().find("TrophyGage"), clickuserinfo); }}};
const RedDotSigns signs{{"PlayerInfo(Clone)/BtnNotice/New", RedDot::notice},
                        {"PlayerInfo(Clone)/BtnMail/New", RedDot::post}};

}  // namespace

void clickuserinfo() {
  openWindow(PlayerInfoPopup, "Dice/PlayerInfo");
  const Node grid = PlayerInfoPopup.find("Grid");
  showNickname();
  showBattles(grid);
  grid.text("HighTrophy/Value", numberText(ST_characterdata_int::highTrophy));
  grid.text("HighWave/Value", numberText(ST_characterdata_int::highWave));
  grid.text("Power/Value", numberText(ST_characterdata_int::highCombatPower));
  grid.text("DiceFound/Value", std::to_string(ownedKinds()) + " / " + std::to_string(totalKinds()));
  grid.text("NickName/ChangeIDButton/Label", std::string(cell(systemDataTemplateID_::UserInfoChangePrice, 1)));
  grid.text("WinRate/ChangeIDButton/Label", Util::ToPrice(resetPrice()));
  onClick(grid.find("NickName/ChangeIDButton"), changenicknamepopup);
  onClick(grid.find("WinRate/ChangeIDButton"), UserWinRateResetPopup);
  onClick(PlayerInfoPopup.find("BtnRecord"), lobbymenupopup_BattleRecord);
  onClick(PlayerInfoPopup.find("BtnNotice"), lobbymenupopup_Notice);
  onClick(PlayerInfoPopup.find("BtnMail"), lobbymenupopup_PostBox);
  onClick(PlayerInfoPopup.find("BtnSetting"), lobbymenupopup_Setting);
  showClasses(PlayerInfoPopup.find("Scroll"));
  drawBadges();
}

void showNickname() {
  if (PlayerInfoPopup)
    PlayerInfoPopup.text("Grid/NickName/Value", playerinfo::Data_string[playerinfo::ST_characterdata_string::nickname]);
}

}  // namespace ProcessButton
