#include "owner.h"

#include "engine/hash.h"
#include "engine/random.h"
#include "engine/signature.h"

namespace wire {
namespace {

// Proves that the player knows a hash, without revealing the hash. The proof is valid only for one host and one key.
std::string proofOf(const std::string& hash, const std::string& key, std::string_view host) {
  return Hash::of(hash + key + std::string(host)).text();
}

constexpr size_t keySize = 32, signatureSize = 64, proofsSize = 2 * 32;

}  // namespace

bool Owner::knowsSecret(const std::string& hash) const { return proofs.find(proofOf(hash, key, host)) != proofs.npos; }

// Returns the host's name, then for each part of the secret after the first: public key, signature and two proofs.
std::string signedFor(std::string_view host, std::string_view secret) {
  std::string text = std::string(host) + '\n';
  const std::string first(secret.substr(0, secretSize));
  std::string_view otherParts = secret.substr(first.size());
  do {
    const std::string combined = first + std::string(otherParts.substr(0, secretSize)), key = signature::publicKey(combined);
    text += key + signature::sign(host, combined);
    for (const std::string& known : {first, combined}) text += proofOf(Hash::of(known).text(), Hash::of(key).text(), host);
    otherParts.remove_prefix(std::min(otherParts.size(), secretSize));
  } while (!otherParts.empty());
  return text;
}

std::vector<Owner> ownersIn(std::string_view text) {
  constexpr size_t maxOwners = 50;
  std::vector<Owner> owners;
  const auto next = [&](size_t size) {
    const std::string_view part = text.substr(0, size);
    text.remove_prefix(part.size());
    return part;
  };
  const std::string_view host = next(text.find('\n'));
  next(1);
  while (text.size() >= keySize + signatureSize + proofsSize && owners.size() < maxOwners) {
    const std::string_view key = next(keySize), signature = next(signatureSize), proofs = next(proofsSize);
    if (!signature::verify(signature, host, key)) return {};
    owners.push_back({std::string(host), Hash::of(key).text(), std::string(proofs)});
  }
  return owners;
}

}  // namespace wire
