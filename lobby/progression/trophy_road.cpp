#include "trophy_road.h"

#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/sprite.h"
#include "engine/widget.h"
#include "lobby/chests/box_contents.h"
#include "lobby/shell/count_up.h"
#include "lobby/shell/countdown.h"
#include "lobby/shell/lobby.h"
#include "lobby/store/package_contents.h"
#include "lobby/store/product.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/scroll_list.h"
#include "ui/windows.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_characterdata_string;
using TextManager::GetString;

namespace ProcessButton {
namespace {

int64_t trophies() { return playerinfo::Data_int[ST_characterdata_int::trophy]; }
int64_t highTrophies() { return playerinfo::Data_int[ST_characterdata_int::highTrophy]; }
bool hasPass() { return playerinfo::Data_int[ST_characterdata_int::RoyalPassRewardCheck] == 1; }

// One of the two rewards of a milestone.
struct Reward {
  int row = 0;
  bool needsPass = false;  // true: only with the season pass

  int score() const { return number(trophyReward_::Score, row); }
  Goods goods() const { return goodsIn(needsPass ? trophyReward_::vipRewardType : trophyReward_::rewardtype, row); }
  bool exists() const { return !needsPass || cell(trophyReward_::isVip, row) == "1"; }
  bool reached() const { return score() <= highTrophies() && (!needsPass || hasPass()); }

  bool hasState(std::string_view state) const {  // "1" can be claimed, "0" not yet, "-1" claimed
    const auto list = needsPass ? ST_characterdata_string::vipTrophyReward : ST_characterdata_string::trophyreward;
    const auto states = split(playerinfo::Data_string[list], '#');
    const size_t place = size_t(number(trophyReward_::id, row));
    return place < states.size() && states[place] == state;
  }
  bool claimable() const { return exists() && reached() && hasState("1"); }
  bool claimed() const { return hasState("-1"); }

  std::string icon() const {
    const Goods won = goods();
    const auto name = won.type == goodsType::box ? cell(boxTemplate_::trophyRewardIcon, won.which)
                                                 : cell(GoodsInfoTemplate_::trophyRewardIcon, int(won.type));
    return (needsPass ? "R" : "") + std::string(name);
  }
};

// Returns the first reward to claim on one side of the road, or none. Each side's rewards must be claimed in order.
std::optional<Reward> firstToClaim(bool needsPass) {
  for (const int row : GetUserTrophyRewardTemplate())
    if (const Reward reward{row, needsPass}; reward.claimable()) return reward;
  return {};
}

// Returns the first reward that can be claimed or, if there is none, the next milestone.
std::optional<Reward> nextReward() {
  const std::vector<int> rows = GetUserTrophyRewardTemplate();
  if (rows.empty()) return {};
  const auto free = firstToClaim(false), passReward = firstToClaim(true);
  if (free && (!passReward || free->row < passReward->row)) return free;
  if (passReward) return passReward;
  const auto next = std::ranges::find_if(rows, [](int row) { return !Reward{row}.reached(); });
  return Reward{next == rows.end() ? rows.back() : *next};
}

int placeOf(int row) {  // on the road
  const std::vector<int> rows = GetUserTrophyRewardTemplate();
  return int(std::ranges::find(rows, row) - rows.begin());
}

// The list

constexpr float milestoneDistance = 180;  // distance from one milestone to the next

// Returns how many places of the road are filled. Reaching a milestone's score fills its place up to the middle.
float filledPlaces(int64_t count) {
  const std::vector<int> rows = GetUserTrophyRewardTemplate();
  int64_t before = 0;
  float reached = 0;
  for (const int row : rows) {
    const int64_t score = Reward{row}.score();
    const float progress = float(count - before) / float(score - before);
    if (score > count) return reached > 0 ? reached - 0.5f + progress : progress / 2;
    before = score;
    ++reached;
  }
  return reached;
}

void claim(Node place, Reward reward) {
  SoundManager::Play(SoundType::SE_Reward);
  const auto first = firstToClaim(reward.needsPass);
  if (!first || first->row != reward.row) return SimpleMessageBox("PB_TEXT_ROYALPASS_PREVIOUS_REWARD");
  sendtotalpacket(reward.needsPass ? Totalpacket_type::GetVipTrophyReward : Totalpacket_type::GetTrophyReward,
                  cell(trophyReward_::id, reward.row));
  for (const char* sign : {"Cover", "Label"}) place.show(sign);
  place.show("GetFX", false);
  destroy(GetFxPrefab("GetReward_fx", place), 1);
}

void sellPass() { ShowPackageDetailpopUp(number(systemDataTemplateID_::DailySummonAndGrowPackageIndex, 3)); }

void showReward(Node place, Reward reward) {
  place.show(reward.exists());
  if (!reward.exists()) return;
  const bool open = reward.reached() && !reward.claimed();
  const Goods goods = reward.goods();
  GameManager::SetSpriteAndNameForReactionReward(goods, {.Obj = place, .Amount = place.find("Value")});
  if (goods.isPlain() || goods.type == goodsType::box) place.get<Sprite>()->setSprite("", reward.icon());
  place.show("GetFX", reward.claimable());
  place.show("Cover", !open);
  place.show("Label", reward.claimed());
  if (open) return onSilentClick(place, [=] { claim(place, reward); });
  onClick(place, [=] {
    if (goods.type == goodsType::box && !reward.claimed())
      openBoxContents(goods.which, {"IconHighTrophy", std::to_string(reward.score()),
                                    reward.needsPass && !hasPass() ? sellPass : std::function<void()>()});
    else if (!reward.claimed()) openGoods(goods);
  });
}

void SetTrophyRewardList_Item(Node item, int itemIndex) {
  const int row = GetUserTrophyRewardTemplate().at(size_t(itemIndex));
  item.text("ReachTrophy/Label", std::to_string(itemIndex + 1));
  item.sprite("ReachTrophy/BgNumeber", std::string(cell(trophyReward_::iconinfo, row)));
  showReward(item.find("JustReward"), {row, false});
  const Reward passReward{row, true};
  showReward(item.find("RoyalReward"), passReward);
  item.text("RoyalReward/Label", GetString("SVR_TEXT_GET"));  // visible once the reward is claimed
  item.show("Royal", passReward.exists());
  item.show("Lock", passReward.exists() && !hasPass());
}

void showNextRank() {
  const auto next = nextReward();
  if (!next) return;
  const Node panel = TrophyRewardList.find("Reward/NextRank/TrophyGage");
  panel.text("Label", formatText("{0:N0}/{1:N0}", trophies(), next->score()));
  TrophyRewardList.text("Reward/NextRank/RankLabel", std::to_string(placeOf(next->row) + 1));
  TrophyRewardList.fill("Reward/NextRank/TrophyGage", next->claimable() ? 1 : float(trophies()) / float(next->score()));
}

// Returns "Season 12", or a text saying that no season is running.
std::string seasonTitle() {
  const auto season = split(playerinfo::Data_string[ST_characterdata_string::SeasonData], '#');
  const auto begin = season.size() < 5 ? std::nullopt : readDate(season[1]), end = begin ? readDate(season[2]) : begin;
  if (!end || season[0] == "0") return GetString("UI_RoyalPassPopup_Title_NonSeason");
  const int64_t now = GameManager::GetDatetimeNow();
  if (now < *begin || now >= *end) return GetString("UI_RoyalPassPopup_Title_NonSeason2");
  return formatText(GetString("UI_RoyalPassPopup_Title_Season"), season[4].empty() ? season[0] : season[4]);
}

void TrophyRewardListSettingTime() {
  const auto end = seasonEnd();
  if (!end) return;
  TrophyRewardList.text("TitleText", seasonTitle());
  TrophyRewardList.text("Reward/Pass/RankTitleTxt", GetReamainTime(*end - GameManager::GetDatetimeNow()));
}

void showPass() {
  const std::vector<int> rows = GetUserTrophyRewardTemplate();
  const bool hasUnclaimed = hasPass() && std::ranges::any_of(rows, [](int row) {
                              const Reward passReward{row, true};
                              return passReward.exists() && !passReward.claimed();
                            });
  for (const char* light : {"Crown/light", "Activate/vipFX"}) TrophyRewardList.find("Reward/Pass").show(light, hasUnclaimed);
}

void draw() {
  showNextRank();
  showPass();
  const float length = milestoneDistance * float(GetUserTrophyRewardTemplate().size());
  const Node road = TrophyRewardList.find("Reward/ScrollView");
  for (const auto& [name, count] : {std::pair{"Gauge2", highTrophies()}, {"Gauge", trophies()}}) {
    const auto line = road.find(name).get<Widget>();
    line->resize({line->size().x, std::min(filledPlaces(count) * milestoneDistance, length)});
  }
  const Node player = road.find("GageFX"), line = road.find("Gauge");
  player.show(trophies() > 0);
  player.place(line.position() - Vec2{0, line.get<Widget>()->size().y});
  road.find("Grid").get<ScrollWrapper>()->RefreshAllItems();
}

void UpdateRewardList(const GameManager::Record&) {
  if (TrophyRewardList) draw();
}
const GameManager::Records records{{wire::BT_::UpdateRewardList, UpdateRewardList},
                                   {wire::BT_::UpdateStore, UpdateRewardList}};  // the store sells the pass

// Hides the season pass. The road then has only one side, which moves to the middle.
void hidePass() {
  for (const char* part : {"Reward/Pass", "Reward/PassName"}) TrophyRewardList.show(part, false);
  const Node road = TrophyRewardList.find("Reward/ScrollView");
  road.place(road.position() + Vec2{98, 0});
}

const LobbyPage button{UI_STATE::lobby, {.built = [](Node page) {
                         onClick(page.find("LobbyMenu/TopButton/VipPass/IconVipPass"), OnClickShowTrophyRewardList);
                       }}};

}  // namespace

std::optional<int64_t> seasonEnd() {
  return readDate(Util::getdataparse(playerinfo::Data_string[ST_characterdata_string::SeasonData], 2, '#'));
}

void showSeasonEnd(Node line) {
  countDown(line.find("LastTime"), seasonEnd().value_or(0), "", [line] { line.hide(); });
}

void OnClickShowTrophyRewardList() {
  const auto next = nextReward();
  if (!next) return;
  openWindow(TrophyRewardList, "RewardList/RewardList");
  const std::vector<int> rows = GetUserTrophyRewardTemplate();
  const auto passedCount = std::ranges::count_if(rows, [](int row) { return Reward{row}.score() <= trophies(); });
  // The list opens at a reward to claim or, if there is none, at the player's place.
  const float place = float(next->claimable() ? placeOf(next->row) : passedCount - 1);
  const auto list = TrophyRewardList.find("Reward/ScrollView/Grid").get<ScrollWrapper>();
  list->onItemRefresh = SetTrophyRewardList_Item;
  list->SpawnNewList("RewardList/RewardList_Item", int(rows.size()),
                     std::max(0.f, place - 1) / std::max(1.f, float(rows.size()) - 4));
  draw();
  const Product pass{number(systemDataTemplateID_::DailySummonAndGrowPackageIndex, 3)};
  TrophyRewardList.text("Reward/PassName/Pass", pass.name());
  if (!pass.isSold()) hidePass();
  onClick(TrophyRewardList.find("Reward/Pass/BgPass"), sellPass);
  UIManager::instance->repeat(
      "season", 0, 1, [] { TrophyRewardList ? TrophyRewardListSettingTime() : UIManager::instance->cancel("season"); });
}

}  // namespace ProcessButton

namespace GameManager {

void VipPassUpdate(Node pass, std::function<void(int64_t)> onCount) {
  using namespace ProcessButton;
  const auto reward = nextReward();
  if (!reward) return onCount(trophies());
  const std::vector<int> rows = GetUserTrophyRewardTemplate();
  const bool claimable = reward->claimable(), isFreeComplete = Reward{rows.back()}.claimed(),
             isPassComplete = Reward{rows.back(), true}.claimed();
  const bool hasPassReward = hasPass() && std::ranges::any_of(rows, [](int row) {
                               const Reward passReward{row, true};
                               return passReward.exists() && passReward.reached() && !passReward.claimed();
                             });
  const bool isComplete = !claimable && (isPassComplete || (!hasPass() && isFreeComplete));
  pass.sprite("Trophy/VipChest", reward->icon());
  for (const char* light : {"fullFx", "BgPass/Sprite/light"}) pass.show(light, hasPassReward);
  for (const char* light : {"Trophyfx", "Trophy/light"}) pass.show(light, claimable);
  pass.fill("SubGage", float(highTrophies()) / float(reward->score()));
  UILabelCountUp_Update(Counted::trophies, pass.find("TrophyNumber"), trophies(),
                        isComplete ? "" : "/" + toText(reward->score(), "N0"), [=, score = reward->score()](int64_t shown) {
                          pass.fill("Gage", claimable ? 1 : float(shown) / float(score));
                          onCount(shown);
                        });
  pass.show("Cover", isComplete);
  pass.show("Cover/Complete", isPassComplete);
  pass.text("Cover/TrophyNumber", GetString("PB_TEXT_ALLVIPREWARD"));
}

}  // namespace GameManager
