#include "mentors.h"

#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/signed_in.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/preferences.h"
#include "engine/sprite.h"
#include "engine/state.h"
#include "engine/text_input.h"
#include "lobby/shell/badges.h"
#include "lobby/shell/clipboard.h"
#include "lobby/shell/countdown.h"
#include "lobby/shell/lobby_buttons.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "wire/society.h"

using GameDataManager::systemDataTemplateID_;
using playerinfo::Data_int, playerinfo::Data_string;
using playerinfo::ST_characterdata_int, playerinfo::ST_characterdata_string;
using TextManager::GetString;

namespace ProcessButton {
namespace {

Window FriendInviteCouponPopup{Lasts::page};
PerLogin<MentorTab> SeletedFriendInviteTap;  // the tab that the list shows or is waiting for

// The player's own code, and the field for a mentor's code

struct Invitation {
  std::string deadline;  // for entering a mentor's code
  std::string code;      // the player's own
  auto fields() { return std::tie(deadline, code); }
};
Invitation invitation() { return record::read<Invitation>(Data_string[ST_characterdata_string::FriendInviteData], '#'); }
std::string seenKey() { return FileManager::id + "CreateCoupon"; }

void revealCode() {
  const std::string code = invitation().code;
  if (code.empty()) return;
  preferences::set(seenKey(), 1);
  const Node area = FriendInvitePopup.find("CouponContent");
  area.text("ResetText", code);
  area.show("MyCouponCreate", false);
  area.show("CopyAndLink");
}

void sendCode() {
  constexpr size_t length = 8;
  const Node input = FriendInviteCouponPopup.find("Input");
  const std::string code = typedText(input);
  if (code.empty()) return;
  if (code.size() != length) return SimpleMessageBox("PB_COUPON_OVERLENGTH");
  SendProcessFriendInvite(MentorRequest::enterCode, code, "0");
  input.get<TextInput>()->set("");
}

void OpenFriendInviteCouponPopup() {
  openWindow(FriendInviteCouponPopup, "PopUp/CouponPopUp");
  FriendInviteCouponPopup.text("TitleText", GetString("UI_FriendInvite_Popup_Title"));
  onClick(FriendInviteCouponPopup.find("BtnDiaOk"), sendCode);
}

void showCodeEntry() {
  const Node enter = FriendInvitePopup.find("CouponContent/CouponEnter");
  const int64_t deadline = readDate(invitation().deadline).value_or(0);
  const bool hasMentor = Data_string[ST_characterdata_string::FriendInviteMentoData] != "0";
  enter.show(!hasMentor && deadline > GameManager::GetDatetimeNow());
  if (!enter.shown()) FriendInvitePopup.find("CouponContent").place({0, 282});  // centres the player's own code
  enter.text("Time", GetReamainMinTime(deadline, false));
}

void UpdateFriendInviteMentoSubmit() {
  showCodeEntry();
  if (preferences::getInt(seenKey(), 0) == 1) revealCode();
}

// The player's mentor and mentees

void CreateFriendDeletePopup(const std::string& coupon) {
  CreateEventMessageBox("UI_FriendInvite_FriendDeletePoup_Title", "UI_FriendInvite_FriendDeletePoup_Desc",
                        [coupon] { SendProcessFriendInvite(MentorRequest::remove, coupon); });
}

void CreateFriendInviteItem_List(const wire::MentorContact& person, bool isMento) {
  const Node row = GetPrefabsBase("DiceFriend/DiceFriendList_Item", FriendInvitePopup.find("Scroll/Grid"));
  row.text("Nickname", person.name);
  row.sprite("RankIcon", Util::medalOf(person.grade));
  row.text("Guild", person.guild == "0" ? "" : GetString("UI_FriendInvite_GuildName") + person.guild);
  const auto lastSeen = readDate(person.lastSeen);
  const int64_t days = lastSeen ? (GameManager::GetDatetimeNow() - *lastSeen) / dayMs : 0;
  row.show("Recent", lastSeen.has_value());
  row.text("Recent/Number", days < 1 ? GetString("UI_FriendInvite_RemainTime")
                                     : formatText(GetString("UI_FriendInvite_FriendList_RemainDay"), days));
  row.show("Recent/Delete", !isMento && days >= GameDataManager::number(systemDataTemplateID_::FriendInvite, 3));
  onClick(row.find("Recent/Delete/Bg"), CreateFriendDeletePopup, person.code);
  row.find("Assign/BgAssign").get<Sprite>()->setColor(parseColor(isMento ? "09DB0B" : "F8BF06"));
  row.text("Assign/AssignTxt", GetString(isMento ? "UI_FriendInvite_FriendList_Mento" : "UI_FriendInvite_FriendList_Menti"));
}

void CreateFriendInvite_FriendListTap(std::string_view friendList) {
  const Node list = FriendInvitePopup.find("Scroll/Grid");
  clear(list);
  const auto sides = GameManager::parts(friendList, '&', 2);
  const auto add = [](std::string_view person, bool isMento) {
    const auto linked = record::read<wire::MentorContact>(person, '#');
    if (!linked.name.empty() && linked.name != "0") CreateFriendInviteItem_List(linked, isMento);
  };
  add(sides[0], true);
  for (const auto mentee : split(sides[1], '*')) add(mentee, false);
  list.get<Grid>()->reposition();
  FriendInvitePopup.show("None", list.childCount() == 0);
}

// The window

struct Tab {
  MentorTab tab;
  const char *button, *descriptionKey;
  MentorRequest data;
};
constexpr Tab tabs[] = {
    {MentorTab::Mentor, "Tab/Mentor", "UI_FriendInvite_FriendList_Desc1", MentorRequest::mentorQuests},
    {MentorTab::Mentee, "Tab/Mentee", "UI_FriendInvite_FriendList_Desc2", MentorRequest::menteeQuests},
    {MentorTab::FriendList, "Tab/FriendList", "UI_FriendInvite_FriendList_Desc3", MentorRequest::linked}};

void UpdateFriendInviteTap(MentorTab selectedTap) {
  SeletedFriendInviteTap = selectedTap;
  clear(FriendInvitePopup.find("Scroll/Grid"));
  FriendInvitePopup.show("None", false);
  for (const Tab& tab : tabs) {
    const bool open = tab.tab == selectedTap;
    FriendInvitePopup.show(tab.button + std::string("/TabOn"), open);
    FriendInvitePopup.show(tab.button + std::string("/TabOff"), !open);
    if (!open) continue;
    FriendInvitePopup.text("DescText", GetString(tab.descriptionKey));
    SendProcessFriendInvite(tab.data);
  }
  FriendInvitePopup.show("Tab/Mentee/Cover", Data_int[ST_characterdata_int::FriendInviteCount_Mento] < 1);
}

void UpdateMentopopup(MentorTab SeletedTap) {
  destroy(FriendInviteCouponPopup);
  if (!FriendInvitePopup) return;
  UpdateFriendInviteMentoSubmit();
  UpdateFriendInviteTap(SeletedTap);
}

void OpenFriendInvitePopup() {
  openWindow(FriendInvitePopup, "DiceFriend/DiceFriendInvite", [] { SendProcessFriendInvite(MentorRequest::countRewards); });
  const Node area = FriendInvitePopup.find("CouponContent");
  onClick(area.find("MyCouponCreate/BtnReset"), revealCode);
  onClick(area.find("CopyAndLink/Copy/BtnCopy"), [area] { CopyText(area.textOf("ResetText")); });
  const std::string_view link = GameDataManager::cell(systemDataTemplateID_::mentoUrl, 1);
  area.show("CopyAndLink/Link", !link.empty());
  if (link.empty()) area.find("CopyAndLink/Copy").place({82, 0});  // in the middle
  onClick(area.find("CopyAndLink/Link/BtnLink"), [link] { CopyText(GetString(link)); });
  onClick(area.find("CouponEnter/BtnReset"), OpenFriendInviteCouponPopup);
  for (const Tab& tab : tabs)
    onClick(FriendInvitePopup.find(tab.button), [tab = tab.tab] {
      if (SeletedFriendInviteTap != tab) UpdateFriendInviteTap(tab);
    });
  UpdateFriendInviteMentoSubmit();
  FriendInvitePopup.get<Component>()->repeat("deadline", 1, 1, showCodeEntry);
  UpdateFriendInviteTap(MentorTab::Mentor);
}

// Replies from the server. Data for a tab that the player has left is ignored.

void ProcessFriendInvite(const GameManager::Reply& reply) {
  const std::string data = reply.text(4);
  const auto shows = [](MentorTab tab) { return FriendInvitePopup && SeletedFriendInviteTap == tab; };
  switch (MentorRequest(reply.number(3))) {
    case MentorRequest::enterCode:
      UpdateMentopopup(MentorTab::Mentee);
      return SimpleMessageBox("UI_FriendInvite_MentoSubmin");
    case MentorRequest::mentorQuests:
      if (shows(MentorTab::Mentor)) createMentorQuests(MentorTab::Mentor, data);
      return;
    case MentorRequest::menteeQuests:
      if (shows(MentorTab::Mentee)) createMentorQuests(MentorTab::Mentee, data);
      return;
    case MentorRequest::linked:
      if (shows(MentorTab::FriendList)) CreateFriendInvite_FriendListTap(data);
      return;
    case MentorRequest::remove:
      UpdateMentopopup(MentorTab::FriendList);
      return SimpleMessageBox("UI_FriendInvite_RemoveFriend");
    case MentorRequest::claimMentor:
    case MentorRequest::claimMentee: return UpdateMentopopup(*SeletedFriendInviteTap);  // shows the next quest of this kind
    case MentorRequest::countRewards: return setBadge(RedDot::friendInvitation, parseInt(data));
  }
}
const GameManager::OnSuccess successes{{Totalpacket_type::ProcessFriendInvite, ProcessFriendInvite}};

std::vector<LobbyButton> menuEntry() {
  return {{.name = "BtnFriendInvite",
           .icon = "IconInvite",
           .text = GetString("UI_Lobby_Invite"),
           .tap = OpenFriendInvitePopup,
           .dot = badge(RedDot::friendInvitation)}};
}
const LobbyButtons menu{{LobbyEdge::menu, 65, menuEntry}};

}  // namespace

void SendProcessFriendInvite(MentorRequest request, const RequestValue& value, const RequestValue& value2) {
  sendtotalpacket(Totalpacket_type::ProcessFriendInvite, request, value, value2);
}

}  // namespace ProcessButton
