// Bundles: files with many assets each, and the cache of downloaded bundles. A bundle is identified by its name in the patch
// list and the hash of its content, wherever it came from.
#pragma once
#include "files.h"
#include "hash.h"
#include "http.h"

class Bundle {
 public:
  explicit Bundle(const files::Path& path);  // throws if the file isn't a bundle

  // Returns an asset's bytes, valid while the bundle is open. The name ignores letter case.
  std::optional<std::string_view> read(std::string_view asset) const;
  std::vector<std::string_view> names() const;

  // Writes the assets in any order. Throws if two names differ only in letter case.
  static void write(const files::Path& path, const std::map<std::string, std::string>& assets);

 private:
  struct Asset {
    std::string_view name, content;
  };
  const Asset* find(std::string_view name) const;
  files::Mapped file;
  std::vector<Asset> assets;  // sorted by name, ignoring letter case
};

namespace bundles {

struct Listed {      // an entry of the patch list
  std::string name;  // "atlas/Main.assetbundle", "prefabs/dice.assetbundle", "text.assetbundle"
  Hash hash;
  int64_t size = 0;  // bytes to download
};

bool cached(std::string_view name, const Hash& hash);  // removes and logs a damaged bundle, and returns false
http::Request download(const std::string& address, std::string_view name, const Hash& hash);
void keepOnly(const std::vector<Listed>& wanted);      // removes all other bundles, and older versions of these
Bundle open(std::string_view name, const Hash& hash);  // throws if it isn't cached

}  // namespace bundles
