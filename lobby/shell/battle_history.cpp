#include "battle_history.h"

#include "core/skin_data.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "lobby_buttons.h"
#include "net/answers.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/windows.h"
#include "wire/record.h"

namespace ProcessButton {
namespace {

using TextManager::GetString;

enum Field { kind, lost, name, grade = 4, gradeText, dice, points };

Node battles() { return diceHistory.find("HistoryScrollView/Grid"); }

void showSide(Node part, const std::vector<std::string_view>& battle, const std::string& outcome) {
  part.show();
  part.text("ClassText", battle[Field::gradeText]);
  part.sprite("IconClass", Util::medalOf(battle[Field::grade]));
  const bool isTutorial = battle[Field::name] == "Tutorial";
  part.text("ID", isTutorial ? GetString("UI_Tutorial_Coop_Result") : std::string(battle[Field::name]));
  part.text("WaveText", outcome);
}

// Draws the dice of a deck, written "kind*skin&kind*skin&", or "kind*kind*" if it has no skins.
void showDice(Node grid, std::string_view dice) {
  const bool hasSkins = dice.find('&') != dice.npos;
  for (const auto entry : record::list(dice, hasSkins ? '&' : '*')) {
    const Node icon = GetPrefabsBase("DicePopUp/BattleHistoryRecord_Dice", grid).find("Sprite");
    const auto die = split(entry, '*');
    showDie(icon, parseInt(die[0]), die.size() > 1 ? parseInt(die[1]) : 0);
  }
  grid.get<Grid>()->reposition();
}

void add(const std::string& data) {
  const auto battle = split(data, '#');
  if (battle.size() <= Field::points) return;
  const std::string points(battle[Field::points]);
  const Node item = GetPrefabsBase("DicePopUp/BattleHistoryRecord_Item", battles());
  if (battle[Field::kind] == "COOP") {
    showSide(item.find("Wave"), battle, GetString("GM_TEXT_WAVE") + points);
  } else {
    const bool won = battle[Field::lost] == "0";
    const Node part = item.find(won ? "Win" : "Lose");
    showSide(part, battle, GetString(won ? "GM_TEXT_WIN" : "GM_TEXT_LOSE"));
    part.text("WinPointBg/Label", (won ? "+" : "") + points);
  }
  showDice(item.find("Grid"), battle[Field::dice]);
}

void recordinfos(const GameManager::Record& record) {
  if (!diceHistory) return;
  if (record.key == "1") clear(battles());
  if (record.key == "2") add(record.data);
  if (record.key != "3") return;
  battles().get<Grid>()->reposition();
  diceHistory.show("EmptyMessage", battles().childCount() == 0);
}

const GameManager::Records records{{wire::BT_::recordinfos, recordinfos}};

std::vector<LobbyButton> menuEntry() {
  return {{.name = "BtnRecord",
           .icon = "icon_battle",
           .text = GetString("UI_History_Title"),
           .tap = lobbymenupopup_BattleRecord}};
}
const LobbyButtons menu{{LobbyEdge::menu, 30, menuEntry}, {LobbyEdge::mapMenu, 30, menuEntry}};

}  // namespace

void lobbymenupopup_BattleRecord() {
  openWindow(diceHistory, "DicePopUp/DiceHistory");
  sendtotalpacket(Totalpacket_type::GetBattleRecord);
}

}  // namespace ProcessButton
