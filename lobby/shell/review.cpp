// Asks players to rate the game and thanks them with diamonds. The server decides when.
#include "core/client_version.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/button.h"
#include "engine/format.h"
#include "engine/platform.h"
#include "lobby/tutorial/lobby_tutorial.h"
#include "net/reactions.h"
#include "ui/ask_popup.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/screens.h"

using TextManager::GetString;

namespace ProcessButton {
namespace {

enum Answer { later, agreed, never, thanked };

std::string_view tunable(int value) {
  using namespace GameDataManager;
  return cell(systemDataTemplateID_::ReviewEvent, value);
}

void sendAnswer(Answer answer) { sendtotalpacket(Totalpacket_type::AttendReviewEvent, answer); }

void UserReviewPopup() {
  if (playerinfo::Data_int[playerinfo::ST_characterdata_int::UserReviewCount] >= parseInt(tunable(2))) return;
  openWindow(askpopupobj, "PopUP/DiceAppraisalPopUp", {}, {"Later/BtnLater"});
  askpopupobj.text("Text", formatText(GetString("UI_ReviewPopup_Desc"), tunable(1)));
  AddOnClickEvent(askpopupobj.find("Later/BtnLater"),
                  [] { sendAnswer(askpopupobj.find("Toggle").get<Toggle>()->value() ? never : later); });
  onSilentClick(askpopupobj.find("Appraisal/BtnAppraisal"), [] { searchaskYesNo(true, eAskType::userReviewEvent, ""); });
}
const Questions questions{{eAskType::userReviewEvent, {.yes = [](const auto&) {
                             sendAnswer(agreed);
                             ChangeUI(UI_STATE::lobby);
                           }}}};

void UserReviewRewardPopup() {
  openWindow(askpopupobj, "PopUP/ThanksPopUp", [] { sendAnswer(thanked); }, {"BtnOk"});
  askpopupobj.text("DiaText", tunable(1));
}

void ReviewPopup(const std::vector<std::string_view>& values) {
  if (values[0] == "0") runWhenLobbyIsFree(UserReviewPopup);
  if (values[0] != "1") return;
  platform::openWeb(ClientVersion::storePage);
  UserReviewRewardPopup();
}
const GameManager::Reactions reactions{{wire::ReactionType::ReviewPopup, ReviewPopup}};

}  // namespace
}  // namespace ProcessButton
