// A 128-bit hash of a file's content. Contents with the same hash count as equal.
#pragma once

struct Hash {
  std::array<unsigned char, 16> bytes{};

  static Hash of(std::string_view content);
  static Hash parse(std::string_view hex);  // reads 32 hex digits; otherwise returns the empty hash, which no content has
  std::string text() const;
  bool operator==(const Hash&) const = default;
};

// Puts a line with the text's hash before it, so that verifyChecksum() can detect damage.
std::string withChecksum(std::string_view content);
std::optional<std::string_view> verifyChecksum(std::string_view text);  // none if the text is damaged

// Computes the hash of content that arrives piece by piece.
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
