// Files: the game's own folders, reading, and writing that leaves the old or the new file when the power
// fails. What fails throws std::runtime_error with the path in its text.
#pragma once

namespace files {

using Path = std::filesystem::path;

// Account, preferences and log live here; each running game and each test has its own. Made when first asked
// for.
Path dataFolder();
Path cacheFolder();                    // what can be downloaded again
void setDataFolder(const Path& path);  // --data DIR
Path userFolder();                     // what all games of this user share
Path shippedFolder();                  // what the program came with: the folder "content" beside it

std::string read(const Path& path);
void write(const Path& path, std::string_view content);
void writeQuickly(const Path& path, std::string_view content);  // a power failure may leave a damaged one
Path keepAside(const Path& path);  // renames a damaged file, reports it and returns its new path

// Writes a file piece by piece; it appears under its name at the end, and never if that isn't reached.
class Writer {
 public:
  explicit Writer(Path path);
  ~Writer();
  Writer(Writer&& other) noexcept;
  void write(std::string_view content);
  void commit();  // waits until the device has all of it
  void appear();  // doesn't

 private:
  Path path, unfinished;
  int file;
};

// A file's content without a copy in memory.
class Mapped {
 public:
  explicit Mapped(const Path& path);
  ~Mapped();
  Mapped(Mapped&& other) noexcept;
  std::string_view content() const { return bytes; }

 private:
  std::string_view bytes;
};

}  // namespace files
