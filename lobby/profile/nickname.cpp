#include "nickname.h"

#include "core/forbidden_words.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/text_input.h"
#include "lobby/shell/shortage.h"
#include "lobby/shell/status_bar.h"
#include "lobby/tutorial/lobby_tutorial.h"
#include "net/answers.h"
#include "player_info.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/screens.h"
#include "ui/windows.h"
#include "wire/nickname.h"

using GameDataManager::systemDataTemplateID_;
using TextManager::GetString;

namespace ProcessButton {
namespace {

int price() { return GameDataManager::number(systemDataTemplateID_::UserInfoChangePrice, 1); }

std::string withoutSpaces(std::string text) {
  std::erase_if(text, [](char c) { return c == ' ' || c == '\n' || c == '\r' || c == '\t'; });
  return text;
}

std::string typedName(Node window) { return withoutSpaces(window.find("Input").get<TextInput>()->value()); }

// Ignores input that would make the name too long.
void limitLength(Ref<TextInput> input, std::function<void(const std::string& shown)> onChanged = {}) {
  const auto last = std::make_shared<std::string>();
  input->onChange = [=] {
    const std::string name = withoutSpaces(input->value());
    if (wire::nameWidth(name) > wire::maxNameWidth) return input->set(*last);
    *last = input->value();
    if (onChanged) onChanged(withoutSpaces(input->shown()));
  };
}

std::string_view nameError(const std::string& name) {
  if (name.empty()) return "PB_TEXT_INPUTNICK";
  switch (wire::faultOf(name)) {
    case wire::NameFault::length: return "PB_TEXT_NICKNAMECONDITION";
    case wire::NameFault::character: return "PB_TEXT_NICKNAMECONDITION1";
    case wire::NameFault::none: return Util::CheckForbidenWord(name) ? "PB_TEXT_UNFITWORD" : "";
  }
  return "";
}

void setnickname(bool isChange) {
  const std::string name = typedName(isChange ? changenicknameobj2 : changenicknameobj);
  const std::string_view fault = nameError(name);
  if (!fault.empty()) return MessageBox_TextKey("PB_TEXT_NICKNAME", fault);
  sendpackettext(PACKETTYPE::PT_GET_SET_NICK_UNIQUE, name + (isChange ? ",1" : ",0"));
}

void changenickname() {
  if (typedName(changenicknameobj2) == playerinfo::Data_string[playerinfo::ST_characterdata_string::nickname])
    return destroy(changenicknameobj2);  // the name is the same
  if (playerinfo::Data_int[playerinfo::ST_characterdata_int::crystal] >= price()) return setnickname(true);
  OnClickDiaMovePage();
  destroy(changenicknameobj2);
}

// Runs when the server has accepted the name. If it refuses the name, the window stays open for another one.
void onNameAccepted(const GameManager::Reply&) {
  destroy(changenicknameobj);
  destroy(changenicknameobj2);
  showNickname();
  GameManager::UpdateUserInfo();
  if (curUIState == UI_STATE::lobby) TutorialChangeUI();  // starts the next lesson
  ChangeUI(UI_STATE::lobby);
}
const GameManager::OnSuccess replies{{wire::PACKETTYPE::PT_GET_SET_NICK_UNIQUE, onNameAccepted}};

}  // namespace

void TutorialNickNameInit() {
  destroy(changenicknameobj);
  changenicknameobj = GetPrefabs("DicePopUp/DiceNameChangeTutorial");
  const Node ok = changenicknameobj.find("BtnOk");
  ok.text("DiaText", std::string(GameDataManager::cell(systemDataTemplateID_::TutorialReward, 1)));
  onClick(ok, setnickname, false);
  limitLength(changenicknameobj.find("Input").get<TextInput>(),
              [ok](const std::string& name) { ok.show("Cover", wire::faultOf(name) == wire::NameFault::length); });
}

void changenicknamepopup() {
  openWindow(changenicknameobj2, "DicePopUp/DiceNameChange2");
  const Node ok = changenicknameobj2.find("BtnDiaOk");
  ok.text("BtnText", Util::ToPrice(price()));
  onClick(ok, changenickname);
  limitLength(changenicknameobj2.find("Input").get<TextInput>());
}

}  // namespace ProcessButton
