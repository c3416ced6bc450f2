// The texts of an HTTP exchange: the form that the game posts, and the answer "header|record$record$".
#pragma once

namespace wire {

using Form = std::map<std::string, std::string>;
std::string writeForm(const Form& fields);
Form readForm(std::string_view body);  // throws if the body is no valid form

struct Record {
  int type = 0;  // a wire::BT_
  std::string key, data, extra, extra2;
};

struct Answer {
  std::string header;           // type,True or False,values
  std::vector<Record> records;  // the changes, in the order in which to apply them
  std::string fault;            // why a record couldn't be read; empty if all could
};

// The text of an answer ends at the first carriage return. After it comes the answer's sequence number, because answers can
// arrive out of order.
Answer readAnswer(std::string_view text);
std::string withSequenceNumber(std::string text, int64_t number);
int64_t sequenceNumberOf(std::string_view text);  // 0 if the text has none
std::string writeAnswer(const Answer& answer);    // throws if a field contains a separator

}  // namespace wire
