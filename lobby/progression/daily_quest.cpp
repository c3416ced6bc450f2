#include "daily_quest.h"

#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/state.h"
#include "engine/tween.h"
#include "engine/widget.h"
#include "lobby/shell/badges.h"
#include "lobby/shell/lobby.h"
#include "lobby/shell/reward_gain.h"
#include "lobby/shell/status_bar.h"
#include "lobby/store/mission_packs.h"
#include "lobby/store/product.h"
#include "net/answers.h"
#include "ui/ask_popup.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/windows.h"
#include "wire/listed_quest.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_characterdata_string;
using TextManager::GetString;

namespace ProcessButton {
namespace {

constexpr int attendance = 1;  // row of the attendance quest, which is shown above the list
enum Claimed { quest = 1, gaugeBox };

enum Tab { dailyQuests, dailySummons, growth };  // the last two are mission packs from the store

struct State {
  Tab tab = dailyQuests;
  int keys = 0;           // claimed; they fly to the chest when the window closes
  float gaugeShare = -1;  // how full the gauge was last, up to 1; -1: not drawn yet
};
PerLogin<State> s;

struct Quest {
  int place = 0, row = 0;  // in the account's list; in the table
  float progress = 0;
  bool claimed = false;
  std::string die{};  // the dice kind that the quest asks for

  float goal() const { return decimal(DailyQuestRewardTemplate_::MaxCount, row); }
  bool claimable() const { return !claimed && progress >= goal(); }
  int sortOrder() const { return claimed ? 2 : claimable() ? 0 : 1; }
};

std::vector<Quest> quests() {
  std::vector<Quest> all;
  const auto listed = wire::ListedQuest::readAll(playerinfo::Data_string[ST_characterdata_string::dailyQuestInfo]);
  for (size_t place = 0; place < listed.size(); ++place)
    if (const auto& [claimed, row, progress, die] = listed[place]; row > 0)
      all.push_back({int(place), row, float(progress), claimed != "0", die});
  std::ranges::stable_sort(all, {}, &Quest::sortOrder);
  return all;
}

void claim(int place, Claimed what) { sendtotalpacket(Totalpacket_type::OnClickDailyQuestButton, place, what); }

// The request names the quest and its place, as a new day may have put another quest there.
void confirmReset(const Quest& quest) {
  askpopup(eAskType::ResetQuest, formatText("{0},{1}", quest.place, quest.row), true);
}
void reset(const Question::Parts& quest) { sendtotalpacket(Totalpacket_type::ResetQuest, quest.at(0), "", "", quest.at(1)); }
const Questions questions{{eAskType::ResetQuest, {"GM_BELL", asks("PB_TEXT_QUESTRESET"), reset}}};

// Shows the rewards and the claim button, which the attendance and the quests of the list have in common.
void showRewards(Node item, const Quest& quest) {
  item.text("Reward1st/Label", std::string(cell(DailyQuestRewardTemplate_::GoldReward, quest.row)));
  item.text("Reward3st/Label", std::string(cell(DailyQuestRewardTemplate_::CardReward, quest.row)));
  const Node buttons = item.find("BtnReward");
  buttons.show("BtnRewardComplete", quest.claimed);
  buttons.show("BtnRewardGet", quest.claimable());
  buttons.show("BtnRewardGet/Buttonfx", quest.claimable());
  onSilentClick(buttons.find("BtnRewardGet"), [place = quest.place] { claim(place, Claimed::quest); });
}

std::string itemName(int place) { return "DiceQuest_Item" + std::to_string(place); }

void addItem(Node list, const Quest& quest) {
  const Node item = GetPrefabsBase("DiceQuest/DiceQuest_Item", list);
  item.rename(itemName(quest.place));
  showRewards(item, quest);
  item.text("Label", GetString(cell(DailyQuestRewardTemplate_::Title_key, quest.row)));
  const int die = readInt(quest.die).value_or(0);
  item.text("QuestName", formatText(GetString(cell(DailyQuestRewardTemplate_::Desc, quest.row)),
                                    die > 0 ? GetDiceTemplateData(die, diceTemplate_::name) : ""));
  const bool done = quest.progress >= quest.goal();
  item.fill("QuestGage", quest.progress / quest.goal());
  item.text("QuestGage/Label",
            done ? GetString("PB_TEXT_MAXLEVEL2") : formatText("{0:N0} / {1:N0}", quest.progress, quest.goal()));
  item.text("Reward4th/Label", std::string(cell(DailyQuestRewardTemplate_::dailyPoint, quest.row)));
  item.show("ResetIcon", !quest.claimed && playerinfo::Data_int[ST_characterdata_int::dailyQuestResetAbleCount] > 0);
  onClick(item.find("ResetIcon"), confirmReset, quest);
}

// The gauge

constexpr int boxes = 5;
using BoxColumn = dailyQusetGageRewardTemplate_;

int64_t points() { return playerinfo::Data_int[ST_characterdata_int::dailyQuestPoint]; }
bool isBoxClaimed(int box) {
  const auto states = split(playerinfo::Data_string[ST_characterdata_string::dailyQuestReward], '#');
  return size_t(box) < states.size() && states[size_t(box)] == "1";
}
bool isBoxClaimable(int box) { return !isBoxClaimed(box) && points() >= number(BoxColumn::requiredPoint, box); }

// Shows what is in a box that can't be opened yet. A second tap hides it.
void onClickDailyRewardGageRewardInfo(Node reward, int box) {
  static Node shown;
  std::vector<Goods> goods;
  for (const auto& [type, column] :
       {std::pair{goodsType::gold, BoxColumn::gold}, {goodsType::dia, BoxColumn::dia}, {goodsType::card, BoxColumn::card}})
    if (const auto value = cell(column, box); !value.empty() && value != "0") goods.emplace_back(type, parseLong(value));
  if (goods.empty()) return;
  const Node panel = reward.find("When" + std::to_string(goods.size()) + "Reward");
  const bool closes = shown == panel;
  shown.hide();
  shown = closes ? Node() : panel;
  if (closes) return;
  panel.show();
  for (size_t i = 0; i < goods.size(); ++i) {
    const Node place = panel.child(int(i));
    GameManager::SetSpriteAndNameForReactionReward(goods[i],
                                                   {.Obj = place.find("Icon"), .ObjName = place.find("RewardNumb")});
  }
}

Node chestOf(int box) { return diceQuest.find("AchivementGauge/box/Box" + std::to_string(box)); }

void shake(Node chest, bool on) {
  for (const Ref<Tween> tween : {Ref<Tween>(chest.get<TweenRotation>()), Ref<Tween>(chest.get<TweenPosition>())}) {
    tween->reset();
    tween->enable(on);
  }
  if (!on) chest.rotate(0);
}

void showBox(int box) {
  const Node chest = chestOf(box);
  clear(chest.find("grid"));
  const Node reward = GetPrefabsBase("DicePopUp/DiceReward_item", chest.find("grid"));
  chest.show("DiaFx0" + std::to_string(box), false);
  chest.get<Widget>()->setColor(isBoxClaimed(box) ? Color{154, 154, 154} : Color{});
  shake(chest, false);
  onSilentClick(chest, [=] {
    const bool open = isBoxClaimable(box);
    if (open) SoundManager::Play(SoundType::SE_GetKeyInQuest);
    if (open) claim(box, Claimed::gaugeBox);
    else if (!isBoxClaimed(box)) onClickDailyRewardGageRewardInfo(reward, box);
  });
}

// Makes a box glow and shake once the gauge has reached it and it can be opened.
void highlightBox(int box) {
  const Node chest = chestOf(box), glow = chest.find("DiaFx0" + std::to_string(box));
  if (glow.shown()) return;
  glow.show();
  chest.find("grid").child(0).show("Light");
  shake(chest, true);
}

// Fills the gauge step by step up to the day's points.
Routine updatedailyquestgage(float from, float to) {
  for (float value = from; diceQuest; value += 0.01f) {
    value = std::min(value, to);
    diceQuest.fill("AchivementGauge/prograssBar", value);
    for (int box = 1; box <= boxes; ++box)
      if (isBoxClaimable(box) && float(number(BoxColumn::requiredPoint, box)) <= std::round(value * 100)) highlightBox(box);
    if (value >= to) co_return;
    co_await RealSeconds(0.05f);
  }
}

void showGauge() {
  static RoutineRef gaugeAnimation;
  for (int box = 1; box <= boxes; ++box) showBox(box);
  const float now = std::min(float(points()) / 100, 1.f), before = std::exchange(s->gaugeShare, now);
  gaugeAnimation.stop();
  gaugeAnimation = UIManager::instance->start(updatedailyquestgage(before < 0 ? now : before, now));
}

// Shows the gain above an opened box, such as "+3".
void showGain(int box) {
  const Node gain = chestOf(box).find("GetFx");
  for (const auto& [part, column] : {std::pair{"present", BoxColumn::card}, {"present (1)", BoxColumn::dia}}) {
    const auto amount = cell(column, box);
    gain.show(part, !amount.empty() && amount != "0");
    gain.text(std::string(part) + "/Label", "+" + std::string(amount));
  }
  gain.show();
}

int packOf(Tab tab) { return number(systemDataTemplateID_::DailySummonAndGrowPackageIndex, tab); }
int dotOf(Tab tab) { return tab == dailyQuests ? dailyquestReddotCheck() : claimableMissions(packOf(tab)) > 0; }
void drawBadge() { setBadge(RedDot::quest, dotOf(dailyQuests) + dotOf(dailySummons) + dotOf(growth)); }

// Updates the badge, as a quest can also be finished in the lobby.
void onQuestsChanged(const GameManager::Record& record) {
  if (readInt(record.key) == int(ST_characterdata_string::dailyQuestInfo) && lobby())
    lobby()->after("quest badge", 0, drawBadge);
}

// Runs when the window has closed. Only now do the claimed keys fly to the chest.
void onClosed() {
  drawBadge();
  askForBadges();
  GameManager::UpdateUserInfo();
  if (const int keys = std::exchange(s->keys, 0)) PlayRewardGainEffect(goodsType::card, keys, {});
}

void OnClickStoreToQuestPopup(Tab tab);

void UpdateQuestPopUpType() {
  for (const auto& [tab, name] :
       {std::pair{dailyQuests, "QuestTap"}, {dailySummons, "DailySummonTap"}, {growth, "DailyDiaTap"}}) {
    const Node button = diceQuest.find("TapGrid").find(name);
    button.show(tab == dailyQuests || Product{packOf(tab)}.isSold());
    button.show("TopOff", tab != s->tab);
    button.show("Notice", dotOf(tab) > 0);
    if (tab == s->tab) onSilentClick(button, {});
    else if (tab == dailyQuests) onSilentClick(button, onclicklobbyquestbutton);
    else onClick(button, OnClickStoreToQuestPopup, tab);
  }
  const bool showsQuests = s->tab == dailyQuests;
  diceQuest.text("TitleText", showsQuests ? GetString("UI_DiceQuest_Title") : Product{packOf(s->tab)}.name());
  for (const char* part : {"AchivementGauge", "QuestScrollView", "DailyMission", "Sprite"})
    diceQuest.show(part, showsQuests);
  diceQuest.show("DailyPack", !showsQuests);
}

void OnClickStoreToQuestPopup(Tab tab) {
  s->tab = tab;
  UpdateQuestPopUpType();
  drawMissionPack(diceQuest.find("DailyPack"), packOf(tab), Scroll::toNextMission);
}

void UpdateMissionStorePopUp_Quest(const GameManager::Record&) {
  if (!lobby()) return;
  if (!diceQuest) return drawBadge();
  UpdateQuestPopUpType();
  if (s->tab != dailyQuests) drawMissionPack(diceQuest.find("DailyPack"), packOf(s->tab), Scroll::stays);
}

void showQuests() {
  const Node list = diceQuest.find("QuestScrollView/Grid");
  clear(list);
  for (const Quest& quest : quests()) {
    if (quest.row == attendance) showRewards(diceQuest.find("DailyMission"), quest);
    else addItem(list, quest);
  }
  list.get<Grid>()->reposition();
}

// Marks a quest as claimed at once. A moment later, it moves to the end of the list.
void markClaimed(const Quest& quest) {
  const bool isAttendance = quest.row == attendance;
  const Node item = isAttendance ? diceQuest.find("DailyMission")
                                 : diceQuest.find("QuestScrollView/Grid").findOptional(itemName(quest.place));
  if (!item) return;
  showRewards(item, quest);
  if (!isAttendance) {
    item.show("ResetIcon", false);
    s->keys += number(DailyQuestRewardTemplate_::CardReward, quest.row);
  }
  PlayRewardGainEffect(goodsType::gold, 100, item.find("BtnReward/BtnRewardComplete").world());
  UIManager::instance->after("DeleyupdateQuest", 1, [] {
    if (diceQuest) showQuests();
  });
}

// The server has paid a reward or sent new quests.
void updatequeststate(const GameManager::Record& record) {
  if (!diceQuest) return;
  SoundManager::Play(SoundType::Button15);
  UpdateQuestPopUpType();
  showGauge();
  const auto place = readInt(record.key);
  if (!place && record.key != "Gage") return showQuests();
  const int row = parseInt(record.data);
  if (place) return markClaimed({.place = *place, .row = row, .claimed = true});  // another quest may have taken its place
  s->keys += number(BoxColumn::card, row);
  showGain(row);
}
const GameManager::Records records{{wire::BT_::UpdateQuest, updatequeststate},
                                   {wire::BT_::characterdata_string, onQuestsChanged},
                                   {wire::BT_::UpdateMissionStorePopUp, UpdateMissionStorePopUp_Quest},
                                   {wire::BT_::UpdateStore, UpdateMissionStorePopUp_Quest}};

const RedDotSigns signs{{"Scroll/Grid/DiceLobby(Clone)/LobbyMenu/TopButton/Quest/Notice", RedDot::quest}};
const LobbyPage button{
    UI_STATE::lobby,
    {.built = [](Node page) { onSilentClick(page.find("LobbyMenu/TopButton/Quest"), onclicklobbyquestbutton); },
     .opened = [](Node) { drawBadge(); }}};

}  // namespace

void onclicklobbyquestbutton() {
  SoundManager::Play(SoundType::Button15);
  if (!diceQuest) openWindow(diceQuest, "DiceQuest/DiceQuest", onClosed);
  s->tab = dailyQuests;
  UpdateQuestPopUpType();
  showGauge();
  showQuests();
}

int dailyquestReddotCheck() {
  int count = int(std::ranges::count_if(quests(), &Quest::claimable));
  for (int box = 1; box <= boxes; ++box) count += isBoxClaimable(box);
  return count;
}

}  // namespace ProcessButton
