#include "guild.h"

#include "core/forbidden_words.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/registry.h"
#include "engine/text_input.h"
#include "guild_terms.h"
#include "lobby/shell/badges.h"
#include "lobby/shell/lobby.h"
#include "net/answers.h"
#include "ui/ask_popup.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/windows.h"
#include "wire/text.h"

using namespace GameDataManager;
using GameManager::Guild, GameManager::MyGuildInfo, GameManager::MyGuildUserInfo;
using playerinfo::Data_int, playerinfo::ST_characterdata_int;
using TextManager::GetString;
using wire::GuildDoor, wire::GuildPeople, wire::GuildQuery, wire::ST_Guild;

namespace GameManager {

Guild::Guild(std::string_view text) {
  const auto fields = split(text, '#');
  for (size_t i = 0; i < std::min(fields.size(), fields_.size()); ++i) fields_[i] = fields[i];
}
int Guild::number(ST_Guild field) const { return parseInt((*this)[field]); }
std::string Guild::emblem() const { return emblemSprite((*this)[ST_Guild::guild_emblem]); }
std::string Guild::members() const { return (*this)[ST_Guild::membercount] + "/" + (*this)[ST_Guild::guildmembermax]; }
int Guild::trophies() const { return readInt((*this)[ST_Guild::needtrophy]).value_or(0); }
wire::GuildDoor Guild::door() const { return wire::GuildDoor(readInt((*this)[ST_Guild::jointype]).value_or(0)); }
bool Guild::canBeJoined() const {
  return trophies() <= Data_int[ST_characterdata_int::trophy] &&
         number(ST_Guild::membercount) < number(ST_Guild::guildmembermax);
}

std::string emblemSprite(std::string_view emblem) {
  return std::string(cell(guildemblem_::icon, parseInt(split(emblem, '&')[0])));
}

}  // namespace GameManager

namespace ProcessButton {
namespace {

using GuildRecord = void (*)(const std::string& data);

Registry<GuildRecord>& guildRecords() {
  static Registry<GuildRecord> all("guild record");
  return all;
}

void guildinfos(const GameManager::Record& record) {
  if (GuildInfoPopUp) GuildInfoPopUp.findOptional("GuildManageList").hide();
  if (const auto* handle = guildRecords().find(readInt(record.key).value_or(0))) (*handle)(record.data);
}

void requestGuildInfo() { sendInBackground(Totalpacket_type::GetGuildInfo); }

void drawRequestState(Node item) {
  const bool isRequested = item.name() == std::to_string(Data_int[ST_characterdata_int::waitingguildindex]);
  item.text("Guildlist/UserInfo/OpenClose/Close/Label", GetString(isRequested ? "UI_Guild_Asked" : "UI_Guild_Closed"));
}

// Updates the page after a guild has accepted or removed the player.
Routine updateMembership() {
  co_await NextTick();  // after the whole reply has been read
  const Node page = guildPage();
  if (!page) co_return;
  if (page.shown(Data_int[ST_characterdata_int::guildindex] > 0 ? "GuildTap" : "GuildMap")) requestGuildInfo();
  for (const Node item : page.find("GuildTap/Bottom/Guild/GuildScrollView/Grid").children()) drawRequestState(item);
}
void characterdata_int(const GameManager::Record& record) {
  const auto changed = ST_characterdata_int(parseInt(record.key));
  if (changed == ST_characterdata_int::guildindex || changed == ST_characterdata_int::waitingguildindex)
    uiRoot().get<UIManager>()->start(updateMembership());
}

const GameManager::Records records{{wire::BT_::guildinfos, guildinfos}, {wire::BT_::characterdata_int, characterdata_int}};

// Founding a guild

Node foundingPanel() { return guildPage().find("GuildTap/Bottom/Found"); }
Ref<GuildTerms> terms() { return foundingPanel().find("Terms").get<GuildTerms>(); }

void OnClickCreateGuild() {
  const std::string name = typedText(foundingPanel().find("Name")), about = typedText(foundingPanel().find("About"));
  if (Util::CheckForbidenWord(name) || Util::CheckForbidenWord(about))
    return MessageBox_TextKey("GM_BELL", "PB_TEXT_UNFITWORD");
  if (wire::isBlank(name)) return MessageBox_TextKey("GM_BELL", "PB_TEXT_CANTCREATEGUILD");
  askpopup(eAskType::createGuild, name + "#" + about + "#" + terms()->values(), false, 0.2f);
}

const Questions questions({{eAskType::createGuild,
                            {"PB_TEXT_CREATEGUILD", asks("PB_TEXT_CREATEGUILDDESC"), sends(Totalpacket_type::createguild)}}},
                          AskBox::dice);

void openTab(bool founding) {
  const Node tap = guildPage().find("GuildTap");
  const bool member = Data_int[ST_characterdata_int::guildindex] > 0;
  tap.show("TopMenu/Create", !member);
  tap.show("TopMenu/Clan/Off", founding);
  tap.show("TopMenu/Create/Off", !founding);
  tap.show("Bottom/Guild", !founding);
  tap.show("Bottom/Found", founding);
}

void SetGuild() {
  const Node panel = foundingPanel();
  for (const char* input : {"Name", "About"}) panel.find(input).get<TextInput>()->set("");
  terms()->set("0", 0);
  GameManager::SetSpriteAndNameForReactionReward(
      goodsIn(systemDataTemplateID_::createGuild, 1),
      {.Obj = panel.find("BtnFound/Icon"), .ObjName = panel.find("BtnFound/Price")});
  openTab(false);
}

// Guilds to choose from

void searchOnPage() {
  sendtotalpacket(Totalpacket_type::GetGuildInfo, typedText(guildPage().find("GuildTap/Bottom/Guild/Input")));
}
void searchInWindow() {
  sendtotalpacket(Totalpacket_type::GetGuildInfo, typedText(GuildInfoPopUp.find("Input")), GuildQuery::search);
}

void finishList(Node panel, const char* list) {
  const auto grid = panel.find(list).get<Grid>();
  grid->reposition();
  panel.show("None", grid->node().childCount() == 0);
}

void beginGuildList(const std::string&) {
  const Node page = guildPage();
  if (page.shown("GuildMap")) closeWindows(Lasts::page);  // windows of the guild that the player has left
  destroy(GuildInfoPopUp);
  for (const char* waiting : {"BtnWarOff/Notice", "BtnWarOff/Notice1"}) lobbyMenu().show(waiting, false);
  page.show("GuildTap");
  page.show("GuildMap", false);
  const auto search = page.find("GuildTap/Bottom/Guild/Input").get<TextInput>();
  if (!search->focused()) search->set("");  // the player may already be typing
  clear(page.find("GuildTap/Bottom/Guild/GuildScrollView/Grid"));
}
void addToGuildList(const std::string& reply) {
  addGuildItem(guildPage().find("GuildTap/Bottom/Guild/GuildScrollView/Grid"), reply);
}
void finishGuildList(const std::string&) {
  finishList(guildPage().find("GuildTap/Bottom/Guild"), "GuildScrollView/Grid");
  SetGuild();
}

void storeOwnRecord(const std::string& record) { *MyGuildUserInfo = record; }
void storeGuild(const std::string& guild) { *MyGuildInfo = guild; }

const RedDotSigns signs{{"DiceLobbyMenu/BtnWarOff/Notice2", RedDot::guildRequest},
                        {"Scroll/Grid/MainGuild(Clone)/GuildMap/GuildCastle/Notice", RedDot::guildRequest},
                        {"DiceGuildMain(Clone)/Btnmanage/Notice", RedDot::guildRequest},
                        {"DiceGuildMain(Clone)/GuildManageList/BtnJoinWantOn/Notice", RedDot::guildRequest}};
const GuildRecords screens{{GuildNews::listBegins, withGuildPage<beginGuildList>},
                           {GuildNews::listed, withGuildPage<addToGuildList>},
                           {GuildNews::listEnds, withGuildPage<finishGuildList>},
                           {GuildNews::ownRecord, storeOwnRecord},
                           {GuildNews::changed, storeGuild}};

// The search window

void openSearch(const std::string&) {
  openWindow(GuildInfoPopUp, "DiceGuild/DiceGuildSearch", [] { requestOwnGuild(GuildPeople::members); });
  onClick(GuildInfoPopUp.find("Search"), searchInWindow);
  onClick(GuildInfoPopUp.find("BtnReset"), openGuildSearch);
}
void addSearchResult(const std::string& reply) {
  if (GuildInfoPopUp) addGuildItem(GuildInfoPopUp.find("Scroll View/Grid"), reply);
}
void finishSearch(const std::string&) {
  if (GuildInfoPopUp) finishList(GuildInfoPopUp, "Scroll View/Grid");
}
const GuildRecords search{
    {GuildNews::searchBegins, openSearch}, {GuildNews::found, addSearchResult}, {GuildNews::searchEnds, finishSearch}};

void drawDoor(Node door, const Guild& guild) {
  const bool open = guild.door() == GuildDoor::open;
  door.show("Open", open);
  door.show("Close", !open);
  door.sprite(open ? "Open" : "Close", !guild.canBeJoined() ? "button_grey" : open ? "button_green" : "button_yellow");
}

void built(Node page) {
  onClick(page.find("GuildTap/TopMenu/Clan"), [] { openTab(false); });
  onClick(page.find("GuildTap/TopMenu/Create"), [] { openTab(true); });
  onClick(page.find("GuildTap/Bottom/Guild/Serch"), searchOnPage);
  onClick(foundingPanel().find("BtnFound"), OnClickCreateGuild);
  bindGuildCamp(page.find("GuildMap"));
  requestGuildInfo();
}
const LobbyPage page{UI_STATE::guild, "MenuTap/MainGuild", {.built = built, .opened = [](Node) { requestGuildInfo(); }}};

}  // namespace

GuildRecords::GuildRecords(std::initializer_list<std::pair<GuildNews, GuildRecord>> handlers) {
  for (const auto& [news, handler] : handlers) guildRecords().add(int(news), handler);
}

void refreshGuildCamp() {
  const Node page = guildPage();
  if (page && page.visible() && page.shown("GuildMap") && !GuildInfoPopUp)
    requestGuildInfo();  // an open window asks when it closes
}

Node guildPage() { return lobbyPage(UI_STATE::guild); }

void requestOwnGuild(GuildPeople whose) { sendtotalpacket(Totalpacket_type::getmyguildinfo, whose); }
void openGuildSearch() { sendtotalpacket(Totalpacket_type::GetGuildInfo, "", GuildQuery::search); }

void addGuildItem(Node list, std::string_view reply) {
  const std::string text = record::read<wire::GuildReport>(reply, '*').guild;
  if (std::ranges::count(text, '#') < int(ST_Guild::guild_Haveemblem)) return;
  const Guild guild(text);
  const Node item = GetPrefabsBase("DiceGuild/GuildName_Item", list), info = item.find("Guildlist/UserInfo");
  info.text("GuildID", guild[ST_Guild::name]);
  info.text("Member/MemberNumber", guild.members());
  info.text("ScoreText", Util::ToPrice(parseLong(guild[ST_Guild::guildcritical])) + "%");
  info.sprite("GuildIcon", guild.emblem());
  drawDoor(info.find("OpenClose"), guild);
  item.rename(guild[ST_Guild::id]);
  drawRequestState(item);
  info.text("Guildintroduce2", guild.trophies() > 0 ? formatText(GetString("GM_TEXT_JOINGUILDTROPHY2"), guild.trophies())
                                                    : GetString("GM_TEXT_EMPTY"));
  onClick(item.find("Guildlist"), sendtotalpacket, Totalpacket_type::GetGuildInfo, guild[ST_Guild::id], GuildQuery::details);
}

}  // namespace ProcessButton
