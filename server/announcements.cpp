#include "announcements.h"

#include "chat.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/hash.h"
#include "request.h"
#include "wire/text.h"

namespace server {
namespace {

using Lines = std::vector<std::string>;

constexpr std::array languages{"ko", "en", "ja"};
constexpr size_t english = 1;

struct Notice {
  int64_t number = 0;  // the highest number is the newest notice
  std::string picture{};
  std::array<std::string, languages.size()> texts{};  // title|text|more

  const std::string& in(size_t language) const {
    for (const size_t other : {language, english})
      if (!texts.at(other).empty()) return texts.at(other);
    return *std::ranges::max_element(texts, {}, &std::string::size);
  }
};

std::string readIfExists(const std::filesystem::path& path) {
  constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";  // some editors write it at the start of a file
  try {
    const std::string text = exists(path) ? wire::readable(files::read(path)) : "";
    return text.starts_with(byteOrderMark) ? text.substr(byteOrderMark.size()) : text;
  } catch (const std::exception& error) {
    logs::errorOnce(error.what());
    return "";
  }
}

Lines linesOf(const std::string& text) {
  Lines lines;
  for (const auto line : split(text, '\n'))
    if (const auto words = trim(line); !words.empty()) lines.emplace_back(words);
  return lines;
}

// Each notice starts with its number and an optional picture. A line for each language follows:
//
//   3 event_special
//   en The gates are open | Welcome to Glimmerton! | A coupon for you: GLIMMER1
std::vector<Notice> readNotices(const std::string& file) {
  std::vector<Notice> notices;
  for (const std::string_view line : linesOf(file)) {
    const auto word = line.substr(0, line.find_first_of(" \t")), rest = trim(line.substr(word.size()));
    const auto language = size_t(std::ranges::find(languages, word) - languages.begin());
    if (const auto number = readLong(word)) notices.push_back({.number = *number, .picture = std::string(rest)});
    else if (language < languages.size() && !notices.empty()) notices.back().texts.at(language) = rest;
    else logs::warning("notices.txt: this line starts with neither a number nor ko, en or ja: " + wire::onOneLine(line));
  }
  std::erase_if(notices, [](const Notice& notice) { return notice.in(english).empty(); });
  return notices;
}

Notice welcome(const Content& content) {
  Notice notice{.number = 1};
  for (size_t language = 0; language < languages.size(); ++language)
    notice.texts.at(language) = join(std::array{"NOTICE1_TITLE", "NOTICE1_TEXT1", "NOTICE1_TEXT2"}, '|',
                                     [&](const char* key) { return content.translation(key, int(language)); });
  return notice;
}

void publish(Announcements& all, const std::vector<Notice>& notices) {
  const auto version = [](const Notice& notice) {
    return Hash::of(notice.picture + join(notice.texts, '\n')).text().substr(0, 8);
  };
  all.versions = join(notices, '&', [&](const Notice& notice) { return toText(notice.number) + "#" + version(notice); });
  for (size_t language = 0; language < languages.size(); ++language)
    all.notices.at(language) = join(notices, '&', [&](const Notice& notice) {
      const auto part = [&](size_t place) { return wire::escape(trim(item(notice.in(language), place, '|'))); };
      return formatText("0#{0}#{1}##{2}##{3}##{4}##{5}#0##########0", part(1), part(2), notice.number, part(0),
                        wire::escape(notice.picture), version(notice));
    });
}

void publishLine(World& world, const std::string& line) {
  constexpr int64_t lifetime = 10 * 60'000;
  world.announcements.line = wire::escape(line);
  ++world.announcements.lines;
  world.announcements.lineExpires = world.steady() + lifetime;
  refreshLobbies(world, serverRoom);
}

void noticemessage(Request& request) {
  const int language = request.text(0).empty() ? int(english) : request.number(0, 0, int(languages.size()) - 1);
  request.reply(request.world.announcements.notices.at(size_t(language)), 0);
}

void CheckNoticeMessage(Request&) {}  // nothing to do: the game remembers this itself

const Answers answers{{Totalpacket_type::noticemessage, noticemessage},
                      {Totalpacket_type::CheckNoticeMessage, CheckNoticeMessage}};

}  // namespace

bool HandwrittenFile::hasChanged(const std::filesystem::path& path) {
  std::string now = readIfExists(path);
  const bool isStable = !std::exchange(wasRead_, true) || now == lastRead_;
  lastRead_ = std::move(now);
  return isStable && std::exchange(text_, lastRead_) != lastRead_;
}

void updateAnnouncements(World& world) {
  constexpr int64_t pause = 1000;
  Announcements& all = world.announcements;
  if (world.steady() < all.nextCheck) return;
  const bool isStart = std::exchange(all.nextCheck, world.steady() + pause) == 0;
  if (all.noticesFile.hasChanged(world.folder / "notices.txt") || isStart) {
    const auto notices = readNotices(all.noticesFile.text());
    publish(all, notices.empty() ? std::vector{welcome(world.content)} : notices);
  }
  const std::string before = all.linesFile.text();
  if (!all.linesFile.hasChanged(world.folder / "lines.txt") || isStart) return;
  const Lines now = linesOf(all.linesFile.text());
  if (!now.empty() && std::ranges::count(now, now.back()) > std::ranges::count(linesOf(before), now.back()))
    publishLine(world, now.back());
  else all.lineExpires = 0;  // the line was removed
}

void showNewLine(Request& request) {
  constexpr const char* inAnyScreenForTenSeconds = "0#0#0#10#{0}#0###1";
  const Announcements& all = request.world.announcements;
  const int seen = std::exchange(request.world.sessions[request.account.id].seenLines, all.lines);
  if (seen < all.lines && request.world.steady() < all.lineExpires)
    request.show(BT_::SendNotice, "", formatText(inAnyScreenForTenSeconds, all.line));
}

}  // namespace server
