// What an answer of the game server changes: its records, one after the other, then its header. Each number is handled in
// the .cpp of every feature that it concerns; among these the order is open:
//
//   void updatedeckinfo(const Record&) { UpdateDeckInfo(); }
//   const Records records{{BT_::updatedeckinfo, updatedeckinfo}};
//
//   void DiceUpgrade(const Reply&) { isUpgradeProcessing = false; }
//   const Replies replies{{Totalpacket_type::DiceUpgrade, DiceUpgrade}};     refused ones, too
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

// One that throws is malformed: the records behind it are lost, the header still counts.
struct Records {
  Records(std::initializer_list<std::pair<BT_, void (*)(const Record&)>> handlers);
};

// The header: what was asked for, whether it succeeded, and values.
class Reply {
 public:
  explicit Reply(std::string_view header);
  bool success = false;
  std::string text(size_t place) const { return place < fields_.size() ? fields_[place] : ""; }  // from 0, the type
  int number(size_t place) const;
  template <class Record>
  Record read(size_t first) const {  // as wire/record.h describes it, from there on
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
  explicit Replies(void (*toAll)(const Reply&));  // to every request that has a Totalpacket_type
};
struct OnSuccess : Replies {
  OnSuccess(Handlers<PACKETTYPE> handlers) : Replies(handlers, true) {}
  OnSuccess(Handlers<Totalpacket_type> handlers) : Replies(handlers, true) {}
};

// With its header, and with what was asked; or as it was sent: header|record$record$.
void ReceiveSereverData(const wire::Answer& answer, const Reply& reply, std::string_view asked = {});
void ReceiveSereverData(std::string_view text, std::string_view asked = {});
std::string askedFor(size_t place);  // a value of the request whose answer is being handled; 0 is its Totalpacket_type
void ReceiveDataST(std::string_view body);
void ReceiveDataHeader(std::string_view header);

// What handlers read: the parts of a field, at least so many; "True" or "False".
std::vector<std::string_view> parts(std::string_view text, char separator, size_t atLeast);
bool truth(std::string_view text, bool whenEmpty);

}  // namespace GameManager
