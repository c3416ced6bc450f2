#include "server/server.h"

#include <gtest/gtest.h>
#include <sqlite3.h>

#include <fstream>
#include <thread>

#include "engine/format.h"
#include "engine/hash.h"
#include "engine/random.h"
#include "game.h"
#include "server/request.h"
#include "tests/full_device.h"
#include "wire/envelope.h"
#include "wire/owner.h"
#include "wire/received_texts.h"

using Number = wire::ST_characterdata_int;
using wire::BT_;

namespace {

// Collects warnings and errors, so that tests can check them.
struct Log {
  std::vector<std::string> lines;
  logs::Sink before = logs::setSink([this](logs::Level level, std::string_view line) {
    if (level != logs::Level::info) lines.emplace_back(line);
  });
  ~Log() { logs::setSink(before); }
  bool contains(std::string_view text) const {
    return std::ranges::any_of(lines, [&](const std::string& line) { return line.find(text) != line.npos; });
  }
};

class Server : public testing::Test {
 protected:
  Log log;
  Game game;
};

std::vector<std::string> sendAndRead(Socket& socket, const wire::Command& command) {
  socket.send(wire::commandFrame(command));
  wire::FrameReader frames;
  frames.add(socket.receive());
  wire::ReceivedTexts texts;
  const auto frame = frames.next();
  return frame ? texts.read(*frame) : std::vector<std::string>{};
}

}  // namespace

TEST_F(Server, LetsNewGuestReachLobby) {
  EXPECT_EQ(game.post(12, "Usertrace*StartGame*device"), "12,True");
  const std::string guest = game.post(14);
  EXPECT_TRUE(guest.starts_with("14,True,"));
  game.player = guest.substr(8);
  EXPECT_EQ(game.post(3, "1"), "3,True,0*|109,,server1#Glimmerton$");
  const std::string data = game.post(5, "");
  const auto tables = split(data, '|');
  ASSERT_EQ(tables.size(), 80u);
  EXPECT_TRUE(tables[7].starts_with("-&1,100,")) << tables[7];
  EXPECT_EQ(tables[11], "UI_OK,확인,Yes[c] of course,はい");
  game.signIn(game.player);
  EXPECT_EQ(game.ask("processSociety,9,,").records.size(), 1u);
  EXPECT_EQ(game.post(2, std::string(tables[79])), "2,True|222,,2026-01-31 12:00:00$177,0,$");
  EXPECT_EQ(game.post(2, "1"), "2,True|222,,2026-01-31 12:00:00$108,,$177,0,$");
  EXPECT_EQ(game.post(3, "1"), "3,True,1*|109,,server1#Glimmerton$");
}

TEST_F(Server, NewPlayerStartsWithFiveDice) {
  game.signIn("u1");
  for (int slot = 10; slot < 25; ++slot) EXPECT_EQ(game.number(Number(slot)), slot % 5 + 1);
  EXPECT_EQ(game.dice(),
            "1#1#1#0#1#0#0#0#0#0#0#0#0#0#0,2#2#1#0#1#0#0#0#0#0#0#0#0#0#0,3#3#1#0#1#0#0#0#0#0#0#0#0#0#0,"
            "4#4#1#0#1#0#0#0#0#0#0#0#0#0#0,5#5#1#0#1#0#0#0#0#0#0#0#0#0#0");
  EXPECT_EQ(game.number(Number::grade), 1);
}

TEST_F(Server, AnswersPingsOnEveryTcpPort) {
  game.signIn("u1");
  const wire::Command ping{
      .user = "u1", .version = wire::version, .clientVersion = "1.0.26", .text = "55,", .authKey = game.key};
  for (uint16_t port : {9900, 9902, 9908}) {
    Socket socket(game.server->address(), port);
    EXPECT_EQ(sendAndRead(socket, ping), std::vector<std::string>{"0*78,,$"});
  }
  Socket socket(game.server->address(), 9902);
  wire::Command stranger = ping;
  stranger.authKey = "guess";
  socket.send(wire::commandFrame(stranger));
  EXPECT_EQ(socket.receive(), wire::errorFrame(0));
  wire::Command friends = ping;
  friends.text = "109,1|1";
  socket.send(wire::commandFrame(friends));
  friends.text = "112,u1|u2";
  EXPECT_EQ(sendAndRead(socket, friends), std::vector<std::string>{"0*112,,$"})
      << "must hide the state of players who aren't friends";
}

TEST_F(Server, AnAccountOpensOnlyWithItsKey) {
  game.secret = "the owner's";
  game.signIn("u1");
  EXPECT_EQ(server::Accounts(game.folder / "data/accounts.db").load("u1")->note("key"), "4b37a55ab96e4184bee733b8697f5a32")
      << "existing accounts rely on this format of the key";
  game.secret = "a rival's";
  EXPECT_TRUE(game.post(1).starts_with("4,True|")) << "knowing a player's id must not be enough to sign in";
  game.secret = "the owner's";
  game.signIn("u1");
  game.signInAddress = "203.0.113.5";
  EXPECT_NE(game.post(1).find("SVR_TEXT_OTHERADDRESS"), std::string::npos)
      << "a signature for another server must be refused";
  EXPECT_TRUE(log.contains("--name 203.0.113.5"));
  const std::string stolen = wire::signedFor(game.signInAddress, game.secret).substr(game.signInAddress.size());
  EXPECT_TRUE(wire::ownersIn(game.server->address() + stolen).empty())
      << "a signature for another server must not work with this server's name in front";
  game.signInAddress = "play.test|reboot";
  game.post(1);
  EXPECT_FALSE(log.contains("reboot")) << "must not log the name, because an operator may copy it into a command";
}

TEST_F(Server, AnOlderAccountOpensWithItsSecret) {
  const std::string first(secretSize, '1'), second(secretSize, '2'), third(secretSize, '3');
  game.signIn("u1");
  for (const std::string& known : {first, first + third}) {
    game.change([&](server::Account& account) { account.notes = {{"device", Hash::of(known).text()}}; });
    const std::pair<std::string, bool> visits[] = {{"a rival's", false},
                                                   {first + third, true},
                                                   {first, false},
                                                   {first + second, false},
                                                   {first + second + third, true}};
    for (const auto& [secret, opens] : visits) {
      game.secret = secret;
      EXPECT_EQ(game.post(1).starts_with("1,True"), opens) << secret;
    }
  }
  game.change([](server::Account& account) { account.notes["owner"] = account.notes["device"] = "of older games"; });
  EXPECT_TRUE(game.post(1).starts_with("1,True")) << "must open, as the key is known";
  game.change([](server::Account& account) { account.notes = {{"owner", account.note("key")}}; });
  const std::string own = std::exchange(game.secret, "a rival's");
  EXPECT_NE(game.post(1).find("SVR_TEXT_OTHEROWNER"), std::string::npos);
  game.secret = own;
  EXPECT_TRUE(game.post(1).starts_with("1,True")) << "must open, as older games stored this key as the owner";
}

TEST_F(Server, TheLatestSignInWins) {
  game.signIn("u1");
  const std::string first = std::exchange(game.key, "");
  EXPECT_TRUE(game.post(1).starts_with("1,True")) << "a delayed repetition of the same sign-in must work";
  game.key = first;
  EXPECT_EQ(game.ask("ChangeDeckpage,3,,").header, "13,True,6");
  game.signIn("u1");
  EXPECT_EQ(game.ask("ChangeDeckpage,2,,").header, "13,True,6");
  game.key = first;
  game.start = "I";
  EXPECT_EQ(record(game.ask("ChangeDeckpage,3,,"), BT_::updateuserdata), "");
  EXPECT_NE(game.post(1).find("SVR_TEXT_OTHERDEVICE"), std::string::npos) << "the first device must be told";
  game.restart();
  for (const char* answer : {"lost", "arrives"}) EXPECT_TRUE(game.post(1).starts_with("1,True")) << answer;

  const auto start = [&](const char* mark) {
    game.start = mark;
    game.key.clear();
    const std::string account = game.post(1);
    game.key = split(std::string_view(account), '|').at(6);
  };
  start("phone.1002");
  const std::string newest = game.key;
  start("phone.1001");
  EXPECT_EQ(game.key, newest) << "a delayed sign-in from an older start must not replace the newer one";
  start("phone.1003");
  EXPECT_NE(game.key, newest);
}

TEST_F(Server, KeepsAccountsAfterRestart) {
  game.signIn("u1");
  EXPECT_EQ(game.ask("ChangeDeckpage,2,,").header, "13,True,6");
  game.restart();
  EXPECT_EQ(record(game.ask("ChangeDeckpage,3,,"), BT_::updateuserdata), "")
      << "after a restart, games with old keys must load their accounts again";
  game.signIn("u1");
  EXPECT_EQ(game.number(Number::currentSelectDeckPage), 2);
}

TEST_F(Server, KeepsAccountsAfterCrash) {
  game.signIn("u1");
  game.ask("ChangeDeckpage,2,,");
  const auto data = game.folder / "data", left = game.folder / "left";
  std::filesystem::copy(data, left, std::filesystem::copy_options::recursive);  // what would be on the disk after a crash
  game.server.reset();
  std::filesystem::remove_all(data);
  std::filesystem::rename(left, data);
  game.restart();
  game.signIn("u1");
  EXPECT_EQ(game.number(Number::currentSelectDeckPage), 2);
}

TEST_F(Server, MovesADamagedFileAside) {
  game.server.reset();
  const auto file = game.folder / "data/accounts.db";
  std::ofstream(file) << std::string(5000, 'x');
  game.restart();
  game.signIn("u1");
  size_t files = 0;
  for (const auto& entry : std::filesystem::directory_iterator(game.folder / "data"))
    files += entry.path().string().starts_with(file.string()) && entry.file_size() == 5000;
  EXPECT_EQ(files, 1u);
  EXPECT_TRUE(log.contains("accounts.db"));
  using std::filesystem::perms;
  EXPECT_EQ(status(file).permissions() & (perms::group_all | perms::others_all), perms::none);
}

TEST_F(Server, ReplacesADamagedAccount) {
  game.signIn("u1");
  game.server.reset();
  sqlite3* file = nullptr;
  sqlite3_open((game.folder / "data/accounts.db").c_str(), &file);
  sqlite3_exec(file, "UPDATE accounts SET content = replace(content, '2026-', '') WHERE id = 'u1'", nullptr, nullptr,
               nullptr);
  sqlite3_close(file);
  game.restart();
  game.signIn("u1");
  EXPECT_TRUE(log.contains("moved aside"));
  EXPECT_NE(game.post(int(wire::PACKETTYPE::PT_getpostboxlist)).find("POST_LOST_TITLE"), std::string::npos);
}

TEST_F(Server, RescuesReadableAccountsFromADamagedFile) {
  constexpr int players = 300, page = 4096;
  const auto file = game.folder / "players.db", whole = game.folder / "whole.db";
  {
    server::Accounts accounts(whole);
    for (int i = 0; i < players; ++i) accounts.save(server::Account{"u" + std::to_string(i)});
    accounts.saveGuild({1, "Night Owls"});
  }
  // After many deleted notes, a new one has a high row number.
  sqlite3* database = nullptr;
  sqlite3_open(whole.c_str(), &database);
  sqlite3_exec(database, "INSERT INTO notes(rowid, name, content) VALUES(1000000, 'letters to u1', 'a gift')", nullptr,
               nullptr, nullptr);
  sqlite3_close(database);
  const auto pages = int64_t(file_size(whole)) / page;
  int informed = 0;  // players who are told that their account is lost
  const auto countRescued = [&](const std::function<void()>& damage) {
    std::filesystem::copy(whole, file, std::filesystem::copy_options::overwrite_existing);
    damage();
    server::Accounts accounts(file);
    EXPECT_EQ(accounts.note("letters to u1"), "a gift");
    EXPECT_TRUE(accounts.isGuildName("Night Owls"));
    int left = 0;
    for (int i = 0; i < players; ++i) left += accounts.load("u" + std::to_string(i)).has_value();
    for (int i = 0; i < players; ++i) informed += accounts.wasDamaged("u" + std::to_string(i));
    return left;
  };
  const int spoiled =
      countRescued([&] { std::fstream(file).seekp(pages / 2 * page).write(std::string(page, '\xa5').data(), page); });
  EXPECT_GT(spoiled, players - 10);
  EXPECT_LT(spoiled, players) << "the damaged page must have held some accounts";
  EXPECT_EQ(informed, players - spoiled);
  EXPECT_GT(countRescued([&] { resize_file(file, uintmax_t(pages * 4 / 10 * page)); }), players / 4)
      << "must rescue accounts from a file that is cut off";
  EXPECT_EQ(countRescued([&] { rename(file, file.string() + ".rescued"); }), players)
      << "must continue a rescue that was interrupted";
}

TEST_F(Server, ReadsOlderAccountFormat) {
  server::Account account{"u1"};
  account[Number::money] = 7;
  account.notes["device"] = "key";
  std::string text = writeAccount(account);
  text.erase(text.find(','), 1);   // one number fewer
  text.erase(text.rfind('|'), 1);  // one inventory fewer
  const server::Account read = server::readAccount("u1", text);
  EXPECT_EQ(read[Number::money], 7);
  EXPECT_EQ(read.note("device"), "key");
}

TEST_F(Server, RollsBackAFailedRequest) {
  static const server::Answers failing{{wire::PACKETTYPE(9998), [](server::Request& request) {
                                          request.world.accounts.setNote("guilds", "half a guild");
                                          throw std::runtime_error("no money");
                                        }}};
  game.signIn("u1");
  EXPECT_TRUE(game.post(9998).starts_with("9998,False"));
  EXPECT_EQ(server::Accounts(game.folder / "data/accounts.db").note("guilds"), "");
}

TEST_F(Server, AcceptsADateJumpAfterTenMinutes) {
  int64_t passed = 0, machine = parseDate("2026-04-06 00:05");
  server::SettledDate date([&] { return machine + passed; }, [&] { return passed; });
  const auto dateAfter = [&](int64_t time) {
    passed += time;
    return formatDate(date(), "yyyy-MM-dd HH:mm");
  };
  EXPECT_EQ(dateAfter(0), "2026-04-06 00:05");
  machine -= 10 * minuteMs;
  EXPECT_EQ(dateAfter(0), "2026-04-05 23:55") << "a small correction must apply at once";
  for (const int64_t leap : {-2000 * dayMs, 365 * dayMs}) {
    machine += leap;
    const std::string held = dateAfter(0);
    EXPECT_TRUE(held.starts_with("2026-04-0")) << held;
    dateAfter(9 * minuteMs);
    machine -= leap;
  }
  EXPECT_EQ(dateAfter(minuteMs), "2026-04-06 00:14");
  machine += 30 * dayMs;
  dateAfter(0);
  EXPECT_EQ(dateAfter(11 * minuteMs), "2026-05-06 00:25");
}

TEST_F(Server, AsksForARetryWhenTheDiskIsFull) {
  game.signIn("u1");
  game.once = "a";
  const std::string won = "BattleReward,1,10*3#,,";
  {
    const FullDevice full;
    EXPECT_EQ(game.post(13, won), "Service Unavailable");
  }
  EXPECT_TRUE(game.post(13, won).starts_with("13,True")) << "a repeated request must succeed once there is room again";
}

TEST_F(Server, ARefusedRequestStillStartsTheDay) {
  game.signIn("u1");
  game.change([](server::Account& account) { account[Number::coop_enter] = 0; });
  game.now += dayMs;
  const wire::Answer answer = game.ask("GetVipTrophyReward,1,,");  // needs the season pass, which the player doesn't have
  EXPECT_TRUE(answer.header.starts_with("13,False")) << answer.header;
  EXPECT_EQ(game.number(Number::coop_enter), 3);
  const auto isTicketRecord = [](const wire::Record& record) {
    return record.type == int(BT_::characterdata_int) && record.key == std::to_string(int(Number::coop_enter));
  };
  EXPECT_TRUE(std::ranges::any_of(answer.records, isTicketRecord));
}

TEST_F(Server, AWrongTableLocksNobodyOutAfterMidnight) {
  static bool isWrong = false;
  static const server::NewDay half([](server::Request& request) {
    if (!isWrong) return;
    request.account[Number::crystal] += 1000;
    throw std::runtime_error("randomStoreTemplate row 3 column 4 is not a number");
  });
  game.signIn("u1");
  game.change([](server::Account& account) { account[Number::coop_enter] = 0; });
  const int64_t crystals = game.number(Number::crystal);
  game.now += dayMs;
  isWrong = true;
  game.signIn("u1");
  isWrong = false;
  EXPECT_TRUE(game.ask("ChangeDeckpage,2,,").header.starts_with("13,True"));
  EXPECT_EQ(game.number(Number::coop_enter), 3) << "everything else of the new day must be there";
  EXPECT_EQ(game.number(Number::crystal), crystals);
  EXPECT_TRUE(log.contains("randomStoreTemplate row 3 column 4"));
}

TEST_F(Server, RepeatedRequestsChangeOtherAccountsOnlyOnce) {
  game.signIn("u1");
  game.set(Number::crystal, 1000);
  game.ask("createguild,Night Owls#We play late#1#50,,");
  game.once = "a";
  const std::string declined = game.post(13, "agreeJoinGuild,ai135,2,,");
  EXPECT_TRUE(declined.starts_with("13,True,"));
  for (int report = 0; report < 100; ++report) {
    game.once = "wave" + std::to_string(report);
    EXPECT_TRUE(game.ask("ChangeDeckpage,2,,").header.starts_with("13,True"));
  }
  game.once = "a";
  EXPECT_EQ(game.post(13, "agreeJoinGuild,ai135,2,,"), declined + "110,,$") << "must repeat the stored answer";
}

TEST_F(Server, ContinuesAfterAnException) {
  std::atomic<int> ticks = 0;
  const auto steady = [&] {
    if (++ticks == 1) throw std::runtime_error("the disk is full");
    return server::steadyTime();
  };
  const server::Server other({.data = game.folder / "other", .content = game.content, .steady = steady});
  for (int i = 0; i < 500 && ticks < 3; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
  EXPECT_GE(ticks, 3);
  EXPECT_TRUE(log.contains("the disk is full"));
}

TEST_F(Server, RejectsInvalidRequests) {
  game.signIn("u1");
  const std::string key = std::exchange(game.key, "guess");
  EXPECT_EQ(game.post(13, "ChangeDeckpage,2,,"), "13,False,6|110,,$");
  game.key = key;
  EXPECT_EQ(game.ask("ChangeDeckpage,4,,").header, "13,False,6");
  EXPECT_EQ(game.ask("ChangeDeckpage,x,,").header, "13,False,6");
  EXPECT_EQ(game.ask("99999999999,,,").header, "0,False");
  EXPECT_EQ(game.post(13, "changedicedeck,0,1|2,"), "13,False,2|204,NM_TEXT_SERVER_ERRORMESSAGE,$");
  for (const char* line : {"All: Ember : hello\r", "All: Ember : $5"})
    EXPECT_EQ(game.ask("SetlobbyChat," + std::string(line)).header, "13,False,99")
        << "must refuse a line that would corrupt the messages to all players";
  std::string many;
  for (int i = 0; i < 300; ++i) many += "1#";
  EXPECT_EQ(game.ask("SetguildmembersData," + many + "," + many).header, "13,False,25")
      << "a list that is too long must be refused";
  EXPECT_EQ(game.post(9999), "9999,True") << "unknown requests must be answered, too, because the game waits";
  for (const char* id : {"u1#0", "0"}) {
    game.player = id;
    EXPECT_TRUE(game.post(1).starts_with("4,True|")) << id;
  }
  EXPECT_FALSE(log.contains(key));
}

TEST_F(Server, RejectsUnreachableAddresses) {
  const auto folder = std::filesystem::temp_directory_path() / "nowhere";
  writeTables(folder / "data");
  for (const char* address : {"0.0.0.0", "::", "play.example.org"})
    EXPECT_THROW(server::Server({.data = folder, .content = folder, .address = address}), std::runtime_error) << address;
  std::filesystem::remove_all(folder);
}

TEST_F(Server, OutdatedGameCanFinishItsBattle) {
  const auto post = [&](const std::string& body) {
    return game.http("POST /Server.aspx HTTP/1.1\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) +
                     "\r\n\r\n" + body);
  };
  EXPECT_EQ(post("type=5&version=9&data="), "versionerror\r1");
  const std::string kills = "type=13&version=12&data=" + std::to_string(int(wire::Totalpacket_type::killmonster)) + ",1,20,";
  EXPECT_EQ(post(kills).find("versionerror"), std::string::npos);
}

TEST_F(Server, CompressesTablesIfTheClientAcceptsIt) {
  const std::string body = "type=5&data=&version=" + std::string(wire::version);
  const auto tables = [&](const std::string& head) {
    return game.http("POST /Server.aspx HTTP/1.1\r\nConnection: close\r\n" + head +
                     "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body);
  };
  const std::string plain = tables(""), packed = tables("Accept-Encoding: deflate, gzip\r\n");
  EXPECT_TRUE(plain.starts_with("5,True|"));
  EXPECT_TRUE(packed.starts_with("\x1f\x8b"));
  EXPECT_LT(packed.size(), plain.size() / 2);
}

TEST_F(Server, LimitsTheRateOfRequests) {
  int players = 0;
  const auto post = [&](const std::string& question) {
    const std::string body = question + "&version=" + wire::version;
    const std::string head =
        "POST /Server.aspx HTTP/1.1\r\nConnection: close\r\nX-Forwarded-For: " + std::to_string(players) +
        ", 2001:db8::" + std::to_string(players) + "\r\nContent-Length: ";
    return game.http(head + std::to_string(body.size()) + "\r\n\r\n" + body);
  };
  const std::string signature = wire::writeForm({{"signature", wire::signedFor(game.server->address(), "")}});
  const auto join = [&] {
    return post("type=1&data=0&User=n" + std::to_string(++players) + "&" + signature).starts_with("1,True");
  };
  int joined = 0;
  for (int i = 0; i < 305; ++i) joined += join();
  EXPECT_EQ(joined, 300) << "must limit new accounts from one network, even with changing addresses";
  game.now += 61 * minuteMs;
  EXPECT_TRUE(join());

  game.signIn("u1");
  const std::string ask = "type=2&data=1&User=u1&authkey=" + game.key, other = "type=14&data=0";
  for (int i = 0; i < 1200; ++i) ASSERT_TRUE(post(ask).starts_with("2,True")) << i;
  EXPECT_EQ(post(ask), "Too Many Requests");
  EXPECT_TRUE(post(other).starts_with("14,True")) << "other players at this address must not be affected";
  game.now += 61'000;
  game.cpuTime = [used = int64_t()]() mutable { return used += 200'000; };  // 0.2 seconds of work for each answer
  for (int i = 0; i < 10; ++i) EXPECT_TRUE(post(ask).starts_with("2,True"));
  EXPECT_EQ(post(ask), "Too Many Requests") << "must limit the working time for each player, too";
  EXPECT_TRUE(post(other).starts_with("14,True"));
  game.now += 61'000;
  EXPECT_TRUE(post(ask).starts_with("2,True"));
}

TEST_F(Server, ServesOnlyPatchFiles) {
  std::filesystem::create_directories(game.content / "patch/patchlist");
  std::ofstream(game.content / "patch/patchlist/resourceversion.kvo") << "7,0";
  const struct {
    const char* path;
    const char* body;
  } cases[] = {{"/patch/patchlist/resourceversion.kvo", "7,0"},
               {"/patch/../data/accounts.db", "Not Found"},
               {"/patch/%2e%2e/data/accounts.db", "Not Found"},
               {"/patch//etc/passwd", "Not Found"},
               {"/patch/patchlist", "Not Found"},
               {"/data/accounts.db", "Not Found"}};
  for (const auto& c : cases)
    EXPECT_EQ(game.http("GET " + std::string(c.path) + " HTTP/1.1\r\nConnection: close\r\n\r\n"), c.body) << c.path;
}

TEST_F(Server, IsIdleOnlyAfterAllAnswersAreSent) {
  game.signIn("u1");
  Socket socket(game.server->address(), 9902);
  const std::string ping = wire::commandFrame({.user = "u1", .text = "55,", .authKey = game.key});
  for (int i = 0; i < 200; ++i) {
    socket.send(ping);
    while (!game.server->idle()) {
    }
    EXPECT_EQ(socket.receive().size(), 45u);
  }
}
