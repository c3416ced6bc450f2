// Files: the game's folders, reading, and safe writing: after a power failure, either the old or the new file is there.
// Errors throw std::runtime_error with the path in the message.
#pragma once

namespace files {

using Path = std::filesystem::path;

// The folder for account, preferences and log. Each running game and each test has its own. Created on first use.
Path dataFolder();
Path cacheFolder();                    // for files that can be downloaded again
void setDataFolder(const Path& path);  // set by --data DIR
Path userFolder();                     // shared by all running games of this user
Path shippedFolder();                  // files that came with the program, in "content" beside it

std::string read(const Path& path);
void write(const Path& path, std::string_view content);
void writeQuickly(const Path& path, std::string_view content);  // a power failure may damage the file
Path quarantine(const Path& path);  // renames a damaged file, reports it and returns its new path

// Writes a file piece by piece. The file gets its name only when it is complete; an incomplete one is deleted.
class Writer {
 public:
  explicit Writer(Path path);
  ~Writer();
  Writer(Writer&& other) noexcept;
  void write(std::string_view content);
  void commit();         // completes the file, and waits until it is safely on the disk
  void commitQuickly();  // completes the file without waiting

 private:
  Path path, unfinished;
  int file;
};

// A file's content, mapped into memory instead of copied.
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
