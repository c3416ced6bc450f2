#include "post_box.h"

#include "badges.h"
#include "core/text_manager.h"
#include "engine/button.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "lobby_buttons.h"
#include "net/answers.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/windows.h"

namespace ProcessButton {
namespace {

using GameManager::Record;

enum Field { id, goods = 2, value, title, text, isKey = 8, textValues };

Node letterGrid() { return diceMail.find("MailScrollView/Grid"); }

void layOut() {
  if (!diceMail) return;
  const size_t count = letterGrid().children().size();
  letterGrid().get<Grid>()->reposition();
  diceMail.show("EmptyMessage", count == 0);
  setBadge(RedDot::post, int(count));
}

void open() {
  openWindow(diceMail, "DicePopUp/DiceMail", [] { sendpacket(PACKETTYPE::PT_ReddotWorldCheck); });  // updates the badges
}

void add(const std::string& letter) {
  const auto fields = split(letter, '#');
  if (fields.size() < Field::text) return;
  std::string name(fields[Field::title]), content(fields[Field::text]);
  if (fields.at(Field::isKey) == "1") {
    const auto values = split(fields.at(Field::textValues), '*');
    const std::vector<TextValue> all(values.begin(), values.end());
    name = TextManager::GetString(name);
    content = formatText(TextManager::GetString(content), std::span(all));
  }
  const Node row = GetPrefabsBase("DicePopUp/DiceMail_Item", letterGrid());
  row.rename(fields[Field::id]);
  row.text("Label", name);
  row.text("MailContent", content);
  const Node icon = row.find("Reward/Icon");
  GameManager::SetSpriteAndNameForReactionReward(
      {goodsType(parseInt(fields[Field::goods])), parseLong(fields[Field::value])},
      {.Obj = icon, .ObjName = row.find("Reward/RewardNumb"), .uiButton = icon});
  onClick(row.find("BtnMailGet"), sendpackettext, PACKETTYPE::PT_getpostbox, std::string(fields[Field::id]) + ",");
}

void updatepostbox(const Record& record) {
  if (record.key == "0") return open();
  if (!diceMail) return;
  record.key == "1" ? add(record.data) : layOut();
}

Routine removeLetter(Node letter) {
  co_await Seconds(1);
  destroy(letter);
  layOut();
}

void characterdata_delpostbox(const Record& record) {
  const Node letter = diceMail && record.key == "3" ? letterGrid().findOptional(record.data) : Node();
  if (!letter) return;
  letter.find("BtnMailGet").get<Button>()->allow(false);
  UIManager::instance->start(removeLetter(letter));
}

const GameManager::Records records{{wire::BT_::updatepostbox, updatepostbox},
                                   {wire::BT_::characterdata_delpostbox, characterdata_delpostbox}};

std::vector<LobbyButton> menuEntry() {
  return {{.name = "BtnMail",
           .icon = "IconMail",
           .text = TextManager::GetString("UI_PostBox_Title"),
           .tap = lobbymenupopup_PostBox,
           .dot = badge(RedDot::post)}};
}
const LobbyButtons menu{{LobbyEdge::menu, 10, menuEntry}, {LobbyEdge::mapMenu, 40, menuEntry}};

}  // namespace

void lobbymenupopup_PostBox() { sendpacket(PACKETTYPE::PT_getpostboxlist); }

}  // namespace ProcessButton
