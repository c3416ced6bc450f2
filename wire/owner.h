// How a player's account opens: they sign which host their game has called, and their secret never leaves their devices. So
// nobody can open their accounts on other servers with what one has heard, since those have other names. A server that moves
// knows them again by the same key.
//
// Games of version 12 told each server the secret. So it has got a second part, which makes the key together with the first
// one. Games of version 13 made another second part, which has become a third one. The player signs with each: which of them
// a server knows depends on the game that they were first there with.
#pragma once

namespace wire {

struct Owner {
  std::string host;    // that the game has called
  std::string key;     // a hash of the public one: the server keeps it
  std::string proofs;  // for hasTold()

  // Games of version 12 told the first part, or both where a newer one had been played. Accounts from then know the hash.
  bool hasTold(const std::string& hash) const;
};

std::string signedFor(std::string_view host, std::string_view secret);
std::vector<Owner> ownersIn(std::string_view text);  // one for each key; none: it isn't signed

}  // namespace wire
