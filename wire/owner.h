// How a player's account opens: they sign which host their game has called, and their secret never leaves their devices. So
// nobody can open their accounts on other servers with what one has heard, since those have other names. A server that moves
// knows them again by the same key.
#pragma once

namespace wire {

struct Owner {
  std::string host;   // that the game has called
  std::string key;    // a hash of the public one: the server keeps it
  std::string proof;  // for hasTold()

  // Earlier games told each server the secret's first half, and accounts from then know them by its hash.
  bool hasTold(const std::string& hash) const;
};

std::string signedFor(std::string_view host, std::string_view secret);
std::optional<Owner> ownerIn(std::string_view text);  // none: it isn't signed

}  // namespace wire
