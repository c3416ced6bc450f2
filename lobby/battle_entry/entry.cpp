#include "entry.h"

#include "battle/base/battle_manager.h"
#include "battle/base/object_pool.h"
#include "battle/modes_live/reconnect.h"
#include "coop_preparation.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "friend_room.h"
#include "lobby/collection/bag.h"
#include "lobby/collection/hidden_heroes.h"
#include "lobby/progression/trophy_road.h"
#include "lobby/shell/lobby.h"
#include "lobby/shell/shortage.h"
#include "matchmaking.h"
#include "net/central_manager.h"
#include "net/network_manager.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/windows.h"
#include "wire/prices.h"
#include "wire/requests.h"

using namespace GameDataManager;
using playerinfo::Data_int;
using playerinfo::ST_characterdata_int;
using TextManager::GetString;

namespace ProcessButton {
namespace {

using KzNetworkHelper::battle, KzNetworkHelper::chat, KzNetworkHelper::match;

void sendUserState(int state) {
  sendInBackground(Totalpacket_type::SetBattleInfo, "-1", state);
  GameManager::setUserState(state);
}

// Prepares for entering a duel or co-op: closes what is left of an earlier attempt. False if the player can't enter now.
bool prepareEntry(int type) {
  selectedMakeRoomType = type;
  if (curUIState != UI_STATE::lobby || !CheckHiddenHero()) return false;
  GameManager::endReconnect();
  if (GameManager::instance) GameManager::instance->connector(battle).DisConnect();
  GameManager::tempBattleInfo->clear();
  GameManager::isReturning = false;
  BattleManager::isFriendMatch = false;
  destroy(BattleSelectPopup);
  destroy(Matchingobj);
  return true;
}

void bindEntryButtons(Window& window, int type) {
  const auto bindButton = [&](const char* button, void (*open)(int)) {
    onClick(window.find(button), [&window, type, open] {
      if (!CheckHiddenHero()) return;  // the deck may have changed since the window opened
      destroy(window);
      open(type);
    });
  };
  bindButton("Withfriend", onclickWithFriendPvPEnter);
  bindButton("Quick", onclickWithFriendMatching);
}

// The lobby has two buttons for each type of battle. Only one of them is visible.
void highlightButton(int type) {
  using Names = std::array<const char*, 2>;
  const Node page = lobbyPage(UI_STATE::lobby);
  for (const char* name : type == Fight::duel ? Names{"LobbyMenu/Button", "LobbyMenu/TutorialButton/Button"}
                                              : Names{"LobbyMenu/BtnPVE", "LobbyMenu/BtnPrePVE"})
    if (const Node button = page.findOptional(name); button.visible())
      ObjectPoolManager::instance->GetPrefab("ButtonSolo_Fx_a01", button, 5);
}

void openEntry(Window& window, int type, bool isClick) {
  openWindow(window, entryWindow("Prepare", type), leaveEntry);
  bindEntryButtons(window, type);
  sendUserState(3);
  if (!isClick) return;
  connect(match);
  if (ObjectPoolManager::instance) highlightButton(type);
}

// Points a finger at the search button while the first guide quest asks for battles.
void showTutorialFinger(Node button) {
  const bool isNeeded = Data_int[ST_characterdata_int::curguidequestindex] == 1 &&
                        Data_int[ST_characterdata_int::curguidequestvalue] < number(GuideQuest_::questvalue, 1);
  if (isNeeded) GetPrefabsBase("Effect/TutorialFinger", button).raise(1);
}

void bindButtons(Node page) {
  onClick(page.find("LobbyMenu/Button"), onclickpvpenter, true);
  for (const char* button : {"LobbyMenu/BtnPVE", "LobbyMenu/BtnPrePVE"}) onClick(page.find(button), onclickpveenter, true);
}
const LobbyPage lobbySteps{UI_STATE::lobby, {.built = bindButtons}};

void buyTickets(int64_t price, int tickets) {
  if (Data_int[ST_characterdata_int::crystal] < price) return OnClickDiaMovePage();
  sendtotalpacket(Totalpacket_type::CoopTicketUpdate, "1", tickets, "", price);
}

// Opens the bag if it holds tickets. Otherwise sells them for diamonds.
void offerTickets() {
  constexpr int ticket = int(playerinfo::goodsType::AddCoopEnter);
  if (playerinfo::GetUserGoodsInfo(ticket) > 0) return OpenInventory(ticket);
  static Window box{Lasts::page};
  const auto [price, canBuyMany] = wire::coopTicketPrice(tables(), Data_int[ST_characterdata_int::buyCoopEnterCount]);

  openWindow(box, canBuyMany ? "PopUp/CooperateBuyBox" : "PopUp/DiceMessageBox");
  box.text("TitleText", GetString("PB_TEXT_COOP_MESSAGE_TITLE"));
  const auto offer = [&](const char* button, const char* cost, int tickets) {
    box.text(cost, Util::ToPrice(price * tickets));
    onClick(box.find(button), [price, tickets] {
      destroy(box);
      buyTickets(price * tickets, tickets);
    });
  };
  if (!canBuyMany) {
    box.text("DescText", formatText(GetString("PB_TEXT_COOP_MESSAGE_BUY"), 1));
    box.show("BtnCooperateBuy");
    box.text("BtnCooperateBuy/BtnText", GetString("UI_DailySummonPack_BtnBuy"));
    return offer("BtnCooperateBuy", "BtnCooperateBuy/Price", 1);
  }
  const int maxTickets = playerinfo::maxCoopTickets();
  box.text("DescText", GetString("PB_TEXT_COOP_MESSAGE_BUY_2"));
  box.text("OneBuy/BtnText", formatText(GetString("UI_MULTIBUY"), 1));
  box.text("FiveBuy/BtnText", formatText(GetString("UI_MULTIBUY"), maxTickets));
  offer("OneBuy/BtnBuy1", "OneBuy/Price", 1);
  offer("FiveBuy/BtnBuy5", "FiveBuy/Price", maxTickets);
}

}  // namespace

std::string entryWindow(std::string_view name, int type) {
  return "Dice/" + std::string(name) + (type == Fight::coop ? "_cooperation" : "");
}

void onclickpvpenter(bool isClick) {
  if (!prepareEntry(Fight::duel)) return;
  openEntry(BattleSelectPopup, Fight::duel, isClick);
  showSeasonEnd(BattleSelectPopup.find("PopUpBase"));
  showTutorialFinger(BattleSelectPopup.find("Quick"));
}

void onclickpveenter(bool isClick) {
  if (!prepareEntry(Fight::coop)) return;
  if (lacksTicket(Fight::coop)) return offerTickets();
  openEntry(Matchingobj, Fight::coop, isClick);
  Matchingobj.show("BanPick/LastTime", false);
  fillPreparation();
  sendtotalpacket(Totalpacket_type::getBuffList);
}

void reopenEntry(int type) { type == Fight::coop ? onclickpveenter(false) : onclickpvpenter(false); }

void leaveEntry() { sendUserState(0); }

// The server takes the ticket only when it receives a battle's result. A result still on its way counts as a used ticket.
bool lacksTicket(int type) {
  const bool isResultPending = NetworkManager::isPending(Totalpacket_type::BattleRewardCard);
  return type == Fight::coop && Data_int[ST_characterdata_int::coop_enter] <= isResultPending;
}

bool CheckHiddenHero() {
  using Field = playerinfo::ST_Inventory_Dice;
  const auto unlimitedHeroes = GetAvailableTimeHiddenHero();
  for (int place = 0; place < 5; ++place) {
    const int die = playerinfo::deckDie(place), kind = readInt(playerinfo::GetInventoryDice(die, Field::id)).value_or(0);
    if (kind < 1 || number(diceTemplate_::grade, kind) != int(playerinfo::DiceGrade::Hidden)) continue;
    const int condition = parseInt(playerinfo::GetInventoryDice(die, Field::hiddenConditionIndex));
    if (battlesLeft(condition) > 0 || unlimitedHeroes.contains(condition)) continue;
    SimpleMessageBox("PB_HIDDENHERO_NON_COUNT");
    return false;
  }
  return true;
}

}  // namespace ProcessButton
