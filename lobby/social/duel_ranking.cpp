// The ranking of duels, which opens from the map's menu.
#include "core/skin_data.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "engine/state.h"
#include "hall_of_fame.h"
#include "lobby/shell/lobby_buttons.h"
#include "net/answers.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/scroll_list.h"
#include "ui/windows.h"
#include "wire/ranking.h"

namespace ProcessButton {
namespace {

Window diceRanking{Lasts::page};
PerLogin<std::vector<wire::RankedPlayer>> received, ranked;  // received so far; shown in the list

void rankingdata(const GameManager::Record& record) {
  received->push_back(record::read<wire::RankedPlayer>(record.data, '#'));
}

void drawPlayer(Node item, int index) {
  const wire::RankedPlayer& player = ranked->at(size_t(index));
  item.text("RankingText", ordinalText(player.rank));
  item.color("RankingText", parseColor(player.rank == 1 ? "FF7364" : player.rank <= 3 ? "FFE27A" : "FFFFFF"));
  const Node info = item.find("UserInfo");
  info.text("MyID", player.name);
  info.text("ScoreText", toText(player.score, "N0"));
  info.sprite("IconClass", Util::medalOf(player.grade));
  for (size_t i = 0; i < player.dice.size(); ++i)
    showDie(info.find("MyDiceGrid/Dice" + std::to_string(i + 1)), player.dice[i], 0);
}

void showRanking(const GameManager::Reply&) {
  ranked = std::exchange(*received, {});
  if (!diceRanking) return;
  const auto list = diceRanking.find("RankingScrollView/Grid").get<ScrollWrapper>();
  list->onItemRefresh = drawPlayer;
  list->SpawnNewList("DicePopUp/PVPRanking_item", int(ranked->size()));
}

const GameManager::Records records{{wire::BT_::rankingdata, rankingdata}};
const GameManager::OnSuccess successes{{PACKETTYPE::PT_GetPVPRankingData, showRanking}};

void lobbymenupopup_Ranking() {
  openWindow(diceRanking, "DicePopUp/DiceRanking");
  sendpacketvalue(PACKETTYPE::PT_GetPVPRankingData, int(HallofFameType::pvp));
}

std::vector<LobbyButton> menuEntry() {
  return {{.name = "Ranking",
           .icon = "IconHighTrophy",
           .text = TextManager::GetString("UI_Ranking_Title"),
           .tap = lobbymenupopup_Ranking}};
}
const LobbyButtons menu{{LobbyEdge::mapMenu, 20, menuEntry}};

}  // namespace
}  // namespace ProcessButton
