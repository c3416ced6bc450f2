// After several lost duels in a row, the player is offered a box for watching a video.
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "lobby/chests/box_contents.h"
#include "lobby/chests/chest_opening.h"
#include "lobby/shell/popup_queue.h"
#include "net/answers.h"
#include "ui/click_binding.h"
#include "ui/windows.h"
#include "videos.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;

namespace ProcessButton {
namespace {

Window comfortBox{Lasts::page};

int classBox() {
  using enum UserClassDataTemplate_;
  return wire::comfortBoxOf(cell(mentalBox, int(playerinfo::Data_int[ST_characterdata_int::grade])), cell(mentalBox, 1),
                            number(systemDataTemplateID_::MentalBox, 2));
}

void MentalBoxPopup() {
  OnButtonClickSoundPlay();
  SoundManager::PlaySoundStartPoint(SoundType::SE_BoxDrop, 0.3f);
  openWindow(comfortBox, "MenuTap/DiceStoreBox", OpenListPopupInLobby);
  DiceChestObj = Node(comfortBox);  // the box bursts over this window
  showBoxContents(comfortBox, {wire::goodsType::box, classBox()});
  comfortBox.sprite("Buy/Icon", "IconYoutube");
  comfortBox.text("Buy/Label", TextManager::GetString("PB_TEXT_ADVERTISING"));
  onClick(comfortBox.find("Buy"), SendAdvertisingCheckInit, VideoReward::comfortBox);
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

// After the video, closes the offer and opens the next pop-up in the queue.
void onVideoEnded(const GameManager::Reply&) {
  destroy(comfortBox);
  SetIsEventPopup();
}

const GameManager::OnSuccess successes{{wire::Totalpacket_type::BattleReward, BattleReward}};
const GameManager::Replies videos{{wire::PACKETTYPE::PT_advertising_checkinit, onVideoEnded}};

}  // namespace
}  // namespace ProcessButton
