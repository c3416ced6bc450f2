#include "capsule_news.h"

#include "capsule_machine.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/state.h"
#include "engine/tween.h"
#include "lobby/shell/lobby.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/rewards.h"

using TextManager::GetString;

namespace ProcessButton {
namespace {

struct State {
  std::string GachaInfoData;                   // time*player*type*value*count, separated by #; the newest last
  std::deque<std::string> GachaInfoDataQueue;  // waiting to run through the lobby
  int64_t lastQueued = 0;                      // when the last queued prize was won
};
PerLogin<State> s;

std::vector<std::string_view> notices() {
  return s->GachaInfoData.empty() ? std::vector<std::string_view>{} : split(std::string_view(s->GachaInfoData), '#');
}

std::string GetGachaNoticeText(std::string_view notice) {
  const auto fields = split(notice, '*');
  if (fields.size() < 4) return "";
  const Goods won(goodsType(readInt(fields[2]).value_or(0)), readInt(fields[3]).value_or(0),
                  fields.size() > 4 ? readInt(fields[4]).value_or(1) : 1);
  return formatText(GetString("PB_GACHA_NOTICE"), fields[1], getGoodsName(won), Util::ToPrice(won.count));
}

void ShowGachaNoticePopup() {
  static Window popup{Lasts::page};
  openWindow(popup, "DiceGacha/DiceGachaChat");
  const Node grid = popup.find("ScrollView/Grid");
  for (const auto notice : notices())
    GetPrefabsBase("DiceGacha/DiceGachaChat_Item", grid).text("chatId", GetGachaNoticeText(notice));
  grid.get<Grid>()->reposition();
  popup.show("Empty", notices().empty());
}

// Starts the next line of news once the previous one has ended. Waits while the player can't see it.
void showNextNotice() {
  const Node line = lobbyProfile().find("ItemNotice");
  if (s->GachaInfoDataQueue.empty()) return UIManager::instance->cancel("capsule news");
  if (GachaObj || !line.parent().visible() || line.shown()) return;
  line.show();
  line.text("Notice", GetGachaNoticeText(s->GachaInfoDataQueue.front()));
  s->GachaInfoDataQueue.pop_front();
  const auto tween = line.find("Notice").get<TweenPosition>();
  tween->onEnd([line] { line.hide(); });
  tween->restart();
}

// Queues only prizes won in the last few seconds. The server counts time in steps of 100 nanoseconds since the year 1.
void SetGachaInfoInLobby() {
  constexpr int64_t maxAge = 10 * secondMs, yearOneOffset = 62135596800000, ticksPerMs = 10000;
  const int64_t oldest = (GameManager::GetDatetimeNow() - maxAge + yearOneOffset) * ticksPerMs;
  for (const auto notice : notices()) {
    const int64_t wonAt = readLong(split(notice, '*')[0]).value_or(0);
    if (wonAt < oldest || wonAt <= s->lastQueued) continue;
    s->lastQueued = wonAt;
    s->GachaInfoDataQueue.emplace_back(notice);
  }
  if (!s->GachaInfoDataQueue.empty() && lobbyProfile()) UIManager::instance->repeat("capsule news", 0, 1, showNextNotice);
}

void receive(const GameManager::Record& record) {
  if (record.key.empty() || record.key == "0") return;
  s->GachaInfoData = record.key;
  SetGachaInfoInLobby();
  const bool isPulling = GachaObj && GachaObj.find("Cover").shown();  // the news would reveal what is in the capsules
  if (!isPulling) UpdateGachaInfoData();
}
const GameManager::Records records{{wire::BT_::UpdateGachaInfoData, receive}};

}  // namespace

void UpdateGachaInfoData() {
  if (!GachaObj) return;
  const auto all = notices();
  GachaObj.show("Chat", !all.empty());
  const auto latest = [&](size_t back) { return back < all.size() ? GetGachaNoticeText(all[all.size() - 1 - back]) : ""; };
  GachaObj.text("Chat/chatId2", latest(0));
  GachaObj.text("Chat/chatId", latest(1));
  onClick(GachaObj.find("Chat/back"), ShowGachaNoticePopup);
}

}  // namespace ProcessButton
