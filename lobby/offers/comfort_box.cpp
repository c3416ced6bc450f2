// Who has lost several duels in a row is offered a box for watching a video.
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "lobby/chests/box_contents.h"
#include "lobby/shell/popup_queue.h"
#include "net/answers.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/windows.h"
#include "videos.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;

namespace ProcessButton {
namespace {

Window DiceChestObj{Until::page};

int classBox() {
  using enum UserClassDataTemplate_;
  return wire::comfortBoxOf(cell(mentalBox, int(playerinfo::Data_int[ST_characterdata_int::grade])), cell(mentalBox, 1),
                            number(systemDataTemplateID_::MentalBox, 2));
}

void MentalBoxPopup() {
  openWindow(DiceChestObj, "MenuTap/DiceStoreBox", OpenListPopupInLobby);
  showBoxContents(DiceChestObj, {wire::goodsType::box, classBox()});
  DiceChestObj.sprite("Buy/Icon", "IconYoutube");
  DiceChestObj.text("Buy/Label", TextManager::GetString("PB_TEXT_ADVERTISING"));
  onClick(DiceChestObj.find("Buy"), SendAdvertisingCheckInit, VideoReward::comfortBox);
}

void BattleReward(const GameManager::Reply& reply) {
  const int64_t today = playerinfo::Data_int[ST_characterdata_int::DailyHelpBoxMax];
  const int defeats = reply.number(13);
  if (defeats < wire::defeatsToComfort || today >= number(systemDataTemplateID_::MentalBox, 3) ||
      !canBeEarned(VideoReward::comfortBox))
    return;
  AddListPopupInLobby(MentalBoxPopup);
  SetIsEventPopup();
}

void watched(const GameManager::Reply&) { destroy(DiceChestObj); }  // the box opens, or it isn't offered any more

const GameManager::Replies replies{{wire::Totalpacket_type::BattleReward, BattleReward}};
const GameManager::Replies videos{{wire::PACKETTYPE::PT_advertising_checkinit, watched}};

}  // namespace
}  // namespace ProcessButton
