// Records with which the server speaks to the player: boxes, questions, and another screen.
#include "core/text_manager.h"
#include "engine/format.h"
#include "lobby/shell/ask_popup.h"
#include "lobby/shell/message_box.h"
#include "lobby/shell/screens.h"
#include "net/answers.h"

namespace GameManager {
namespace {

using TextManager::GetString;

void changeui(const Record& record) {
  const auto screen = ProcessButton::UI_STATE(parseInt(record.key));
  if (record.data == "1") ProcessButton::DelayChangeUI(screen, 0.5f);
  else ProcessButton::ChangeUI(screen);
}

void messagebox(const Record& record) {
  const auto values = parts(record.data, '#', 4);
  ProcessButton::MessageBox(parseBool(values[0]), record.key, values[3]);
}

// What fills the text: plain values, and behind them the texts of further keys.
void messagebox_TextKey(const Record& record) {
  const auto values = parts(record.data, '#', 5);
  std::vector<std::string> filling;
  for (const auto plain : split(values[4], '*'))
    if (values.size() == 5 || !plain.empty()) filling.emplace_back(plain);
  if (values.size() > 5)
    for (const auto key : split(values[5], '*'))
      if (!key.empty()) filling.push_back(GetString(key));
  const std::vector<TextValue> all(filling.begin(), filling.end());
  const std::string text = GetString(values[3]);
  ProcessButton::MessageBox(parseBool(values[0]), GetString(record.key), all.empty() ? text : formatText(text, std::span(all)));
}

void askpopup(const Record& record) {
  ProcessButton::askpopup(ProcessButton::eAskType(parseInt(record.key)), record.data, true, 0.2f);
}

void SimpleTextMessage(const Record& record) {
  const auto values = record.data.empty() ? std::vector<std::string_view>(3) : parts(record.data, '#', 3);
  ProcessButton::SimpleMessageBox(record.key, values[0], values[1], values[2] == "1");
}

const Records records{{BT_::changeui, changeui},
                      {BT_::messagebox, messagebox},
                      {BT_::messagebox_TextKey, messagebox_TextKey},
                      {BT_::askpopup, askpopup},
                      {BT_::SimpleTextMessage, SimpleTextMessage}};

}  // namespace
}  // namespace GameManager
