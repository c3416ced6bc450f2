// Announcements that the operator writes into files on the server, and that players read.
#include "engine/files.h"
#include "engine/format.h"
#include "rooms.h"
#include "server/account.h"
#include "wire/http_text.h"
#include "wire/requests.h"

using server::Channel, server::item;

namespace {

struct Announcements : Rooms {
  Announcements() { world->folder = folder; }
  void write(const char* file, const std::string& text) const { files::write(folder / file, text); }
  std::string titles(int language) const {
    const auto answer = wire::readAnswer(a->post(13, formatText("noticemessage,{0},,", language)));
    const std::string notices = item(answer.header, 3, ',');
    return join(split(std::string_view(notices), '&'), '/', [](std::string_view notice) { return item(notice, 6); });
  }
};

// Returns the announcement in an answer to the player, which lobby and battle show as a line.
std::string lineIn(const std::string& answer) {
  for (const wire::Record& record : wire::readAnswer(answer).records)
    if (record.type == int(wire::BT_::SendNotice)) return item(record.data, 4);
  return "";
}

}  // namespace

TEST_F(Announcements, NoticesAreReadInEachLanguage) {
  const struct {
    const char *file, *english, *korean;
  } cases[] = {
      {"2 event_boss\nen New, really | Come!\nko 새 소식 | 와요\r\n\n1\nen Old", "New[c] really/Old", "새 소식/Old"},
      {"\uFEFF3\nja 半分", "半分", "半分"},
      {"News!\nen Without a number\n4\nfr Bonjour\n5\nen Five \xff", "Five ?", "Five ?"}};
  for (const auto& c : cases) {
    write("notices.txt", c.file);
    wait(2.1);
    EXPECT_EQ(titles(1), c.english);
    EXPECT_EQ(titles(0), c.korean);
  }
  write("notices.txt", "6\nen Half a wo");
  wait(1);
  EXPECT_EQ(titles(1), "Five ?") << "a half-written file must not replace the old notices";
}

TEST_F(Announcements, NewLineReachesEverybodyOnce) {
  const auto next = [](Player& player) { return lineIn(player.post(22, "")); };
  write("lines.txt", "An old one\n");
  wait(3);
  EXPECT_EQ(next(*a), "") << "must not announce lines that are older than the server's start";
  a->connect(Channel::chat);
  a->send("109,1|1", Channel::chat);
  write("lines.txt", "An old one\nThe server rests, soon.\n");
  wait(2.1);
  EXPECT_EQ(a->receive(), "0*111,,Lobby$") << "lobbies must ask for the new line at once";
  EXPECT_EQ(next(*a), "The server rests[c] soon.");
  EXPECT_EQ(next(*a), "");
  wait(300);
  EXPECT_EQ(next(*b), "The server rests[c] soon.") << "players who connect a little later must get the line, too";
  write("lines.txt", "An old one\n");
  wait(2.1);
  EXPECT_EQ(next(*a), "") << "removing a line must announce nothing";
  world->sessions["B"].seenLines = 0;
  EXPECT_EQ(next(*b), "") << "a removed line must not reach anybody else";
  write("lines.txt", "It is back.");
  wait(700);
  EXPECT_EQ(next(*b), "") << "must not announce a line that is too old";
}
