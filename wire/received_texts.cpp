#include "received_texts.h"

#include "envelope_generated.h"
#include "text.h"

namespace wire {
namespace {

constexpr uint16_t answer = uint16_t(ProtocolCS::MessageType::Game_GameServerAck), plainRecords = 27;

// Returns the list of messages with the action time 0.1 instead of its own. None if the text has no "*".
std::optional<std::string> withNewTime(std::string_view text) {
  const size_t star = text.find('*');
  if (star == text.npos) return {};
  const std::string_view rest = text.substr(star + 1);
  return "0.100000*" + readable(rest.substr(0, rest.find('*')));
}

}  // namespace

std::vector<std::string> ReceivedTexts::read(const Frame& frame) {
  if (frame.command == plainRecords) return records(frame.payload);
  if (frame.command != answer) return {};
  flatbuffers::Verifier verifier(reinterpret_cast<const uint8_t*>(frame.payload.data()), frame.payload.size());
  if (verifier.VerifyBuffer<ProtocolCS::Game::GameServerAck>(nullptr)) {
    const auto* data = flatbuffers::GetRoot<ProtocolCS::Game::GameServerAck>(frame.payload.data())->Data();
    return data ? std::vector{data->str()} : std::vector<std::string>{};
  }
  const auto text = withNewTime(frame.payload);
  return text ? std::vector{*text} : std::vector<std::string>{};
}

std::vector<std::string> ReceivedTexts::records(std::string_view payload) {
  std::vector<std::string> texts;
  incomplete += payload;
  size_t start = 0;
  for (size_t end; (end = incomplete.find('$', start)) != incomplete.npos; start = end + 1)
    if (auto text = withNewTime(std::string_view(incomplete).substr(start, end - start))) texts.push_back(*text + "$");
  incomplete.erase(0, start);
  if (incomplete.size() > size_t(FrameReader::maxFrameLength)) incomplete.clear();
  return texts;
}

}  // namespace wire
