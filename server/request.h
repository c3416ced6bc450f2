// HTTP requests: each number has one function, which registers itself in its own .cpp:
//
//   void ChangeDeckpage(Request& request) {
//     request.account[Number::currentSelectDeckPage] = request.number(0, 1, 3);
//     request.show(BT_::updatedeckinfo);
//   }
//   const Answers answers{{Totalpacket_type::ChangeDeckpage, ChangeDeckpage}};
//
// Whatever it changes in the account is stored and told to the game by itself. It does all or nothing: when it refuses or
// throws, other accounts and notes that it has stored are as before, too.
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
  bool dayBegan = false;                 // with this very request: the game still shows yesterday's offers
  std::string_view signature{};          // of the account's owner, as wire/owner.h reads it; sent with the sign-in
  std::string_view key{};                // of the session; empty: it begins
  std::string_view start{};              // a mark of the game's start
  std::string_view address{};            // where the player is; empty: on this machine

  std::string_view text(size_t place) const { return place < values.size() ? values[place] : ""; }
  int number(size_t place, int lowest, int highest) const;  // throws when it isn't one or lies outside

  // What the player saw stands behind the other values: "buy the third", and what that was. When there is something else
  // by now, nothing may be taken, and the game draws it anew:
  //
  //   if (request.sawAnother(offer)) return;
  bool sawAnother(std::string_view now);
  bool sawLess(int64_t price);

  // The answer: values of the header, and records behind those for the changed account.
  std::vector<std::string> header;
  std::vector<wire::Record> records;
  void reply(auto... values) { (header.push_back(asText(values)), ...); }
  void show(BT_ type, std::string key = "", std::string data = "", std::string extra = "", std::string extra2 = "");
  void react(ReactionType reaction, std::string data = "");
  void showDot(wire::RedDot which, size_t count);
  // A box for the player. The values fill the text's places {0}, {1} ...
  void showBox(std::string titleKey, const std::string& textKey, const std::vector<std::string>& values = {});
  std::string whole;  // before the sign-in: takes the place of both

 private:
  static std::string asText(const std::string& text) { return text; }
  static std::string asText(int64_t number) { return std::to_string(number); }
};

// Ends a request with a small message; the account stays as it was.
[[noreturn]] void refuse(std::string textKey);
[[noreturn]] void refuse();  // the game knows what to say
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
struct NewDay {  // runs with a player's first request of a day; the note "day" still names the last one on which they played
  explicit NewDay(Handler handler);
};
struct NewDate {  // runs before those, and also when a wrong date is set right: that is no new day
  explicit NewDate(Handler handler);
};

void beginDay(Request& request);  // if that hasn't happened today

// The answer to a posted form.
std::string answer(World& world, const wire::Form& form, std::string_view address = {});

}  // namespace server
