#include "local_log.h"

#include <fstream>

#include "engine/clock.h"
#include "engine/date.h"
#include "engine/files.h"

namespace LocalLog {

void localLog(std::string_view message) {
  constexpr uintmax_t maxSize = 2'048'000;
  const files::Path path = files::dataFolder() / "Log/log.txt";
  std::error_code missing;
  std::filesystem::create_directories(path.parent_path(), missing);
  const uintmax_t size = std::filesystem::file_size(path, missing);
  std::ofstream file(path, !missing && size > maxSize ? std::ios::trunc : std::ios::app);
  file << formatDate(Clock::deviceDate(), "yyyyMMdd hh:mm:ss") << ' ' << message << '\n';
  if (!file.flush()) logs::errorOnce(path.string() + " can't be written");
}

}  // namespace LocalLog
