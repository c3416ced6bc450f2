#include "mission_packs.h"

#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/label.h"
#include "engine/scroll_view.h"
#include "engine/state.h"
#include "lobby/chests/box_contents.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "package_contents.h"
#include "product.h"
#include "purchase.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/windows.h"

using namespace GameDataManager;
using TextManager::GetString;

namespace ProcessButton {
namespace {

using enum MissionStoreTemplate_;
using playerinfo::ST_characterdata_string;

Window missionStorePopUpObj{Lasts::page};
PerLogin<int> shown;  // the product in the window

std::vector<int> missionsOf(const Product& pack) {
  std::vector<int> missions;
  for (int row = 1; row < rows(Table::MissionStoreTemplate); ++row)
    if (!cell(index, row).empty() && number(selltype, row) == pack.goods().at(0).which) missions.push_back(row);
  return missions;
}

enum class State { notBought, later, claimable, claimed };

// Returns the state of a mission that opens on a certain day. The account has the number of the next mission and the date
// from which it can be claimed.
State stateOfDay(int mission) {
  const std::string& progress = playerinfo::Data_string[number(linkdata, mission)];
  const int day = readInt(Util::getdataparse(progress, 1, '#')).value_or(0), missionDay = number(missionvalue, mission);
  if (day < 1) return State::notBought;
  if (day > missionDay) return State::claimed;
  const bool open = readDate(Util::getdataparse(progress, 0, '#')).value_or(0) < GameManager::GetDatetimeNow();
  return day == missionDay && open ? State::claimable : State::later;
}

State stateOf(int mission, const Product& pack) {
  constexpr std::string_view byTime = "1";
  if (pack.bought() < 1) return State::notBought;
  if (cell(missiontype, mission) == byTime) return stateOfDay(mission);
  const auto claimed = split(playerinfo::Data_string[ST_characterdata_string::MissionStoreReward], '#');
  if (std::ranges::count(claimed, cell(index, mission)) > 0) return State::claimed;
  return playerinfo::Data_int[number(linkdata, mission)] < number(missionvalue, mission) ? State::later : State::claimable;
}

// The flash lies above the list, because the server's reply redraws the list.
void claim(Node reward, int mission, int pack) {
  const Node flash = GetFxPrefab("GetReward_fx", reward.getAbove<ScrollView>().node());
  flash.placeWorld(reward.world());
  destroy(flash, 1);
  sendtotalpacket(Totalpacket_type::GetRewardMissionStore, mission, pack);
}

void drawMission(Node item, int mission, const Product& pack) {
  const State state = stateOf(mission, pack);
  const std::string kind(cell(selltype, mission));
  for (const auto& [label, key] :
       {std::pair{"CanGet", "PB_TEXT_MISSIONSTORETITLE"}, {"PackContent", "PB_TEXT_MISSIONSTOREDESC"}})
    item.text(label, formatText(GetString(key + kind), number(missionvalue, mission)));
  const Goods reward = goodsIn(rewardtype, mission);
  const Node icon = item.find("Reward");
  GameManager::SetSpriteAndNameForReactionReward(reward,
                                                 {.Obj = icon, .Amount = item.find("RewardLabel"), .uiButton = icon});
  if (reward.type == goodsType::box)
    onClick(icon, [=] { openBoxContents(reward.which, {"IconMissionPack", item.find("CanGet").get<Label>()->text()}); });
  constexpr std::array states{"PB_TEXT_NOBUY", "PB_TEXT_AFTERGET", "", "PB_TEXT_ALREADYGET"};
  item.text("State", GetString(states.at(size_t(state))));
  item.show("Ready", state == State::claimable);
  item.show("BtnGetReward", state == State::claimable);
  onClick(item.find("BtnGetReward"), claim, icon, mission, pack.row);
}

void draw() {
  missionStorePopUpObj.text("TitleText", Product{shown}.name());
  drawMissionPack(missionStorePopUpObj.find("Pack"), shown, Scroll::stays);
}

bool UpdateMissionStorePopUp(int product) {
  constexpr std::string_view missionPack = "10";
  if (cell(billingTemplate_::type, product) != missionPack) return false;
  shown = product;
  openWindow(missionStorePopUpObj, "Package/DailySummonPack");
  draw();
  return true;
}

void refresh(const GameManager::Record&) {
  if (missionStorePopUpObj) draw();
}

const ProductWindows window{UpdateMissionStorePopUp};
const GameManager::Records records{{wire::BT_::UpdateMissionStorePopUp, refresh}, {wire::BT_::UpdateStore, refresh}};

}  // namespace

void drawMissionPack(Node place, int product, Scroll scroll) {
  const Product pack{product};
  const Goods immediateReward = goodsIn(billingTemplate_::uniqueRewardtype, product);
  GameManager::SetSpriteAndNameForReactionReward(immediateReward,
                                                 {.Obj = place.find("Reward"), .ObjName = place.find("Count")});
  place.text("Label", pack.info());
  place.text("Mileage/Label", formatText(GetString("UI_Offer_Points"), pack.points()));
  place.text("BtnBuy/Price", pack.price());
  place.show("BtnBuy", !pack.soldOut());
  place.show("BuyTerms", !pack.soldOut() && inKorea());
  onClick(place.find("BtnBuy"), purchase, product);

  const Node grid = place.find("GrowScrollView/Grid");
  clear(grid);
  const std::vector<int> missions = missionsOf(pack);
  for (const int mission : missions) drawMission(GetPrefabsBase("Package/DailySummonPack_Item", grid), mission, pack);
  grid.get<Grid>()->reposition();
  const auto next = std::ranges::find_if(missions, [&](int mission) { return stateOf(mission, pack) != State::claimed; });
  const auto claimedCount = float(next - missions.begin());
  if (scroll == Scroll::stays && claimedCount > 0) return;  // `claimedCount` is 0 after a new purchase: start at the top
  const auto view = place.find("GrowScrollView").get<ScrollView>();
  view->reset();
  if (pack.bought() > 0 && claimedCount >= 5)
    view->springTo({0, std::min(claimedCount * grid.get<Grid>()->cell.y, view->scrollRange().y)}, 7);
}

int claimableMissions(int product) {
  const Product pack{product};
  return int(
      std::ranges::count_if(missionsOf(pack), [&](int mission) { return stateOf(mission, pack) == State::claimable; }));
}

}  // namespace ProcessButton
