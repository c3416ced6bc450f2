#include "server/mentors.h"

#include "engine/date.h"
#include "engine/format.h"
#include "server/goods.h"
#include "server/guilds.h"
#include "server/post.h"
#include "server/townsfolk.h"
#include "wire/society.h"

namespace server {
namespace {

constexpr const char *pupils = "pupils", *noMentor = "0", *mentorOffered = "mentor offered";

enum class Role { mentor = 1, pupil };  // whose quest it is
enum Kind { purchase, grade, waves, battles, power, kinds };

// Two notes of an account, with a number for each kind of quest, joined by #.
struct Counters {
  const char *asMentor, *asPupil;
  int64_t of(const Account& account, Role role, int kind) const {
    return readLong(item(account.note(nameFor(role)), size_t(kind))).value_or(0);
  }
  void add(Account& account, Role role, int kind, int64_t amount) const {
    setItem(account.notes[nameFor(role)], size_t(kind), std::to_string(of(account, role, kind) + amount));
  }
  const char* nameFor(Role role) const { return role == Role::mentor ? asMentor : asPupil; }
};
constexpr Counters together{"done as a mentor", "done as a pupil"}, taken{"taken as a mentor", "taken as a pupil"};

// The codes by which players choose their mentor. A player's code is hexadecimal, and stored when they first see it.
// Townsfolk have codes that are easy to remember, such as LIGHT107.
constexpr std::string_view computerPlayer = "ai", theirCode = "LIGHT";
std::string codeOf(const Account& account) {
  if (isTownsfolk(account.id)) return std::string(theirCode) + account.id.substr(computerPlayer.size());
  return item(account[Text::FriendInviteData], 1);
}
std::string noteOf(const std::string& code) { return "owner of " + code; }
std::string ownerOf(World& world, std::string_view typed) {
  const std::string code = lowerCase(typed);
  if (!code.starts_with(lowerCase(theirCode))) return world.accounts.note(noteOf(code));
  return std::string(computerPlayer) + code.substr(theirCode.size());
}

std::vector<Account> pupilsOf(Request& request) {
  std::vector<Account> all;
  for (const std::string& id : items(request.account.note(pupils)))
    if (auto pupil = request.world.accounts.load(id)) all.push_back(std::move(*pupil));
  return all;
}
// True once a pupil has finished the tutorial and reached the second class. Accounts that were only created don't count for
// their mentor.
bool hasPlayed(const Account& pupil) {
  constexpr int afterLastLesson = 9;
  return pupil[Number::tutorialindex] >= afterLastLesson && pupil[Number::grade] >= 2;
}
bool hasBought(const Account& account) { return !account.note(shopped).empty(); }

// Returns a quest's progress. `counted` is the player's own account or, for a mentor, their pupils.
int64_t progressOf(const Account& account, const std::vector<Account>& counted, Role role, int kind) {
  if (kind == waves || kind == battles) return together.of(account, role, kind);
  if (kind == power) return account[Number::highCombatPower];
  if (kind == purchase) return std::ranges::count_if(counted, hasBought);
  int64_t best = 0;
  for (const Account& account : counted) best = std::max(best, account[Number::grade]);
  return best;
}

// The current quest of one kind. Each kind has levels; after the last one, that one stays and is marked as taken.
struct MentorQuest {
  int row = 0;  // 0: there is none of this kind
  bool taken = false;
  int64_t progress = 0, goal = 0;
  bool claimable() const { return row > 0 && !taken && progress >= goal; }
};
MentorQuest openQuest(const Request& request, const std::vector<Account>& counted, Role role, int kind) {
  const Content& content = request.world.content;
  MentorQuest quest{.taken = true};
  for (int row = 1; row <= content.rows(Table::FriendInviteTemplate) && quest.taken; ++row) {
    if (content.number(FriendInviteTemplate_::Type, row) != int(role) ||
        content.number(FriendInviteTemplate_::Group, row) != kind + 1)
      continue;
    quest.row = row;
    quest.taken = content.number(FriendInviteTemplate_::Level, row) <= taken.of(request.account, role, kind);
  }
  if (quest.row == 0) return quest;
  quest.progress = progressOf(request.account, counted, role, kind);
  quest.goal = content.number(
      role == Role::mentor && kind <= grade ? FriendInviteTemplate_::QuestValue : FriendInviteTemplate_::LimitValue,
      quest.row);
  return quest;
}

using Quests = std::array<MentorQuest, kinds>;
Quests questsOf(Request& request, Role role) {
  std::vector<Account> counted = role == Role::mentor ? pupilsOf(request) : std::vector{request.account};
  if (role == Role::mentor) std::erase_if(counted, std::not_fn(hasPlayed));
  Quests quests;
  for (int kind = 0; kind < kinds; ++kind) quests[size_t(kind)] = openQuest(request, counted, role, kind);
  return quests;
}

int claimable(const Request& request, const Quests& quests, Role role) {
  if (role == Role::pupil && request.account[Number::FriendInviteCount_Mento] < 1) return 0;
  return int(std::ranges::count_if(quests, &MentorQuest::claimable));
}

template <Role role>
void showQuests(Request& request) {
  request.world.accounts.setNote(noteOf(codeOf(request.account)), request.account.id);
  const Quests asMentor = questsOf(request, Role::mentor), asPupil = questsOf(request, Role::pupil);
  std::string list;
  for (const MentorQuest& quest : role == Role::mentor ? asMentor : asPupil)
    if (quest.row > 0) addItem(list, '*', formatText("{0}#-#{1}#{2}", quest.row, int(quest.taken), quest.progress));
  request.reply(formatText("{0}#{1}&{2}", int(claimable(request, asMentor, Role::mentor) > 0),
                           int(claimable(request, asPupil, Role::pupil) > 0), list));
}

void chooseMentor(Request& request) {
  Account& account = request.account;
  const std::string id = ownerOf(request.world, request.text(1));
  auto mentor = id.empty() ? std::nullopt : request.world.accounts.load(id);
  if (!mentor || id == account.id) refuse("SVR_TEXT_MENTOR_WRONG");
  if ((*mentor)[Text::FriendInviteMentoData] == account.id) refuse("SVR_TEXT_MENTOR_PUPIL");
  if (account[Text::FriendInviteMentoData] != noMentor ||
      readDate(item(account[Text::FriendInviteData], 0)).value_or(0) <= request.now)
    refuse("SVR_TEXT_MENTOR_LATE");
  constexpr int maxPupils = 50;
  if (items(mentor->note(pupils)).size() >= maxPupils) refuse("SVR_TEXT_MENTOR_FULL");
  account[Text::FriendInviteMentoData] = id;
  account[Number::FriendInviteCount_Mento] = 1;
  if (isTownsfolk(id)) return;  // townsfolk have no quests
  addItem(mentor->notes[pupils], '#', account.id);
  request.world.accounts.save(*mentor);
  refreshGame(request, id);
}

void showLinked(Request& request) {
  const auto entry = [&](const Account& account) {
    const auto guild = loadGuild(request.world, account[Number::guildindex]);
    wire::MentorContact linked{account[Text::nickname], account[Number::grade]};
    if (guild) linked.guild = (*guild)[ST_Guild::name];
    linked.lastSeen = personOf(request.world, account).lastSeen;
    linked.code = codeOf(account);
    return record::write(linked, '#');
  };
  const auto mentor = request.world.accounts.load(request.account[Text::FriendInviteMentoData]);
  request.reply((mentor ? entry(*mentor) : "") + "&" + join(pupilsOf(request), '*', entry));
}

void removePupil(Request& request) {
  const int64_t minAbsence = dayMs * request.world.content.number(Tunable::FriendInvite, 3);
  std::vector<Account> all = pupilsOf(request);
  const auto pupil = std::ranges::find(all, request.text(1), codeOf);
  if (pupil == all.end() || request.now - readDate((*pupil)[Text::lastconnecttime]).value_or(0) < minAbsence)
    refuse("SVR_TEXT_NOPLAYER");
  (*pupil)[Text::FriendInviteMentoData] = noMentor;
  pupil->notes.erase(mentorOffered);  // they will be offered another mentor when they are back
  request.world.accounts.save(*pupil);
  all.erase(pupil);
  request.account.notes[pupils] = join(all, '#', &Account::id);
}

template <Role role>
void claim(Request& request) {
  const int kind = request.number(1, 0, kinds - 1);
  const MentorQuest quest = questsOf(request, role)[size_t(kind)];
  if (quest.taken) refuse("SVR_TEXT_ALREADYREWARD");
  if (!quest.claimable()) refuse("SVR_TEXT_NOTYETREWARD");
  taken.add(request.account, role, kind, 1);
  giveAndShow(request, request.world.content.goodsIn(FriendInviteTemplate_::RewardType, quest.row));
}

void countRewards(Request& request) { request.reply(mentorRewards(request)); }

void ProcessFriendInvite(Request& request) {
  constexpr Handler all[] = {chooseMentor, showQuests<Role::mentor>, showQuests<Role::pupil>, showLinked,
                             removePupil,  claim<Role::mentor>,      claim<Role::pupil>,      countRewards};
  const int kind = request.number(0, 0, int(std::size(all)) - 1);
  request.reply(kind);
  all[kind](request);
}
const Answers answers{{Totalpacket_type::ProcessFriendInvite, ProcessFriendInvite}};

// One of the townsfolk offers to be the player's mentor. So players who know nobody here can have one, too.
void offerMentor(Request& request) {
  constexpr int64_t timeToChoose = 14 * dayMs;
  if (!request.account.notes.try_emplace(mentorOffered, "1").second) return;
  setItem(request.account[Text::FriendInviteData], 0, formatDate(request.now + timeToChoose));
  createTownsfolk(request.world);
  const auto mentor = request.world.accounts.load(townsperson(request.world.randomBelow(townsfolkCount)));
  if (!mentor) return;
  sendLetter(
      request.world, request.account.id,
      {{goodsType::gold, 300}, "POST_MENTOR_TITLE", "POST_MENTOR_DESC", {(*mentor)[Text::nickname], codeOf(*mentor)}});
}
const NewDay day(offerMentor);

}  // namespace

int mentorRewards(Request& request) {
  int count = 0;
  for (const Role role : {Role::mentor, Role::pupil}) count += claimable(request, questsOf(request, role), role);
  return count;
}

void countTogether(Request& request, const std::string& partner, int64_t cleared) {
  Account& account = request.account;
  const std::string& mentor = account[Text::FriendInviteMentoData];
  const auto add = [&](Role role) {
    together.add(account, role, waves, cleared);
    together.add(account, role, battles, 1);
  };
  if (partner.empty() ? isTownsfolk(mentor) : partner == mentor) add(Role::pupil);
  const auto isPupil = [&](const Account& pupil) { return pupil.id == partner && hasPlayed(pupil); };
  if (!partner.empty() && std::ranges::any_of(pupilsOf(request), isPupil)) add(Role::mentor);
}

}  // namespace server
