#include "request.h"

#include "capsules.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/registry.h"
#include "hall_of_fame.h"
#include "http.h"
#include "ranking_events.h"

namespace server {
namespace {

struct Refusal {
  std::vector<wire::Record> records;
};

struct Entry {
  Handler handler;
  bool beforeSignIn;
};

Registry<Entry>& types() {
  static Registry<Entry> all("request");
  return all;
}
Registry<Entry>& subCommands() {  // of PT_Totalpacket
  static Registry<Entry> all("request of type 13,");
  return all;
}

std::vector<Handler>& newDayHandlers() {
  static std::vector<Handler> all;
  return all;
}
std::vector<Handler>& newDateHandlers() {
  static std::vector<Handler> all;
  return all;
}

// The type and values of a request. For PT_Totalpacket, the first value is the sub-command, in the request and in its
// answer.
struct Question {
  int type = 0;
  std::optional<int> subCommand;
  std::vector<std::string_view> values;

  Question(const std::string& typeText, std::string_view data) : type(parseInt(typeText)), values(split(data, ',')) {
    if (type != int(PACKETTYPE::PT_Totalpacket)) return;
    subCommand = parseInt(values[0]);
    values.erase(values.begin());
  }
  const Entry* entry() const { return subCommand ? subCommands().find(*subCommand) : types().find(type); }
  std::string name() const { return std::to_string(type) + (subCommand ? "/" + std::to_string(*subCommand) : ""); }
  wire::Answer answer(bool success, const std::vector<std::string>& header, std::vector<wire::Record> records) const {
    std::string text = std::to_string(type) + (success ? ",True" : ",False");
    if (subCommand) text += "," + std::to_string(*subCommand);
    for (const std::string& value : header) text += "," + value;
    return {text, std::move(records)};
  }
};

const std::string& field(const wire::Form& form, const std::string& name) {
  static const std::string empty;
  const auto found = form.find(name);
  return found == form.end() ? empty : found->second;
}

const HttpError unavailable(503, "Service Unavailable");
const std::string nothing = "0,False";  // an answer that nobody waits for
const wire::Record brokenRequest{int(BT_::SimpleTextMessage), "NM_TEXT_SERVER_ERRORMESSAGE"};

// Throws if values are too long or contain separators, because many of them end up in accounts and answers. The number of
// list entries is limited, too, because each may cost a search. The longest list that a game sends is a saved deck with
// about fifty.
void checkValues(const std::string& data) {
  constexpr size_t maxSize = 10'000, maxEntries = 200;
  if (data.size() > maxSize || size_t(std::ranges::count(data, '#')) > maxEntries)
    throw std::runtime_error("values that are too long");
  if (data.find_first_of("$|\r") != data.npos) throw std::runtime_error("values that would break an answer");
}

// The latest answers to a player. Those to payments have a list of their own. If a request comes again with the same
// idempotency key, its answer got lost and is sent again.
class LastAnswers {
 public:
  LastAnswers(World& world, const Question& question, const wire::Form& form)
      : accounts(world.accounts),
        name((question.type == int(PACKETTYPE::PT_buyitem) ? "paid " : "answer ") + field(form, "User")),
        idempotencyKey(field(form, "once").substr(0, 40) + "\n") {}

  // Returns the stored answer to this request, or nothing. The answer contains old numbers of the account, so it makes the
  // game load the account again.
  std::string find() const {
    if (!hasIdempotencyKey()) return "";
    const auto answers = all();
    const auto found =
        std::ranges::find_if(answers, [&](const std::string& last) { return last.starts_with(idempotencyKey); });
    if (found == answers.end()) return "";
    wire::Answer answer = wire::readAnswer(std::string_view(*found).substr(idempotencyKey.size()));
    answer.records.push_back({int(BT_::updateuserdata)});
    return wire::writeAnswer(answer);
  }
  // Stores more than one answer, because a battle ends with several requests. After a network outage, all reports of a long
  // battle arrive at once, and each may be repeated.
  void save(const std::string& text) const {
    if (!hasIdempotencyKey()) return;
    constexpr int64_t minCount = 8, maxStored = 16'000;
    std::string answers = accounts.note(name);
    if (!answers.empty()) answers += '\r';
    answers += idempotencyKey + text;
    for (auto count = std::ranges::count(answers, '\r') + 1; count > minCount && std::ssize(answers) > maxStored; --count)
      answers.erase(0, answers.find('\r') + 1);
    accounts.setNote(name, answers);
  }

 private:
  bool hasIdempotencyKey() const { return idempotencyKey.size() > 1; }
  std::vector<std::string> all() const {
    const std::string answers = accounts.note(name);
    const auto texts = split(answers, '\r');
    return {texts.begin(), texts.end()};
  }

  Accounts& accounts;
  std::string name, idempotencyKey;
};

// Runs the handler on a copy of the account, so that a refusal or an error changes nothing. If the request starts a new day,
// that part stays.
std::string answerPlayer(World& world, const Question& question, const Account& before, const LastAnswers& last,
                         Accounts::Transaction& transaction) {
  Account account = before, atDayStart;
  Request request{world, account, world.now(), question.values};
  beginDay(request);
  if (request.isNewDay) {
    atDayStart = account;
    world.accounts.save(account);
    transaction.commitSoFar();
  }
  const std::vector<wire::Record> news = request.records;
  const auto answer = [&](bool success) {
    std::vector<wire::Record> records = changes(before, account);
    if (account.numbers != before.numbers) records.push_back({int(BT_::updateuserinfo)});  // the lobby shows these numbers
    std::ranges::move(request.records, std::back_inserter(records));
    return wire::writeAnswer(question.answer(success, request.header, std::move(records)));
  };
  const auto refuse = [&](const std::vector<wire::Record>& reason) {
    account = request.isNewDay ? atDayStart : before;
    request.records = news;
    std::ranges::copy(reason, std::back_inserter(request.records));
    return answer(false);
  };
  try {
    question.entry()->handler(request);
    showNewCapsuleNews(request);
    showNewLine(request);
  } catch (const Refusal& refusal) {
    return refuse(refusal.records);
  } catch (const Accounts::Failure&) {
    throw;
  } catch (const std::exception& error) {
    world.log(logs::error, account.id, "request " + question.name() + ": " + error.what());
    request.header.clear();
    return refuse({brokenRequest});
  }
  const std::string text = answer(true);
  if (account != before) {
    recordMilestones(world, before, account);
    world.accounts.save(account);
  }
  if (transaction.hasChanges()) last.save(text);
  transaction.commit();
  return text;
}

std::string answerVisitor(World& world, const Question& question, const wire::Form& form, std::string_view address,
                          Accounts::Transaction& transaction) {
  Account visitor{field(form, "User")};
  Request request{.world = world,
                  .account = visitor,
                  .now = world.now(),
                  .values = question.values,
                  .signature = field(form, "signature"),
                  .key = field(form, "authkey"),
                  .runId = field(form, "start"),
                  .address = address};
  question.entry()->handler(request);
  transaction.commit();
  if (!request.rawAnswer.empty()) return std::move(request.rawAnswer);
  return wire::writeAnswer(question.answer(true, request.header, request.records));
}

}  // namespace

int Request::number(size_t place, int min, int max) const {
  const int value = parseInt(text(place));
  if (value < min || value > max)
    throw std::runtime_error("value " + std::to_string(place + 1) + " is out of bounds: " + std::to_string(value));
  return value;
}

bool Request::hasOfferChanged(std::string_view now) {
  const std::string_view seen = text(3);
  if (seen.empty() || seen == now) return false;
  show(BT_::SimpleTextMessage, "UI_Store_Changed");
  show(BT_::updateuserdata);
  return true;
}

bool Request::hasPriceRisen(int64_t price) { return readLong(text(3)).value_or(price) < price && hasOfferChanged(""); }

void Request::show(BT_ type, std::string key, std::string data, std::string extra, std::string extra2) {
  records.push_back({int(type), std::move(key), std::move(data), std::move(extra), std::move(extra2)});
}

void Request::react(ReactionType reaction, std::string data) {
  show(BT_::showReaction, std::to_string(int(reaction)), std::move(data));
}

void Request::showDot(wire::RedDot which, size_t count) {
  show(BT_::UpdateReddot, toText(which), count ? "1" : "0", std::to_string(count));
}

void Request::showBox(std::string titleKey, const std::string& textKey, const std::vector<std::string>& values) {
  show(BT_::messagebox_TextKey, std::move(titleKey), "False#0#0#" + textKey + "#" + join(values, '*'));
}

void refuse() { throw Refusal{}; }
void refuse(std::vector<wire::Record> records) { throw Refusal{std::move(records)}; }
void refuse(std::string textKey) { throw Refusal{{{int(BT_::SimpleTextMessage), std::move(textKey)}}}; }
void refuse(ReactionType reaction) { throw Refusal{{{int(BT_::showReaction), std::to_string(int(reaction))}}}; }

Answers::Answers(std::initializer_list<std::pair<PACKETTYPE, Handler>> handlers) {
  for (const auto& [type, handler] : handlers) types().add(int(type), {handler, false});
}
Answers::Answers(std::initializer_list<std::pair<Totalpacket_type, Handler>> handlers) {
  for (const auto& [type, handler] : handlers) subCommands().add(int(type), {handler, false});
}
AnswersBeforeSignIn::AnswersBeforeSignIn(std::initializer_list<std::pair<PACKETTYPE, Handler>> handlers) {
  for (const auto& [type, handler] : handlers) types().add(int(type), {handler, true});
}
NewDay::NewDay(Handler handler) { newDayHandlers().push_back(handler); }
NewDate::NewDate(Handler handler) { newDateHandlers().push_back(handler); }

// Runs an action that the player hasn't asked for. Its errors, such as a wrong cell in a table, are only logged. Otherwise,
// nobody could play after midnight.
bool runInBackground(World& world, const std::function<void()>& action) {
  try {
    action();
    return true;
  } catch (const Accounts::Failure&) {
    throw;
  } catch (const std::exception& error) {
    world.log(logs::error, "new day", error.what());
    return false;
  }
}

void runForNewDay(Handler handler, Request& request) {
  const Account before = request.account;
  const size_t recordCount = request.records.size();
  request.world.accounts.setSavepoint();
  if (runInBackground(request.world, [&] { handler(request); })) return;
  request.world.accounts.rollBack();  // otherwise, letters with rewards would come again every day
  request.account = before;
  request.records.resize(recordCount);
}

void beginDay(Request& request) {
  constexpr const char *latest = "day", *earlier = "day before";
  const int64_t today = request.now / dayMs;
  const auto last = readLong(request.account.note(latest)), before = readLong(request.account.note(earlier));
  if (last == today || last == today + 1) return;  // the clock may have been set back by minutes just after midnight
  request.isNewDay = true;
  for (Handler handler : newDateHandlers()) runForNewDay(handler, request);
  if (last < today && before != today)  // otherwise the date was wrong; no player has the same day twice
    for (Handler handler : newDayHandlers()) runForNewDay(handler, request);
  request.account.notes[earlier] = std::exchange(request.account.notes[latest], std::to_string(today));
}

// True for reports that games send automatically during a battle.
bool isReport(const wire::Form& form) {
  using enum Totalpacket_type;
  const auto type = readInt(field(form, "type")), subCommand = readInt(item(field(form, "data"), 0, ','));
  if (type != int(PACKETTYPE::PT_Totalpacket))
    return type == int(PACKETTYPE::PT_checktime) || type == int(PACKETTYPE::PT_ServerLog);
  return subCommand == int(questClear) || subCommand == int(killmonster) || subCommand == int(addBossMonster);
}

// Makes an old game ask for an update. Version 12 does that at once, even during a battle that needs no server. So its
// reports get an error instead, and the game sends them again after the update.
std::string askForUpdate(const wire::Form& form) {
  if (field(form, "version") == "12" && isReport(form)) throw unavailable;
  return "versionerror";
}

std::string answer(World& world, const wire::Form& form, std::string_view address) {
  if (field(form, "version") != wire::version) return askForUpdate(form);
  const std::string& player = field(form, "User");
  const bool known = world.isSessionKey(player, field(form, "authkey"));
  std::optional<Question> question;
  const auto log = [&](const std::string& what) {
    const std::string name = question ? question->name() : "without a number";
    world.log(logs::error, known ? player : somebodyAt(address), "request " + name + ": " + what);
  };
  try {
    question.emplace(field(form, "type"), field(form, "data"));
    if (!question->entry()) {  // answers all the same, because the game waits
      log("has no answer yet");
      return wire::writeAnswer(question->answer(true, {}, {}));
    }
    runInBackground(world, [&] { updateRankingEvents(world); });
    Accounts::Transaction transaction(world.accounts);
    if (question->entry()->beforeSignIn) return answerVisitor(world, *question, form, address, transaction);
    const auto account = known ? world.accounts.load(player) : std::nullopt;
    if (account) {
      checkValues(field(form, "data"));
      const LastAnswers last(world, *question, form);
      if (const std::string earlier = last.find(); !earlier.empty()) return earlier;
      if (!field(form, "givenUp").empty()) return nothing;  // the game only asks for an earlier answer, and there is none
      return answerPlayer(world, *question, *account, last, transaction);
    }
    transaction.commit();  // load() may have moved a damaged account aside
    // The key is wrong, or the server has restarted. The game then loads its account and receives a new key.
    return wire::writeAnswer(question->answer(false, {}, {{int(BT_::updateuserdata)}}));
  } catch (const Accounts::Failure& failure) {  // not a refusal: the game repeats the request later
    logs::error(failure.what());
    throw unavailable;
  } catch (const std::exception& error) {
    log(error.what());
    return question ? wire::writeAnswer(question->answer(false, {}, {brokenRequest})) : nothing;
  }
}

}  // namespace server
