#include "wire/envelope.h"

#include <gtest/gtest.h>

#include "bytes.h"
#include "envelope_generated.h"
#include "wire/frame.h"
#include "wire/received_texts.h"

namespace {

wire::Frame onlyFrame(const std::string& stream) {
  wire::FrameReader reader;
  reader.add(stream);
  return reader.next().value();
}

std::vector<std::string> texts(const std::string& stream) { return wire::ReceivedTexts().read(onlyFrame(stream)); }

}  // namespace

TEST(Envelope, ReadsRecordedCommand) {
  const auto command = wire::readCommand(onlyFrame(chatJoin).payload).value();
  EXPECT_EQ(command.packetType, "13");
  EXPECT_EQ(command.user, "u1");
  EXPECT_EQ(command.version, "10");
  EXPECT_EQ(command.clientVersion, "1.0.26");
  EXPECT_EQ(command.text, "109,1|1");
  EXPECT_EQ(command.authKey, "key");
}

TEST(Envelope, ReadsRecordedTables) {
  EXPECT_EQ(texts(pong), std::vector<std::string>{"0*78,,$"});
  const std::string error = bytes("0C000000 0000 0600 0800 0400 06000000 01000000");
  EXPECT_EQ(flatbuffers::GetRoot<ProtocolCS::ErrorMsg>(error.data())->Result(), ProtocolCS::E_ErrorResult::INVAILD_ROOM);
  const std::string login =
      bytes("10000000 0000 0A00 1800 0400 0800 1000 0A000000 07000000 02000000 00000000 2A00000000000000");
  const auto* ack = flatbuffers::GetRoot<ProtocolCS::Login::LoginAck>(login.data());
  EXPECT_EQ(ack->Result(), 7);
  EXPECT_EQ(ack->GameServerID(), 2);
  EXPECT_EQ(ack->AccountUID(), 42);
}

TEST(Envelope, RoundTripsCommandsAndAnswers) {
  wire::Command command{.user = "u7", .version = "10", .clientVersion = "1.0.26", .text = "55,", .authKey = "k"};
  const auto frame = onlyFrame(wire::commandFrame(command));
  EXPECT_EQ(frame.command, 4);
  const auto* table = flatbuffers::GetRoot<ProtocolCS::Game::GameServerReq>(frame.payload.data());
  EXPECT_EQ(table->Data(), table->PacketData()) << "both fields must share one stored text";
  EXPECT_EQ(wire::readCommand(frame.payload)->text, "55,");
  EXPECT_EQ(texts(wire::answerFrame("0*101,1,안녕,$")), std::vector<std::string>{"0*101,1,안녕,$"});
  EXPECT_EQ(onlyFrame(wire::errorFrame(3)).command, 1);
}

TEST(Envelope, RejectsDamagedTables) {
  const std::string payload = onlyFrame(chatJoin).payload;
  for (size_t size = 0; size < payload.size() - 3; ++size)
    EXPECT_FALSE(wire::readCommand(payload.substr(0, size))) << size << " bytes must not be accepted";
  std::string farAway = payload;
  farAway[0] = char(0xF0);
  EXPECT_FALSE(wire::readCommand(farAway));
}

TEST(ReceivedTexts, AreReadFromTablesAndRecords) {
  const struct {
    const char* what;
    uint16_t command;
    std::string payload;
    std::vector<std::string> texts;
  } cases[] = {{"a table without text", 5, bytes("0C000000 0000 0600 0800 0400 06000000 01000000"), {}},
               {"text where a table should be", 5, "1.5*41,u1,3,$*rest", {"0.100000*41,u1,3,$"}},
               {"neither", 5, "hello", {}},
               {"two records", 27, "1*41,u1,3,$2*22,,$", {"0.100000*41,u1,3,$", "0.100000*22,,$"}},
               {"a third part is left out", 27, "1*22,,*x$", {"0.100000*22,,$"}},
               {"a record without a time", 27, "22,,$", {}},
               {"no bytes but zeros", 27, std::string(4, '\0'), {}},
               {"a byte that is no character", 27, "1*76,u1,\xE9!$", {"0.100000*76,u1,?!$"}},
               {"another command", 7, "1*22,,$", {}}};
  for (const auto& c : cases) EXPECT_EQ(wire::ReceivedTexts().read({c.command, c.payload}), c.texts) << c.what;
}

TEST(ReceivedTexts, JoinSplitRecords) {
  wire::ReceivedTexts reader;
  const std::string text = "1*76,u1,안녕$";
  for (size_t i = 0; i + 1 < text.size(); ++i) EXPECT_TRUE(reader.read({27, text.substr(i, 1)}).empty());
  EXPECT_EQ(reader.read({27, "$"}), std::vector<std::string>{"0.100000*76,u1,안녕$"});
}
