#include <gtest/gtest.h>
#include <unistd.h>

#if __has_feature(address_sanitizer)
// Keeps graphics drivers loaded: their memory would count as leaked after unloading.
extern "C" int dlclose(void*) { return 0; }
#endif

// Gives each run its own temporary folder, so that test runs can work in parallel.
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
