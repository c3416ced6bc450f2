// Records with which the server speaks to the player: boxes, questions, and another screen.
#include "net/notices.h"

#include "core/text_manager.h"
#include "engine/format.h"
#include "net/messages.h"
#include "ui/ask_popup.h"
#include "ui/message_box.h"
#include "ui/screens.h"

namespace GameManager {
namespace {

using TextManager::GetString;

void changeui(const Record& record) {
  const auto screen = ProcessButton::UI_STATE(parseInt(record.key));
  if (record.data == "1") ProcessButton::DelayChangeUI(screen, 0.5f);
  else ProcessButton::ChangeUI(screen);
}

using Filling = std::vector<std::string>;

std::string filled(std::string_view textKey, const Filling& filling) {
  const std::vector<TextValue> values(filling.begin(), filling.end());
  const std::string text = GetString(textKey);
  return values.empty() ? text : formatText(text, std::span(values));
}

void fillWithTexts(Filling& filling, std::string_view keys) {
  for (const auto key : split(keys, '*'))
    if (!key.empty()) filling.push_back(GetString(key));
}

void showNotice(const Record& record) {
  const auto [title, text] = noticeIn(record);
  ProcessButton::MessageBox(parseBool(parts(record.data, '#', 1)[0]), title, text);
}

// The same from the battle servers.
void messageBox_textKey(const Message& message) {
  const auto values = parts(message.data, '|', 6);
  Filling filling;
  for (const auto plain : split(values[5], '*'))
    if (!plain.empty()) filling.emplace_back(plain);
  if (values.size() > 6) fillWithTexts(filling, values[6]);
  ProcessButton::MessageBox(parseInt(values[0]) != 0, GetString(values[3]), filled(values[4], filling));
}

void askpopup(const Record& record) {
  ProcessButton::askpopup(ProcessButton::eAskType(parseInt(record.key)), record.data, true, 0.2f);
}

void SimpleTextMessage(const Record& record) {
  const auto values = record.data.empty() ? std::vector<std::string_view>(3) : parts(record.data, '#', 3);
  ProcessButton::SimpleMessageBox(record.key, values[0], values[1], values[2] == "1");
}

const Records records{{BT_::changeui, changeui},
                      {BT_::messagebox, showNotice},
                      {BT_::messagebox_TextKey, showNotice},
                      {BT_::askpopup, askpopup},
                      {BT_::SimpleTextMessage, SimpleTextMessage}};

const Messages messages{{BT_battle::messageBox_textKey, messageBox_textKey}};

}  // namespace

// What fills the text: plain values, and behind them the texts of further keys.
Notice noticeIn(const Record& record) {
  const auto values = parts(record.data, '#', 4);
  if (record.type != int(BT_::messagebox_TextKey)) return {record.key, std::string(values[3])};
  Filling filling;
  for (const auto plain : split(values.size() > 4 ? values[4] : "", '*'))
    if (values.size() == 5 || !plain.empty()) filling.emplace_back(plain);
  if (values.size() > 5) fillWithTexts(filling, values[5]);
  return {GetString(record.key), filled(values[3], filling)};
}

}  // namespace GameManager
