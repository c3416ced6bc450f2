// What whoever runs the server tells all players: notices, and lines over lobby and battle. They write both into files while
// it runs; docs/server.md shows how.
#pragma once

namespace server {

class Request;
struct World;

// It counts once it has stood still from one look to the next: until then somebody may be writing it.
class HandwrittenFile {
 public:
  bool hasChanged(const std::filesystem::path& path);
  const std::string& text() const { return text_; }

 private:
  std::string text_, seen_;
  bool isKnown_ = false;
};

struct Announcements {
  HandwrittenFile noticesFile{}, linesFile{};
  int64_t nextLook = 0;
  std::array<std::string, 3> notices{};  // as games read them, in Korean, English and Japanese
  std::string versions{};                // of each, by which games know what was read
  std::string line{};                    // the latest
  int lines = 0;                         // so far
  int64_t lineEnds = 0;                  // who signs in until then sees it, too
};

void lookForAnnouncements(World& world);  // in the files, once a second
void showFreshLine(Request& request);     // unless the player has seen it

}  // namespace server
