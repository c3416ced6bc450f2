// The lobby's chest. It sells card boxes for keys. Opening them fills the gauge of the co-op box.
#include "box_contents.h"
#include "chest_opening.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/tween.h"
#include "lobby/shell/busy.h"
#include "lobby/shell/lobby.h"
#include "net/server_clock.h"
#include "ui/back_key.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/windows.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_characterdata_string;
using TextManager::GetString;
using Tunable = systemDataTemplateID_;

namespace ProcessButton {
namespace {

int64_t keys() { return playerinfo::Data_int[ST_characterdata_int::card]; }

int boxOfClass() {
  const int grade = std::max(int(playerinfo::Data_int[ST_characterdata_int::grade]), 1);
  return readInt(cell(UserClassDataTemplate_::cardBox, grade)).value_or(number(UserClassDataTemplate_::cardBox, 1));
}

void buy(int box, int count) {
  if (keys() < int64_t(number(Tunable::cardBox, 2)) * count) return SimpleMessageBox("SVR_TEXT_CARDBOX_LACK");
  if (*isBuying) return;
  *isBuying = Totalpacket_type::OpenCardBox;
  sendtotalpacket(Totalpacket_type::OpenCardBox, box, count);
}
void openCoopBox() { sendtotalpacket(Totalpacket_type::OpenCardBoxSpecial); }

// The co-op box can be opened once a week, if enough card boxes were opened before.
void showCoopBox() {
  const Node reward = DiceChestObj.find("Reward");
  const int64_t points = playerinfo::Data_int[ST_characterdata_int::cardboxpoint];
  const int neededPoints = number(Tunable::MulticardBox, 2);
  const int64_t cooldown = readDate(playerinfo::Data_string[ST_characterdata_string::openweekcardboxCool]).value_or(0) -
                           GameManager::GetDatetimeNow();
  DiceChestObj.fill("StackGauge", float(points) / float(neededPoints));
  DiceChestObj.text("StackGauge/Label", std::to_string(points) + " / " + std::to_string(neededPoints));
  const bool ready = cooldown <= 0 && points >= neededPoints;
  reward.text("LastTime", cooldown > 0 ? formatText(GetString("PB_TEXT_REMAINTIME"), GetReamainTime(cooldown))
                          : ready      ? GetString("PB_TEXT_CANOPEN")
                                       : "");
  reward.show("Light", ready);
  const Node box = reward.find("RewardBox");
  box.setAlpha(ready ? 1 : 0.55f);
  box.get<TweenRotation>()->enable(ready);
}

void OnClickLobbyChestBox() {
  SoundManager::PlaySoundStartPoint(SoundType::SE_BoxDrop, 0.3f);
  openWindow(DiceChestObj, "DiceChest/CooperateDiceChest");
  constexpr int firstBoxLesson = 8;
  if (playerinfo::Data_int[ST_characterdata_int::tutorialindex] == firstBoxLesson)
    BackKeyManager::ignore(DiceChestObj.find("BtnClose"));
  const int box = boxOfClass(), price = number(Tunable::cardBox, 2), bulkCount = number(Tunable::MulticardBox, 1);
  showBoxContents(DiceChestObj, {goodsType::box, box});
  for (const auto& [button, count] : {std::pair{"One", 1}, {"Ten", bulkCount}}) {
    const Node offer = DiceChestObj.find(button);
    offer.text("Label", formatText("{0:N0}/{1}", keys(), price * count));
    if (keys() < price * count) offer.sprite("Btn", "button_grey");
    onClick(offer.find("Btn"), buy, box, count);
  }
  DiceChestObj.text("Ten/Count", "x" + std::to_string(bulkCount));
  GameManager::SetSpriteAndNameForReactionReward(goodsIn(Tunable::MulticardBox, 3),
                                                 {.Obj = DiceChestObj.find("Reward/RewardBox")});
  for (const char* part : {"CoopBox", "Reward/RewardBox"}) onClick(DiceChestObj.find(part), openCoopBox);
  onClick(DiceChestObj.find("Reward/RedDot"), DiceMessageBox, "PB_TEXT_COOPCARDTITLE", "PB_TEXT_COOPCARDDESC");
  DiceChestObj.get<Component>()->repeat("co-op box", 0, 1, showCoopBox);
}

void showButton(Node page) {
  const Node button = page.find("LobbyMenu/TopButton/ChestBox/IconChestBox");
  GameManager::SetSpriteAndNameForReactionReward({goodsType::box, boxOfClass()}, {.Obj = button.find("Box")});
  onClick(button, OnClickLobbyChestBox);
}
const LobbyPage button{UI_STATE::lobby, {.opened = showButton}};

}  // namespace
}  // namespace ProcessButton
