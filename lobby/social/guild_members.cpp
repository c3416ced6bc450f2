// Windows that show a guild and its members, and what its leaders can do with them.
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/signed_in.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/scroll_view.h"
#include "engine/state.h"
#include "engine/widget.h"
#include "guild.h"
#include "lobby/shell/badges.h"
#include "lobby/shell/countdown.h"
#include "ui/ask_popup.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/windows.h"
#include "wire/requests.h"

using GameDataManager::cell, GameDataManager::guildlevel_;
using GameManager::Guild, GameManager::MyGuildInfo;
using playerinfo::Data_int, playerinfo::ST_characterdata_int;
using TextManager::GetString;
using wire::GuildDoor, wire::ST_Guild, wire::GuildPeople, wire::GuildPerson, wire::GuildRole, wire::MemberAct;

namespace ProcessButton {
namespace {

PerLogin<OrderedMap<std::string, GuildPerson>> people;

void addMember(const std::string& entry) {
  const auto person = record::read<GuildPerson>(entry, '#');
  if (!people->contains(person.id)) (*people)[person.id] = person;
}

void confirm(eAskType question, const std::string& about) { askpopup(question, about, false, 0.2f); }

Node addPerson(const char* itemTemplate, const GuildPerson& person) {
  const Node item = GetPrefabsBase(itemTemplate, GuildInfoPopUp.find("Scroll View/Grid"));
  item.text("Label", person.name);
  item.text("TrophyNumber", Util::ToPrice(person.trophies));
  item.text("LastConnect", GetString("GM_TEXT_LASTCONNECTION") + howLongAgo(person.lastSeen));
  item.sprite("RankIcon", Util::medalOf(person.grade));
  return item;
}

void showMaster(const GuildPerson& master) {
  GuildInfoPopUp.show("MasterID");
  GuildInfoPopUp.text("MasterID/Label (3)", master.name);
}

void showMembers() {
  for (const GuildPerson& member : sortedGuildMembers()) {
    const char* role = guildRoleKey(member.role);
    if (!role) break;
    const Node item = addPerson("DiceGuild/DiceGuildMember_Item", member);
    item.rename(member.id);
    item.text("Job", GetString("PB_TEXT_GUILDPOSITION") + GetString(role));
    // Only the window of the player's own guild shows the master here.
    if (member.role == GuildRole::master && GuildInfoPopUp.findOptional("Btnmanage")) showMaster(member);
    for (const auto& [button, question] :
         {std::pair("BtnGiveMaster", eAskType::GiveGuildMaster), std::pair("BtnGiveSubMaster", eAskType::GiveGuildSubMaster),
          std::pair("BtnGetout (1)", eAskType::KickGuildMember)})
      onClick(item.find(button), [question, about = member.id + "," + member.name] { confirm(question, about); });
  }
}

void showApplicants() {
  for (const GuildPerson& person : sortedGuildMembers()) {
    if (person.role == GuildRole::master) {
      showMaster(person);
      continue;
    }
    const Node item = addPerson("DicePopUp/DiceGuild_Item", person);
    item.show("SeeJoinWant (1)");
    for (const auto& [button, answer] :
         {std::pair("SeeJoinWant (1)/BtnJoinOk", ",1,"), std::pair("SeeJoinWant (1)/BtnJoinNo", ",2,")})
      onClick(item.find(button), [about = person.id + answer + person.name] { confirm(eAskType::AgreeGuildWaiter, about); });
  }
}

void showGuild(const Guild& guild, std::string_view trophySuffix) {
  GuildInfoPopUp.sprite("GuildBadge", guild.emblem());
  GuildInfoPopUp.text("GuildLevel/Label (5)", guild[ST_Guild::level]);
  GuildInfoPopUp.text("GuildName/Label (4)", guild[ST_Guild::name]);
  GuildInfoPopUp.text("ExplainText", guild[ST_Guild::title]);
  const Node terms = GuildInfoPopUp.find("GuildTerms");
  terms.text("TrophyCount", Util::ToPrice(guild.trophies()) + GetString(trophySuffix));
  terms.text("GuildMemberCount", guild.members());
  terms.text("GuildTypeCount", GetString(guild.door() == GuildDoor::open        ? "GM_TEXT_FREE"
                                         : guild.door() == GuildDoor::onRequest ? "GM_TEXT_AGREE"
                                                                                : "UI_Guild_Invite"));
  terms.text("GuildCriticalCount", Util::ToPrice(parseLong(guild[ST_Guild::guildcritical])) + "%");
}

// The player's guild

struct Progress {
  int level = 0;
  double experience = 0;
};
PerLogin<std::map<std::string, Progress>> lastProgress;  // by guild: its progress when the player last looked

std::string_view neededExperience(int level) { return cell(guildlevel_::needguildpoint, level + 1); }

void showProgress(const Progress& now) {
  const std::string_view needed = neededExperience(now.level);
  GuildInfoPopUp.text("GuildLevel/Label (5)", std::to_string(now.level));
  GuildInfoPopUp.fill("GageBack", needed.empty() ? 1 : float(now.experience / parseFloat(needed)));
  GuildInfoPopUp.text("GageBack/Label", needed.empty() ? GetString("PB_TEXT_MAXLEVEL2")
                                                       : formatText("{0:N0}/{1:N0}", now.experience, parseLong(needed)));
}

// Fills the gauge, level by level, up to the guild's current experience.
Routine UpdateGuildExp(Progress shown, Progress reached) {
  co_await RealSeconds(0.2f);
  while ((shown.level < reached.level || shown.experience < reached.experience) && !neededExperience(shown.level).empty()) {
    shown.experience += 2;
    if (shown.experience >= parseFloat(neededExperience(shown.level))) shown = {shown.level + 1, 0};
    showProgress(shown);
    co_await RealSeconds(0.01f);
  }
  showProgress(reached);
}

void showOwnProgress(const Guild& guild) {
  const Progress reached{guild.number(ST_Guild::level), double(parseFloat(guild[ST_Guild::guildexp]))};
  const auto before = lastProgress->emplace(guild[ST_Guild::id], reached).first;
  const Progress shown = std::exchange(before->second, reached);
  showProgress(shown);
  GuildInfoPopUp.get<Component>()->start(UpdateGuildExp(shown, reached));
}

void ShowGuildMenu() {
  const Node menu = GuildInfoPopUp.find("GuildManageList");
  menu.show(!menu.shown());
}

// Shows an action's button on all members it can apply to.
void SetGuildMemberItemButton(const char* button) {
  GuildInfoPopUp.find("GuildManageList").hide();
  for (const Node item : GuildInfoPopUp.find("Scroll View/Grid").children()) {
    if (!item.findOptional("BtnGiveMaster")) continue;  // an applicant
    for (const char* any : {"BtnGiveMaster", "BtnGiveSubMaster", "BtnGetout (1)"}) item.show(any, false);
    const GuildRole role = (*people)[item.name()].role;
    const bool forDeputy = std::string_view(button) == "BtnGiveMaster";
    item.show(button, role == GuildRole::member || (forDeputy && role == GuildRole::deputy));
  }
}

void bindMenu(const Guild& guild) {
  const bool master = guild[ST_Guild::guildmasterid] == FileManager::id,
             leader = master || guild[ST_Guild::GuildSubMasterID] == FileManager::id;
  struct Entry {
    const char* button;
    bool shown;
    Action open;
  };
  const auto reveal = [](const char* button) { return [button] { SetGuildMemberItemButton(button); }; };
  const auto see = [](GuildPeople whose) { return [whose] { requestOwnGuild(whose); }; };
  const Node menu = GuildInfoPopUp.find("GuildManageList");
  constexpr float first = 64, step = 80;
  float y = first;
  for (const Entry& entry :
       {Entry{"BtnSeeOn", leader, see(GuildPeople::members)}, Entry{"BtnJoinWantOn", leader, see(GuildPeople::applicants)},
        Entry{"BtnGiveOn", master, reveal("BtnGiveMaster")}, Entry{"BtnGive2On", master, reveal("BtnGiveSubMaster")},
        Entry{"BtnGetout2On", leader, reveal("BtnGetout (1)")}, Entry{"BtnManageOn", master, ShowGuildManagement},
        Entry{"BtnGuildOutOn", true, [] { confirm(eAskType::outGuild, ""); }}}) {
    const Node button = menu.find(entry.button);
    button.show(entry.shown);
    onClick(button, entry.open);
    if (!entry.shown) continue;
    button.place({0, y});
    y += step;
  }
  menu.find("Frame").get<Widget>()->resize({320, y - 14});
  onClick(GuildInfoPopUp.find("Btnmanage"), ShowGuildMenu);
}

void showPeople(GuildPeople whose) {
  if (!GuildInfoPopUp) return;
  const Node list = GuildInfoPopUp.find("Scroll View/Grid");
  clear(list);
  whose == GuildPeople::members ? showMembers() : showApplicants();
  list.get<Grid>()->reposition();
  GuildInfoPopUp.findOptional("None").show(list.childCount() == 0);
  GuildInfoPopUp.find("Scroll View").get<ScrollView>()->reset();
}

void openOwn(const std::string& reply) {
  const auto report = record::read<wire::GuildReport>(reply, '*');
  *MyGuildInfo = report.guild;
  openWindow(GuildInfoPopUp, "DiceGuild/DiceGuildMain",
             [] { sendInBackground(Totalpacket_type::GetGuildInfo); });  // updates the camp
  const Guild guild(report.guild);
  showGuild(guild, "UI_WorldMap_MoreText");
  GuildInfoPopUp.text("TrophyNumber", Util::ToPrice(report.trophies));
  showOwnProgress(guild);
  bindMenu(guild);
  onClick(GuildInfoPopUp.find("BtnSearch"), openGuildSearch);
  drawBadges();
  clearGuildMembers();
}

// Other guilds

void JoinGuild(const Guild& guild) {
  if (Data_int[ST_characterdata_int::guildindex] > 0) return;
  confirm(eAskType::joinGuild, guild[ST_Guild::id] + "," + guild[ST_Guild::name] + "," + guild[ST_Guild::jointype]);
}

bool isJoinPending(std::string_view guild) {  // true while the player's request to join is pending
  return guild == std::to_string(Data_int[ST_characterdata_int::waitingguildindex]);
}

std::string joinText(const Question::Parts& guild) {
  const char* key = guild.at(2) == "0"        ? "PB_TEXT_JOINGUILDASK"
                    : isJoinPending(guild[0]) ? "PB_TEXT_DELGUILDJOINREQUESRASK"
                                              : "PB_TEXT_JOINREQUSERGUILD";
  return formatText(GetString(key), guild[1]);
}
void join(const Question::Parts& guild) {
  sendtotalpacket(Totalpacket_type::joinGuild, guild[0]);
  destroy(GuildInfoPopUp);
}

std::string answerText(const Question::Parts& applicant) {
  return asks(applicant.at(1) == "1" ? "PB_TEXT_AGREEGUILDWAITERASK" : "PB_TEXT_DISAGREEGUILDWAITERASK", 2)(applicant);
}
void answerApplicant(const Question::Parts& applicant) {
  sendtotalpacket(Totalpacket_type::agreeJoinGuild, applicant[0], applicant.at(1));
}

auto sendsMemberAct(MemberAct what) {
  return [what](const Question::Parts& member) { sendtotalpacket(Totalpacket_type::SetguildmembersData, what, member[0]); };
}

const Questions questions(
    {{eAskType::joinGuild, {"SVR_TEXT_JOINGUILD", joinText, join}},
     {eAskType::outGuild, {"SVR_TEXT_OUT", asks("PB_TEXT_OUTGUILDASK"), sendsMemberAct(MemberAct::leaveGuild)}},
     {eAskType::GiveGuildMaster,
      {"SVR_TEXT_GIVEMASTER", asks("PB_TEXT_GIVEGUILDMASTERASK", 1), sendsMemberAct(MemberAct::makeMaster)}},
     {eAskType::GiveGuildSubMaster,
      {"SVR_TEXT_GIVESUBMASTER", asks("PB_TEXT_GIVEGUILDSUBMASTERASK", 1), sendsMemberAct(MemberAct::makeDeputy)}},
     {eAskType::KickGuildMember,
      {"PB_TEXT_KICKGUILDMEMERASKTITLE", asks("PB_TEXT_KICKGUILDMEMERASK", 1), sendsMemberAct(MemberAct::remove)}},
     {eAskType::AgreeGuildWaiter, {"PB_TEXT_CREATEGUILD", answerText, answerApplicant}}},
    AskBox::dice);

void openOther(const std::string& reply) {
  const auto report = record::read<wire::GuildReport>(reply, '*');
  *MyGuildInfo = report.guild;
  const bool hasNoGuild = Data_int[ST_characterdata_int::guildindex] < 1;
  openWindow(GuildInfoPopUp, "DiceGuild/DiceGuildInfomation", hasNoGuild ? Action() : openGuildSearch);
  const Guild guild(report.guild);
  showGuild(guild, "GM_TEXT_OVER");
  GuildInfoPopUp.text("MasterID/Label (3)", std::to_string(report.number) + GetString("GM_TEXT_RANK"));
  const Node join = GuildInfoPopUp.find("Search");
  join.show(hasNoGuild);
  join.text("Text", GetString(guild.door() == GuildDoor::open ? "UI_DiceGuildPopUp_BtnChangeCreate_freedom"
                                                              : "UI_DiceGuildPopUp_BtnChange_Create_accept"));
  onClick(join, [guild] { JoinGuild(guild); });
  clearGuildMembers();
}

const GuildRecords records{{GuildNews::ownGuild, openOwn},
                           {GuildNews::person, addMember},
                           {GuildNews::people, [](const std::string& whose) { showPeople(GuildPeople(parseInt(whose))); }},
                           {GuildNews::otherGuild, openOther},
                           {GuildNews::members, [](const std::string&) { showPeople(GuildPeople::members); }}};

}  // namespace

std::vector<GuildPerson> sortedGuildMembers() {
  std::vector<GuildPerson> members;
  for (const auto& [id, member] : *people) members.push_back(member);
  std::ranges::stable_sort(members, {}, [](const GuildPerson& member) { return std::pair(member.role, -member.trophies); });
  return members;
}

void clearGuildMembers() { people->clear(); }

const char* guildRoleKey(GuildRole role) {
  switch (role) {
    case GuildRole::master: return "PB_TEXT_GUILDMASTER";
    case GuildRole::deputy: return "PB_TEXT_GUILDSUBMASTER";
    case GuildRole::member: return "PB_TEXT_GUILDMEMBER";
  }
  return nullptr;
}

}  // namespace ProcessButton
