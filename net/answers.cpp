#include "answers.h"

#include "engine/format.h"
#include "engine/registry.h"

namespace GameManager {
namespace {

using OnRecord = void (*)(const Record&);
using OnReply = void (*)(const Reply&);

Registry<OnRecord>& records() {
  static Registry<OnRecord> all("record");
  return all;
}
Registry<OnReply>& replies() {
  static Registry<OnReply> all("reply");
  return all;
}
Registry<OnReply>& totalReplies() {
  static Registry<OnReply> all("reply to PT_Totalpacket");
  return all;
}

}  // namespace

Records::Records(std::initializer_list<std::pair<BT_, OnRecord>> handlers) {
  for (const auto& [type, handler] : handlers) records().add(int(type), handler);
}
Replies::Replies(std::initializer_list<std::pair<PACKETTYPE, OnReply>> handlers) {
  for (const auto& [type, handler] : handlers) replies().add(int(type), handler);
}
Replies::Replies(std::initializer_list<std::pair<Totalpacket_type, OnReply>> handlers) {
  for (const auto& [type, handler] : handlers) totalReplies().add(int(type), handler);
}

Reply::Reply(std::string_view header) {
  for (const auto field : split(header, ',')) fields_.emplace_back(field);
  success = parseBool(text(1));
}

int Reply::number(size_t place) const { return parseInt(text(place)); }

void ReceiveSereverData(std::string_view text) {
  const auto halves = split(text, '|');
  if (halves.size() > 1) ReceiveDataST(halves[1]);
  ReceiveDataHeader(halves[0]);
}

void ReceiveDataST(std::string_view body) {
  const wire::Answer answer = wire::readAnswer("|" + std::string(body));
  for (const Record& record : answer.records) {
    const OnRecord* handler = records().find(record.type);
    if (!handler) continue;
    try {
      (*handler)(record);
    } catch (const std::exception& error) {
      return logs::error("record " + std::to_string(record.type) + "/" + record.key + " ended its answer: " + error.what());
    }
  }
  if (!answer.fault.empty()) logs::error("a record without a type ended its answer: " + answer.fault);
}

void ReceiveDataHeader(std::string_view header) {
  if (header.empty()) return;
  const Reply reply(header);
  const int type = reply.number(0);
  const bool total = type == int(PACKETTYPE::PT_Totalpacket);
  if (total && reply.text(2).empty()) return;
  const OnReply* handler = total ? totalReplies().find(reply.number(2)) : replies().find(type);
  if (handler) (*handler)(reply);
}

std::vector<std::string_view> parts(std::string_view text, char separator, size_t atLeast) {
  auto found = split(text, separator);
  if (found.size() < atLeast)
    throw std::runtime_error(std::to_string(found.size()) + " parts where " + std::to_string(atLeast) + " are needed");
  return found;
}

bool truth(std::string_view text, bool whenEmpty) { return text.empty() ? whenEmpty : parseBool(text); }

}  // namespace GameManager
