#include "hall_of_fame.h"

#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/skin_data.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "core/vip.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/sprite.h"
#include "engine/state.h"
#include "lobby/battle_entry/world_map.h"
#include "lobby/progression/trophy_road.h"
#include "net/answers.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/scroll_list.h"
#include "ui/windows.h"
#include "wire/record.h"

using namespace GameDataManager;
using GameManager::Record;
using playerinfo::Data_string, playerinfo::ST_characterdata_string;
using TextManager::GetString;

namespace ProcessButton {
namespace {

Window HallofFameobj{Lasts::page}, HallofFamerankobj{Lasts::page}, HallofFameRewardobj{Lasts::page};

struct State {
  HallofFameType board = HallofFameType::none;      // shown in the rankings and the rewards
  std::vector<std::string> rows;                    // data of the recycled list
  std::map<std::string, std::string> firstHolders;  // who reached each milestone first: name#class#...
};
PerLogin<State> s;

bool isClaimed(std::string_view milestone) {
  return std::ranges::count(split(Data_string[ST_characterdata_string::HallofFameRewardIndex], '#'), milestone) > 0;
}

// Returns the player's best value ever, where the account has it: a milestone once reached can always be claimed.
int64_t bestValue(HallofFameType board) {
  using enum HallofFameType;
  using playerinfo::Data_int, playerinfo::ST_characterdata_int;
  int64_t levels = 0;
  switch (board) {
    case pvp: return Data_int[ST_characterdata_int::duelsWon];
    case coop: return Data_int[ST_characterdata_int::highWave];
    case charLv:
      for (const auto& [key, die] : playerinfo::inventory_Dice)
        levels += parseInt(die[playerinfo::ST_Inventory_Dice::diceClass]);
      return levels;
    case trophy: return Data_int[ST_characterdata_int::missionWinCount];
    case gold: return Data_int[ST_characterdata_int::money];
    case dia: return Data_int[ST_characterdata_int::crystal];
    case vip: return Data_int[ST_characterdata_int::vip];
    case power: return Data_int[ST_characterdata_int::highCombatPower];
    default: return 0;
  }
}
constexpr std::array icons{"",         "icon_battle", "IconCoop", "IconDiceCard", "IconTrophy2",
                           "IconGold", "Dia",         "IconPass", "icon_power"};  // by board

int claimableCount(HallofFameType board) {
  const int64_t value = bestValue(board);
  int count = 0;
  for (int row = 1; row < rows(Table::HallofFameTemplate); ++row) {
    const std::string_view milestone = cell(HallofFameTemplate_::index, row);
    count += !milestone.empty() && number(HallofFameTemplate_::type, row) == int(board) &&
             value >= number(HallofFameTemplate_::need, row) && !isClaimed(milestone);
  }
  return count;
}

std::string boardText() { return std::to_string(int(s->board)); }
void requestBoard(HallofFameType board) { sendtotalpacket(Totalpacket_type::GetHallofFameType, board); }

// Rankings

struct Tab {
  const char* path;
  HallofFameType board;
};
constexpr Tab tabs[] = {{"AllTap/TrophyTap", HallofFameType::trophy},
                        {"AllTap/CooperateTap", HallofFameType::coop},
                        {"AllTap/PowerTap", HallofFameType::power}};

struct Die {
  int kind = 0, skin = 0;
  auto fields() { return std::tie(kind, skin); }
};
struct Person {
  std::string name, grade;
  record::List<std::vector<Die>, '*', '&'> deck;
  auto fields() { return std::tie(name, grade, deck); }
};
struct Row {
  int rank = 0;
  int64_t score = 0;
  Person player;
  std::string unused;
  Person partner;  // only in co-op; its name is empty if the player has never had one
  auto fields() { return std::tie(rank, score, player, unused, partner); }
};
Row rowIn(std::string_view text) { return record::read<Row>(text, '#'); }

void CreateHallofFrame_Dice(Node grid, const std::vector<Die>& deck) {
  clear(grid);
  for (const Die& die : deck) showDie(GetPrefabsBase("DiceHallOfFame/RankMyDice", grid).find("Sprite"), die.kind, die.skin);
  grid.get<Grid>()->reposition();
}

void tint(Node item, int rank) {
  const auto background = item.find("Bg").get<Sprite>();
  if (rank < 1 || rank > 3) background->setBottomColor({});
  else background->setBottomColor(parseColor(std::array{"86CCB7", "86BDCC", "B2B2B2"}[size_t(rank - 1)]));
  item.show("rank1", rank == 1);
}

void drawPerson(Node item, const Person& person, const char* name, const char* deck) {
  item.text(name, person.name);
  item.sprite("IconClass", Util::medalOf(person.grade));
  item.show("IconClass", !person.name.empty());
  CreateHallofFrame_Dice(item.find(deck), person.deck);
}

void drawRow(Node item, const Row& row, bool isOwn) {
  item.text("UserInfo/ScoreText", Util::ToPrice(row.score));
  item.sprite("UserInfo/IconTrophy", icons.at(size_t(s->board)));
  item.text("UserInfo/MyID", row.player.name);
  item.sprite("UserInfo/IconClass", Util::medalOf(row.player.grade));
  CreateHallofFrame_Dice(item.find("MyDiceGrid"), row.player.deck);
  showRank(item, row.rank, isOwn);
}

void drawPair(Node item, const Row& row, bool isOwn) {
  item.text("Cooperate/StageNumber", std::to_string(row.score));
  drawPerson(item.find("Cooperate/Player"), row.player, "MyID", "MyDiceGrid");
  drawPerson(item.find("Cooperate/Partner"), row.partner, "PartnerID", "PartnerDiceGrid");
  showRank(item, row.rank, isOwn);
}

void UpdateHallofFrame(Node item, int index) {
  const Row row = rowIn(s->rows.at(size_t(index)));
  drawRow(item, row, false);
  tint(item, row.rank);
}
void UpdateHallofFrame_Coop(Node item, int index) {
  const Row row = rowIn(s->rows.at(size_t(index)));
  drawPair(item, row, false);
  tint(item, row.rank);
}

void showClaimable() { HallofFamerankobj.show("BtnRewards/RedDot", claimableCount(s->board) > 0); }

void showBoard(const std::string& board) {
  HallofFamerankobj.show();
  s->board = HallofFameType(parseInt(board));
  for (const Tab& tab : tabs) {
    HallofFamerankobj.show(tab.path + std::string("/TapOn"), tab.board == s->board);
    HallofFamerankobj.show(tab.path + std::string("/TapOff"), tab.board != s->board);
  }
  showClaimable();
}

void showList(std::string_view rows, const char* itemTemplate, Vec2 cell, void (*draw)(Node item, int index)) {
  s->rows.clear();
  for (const auto row : split(rows, '^'))
    if (!row.empty()) s->rows.emplace_back(row);
  const auto list = HallofFamerankobj.find("RankScroll/ScrollView/Grid").get<ScrollWrapper>();
  list->onItemRefresh = draw;
  list->cell = cell;
  list->SpawnNewList(itemTemplate, int(s->rows.size()));
}

void showOwn(const std::string& row, bool pair) {
  const Node singleRow = HallofFamerankobj.find("MyInformation"), pairRow = HallofFamerankobj.find("MyInformation2"),
             own = pair ? pairRow : singleRow;
  singleRow.show(!pair);
  pairRow.show(pair);
  const bool ranked = split(row, '#').size() > 1;
  own.show("RankingText", ranked);
  own.show("Cover", !ranked);
  if (ranked) (pair ? drawPair : drawRow)(own, rowIn(row), true);
}

void UpdateHallofFameTypeRank(const Record& record) {
  if (!HallofFamerankobj) return;
  if (record.key == "0") showBoard(record.data);
  if (record.key == "1") showList(record.data, "DiceHallOfFame/DiceHallOfFameRank_item", {614, -118}, UpdateHallofFrame);
  if (record.key == "2") showOwn(record.data, false);
  if (record.key == "3") showList(record.data, "DiceHallOfFame/DiceHallOfFameCo_item", {614, -158}, UpdateHallofFrame_Coop);
  if (record.key == "4") showOwn(record.data, true);
}

// All boards

void openRankings() {
  destroy(HallofFameobj);
  openWindow(HallofFamerankobj, "DiceHallOfFame/DiceHallOfFame");
  showSeasonEnd(HallofFamerankobj.find("Season"));
  for (const Tab& tab : tabs)
    onClick(HallofFamerankobj.find(tab.path + std::string("/TapOff")), [board = tab.board] { requestBoard(board); });
  onClick(HallofFamerankobj.find("BtnBoards"), onclickHallofFame);
  onClick(HallofFamerankobj.find("BtnRewards"), onclickHallofFameReward);
  HallofFamerankobj.hide();  // until the reply arrives
}

struct Tile {
  const char *path, *cover;
  size_t fields;
};
constexpr Tile tiles[] = {{"PvPWinRate", "CoverPvp", 3},   {"CooperateClear", "CoverCooperate", 4},
                          {"LevelStack", "CoverLevel", 4}, {"TrophyStack", "CoverTrophy", 4},
                          {"GoldStack", "GoldCover", 4},   {"DiaStack", "DiaCover", 4},
                          {"VipStack", "VipCover", 4}};

void openBoard(HallofFameType board) {
  openRankings();
  requestBoard(board);
}

void showLeader(const Tile& tile, HallofFameType board, const std::string& leader) {
  const Node card = HallofFameobj.find(tile.path);
  const auto fields = split(leader, '#');
  const bool isKnown = fields.size() >= tile.fields;
  for (const char* part : {"UserName", "UserMedal", "TrophyNumber"}) card.show(part, isKnown);
  card.show(tile.cover, !isKnown);
  onClick(card, [board] { openBoard(board); });
  if (!isKnown) return;
  card.text("UserName", fields[1]);
  card.sprite("UserMedal", Util::medalOf(fields[2]));
  card.text("TrophyNumber", Util::ToPrice(parseLong(fields[0])));
}

void UpdateHallofFame(const Record& record) {
  const int board = parseInt(record.key);
  if (board == 0) {
    destroy(HallofFamerankobj);
    openWindow(HallofFameobj, "DiceLobby/DiceHallOfFame_Lobby");
    HallofFameobj.show("VipStack", hasVipLevels());
  }
  if (HallofFameobj && board > 0 && board <= int(std::size(tiles)))
    showLeader(tiles[board - 1], HallofFameType(board), record.data);
}

// Milestones

void UpdateHallofFameIndexUser(const Record& record) {
  if (split(record.data, '#').size() > 2) s->firstHolders[record.key] = record.data;
}

void addMilestone(Node list, int row, int64_t value) {
  const std::string index(cell(HallofFameTemplate_::index, row));
  const int need = number(HallofFameTemplate_::need, row);
  const Node item = GetPrefabsBase("DiceLobby/DiceHallReward_Item", list);
  item.text("RewardName", formatText(GetHallOfFameTemplateData(row, HallofFameTemplate_::desc), Util::ToPrice(need)));
  item.text("Reward1st/RewardNumb", cell(HallofFameTemplate_::goldReward, row));
  item.text("Reward2st/RewardNumb", cell(HallofFameTemplate_::diaReward, row));
  const auto first = s->firstHolders.find(index);
  const bool hasHolder = first != s->firstHolders.end();
  item.show("First/FirstPlayer", hasHolder);
  item.show("First/NonPlayer", !hasHolder);
  if (hasHolder) {
    const auto holder = split(first->second, '#');
    item.text("First/FirstPlayer/Label", holder[0]);
    item.sprite("First/FirstPlayer/medal", Util::medalOf(holder[1]));
  }
  const bool reached = value >= need, open = reached && !isClaimed(index);
  item.show("BtnReward/BtnRewardGet", open);
  item.show("BtnReward/BtnRewardComplete", !open);
  item.text("BtnReward/BtnRewardComplete/RewardGet", GetString(reached ? "GM_TEXT_COMPLETE" : "GM_TEXT_NOCOMPLETE"));
  onClick(item.find("BtnReward/BtnRewardGet"),
          [index] { sendtotalpacket(Totalpacket_type::GetHallofFameReward, boardText(), index); });
}

void UpdateHallofFameReward(const Record& record) {
  if (!HallofFameRewardobj) return;
  const int64_t value = parseLong(record.data);
  const Node list = HallofFameRewardobj.find("ScrollView/Grid");
  clear(list);
  for (int row = 1; row < rows(Table::HallofFameTemplate); ++row)
    if (!cell(HallofFameTemplate_::index, row).empty() && cell(HallofFameTemplate_::type, row) == boardText())
      addMilestone(list, row, value);
  list.get<Grid>()->reposition();
}

const GameManager::Records records{{wire::BT_::UpdateHallofFame, UpdateHallofFame},
                                   {wire::BT_::UpdateHallofFameTypeRank, UpdateHallofFameTypeRank},
                                   {wire::BT_::UpdateHallofFameIndexUser, UpdateHallofFameIndexUser},
                                   {wire::BT_::UpdateHallofFameReward, UpdateHallofFameReward}};
const MapPlaces places{{"HallOfFame", OnClickHallofFameTempTrophyRank, [] {
                          int count = 0;
                          for (const Tab& tab : tabs) count += claimableCount(tab.board);
                          return count;
                        }}};

}  // namespace

std::string ordinalText(int place) {
  const int last = place % 10;
  const bool regular = last < 1 || last > 3 || place / 10 % 10 == 1;
  return std::to_string(place) + GetString(regular ? "PB_TEXT_RANKING" : "PB_TEXT_RANKING_" + std::to_string(last));
}

void showRank(Node item, int rank, bool isOwn) {
  const int maxRank = number(systemDataTemplateID_::RankingMax, 1);
  item.text("RankingText", isOwn && rank >= maxRank ? "+" + ordinalText(maxRank) : ordinalText(rank));
  item.sprite("RankBg", "RankFlag" + std::to_string(rank >= 1 && rank <= 3 ? rank : 4));
}

void OnClickHallofFameTempTrophyRank() { openBoard(HallofFameType::trophy); }

void onclickHallofFame() {
  s->board = HallofFameType::none;
  sendtotalpacket(Totalpacket_type::GetHallofFameMain);
}

void onclickHallofFameReward() {
  HallofFamerankobj.hide();
  if (s->board == HallofFameType::none) return;
  s->firstHolders.clear();
  openWindow(HallofFameRewardobj, "DiceLobby/DiceHallOfFame_Reward", [] {
    HallofFamerankobj.show();
    showClaimable();
  });
  HallofFameRewardobj.text("TitleText", GetString("GM_TEXT_HALLOFFAME" + boardText()));
  sendtotalpacket(Totalpacket_type::GetHallofFameRewardData, boardText());
}

}  // namespace ProcessButton
