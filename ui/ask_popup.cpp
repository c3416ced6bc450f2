#include "ask_popup.h"

#include "battle/mode.h"
#include "click_binding.h"
#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/window.h"
#include "loaders.h"
#include "requests.h"
#include "ui/back_key.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using TextManager::GetString;
using T = wire::Totalpacket_type;

namespace ProcessButton {
namespace {

using Parts = std::vector<std::string>;  // of the parameter
using Text = std::function<std::string(const Parts& parts)>;
using Action = std::function<void(const Parts& parts)>;

struct Question {
  std::string_view titleKey;
  Text text;
  Action yes;
};

// The text of a key, with a part of the parameter in its place {0}.
Text text(std::string_view key) {
  return [=](const Parts&) { return GetString(key); };
}
Text text(std::string_view key, size_t part) {
  return [=](const Parts& parts) { return formatText(GetString(key), parts.at(part)); };
}

// A request whose values are parts of the parameter.
void request(T type, const std::string& value, const std::string& value2 = "") { sendtotalpacket(type, value, value2); }
Action send(T type) {
  return [=](const Parts& parts) { request(type, parts[0]); };
}
Action sendGuild(const char* what) {
  return [=](const Parts& parts) { request(T::SetguildmembersData, what, parts[0]); };
}

std::string joinText(const Parts& parts) {
  const bool waiting = parts[0] == std::to_string(playerinfo::Data_int[ST_characterdata_int::waitingguildindex]);
  const char* key = parts.at(2) == "0" ? "PB_TEXT_JOINGUILDASK"
                    : waiting          ? "PB_TEXT_DELGUILDJOINREQUESRASK"
                                       : "PB_TEXT_JOINREQUSERGUILD";
  return formatText(GetString(key), parts[1]);
}

std::string gachaText(const Parts& parts) {
  const bool isFree = parts[0] == "1" && playerinfo::Data_int[ST_characterdata_int::FreeGacha] > 0;
  return isFree ? GetString("PB_TEXT_GACHAFREEASK") : formatText(GetString("PB_TEXT_GACHAASK"), parts.at(1));
}

std::string guildNameText(const Parts& parts) {
  using enum systemDataTemplateID_;
  return formatText(GetString("PB_TEXT_CHANGEGUILDNAME"), parts[0],
                    GetGoodsInfoTemplateData(number(changeGuildName, 1), GoodsInfoTemplate_::name),
                    cell(changeGuildName, 2));
}

std::string emblemText(const Parts& parts) {
  const int row = parseInt(parts[0]);
  return formatText(GetString("PB_TEXT_BUYGUILDEMBLEM"),
                    GetGoodsInfoTemplateData(number(guildemblem_::pricetype, row), GoodsInfoTemplate_::name),
                    cell(guildemblem_::pricevalue, row));
}

std::string enterText(const Parts& parts) {
  using enum systemDataTemplateID_;
  return formatText(GetString("PB_TEXT_RANDOMTOTALWARWITHDIA"),
                    cell(parts[0] == "1" ? totalWarEnter : RandomtotalWarEnter, 2));
}

const std::map<eAskType, Question>& questions() {
  using enum eAskType;
  static const std::map<eAskType, Question> all{
      {createGuild, {"PB_TEXT_CREATEGUILD", text("PB_TEXT_CREATEGUILDDESC"), send(T::createguild)}},
      {joinGuild, {"SVR_TEXT_JOINGUILD", joinText, send(T::joinGuild)}},
      {outGuild, {"SVR_TEXT_OUT", text("PB_TEXT_OUTGUILDASK"), sendGuild("1")}},
      {GiveGuildMaster, {"SVR_TEXT_GIVEMASTER", text("PB_TEXT_GIVEGUILDMASTERASK", 1), sendGuild("4")}},
      {GiveGuildSubMaster, {"SVR_TEXT_GIVESUBMASTER", text("PB_TEXT_GIVEGUILDSUBMASTERASK", 1), sendGuild("3")}},
      {KickGuildMember, {"PB_TEXT_KICKGUILDMEMERASKTITLE", text("PB_TEXT_KICKGUILDMEMERASK", 1), sendGuild("5")}},
      {AgreeGuildWaiter,
       {"PB_TEXT_CREATEGUILD",
        [](const Parts& p) {
          return text(p.at(1) == "1" ? "PB_TEXT_AGREEGUILDWAITERASK" : "PB_TEXT_DISAGREEGUILDWAITERASK", 2)(p);
        },
        [](const Parts& p) { request(T::agreeJoinGuild, p[0], p.at(1)); }}},
      {buyGuildStore, {"PB_TEXT_BUYGUILDSTORETITLE", text("PB_TEXT_BUYASKWITHNAME", 1), send(T::buyGuildStore)}},
      {ResetQuest, {"GM_BELL", text("PB_TEXT_QUESTRESET"), send(T::ResetQuest)}},
      {RandomTotalWarEnterDia, {"GM_BELL", enterText, [](const Parts& p) { request(T::startRandomTotalWar, "1", p[0]); }}},
      {giveUp,
       {"GM_BELL", text("PB_TEXT_GIVEUP"),
        [](const Parts&) {
          if (BattleMode::current) BattleMode::current->giveUp();
        }}},
      {buyPremiumEmoticon, {"GM_BELL", text("PB_TEXT_BUYPREMIUMEMOTICON"), send(T::buyPremiumEmoticon)}},
      {changeGuildName,
       {"PB_TEXT_CHANGEGUILDNAMETITLE", guildNameText, [](const Parts& p) { request(T::changeGuildInfo, p[0], "2"); }}},
      {buyGuildEmblem,
       {"PB_TEXT_CHANGEGUILDNAMETITLE", emblemText, [](const Parts& p) { request(T::changeGuildInfo, p[0], "4"); }}},
      {TotalWarJoin,
       {"PB_TOTALWAR_JOIN_TITLE", text("PB_TOTALWAR_JOIN_DESC"),
        [](const Parts&) { request(T::startRandomTotalWar, "", "2"); }}},
      {TotalJoin,
       {"PB_TOTAL_JOIN_TITLE", text("PB_TOTAL_JOIN_DESC"), [](const Parts&) { request(T::startRandomTotalWar, "", "1"); }}},
      {CloseSale, {"GM_BELL", text("PB_TEXT_CLOSESTOREWITHSALE")}},
      {resestWinRate,
       {"GM_BELL", text("PB_TEXT_WINRATE_MESSAGE_BUY", 0),
        [](const Parts& p) { sendpacketvalue(PACKETTYPE::PT_WinRate_Reset, parseInt(p[0])); }}},
      {castleUpgrade, {"GM_BELL", text("PB_TEXT_CASTLEEVOLUTION"), send(T::UpgradeCastle)}},
      {changeDiceBuff, {"GM_BELL", text("UI_AllChangeButtonPopUp_Text"), send(T::changeDiceBuff)}},
      {punitiveWar, {"PB_PUNITIVEWAR_JOIN_TITLE", text("PB_PUNITIVEWAR_JOIN_DESC")}},
      {punitiveWarDeckChange,
       {"PB_TEXT_CHANGEDECK",
        [](const Parts& p) { return formatText(GetString("PB_PUNITIVEWAR_CURRENTDECKCHANGE_DESC"), parseInt(p[0]) + 1); },
        [](const Parts& p) { sendpackettext(PACKETTYPE::PT_PUNITIVE, "2," + p[0]); }}},
      {userReviewEvent, {"PB_TEXT_QUESTION", {}, [](const Parts&) { request(T::AttendReviewEvent, "1"); }}},
      {exitGame, {"PB_TEXT_QUITGAME", text("PB_TEXT_WILLYOUQUITGAME"), [](const Parts&) { ::Window::quit(); }}},
      {reconnectFail, {"GM_BELL", text("PB_TEXT_RECONNECTFAIL")}},
      {DelFriend, {"GM_BELL", text("PB_TEXT_DELFRIEND", 1), [](const Parts& p) { request(T::processSociety, "4", p[0]); }}},
      {GachaAsk, {"GM_BELL", gachaText, send(T::processGacha)}},
  };
  return all;
}

std::map<eAskType, Answered>& answers() {
  static std::map<eAskType, Answered> answers;
  return answers;
}

// Guild questions stand in the dice box, all others in the plain one.
bool hasDiceBox(eAskType type) {
  using enum eAskType;
  return (type >= createGuild && type <= buyGuildStore) || type == changeGuildName || type == buyGuildEmblem;
}

Parts partsOf(const std::string& param) {
  const auto parts = split(param, ',');
  return {parts.begin(), parts.end()};
}

Routine open(eAskType type, std::string param, float time) {
  if (time > 0) co_await RealSeconds(time);
  if (askpopupobj) co_return;
  const auto found = questions().find(type);
  const Question question = found == questions().end() ? Question{"PB_TEXT_QUESTION"} : found->second;
  const std::string text = question.text ? question.text(partsOf(param)) : "";  // a wrong parameter asks nothing
  const bool dice = hasDiceBox(type);
  askpopupobj = GetPrefabs(dice ? "PopUp/DiceMessageBox" : "PopUP/YesOrNoPopup");
  askpopupobj.text(dice ? "TitleText" : "Name", GetString(question.titleKey));
  askpopupobj.text(dice ? "DescText" : "JustLabel", text);
  if (dice) askpopupobj.show("BtnClose", false);
  const Node yes = askpopupobj.find(dice ? "BtnYes1" : "Yes"), no = askpopupobj.find(dice ? "BtnNo1" : "No");
  for (const Node button : {yes, no}) {
    button.show();
    onClick(button, searchaskYesNo, button == yes, type, param, true);
  }
  BackKeyManager::SetBackKeyAction(no);
  if (type == eAskType::exitGame || type == eAskType::reconnectFail) GameManager::EnableBackKey = true;
}

Routine answer(bool yes, eAskType type, std::string param) {
  co_await RealSeconds(0.2f);
  GameManager::EnableBackKey = true;
  if (const auto found = questions().find(type); yes && found != questions().end() && found->second.yes)
    found->second.yes(partsOf(param));
  if (const auto found = answers().find(type); found != answers().end()) found->second(yes, param);
}

}  // namespace

void askpopup(eAskType asktype, std::string_view param, bool bSound, float time) {
  if (bSound) OnButtonClickSoundPlay();
  uiRoot().get<UIManager>()->start(open(asktype, std::string(param), time));
}

void searchaskYesNo(bool bYes, eAskType asktype, std::string_view param, bool bSound) {
  if (bSound) OnButtonClickSoundPlay();
  destroy(askpopupobj);
  uiRoot().get<UIManager>()->start(answer(bYes, asktype, std::string(param)));
}

bool onAnswer(eAskType asktype, Answered call) { return answers().emplace(asktype, std::move(call)).second; }

}  // namespace ProcessButton
