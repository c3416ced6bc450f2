// The boards of ranking events: the leaders, the rewards for each rank, and the time left.
#include "core/game_data_lookups.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/label.h"
#include "engine/state.h"
#include "guild.h"
#include "hall_of_fame.h"
#include "lobby/events/event_quests.h"
#include "lobby/shell/lobby_buttons.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/tabs.h"
#include "ui/windows.h"
#include "wire/ranking.h"

using namespace GameDataManager;
using GameManager::Record;
using TextManager::GetString;

namespace ProcessButton {
namespace {

using Event = EventRankingTemplate_;
using Band = EventRankingRewardTemplate_;

Window rankingeventobj{Lasts::page};  // there is only one board

struct State {
  std::string board;  // template of the open board
  int event = 0;
  int players = 0;
  int64_t end = 0;
};
PerLogin<State> s;

// Bands of ranks: "3rd", "4th ~ 10th", "1%~10%"

std::string bandText(const std::string& from, const std::string& to) {
  if (from.find('%') != std::string::npos) return from + "~" + to;
  const std::string last = ordinalText(parseInt(to));
  return from == to ? last : from + GetString("PB_TEXT_FROMRANKING") + last;
}

void addRewards(Node grid, int row) {
  constexpr int maxGoods = 10, maxAtFullSize = 4;
  for (const Goods& goods : goodsIn(Band::rt1, row, maxGoods)) {
    const Node reward = GetPrefabsBase("DiceEvent/GoldEvent_Reward_Item", grid);
    GameManager::SetSpriteAndNameForReactionReward(
        goods, {.Obj = reward.find("Icon"), .Amount = reward.find("Label"), .uiButton = reward});
  }
  grid.scaleTo(std::min(1.f, float(maxAtFullSize) / float(std::max(grid.childCount(), 1))));
  grid.get<Grid>()->reposition();
}

void addBands(Node list, int event) {
  for (const int row : filledRows(Band::id)) {
    if (cell(Band::type, row) != cell(Event::type, event)) continue;
    const std::string from(cell(Band::StartRank, row)), to(cell(Band::EndRank, row));
    const Node band = GetPrefabsBase("DiceEvent/GoldEventPopUp_RewardItem", list);
    band.text("Rank", bandText(from, to));
    band.sprite("Flag", from == to && from.size() == 1 && from <= "3" ? "RankFlag" + from : "RankFlag4");
    addRewards(band.find("Grid"), row);
  }
  list.get<Grid>()->reposition();
}

// Both boards

Node players() { return rankingeventobj.find("Standings/Grid"); }

void openBoard(const char* name, int event) {
  if (std::exchange(s->board, name) != name || !rankingeventobj) openWindow(rankingeventobj, name);
  s->event = event;
  const Node bands = rankingeventobj.find("Rewards/Grid");
  clear(players());
  clear(bands);
  rankingeventobj.show("Own", false);
  addBands(bands, event);
  rankingeventobj.text("Title", GetRankingEventTemplateData(event, Event::Title));
  showPicture(rankingeventobj.find("Texture"), cell(Event::Resource_Path, event));
  rankingeventobj.text("Description", GetString(cell(Event::Dsec, event)));
  rankingeventobj.get<UITaps>()->init();
}

// Fields: score, rank, name, and more depending on the board.
Node showPlayer(const char* itemTemplate, const std::string& kind, const std::vector<std::string_view>& fields) {
  const bool own = kind == "3";
  const Node item = own ? rankingeventobj.find("Own") : GetPrefabsBase(itemTemplate, players());
  item.show();
  const int rank = parseInt(fields[1]);
  item.sprite("Flag", "RankFlag" + std::to_string(rank >= 0 && rank < 3 ? rank + 1 : 4));
  item.text("Rank", std::to_string(rank + 1) + GetString("GM_RANKING"));
  item.text("Score", Util::ToPrice(saturate<int64_t>(parseFloat(fields[0]))));
  item.text("Unit", GetString(formatText("EVENTRANKING_SCORE{0}", cell(Event::type, s->event))));
  item.text("Name", fields[2]);
  if (!own) players().get<Grid>()->reposition();
  return item;
}

// Players

// Shows the button to the event's quests if the player has any.
void showQuests() {
  const int event = s->event;
  const auto all = rankingQuests();
  const auto own = std::ranges::find(all, event, &RankingQuests::event);
  const Node button = rankingeventobj.findOptional("BtnReward");
  const bool open = own != all.end() && !own->quests.empty() && periodOfRanking(event).isRunning();
  button.show(open);
  if (!open) return;
  button.show("RedDot", claimable(own->quests) > 0);
  onClick(button,
          [place = own - all.begin()] { sendtotalpacket(Totalpacket_type::OpenEventQuest, EventKind::ranking, place); });
}

void OpenRankingList(const Record& record) {
  if (record.key == "1") {
    const int event = parseInt(record.data);
    openBoard("DiceEvent/GoldEventRankPopUp", event);
    rankingeventobj.text("Time", periodOfRanking(event).text());
    return showQuests();
  }
  if (!rankingeventobj) return;
  const auto fields = GameManager::parts(record.data, '#', 3);
  const Node item = showPlayer("DiceEvent/GoldEventPopUp_UserList", record.key, fields);
  item.show("Emblem", fields.size() > 3);
  if (fields.size() > 3 && !fields[3].empty()) item.sprite("Emblem", GameManager::emblemSprite(fields[3]));
}

// Groups

void RankingeventGroupTime() {
  const Node time = rankingeventobj.find("Time");
  if (GameManager::GetDatetimeNow() >= s->end) return time.get<Label>()->cancel("RankingeventGroupTime");
  time.text(endsIn(s->end));
}

void OpenRankingList_Group(const Record& record) {
  const auto fields = split(std::string_view(record.data), '#');
  if (record.key == "1") {
    const int event = parseInt(fields[0]);
    const int count = fields.size() > 1 ? readInt(fields[1]).value_or(0) : 0;
    openBoard("DiceRankboard/DiceRankboard", event);
    s->players = count < 0 ? 1 : count;
    s->end = periodOfRanking(event).end + dayMs - secondMs;
    return rankingeventobj.find("Time").get<Label>()->repeat("RankingeventGroupTime", 0, 1, RankingeventGroupTime);
  }
  if (!rankingeventobj || fields.size() < 3) return;
  const Node item = showPlayer("DiceRankboard/DiceRankboard_Item", record.key, fields);
  if (fields.size() > 4) item.text("Finished", fields[4]);
  if (const int band = wire::rankBand(tables(), s->event, parseInt(fields[1]) + 1, s->players))
    GameManager::SetSpriteAndNameForReactionReward(goodsIn(Band::rt1, band),
                                                   {.Obj = item.find("Icon"), .Amount = item.find("Amount")});
}

const GameManager::Records records{{wire::BT_::UpdateEventQuest, [](const Record&) { showQuests(); }},
                                   {wire::BT_::rankingeventdata, OpenRankingList},
                                   {wire::BT_::rankingeventdata_Group, OpenRankingList_Group}};

// Each group event has a button in the lobby. Events for individual players are on the events page.

std::vector<LobbyButton> events() {
  std::vector<LobbyButton> buttons;
  for (const auto& [event, quests] : rankingQuests())
    if (event > 0 && cell(Event::isGroup, event) == "1" && periodOfRanking(event).isRunning(dayMs))
      buttons.push_back({.name = "UserRanking",
                         .icon = "IconCoop",
                         .text = GetString("EVENTRANKING_SHORT" + std::to_string(event)),
                         .tap = [event] { sendtotalpacket(Totalpacket_type::GetEventRankinList_Group, event); }});
  return buttons;
}
const LobbyButtons lobbyButtons{{LobbyEdge::left, 30, events}};

}  // namespace
}  // namespace ProcessButton
