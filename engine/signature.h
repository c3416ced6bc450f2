// Digital signatures. Only someone who knows the secret can sign; anybody can check a signature with the matching public
// key.
#pragma once

namespace signature {

std::string publicKey(std::string_view secret);                    // 32 bytes
std::string sign(std::string_view text, std::string_view secret);  // 64 bytes
bool verify(std::string_view signature, std::string_view text, std::string_view publicKey);

}  // namespace signature
