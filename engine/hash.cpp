/*
 * Computes SHA-256 through OpenSSL and keeps the first 16 bytes. A Hasher holds the OpenSSL state
 * until its destructor and takes any number of add() calls, then one finish(). The checksum
 * functions put such a hash in front of a text and compare it later.
 */
#include "hash.h"

#include <openssl/evp.h>

namespace {

// These functions fail only when there is no memory.
void check(int result) {
  if (result != 1) throw std::bad_alloc();
}

}  // namespace

Hasher::Hasher() : state(EVP_MD_CTX_new()) { check(EVP_DigestInit(static_cast<EVP_MD_CTX*>(state), EVP_sha256())); }
Hasher::~Hasher() { EVP_MD_CTX_free(static_cast<EVP_MD_CTX*>(state)); }
void Hasher::add(std::string_view content) {
  check(EVP_DigestUpdate(static_cast<EVP_MD_CTX*>(state), content.data(), content.size()));
}
Hash Hasher::finish() {
  // OpenSSL writes the full 32 bytes, more than a Hash holds.
  unsigned char digest[EVP_MAX_MD_SIZE];
  check(EVP_DigestFinal(static_cast<EVP_MD_CTX*>(state), digest, nullptr));
  Hash hash;
  std::copy_n(digest, hash.bytes.size(), hash.bytes.begin());
  return hash;
}

Hash Hash::of(std::string_view content) {
  Hasher hasher;
  hasher.add(content);
  return hasher.finish();
}

Hash Hash::parse(std::string_view hex) {
  Hash hash;
  if (hex.size() != 2 * hash.bytes.size()) return {};
  for (size_t i = 0; i < hash.bytes.size(); ++i) {
    const char* digits = hex.data() + 2 * i;
    // Both characters must be hex digits: "4g" stops after one.
    if (std::from_chars(digits, digits + 2, hash.bytes[i], 16).ptr != digits + 2) return {};
  }
  return hash;
}

std::string Hash::text() const {
  std::string hex;
  for (unsigned char byte : bytes) {
    hex += "0123456789abcdef"[byte >> 4];
    hex += "0123456789abcdef"[byte & 15];
  }
  return hex;
}

std::string withChecksum(std::string_view content) {
  // The line break is hashed too, so even empty content leaves something after the hash, and
  // verifyChecksum() can tell it from a text cut off there.
  const std::string rest = "\n" + std::string(content);
  return Hash::of(rest).text() + rest;
}

std::optional<std::string_view> verifyChecksum(std::string_view text) {
  const size_t end = std::min(text.find('\n'), text.size());
  const std::string_view rest = text.substr(end);
  if (rest.empty() || Hash::parse(text.substr(0, end)) != Hash::of(rest)) return {};
  return rest.substr(1);
}
