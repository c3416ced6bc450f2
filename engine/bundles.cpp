#include "bundles.h"

#include <cstring>

namespace {

// The file format: this line, the number of assets, and for each asset the length of its name, the length of its content,
// and the name. Then come the contents, each aligned to 16 bytes.
constexpr std::string_view firstLine = "glimmerton bundle 1\n";
constexpr size_t alignment = 16;

size_t aligned(size_t position) { return (position + alignment - 1) / alignment * alignment; }

char toLower(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }

bool isBefore(std::string_view a, std::string_view b) {
  return std::ranges::lexicographical_compare(a, b, {}, toLower, toLower);
}

void append(std::string& text, size_t number) {
  uint32_t value = uint32_t(number);
  text.append(reinterpret_cast<const char*>(&value), sizeof value);
}

class Reader {
 public:
  explicit Reader(std::string_view file) : file(file) {}
  std::string_view take(size_t size) {
    if (size > file.size() - at) throw std::runtime_error("it ends too early");
    at += size;
    return file.substr(at - size, size);
  }
  uint32_t number() {
    uint32_t value;
    std::memcpy(&value, take(sizeof value).data(), sizeof value);
    return value;
  }
  void align() { take(aligned(at) - at); }

 private:
  std::string_view file;
  size_t at = 0;
};

}  // namespace

Bundle::Bundle(const files::Path& path) : file(path) {
  try {
    Reader reader(file.content());
    if (!file.content().starts_with(firstLine)) throw std::runtime_error("the first line is wrong");
    reader.take(firstLine.size());
    std::vector<size_t> sizes;
    for (uint32_t left = reader.number(); left > 0; --left) {
      size_t nameSize = reader.number();
      sizes.push_back(reader.number());
      assets.push_back({reader.take(nameSize), {}});
    }
    for (size_t i = 0; i < assets.size(); ++i) {
      reader.align();
      assets[i].content = reader.take(sizes[i]);
    }
  } catch (const std::runtime_error& error) {
    throw std::runtime_error(path.string() + " is not a bundle: " + error.what());
  }
  std::ranges::sort(assets, isBefore, &Asset::name);
}

const Bundle::Asset* Bundle::find(std::string_view name) const {
  auto found = std::ranges::lower_bound(assets, name, isBefore, &Asset::name);
  return found != assets.end() && !isBefore(name, found->name) ? &*found : nullptr;
}

std::optional<std::string_view> Bundle::read(std::string_view name) const {
  const Asset* asset = find(name);
  return asset ? std::optional(asset->content) : std::nullopt;
}

std::vector<std::string_view> Bundle::names() const {
  std::vector<std::string_view> names;
  for (const Asset& asset : assets) names.push_back(asset.name);
  return names;
}

void Bundle::write(const files::Path& path, const std::map<std::string, std::string>& assets) {
  std::set<std::string_view, decltype(&isBefore)> names(isBefore);
  std::string header(firstLine);
  append(header, assets.size());
  for (auto& [name, content] : assets) {
    if (!names.insert(name).second) throw std::runtime_error(path.string() + ": two assets are called " + name);
    if (content.size() > std::numeric_limits<uint32_t>::max())
      throw std::runtime_error(path.string() + ": too large: " + name);
    append(header, name.size());
    append(header, content.size());
    header += name;
  }
  files::Writer writer(path);
  writer.write(header);
  size_t at = header.size();
  for (auto& [name, content] : assets) {
    writer.write(std::string(aligned(at) - at, '\0'));
    writer.write(content);
    at = aligned(at) + content.size();
  }
  writer.commit();
}

namespace bundles {
namespace {

files::Path folder() { return files::cacheFolder() / "bundles"; }

// Replaces unusual characters: names come from outside and must not lead out of the folder.
std::string fileName(std::string_view name) {
  std::string file(name);
  for (char& c : file)
    if (!std::isalnum(static_cast<unsigned char>(c)) && c != '.' && c != '-' && c != '_') c = '+';
  return file + ".";
}

files::Path downloaded(std::string_view name, const Hash& hash) { return folder() / (fileName(name) + hash.text()); }

// Uses the bundle that came with the program, unless it was damaged and has been downloaded again.
files::Path pathOf(std::string_view name, const Hash& hash) {
  const files::Path own = downloaded(name, hash), shipped = files::shippedFolder() / "builtin/bundles" / own.filename();
  return exists(own) || !exists(shipped) ? own : shipped;
}

}  // namespace

bool cached(std::string_view name, const Hash& hash) {
  // Files whose hash was right in this run, with their modification time.
  static std::map<files::Path, std::filesystem::file_time_type> verified;
  files::Path path = pathOf(name, hash);
  std::error_code missing;
  auto written = last_write_time(path, missing);
  if (missing) return false;
  if (auto known = verified.find(path); known != verified.end() && known->second == written) return true;
  if (Hash::of(files::Mapped(path).content()) != hash) {
    logs::warning("bundle " + std::string(name) + " is damaged and will be downloaded again");
    std::filesystem::remove(path, missing);
    return false;
  }
  verified[path] = written;
  return true;
}

http::Request download(const std::string& address, std::string_view name, const Hash& hash) {
  return http::download(address, downloaded(name, hash), hash);
}

void keepOnly(const std::vector<Listed>& wanted) {
  std::set<files::Path> kept;
  for (const Listed& bundle : wanted) kept.insert(pathOf(bundle.name, bundle.hash));
  std::error_code missing;
  for (const auto& entry : std::filesystem::directory_iterator(folder(), missing))
    if (!kept.contains(entry.path())) std::filesystem::remove(entry.path(), missing);
}

Bundle open(std::string_view name, const Hash& hash) { return Bundle(pathOf(name, hash)); }

}  // namespace bundles
