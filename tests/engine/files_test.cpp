#include "engine/files.h"

#include <gtest/gtest.h>

#include "engine/hash.h"

namespace {

files::Path emptyFolder() {
  files::Path folder = std::filesystem::temp_directory_path() / "glimmerton-files-test";
  remove_all(folder);
  return folder;
}

size_t filesIn(const files::Path& folder) { return size_t(std::distance(std::filesystem::directory_iterator(folder), {})); }

}  // namespace

TEST(Files, AreReplacedAtomically) {
  files::Path path = emptyFolder() / "deep" / "account";
  files::write(path, "old");
  {
    files::Writer writer(path);
    writer.write("half of the ne");
    EXPECT_EQ(files::read(path), "old");
  }
  EXPECT_EQ(files::read(path), "old");
  files::write(path, std::string_view("new\0!", 5));
  EXPECT_EQ(files::read(path), std::string_view("new\0!", 5));
  EXPECT_EQ(files::Mapped(path).content(), std::string_view("new\0!", 5));
  EXPECT_EQ(filesIn(path.parent_path()), 1u);  // no temporary file is left
}

TEST(Files, ErrorNamesMissingFile) {
  for (auto read :
       {+[](const files::Path& path) { files::read(path); }, +[](const files::Path& path) { files::Mapped{path}; }}) {
    try {
      read("no/such/file");
      FAIL();
    } catch (const std::runtime_error& error) {
      EXPECT_NE(std::string(error.what()).find("no/such/file"), std::string::npos);
    }
  }
}

TEST(Files, EveryDamagedFileIsKeptAside) {
  auto before = logs::setSink([](logs::Level, std::string_view) {});
  files::Path path = emptyFolder() / "preferences";
  for (const char* content : {"first", "second", "third"}) {
    files::write(path, content);
    EXPECT_EQ(files::read(files::quarantine(path)), content);
  }
  logs::setSink(before);
  EXPECT_EQ(filesIn(path.parent_path()), 3u);
}

TEST(Hash, ConvertsToAndFromHexadecimal) {
  Hash hash = Hash::of("abc");
  EXPECT_EQ(hash.text(), "ba7816bf8f01cfea414140de5dae2223");
  EXPECT_EQ(Hash::parse(hash.text()), hash);
  for (const char* wrong : {"", "ba78", "ba7816bf8f01cfea414140de5dae222x", "../../../../etc/passwd----------"})
    EXPECT_EQ(Hash::parse(wrong), Hash()) << wrong;
}
