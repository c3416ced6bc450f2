#include "wire/frame.h"

#include <gtest/gtest.h>

#include "bytes.h"

namespace {

std::vector<int> commands(wire::FrameReader& reader) {
  std::vector<int> found;
  while (auto frame = reader.next()) found.push_back(frame->command);
  return found;
}

}  // namespace

TEST(Frame, StartsWithLengthAndHeader) {
  EXPECT_EQ(wire::frame(4, "ab"), bytes("0B 00 00 00 04 00 00 00 00 00 00 00 00 61 62"));
  EXPECT_EQ(wire::frame(4, std::string(120, 'x')).substr(0, 6), bytes("81 00 00 00 04 00"));
}

TEST(Frame, IsFoundInSplitAndJoinedData) {
  const std::string stream = chatJoin + pong + wire::frame(27, "") + pong;
  for (size_t size : {size_t(1), size_t(3), size_t(20), size_t(130), stream.size()}) {
    wire::FrameReader reader;
    std::vector<int> found;
    for (size_t i = 0; i < stream.size(); i += size) {
      reader.add(stream.substr(i, size));
      for (int command : commands(reader)) found.push_back(command);
    }
    EXPECT_EQ(found, (std::vector{4, 5, 27, 5})) << "in blocks of " << size;
  }
}

TEST(Frame, GarbageDoesNotHideNextFrame) {
  const struct {
    const char* what;
    std::string garbage;
  } cases[] = {{"a length below the header's", bytes("08 00 00 00 05 00 00 00 00 00 00 00 00")},
               {"a negative length", bytes("FF FF FF FF 05 00 00 00 00 00 00 00 00")},
               {"a length beyond all messages", bytes("00 00 00 7F 05 00 00 00 00 00 00 00 00 61 62 63")},
               {"a command that doesn't exist", bytes("0A 00 00 00 FF 00 00 00 00 00 00 00 00 61")},
               {"text", "GET / HTTP/1.1\r\n\r\n"},
               {"a few bytes", "xyz"}};
  for (const auto& c : cases) {
    wire::FrameReader reader;
    reader.add(pong + c.garbage);
    reader.add(pong + pong);
    EXPECT_EQ(commands(reader), (std::vector{5, 5, 5})) << c.what;
    EXPECT_EQ(reader.skipped(), c.garbage.size()) << c.what;
  }
}

TEST(Frame, TooLongFrameIsSkipped) {
  const std::string start = wire::frame(4, std::string(1000, 'x')).substr(0, 30);
  wire::FrameReader patient, strict(100);
  for (wire::FrameReader* reader : {&patient, &strict}) reader->add(start + pong);
  EXPECT_EQ(commands(patient), std::vector<int>());
  EXPECT_EQ(commands(strict), std::vector{5});
}
