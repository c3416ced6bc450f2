// Signatures: only who knows the secret can make them, and anybody can check them by the public key that belongs to it.
#pragma once

namespace signature {

std::string publicKey(std::string_view secret);                  // 32 bytes
std::string of(std::string_view text, std::string_view secret);  // 64 bytes
bool fits(std::string_view signature, std::string_view text, std::string_view publicKey);

}  // namespace signature
