#include <gmock/gmock.h>
#include <unistd.h>

#include <regex>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/data/config/CardTables.h"
#include "game/data/config/CfgManager.h"
#include "game/data/config/GameConfig.h"
#include "game/framework/base/Session.h"
#include "game/framework/base/Tools.h"
#include "tools/pack/Report.h"
#include "tools/pack/Store.h"
#include "tools/pack/Tables.h"

namespace duskvale::pack {
namespace {

namespace fs = std::filesystem;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

const fs::path content = fs::path(__FILE__).parent_path() / "../../../content";

// Those of the packed content.
const NamesByKind& Names() {
    static const NamesByKind all = [] {
        NamesByKind names;
        for (const auto& bundle : fs::directory_iterator("content/bundles")) {
            const auto index = engine::Json::parse(ReadFile(bundle.path() / "index.json").value());
            const auto add = [&](const char* kind, const engine::Json& part) {
                for (const auto& [name, value] : part.items()) names[kind].insert(name);
            };
            if (index.contains("sprites")) add("sprite", index["sprites"]["items"]);
            if (index.contains("templates")) add("template", index["templates"]);
            if (index.contains("sounds")) add("sound", index["sounds"]);
        }
        return names;
    }();
    return all;
}

// The game's own tables must load without a complaint, down to every board of every level.
TEST(Tables, OfTheGameAreWhole) {
    Report report;
    const engine::Json tables = ReadTables(content, Names(), report);
    ASSERT_THAT(report.errors(), IsEmpty());

    std::vector<std::string> errors;
    engine::Log::SetReceiver([&](engine::LogKind kind, const std::string& text, const std::string&) {
        if (kind == engine::LogKind::Error) errors.push_back(text);
    });
    Session::EndGame();
    GameConfig::ParseCfg(Tools::EncodeStringData(tables, true));
    for (const ChapterInfoCfg* chapter : ChapterCfgManager::AllChapter()) {
        for (const ChapterNodeVo& node : chapter->nodes) {
            EXPECT_EQ(node.lvArray.size(), 3u);
            for (const auto& levels : node.lvArray) {
                for (const auto& level : levels) {
                    const LvConfigVo board = level->GetLvConfig();
                    EXPECT_FALSE(board.monsterNodes.empty() || board.cardNodes.empty());
                    EXPECT_EQ(level->isBossLv, level == levels.back());
                    EXPECT_NE(level->GetStoreCfg(), nullptr);
                }
            }
        }
    }
    for (const auto& [id, monster] : CardTables::AllMonsters()) EXPECT_GT(monster.GetInitVal(1), 0) << id;
    EXPECT_THAT(errors, IsEmpty());
    Session::EndGame();
    engine::Log::SetReceiver(nullptr);
}

class BrokenTablesTest : public testing::Test {
  protected:
    BrokenTablesTest() {
        fs::create_directories(folder);
        fs::create_directory_symlink(fs::canonical(content / "../game"), home / "game");  // the packer looks there
        fs::copy(content / "tables", folder / "tables", fs::copy_options::recursive);
        fs::copy(content / "texts", folder / "texts", fs::copy_options::recursive);
        fs::copy(content / "server.json", folder / "server.json");
        fs::copy(content / "art", folder / "art");
    }
    ~BrokenTablesTest() override { fs::remove_all(home); }

    // What is reported of the table, or of another file, once the table is replaced.
    std::vector<std::string> Errors(const std::string& table, const std::string& text, std::string of = {}) {
        if (of.empty()) of = table + ".json";
        const fs::path file = folder / "tables" / (table + ".json");
        const std::string good = ReadFile(file).value();
        WriteFile(file, text);
        Report report;
        ReadTables(folder, Names(), report);
        WriteFile(file, good);
        std::vector<std::string> errors;
        for (const std::string& error : report.errors()) {
            const auto name = error.find(of + ":");
            // Of course others miss what the text leaves out.
            if (name != std::string::npos && error.find("other tables miss") == std::string::npos)
                errors.push_back(error.substr(name + of.size() + 1));
        }
        return errors;
    }

    // The same after one slip in the text of the shipped table.
    std::vector<std::string> ErrorsAfter(const std::string& table, const std::string& good, const std::string& bad) {
        std::string text = ReadFile(folder / "tables" / (table + ".json")).value();
        const std::size_t place = text.find(good);
        if (place == std::string::npos) return {table + " has no longer " + good};
        text.replace(place, good.size(), bad);
        return Errors(table, text, fs::path(table + ".json").filename());
    }

    const fs::path home = fs::temp_directory_path() / ("tables-test-" + std::to_string(getpid()));
    const fs::path folder = home / "content";
};

TEST_F(BrokenTablesTest, AreReportedWithTheirLine) {
    EXPECT_THAT(Errors("chapterCfg", R"([{"chapterId": 1, "nodes": [{"lvArray": [[
        {"mapCardCfg": 10101},
        {"mapCardCfg": 10101, "unlockCards": [{"cardId": 4711}]},
        {"mapCardCfg": 5}]]}]}])"),
                ElementsAre("3: cardId: there is no card 4711", "4: mapCardCfg: there is no mapCardCfg 5"));
    EXPECT_THAT(Errors("plan", "[\n{\"id\": 1, \"planType\": 1, \"nodes\": []},\n{\"id\": 1, \"planTyp\": 1}]"),
                ElementsAre("2: nodes needs a \"score\" above 0", "3: id 1 stands here twice",
                            "3: nodes needs a \"score\" above 0", "3: there is no column \"planTyp\""));
    EXPECT_THAT(Errors("mapStoreCfg", "[\n{\"id\": \"one\"}]"), ElementsAre(HasSubstr("2: id")));
    EXPECT_THAT(Errors("mallLv", "[\n{\"lv\": 1,}]"), ElementsAre(HasSubstr("2: ")));
    EXPECT_THAT(Errors("shouji", R"([{"id": 1, "type": 1, "reward": {"type": 1, "id": 10, "num": 5}}])"),
                ElementsAre("1: goods 10 are of type 3"));
    EXPECT_THAT(Errors("lottery", "[{\"id\": 1,\n\"tiers\": [{\"weight\": 1,\n\"prizes\": []}]}]"),
                ElementsAre("2: a lottery has 5 tiers", "3: a tier needs prizes"));
}

TEST_F(BrokenTablesTest, ReportWrongAttributes) {
    const auto card = [](const std::string& attributes) {
        return "[{\"id\": 1,\n\"lvConfig\": {\n" + attributes + "}}]";
    };
    EXPECT_THAT(Errors("card", card(R"("tags": [[{"tagId": "HuiFoo"}]])")),
                ElementsAre("3: tagId: there is no tag HuiFoo"));
    EXPECT_THAT(Errors("card", card(R"("tags": [[{"tagId": "HuiFu", "turns": 3}]])")),
                ElementsAre("3: there is no column \"turns\""));
    EXPECT_THAT(Errors("card", card(R"("val": 3)")), ElementsAre(HasSubstr("3: \"val\" needs a list")));
}

TEST_F(BrokenTablesTest, ReportNumbersOutOfRange) {
    EXPECT_THAT(Errors("cardUpgrade", "{\n\"1\": [{\"2\": 5}],\n\"4\": [{\"2\": -700}]}"),
                ElementsAre("3: 2: -700 is out of range"));
    EXPECT_THAT(Errors("cardUpgrade", "{\n\"1\": [{\"2\": 5}],\n\"4\": [{\"2\": \"x\"}]}"),
                ElementsAre(HasSubstr("3: ")));
    EXPECT_THAT(Errors("cardUpgrade", "{}", "card.json"),
                Contains(HasSubstr("card 1 has no costs in cardUpgrade.json")));
    EXPECT_THAT(Errors("mallLv", "[{\"lv\": 1,\n\"exp\": 90000000000}]"),
                Contains("2: exp: 90000000000 is out of range"));
}

TEST_F(BrokenTablesTest, ReportWrongTalksAndServerRules) {
    EXPECT_THAT(Errors("../texts/alamasu1", "[\n{\"type\": 1, \"posi\": \"x\"},\n{\"tipe\": 1}]", "alamasu1.json"),
                ElementsAre(HasSubstr("2: posi"), "3: there is no column \"tipe\""));
    EXPECT_THAT(Errors("../server", "{\n\"run\": {}\n\"zones\": []}", "server.json"), ElementsAre(HasSubstr("3: ")));
    EXPECT_THAT(ErrorsAfter("../server", "hunHuoInterval", "hunHuoIntervall"),
                ElementsAre(HasSubstr("there is no column \"hunHuoIntervall\"")));
    EXPECT_THAT(ErrorsAfter("../server", "\"79\": 5", "\"7979\": 5"), ElementsAre(HasSubstr("there is no goods 7979")));
    EXPECT_THAT(ErrorsAfter("../server", "\"staminaMax\": ", "\"staminaMax\": -"),
                testing::IsSupersetOf({HasSubstr("staminaMax: -100 is no whole number"), HasSubstr("out of range")}));
    EXPECT_THAT(ErrorsAfter("../server", "\"turnSeconds\": 30", "\"turnSeconds\": 2"),
                ElementsAre(HasSubstr("matches: turnSeconds: 2 is no whole number from 5 to 3600")));
}

// Each slip is good JSON in a column that exists, and would be found by a player.
TEST_F(BrokenTablesTest, ReportWhatNobodyCouldPlayWith) {
    constexpr const char* noNum = "a reward needs a \"num\" above 0";
    const struct {
        const char *table, *good, *bad, *error;
    } slips[] = {
        {"mallConfig", "\"promotion\": -1", "\"promotion\": 0", "the offer costs nothing"},
        {"mallConfig", "\"items\": [{\"type\": 1, \"id\": 15, \"num\": 320}]", "\"items\": []",
         "an offer needs \"items\""},
        {"mallConfig", "随机卡牌碎片×30", "随机卡牌碎片×3", "the title says 3, and it gives 30"},
        {"mallConfig", "\"id\": 15, \"num\": 320", "\"id\": 15", noNum},
        {"taskConfig", "\"type\": 3, \"id\": 80, \"num\": 150", "\"id\": 80, \"num\": 150",
         "a reward needs a \"type\""},
        {"../server", "\"ids\": [12, 13, 14, 16], \"num\": 30", "\"ids\": [12, 13, 14, 16]", noNum},
        {"../server", "\"id\": 12, \"num\": 20", "\"id\": 12", noNum},
        {"chapterCfg", "\"isBossLv\": 1, \"autoPass\": 1, \"mapCardCfg\": 10103",
         "\"isBossLv\": 1, \"autoPass\": 1, \"mapCardCfg\": 10101", "the board 10101 has no boss"},
        {"chapterCfg", "\"cost\": 5", "\"cost\": 500", "nobody has more stamina than 100"},
        {"../server", "\"dustBack\": [10, ", "\"dustBack\": [", "dustBack needs a number for each of the 5 qualities"},
        {"../server", "\"1\": [{\"type\": 3, \"ids\": [12, 13, 14, 16]", "\"1\": [{\"type\": 10000, \"id\": 1",
         "a reward group can't hold another"},
        {"../server", "\"1\": [{\"type\": 3, \"ids\": [12, 13, 14, 16], \"num\": 30}]", "\"1\": []",
         "nothing can be drawn from the reward group 1"},
        {"../server", "\"ids\": [12, 13, 14, 16]", "\"ids\": [12, 13, 14, 1616]", "there is no goods 1616"},
        {"../server", "\"cardId\": [1, 4", "\"cardId\": [1, 5", "a newcomer does not own the card 5"},
        {"monster", "\"className\": \"", "\"className\": \"X", "no code knows \"X"},
        {"monster", "\"turnAdd\"", "\"turnadd\"", "no code knows \"turnadd\""},
        {"tag", "\"icon_cizhui_liuxue\"", "\"icon_liuxue\"", "res: there is no sprite icon_liuxue"},
        {"chapterCfg", "\"environmentChapter2\"", "\"environment2\"", "fg: there is no template environment2"},
        {"chapterCfg", "\"bg_level_c_2\"", "\"bg_level_c2\"", "bgm: there is no sound bg_level_c2"},
        {"card", "\"particleSnowFly\"", "\"particleSnow\"", "name: there is no template particleSnow"},
        {"card", "\"soundName\": \"heal\"", "\"soundName\": \"heel\"", "soundName: there is no sound effect_heel"},
        {"monster", "\"effectSound\": [\"roar\"]", "\"effectSound\": [\"raor\"]", "there is no sound effect_raor"},
        {"guide", "\"evt\": \"OpenLobby\"", "\"evt\": \"OpenLoby\"", "no code knows \"OpenLoby\""},
    };
    for (const auto& [table, good, bad, error] : slips)
        EXPECT_THAT(ErrorsAfter(table, good, bad), ElementsAre(HasSubstr(error))) << bad;
    EXPECT_THAT(ErrorsAfter("mallConfig", "\"id\": 79, \"num\": 5}",
                            "\"id\": 79, \"num\": 5}, {\"type\": 1, \"id\": 15, \"num\": 9}"),
                IsEmpty())
        << "what a bundle's title counts is not what it holds of each";
    EXPECT_THAT(Errors("mallConfig", "{}"), ElementsAre("1: this table is a list of rows: [...]"));
    std::string board = ReadFile(folder / "tables/mapCardCfg.json").value();
    board = std::regex_replace(board, std::regex("\"score\": [0-9]+"), "\"score\": 0");
    EXPECT_THAT(Errors("mapCardCfg", board), Contains(HasSubstr("2: randomPlans needs a \"score\" above 0")));
}

TEST_F(BrokenTablesTest, ReportTextsThatAreMissingOrThereTwice) {
    const auto missing = ElementsAre(HasSubstr("bye.bye has no text in en_us"), HasSubstr("no text in zh_cn"));
    EXPECT_THAT(ErrorsAfter("monster", "monster.ember.bye", "bye.bye"), missing);
    EXPECT_THAT(ErrorsAfter("../texts/alamasu1", "talk.alamasu.1.1", "bye.bye"), missing);
    const fs::path file = folder / "texts/en_us.txt";
    WriteFile(file, "card.hubi:Bracer\n" + ReadFile(file).value());
    Report report;
    ReadTables(folder, Names(), report);
    EXPECT_THAT(report.errors(), ElementsAre(HasSubstr("en_us.txt:2: card.hubi stands here twice")));
}

TEST_F(BrokenTablesTest, NameTheRowThatManyMiss) {
    WriteFile(folder / "tables/tag.json", "[]");
    Report report;
    ReadTables(folder, Names(), report);
    EXPECT_THAT(report.errors(), Contains(testing::ContainsRegex("tag.json:1: other tables miss the rows.* HuiFu")));
}

TEST_F(BrokenTablesTest, MissWhatTheGameNames) {
    EXPECT_THAT(Errors("monster", "[]", "MonsterIds.h"), Contains("1: ApeKing: monster 35 has no row"));
    EXPECT_THAT(Errors("fuwen", "[]", "RuneIds.h"), Contains("1: Greed: fuwen 1 has no row"));
    EXPECT_THAT(Errors("fuwen", "[{\"id\": 1},\n{\"id\": 9}]"), Contains("2: rune 9 is not in RuneIds.h"));
    EXPECT_THAT(Errors("jiyi", R"([{"id": 36}])", "FragmentIds.h"), ElementsAre("1: FromFurnace: jiyi 51 has no row"));
}

TEST_F(BrokenTablesTest, LeaveCardsAndMonstersForNobodyToMeet) {
    const auto unmet = Errors("mapCardCfg", "[]", "monster.json");
    EXPECT_THAT(unmet, Contains(HasSubstr("monster 83 is met nowhere")));
    EXPECT_THAT(unmet, Not(Contains(HasSubstr("monster 31 ")))) << "a challenge deals it";
    EXPECT_THAT(unmet, Not(Contains(HasSubstr("monster 64 ")))) << "the queen makes it";
    EXPECT_THAT(Errors("mapStoreCfg", R"([{"id": 1, "nodes": [{"dataType": 1, "dataId": 55}]}])", "card.json"),
                Contains(HasSubstr("card 55 is dealt, and needs no exception")));
}

}  // namespace
}  // namespace duskvale::pack
