// The result of a duel: its screen, and the report to the server.
#include "wire/duel_result.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/frame/battle_frame.h"
#include "battle/results/damage_meter.h"
#include "battle/results/fight.h"
#include "battle/results/opponent_card.h"
#include "battle/results/result.h"
#include "battle/results/result_panel.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "net/answers.h"
#include "net/network_manager.h"
#include "ui/click_binding.h"
#include "ui/message_box.h"
#include "ui/requests.h"

using namespace GameDataManager;

namespace {

// Returns the text for a streak. If it has none, uses the longest shorter streak with a text.
std::string streakText(const std::string& key, int streak) {
  for (int i = std::min(streak, number(systemDataTemplateID_::WinStreakMax, 1)); i >= 0; --i)
    if (std::string text = TextManager::findString(key + std::to_string(i)); !text.empty()) return text;
  return "";
}

// Lights up one house per victory in a row, the newest one last. After a defeat, they go dark in the opposite order.
Routine lightHouses(Node street, int streak, bool won) {
  constexpr int houses = 10;
  streak = std::min(streak, houses);
  const auto light = [street](int house, bool on) { street.child(house).show("Lit", on); };
  for (int house = 0; house < streak && !won; ++house) light(house, true);
  co_await RealSeconds(won ? 1.2f : 0.8f);
  for (int i = 0; i < streak && street; ++i) {
    light(won ? i : streak - 1 - i, won);
    co_await RealSeconds(won ? 0.08f : 0.05f);
  }
}

void showWinStreak(Node panel, int streak) {
  panel.show("Icon", streak > 1);
  panel.text("Icon/Streak", "+" + std::to_string(streak));
  panel.text("backwin/WinSpecialText1", streakText("GM_TEXT_WINSTREAK_TITLE", streak));
  panel.text("backwin/WinSpecialText2", streakText("GM_TEXT_WINSTREAK", streak));
  if (streak > 1) SoundManager::Play(SoundType::Battle_Reward_WinStreak, 0.5f);
}

void BattleReward(const GameManager::Reply& reply) {
  const auto battle = BattleMode::current;
  const Node panel = battle ? battle->resultobj : Node();
  if (!panel || !fight::isForShownBattle()) return;
  const auto result = reply.read<wire::DuelResult>(3);
  const int winStreak = int(result.winStreak);
  SoundManager::StopBGM();
  SoundManager::Play(result.battle.trophies < 0 ? SoundType::Battle_Lose : SoundType::Battle_Win);
  const bool isLesson = playerinfo::Data_int[playerinfo::ST_characterdata_int::tutorialindex] <= 2;
  if (!isLesson && winStreak > 0 && panel.shown("backwin")) showWinStreak(panel, winStreak);
  if (winStreak > 0 && result.loseStreak < 1) battle->start(lightHouses(panel.find("Street"), winStreak, true));
  const Node detail = panel.find("Dummy/DetailScore");
  detail.show("RewardName2/Burnnig", result.burning.trophies + result.burning.gold > 0);
  for (const auto& [row, paid] : {std::pair{1, result.battle}, {2, result.streak}, {3, result.burning}}) {
    const Node line = detail.find("Grid/Result_item" + std::to_string(row));
    line.text("Trophy/Value", std::to_string(paid.trophies));
    line.text("Gold/Value", Util::ToPrice(paid.gold));
    line.text("Dia/Value", Util::ToPrice(paid.dia));
  }
  const int gold = int(result.gold()), gems = int(result.dia());
  const Node rewards = panel.find("ScrollTotal");
  const bool hasMore = !rewards.find("Grid").children().empty(), hasPayment = gold + gems > 0;
  rewards.show("Nothing", !hasMore && !hasPayment);
  ProcessButton::onClick(detail.find("RewardName1/Notice/RedDot"), ProcessButton::ShowHelpShortPopUp,
                         "PB_TEXT_CONSECUTIVEWIN_TITLE", "PB_TEXT_CONSECUTIVEWIN_DESC");
  ProcessButton::onClick(panel.find("Dummy/TotalScore/Arrow"), [panel] { GameManager::battleResult(panel); });
  detail.show();
  GameManager::isBattleResultOpen = false;
  if (!hasMore && hasPayment) GameManager::battleResult(panel);  // otherwise the middle would be empty
  battle->start(GameManager::UpdateNumIncrease(panel, int(result.change), gold, gems));
}
const GameManager::Replies replies{{wire::Totalpacket_type::BattleReward, BattleReward}};

Node openPanel(BattleFrame& battle, const char* name, bool won) {
  const Node panel = createResultPanel(name), sides = panel.find("Dummy");
  for (const bool isme : {true, false}) {
    const Node part = sides.find(isme ? "player" : "enemy");
    const player& owner = *GetPlayerbyBattle(isme);
    part.text("UserInfo/id", owner.nickname.empty() ? TextManager::GetString("UI_Result_You") : owner.nickname);
    part.text("GetTrophy/id", owner.trophy);
    part.show("Win", isme == won);
    part.show("Lose", isme != won);
    showDeck(part.find("Dice"), owner);
  }
  sides.text("player/WinRate/id", battle.my_player_you->winRate + "%");
  panel.show("backwin", won);
  panel.show("backLose", !won);
  panel.show("Button");
  ProcessButton::onClick(panel.find("Button"),
                         [&battle] { battle.onbutton(true, BattleMode::Button::finish1, 0, false, false); });
  ProcessButton::onClick(panel.find("DamageMeter/BgMeter"), ProcessButton::CreateDamageMeterPopup);
  CreateEnemyPopup(panel, battle.my_player_you, won, false);
  battle.start(revealResult(panel, won));
  return panel;
}

}  // namespace

Node openDuelResult(BattleFrame& battle, bool won, bool reportsWave) {
  const Node panel = openPanel(battle, "Dice/Result", won);
  if (!won)
    battle.start(lightHouses(panel.find("Street"),
                             int(playerinfo::Data_int[playerinfo::ST_characterdata_int::PVP_WinStreak]), false));
  std::string outcome = won ? "0" : "1";
  if (reportsWave) outcome += "#" + std::to_string(monstergenerate::instance->WaveCount);
  const std::string solo = battle.isLive() ? BattleManager::instance->isSoloPlaying ? "True" : "False" : "";
  fight::sendResult({wire::Totalpacket_type::BattleReward, outcome, solo, summaryOf(*battle.my_player_you)});
  return panel;
}

Node openFriendResult(BattleFrame& battle, bool won) {
  SoundManager::StopBGM();
  SoundManager::Play(won ? SoundType::Battle_Win : SoundType::Battle_Lose);
  return openPanel(battle, "Dice/FriendResult", won);
}
