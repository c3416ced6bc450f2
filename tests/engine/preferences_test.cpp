#include "engine/preferences.h"

#include <dlfcn.h>
#include <gtest/gtest.h>

#include "engine/files.h"
#include "tests/full_device.h"

// Counts calls to fsync(), which can block the game for a long time on a slow device.
static int fsyncCalls = 0;
extern "C" int fsync(int file) {
  ++fsyncCalls;
  static const auto real = reinterpret_cast<decltype(&fsync)>(dlsym(RTLD_NEXT, "fsync"));
  return real(file);
}

namespace {

class Preferences : public testing::Test {
 protected:
  void SetUp() override {
    remove_all(folder);
    files::setDataFolder(folder);
    preferences::reload();
  }
  files::Path folder = std::filesystem::temp_directory_path() / "glimmerton-preferences-test";
  files::Path path = folder / "preferences.json", copy = folder / "preferences.json.copy";
};

}  // namespace

TEST_F(Preferences, SurviveRestartWithTheirTypes) {
  preferences::set("volume", 0.1f);
  preferences::set("whole", 1.f);
  preferences::set("tutorial", 2);
  preferences::set("Language", "한국어\n\"x\"");
  preferences::set("unsaved", 1);
  preferences::remove("unsaved");
  preferences::save();
  preferences::set("unsaved", 1);
  preferences::reload();
  EXPECT_EQ(preferences::getFloat("volume", 1), 0.1f);
  EXPECT_EQ(preferences::getFloat("whole"), 1.f);
  EXPECT_EQ(preferences::getInt("tutorial"), 2);
  EXPECT_EQ(preferences::getText("Language"), "한국어\n\"x\"");
  EXPECT_EQ(preferences::getInt("unsaved", -1), -1);
  EXPECT_EQ(preferences::getText("tutorial", "none"), "none");
}

TEST_F(Preferences, DamagedFilesAreReportedAndKeptAside) {
  preferences::set("tutorial", 2);
  preferences::save();
  std::string content = files::read(path);
  std::string changed = content;
  changed[changed.find("2\n}")] = '3';
  for (const std::string& damaged : {changed, content.substr(0, content.size() / 2), std::string()}) {
    files::write(path, damaged);
    files::write(copy, damaged);
    preferences::reload();
    int reports = 0;
    auto before = logs::setSink([&](logs::Level, std::string_view) { ++reports; });
    EXPECT_EQ(preferences::getInt("tutorial", -1), -1);
    logs::setSink(before);
    EXPECT_EQ(reports, 2);
    EXPECT_FALSE(exists(path));
  }
  preferences::set("tutorial", 4);  // the game continues with default values
  preferences::save();
  preferences::reload();
  EXPECT_EQ(preferences::getInt("tutorial"), 4);

  files::write(path, changed);
  preferences::reload();
  const auto before = logs::setSink([](logs::Level, std::string_view) {});
  EXPECT_EQ(preferences::getInt("tutorial"), 4) << "one intact file of the two is enough";
  logs::setSink(before);
}

TEST_F(Preferences, NewestIntactFileIsUsed) {
  const auto saved = [&](int tutorial) {
    preferences::set("tutorial", tutorial);
    preferences::save();
    return files::read(path);
  };
  const std::string older = saved(1), newer = saved(2), cutOff = newer.substr(0, 50), none;
  const struct {
    std::string first, second;
    int read;
  } cases[] = {{older, newer, 2}, {newer, older, 2}, {cutOff, older, 1}, {newer, cutOff, 2}, {none, newer, 2}};
  const auto before = logs::setSink([](logs::Level, std::string_view) {});
  for (const auto& c : cases) {
    for (const auto& [file, content] : {std::pair(path, c.first), std::pair(copy, c.second)})
      content.empty() ? void(std::filesystem::remove(file)) : files::write(file, content);
    preferences::reload();
    EXPECT_EQ(preferences::getInt("tutorial"), c.read) << c.first << c.second;
  }
  logs::setSink(before);
}

TEST_F(Preferences, OnlySaveFlushesToDisk) {
  preferences::set("won", 1);
  fsyncCalls = 0;
  EXPECT_TRUE(preferences::saveQuickly());
  EXPECT_EQ(fsyncCalls, 0);
  EXPECT_FALSE(exists(copy));
  EXPECT_TRUE(preferences::save());
  EXPECT_GT(fsyncCalls, 0) << "save() must flush to disk even if nothing has changed";
  EXPECT_EQ(files::read(copy), files::read(path));
}

TEST_F(Preferences, FullDeviceIsReportedOnceAndRetried) {
  logs::resetErrorOnce();
  int reports = 0;
  const auto before = logs::setSink([&](logs::Level, std::string_view) { ++reports; });
  preferences::set("tutorial", 1);
  {
    const FullDevice full;
    EXPECT_FALSE(preferences::saveQuickly() || preferences::save() || preferences::saveQuickly());
  }
  logs::setSink(before);
  EXPECT_EQ(reports, 1);
  EXPECT_TRUE(preferences::saveQuickly());
  preferences::reload();
  EXPECT_EQ(preferences::getInt("tutorial"), 1);
}
