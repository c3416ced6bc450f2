// Bundles: many assets in one file, and the cache of those that were downloaded. A bundle is known by its
// name in the patch list and by the hash of its content; where it came from doesn't matter.
#pragma once
#include "files.h"
#include "hash.h"
#include "http.h"

class Bundle {
 public:
  explicit Bundle(const files::Path& path);  // throws when it's none

  // An asset's bytes, valid as long as the bundle is open; its name in any case.
  std::optional<std::string_view> read(std::string_view asset) const;
  std::vector<std::string_view> names() const;

  // Any order; two names that differ in their case alone are refused.
  static void write(const files::Path& path, const std::map<std::string, std::string>& assets);

 private:
  struct Asset {
    std::string_view name, content;
  };
  const Asset* find(std::string_view name) const;
  files::Mapped file;
  std::vector<Asset> assets;  // by name, in small letters
};

namespace bundles {

struct Listed {      // in a patch list
  std::string name;  // "atlas/Main.assetbundle", "prefabs/dice.assetbundle", "text.assetbundle"
  Hash hash;
  int64_t size = 0;  // in bytes, to be downloaded
};

bool cached(std::string_view name, const Hash& hash);  // a damaged one is removed, reported and not cached
http::Request download(const std::string& address, std::string_view name, const Hash& hash);
void keepOnly(const std::vector<Listed>& wanted);      // removes all others, and older versions of these
Bundle open(std::string_view name, const Hash& hash);  // throws when it isn't cached

}  // namespace bundles
