#include "world.h"

namespace server {

const std::string& World::keyOf(const std::string& player) {
  std::string& key = keys[player];
  if (key.empty()) key = secret();
  return key;
}

bool World::isKey(const std::string& player, const std::string& key) const {
  const auto found = keys.find(player);
  return found != keys.end() && found->second == key;
}

std::string secret() {
  std::random_device device;
  std::string text;
  while (text.size() < 32) {
    constexpr char digits[] = "0123456789abcdef";
    for (uint32_t bits = device(), i = 0; i < 8; ++i, bits >>= 4) text += digits[bits & 15];
  }
  return text;
}

}  // namespace server
