// Records that show something to the player: message boxes, questions and other screens.
#include "net/notices.h"

#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "net/messages.h"
#include "ui/ask_popup.h"
#include "ui/click_binding.h"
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

using Arguments = std::vector<std::string>;

std::string formatKey(std::string_view textKey, const Arguments& arguments) {
  const std::vector<TextValue> values(arguments.begin(), arguments.end());
  const std::string text = GetString(textKey);
  return values.empty() ? text : formatText(text, std::span(values));
}

void addTexts(Arguments& arguments, std::string_view keys) {
  for (const auto key : split(keys, '*'))
    if (!key.empty()) arguments.push_back(GetString(key));
}

void show(std::string_view title, std::string_view text, bool success) {
  if (success && !ProcessButton::messageBoxpopup) SoundManager::Play(SoundType::SE_GuildJoin);
  ProcessButton::MessageBox(title, text);
}

void showNotice(const Record& record) {
  const auto [title, text] = readNotice(record);
  show(title, text, parseBool(parts(record.data, '#', 1)[0]));
}

// Shows message boxes from the battle servers. A new one replaces the last one: "please wait" may become "nobody is coming".
void messageBox_textKey(const Message& message) {
  static Node last;
  const auto values = parts(message.data, '|', 6);
  Arguments arguments;
  for (const auto plain : split(values[5], '*'))
    if (!plain.empty()) arguments.emplace_back(plain);
  if (values.size() > 6) addTexts(arguments, values[6]);
  if (ProcessButton::messageBoxpopup && ProcessButton::messageBoxpopup != last) return;
  ProcessButton::DestroymessageBoxpopup();
  show(GetString(values[3]), formatKey(values[4], arguments), parseInt(values[0]) != 0);
  last = ProcessButton::messageBoxpopup;
}

void askpopup(const Record& record) {
  ProcessButton::askpopup(ProcessButton::eAskType(parseInt(record.key)), record.data, true, 0.2f);
}

void SimpleTextMessage(const Record& record) {
  const auto values = record.data.empty() ? std::vector<std::string_view>(3) : parts(record.data, '#', 3);
  if (values[2] == "1") ProcessButton::OnButtonClickSoundPlay();
  ProcessButton::SimpleMessageBox(record.key, values[0], values[1]);
}

const Records records{{BT_::changeui, changeui},
                      {BT_::messagebox, showNotice},
                      {BT_::messagebox_TextKey, showNotice},
                      {BT_::askpopup, askpopup},
                      {BT_::SimpleTextMessage, SimpleTextMessage}};

const Messages messages{{BT_battle::messageBox_textKey, messageBox_textKey}};

}  // namespace

// The placeholders in the text stand for plain values, followed by the texts of other keys.
Notice readNotice(const Record& record) {
  const auto values = parts(record.data, '#', 4);
  if (record.type != int(BT_::messagebox_TextKey)) return {record.key, std::string(values[3])};
  Arguments arguments;
  for (const auto plain : split(values.size() > 4 ? values[4] : "", '*'))
    if (values.size() == 5 || !plain.empty()) arguments.emplace_back(plain);
  if (values.size() > 5) addTexts(arguments, values[5]);
  return {GetString(record.key), formatKey(values[3], arguments)};
}

}  // namespace GameManager
