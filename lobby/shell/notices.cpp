#include "notices.h"

#include "badges.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/preferences.h"
#include "engine/widget.h"
#include "lobby_buttons.h"
#include "net/answers.h"
#include "ui/back_key.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/screens.h"
#include "ui/windows.h"

namespace ProcessButton {
namespace {

class Notice {
 public:
  enum Field { first, text1, text2, id = 4, title = 6, banner = 8, version = 10, isKey = 11, check = 21 };

  explicit Notice(std::string_view text) {
    for (const auto field : GameManager::parts(text, '#', 12)) fields_.emplace_back(field);
    fields_.resize(std::max<size_t>(fields_.size(), check + 1));
  }
  const std::string& operator[](Field field) const { return fields_[field]; }
  std::string text(Field field) const {
    return (*this)[isKey] == "1" ? TextManager::GetString((*this)[field]) : TextManager::DataReplace((*this)[field]);
  }
  bool isNew() const { return preferences::getText(preference(), "0") != (*this)[version]; }
  void markRead() const { preferences::set(preference(), (*this)[version]); }

 private:
  std::string preference() const { return "NoticeSee" + (*this)[id]; }
  std::vector<std::string> fields_;
};

// Shows a picture, or hides its place if there is none. Returns whether it is shown.
bool showBanner(Node place, const std::string& name) {
  const bool shown = showPicture(place, name);
  place.show(shown);
  return shown;
}

void open(const Notice& notice, Node newMark) {
  newMark.hide();
  destroy(noticemessageobj);
  noticemessageobj = GetPrefabs("DicePopUp/NoticeContent");
  onClick(noticemessageobj.find("Back"), BackKeyManager::press);
  if (notice.isNew()) {
    sendtotalpacket(Totalpacket_type::CheckNoticeMessage, notice[Notice::check], notice[Notice::first], notice[Notice::id]);
    setBadge(RedDot::notice, badge(RedDot::notice) - 1);
  }
  notice.markRead();
  noticemessageobj.text("TitleText", notice.text(Notice::title));
  const Node picture = noticemessageobj.find("ScrollView/Grid/Texture"),
             content = noticemessageobj.find("ScrollView/Grid/Content");
  const Node first = content.find("explanation"), second = content.find("explanation2");
  first.text("", notice.text(Notice::text1));
  second.text("", notice.text(Notice::text2));
  const auto offsetBelow = [](Node part) { return Vec2{0, part.get<Widget>()->size().y + 25}; };
  second.place(first.position() - offsetBelow(first));
  if (!showBanner(picture, notice[Notice::banner])) content.place(content.position() + offsetBelow(picture));
}

void noticemessage(const GameManager::Reply& reply) {
  if (!noticemessageListobj || reply.text(3).empty()) return;
  std::string all = reply.text(3);
  std::ranges::replace(all, '$', ',');
  std::map<int64_t, Notice, std::greater<>> notices;  // the newest first
  for (const auto text : split(all, '&')) {
    const Notice notice(text);
    notices.insert_or_assign(parseLong(notice[Notice::id]), notice);
  }
  constexpr float bannerHeight = 255, height = 408;
  const Node list = noticemessageListobj.find("BigNotice/Scroll View/Grid");
  float y = 0;
  for (const auto& [id, notice] : notices) {
    const Node row = GetPrefabsBase("DicePopUp/DiceNotice_Item", list), mark = row.find("BtnMailGet/Notice");
    row.text("NoticeTitle", notice.text(Notice::title));
    row.text("MailContent ", notice.text(Notice::text1));
    mark.show(notice.isNew());
    onClick(row.find("BtnMailGet"), [notice, mark] { open(notice, mark); });
    if (!showBanner(row.find("BgNotice"), notice[Notice::banner])) y += bannerHeight;
    row.place({0, y});
    y -= height;
  }
}

const GameManager::Replies replies{{Totalpacket_type::noticemessage, noticemessage}};

// Shows a line of news over the lobby and, if it is important enough, over battles.
void showNews(const GameManager::Record& record) {
  enum Field { seconds = 3, line, isKey, value1, value2, everywhere, count };
  static Node checkNotice;
  if (record.data.empty() || record.data == "0") return;
  const auto fields = GameManager::parts(record.data, '#', Field::count);
  if (!ProcessButton::inLobby() && (fields[Field::everywhere] != "1" || curUIState == UI_STATE::none)) return;
  destroy(checkNotice);  // the new line replaces the old one
  checkNotice = GetPrefabs("PopUp/CheckNotice");
  const std::string_view text = fields[Field::line];
  checkNotice.text("Notice", fields[Field::isKey] == "0"
                                 ? TextManager::DataReplace(text)
                                 : formatText(TextManager::GetString(text), fields[Field::value1], fields[Field::value2]));
  destroy(checkNotice, parseFloat(fields[Field::seconds]));
}

const GameManager::Records records{{wire::BT_::SendNotice, showNews}};

std::vector<LobbyButton> menuEntry() {
  return {{.name = "BtnNotice",
           .icon = "IconNews",
           .text = TextManager::GetString("UI_Notice_Title"),
           .tap = lobbymenupopup_Notice,
           .dot = badge(RedDot::notice)}};
}
const LobbyButtons menu{{LobbyEdge::menu, 20, menuEntry}, {LobbyEdge::mapMenu, 10, menuEntry}};

}  // namespace

void lobbymenupopup_Notice() {
  openWindow(noticemessageListobj, "DicePopUp/NoticePopUp");
  sendtotalpacket(Totalpacket_type::noticemessage, TextManager::languageIndex());
}

}  // namespace ProcessButton
