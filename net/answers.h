// Handles the answers of the game server: first their records in order, then their header. Features register handlers in
// their own .cpp. Handlers for the same number run in any order:
//
//   void updatedeckinfo(const Record&) { UpdateDeckInfo(); }
//   const Records records{{BT_::updatedeckinfo, updatedeckinfo}};
//
//   void DiceUpgrade(const Reply&) { isUpgradeProcessing = false; }
//   const Replies replies{{Totalpacket_type::DiceUpgrade, DiceUpgrade}};     also if the server refuses
//   const OnSuccess successes{{Totalpacket_type::GuildCharge, GuildCharge}};
#pragma once
#include "wire/http_text.h"
#include "wire/record.h"
#include "wire/requests.h"

namespace GameManager {

using wire::BT_;
using wire::PACKETTYPE;
using wire::Record;  // key, data, extra, extra2
using wire::Totalpacket_type;

// If a handler throws, the record was malformed: the records after it are skipped, but the header is still handled.
struct Records {
  Records(std::initializer_list<std::pair<BT_, void (*)(const Record&)>> handlers);
};

// The header of an answer: the type of the request, whether it succeeded, and values.
class Reply {
 public:
  explicit Reply(std::string_view header);
  bool success = false;
  std::string text(size_t place) const { return place < fields_.size() ? fields_[place] : ""; }  // place 0 is the type
  int number(size_t place) const;
  template <class Record>
  Record read(size_t first) const {  // reads the values from `first` on; see wire/record.h
    return record::read<Record>(
        std::vector<std::string_view>(fields_.begin() + ptrdiff_t(std::min(first, fields_.size())), fields_.end()));
  }

 private:
  std::vector<std::string> fields_;
};

struct Replies {
  template <class Type>
  using Handlers = std::initializer_list<std::pair<Type, void (*)(const Reply&)>>;
  Replies(Handlers<PACKETTYPE> handlers, bool onlySuccess = false);
  Replies(Handlers<Totalpacket_type> handlers, bool onlySuccess = false);
  explicit Replies(void (*handler)(const Reply&));  // for all requests with a Totalpacket_type
};
struct OnSuccess : Replies {
  OnSuccess(Handlers<PACKETTYPE> handlers) : Replies(handlers, true) {}
  OnSuccess(Handlers<Totalpacket_type> handlers) : Replies(handlers, true) {}
};

// Handles an answer. `requestData` is the data of the request, `text` an answer as the server sends it:
// header|record$record$.
void ReceiveSereverData(const wire::Answer& answer, const Reply& reply, std::string_view requestData = {});
void ReceiveSereverData(std::string_view text, std::string_view requestData = {});
std::string requestValue(size_t place);  // a value of the request whose answer is being handled; 0 is its Totalpacket_type
void ReceiveDataST(std::string_view body);
void ReceiveDataHeader(std::string_view header);

// Helpers for handlers. parts() throws if there are fewer parts than `minCount`. boolOr() reads "True" or "False", or
// returns the default for an empty text.
std::vector<std::string_view> parts(std::string_view text, char separator, size_t minCount);
bool boolOr(std::string_view text, bool defaultValue);

}  // namespace GameManager
