#include "game.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <fstream>

#include "engine/enum_names.h"
#include "engine/format.h"
#include "server/accounts.h"
#include "wire/columns.h"
#include "wire/game_data.h"
#include "wire/owner.h"

using namespace wire::columns;

// Writes a table. The first line of `rows` names the columns that follow; all other columns stay empty.
template <class Typed>
void writeTable(const std::filesystem::path& folder, Typed, std::string_view rows) {
  constexpr Table table = tableOf<Typed>.value_or(Table::randomtotalwarReward);
  constexpr auto& shape = wire::tableShapes[size_t(table)];
  const auto lines = split(rows, '\n');
  std::ofstream file(folder / (std::string(shape.name) + ".csv"));
  for (const auto line : lines) {
    if (line.empty()) continue;
    std::vector<std::string_view> cells(size_t(shape.columns));
    const auto names = split(lines[0], ','), given = split(line, ',');
    for (size_t i = 0; i < given.size(); ++i) {
      const auto column = enumNamed<Typed, shape.columns>(names.at(i));
      if (!column) throw std::runtime_error(std::string(shape.name) + " has no column " + std::string(names[i]));
      cells[size_t(*column)] = given[i];
    }
    file << join(cells, ',') << '\n';
  }
}

void writeTables(const std::filesystem::path& content) {
  std::filesystem::create_directories(content / "tables");
  std::filesystem::create_directories(content / "texts");
  const auto table = [&](auto column, std::string_view rows) { writeTable(content / "tables", column, rows); };
  std::string system = "id,desc,value1,value2,value3,value4,value5,value6\n";
  for (int row = 1; row <= 130; ++row)
    system += std::to_string(row) +
              (row == 1                 ? ",classes,1,3,5,7,9,7"
               : row == 107             ? ",review,100,3,,,,"
               : row == 9 || row == 19  ? ",guild,2,300,,,,"
               : row == 10              ? ",attendance,2#20,11#10,12#10,,,"
               : row == 14              ? ",co-op,50#100,10#20,1#2,1#2,,"
               : row == 29 || row == 30 ? ",entry,,50,,,,"
               : row == 54              ? ",streak,10,,,,,"
               : row == 70              ? ",ranks,100,,,,,"
               : row == 75              ? ",gold,100,,,,,"
               : row == 87              ? ",idle time,480,480,10,,,"
               : row == 88              ? ",idle gold,20000,5000,5000,,,"
               : row == 112             ? ",trophies,30,,,,,"
               : row == 118             ? ",pupils,,,7,,,"
               : row == 130             ? ",friends,50,20,,,,"
                                        : ",,,,,,,") +
              "\n";
  table(systemDataTemplate_(), system);
  std::string dice = "id,use,name_key,grade,classmax,rate,tribe\n";
  for (int kind = 1; kind <= 8; ++kind) dice += std::to_string(kind) + ",1,DICE," + (kind < 8 ? "1" : "2") + ",20,100,0\n";
  table(diceTemplate_(), dice);
  std::string goods = "goodsid,linkintdata\n";
  for (int type = 1; type <= int(wire::goodsType::PenaltyMaterial); ++type) goods += std::to_string(type) + ",\n";
  goods.insert(goods.size() - 1, std::to_string(int(wire::ST_characterdata_int::PenaltyMaterial)));
  table(GoodsInfoTemplate_(), goods);
  table(UserClassDataTemplate_(), "id,NeedNextTrophy\n1,100\n2,200\n3,300\n4,400\n5,0\n");
  table(upgradeCostTemplate_(), "id,Grade,DiceClass,UpgradeGoldCost,UpgradeDiceCost\n1,1,1,20,2\n2,1,2,50,4\n3,2,3,50,1\n");
  table(criDmg_by_upgradeTemplate_(), "id,Increase_criDmg\n1,1\n2,1\n");
  table(DailyQuestRewardTemplate_(),
        "id,MaxCount,GoldReward,CrystalReward,CardReward,dailyPoint,group,playType,needvalue\n"
        "1,1,500,0,5,20,0,1,\n2,2,300,0,3,15,1,4,\n3,200,300,0,3,10,2,15,\n4,1,500,0,3,15,3,28,5\n");
  table(dailyQusetGageRewardTemplate_(), "id,requiredPoint,requiredVIP,gold,dia,card\n1,20,0,300,0,3\n2,40,0,0,5,3\n");
  table(GuideQuest_(),
        "index,type,questtype,questvalue,rewardtype,rewardvalue,desc,needvalue\n1,1,4,1,1,500,TEXT,\n2,17,6,"
        "1,1,500,TEXT,\n");
  table(trophyReward_(),
        "id,isVip,Score,rewardtype,rewardvalue,vipRewardType,vipRewardValue,act,page,iconinfo,group\n"
        "1,1,10,4,7,2,30,1,1,Badge,0\n2,1,50,1,400,13,12,1,1,Badge,0\n");
  table(totalwarReward_(), "index,wave,rt1,rv1,rt2,rv2,rt3,rv3\n1,1,1,300,,,,\n2,3,1,700,6,1,,\n");
  table(boxTemplate_(),
        "id,isAddGrade,gold,dia,goldrate,diarate,normalValue,rareValue,uniqueValue,legendValue,normalrate,"
        "rarerate,uniquerate,"
        "fixedDice,isBigRune1,runetype1,runegrade1,runevalue1,fixedrune1,isBigRune2,runetype2,runegrade2,"
        "runevalue2,fixedrune2,"
        "isBigRune3,runetype3,runegrade3,runevalue3,fixedrune3,compose,meterial,skinnormalValue,"
        "skinrareValue,skinuniqueValue,"
        "skinlegendValue,fixedskin\n1,,300,,,,24,6,,,,,,,,0,0,1,,,,,,,,,,,,,,,,,,\n");
  table(RuneTemplate_(), "Index,Type1,Grade,rate\n1,0,0,10\n2,1,0,10\n");
  table(guildlevel_(),
        "index,needguildpoint,attendance,memberMax\n1,,50,20\n2,20,60,21\n3,100,70,22\n4,,,22\n5,,,22\n6,,,22\n");
  table(guildstore_(),
        "Index,name,name_key,pricetype,pricevalue,rewardtype,rewardvalue,MaxCount,LimitGuildLevel\n"
        "1,,,12,20,1,10,5,1\n2,,,12,1,3,10,5,3\n");
  table(guildemblem_(),
        "Index,icon,pricetype,pricevalue\n1,Emblem1,2,0\n2,Emblem2,2,0\n3,Emblem3,2,0\n4,Emblem4,2,0\n5,Emblem5,2,100\n");
  table(FriendInviteTemplate_(),
        "Index,Type,Group,Level,QuestValue,Title,Desc,RewardType,Reward_value,LimitValue\n1,1,2,1,2,,,2,50,2\n"
        "2,1,2,2,3,,,2,100,3\n3,1,4,1,1,,,1,500,1\n4,2,4,1,1,,,1,300,1\n5,2,1,1,1,,,2,200,1\n");
  table(GuildChargeTemplate_(),
        "index,dailyindex,type,needCount,title,desc,rt1,rv1,rt2,rv2,rt3,rv3,rt4,rv4,rt5,rv5\n"
        "1,0,0,1,,,1,3000,,,,,,,,\n2,1,0,3,,,2,20,,,,,,,,\n");
  table(HallofFameTemplate_(),
        "index,type,grade,need,goldReward,diaReward,rewardcount,desc\n"
        "1,4,0,100,5,5,0,\n2,4,0,350,7,7,0,\n3,4,0,100000,9,9,0,\n");
  table(EventRankingTemplate_(),
        "id,type,Title_Key,isGroup,StartDay,EndDay,RewardDay,QuestGroup\n1,1,DUELS,0,,,,1\n2,2,CO_OP,1,,,,0\n");
  table(EventRankingRewardTemplate_(),
        "id,type,StartRank,EndRank,rt1,rv1,rt2,rv2,rt3,rv3\n1,1,1,1,2,3000,13,300,,\n2,1,2,100,2,200,,,,\n");
  table(EventQuestTemplate_(),
        "id,eventtype,questtype,questvalue,needvalue,day,rewardtype,rewardvalue,LinkRankingIndex\n"
        "1,2,26,1,0,1,1,1000,0\n2,2,6,3,0,7,2,10,0\n3,3,26,1,0,1,1,500,0\n4,3,26,1,0,2,1,700,0\n5,4,5,1,0,0,2,20,1\n");
  table(PunitiveWarStage_(), "index,Stage,StartSpawnTime\n1,1,0\n2,1,25000\n3,2,25000\n");
  table(monsterGeneratorTemplate_(),
        "id,DefaultWaveTime,WaveSpawnGeneralMonsterCount,StartSpawnMonsterTime\n"
        "1,30000,0#0#0,0\n2,36000,10,1000\n3,36000,15#5#1,1000\n");
  table(monsterTemplate_(),
        "id,MonsterGroup,Spawn_Interval_Second,NextSpawnDecreaseTime,MaxNextSpawnDecreaseTime,Default_DropSP,"
        "SP_Interval_Wave,Wave_Increase_SP\n"
        "1,1,2000,50,1000,100,1,300\n2,2,1000,0,1000,100,5,20\n3,3,2000,500,1000,100,1,300\n");
  table(emoticon_(), "id,icon\n1,Hello\n");
  table(WaveBalance_(), "index,MonsterSpawnDelayTime\n1,1000\n");
  table(PunitiveWarReward_(), "index,Stage,rt1,rv1,rt2,rv2,rt3,rv3\n1,1,1,500,2,10,,\n2,2,1,650,,,,\n");
  table(RewardBoardTemplate_(),
        "Index,Level,Group,Grade,Tribe_type,Tribe_Grade,Tribe_level,Time,Reward_Type,Reward_value,Exp\n"
        "1,1,1,1,0#0,1#1,1#1,1800,1,2000,100\n2,2,1,1,0,1,1,1800,2,20,10\n");
  table(RewardBoardLvTemplate_(), "Index,Level,Need_exp,Maxgroup\n1,1,0,1\n2,2,100,1\n");
  table(CombatPowerRewardTemplate_(), "Index,CombatPower,RewardType,RewardValue\n1,0,2,30\n2,100000,6,1\n");
  std::ofstream(content / "texts/ForbidenWord.txt") << "rude\r\n";
  std::ofstream(content / "texts/StringTable_UI.tsv") << "UI_OK\t확인\tYes, of course\tはい\n";
}

Socket::Socket(const std::string& address, uint16_t port) : handle(socket(AF_INET, SOCK_STREAM, 0)) {
  sockaddr_in to{.sin_family = AF_INET, .sin_port = htons(port)};
  inet_pton(AF_INET, address.c_str(), &to.sin_addr);
  const timeval timeout{2, 0};
  setsockopt(handle, SOL_SOCKET, SO_RCVTIMEO, &timeout, sizeof timeout);
  if (connect(handle, reinterpret_cast<sockaddr*>(&to), sizeof to)) throw std::runtime_error("no server on " + address);
}
Socket::~Socket() { close(handle); }
void Socket::send(std::string_view bytes) { ::send(handle, bytes.data(), bytes.size(), MSG_NOSIGNAL); }
std::string Socket::receive() {
  std::string bytes(1 << 16, '\0');
  bytes.resize(size_t(std::max<ssize_t>(recv(handle, bytes.data(), bytes.size(), 0), 0)));
  return bytes;
}

Game::Game() : Game(std::filesystem::path()) {}

Game::Game(const std::filesystem::path& content) : content(content) {
  static int number = 0;
  folder =
      std::filesystem::temp_directory_path() / ("server_test_" + std::to_string(getpid()) + "_" + std::to_string(number++));
  if (content.empty()) {
    this->content = folder / "content";
    writeTables(this->content / "data");
  }
  restart();
}
Game::~Game() {
  server.reset();
  std::filesystem::remove_all(folder);
}

void Game::restart() {
  server.reset();
  server = std::make_unique<server::Server>(server::Options{.data = folder / "data",
                                                            .content = content,
                                                            .standInShop = standInShop,
                                                            .now = [this] { return now; },
                                                            .steady = [this] { return now; },
                                                            .cpuTime = [this] { return cpuTime(); }});
}

std::string Game::http(const std::string& request) {
  const std::string url = server->url();
  Socket socket(server->address(), uint16_t(parseInt(std::string_view(url).substr(url.rfind(":") + 1))));
  socket.send(request);
  std::string answer, more;
  while (!(more = socket.receive()).empty()) answer += more;
  return answer.substr(answer.find("\r\n\r\n") + 4);
}

std::string named(const std::string& request) {
  using wire::Totalpacket_type;
  const std::string_view name = std::string_view(request).substr(0, request.find(','));
  const auto type = enumNamed<Totalpacket_type>(name);
  return type ? toText(*type) + request.substr(name.size()) : request;
}

std::string Game::post(int type, const std::string& data) {
  const std::string signature = wire::signedFor(signInAddress.empty() ? server->address() : signInAddress, secret);
  const std::string body = wire::writeForm({{"data", named(data)},
                                            {"type", std::to_string(type)},
                                            {"User", player},
                                            {"version", wire::version},
                                            {"clientVersion", "1.0.26"},
                                            {"authkey", key},
                                            {"start", start},
                                            {"once", once},
                                            {"signature", signature}});
  const std::string text = http("POST /Server.aspx HTTP/1.1\r\nHost: game\r\nConnection: close\r\nContent-Length: " +
                                std::to_string(body.size()) + "\r\n\r\n" + body);
  return text.substr(0, text.find('\r'));  // drops the answer's number
}

wire::Answer Game::ask(const std::string& data) { return wire::readAnswer(post(13, data)); }

std::vector<std::string> Game::load() {
  const std::string text = post(1);
  const auto fields = split(text, '|');
  return {fields.begin(), fields.end()};
}

void Game::signIn(const std::string& id) {
  player = id;
  key.clear();
  start += "I";
  key = load().at(6);
}

int64_t Game::number(wire::ST_characterdata_int slot) {
  const auto fields = load();
  const auto text = split(fields.at(1), ',').at(size_t(slot));
  return text.empty() ? 0 : parseLong(text);
}
std::string Game::text(wire::ST_characterdata_string slot) {
  const auto fields = load();
  return std::string(split(fields.at(2), ',').at(size_t(slot)));
}
std::string Game::dice() { return load().at(3); }

void Game::change(const std::function<void(server::Account&)>& how) {
  server::Accounts accounts(folder / "data/accounts.db");
  server::Account account = accounts.load(player).value();
  how(account);
  accounts.save(account);
}
void Game::set(wire::ST_characterdata_int slot, int64_t value) {
  change([&](server::Account& account) { account[slot] = value; });
}

std::string record(const wire::Answer& answer, wire::BT_ type, const std::string& key) {
  for (const wire::Record& record : answer.records)
    if (record.type == int(type) && (key == "*" || record.key == key)) return record.data;
  return "none";
}
