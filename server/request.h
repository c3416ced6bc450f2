// HTTP requests. Each number has one function, which registers itself in its own .cpp:
//
//   void ChangeDeckpage(Request& request) {
//     request.account[Number::currentSelectDeckPage] = request.number(0, 1, 3);
//     request.show(BT_::updatedeckinfo);
//   }
//   const Answers answers{{Totalpacket_type::ChangeDeckpage, ChangeDeckpage}};
//
// All changes to the account are stored and sent to the game automatically. A request does everything or nothing: if it
// refuses or throws, changes to other accounts and notes are undone, too.
#pragma once

#include "wire/red_dot.h"
#include "wire/requests.h"
#include "world.h"

namespace server {

using wire::BT_;
using wire::PACKETTYPE;
using wire::ReactionType;
using wire::Totalpacket_type;

class Request {
 public:
  World& world;
  Account& account;                      // empty before the sign-in
  int64_t now;                           // the date
  std::vector<std::string_view> values;  // without the sub-command
  bool isNewDay = false;                 // true for the first request of a day: the game still shows yesterday's offers
  std::string_view signature{};          // of the account's owner, see wire/owner.h; only at sign-in
  std::string_view key{};                // of the session; empty: a new session begins
  std::string_view runId{};              // identifies this run of the game
  std::string_view address{};            // of the player; empty: this machine

  std::string_view text(size_t place) const { return place < values.size() ? values[place] : ""; }
  int number(size_t place, int min, int max) const;  // throws if it isn't a number within these limits

  // The fourth value is what the player saw when tapping, such as an offer or its price. If that has changed since, these
  // return true and make the game show the new one. The request must then change nothing. Lower prices are fine.
  //
  //   if (request.hasOfferChanged(offer)) return;
  bool hasOfferChanged(std::string_view now);
  bool hasPriceRisen(int64_t price);

  // The answer: header values and records. Records for the changed account are sent before these.
  std::vector<std::string> header;
  std::vector<wire::Record> records;
  void reply(auto... values) { (header.push_back(asText(values)), ...); }
  void show(BT_ type, std::string key = "", std::string data = "", std::string extra = "", std::string extra2 = "");
  void react(ReactionType reaction, std::string data = "");
  void showDot(wire::RedDot which, size_t count);
  // Shows a message box. The values replace {0}, {1} ... in the text.
  void showBox(std::string titleKey, const std::string& textKey, const std::vector<std::string>& values = {});
  std::string rawAnswer;  // replaces header and records; only before the sign-in

 private:
  static std::string asText(const std::string& text) { return text; }
  static std::string asText(int64_t number) { return std::to_string(number); }
};

// Refuses a request with a short message. The account stays unchanged.
[[noreturn]] void refuse(std::string textKey);
[[noreturn]] void refuse();  // without a message, because the game knows the reason
[[noreturn]] void refuse(std::vector<wire::Record> records);
[[noreturn]] void refuse(ReactionType reaction);  // buyDiaPopup, buyGoldPopup

using Handler = void (*)(Request&);

struct Answers {
  Answers(std::initializer_list<std::pair<PACKETTYPE, Handler>> handlers);
  Answers(std::initializer_list<std::pair<Totalpacket_type, Handler>> handlers);
};
struct AnswersBeforeSignIn {
  AnswersBeforeSignIn(std::initializer_list<std::pair<PACKETTYPE, Handler>> handlers);
};
struct NewDay {  // runs on a player's first request of a day, while the note "day" still contains their last one
  explicit NewDay(Handler handler);
};
struct NewDate {  // runs before NewDay, and also when a wrong date is corrected, which isn't a new day
  explicit NewDate(Handler handler);
};

void beginDay(Request& request);  // unless that has already happened today

// Returns the answer to a posted form.
std::string answer(World& world, const wire::Form& form, std::string_view address = {});

}  // namespace server
