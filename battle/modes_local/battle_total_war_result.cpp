// The result of a total war: the wave that was reached, and a box as its reward.
#include "battle/modes_local/battle_total_war.h"
#include "battle/results/result.h"
#include "battle/results/result_panel.h"
#include "core/playerinfo.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "net/answers.h"
#include "ui/click_binding.h"
#include "ui/screens.h"

using playerinfo::ST_characterdata_int;
using ProcessButton::UI_STATE;
using wire::Totalpacket_type;

namespace {

// Called when the entry has been paid. If another battle has begun meanwhile, the entry counts for the next war.
void EnterRandomTotalWar(const GameManager::Record& record) {
  if (!fight::isForLatestRequest()) return;
  if (record.key == "1") ProcessButton::ChangeUI(UI_STATE::battle_totalwar);
  if (record.key == "2") ProcessButton::ChangeUI(UI_STATE::battle_randomtotalwar);
}
const GameManager::Records records{{wire::BT_::EnterRandomTotalWar, EnterRandomTotalWar}};

}  // namespace

fight::Result Battle_RandomTotalWar::makeReport() const { return {Totalpacket_type::BattleRewardTotalWar, wave, playType}; }

void Battle_RandomTotalWar::openBox(bool empty) {
  resultobj.show("Dummy/Box", false);
  if (empty) return resultobj.text("Dummy/RewardName", TextManager::GetString("UI_Result_Nothing"));
  resultobj.show("Dummy/Burst");
  SoundManager::PlaySoundStartPoint(SoundType::SE_BoxOpen, 0.7f);
}

void Battle_RandomTotalWar::showResult() {
  resultobj = createResultPanel("Dice/RandomResult");
  SoundManager::StopBGM();
  SoundManager::Play(SoundType::Battle_Win);
  const Node mine = resultobj.find("Dummy/player");
  mine.text("UserInfo/id", playerinfo::Data_string[playerinfo::ST_characterdata_string::nickname]);
  mine.sprite("UserInfo/IconClass", Util::medalOf(playerinfo::Data_int[ST_characterdata_int::grade]));
  mine.text("WinRate/id", playerinfo::GetPlayerWinRate() + "%");
  mine.text("GetTrophy/id", Util::ToPrice(playerinfo::Data_int[ST_characterdata_int::trophy]));
  showDeck(mine.find("Dice"), *my_player_me);
  mine.text("TotalScore/HighWave", formatText(TextManager::GetString("UI_Result_Wave"), wave));
  resultobj.text("Dummy/RewardName", formatText(TextManager::GetString("RANDOM_BATTLE_REWARD_TEXT"), wave));

  const Node button = resultobj.find("Button");
  const auto claim = [this, button] {
    button.show("Open", false);
    button.show("OK");
    fight::sendResult(makeReport());
  };
  ProcessButton::onClick(button, [this, button, claim] {  // the first tap opens the box, the second one leaves
    if (button.shown("Open")) claim();
    else onbutton(true, Button::finish1, 0, false, false);
  });
  if (wave > 1 || allSpawned()) return;
  resultobj.show("Dummy/Box", false);  // the box may be empty; only the server knows
  resultobj.text("Dummy/RewardName", "");
  claim();
}
