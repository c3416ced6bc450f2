// The season pass, which opens the second row of rewards on the trophy road, and the gift after each season.
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "engine/scroll_view.h"
#include "lobby/offers/daily_popups.h"
#include "lobby/progression/trophy_road.h"
#include "lobby/shell/countdown.h"
#include "lobby/tutorial/lobby_tutorial.h"
#include "net/answers.h"
#include "package_contents.h"
#include "product.h"
#include "purchase.h"
#include "season_rewards.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/windows.h"

using namespace GameDataManager;
using TextManager::GetString;

namespace ProcessButton {
namespace {

using playerinfo::ST_characterdata_string;

Window RoyalPassPopup{Lasts::page}, RoyalPassHelpPopup{Lasts::page}, RoyalPassNoticePopup{Lasts::page};

void OnClickRoyalPassHelpPopup() {
  openWindow(RoyalPassHelpPopup, "RewardList/StoreRewardPopUp");
  SettingGoodsInfoInBox(RoyalPassHelpPopup.find("CardObject/ScrollView/Grid"));
}

void OnClickRoyalPassPopup(const Product& pass) {
  openWindow(RoyalPassPopup, "RewardList/StoreRewardList");
  const std::string banner = Util::getdataparse(playerinfo::Data_string[ST_characterdata_string::SeasonData], 5, '#');
  if (!banner.empty() && banner != "0") RoyalPassPopup.sprite("Banner", banner);
  const auto end = seasonEnd();
  RoyalPassPopup.show("LastTime", end.has_value());
  if (end) countDown(RoyalPassPopup.find("LastTime"), *end, "UI_StoreRewardList_LastTime", [] { destroy(RoyalPassPopup); });
  RoyalPassPopup.text("Mileage/Label", formatText(GetString("UI_Offer_Points"), pass.points()));
  RoyalPassPopup.show("BuyPass/BuyTerms", inKorea());
  onClick(RoyalPassPopup.find("BuyPass/RedDot"), OnClickRoyalPassHelpPopup);
  RoyalPassPopup.text("BuyPass/BtnBuy/Buy", pass.price());
  onClick(RoyalPassPopup.find("BuyPass/BtnBuy"), [pass] {
    destroy(RoyalPassPopup);
    purchase(pass.row);
  });
}

int royalPass() { return number(systemDataTemplateID_::DailySummonAndGrowPackageIndex, 3); }

const ProductWindows window{[](int product) {
  if (product != royalPass()) return false;
  Product{product}.soldOut() ? SimpleMessageBox("SVR_TEXT_ALREADYBUY") : OnClickRoyalPassPopup({product});
  return true;
}};

// The gift after a season

// The gift can be claimed once the player has scrolled to the end of the note.
Routine CheckNoticeAllRead(Ref<ScrollView> note) {
  co_await Until([=] { return !note || note->scrollRange().y < 1 || note->share() >= 0.8f; });
  RoyalPassNoticePopup.find("Present/Obtain/Cover").hide();
}

void ShowRoyalPassSeasonNoticePopup() {
  openWindow(RoyalPassNoticePopup, "PopUp/SeasonNotice");
  RoyalPassNoticePopup.text("Present/DiaPresent/price", cell(systemDataTemplateID_::RoyalPassSeasonNoticeReward, 1));
  onClick(RoyalPassNoticePopup.find("Present/Obtain/ObtainTxt"), sendtotalpacket,
          Totalpacket_type::GetRoyalPassSeasonReward);
  UIManager::instance->start(CheckNoticeAllRead(RoyalPassNoticePopup.find("Note").get<ScrollView>()));
}

// The reply describes the last season: number#start#end#gift, or "0".
void CheckRoyalPassSeasonNoticePopup(const GameManager::Reply& reply) {
  if (readInt(Util::getdataparse(reply.text(3), 3, '#')).value_or(0) > 0) runWhenLobbyIsFree(ShowRoyalPassSeasonNoticePopup);
}

void GetRoyalPassSeasonReward(const GameManager::Reply&) { destroy(RoyalPassNoticePopup); }

bool requestNotice() {
  sendInBackground(Totalpacket_type::GetRoyalPassSeasonData);
  return true;
}

const DailyPopups notice{{40, requestNotice, false}};
const GameManager::Replies replies{{Totalpacket_type::GetRoyalPassSeasonData, CheckRoyalPassSeasonNoticePopup},
                                   {Totalpacket_type::GetRoyalPassSeasonReward, GetRoyalPassSeasonReward}};

}  // namespace
}  // namespace ProcessButton
