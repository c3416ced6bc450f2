// Announcements to all players: notices, and lines that appear over the lobby and battles. The server's operator writes both
// into files while the server runs; see docs/server.md.
#pragma once

namespace server {

class Request;
struct World;

// A file that is edited by hand. A change counts once two looks in a row find the same text, because somebody may still be
// writing.
class HandwrittenFile {
 public:
  bool hasChanged(const std::filesystem::path& path);
  const std::string& text() const { return text_; }

 private:
  std::string text_, lastRead_;
  bool wasRead_ = false;
};

struct Announcements {
  HandwrittenFile noticesFile{}, linesFile{};
  int64_t nextCheck = 0;
  std::array<std::string, 3> notices{};  // as games read them, in Korean, English and Japanese
  std::string versions{};                // a number and checksum for each notice: games remember which they have shown
  std::string line{};                    // the latest line
  int lines = 0;                         // number of lines so far
  int64_t lineExpires = 0;               // until then, players who sign in see the line, too
};

void updateAnnouncements(World& world);  // checks both files once a second
void showNewLine(Request& request);      // unless the player has seen it

}  // namespace server
