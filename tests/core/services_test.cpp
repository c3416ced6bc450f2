// Texts, resources and small helpers that features use.
#include <gtest/gtest.h>

#include <thread>

#include "core/forbidden_words.h"
#include "core/game_data_lookups.h"
#include "core/local_log.h"
#include "core/plain_content.h"
#include "core/playerinfo.h"
#include "core/resources.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/bundles.h"
#include "engine/clock.h"
#include "engine/label.h"
#include "engine/loop.h"
#include "engine/preferences.h"
#include "net/country.h"
#include "server/server.h"
#include "ui/animations.h"
#include "wire/game_data.h"
#include "wire/mastery.h"

using namespace GameDataManager;

namespace {

struct Services : testing::Test {
  std::vector<std::string> errors;
  files::Path folder = std::filesystem::temp_directory_path() / ("glimmerton-core-" + std::to_string(getpid()));

  void SetUp() override {
    logs::resetErrorOnce();
    logs::setSink([this](logs::Level level, std::string_view text) {
      if (level == logs::Level::error) errors.emplace_back(text);
    });
    files::setDataFolder(folder);
    preferences::reload();
  }
  void TearDown() override {
    ResourceLoader::UnloadResourceAll();
    Loop::reset();
    logs::setSink({});
    std::filesystem::remove_all(folder);
  }

  static void load(const std::map<Table, std::string>& rows) {
    std::string text = "5,True";
    for (size_t table = 0; table < wire::tableShapes.size(); ++table) {
      const auto found = rows.find(Table(table));
      text += "|" + (found == rows.end() ? "" : found->second);
    }
    ASSERT_TRUE(LoadGameData(text + "|1"));
  }
};

TEST_F(Services, TextsUseChosenLanguageAndFirstKey) {
  load({{Table::StringTable_UI, "TITLE_NOTICE_TITLE,x,y,z&UI_A,가[s_7][c],a\\nb[s_0],"},
        {Table::StringTable_System, "UI_A,no,no,no"}});
  EXPECT_EQ(TextManager::GetString("UI_A"), "") << "must be empty before a language is chosen";
  const Node label = create("label");
  label.add<Label>()->setKey("UI_A");
  ASSERT_TRUE(TextManager::SelectLanguage("english"));
  EXPECT_EQ(label.textOf(), "a\nb)");
  EXPECT_EQ(TextManager::GetString("TITLE_NOTICE_TITLE"), "Notice");
  ASSERT_TRUE(TextManager::SelectLanguage("korean"));
  EXPECT_EQ(label.textOf(), "가&,");
  ASSERT_TRUE(TextManager::SelectLanguage("japanese"));
  EXPECT_EQ(TextManager::GetString("UI_A"), "");
  EXPECT_TRUE(errors.empty());
  TextManager::GetString("UI_B");
  TextManager::GetString("UI_B");
  EXPECT_EQ(errors.size(), 1u);
  EXPECT_FALSE(TextManager::SelectLanguage("elvish"));
  EXPECT_EQ(TextManager::ReplaceToData("a,b|c!"), "a[c]bc[s_1]");
}

TEST_F(Services, LanguageDefaultsToCountry) {
  TextManager::InitLangauge();
  EXPECT_EQ(TextManager::languageIndex(), -1);
  preferences::set("deviceSelectedCountry", "KR");
  TextManager::InitLangauge();
  EXPECT_EQ(TextManager::languageIndex(), 0);
  preferences::set("Language", "japanese");
  TextManager::InitLangauge();
  EXPECT_EQ(TextManager::languageIndex(), 2);
}

TEST_F(Services, CountryLookupTriesNextService) {
  server::Server server({.data = folder / "accounts", .content = files::shippedFolder() / "data"});
  NetworkManager::findCountry({{"http://127.0.0.1:1/", "country"}, {server.url() + "/country", "countryCode"}});
  setenv("LANG", "ko_KR.UTF-8", 1);
  TextManager::InitLangauge();
  for (int i = 0; i < 2000 && TextManager::languageIndex() < 0; ++i) {
    http::pump();
    Loop::tick();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_EQ(preferences::getText("deviceSelectedCountry"), "KR");
  EXPECT_EQ(TextManager::languageIndex(), 0);
}

TEST_F(Services, FirstStartOfflineUsesEnglish) {
  NetworkManager::findCountry({{"http://127.0.0.1:1/", "country"}});
  TextManager::InitLangauge();
  for (int i = 0; i < 2000 && TextManager::languageIndex() < 0; ++i) {
    http::pump();
    Loop::tick();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_EQ(TextManager::GetString("TITLE_NOTICE_TITLE"), "Notice");
  EXPECT_EQ(preferences::getText("Language"), "") << "must not store a language before the player chooses one";
}

TEST_F(Services, LookupsFindRowsAndNames) {
  load({{Table::DiceTemplate, "&1,1,icon,raw,UI_A"},
        {Table::StringTable_UI, "UI_A,가,a,"},
        {Table::GuardianEnchant, "&1,4,0,,,,,,,,,,1&2,4,1,,,,,,,,,,1"},
        {Table::MasteryTemplate, "&1,a,,1,1,0,1,,,0&2,b,,1,1,0,1,,,0&3,c,,1,1,0,1,,,500&4,d,,1,1,0,1,,,900&0,"},
        {Table::MasteryPointTemplate, "&1,100&2,200&3,300"},
        {Table::trophyRewardTemplate, "&1,0,,,,,,,,,7&2,0,,,,,,,,,8&3,0,,,,,,,,,7"}});
  TextManager::SelectLanguage("english");
  EXPECT_EQ(GetDiceTemplateData(1, diceTemplate_::name), "a");
  EXPECT_EQ(GetDiceTemplateData(1, diceTemplate_::name_key), "UI_A");
  EXPECT_EQ(GetGuardianEnchanceIndex(4, 1, 1), 2);
  ASSERT_EQ(MasterFullListData().size(), 2u);
  EXPECT_EQ(MasterFullListData()[0].size(), 3u);
  EXPECT_EQ(GetMasteryNextCombatPower(200), 300);
  EXPECT_EQ(GetMasteryNextCombatPower(300), 0);
  EXPECT_EQ(wire::masteryPoints(tables(), 250, 0), 2);
  playerinfo::Data_string[playerinfo::ST_characterdata_string::SeasonData] = "0#0#0#0#0#0#7";
  EXPECT_EQ(GetUserTrophyRewardTemplate(), (std::vector{1, 3}));
}

TEST_F(Services, LoadsAssetsFromListedBundles) {
  const auto bundle = [&](const std::string& name, const std::map<std::string, std::string>& assets) {
    const files::Path made = folder / "made";
    Bundle::write(made, assets);
    const Hash hash = Hash::of(files::read(made));
    std::filesystem::create_directories(files::cacheFolder() / "bundles");
    std::string file = name;
    std::ranges::replace(file, '/', '+');
    std::filesystem::rename(made, files::cacheFolder() / "bundles" / (file + "." + hash.text()));
    return ResourceLoader::Listed{name, hash};
  };
  ResourceLoader::PreLoad({bundle("text.assetbundle", {{"ForbidenWord", "rude\r\nbad word\n"}}),
                           bundle("prefabs/dicetest.assetbundle", {{"Lamp", "<node><node name=\"Bulb\"/></node>"}}),
                           {"sound/se.assetbundle", Hash::of("never downloaded")}});
  std::string word;
  EXPECT_TRUE(Util::CheckForbidenWordWithString("a bad word", word));
  EXPECT_EQ(word, "bad word");
  EXPECT_FALSE(Util::CheckForbidenWord("good"));
  const Node lamp = instantiate("DiceTest/Lamp");
  EXPECT_EQ(lamp.name(), "Lamp(Clone)");
  EXPECT_TRUE(lamp.find("Bulb"));
  EXPECT_FALSE(ResourceLoader::Load_Sound("SE/Shot_Gun"));
}

TEST_F(Services, SmallHelpers) {
  EXPECT_EQ(Util::getdataparse("a#b", 3, '#'), "");
  EXPECT_EQ(Util::GetDataExist("a,b", 1), "b");
  EXPECT_EQ(Util::ToPrice(1000000), "1,000,000");
  const auto middle = ProcessButton::CalculateCubicBezierPoint(0.5f, {0, 0}, {8, 0}, {0, 8}, {8, 8});
  EXPECT_EQ(middle, (Vec2{4, 4}));

  Clock::setDeviceDate(0);
  files::write(folder / "Log/log.txt", std::string(2'048'001, 'x'));
  LocalLog::localLog("one");
  LocalLog::localLog("two");
  EXPECT_EQ(files::read(folder / "Log/log.txt"), "19700101 12:00:00 one\n19700101 12:00:00 two\n");
}

}  // namespace
