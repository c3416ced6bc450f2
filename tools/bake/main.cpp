// bake CONTENT SOUNDS OUTPUT: makes everything that the game shows and the servers read, but only what has changed.
//   builtin/   comes with the program, and works before anything is downloaded
//   patch/     for download: bundles, their list, and the files that belong to them
//   data/      tables and texts, for the servers
// `baked` is written last, and baked.d tells the build what it depends on.
#include <iostream>

#include "engine/atlas.h"
#include "engine/bundles.h"
#include "engine/format.h"
#include "jobs.h"

namespace {

namespace fs = std::filesystem;
using files::Path;

const char* const python = "/usr/bin/python3";  // the system's own Python, because wrappers in PATH can be slow

std::vector<Path> filesIn(const Path& folder, std::string_view extension) {
  std::vector<Path> found;
  if (fs::is_directory(folder))
    for (const auto& entry : fs::directory_iterator(folder))
      if (entry.path().extension() == extension) found.push_back(entry.path());
  std::ranges::sort(found);
  return found;
}

std::string contentOf(const std::vector<Path>& paths) {
  std::string all;
  for (const Path& path : paths) all += path.string() + "\n" + files::read(path);
  return all;
}

void copyFile(const Path& from, const Path& to) { fs::copy_file(from, to, fs::copy_options::overwrite_existing); }

// Where a drawn picture is cached, for all checkouts of this user.
Path cachedDrawing(const Path& picture) {
  const char *cache = std::getenv("XDG_CACHE_HOME"), *home = std::getenv("HOME");
  const Path folder = (cache ? Path(cache) : Path(home ? home : "/tmp") / ".cache") / "glimmerton/sprites";
  fs::create_directories(folder);
  return folder / (Hash::of(files::read(picture)).text() + ".png");
}

void draw(const Path& picture, const Path& png) {
  const Path cached = cachedDrawing(picture);
  if (!fs::exists(cached)) {
    runProgram({"rsvg-convert", "-z", std::to_string(Picture::density), picture, "-o", png});
    files::write(cached, files::read(png));
  } else {
    copyFile(cached, png);
  }
}

class Bakery {
 public:
  Bakery(Path content, Path sounds, const Path& output)
      : content_(std::move(content)), sounds_(std::move(sounds)), output_(output), jobs_(output) {}

  void bake() {
    runScripts();
    drawSprites();
    packAtlases();
    packBundles();
    copyBuiltin();
    jobs_.removeStale();
    makeReadable();
  }

 private:
  // Runs the scripts that print a table or draw an atlas's pictures. They may read all tables and each other.
  void runScripts() {
    const std::string tools = contentOf(filesIn(content_, ".py"));
    const std::string tables = tools + contentOf(filesIn(content_ / "tables", ".py")) +
                               contentOf(filesIn(content_ / "tables", ".csv")) +
                               contentOf(filesIn(content_ / "tables", ".tsv"));
    std::vector<Job> jobs;
    for (const Path& script : filesIn(content_ / "tables", ".py"))
      jobs.push_back({output_ / "data/tables" / script.stem() += ".csv", tables,
                      [=](const Path& table) { runProgram({python, script}, table); }});
    for (const Path& script : filesIn(content_ / "atlases", ".py"))
      jobs.push_back({output_ / "drawn" / script.stem(),
                      tables + files::read(script) + contentOf(filesIn(script.parent_path() / script.stem(), ".svg")),
                      [=](const Path& folder) {
                        fs::remove_all(folder);
                        fs::create_directories(folder);
                        runProgram({python, script, folder});
                      }});
    for (const auto& [folder, extension] :
         {std::pair("tables", ".csv"), std::pair("texts", ".tsv"), std::pair("texts", ".txt")})
      for (const Path& file : filesIn(content_ / folder, extension))
        jobs.push_back(
            {output_ / "data" / folder / file.filename(), files::read(file), [=](const Path& to) { copyFile(file, to); }});
    jobs_.run(jobs);
  }

  void drawSprites() {
    std::vector<Job> jobs;
    for (const Path& root : {content_ / "atlases", output_ / "drawn"}) {
      if (!fs::exists(root)) continue;
      for (const auto& atlas : fs::directory_iterator(root))
        for (const Path& picture : filesIn(atlas, ".svg")) {
          const Path png = output_ / "sprites" / atlas.path().filename() / picture.stem() += ".png";
          jobs.push_back({png, files::read(picture), [=](const Path& to) { draw(picture, to); }});
          atlases_[atlas.path().filename()].push_back(png);
        }
    }
    jobs_.run(jobs);
  }

  void packAtlases() {
    const std::string format = contentOf({content_.parent_path() / "engine/atlas.cpp"});
    std::vector<Job> jobs;
    for (auto& [name, pictures] : atlases_) {
      const Path slicesFile = content_ / "atlases" / name / "slices.txt";
      const std::string slices = fs::exists(slicesFile) ? files::read(slicesFile) : "";
      std::ranges::sort(pictures);
      jobs.push_back({output_ / "atlases" / name, format + slices + contentOf(pictures),
                      [=](const Path& to) { files::write(to, Atlases::pack(pictures, slices)); }});
    }
    jobs_.run(jobs);
  }

  void copyBuiltin() {
    std::vector<Job> jobs;
    const auto copy = [&](const Path& from, const Path& to) {
      jobs.push_back({output_ / "builtin" / to, files::read(from), [=](const Path& p) { copyFile(from, p); }});
    };
    for (const char* folder : {"Kit", "Defalut/Prefabs"})
      for (const Path& file : filesIn(content_ / "templates" / folder, ".xml"))
        copy(file, "templates" / Path(folder) / file.filename());
    for (const Path& sound : filesIn(sounds_ / "Defalut/Sound", ".ogg"))
      copy(sound, "sounds/Defalut/Sound" / sound.filename());
    for (const std::string atlas : {"uiwindow", "main"}) {  // with their names in the game's cache
      const Path bundle = patch_ / "resources/atlas" / (atlas + ".assetbundle");
      copy(bundle, "bundles/atlas+" + atlas + ".assetbundle." + Hash::of(files::read(bundle)).text());
    }
    copy(content_ / "texts/title.tsv", "texts/title.tsv");
    for (const Path font :
         {"/usr/share/fonts/truetype/nanum/NanumSquareRoundB.ttf", "/usr/share/fonts/opentype/mplus/Mplus1-SemiBold.otf",
          "/usr/share/fonts/truetype/nanum/NanumBarunGothicBold.ttf"})
      copy(font, "fonts" / font.filename());
    jobs_.run(jobs);
  }

  // Lets all users of this machine play: by default, only the owner could read the files.
  void makeReadable() const {
    for (const auto& entry : fs::recursive_directory_iterator(output_))
      if (entry.is_regular_file())
        fs::permissions(entry, fs::perms::group_read | fs::perms::others_read, fs::perm_options::add);
  }

  void packBundles() {
    std::map<std::string, std::map<std::string, Path>> bundles;  // the files of their assets
    for (const auto& atlas : atlases_)
      bundles["atlas/" + lowerCase(atlas.first)][atlas.first + ".prefab"] = output_ / "atlases" / atlas.first;
    const auto collect = [&](const std::string& kind, const Path& folder, const char* extension) {
      if (!fs::exists(folder)) return;
      for (const auto& entry : fs::directory_iterator(folder))
        for (const Path& file : filesIn(entry, extension))
          bundles[kind + lowerCase(entry.path().filename().string())][file.stem()] = file;
    };
    collect("prefabs/", content_ / "templates", ".xml");
    collect("sound/", sounds_, ".ogg");
    for (const Path& effect : filesIn(content_ / "effects", ".xml")) bundles["prefabs/effect"][effect.stem()] = effect;
    bundles["text"]["ForbidenWord"] = content_ / "texts/ForbidenWord.txt";

    const std::string format = contentOf({content_.parent_path() / "engine/bundles.cpp"});
    std::vector<Job> jobs;
    for (const auto& [name, assets] : bundles) {
      std::string from = format;
      for (const auto& [asset, file] : assets) from += asset + "\n" + files::read(file);
      jobs.push_back({patch_ / "resources" / (name + ".assetbundle"), from, [assets](const Path& to) {
                        std::map<std::string, std::string> contents;
                        for (const auto& [asset, file] : assets) contents[asset] = files::read(file);
                        Bundle::write(to, contents);
                      }});
    }
    jobs_.run(jobs);
    listBundles(jobs);
  }

  void listBundles(const std::vector<Job>& bundles) {
    std::string list;
    for (const Job& bundle : bundles) {
      const std::string content = files::read(bundle.output);
      list += (list.empty() ? "" : ",\n") + std::string("    {\"Name\": \"") +
              bundle.output.lexically_relative(patch_ / "resources").generic_string() + "\", \"Hash\": \"" +
              Hash::of(content).text() + "\", \"Size\": " + std::to_string(content.size()) + "}";
    }
    list = "{\n  \"Datas\": [\n" + list + "\n  ]\n}\n";
    const std::string version = Hash::of(list).text().substr(0, 8);
    for (const auto& [name, text] : std::map<std::string, std::string>{
             {"patchlist/patchlist.kvo", list},
             {"patchlist/resourceversion.kvo", version + ",1"},  // 1: running games download it, too
             {"patchlist/dellist.kvo", ""},
             {"patchlist/CheckInspection.txt", ""},
             {"realtime/patchlist.kvo", "{\n  \"Datas\": []\n}\n"}}) {
      fs::create_directories((patch_ / name).parent_path());
      files::write(patch_ / name, text);
    }
  }

  Path content_, sounds_, output_;
  Path patch_ = output_ / "patch/Android";  // the patch storage has a folder for each platform
  Jobs jobs_;
  std::map<std::string, std::vector<Path>> atlases_;
};

// Lists folders, too: they change when a file is added or removed.
void writeDependencies(const Path& content, const Path& output) {
  std::string list = (output / "baked").string() + ": " + content.string();
  for (const auto& entry : fs::recursive_directory_iterator(content)) {
    list += " \\\n ";
    for (const char c : entry.path().string()) list += c == ' ' ? std::string("\\ ") : std::string(1, c);
  }
  files::write(output / "baked.d", list + "\n");
  files::write(output / "baked", "");
}

}  // namespace

int main(int argc, char** argv) {
  if (argc != 4) return std::cerr << "bake CONTENT SOUNDS OUTPUT\n", 2;
  setenv("PYTHONDONTWRITEBYTECODE", "1", 1);
  try {
    const Path content = fs::absolute(argv[1]).lexically_normal(), output = fs::absolute(argv[3]);
    Bakery(content, fs::absolute(argv[2]), output).bake();
    writeDependencies(content, output);
  } catch (const std::exception& error) {
    return std::cerr << "bake: " << error.what() << "\n", 1;
  }
}
