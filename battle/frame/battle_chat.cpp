#include "battle/frame/battle_chat.h"

#include "battle/base/battle_manager.h"
#include "core/forbidden_words.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/scroll_view.h"
#include "engine/state.h"
#include "engine/text_input.h"
#include "net/messages.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"

using TextManager::GetString;

namespace {

constexpr Color alertColor{255, 0, 0}, partnerColor{255, 202, 93};
constexpr size_t maxLength = 25;

PerBattle<std::deque<std::string>> unread;  // the partner's unread lines

Node window() { return BattleManager::instance ? BattleManager::instance->battleObj.findOptional("Chat") : Node(); }

void showUnreadDot(bool on) { BattleManager::instance->battleObj.show("Player/ChatIcon/Sprite", on); }

void showUnread() {
  for (; !unread->empty(); unread->pop_front()) ProcessButton::AddBattleChat(false, unread->front(), false);
  showUnreadDot(false);
}

void onInputChanged() {
  const size_t letters = window().find("Label").get<TextInput>()->length();
  window().text("Send/Label", GetString(letters ? "PB_BATTLECHAT_SEND" : "PB_CLOSE_WINDOW"));
  window().text("Label2", formatText("{0}/{1}", letters, maxLength));
}

std::string trimmed(std::string line) {
  std::erase_if(line, [](char letter) { return letter == '\n' || letter == '\r'; });
  line.erase(0, line.find_first_not_of(' '));
  line.resize(line.find_last_not_of(' ') + 1);
  return line;
}

void send() {
  const auto input = window().find("Label").get<TextInput>();
  const std::string line = TextManager::ReplaceToData(trimmed(input->value()));
  if (line.empty()) return ProcessButton::ShowBattleChat(false);
  input->set("");
  if (Util::CheckForbidenWord(line)) return ProcessButton::AddBattleChat(true, GetString("PB_TEXT_UNFITWORD"), true);
  ProcessButton::AddBattleChat(true, line, false);
  ProcessButton::DelaySendServerTCP(wire::Totalpacket_type_battle::pt_battleChat, line, 0, 0);
}

void receive(const GameManager::Message& message) {
  unread->emplace_back(message.data);
  if (!window()) return;
  if (window().shown()) showUnread();
  else showUnreadDot(true);
}
const GameManager::MessagesAtOnce messages{{GameManager::BT_battle::sendBattleChat, receive}};

}  // namespace

void ProcessButton::ShowBattleChat(bool bShow) {
  const Node chat = window();
  if (!chat || chat.shown() == bShow) return;
  chat.show(bShow);
  if (!bShow) return;
  const auto input = chat.find("Label").get<TextInput>();
  input->limit = maxLength;
  input->onChange = onInputChanged;
  input->onSubmit = send;
  input->set("");
  onInputChanged();
  ProcessButton::onClick(chat.find("Send"), send);
  showUnread();
}

void ProcessButton::AddBattleChat(bool isme, std::string_view chat, bool alert) {
  const Node scroll = window().find("Scroll"), line = GetPrefabsBase("Combat/CompeChat_item", scroll.find("Grid"));
  const std::string text = TextManager::DataReplace(chat);
  line.text("Label", alert ? text : formatText(GetString(isme ? "PB_BATTLECHAT_ME" : "PB_BATTLECHAT_PARTNER"), text));
  if (alert || !isme) line.color("Label", alert ? alertColor : partnerColor);
  scroll.find("Grid").get<Grid>()->reposition();
  const auto view = scroll.get<ScrollView>();
  view->after("to the end", 0.5f, [view] { view->jumpTo(1); });
}
