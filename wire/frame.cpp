#include "frame.h"

namespace wire {
namespace {

constexpr size_t head = 13;  // bytes before the payload
constexpr int32_t headAfterLength = 9;
constexpr uint16_t lastCommand = 28;  // the highest one, longPacketEnd

template <class Number>
Number read(const char* bytes) {
  uint32_t value = 0;
  for (size_t i = 0; i < sizeof(Number); ++i) value |= uint32_t(uint8_t(bytes[i])) << (8 * i);
  return Number(value);
}

bool possible(const char* bytes, int32_t most) {
  const auto length = read<int32_t>(bytes);
  const auto command = read<uint16_t>(bytes + 4);
  return length >= headAfterLength && length <= most && command >= 1 && command <= lastCommand;
}

// Stricter than possible(), for use after garbage: the unused fields must be 0, as senders write them.
bool certain(const char* bytes, int32_t most) {
  return possible(bytes, most) && std::all_of(bytes + 6, bytes + head, [](char c) { return c == 0; });
}

}  // namespace

std::string frame(uint16_t command, std::string_view payload) {
  const uint32_t length = headAfterLength + uint32_t(payload.size());
  std::string bytes(head, '\0');
  for (int i = 0; i < 4; ++i) bytes[i] = char(length >> (8 * i));
  for (int i = 0; i < 2; ++i) bytes[4 + i] = char(command >> (8 * i));
  bytes += payload;
  return bytes;
}

void FrameReader::add(std::string_view bytes) {
  buffer.erase(0, start);
  start = 0;
  buffer += bytes;
}

std::optional<Frame> FrameReader::next() {
  if (buffer.size() - start < head) return {};
  if (!possible(buffer.data() + start, most) && !skipGarbage()) return {};
  const char* bytes = buffer.data() + start;
  const size_t size = 4 + size_t(read<int32_t>(bytes));
  if (buffer.size() - start < size) return {};
  start += size;
  return Frame{read<uint16_t>(bytes + 4), std::string(bytes + head, size - head)};
}

bool FrameReader::skipGarbage() {
  const size_t first = start;
  while (buffer.size() - start >= head && !certain(buffer.data() + start, most)) ++start;
  garbage += start - first;
  return buffer.size() - start >= head;
}

}  // namespace wire
