/*
 * Packs commands, answers and errors as FlatBuffers messages and wraps each in a frame whose
 * command number is the message type. Sending goes through finished(), which completes the buffer
 * and has frame() copy it before the builder goes away. readCommand() takes the bare payload,
 * after the frame's header has been removed.
 */
#include "envelope.h"

#include "envelope_generated.h"
#include "frame.h"

namespace wire {
namespace {

using ProtocolCS::MessageType;
using ProtocolCS::Game::GameServerReq;

template <class Table>
std::string finished(MessageType type, flatbuffers::FlatBufferBuilder& builder, flatbuffers::Offset<Table> root) {
  builder.Finish(root);
  return frame(uint16_t(type), {reinterpret_cast<const char*>(builder.GetBufferPointer()), builder.GetSize()});
}

}  // namespace

std::string commandFrame(const Command& command) {
  flatbuffers::FlatBufferBuilder builder;
  // Strings must be created before the message's table is begun, as FlatBuffers allows no nesting.
  const auto type = builder.CreateString(command.packetType), user = builder.CreateString(command.user),
             version = builder.CreateString(command.version), client = builder.CreateString(command.clientVersion),
             text = builder.CreateString(command.text), key = builder.CreateString(command.authKey);
  // The text fills two fields through one offset, so it is stored once.
  return finished(MessageType::Game_GameServerReq, builder,
                  ProtocolCS::Game::CreateGameServerReq(builder, type, user, version, client, text, key, text));
}

std::optional<Command> readCommand(const std::string& payload) {
  flatbuffers::Verifier verifier(reinterpret_cast<const uint8_t*>(payload.data()), payload.size());
  // Must precede GetRoot(), which follows offsets unchecked.
  if (!verifier.VerifyBuffer<GameServerReq>(nullptr)) return {};
  const auto* table = flatbuffers::GetRoot<GameServerReq>(payload.data());
  // GetString() makes an absent field an empty string, so the default packetType does not apply.
  return Command{flatbuffers::GetString(table->PacketType()), flatbuffers::GetString(table->PacketUserID()),
                 flatbuffers::GetString(table->Version()),    flatbuffers::GetString(table->ClientVersion()),
                 flatbuffers::GetString(table->Data()),       flatbuffers::GetString(table->AuthKey())};
}

std::string answerFrame(std::string_view text) {
  flatbuffers::FlatBufferBuilder builder;
  const auto data = builder.CreateString(text.data(), text.size());
  return finished(MessageType::Game_GameServerAck, builder, ProtocolCS::Game::CreateGameServerAck(builder, 0, data));
}

std::string errorFrame(int error) {
  flatbuffers::FlatBufferBuilder builder;
  return finished(MessageType::ErrorMsg, builder, ProtocolCS::CreateErrorMsg(builder, ProtocolCS::E_ErrorResult(error)));
}

}  // namespace wire
