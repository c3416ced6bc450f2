#include "owner.h"

#include "engine/hash.h"
#include "engine/signature.h"

namespace wire {
namespace {

constexpr size_t keySize = 32, signatureSize = 64, proofSize = 32;

// Tells nobody the hash, and is worth nothing for another host or another key.
std::string proofOf(const std::string& hash, const std::string& key, std::string_view host) {
  return Hash::of(hash + key + std::string(host)).text();
}

}  // namespace

bool Owner::hasTold(const std::string& hash) const { return proofOf(hash, key, host) == proof; }

std::string signedFor(std::string_view host, std::string_view secret) {
  constexpr size_t toldOnce = 32;
  const std::string key = signature::publicKey(secret), hash = Hash::of(secret.substr(0, toldOnce)).text();
  return key + signature::of(host, secret) + proofOf(hash, Hash::of(key).text(), host) + std::string(host);
}

std::optional<Owner> ownerIn(std::string_view text) {
  if (text.size() < keySize + signatureSize + proofSize) return {};
  const auto next = [&](size_t size) {
    const std::string_view part = text.substr(0, size);
    text.remove_prefix(size);
    return part;
  };
  const std::string_view key = next(keySize), signature = next(signatureSize), proof = next(proofSize), host = text;
  if (!signature::fits(signature, host, key)) return {};
  return Owner{std::string(host), Hash::of(key).text(), std::string(proof)};
}

}  // namespace wire
