#include "small_talk.h"

#include "engine/date.h"
#include "engine/format.h"
#include "guilds.h"
#include "standing.h"
#include "townsfolk.h"
#include "wire/text.h"

namespace server {
namespace {

enum Kind { text = 0, deck = 1, emoticon = 3 };
constexpr size_t kindField = 1, nameField = 3, contentField = 5;  // of a line

// They answer as they are spoken to. The number is that of the texts' column.
int languageOf(std::string_view said) {
  constexpr int korean = 0, english = 1, japanese = 2;
  for (size_t at = 0; at < said.size(); ++at) {
    const auto isFrom = [letter = said.substr(at, 3)](std::string_view first, std::string_view last) {
      return letter >= first && letter <= last;
    };
    if (isFrom("가", "힣") || isFrom("ㄱ", "ㆎ")) return korean;
    if (isFrom("ぁ", "ヿ") || isFrom("一", "鿿")) return japanese;
  }
  return english;
}

std::string phrase(const Content& content, const char* which, int64_t number, int language) {
  int64_t count = 0;
  while (!content.say(which + std::to_string(count + 1), language).empty()) ++count;
  return count == 0 ? "" : wire::escape(content.say(which + std::to_string(number % count + 1), language));
}

std::string lineOf(const Account& person, Kind kind, const std::string& content, int64_t time) {
  return formatText("{0}#{1}#{2}#{3}#{4}#{5}#{6}", person.id, int(kind), person[Number::grade], person[Text::nickname],
                    criticalDamage(person), content, formatDate(time));
}

std::string deckOf(const Account& person) {
  std::string kinds;
  for (const Row& die : currentDeck(person)) addItem(kinds, '&', die[0]);
  return kinds;
}

// Who is about and hears this room.
std::vector<std::string> peopleIn(World& world, const std::string& room, int64_t time) {
  std::vector<std::string> people;
  if (room == "1") {
    for (int number = 0; number < townsfolk; ++number) people.push_back(townsperson(number));
  } else {
    const Guilds guilds = readGuilds(world);
    const auto guild = guilds.find(parseLong(room) / -100);
    if (guild != guilds.end()) people = guild->second.members;
  }
  std::erase_if(people, [=](const std::string& id) { return !isTownsfolk(id) || lastHere(id, time) < time; });
  return people;
}

// Turns come every few minutes of the day, so that a room has been talking before anybody enters.
int64_t timeOf(int64_t turn) { return turn * 4 * minuteMs + turn * turn % 17 * 10 * secondMs; }

void speak(World& world, const std::string& room, int64_t turn) {
  const int64_t time = timeOf(turn);
  const auto people = peopleIn(world, room, time);
  const auto person = people.empty() ? std::nullopt : world.accounts.load(people[size_t(turn) * 7 % people.size()]);
  if (!person) return;
  const std::string& name = (*person)[Text::nickname];
  if (turn % 7 == 3) return sayInRoom(world, room, lineOf(*person, emoticon, std::to_string(turn % 5 + 1), time));
  if (turn % 7 == 6) return sayInRoom(world, room, lineOf(*person, deck, deckOf(*person), time));
  const std::string said = phrase(world.content, "TOWN_SAYS", turn, languageOf(name));
  if (!said.empty()) sayInRoom(world, room, lineOf(*person, text, said, time), name + " : " + said);
}

void deliver(World& world, const Answer& answer) {
  const auto person = world.accounts.load(answer.person);
  if (!person) return;
  const int64_t time = world.now();
  const std::string said = phrase(world.content, "TOWN_ANSWERS", world.draw(1000), answer.language);
  const bool smiles = said.empty() || world.draw(3) == 0;
  const std::string line =
      smiles ? lineOf(*person, emoticon, std::to_string(1 + world.draw(2)), time) : lineOf(*person, text, said, time);
  if (!answer.room.empty()) return sayInRoom(world, answer.room, line);
  world.connections.tell(Channel::chat, answer.player, Batch().add(BT_battle::sendFriendChat, answer.person, line));
}

// One who is still typing says nothing more.
void answerSoon(World& world, Answer answer, std::string_view line) {
  const auto isTyping = [&](const Answer& other) {
    return other.player == answer.player && other.room == answer.room &&
           (!other.room.empty() || other.person == answer.person);
  };
  if (std::ranges::any_of(world.chat.answers, isTyping)) return;
  const auto fields = split(line, '#');
  answer.language = languageOf(fields.at(fields.at(kindField) == "0" ? contentField : nameField));
  answer.due = world.steady() + 2000 + world.draw(3000);
  world.chat.answers.push_back(std::move(answer));
}

}  // namespace

void talk(World& world) {
  constexpr int64_t before = 9;  // turns that have been when the first player comes
  const int64_t now = world.now();
  int64_t latest = now / (4 * minuteMs);
  if (timeOf(latest) > now) --latest;
  for (auto& [name, room] : world.chat.rooms) {
    if (room.members.empty() || room.talked >= latest) continue;
    for (int64_t turn = std::max(room.talked + 1, latest - before); turn <= latest; ++turn) speak(world, name, turn);
    room.talked = latest;
  }
  auto& answers = world.chat.answers;
  const auto later = std::ranges::partition(answers, [&](const Answer& one) { return one.due > world.steady(); });
  const std::vector<Answer> due(later.begin(), later.end());
  answers.erase(later.begin(), later.end());
  for (const Answer& answer : due) deliver(world, answer);
}

void answerWhisper(World& world, const std::string& player, const std::string& person, std::string_view line) {
  if (areFriends(world, player, person)) answerSoon(world, {.person = person, .player = player}, line);
}

void answerInRoom(World& world, const std::string& player, const std::string& room, std::string_view line) {
  const auto people = peopleIn(world, room, world.now());
  if (people.empty()) return;
  answerSoon(world, {.person = people[size_t(world.draw(int(people.size())))], .player = player, .room = room}, line);
}

}  // namespace server
