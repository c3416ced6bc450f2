// The frames of a TCP connection, little-endian and packed: length (32 bits, counts the bytes after it), main command (16),
// sub-command (16), reconnect flag (8), request key (32), payload. Only the length and the main command are used.
#pragma once

namespace wire {

struct Frame {
  uint16_t command = 0;  // a ProtocolCS::MessageType
  std::string payload;
};

std::string frame(uint16_t command, std::string_view payload);

// Splits the bytes of a connection into frames, wherever the network cuts or joins them. Skips bytes that start no frame.
class FrameReader {
 public:
  static constexpr int32_t maxFrameLength = 1 << 20;

  explicit FrameReader(int32_t maxLength = maxFrameLength) : maxLength(maxLength) {}  // a length above this is garbage
  void add(std::string_view bytes);
  std::optional<Frame> next();
  size_t unfinished() const { return buffer.size() - position; }  // bytes of an incomplete frame
  size_t skipped() const { return skippedBytes; }                 // garbage bytes so far
  void clear() { *this = FrameReader(maxLength); }                // for a new connection

 private:
  bool skipGarbage();

  int32_t maxLength;
  std::string buffer;
  size_t position = 0, skippedBytes = 0;
};

}  // namespace wire
