#include "signature.h"

#include <openssl/evp.h>

#include "hash.h"

namespace signature {
namespace {

struct Free {
  void operator()(EVP_PKEY* key) const { EVP_PKEY_free(key); }
  void operator()(EVP_MD_CTX* work) const { EVP_MD_CTX_free(work); }
};
using Key = std::unique_ptr<EVP_PKEY, Free>;

const uint8_t* bytes(std::string_view text) { return reinterpret_cast<const uint8_t*>(text.data()); }

Key keyOf(std::string_view secret) {
  const std::string seed = Hash::of("signs: " + std::string(secret)).text();  // a hash that is never sent to anybody
  Key key(EVP_PKEY_new_raw_private_key(EVP_PKEY_ED25519, nullptr, bytes(seed), seed.size()));
  if (!key) throw std::bad_alloc();
  return key;
}

}  // namespace

std::string publicKey(std::string_view secret) {
  std::string key(32, '\0');
  size_t size = key.size();
  if (EVP_PKEY_get_raw_public_key(keyOf(secret).get(), reinterpret_cast<uint8_t*>(key.data()), &size) != 1)
    throw std::bad_alloc();
  return key;
}

std::string sign(std::string_view text, std::string_view secret) {
  const Key key = keyOf(secret);
  const std::unique_ptr<EVP_MD_CTX, Free> work(EVP_MD_CTX_new());
  std::string signature(64, '\0');
  size_t size = signature.size();
  if (EVP_DigestSignInit(work.get(), nullptr, nullptr, nullptr, key.get()) != 1 ||
      EVP_DigestSign(work.get(), reinterpret_cast<uint8_t*>(signature.data()), &size, bytes(text), text.size()) != 1)
    throw std::bad_alloc();
  return signature;
}

bool verify(std::string_view signature, std::string_view text, std::string_view publicKey) {
  const Key key(EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, bytes(publicKey), publicKey.size()));
  const std::unique_ptr<EVP_MD_CTX, Free> work(EVP_MD_CTX_new());
  return key && EVP_DigestVerifyInit(work.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
         EVP_DigestVerify(work.get(), bytes(signature), signature.size(), bytes(text), text.size()) == 1;
}

}  // namespace signature
