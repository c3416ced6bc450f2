// How a player proves that an account is theirs: the game signs the name of the host that it has called. The secret itself
// never leaves the player's devices. A server can't use the signature to open the player's accounts on other servers,
// because their names differ. A server that moves to another host still knows the player's public key.
//
// The secret has up to three parts. The first and the second make the key, because version 12 of the game sent the first
// part to servers. Version 13 had another second part. It is now the third, and makes another key with the first. The game
// signs with both keys, because each server knows the one that the player first used there.
#pragma once

namespace wire {

struct Owner {
  std::string host;    // the host that the game has called
  std::string key;     // a hash of the public key; the server stores it in the account
  std::string proofs;  // for knowsSecret()

  // True if the player knows the secret with this hash. Accounts made by version 12 of the game store such a hash: of the
  // first part, or of the first two parts.
  bool knowsSecret(const std::string& hash) const;
};

std::string signedFor(std::string_view host, std::string_view secret);
std::vector<Owner> ownersIn(std::string_view text);  // one for each key; empty if a signature is missing or wrong

}  // namespace wire
