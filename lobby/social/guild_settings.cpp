// The guild master's settings: the guild's name, description and emblem, and who may join.
#include "core/game_data.h"
#include "core/game_data_lookups.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/text_input.h"
#include "guild.h"
#include "guild_terms.h"
#include "ui/ask_popup.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/windows.h"
#include "wire/requests.h"
#include "wire/text.h"

using namespace GameDataManager;
using GameManager::Guild, GameManager::MyGuildInfo;
using TextManager::GetString;
using wire::ST_Guild, wire::GuildChange;

namespace ProcessButton {
namespace {

void change(const std::string& value, GuildChange what) { sendtotalpacket(Totalpacket_type::changeGuildInfo, value, what); }

std::string inputText(const char* input) { return typedText(GuildInfoPopUp.find(input)); }

void save() {
  change(inputText("About") + "#" + GuildInfoPopUp.find("Terms").get<GuildTerms>()->values(), GuildChange::terms);
}

void rename() {
  const std::string name = inputText("Name");
  if (name == trim(Guild(*MyGuildInfo)[ST_Guild::name]))
    return GuildInfoPopUp.find("Name").get<TextInput>()->focus();  // so that the player can type another name
  if (wire::isBlank(name)) return MessageBox_TextKey("GM_BELL", "PB_TEXT_CANTCREATEGUILD");
  askpopup(eAskType::changeGuildName, name, false, 0.2f);
}

// Shows an emblem. The button then makes it the guild's emblem.
void OnclickGuildEmblem(const std::string& emblem) {
  const std::string index(split(std::string_view(emblem), '&')[0]);
  if (index.empty() || cell(guildemblem_::Index, parseInt(index)).empty()) return;
  GuildInfoPopUp.sprite("Emblem", GameManager::emblemSprite(index));
  onClick(GuildInfoPopUp.find("BtnEmblem"), [index] { change(index, GuildChange::emblem); });
}

void choose(Node chosen, const std::string& index) {
  for (const Node item : chosen.parent().children()) item.show("Selected", item == chosen);
  OnclickGuildEmblem(index);
}

void buy(const std::string& index, bool isFree) {
  isFree ? change(index, GuildChange::newEmblem) : askpopup(eAskType::buyGuildEmblem, index);
}

std::string nameText(const Question::Parts& name) {
  using enum systemDataTemplateID_;
  return formatText(GetString("PB_TEXT_CHANGEGUILDNAME"), name[0],
                    GetGoodsInfoTemplateData(number(changeGuildName, 1), GoodsInfoTemplate_::name),
                    cell(changeGuildName, 2));
}
std::string emblemText(const Question::Parts& index) {
  const int row = parseInt(index[0]);
  return formatText(GetString("PB_TEXT_BUYGUILDEMBLEM"),
                    GetGoodsInfoTemplateData(number(guildemblem_::pricetype, row), GoodsInfoTemplate_::name),
                    cell(guildemblem_::pricevalue, row));
}
const Questions questions(
    {{eAskType::changeGuildName,
      {"PB_TEXT_CHANGEGUILDNAMETITLE", nameText, [](const auto& name) { change(name[0], GuildChange::name); }}},
     {eAskType::buyGuildEmblem,
      {"PB_TEXT_CHANGEGUILDNAMETITLE", emblemText, [](const auto& index) { change(index[0], GuildChange::newEmblem); }}}},
    AskBox::dice);

void addEmblem(Node list, int row, const Guild& guild) {
  const std::string index(cell(guildemblem_::Index, row));
  const Goods price = goodsIn(guildemblem_::pricetype, row);
  const bool isFree = !price || price.count == 0;
  const Node item = GetPrefabsBase("DicePopUp/Emblem_Item", list);
  item.sprite("Emblem", cell(guildemblem_::icon, row));
  const auto owned = split(guild[ST_Guild::guild_Haveemblem], '&');
  if (std::ranges::count(owned, index) > 0) {
    item.show("Cover", false);
    item.show("Selected", split(guild[ST_Guild::guild_emblem], '&')[0] == index);
    return onClick(item, [item, index] { choose(item, index); });
  }
  const Node icon = item.find("Cover/Icon"), label = item.find("Cover/Label");
  icon.show(!isFree);
  if (isFree) {
    label.text(GetString("PB_TEXT_FREE"));
    label.place({});
  } else {
    GameManager::SetSpriteAndNameForReactionReward(price, {.Obj = icon, .ObjName = label});
  }
  onClick(item, [index, isFree] { buy(index, isFree); });
}

void drawEmblems() {
  const Guild guild(*MyGuildInfo);
  const Node list = GuildInfoPopUp.find("Scroll View/Grid");
  clear(list);
  for (const int row : filledRows(guildemblem_::Index)) addEmblem(list, row, guild);
  list.get<Grid>()->reposition();
  OnclickGuildEmblem(guild[ST_Guild::guild_emblem]);
}

// Redraws only the emblems, because the text fields may hold unsaved changes.
void redraw(const std::string&) {
  if (GuildInfoPopUp.findOptional("BtnEmblem")) drawEmblems();  // the player may have opened another window
}
const GuildRecords records{{GuildNews::settings, redraw}};

}  // namespace

void ShowGuildManagement() {
  openWindow(GuildInfoPopUp, "DiceGuild/DiceGuildInfo", [] { requestOwnGuild(wire::GuildPeople::members); });
  const Guild guild(*MyGuildInfo);
  GuildInfoPopUp.find("Name").get<TextInput>()->set(guild[ST_Guild::name]);
  GuildInfoPopUp.find("About").get<TextInput>()->set(guild[ST_Guild::title]);
  const auto terms = GuildInfoPopUp.find("Terms").get<GuildTerms>();
  terms->firstPause = 0;
  terms->set(guild[ST_Guild::jointype], guild.trophies());
  onClick(GuildInfoPopUp.find("BtnSave"), save);
  onClick(GuildInfoPopUp.find("BtnRename"), rename);
  drawEmblems();
}

}  // namespace ProcessButton
