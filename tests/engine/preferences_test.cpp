#include "engine/preferences.h"

#include <gtest/gtest.h>

#include "engine/files.h"

namespace {

class Preferences : public testing::Test {
 protected:
  void SetUp() override {
    remove_all(folder);
    files::setDataFolder(folder);
    preferences::forget();
  }
  files::Path folder = std::filesystem::temp_directory_path() / "glimmerton-preferences-test";
};

}  // namespace

TEST_F(Preferences, SurviveTheEndOfTheGameWithTheirTypes) {
  preferences::set("volume", 0.1f);
  preferences::set("whole", 1.f);
  preferences::set("tutorial", 2);
  preferences::set("Language", "한국어\n\"x\"");
  preferences::set("unsaved", 1);
  preferences::remove("unsaved");
  preferences::save();
  preferences::set("unsaved", 1);
  preferences::forget();
  EXPECT_EQ(preferences::getFloat("volume", 1), 0.1f);
  EXPECT_EQ(preferences::getFloat("whole"), 1.f);
  EXPECT_EQ(preferences::getInt("tutorial"), 2);
  EXPECT_EQ(preferences::getText("Language"), "한국어\n\"x\"");
  EXPECT_EQ(preferences::getInt("unsaved", -1), -1);
  EXPECT_EQ(preferences::getText("tutorial", "none"), "none");
}

TEST_F(Preferences, DamagedOnesAreReportedAndKeptAside) {
  preferences::set("tutorial", 2);
  preferences::save();
  files::Path path = folder / "preferences.json", copy = folder / "preferences.json.copy";
  std::string content = files::read(path);
  std::string changed = content;
  changed[changed.find("2\n}")] = '3';
  for (const std::string& damaged : {changed, content.substr(0, content.size() / 2), std::string()}) {
    files::write(path, damaged);
    files::write(copy, damaged);
    preferences::forget();
    int reports = 0;
    auto before = logs::setSink([&](logs::Level, std::string_view) { ++reports; });
    EXPECT_EQ(preferences::getInt("tutorial", -1), -1);
    logs::setSink(before);
    EXPECT_EQ(reports, 2);
    EXPECT_FALSE(exists(path));
  }
  preferences::set("tutorial", 4);  // and the game goes on with fresh ones
  preferences::save();
  preferences::forget();
  EXPECT_EQ(preferences::getInt("tutorial"), 4);

  files::write(path, changed);
  preferences::forget();
  const auto before = logs::setSink([](logs::Level, std::string_view) {});
  EXPECT_EQ(preferences::getInt("tutorial"), 4) << "one of two is enough";
  logs::setSink(before);
}
