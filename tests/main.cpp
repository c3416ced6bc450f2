#include <gtest/gtest.h>
#include <unistd.h>

#if __has_feature(address_sanitizer)
// Graphics drivers still hold memory when they are unloaded, which would count as lost: they stay loaded.
extern "C" int dlclose(void*) { return 0; }
#endif

// Each run has a folder of its own for temporary files, so that several can run at once.
int main(int argc, char** argv) {
  const auto folder = std::filesystem::temp_directory_path() / ("glimmerton-test-" + std::to_string(getpid()));
  create_directories(folder);
  setenv("TMPDIR", folder.c_str(), 1);
  setenv("TEST_TMPDIR", folder.c_str(), 1);
  setenv("XDG_DATA_HOME", folder.c_str(), 1);
  testing::InitGoogleTest(&argc, argv);
  const int result = RUN_ALL_TESTS();
  std::filesystem::remove_all(folder);
  return result;
}
