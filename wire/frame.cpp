/*
 * Writes payloads behind a 13-byte header and cuts a received stream back into frames. add()
 * appends bytes as they arrive; next() is then called until it returns nothing, since one add()
 * can complete several frames. If the header at the current position is impossible, skipGarbage()
 * moves on byte by byte to one that passes the stricter test.
 */
#include "frame.h"

namespace wire {
namespace {

constexpr size_t headerSize = 13;  // bytes before the payload
// The length leaves out its own 4 bytes: a payload of 5 gives 14, and 18 bytes in all.
constexpr int32_t headerAfterLength = 9;
constexpr uint16_t lastCommand = 28;  // the highest one, longPacketEnd

template <class Number>
Number read(const char* bytes) {
  uint32_t value = 0;
  for (size_t i = 0; i < sizeof(Number); ++i) value |= uint32_t(uint8_t(bytes[i])) << (8 * i);
  return Number(value);
}

bool isPossibleHeader(const char* bytes, int32_t maxLength) {
  const auto length = read<int32_t>(bytes);
  const auto command = read<uint16_t>(bytes + 4);
  return length >= headerAfterLength && length <= maxLength && command >= 1 && command <= lastCommand;
}

// Stricter than isPossibleHeader(), for use after garbage: the unused fields must be 0, as senders write them.
bool isCertainHeader(const char* bytes, int32_t maxLength) {
  return isPossibleHeader(bytes, maxLength) && std::all_of(bytes + 6, bytes + headerSize, [](char c) { return c == 0; });
}

}  // namespace

std::string frame(uint16_t command, std::string_view payload) {
  const uint32_t length = headerAfterLength + uint32_t(payload.size());
  std::string bytes(headerSize, '\0');
  for (int i = 0; i < 4; ++i) bytes[i] = char(length >> (8 * i));
  for (int i = 0; i < 2; ++i) bytes[4 + i] = char(command >> (8 * i));
  bytes += payload;
  return bytes;
}

void FrameReader::add(std::string_view bytes) {
  // Frames already returned are dropped here; next() only moves position.
  buffer.erase(0, position);
  position = 0;
  buffer += bytes;
}

std::optional<Frame> FrameReader::next() {
  if (buffer.size() - position < headerSize) return {};
  if (!isPossibleHeader(buffer.data() + position, maxLength) && !skipGarbage()) return {};
  const char* bytes = buffer.data() + position;
  const size_t size = 4 + size_t(read<int32_t>(bytes));
  // position stays, so the frame is tried again after more bytes.
  if (buffer.size() - position < size) return {};
  position += size;
  return Frame{read<uint16_t>(bytes + 4), std::string(bytes + headerSize, size - headerSize)};
}

bool FrameReader::skipGarbage() {
  const size_t first = position;
  while (buffer.size() - position >= headerSize && !isCertainHeader(buffer.data() + position, maxLength)) ++position;
  skippedBytes += position - first;
  // The up to 12 bytes left may begin a header, so they are kept.
  return buffer.size() - position >= headerSize;
}

}  // namespace wire
