// Players' questions to the server's operator, who reads them in the log. The player gets an automatic thank-you.
#include "engine/date.h"
#include "engine/format.h"
#include "server/request.h"
#include "wire/text.h"

namespace server {
namespace {

constexpr const char* note = "questions";  // an account's note, which may still contain older questions
constexpr size_t maxQuestions = 10;        // number of questions; older ones are dropped
constexpr int maxLines = 50;               // in each question

// Returns a thank-you in the language of the question, which its letters reveal.
std::string thanks(const std::string& question) {
  const auto holds = [&](int first, int last) {
    return std::ranges::any_of(question, [=](char c) { return uint8_t(c) >= first && uint8_t(c) <= last; });
  };
  return holds(0xEA, 0xED)   ? "접수했어요! 꼼꼼히 살펴볼게요."
         : holds(0xE3, 0xE9) ? "受け付けました！ 内容を確認します。"
                             : "Thank you! We'll look into it.";
}

// A question as the game reads it: id, header and messages, separated by &. All questions are stored outside the account,
// separated by $. That keeps accounts short: they are also read when others look at the player's guild.
struct Question {
  std::string id, header, messages;
  std::string text() const { return id + "&" + header + "&" + messages; }
};

std::string placeOf(const std::string& player) { return "questions of " + player; }

std::vector<Question> questionsOf(const Request& request) {
  std::vector<Question> all;
  const std::string beside = request.world.accounts.note(placeOf(request.account.id)),
                    kept = beside.empty() ? request.account.note(note) : beside;
  for (const std::string_view question : split(kept, '$'))
    if (const auto parts = split(question, '&'); parts.size() == 3)
      all.push_back({std::string(parts[0]), std::string(parts[1]), std::string(parts[2])});
  return all;
}

void save(Request& request, const std::vector<Question>& questions) {
  std::string kept;
  for (const Question& question : questions) kept += question.text() + "$";
  request.world.accounts.setNote(placeOf(request.account.id), kept);
  request.account.notes.erase(note);
}

int numberOf(std::string_view line) { return readInt(item(line, 0)).value_or(0); }

void write(Request& request, Question& question, const std::string& text, bool operatorWrites) {
  constexpr size_t title = 4;
  if (!operatorWrites)
    request.world.log(logs::info, request.account.id,
                      formatText("question \"{0}\": {1}", item(question.header, title), text));
  std::string& messages = question.messages;
  const int number = numberOf(std::string_view(messages).substr(messages.rfind('*') + 1)) + 1;
  if (std::ranges::count(messages, '*') >= maxLines - 1) messages.erase(0, messages.find('*') + 1);
  addItem(messages, '*',
          formatText("{0}#{1}#{2}#{3}#{4}", number, text, formatDate(request.now, "MM-dd HH:mm"), operatorWrites ? 0 : 1,
                     operatorWrites ? 1 : 0));
}

std::string checkedText(const Request& request, size_t place) {
  constexpr size_t maxSize = 1000;
  const std::string text = wire::plain(request.text(place).substr(0, maxSize));
  if (text.empty()) refuse("PB_TEXT_CONTENTPLZ");
  return text;
}

void SendFAQ(Request& request) {
  Account& account = request.account;
  const int category = request.number(0, 1, 6);
  if (account[Number::SendFAQCount] >= request.world.content.number(Tunable::dailyFAQCount, 1)) refuse();
  std::vector<Question> questions = questionsOf(request);
  const int last = questions.empty() ? 0 : parseInt(questions.back().id);
  Question question{std::to_string(last + 1), formatText("0#0#0#{0}#{1}#0", category, checkedText(request, 1)), ""};
  const std::string text = checkedText(request, 2);
  write(request, question, text, false);
  write(request, question, thanks(text), true);
  questions.push_back(question);
  if (questions.size() > maxQuestions) questions.erase(questions.begin(), questions.end() - maxQuestions);
  save(request, questions);
  ++account[Number::SendFAQCount];
}

void GetFAQ(Request& request) {
  const std::vector<Question> questions = questionsOf(request);
  request.show(BT_::FAQList, "1");
  for (auto question = questions.rbegin(); question != questions.rend(); ++question)
    request.show(BT_::FAQList, "2", question->text());
  request.show(BT_::FAQList, "3");
}

// Changes the question that the request names, and stores it.
void change(Request& request, const std::function<void(Question&)>& how) {
  std::vector<Question> questions = questionsOf(request);
  const auto question = std::ranges::find(questions, request.text(0), &Question::id);
  if (question == questions.end()) throw std::runtime_error("there is no such question");
  how(*question);
  save(request, questions);
}

void show(Request& request, const Question& question) {
  request.show(BT_::FAQChatList, "1");
  request.show(BT_::FAQChatList, "2", question.text());
  request.show(BT_::FAQChatList, "3");
}

void GetFAQChat(Request& request) {
  change(request, [&](const Question& question) { show(request, question); });
}

void SendFAQChat(Request& request) {
  change(request, [&](Question& question) {
    write(request, question, checkedText(request, 1), false);
    show(request, question);
  });
}

void SetFAQChatFinish(Request& request) {
  change(request, [&](Question& question) {
    constexpr size_t finished = 5;
    setItem(question.header, finished, "1");
    show(request, question);
  });
}

void SetFAQChatReading(Request& request) {
  change(request, [&](Question& question) {
    constexpr size_t read = 3;
    const auto lines = split(question.messages, '*');
    const auto line = std::ranges::find(lines, parseInt(request.text(1)), numberOf);
    if (line == lines.end()) return;  // dropped to make room for newer messages
    std::string message(*line);
    setItem(message, read, "1");
    setItem(question.messages, size_t(line - lines.begin()), message, '*');
  });
}

const NewDay day([](Request& request) {
  request.account[Number::SendFAQCount] = 0;
  if (request.account.notes.contains(note)) save(request, questionsOf(request));
});
const Answers answers{{Totalpacket_type::SendFAQ, SendFAQ},
                      {Totalpacket_type::GetFAQ, GetFAQ},
                      {Totalpacket_type::GetFAQChat, GetFAQChat},
                      {Totalpacket_type::SendFAQChat, SendFAQChat},
                      {Totalpacket_type::SetFAQChatFinish, SetFAQChatFinish},
                      {Totalpacket_type::SetFAQChatReading, SetFAQChatReading}};

}  // namespace
}  // namespace server
