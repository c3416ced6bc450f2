/*
 * Finds the game's folders, and reads, writes and maps files through POSIX calls. Both write
 * functions go through a Writer, which fills a temporary file beside the target and renames it on
 * commit, so readers see either the old content or the new. Descriptors and mappings are released
 * by destructors, also when an error throws. The data folder is settled on first use unless
 * setDataFolder() comes earlier.
 */
#include "files.h"

#include <SDL_filesystem.h>
#include <SDL_stdinc.h>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstring>

namespace files {
namespace {

Path chosenFolder;

[[noreturn]] void fail(const char* action, const Path& path) {
  throw std::runtime_error(std::string("can't ") + action + " " + path.string() + ": " + std::strerror(errno));
}

// A file descriptor that closes itself.
struct Descriptor {
  int number;
  Descriptor(const Path& path, int flags) : number(open(path.c_str(), flags | O_CLOEXEC)) {}
  ~Descriptor() {
    if (number >= 0) close(number);
  }
};

// Also reports a failed open(), whose errno is still set, so callers needn't check the descriptor
// themselves.
size_t size(const Descriptor& file, const Path& path) {
  struct stat status;
  if (file.number < 0 || fstat(file.number, &status) != 0) fail("read", path);
  if (!S_ISREG(status.st_mode)) throw std::runtime_error("can't read " + path.string() + ": not a file");
  return size_t(status.st_size);
}

}  // namespace

Path userFolder() {
  char* folder = SDL_GetPrefPath(nullptr, "glimmerton");
  if (!folder) throw std::runtime_error("there is no folder for the game's data");
  const Path path = folder;
  SDL_free(folder);
  return path;
}

Path dataFolder() {
  if (chosenFolder.empty()) chosenFolder = userFolder();
  return chosenFolder;
}

Path cacheFolder() { return dataFolder() / "cache"; }

void setDataFolder(const Path& path) {
  create_directories(path);
  chosenFolder = absolute(path);
}

Path shippedFolder() {
  char* folder = SDL_GetBasePath();
  const Path shipped = Path(folder ? folder : ".") / "content";
  SDL_free(folder);
  return shipped;
}

std::string read(const Path& path) {
  Descriptor file(path, O_RDONLY);
  std::string content(size(file, path), '\0');
  size_t done = 0;
  // One read may return less than was asked for. If the file has shrunk since its size was taken,
  // the loop ends early and the content is cut to what was read.
  while (done < content.size()) {
    ssize_t count = ::read(file.number, content.data() + done, content.size() - done);
    if (count < 0 && errno == EINTR) continue;
    if (count < 0) fail("read", path);
    if (count == 0) break;
    done += size_t(count);
  }
  content.resize(done);
  return content;
}

void write(const Path& path, std::string_view content) {
  Writer writer(path);
  writer.write(content);
  writer.commit();
}

void writeQuickly(const Path& path, std::string_view content) {
  Writer writer(path);
  writer.write(content);
  writer.commitQuickly();
}

Path quarantine(const Path& path) {
  Path kept = path;
  kept += ".damaged";
  // Replaces just the last extension: "a.json.damaged" is followed by "a.json.damaged2", then
  // "a.json.damaged3".
  for (int i = 2; exists(kept); ++i) kept.replace_extension(".damaged" + std::to_string(i));
  rename(path, kept);
  logs::error(path.string() + " is damaged; kept as " + kept.filename().string());
  return kept;
}

Writer::Writer(Path target) : path(std::move(target)), unfinished(path) {
  static std::atomic<int> count;  // gives two writers of one file separate temporary files
  unfinished += "." + std::to_string(getpid()) + "-" + std::to_string(++count) + ".part";
  if (path.has_parent_path()) create_directories(path.parent_path());
  file = open(unfinished.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
  if (file < 0) fail("write", path);
}

// The -1 left in `other` keeps its destructor from deleting the temporary file that now belongs to
// this writer.
Writer::Writer(Writer&& other) noexcept
    : path(std::move(other.path)), unfinished(std::move(other.unfinished)), file(std::exchange(other.file, -1)) {}

// An open descriptor here means that nothing was committed, so the temporary file is removed.
Writer::~Writer() {
  if (file < 0) return;
  close(file);
  unlink(unfinished.c_str());
}

void Writer::write(std::string_view content) {
  while (!content.empty()) {
    ssize_t count = ::write(file, content.data(), content.size());
    if (count < 0 && errno != EINTR) fail("write", path);
    if (count > 0) content.remove_prefix(size_t(count));
  }
}

void Writer::commitQuickly() {
  // Both names are in the same folder, so the rename replaces the target in one step. If it fails,
  // `file` stays open and the destructor cleans up.
  if (rename(unfinished.c_str(), path.c_str()) != 0) fail("write", path);
  close(std::exchange(file, -1));
}

void Writer::commit() {
  // The content must reach the disk before the rename; otherwise a power failure could leave the
  // new name on incomplete data.
  if (fsync(file) != 0) fail("write", path);
  commitQuickly();
  Path folder = path.has_parent_path() ? path.parent_path() : ".";
  // The rename itself is an entry in the folder, which needs its own sync. This is only an
  // attempt: a failure isn't reported, as the file is already in place.
  if (Descriptor entries(folder, O_RDONLY | O_DIRECTORY); entries.number >= 0) fsync(entries.number);
}

Mapped::Mapped(const Path& path) {
  Descriptor file(path, O_RDONLY);
  size_t length = size(file, path);
  // mmap() rejects a length of 0, so an empty file just leaves `bytes` empty, and the destructor
  // has nothing to unmap.
  if (length == 0) return;
  // The mapping stays valid after `file` closes at the end of the constructor.
  void* start = mmap(nullptr, length, PROT_READ, MAP_PRIVATE, file.number, 0);
  if (start == MAP_FAILED) fail("read", path);
  bytes = {static_cast<char*>(start), length};
}

Mapped::Mapped(Mapped&& other) noexcept : bytes(std::exchange(other.bytes, {})) {}

Mapped::~Mapped() {
  if (!bytes.empty()) munmap(const_cast<char*>(bytes.data()), bytes.size());
}

}  // namespace files
