// The frames of a TCP connection, little-endian and packed: length (32 bits, counts what follows), main
// command (16), sub-command (16), reconnect flag (8), request key (32), payload. Only length and main command
// are used.
#pragma once

namespace wire {

struct Frame {
  uint16_t command = 0;  // a ProtocolCS::MessageType
  std::string payload;
};

std::string frame(uint16_t command, std::string_view payload);

// Finds the frames in what a connection delivers, however the network cuts or glues them. Bytes that can't be
// a frame are skipped up to the next one that can.
class FrameReader {
 public:
  static constexpr int32_t longest = 1 << 20;

  explicit FrameReader(int32_t most = longest) : most(most) {}  // a length above this is garbage
  void add(std::string_view bytes);
  std::optional<Frame> next();
  size_t unfinished() const { return buffer.size() - start; }  // bytes of a frame that hasn't come whole
  size_t skipped() const { return garbage; }                   // bytes thrown away so far
  void clear() { *this = FrameReader(most); }                  // for a new connection

 private:
  bool skipGarbage();

  int32_t most;
  std::string buffer;
  size_t start = 0, garbage = 0;
};

}  // namespace wire
