// A 128-bit hash of a file's bytes: two contents with the same hash are the same content.
#pragma once

struct Hash {
  std::array<unsigned char, 16> bytes{};

  static Hash of(std::string_view content);
  static Hash parse(std::string_view hex);  // 32 hexadecimal digits; anything else gives the empty hash,
                                            // which no content has
  std::string text() const;
  bool operator==(const Hash&) const = default;
};

// A text behind a line with its hash, which tells later whether it is still whole.
std::string sealed(std::string_view content);
std::optional<std::string_view> unsealed(std::string_view text);  // none: it is damaged

// The hash of a content that comes piece by piece.
class Hasher {
 public:
  Hasher();
  ~Hasher();
  Hasher(const Hasher&) = delete;
  void add(std::string_view content);
  Hash finish();

 private:
  void* state;
};
