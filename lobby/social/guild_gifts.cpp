// Daily guild gifts: the more members buy something on a day, the more gifts every member can claim.
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/state.h"
#include "guild.h"
#include "lobby/shell/lobby.h"
#include "net/answers.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/screens.h"
#include "ui/windows.h"

using namespace GameDataManager;
using playerinfo::Data_string, playerinfo::ST_characterdata_string;
using TextManager::GetString;

namespace ProcessButton {
namespace {

Window GuildChargeRewardPopup{Lasts::page};
PerLogin<std::string> shownType;  // type of the gifts on display

int buyerCount() { return readInt(GameManager::Guild(*GameManager::MyGuildInfo)[wire::ST_Guild::guildcharge]).value_or(0); }
int buyersNeeded(int row) { return number(GuildChargeTemplate_::needCount, row); }
std::string claimed(int row) {
  return Util::getdataparse(Data_string[ST_characterdata_string::GuildCharge], number(GuildChargeTemplate_::dailyindex, row),
                            '#');
}

std::vector<int> giftsOf(std::string_view type) {
  std::vector<int> gifts;
  for (int row = 1; row < rows(Table::GuildChargeTemplate); ++row)
    if (!cell(GuildChargeTemplate_::index, row).empty() && cell(GuildChargeTemplate_::type, row) == type)
      gifts.push_back(row);
  return gifts;
}

void markClaimed(Node item) {
  item.show("Cover");
  item.show("Button", false);
}

void claim(Node item, int row) {
  markClaimed(item);
  sendtotalpacket(Totalpacket_type::GuildChargeReward, cell(GuildChargeTemplate_::index, row));
}

void goShopping() {
  destroy(GuildChargeRewardPopup);
  ChangeUI(UI_STATE::store);
}

void addGift(Node list, int row, bool isParticipant) {
  const Node item = GetPrefabsBase("DiceDailyCharge/DiceGuildChargeReward_item", list), button = item.find("Button");
  const int count = buyerCount();
  const bool open = count >= buyersNeeded(row);
  item.text("Title", formatText(GetString("UI_GuildChargePrefabName_Title"), buyersNeeded(row)));
  item.fill("Gauge", float(count) / float(buyersNeeded(row)));
  item.text("Gauge/Label", formatText("{0} / {1}", count, buyersNeeded(row)));
  button.text("Label", GetString(open ? "UI_DiceBigPopUp_BtnRewardGet" : "UI_GuildCharge_Button"));
  button.sprite(open ? "button_green" : "button_yellow");
  button.show(open || !isParticipant);
  if (open) onClick(button, [item, row] { claim(item, row); });
  else onClick(button, goShopping);
  if (claimed(row) == "1") markClaimed(item);
  const Node rewards = item.find("Grid");
  for (const Goods& goods : goodsIn(GuildChargeTemplate_::rt1, row, 5)) {
    const Node reward = GetPrefabsBase("DiceDailyCharge/DiceGuildChargeRewardItem_Item", rewards);
    GameManager::SetSpriteAndNameForReactionReward(
        goods, {.Obj = reward.find("Icon"), .Amount = reward.find("Label"), .uiButton = reward});
  }
  rewards.get<Grid>()->reposition();
}

void OpenGuildChargeReward(const std::string& type, const std::string& names) {
  openWindow(GuildChargeRewardPopup, "DiceDailyCharge/DiceGuildCharge");
  const auto participants = split(names, '#');
  const bool isParticipant = std::ranges::count(participants, Data_string[ST_characterdata_string::nickname]) > 0;
  const Node gifts = GuildChargeRewardPopup.find("Scroll View/Grid"), members = GuildChargeRewardPopup.find("Members/Grid");
  for (const int row : giftsOf(type)) addGift(gifts, row, isParticipant);
  gifts.get<Grid>()->reposition();
  for (const auto name : participants)
    if (!name.empty()) GetPrefabsBase("DicePopUp/DiceGuildChargeId_item", members).text("Label", name);
  members.get<Grid>()->reposition();
}

void GuildCharge(const GameManager::Reply& reply) { OpenGuildChargeReward(reply.text(3), reply.text(4)); }
void GuildChargeReward(const GameManager::Reply& reply) {
  drawGuildGiftDots(*shownType);                                         // the account has been updated
  if (!reply.success && GuildChargeRewardPopup) OnRefreshGuildCharge();  // the gift may be from yesterday
}
const GameManager::OnSuccess successes{{Totalpacket_type::GuildCharge, GuildCharge}};
const GameManager::Replies replies{{Totalpacket_type::GuildChargeReward, GuildChargeReward}};

}  // namespace

void OnRefreshGuildCharge() { sendtotalpacket(Totalpacket_type::GuildCharge); }

void drawGuildGiftDots(const std::string& chargeType) {
  *shownType = chargeType;
  const bool isClaimable = std::ranges::any_of(
      giftsOf(chargeType), [](int row) { return claimed(row) == "0" && buyerCount() >= buyersNeeded(row); });
  guildPage().show("GuildMap/BtnGuildCharge/RedDot", isClaimable);
  lobbyMenu().show("BtnWarOff/Notice1", isClaimable);
}

}  // namespace ProcessButton
