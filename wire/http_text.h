// The texts of an HTTP exchange: the form that the game posts, and the answer "header|record$record$".
#pragma once

namespace wire {

using Form = std::map<std::string, std::string>;
std::string writeForm(const Form& fields);
Form readForm(std::string_view body);  // throws when it isn't one

struct Record {
  int type = 0;  // a BT_
  std::string key, data, extra, extra2;
};

struct Answer {
  std::string header;           // type,True or False,values
  std::vector<Record> records;  // what changes, in this order
  std::string fault;            // why reading stopped at a malformed record; empty: it didn't
};

// A text ends at its first carriage return. Behind it stands the answer's number: the server counts them, since they may
// overtake each other on their way.
Answer readAnswer(std::string_view text);
std::string numbered(std::string text, int64_t number);
int64_t numberOf(std::string_view text);        // 0: it has none
std::string writeAnswer(const Answer& answer);  // throws when a field holds what separates fields

}  // namespace wire
