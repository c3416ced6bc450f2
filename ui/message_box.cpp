#include "message_box.h"

#include "click_binding.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/tween.h"
#include "loaders.h"
#include "requests.h"
#include "ui/back_key.h"

using TextManager::GetString;

namespace ProcessButton {

void MessageBox(std::string_view title, std::string_view desc, Action action) {
  if (messageBoxpopup) return;
  messageBoxpopup = GetPrefabs("PopUp/DiceMessageBox");
  messageBoxpopup.text("TitleText", title);
  messageBoxpopup.text("DescText", desc);
  const char* const button = action ? "BtnYes2" : "BtnClose";  // BtnYes2 says "OK"
  messageBoxpopup.show("BtnClose", !action);
  messageBoxpopup.show(button);
  if (!action) action = Onclick_close;
  for (const char* closing : {"BtnClose", "BtnYes2", "Back"}) AddOnClickEvent(messageBoxpopup.find(closing), action);
  BackKeyManager::SetBackKeyAction(messageBoxpopup.find(button));
}

void MessageBox_TextKey(std::string_view titleKey, std::string_view descKey, Action action) {
  OnButtonClickSoundPlay();
  MessageBox(GetString(titleKey), GetString(descKey), std::move(action));
}

void ShowPatchMessageBox() {
  MessageBox(GetString("PB_TEXT_UPDATE"), GetString("PB_TEXT_UPDATEEXIST"), connections.SetupLogout);
}

void Onclick_close() { destroyobj(messageBoxpopup, true); }

void DestroymessageBoxpopup() { destroy(messageBoxpopup); }

void SimpleMessageBox(std::string_view textKey, std::string_view textDescKey, std::string_view value) {
  static Node box;
  destroy(box);
  box = GetPrefabs("DicePopUp/NoResourse");
  const std::string argument = textDescKey.empty() ? std::string(value) : GetString(textDescKey);
  std::string text = GetString(textKey);
  if (!argument.empty()) text = formatText(text, argument, value);
  box.text("NotEnough", text);
  const auto fade = box.get<TweenAlpha>();
  fade->delay = std::max(fade->delay, float(text.size()) / 20);  // bytes, because Korean letters take longer to read
}

void DiceMessageBox(std::string_view title, std::string_view desc) {
  static Window box{Lasts::screen};
  const auto textOf = [](std::string_view key) {
    const std::string text = TextManager::findString(key);
    return text.empty() ? std::string(key) : text;
  };
  if (!box) {
    openWindow(box, "PopUp/DiceMessageBox", {}, {"BtnYes2"});
    box.show("BtnClose", false);
    box.show("BtnYes2");
  }
  box.text("TitleText", textOf(title));
  box.text("DescText", textOf(desc));
}

void ShowHelpShortPopUp(std::string_view titleKey, std::string_view descKey) {
  static Window box{Lasts::page};
  openWindow(box, "PopUp/DiceMessageBox2");
  box.text("TitleText", GetString(titleKey));
  box.text("DescText", GetString(descKey));
}

Node CreateEventMessageBox(std::string_view titleKey, std::string_view dexcKey, Action buttonYesAction) {
  static Window latest{Lasts::screen};
  destroy(latest);
  latest = GetPrefabs("PopUP/YesOrNoPopup");
  const Node box = latest;
  box.text("Name", GetString(titleKey));
  box.text("JustLabel", GetString(dexcKey));
  const auto close = [box] { destroyobj(box, true); };
  AddOnClickEvent(box.find("Yes"), std::move(buttonYesAction));
  AddOnClickEvent(box.find("Yes"), close);
  AddOnClickEvent(box.find("No"), close);
  BackKeyManager::SetBackKeyAction(box.find("No"));
  return box;
}

}  // namespace ProcessButton

namespace CommonFunction {
namespace {

Node show(const char* name, std::string_view titlePath, std::string_view title, std::string_view textPath,
          std::string_view text, bool areKeys) {
  const Node box = ProcessButton::GetPrefabs(name);
  for (const auto& [path, value] : {std::pair(titlePath, title), std::pair(textPath, text)}) {
    const auto label = box.find(path).get<Label>();
    if (!label) continue;
    label.node().show();
    if (areKeys) label->setKey(value);
    else label->setText(value);
  }
  return box;
}

Node message(std::string_view title, std::string_view text, Action action, bool areKeys) {
  const Node box = show("Defalut/Prefabs/MessagePopup", "ResultMessage", title, "Message2", text, areKeys);
  box.text("Message", "");
  for (const char* button : {"Back (1)", "BtnClose"}) ProcessButton::AddOnClickEvent(box.find(button), action);
  return box;
}

Node question(std::string_view title, std::string_view text, Action yes, Action no, bool areKeys) {
  const Node box = show("Defalut/Prefabs/YesOrNoPopup", "Name", title, "JustLabel", text, areKeys);
  ProcessButton::AddOnClickEvent(box.find("Yes"), std::move(yes));
  ProcessButton::AddOnClickEvent(box.find("No"), std::move(no));
  return box;
}

}  // namespace

Node ShowMessagePopup(std::string_view Title, std::string_view Desc, Action ButtonAction) {
  return message(Title, Desc, std::move(ButtonAction), false);
}
Node ShowMessagePopup_TextKey(std::string_view titleKey, std::string_view descKey, Action ButtonAction) {
  return message(titleKey, descKey, std::move(ButtonAction), true);
}
Node ShowYesOrNoPopup(std::string_view Title, std::string_view Desc, Action YesAction, Action NoAction) {
  return question(Title, Desc, std::move(YesAction), std::move(NoAction), false);
}
Node ShowYesOrNoPopup_TextKey(std::string_view titleKey, std::string_view descKey, Action YesAction, Action NoAction) {
  return question(titleKey, descKey, std::move(YesAction), std::move(NoAction), true);
}

}  // namespace CommonFunction
