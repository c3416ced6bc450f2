#include "answers.h"

#include "engine/format.h"
#include "engine/tree.h"

namespace GameManager {
namespace {

using OnRecord = void (*)(const Record&);
struct OnReply {
  void (*call)(const Reply&);
  bool onlySuccess;
};
template <class Handler>
using ByNumber = std::map<int, std::vector<Handler>>;

ByNumber<OnRecord>& records() {
  static ByNumber<OnRecord> all;
  return all;
}
ByNumber<OnReply>& replies() {
  static ByNumber<OnReply> all;
  return all;
}
ByNumber<OnReply>& totalReplies() {
  static ByNumber<OnReply> all;
  return all;
}

std::string_view handledRequest;

std::vector<OnReply>& anyTotalReply() {
  static std::vector<OnReply> all;
  return all;
}

void call(const std::vector<OnReply>& handlers, const Reply& reply) {
  for (const auto& [handle, onlySuccess] : handlers)
    if (reply.success || !onlySuccess) guarded("the reply to", reply.text(2), [&] { handle(reply); });
}

void receiveRecords(const wire::Answer& answer) {
  for (const Record& record : answer.records) {
    const auto handlers = records().find(record.type);
    if (handlers == records().end()) continue;
    try {
      for (const OnRecord handle : handlers->second) handle(record);
    } catch (const std::exception& error) {
      return logs::error("record " + std::to_string(record.type) + "/" + record.key +
                         " stopped its answer: " + error.what());
    }
  }
  if (!answer.fault.empty()) logs::error("a record without a type stopped its answer: " + answer.fault);
}

void receiveReply(const Reply& reply) {
  const int type = reply.number(0);
  const bool isTotal = type == int(PACKETTYPE::PT_Totalpacket);
  if (isTotal && reply.text(2).empty()) return;
  const auto& all = isTotal ? totalReplies() : replies();
  if (const auto found = all.find(isTotal ? reply.number(2) : type); found != all.end()) call(found->second, reply);
  if (isTotal) call(anyTotalReply(), reply);
}

}  // namespace

Records::Records(std::initializer_list<std::pair<BT_, OnRecord>> handlers) {
  for (const auto& [type, handler] : handlers) records()[int(type)].push_back(handler);
}
Replies::Replies(Handlers<PACKETTYPE> handlers, bool onlySuccess) {
  for (const auto& [type, handler] : handlers) replies()[int(type)].push_back({handler, onlySuccess});
}
Replies::Replies(Handlers<Totalpacket_type> handlers, bool onlySuccess) {
  for (const auto& [type, handler] : handlers) totalReplies()[int(type)].push_back({handler, onlySuccess});
}
Replies::Replies(void (*handler)(const Reply&)) { anyTotalReply().push_back({handler, false}); }

Reply::Reply(std::string_view header) {
  for (const auto field : split(header, ',')) fields_.emplace_back(field);
  success = parseBool(text(1));
}

int Reply::number(size_t place) const { return parseInt(text(place)); }

void ReceiveSereverData(const wire::Answer& answer, const Reply& reply, std::string_view requestData) {
  handledRequest = requestData;
  receiveRecords(answer);
  receiveReply(reply);
  handledRequest = {};
}
void ReceiveSereverData(std::string_view text, std::string_view requestData) {
  const wire::Answer answer = wire::readAnswer(text);
  ReceiveSereverData(answer, Reply(answer.header), requestData);
}

std::string requestValue(size_t place) {
  const auto values = split(handledRequest, ',');
  return place < values.size() ? std::string(values[place]) : "";
}
void ReceiveDataST(std::string_view body) { receiveRecords(wire::readAnswer("|" + std::string(body))); }
void ReceiveDataHeader(std::string_view header) {
  if (!header.empty()) receiveReply(Reply(header));
}

std::vector<std::string_view> parts(std::string_view text, char separator, size_t minCount) {
  auto found = split(text, separator);
  if (found.size() < minCount)
    throw std::runtime_error(std::to_string(found.size()) + " parts where " + std::to_string(minCount) + " are needed");
  return found;
}

bool boolOr(std::string_view text, bool defaultValue) { return text.empty() ? defaultValue : parseBool(text); }

}  // namespace GameManager
