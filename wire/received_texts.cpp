#include "received_texts.h"

#include "envelope_generated.h"

namespace wire {
namespace {

constexpr uint16_t answer = uint16_t(ProtocolCS::MessageType::Game_GameServerAck), plainRecords = 27;

// The length of the UTF-8 character at the start of the text; 0: there is none.
size_t characterAt(std::string_view text) {
  const auto byte = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : 0; };
  const uint8_t first = byte(0);
  const size_t length = first < 0x80 ? 1 : first < 0xC2 ? 0 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : first < 0xF5 ? 4 : 0;
  for (size_t i = 1; i < length; ++i)
    if ((byte(i) & 0xC0) != 0x80) return 0;
  const bool overlong = (first == 0xE0 && byte(1) < 0xA0) || (first == 0xF0 && byte(1) < 0x90);
  const bool outside = (first == 0xED && byte(1) > 0x9F) || (first == 0xF4 && byte(1) > 0x8F);
  return overlong || outside ? 0 : length;
}

std::string readable(std::string_view bytes) {
  std::string text;
  while (!bytes.empty()) {
    const size_t length = characterAt(bytes);
    if (length == 0) text += '?';
    else if (bytes[0] != 0) text += bytes.substr(0, length);
    bytes.remove_prefix(std::max<size_t>(length, 1));
  }
  return text;
}

// The message list behind the action time, under a time of its own; none without a "*".
std::optional<std::string> retimed(std::string_view text) {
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
  const auto text = retimed(frame.payload);
  return text ? std::vector{*text} : std::vector<std::string>{};
}

std::vector<std::string> ReceivedTexts::records(std::string_view payload) {
  std::vector<std::string> texts;
  waiting += payload;
  size_t start = 0;
  for (size_t end; (end = waiting.find('$', start)) != waiting.npos; start = end + 1)
    if (auto text = retimed(std::string_view(waiting).substr(start, end - start))) texts.push_back(*text + "$");
  waiting.erase(0, start);
  if (waiting.size() > size_t(FrameReader::longest)) waiting.clear();
  return texts;
}

}  // namespace wire
