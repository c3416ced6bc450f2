#include "resources.h"

#include "engine/atlas.h"
#include "engine/format.h"
#include "engine/templates.h"

namespace ResourceLoader {
namespace {

using files::Path;
using Source = std::function<std::optional<std::string>(const std::string& path)>;  // paths in lower case
Source source, realTime;

std::optional<std::string> load(const Source& from, std::string_view path) {
  return from ? from(lowerCase(path)) : std::nullopt;
}

void addAtlasesOf(const Bundle& bundle, const std::shared_ptr<const void>& owner) {
  for (const std::string_view asset : bundle.names())
    Atlases::add(asset.substr(0, asset.rfind(".prefab")), *bundle.read(asset), owner);
}

// The bundles of a patch list that are on this device.
class Bundles {
 public:
  explicit Bundles(const std::vector<Listed>& list) {
    for (const Listed& entry : list)
      if (bundles::cached(entry.name, entry.hash))
        bundles_.emplace(lowerCase(entry.name), bundles::open(entry.name, entry.hash));
  }

  // "sound/se/shot_gun" is the asset "shot_gun" of "sound/se.assetbundle".
  std::optional<std::string> read(const std::string& path) const {
    const size_t slash = path.rfind('/');
    const Bundle* bundle = slash == path.npos ? nullptr : find(path.substr(0, slash) + ".assetbundle");
    const auto content = bundle ? bundle->read(path.substr(slash + 1)) : std::nullopt;
    return content ? std::optional<std::string>(*content) : std::nullopt;
  }

  std::optional<TemplateFile> readTemplate(const std::string& name) const {
    const size_t slash = name.rfind('/');
    const Bundle* bundle = slash == name.npos ? nullptr : find("prefabs/" + name.substr(0, slash) + ".assetbundle");
    if (bundle)
      for (const std::string_view asset : bundle->names())
        if (lowerCase(asset) == name.substr(slash + 1))
          return TemplateFile{name.substr(0, slash + 1) + std::string(asset), std::string(*bundle->read(asset))};
    return std::nullopt;
  }

  static void addAtlases(const std::shared_ptr<Bundles>& bundles) {
    for (const auto& [name, bundle] : bundles->bundles_)
      if (name.starts_with("atlas/")) addAtlasesOf(bundle, bundles);
  }

 private:
  const Bundle* find(const std::string& name) const {
    const auto found = bundles_.find(name);
    return found == bundles_.end() ? nullptr : &found->second;
  }

  std::map<std::string, Bundle> bundles_;  // names in lower case
};

void addFiles(std::unordered_map<std::string, Path>& found, const std::string& prefix, const Path& folder) {
  if (!std::filesystem::exists(folder)) return;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
    if (entry.is_regular_file())
      found[lowerCase(prefix + entry.path().lexically_relative(folder).replace_extension().generic_string())] = entry.path();
}

void addAtlases(const Path& folder) {
  for (const auto& atlas : std::filesystem::directory_iterator(folder)) {
    const auto file = std::make_shared<const files::Mapped>(atlas);
    Atlases::add(atlas.path().filename().string(), file->content(), file);
  }
}

}  // namespace

std::optional<std::string> Load_Text(std::string_view name) { return load(source, "text/" + std::string(name)); }
std::optional<std::string> Load_Sound(std::string_view name) { return load(source, "sound/" + std::string(name)); }
std::optional<std::string> Load_Texture(std::string_view name) { return load(source, "texture/" + std::string(name)); }
std::optional<std::string> Load_RealTime(std::string_view name) { return load(realTime, "realtime/" + std::string(name)); }

void openBuiltIn() {
  const Path builtIn = files::shippedFolder() / "builtin";
  setTemplateSource(templatesIn(builtIn));
  for (const auto& file : std::filesystem::directory_iterator(builtIn / "bundles")) {
    const auto bundle = std::make_shared<const Bundle>(file.path());
    addAtlasesOf(*bundle, bundle);
  }
}

void PreLoad(const std::vector<Listed>& patchList) {
  const auto bundles = std::make_shared<Bundles>(patchList);
  Bundles::addAtlases(bundles);
  setTemplateSource([bundles, builtIn = templatesIn(files::shippedFolder() / "builtin")](const std::string& name) {
    const auto found = bundles->readTemplate(name);
    return found ? found : builtIn(name);
  });
  source = [bundles](const std::string& path) { return bundles->read(path); };
}

void ReloadRealTime(const std::vector<Listed>& patchList) {
  realTime = [bundles = std::make_shared<Bundles>(patchList)](const std::string& path) { return bundles->read(path); };
}

void UnloadResourceAll() {
  setTemplateSource({});
  source = realTime = {};
}

void openFiles(const Path& content) {
  const Path shipped = files::shippedFolder();
  setTemplateSource(templatesIn(content));
  addAtlases(shipped / "atlases");
  std::unordered_map<std::string, Path> found;
  addFiles(found, "text/", content / "texts");
  addFiles(found, "texture/", content / "textures");
  addFiles(found, "sound/", shipped.parent_path() / "sounds");
  source = [found = std::move(found)](const std::string& path) -> std::optional<std::string> {
    const auto file = found.find(path);
    return file == found.end() ? std::nullopt : std::optional(files::read(file->second));
  };
}

}  // namespace ResourceLoader
