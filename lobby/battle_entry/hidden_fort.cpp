#include "hidden_fort.h"

#include "battle/results/fight.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "lobby/store/store_page.h"
#include "ui/ask_popup.h"
#include "ui/click_binding.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/windows.h"
#include "wire/requests.h"
#include "world_map.h"

using GameDataManager::systemDataTemplateID_;
using playerinfo::Data_int;
using playerinfo::ST_characterdata_int;
using TextManager::GetString;

namespace ProcessButton {
namespace {

int neededClass() { return GameDataManager::number(systemDataTemplateID_::totalWarEnter, 4); }
bool isOpen() { return Data_int[ST_characterdata_int::grade] >= neededClass(); }

// Asks before entering: it costs one ticket, or diamonds if the player has no ticket.
void enterTotalWar(eAskType question, const std::string& deck) {
  if (!isOpen()) return DiceMessageBox("GM_BELL", formatText(GetString("PB_TEXT_LACKOFGRADE"), neededClass()));
  const bool hasTicket = Data_int[ST_characterdata_int::fortressTicket] > 0;
  askpopup(hasTicket ? question : eAskType::RandomTotalWarEnterDia, deck, true);
}

std::string diamondText(const Question::Parts& deck) {
  using enum systemDataTemplateID_;
  return formatText(GetString("PB_TEXT_RANDOMTOTALWARWITHDIA"),
                    GameDataManager::cell(deck[0] == "1" ? totalWarEnter : RandomtotalWarEnter, 2));
}
auto startWar(const char* payment, const char* deck) {
  return [=](const Question::Parts& parts) {
    fight::requestBattle(Totalpacket_type::startRandomTotalWar, payment, *deck ? deck : parts[0]);
  };
}
const Questions questions{
    {eAskType::TotalJoin, {"PB_TOTAL_JOIN_TITLE", asks("PB_TOTAL_JOIN_DESC"), startWar("", "1")}},
    {eAskType::TotalWarJoin, {"PB_TOTALWAR_JOIN_TITLE", asks("PB_TOTALWAR_JOIN_DESC"), startWar("", "2")}},
    {eAskType::RandomTotalWarEnterDia, {"GM_BELL", diamondText, startWar("1", "")}}};

void enterHunt() {
  if (Data_int[ST_characterdata_int::currentPunitiveDeck] < 0) SimpleMessageBox("PB_TEXT_PUNITIVE_NOTSAVEDATA");
  else askpopup(eAskType::punitiveWar, "2", true);
}

const MapPlaces places{{"SpecialEvent", OpenHiddenFortPopUp}};

}  // namespace

void OpenHiddenFortPopUp() {
  openWindow(HiddenFortPopUpObj, "DiceWorldMap/HiddenFortPopUp");
  const Node popup = HiddenFortPopUpObj;
  popup.text("Need/IconCount", std::to_string(Data_int[ST_characterdata_int::fortressTicket]));
  onClick(popup.find("Need/BtnPlus"), OnClickTopGoldAndDiaButton, market);
  for (const char* path : {"PopUpBg/Total", "PopUpBg/TotalWar"}) {
    const Node war = popup.find(path);
    war.text("Limit", formatText(GetString("PB_TEXT_NEEDCLASS"), neededClass()));
    if (!isOpen()) war.sprite("Entry", "button_grey");
  }
  onClick(popup.find("PopUpBg/Total/Entry"), enterTotalWar, eAskType::TotalJoin, "1");
  onClick(popup.find("PopUpBg/TotalWar/Entry"), enterTotalWar, eAskType::TotalWarJoin, "2");
  onClick(popup.find("PopUpBg/SuppressWar/Entry/Bg"), enterHunt);
}

}  // namespace ProcessButton
