#include "ask_popup.h"

#include "click_binding.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/registry.h"
#include "layers.h"
#include "loaders.h"
#include "requests.h"
#include "ui/back_key.h"

using TextManager::GetString;

namespace ProcessButton {
namespace {

struct Entry {
  Question question;
  AskBox box = AskBox::plain;
};
Registry<Entry>& entries() {
  static Registry<Entry> all("question");
  return all;
}

Question::Parts partsOf(const std::string& param) {
  const auto parts = split(param, ',');
  return {parts.begin(), parts.end()};
}

Routine open(eAskType type, std::string param, float time) {
  if (time > 0) co_await RealSeconds(time);
  if (askpopupobj) co_return;
  const Entry* found = entries().find(int(type));
  const auto& [question, box] = found ? *found : Entry{{"PB_TEXT_QUESTION"}};
  const std::string text = question.text ? question.text(partsOf(param)) : "";  // throws if the parameter is wrong
  const bool dice = box == AskBox::dice;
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
  if (type == eAskType::exitGame) askpopupobj.setLayer(Layer::guide);  // so that it is visible during a lesson
}

Routine answer(bool yes, eAskType type, std::string param) {
  co_await RealSeconds(0.2f);
  const Entry* found = entries().find(int(type));
  if (!found) co_return;
  if (const auto& act = yes ? found->question.yes : found->question.no) act(partsOf(param));
}

}  // namespace

Questions::Questions(std::initializer_list<std::pair<eAskType, Question>> questions, AskBox box) {
  for (const auto& [type, question] : questions) entries().add(int(type), {question, box});
}

std::function<std::string(const Question::Parts& parts)> asks(std::string_view key, size_t part) {
  return [=](const Question::Parts& parts) { return formatText(GetString(key), parts.at(part)); };
}
std::function<void(const Question::Parts& parts)> sends(wire::Totalpacket_type type, size_t part) {
  return [=](const Question::Parts& parts) { sendtotalpacket(type, parts.at(part)); };
}

void askpopup(eAskType asktype, std::string_view param, bool bSound, float time) {
  if (bSound) OnButtonClickSoundPlay();
  uiRoot().get<UIManager>()->start(open(asktype, std::string(param), time));
}

void searchaskYesNo(bool bYes, eAskType asktype, std::string_view param, bool bSound) {
  if (bSound) OnButtonClickSoundPlay();
  destroy(askpopupobj);
  uiRoot().get<UIManager>()->start(answer(bYes, asktype, std::string(param)));
}

}  // namespace ProcessButton
