#include "question_board.h"

#include "core/forbidden_words.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/label.h"
#include "engine/scroll_view.h"
#include "engine/state.h"
#include "net/answers.h"
#include "ui/ask_popup.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/windows.h"

using GameManager::parts;
using TextManager::GetString;

namespace ProcessButton {
namespace {

Window FAQQuestionObj{Lasts::page}, FAQQnaCategoryObj{Lasts::page}, FAQResponseObj{Lasts::page}, FAQChatObj{Lasts::page},
    FAQAddChatObj{Lasts::page};
PerLogin<int> FAQQuesetionType;      // the chosen category; kept when the form is closed
PerLogin<std::string> LastFAQIndex;  // the open conversation
PerLogin<bool> isFinished;           // true once this conversation has been closed
PerLogin<int> LastCount;             // number of its messages that the player has seen

struct Category {
  const char *button, *nameKey;
};
constexpr Category categories[] = {{"PaymentQnA", "UI_FAQOneToOneQuetion_List1"}, {"GameQnA", "UI_FAQ_Game"},
                                   {"AccountQnA", "UI_FAQOneToOneQuetion_List2"}, {"ETCQnA", "UI_FAQOneToOneQuetion_List3"},
                                   {"BugReport", "UI_FAQOneToOneQuetion_List4"},  {"Suggestions", "UI_FAQ_Suggestions"}};

void showMessage(const std::string& text) { MessageBox(GetString("PB_TEXT_FAQ"), text); }

bool isLimitReached() {
  const int limit = GameDataManager::number(GameDataManager::systemDataTemplateID_::dailyFAQCount, 1);
  if (playerinfo::Data_int[playerinfo::ST_characterdata_int::SendFAQCount] < limit) return false;
  showMessage(formatText(GetString("SVR_TEXT_FAQLIMIT"), limit));
  return true;
}

// The list of questions, and a single conversation

void OpenFAQResponse() {
  SoundManager::Play(SoundType::Button12);
  destroy(FAQQuestionObj);
  openWindow(FAQResponseObj, "FAQ/FAQResponseBoard");
  onSilentClick(FAQResponseObj.find("BtnQna"), OpenFAQmain);
  sendtotalpacket(Totalpacket_type::GetFAQ);
}

void AddFAQChatting() {
  const std::string text = typedText(FAQAddChatObj.find("QnaContents/QnaDescContents"));
  if (text.empty()) return MessageBox_TextKey("PB_TEXT_FAQ", "PB_TEXT_CONTENTPLZ");
  destroy(FAQAddChatObj);
  sendtotalpacket(Totalpacket_type::SendFAQChat, *LastFAQIndex, text);
}

void AddFAQChat() {
  if (isFinished) return MessageBox_TextKey("PB_TEXT_FAQ", "PB_TEXT_ALREADYFINISHFAQ");
  openWindow(FAQAddChatObj, "FAQ/FAQAnyQuetionPopUp");
  onSilentClick(FAQAddChatObj.find("BtnOkay"), AddFAQChatting);
}

void FinishFAQ() {
  if (isFinished) return MessageBox_TextKey("PB_TEXT_FAQ", "PB_TEXT_ALREADYFINISHFAQ");
  askpopup(eAskType::FAQFinish, *LastFAQIndex, true, 0.2f);
}
const Questions questions{
    {eAskType::FAQFinish, {"PB_TEXT_QUESTION", asks("PB_TEXT_FINISHFAQ"), sends(Totalpacket_type::SetFAQChatFinish)}}};

void OpenFAQChat(std::string question) {
  destroy(FAQResponseObj);
  LastFAQIndex = question;
  LastCount = 0;
  openWindow(FAQChatObj, "FAQ/FAQChatBoard", OpenFAQResponse);  // closing it leads back to the list
  onSilentClick(FAQChatObj.find("BtnQnaAdd"), AddFAQChat);
  onClick(FAQChatObj.find("BtnQnaFinish"), FinishFAQ);
  sendtotalpacket(Totalpacket_type::GetFAQChat, question);
}

struct Message {
  std::string id, text, time;
  bool unread, byOperator;
  explicit Message(std::string_view message) {
    const auto fields = parts(message, '#', 5);
    id = fields[0];
    text = TextManager::DataReplace(fields[1]);
    time = fields[2];
    unread = fields[3] == "0";
    byOperator = fields[4] == "1";
  }
};

struct Question {
  std::string id, title;
  bool finished = false;
  std::vector<Message> messages;  // the oldest first
  explicit Question(std::string_view data) {
    const auto pieces = parts(data, '&', 3), header = parts(pieces[1], '#', 6);
    id = pieces[0];
    title = header[4];
    finished = header[5] == "1";
    for (const std::string_view message : split(pieces[2], '*'))
      if (!message.empty()) messages.emplace_back(message);
  }
};

void addToList(Node list, const Question& question) {
  const Node row = GetPrefabsBase("FAQ/FAQResponseBoard_Item", list);
  row.text("Id", question.title);
  onSilentClick(row.find("Bg"), [id = question.id] { OpenFAQChat(id); });
  row.show("FinishedCover", question.finished);
  if (question.messages.empty()) return;
  const Message& last = question.messages.back();
  row.text("Id (1)", question.messages.front().time);
  const size_t firstLine = last.text.find('\n');
  row.text("QnAContentsText", last.text.substr(0, firstLine) + (firstLine == last.text.npos ? "" : "..."));
  row.show("Dot", !question.finished && last.byOperator && last.unread);
}

void FAQList(const GameManager::Record& record) {
  if (!FAQResponseObj) return;
  const Node list = FAQResponseObj.find("ResponseBoardScrollView/ResponseBoardGrid");
  if (record.key == "1") clear(list);
  if (record.key == "2" && !record.data.empty()) addToList(list, Question(record.data));
  if (record.key != "3") return;
  list.get<Grid>()->reposition();
  FAQResponseObj.show("Empty", list.childCount() == 0);
}

// Adds a message below the previous one, as high as its text needs. Returns the place for the next one.
float addMessage(Node list, const Message& message, float top) {
  constexpr float gap = 10;
  const Node row = GetPrefabsBase("FAQ/FAQChatBoard_Item", list);
  const std::string& nickname = playerinfo::Data_string[playerinfo::ST_characterdata_string::nickname];
  row.show("TopBgUser", !message.byOperator);
  row.show("TopBgMaster", message.byOperator);
  row.text("Id", message.byOperator ? GetString("UI_FAQ_Operator") : nickname);
  row.show("Dot", message.byOperator && message.unread);
  const auto text = row.find("QnAContentsText").get<Widget>(), background = row.find("Bg").get<Widget>();
  const float oldHeight = text->size().y;
  row.text("QnAContentsText", message.text);
  background->resize({background->size().x, background->size().y + text->size().y - oldHeight});
  row.place({0, top});
  return top - background->size().y - gap;
}

void showConversation(const Question& question) {
  const Node list = FAQChatObj.find("ChatBoardScrollView/ChatBoardGrid");
  FAQChatObj.text("QnaListTitle", question.title);
  isFinished = question.finished;
  float top = 0;
  for (const Message& message : question.messages) {
    top = addMessage(list, message, top);
    if (message.byOperator && message.unread) sendtotalpacket(Totalpacket_type::SetFAQChatReading, question.id, message.id);
  }
}

void FAQChatList(const GameManager::Record& record) {
  if (!FAQChatObj) return;
  const Node view = FAQChatObj.find("ChatBoardScrollView"), list = view.find("ChatBoardGrid");
  if (record.key == "1") clear(list);
  if (record.key == "2" && !record.data.empty()) showConversation(Question(record.data));
  if (record.key == "3" && std::exchange(*LastCount, list.childCount()) != list.childCount() && !isFinished)
    view.get<ScrollView>()->jumpTo(1);
}

const GameManager::Records records{{wire::BT_::FAQList, FAQList}, {wire::BT_::FAQChatList, FAQChatList}};

// A new question

void showCategory() {
  if (FAQQuesetionType > 0) FAQQuestionObj.text("BtnQnaCategory/Label", GetString(categories[FAQQuesetionType - 1].nameKey));
}

void SelectFAQQuestionType(int type) {
  SoundManager::Play(SoundType::Button12);
  destroy(FAQQnaCategoryObj);
  FAQQuesetionType = type;
  showCategory();
}

void OpenFAQQuestionTypePoPUp() {
  SoundManager::Play(SoundType::Button12);
  openWindow(FAQQnaCategoryObj, "DiceFaq/DiceFAQQnaCategoryPopUp");
  for (int type = 1; type <= int(std::size(categories)); ++type)
    onSilentClick(FAQQnaCategoryObj.find(std::string("ButtonGrid/") + categories[type - 1].button),
                  [type] { SelectFAQQuestionType(type); });
}

void SendFAQ() {
  SoundManager::Play(SoundType::Button12);
  if (isLimitReached()) return;
  const std::string title = typedText(FAQQuestionObj.find("QnaTitle/QnaTitleContents")),
                    text = typedText(FAQQuestionObj.find("QnaContents/QnaDescContents"));
  std::string word;
  if (title.empty()) return MessageBox_TextKey("PB_TEXT_FAQ", "PB_TEXT_INPUTTITLEPLZ");
  if (text.empty()) return MessageBox_TextKey("PB_TEXT_FAQ", "PB_TEXT_CONTENTPLZ");
  if (Util::CheckForbidenWordWithString(text, word) || Util::CheckForbidenWordWithString(title, word))
    return showMessage(GetString("PB_TEXT_UNFITWORD") + "\n- " + word);
  if (FAQQuesetionType == 0) return showMessage(GetString("PB_TEXT_SELECTEFAQTYPE"));
  sendtotalpacket(Totalpacket_type::SendFAQ, std::exchange(*FAQQuesetionType, 0), title, text);
  OpenFAQResponse();  // shows the new question in the list
}

}  // namespace

void OpenFAQmain() {
  SoundManager::Play(SoundType::Button12);
  if (isLimitReached()) return FAQResponseObj ? void() : OpenFAQResponse();
  destroy(FAQResponseObj);
  openWindow(FAQQuestionObj, "DiceFaq/DiceOneToOneQuetion");
  FAQQuestionObj.text("AccountInFormation/ID", playerinfo::Data_string[playerinfo::ST_characterdata_string::nickname]);
  FAQQuestionObj.text("AccountInFormation/ServerName", GetString("BTF_TEXT_CITYNUMBER") + "1");  // the only server
  showCategory();
  onSilentClick(FAQQuestionObj.find("BtnQnaCategory"), OpenFAQQuestionTypePoPUp);
  onSilentClick(FAQQuestionObj.find("BtnResponse"), OpenFAQResponse);
  onSilentClick(FAQQuestionObj.find("BtnOkay"), SendFAQ);
}

}  // namespace ProcessButton
