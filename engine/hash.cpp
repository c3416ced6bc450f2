#include "hash.h"

#include <openssl/evp.h>

Hash Hash::of(std::string_view content) {
  std::array<unsigned char, EVP_MAX_MD_SIZE> digest;
  if (!EVP_Digest(content.data(), content.size(), digest.data(), nullptr, EVP_sha256(), nullptr))
    throw std::runtime_error("hashing failed");
  Hash hash;
  std::copy_n(digest.begin(), hash.bytes.size(), hash.bytes.begin());
  return hash;
}

Hash Hash::parse(std::string_view hex) {
  Hash hash;
  if (hex.size() != 2 * hash.bytes.size()) return {};
  for (size_t i = 0; i < hash.bytes.size(); ++i) {
    const char* digits = hex.data() + 2 * i;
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
