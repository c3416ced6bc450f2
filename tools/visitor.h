// A player who calls the server's code directly, without a connection.
#pragma once
#include "engine/format.h"
#include "server/request.h"
#include "wire/owner.h"

// Builds the form of a request and passes it straight to answer(), wrapping a Totalpacket_type
// inside a PT_Totalpacket and looking up the session key anew for each request.
class Visitor {
 public:
  Visitor(server::World& world, std::string id) : world(world), id(std::move(id)) {}

  std::string ask(wire::PACKETTYPE type, const std::string& values) const {
    return answer(world, {{"data", values},
                          {"type", std::to_string(int(type))},
                          {"User", id},
                          {"version", wire::version},
                          {"clientVersion", "1.0.26"},
                          {"authkey", world.sessionKeyOf(id)},
                          {"signature", signature}});
  }
  std::string ask(wire::Totalpacket_type type, const std::string& values) const {
    return ask(wire::PACKETTYPE::PT_Totalpacket, formatText("{0},{1},,", type, values));
  }
  std::string signIn() const { return ask(wire::PACKETTYPE::PT_GET_USERDATA, "0"); }

  server::World& world;
  // Must stay below world, and id before signature: members are initialized in the order of their
  // declaration, and the signature needs both.
  const std::string id, signature = wire::signedFor(world.address, id);
};
