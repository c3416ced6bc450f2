// Converts recorded messages from pairs of hexadecimal digits with blanks between them.
#pragma once

inline std::string bytes(std::string_view hex) {
  std::string result;
  for (size_t i = 0; i + 1 < hex.size();) {
    if (hex[i] == ' ') {
      ++i;
      continue;
    }
    uint8_t value = 0;
    std::from_chars(hex.data() + i, hex.data() + i + 2, value, 16);
    result += char(value);
    i += 2;
  }
  return result;
}

// A chat join request from user "u1" with the key "key".
inline const std::string chatJoin = bytes(
    "79 00 00 00  04 00  00 00  00  00 00 00 00"
    "18 00 00 00  00 00  12 00 20 00 04 00 08 00 0C 00 10 00 14 00 18 00 1C 00"
    "12 00 00 00  4C 00 00 00 40 00 00 00 34 00 00 00 24 00 00 00 14 00 00 00 08 00 00 00 0C 00 00 00"
    "03 00 00 00 6B 65 79 00  07 00 00 00 31 30 39 2C 31 7C 31 00  06 00 00 00 31 2E 30 2E 32 36 00 00"
    "02 00 00 00 31 30 00 00  02 00 00 00 75 31 00 00  02 00 00 00 31 33 00 00");

// A chat server's answer to a ping.
inline const std::string pong = bytes(
    "29 00 00 00  05 00  00 00  00  00 00 00 00"
    "0C 00 00 00  08 00 08 00 00 00 04 00  08 00 00 00  04 00 00 00  07 00 00 00 30 2A 37 38 2C 2C 24 00");
