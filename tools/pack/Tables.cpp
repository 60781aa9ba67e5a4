#include "tools/pack/Tables.h"

#include <set>
#include <string>

#include "game/data/ServerRules.h"
#include "game/data/config/CardTables.h"
#include "game/data/config/CfgManager.h"
#include "game/data/config/Cfgm.h"
#include "game/data/config/CollectionCfgManager.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/config/GuideVo.h"
#include "game/data/config/JiYiCfgManager.h"
#include "game/protocol/LotteryCfg.h"
#include "game/protocol/records/RankRecords.h"
#include "tools/pack/CodeNames.h"
#include "tools/pack/Playable.h"
#include "tools/pack/References.h"
#include "tools/pack/WrittenTables.h"

namespace duskvale::pack {
namespace {

namespace fs = std::filesystem;
using engine::Json;

class Reader : public WrittenTables {
  public:
    Reader(const fs::path& content, const NamesByKind& names, Report& report)
        : WrittenTables{content, report, {}, names} {}

    Json served = Json::object();
    bool isBroken = false;

    void Read() {
        Rows<CardVo>("card", "id", {"lvConfig", "typeCfg", "_initTags"});
        Rows<MonsterVo>("monster", "id", {"attrConfig"});
        Rows<MonsterGroupVo>("monsterGroup", "id", {"natureConfig"});
        Rows<RoleVo>("role", "id", {"attrJson"});
        Rows<TagVo>("tag", "tagId");
        Rows<ChapterInfoCfg>("chapterCfg", "chapterId");
        Rows<RandomPlanCfg>("plan", "id");
        Rows<MapCardCfg>("mapCardCfg", "id");
        Rows<MapStoreCfg>("mapStoreCfg", "id");
        Rows<AchieveCfg>("achieve", "id");
        Rows<RewardGroupCfg>("rewardGroup", "id");
        Rows<RuneCfg>("fuwen", "id");
        Rows<MallGoodVo>("mallConfig", "id");
        Rows<LotteryCfg>("lottery", "id");
        Rows<AdventureVo>("adventure", "id");
        Rows<MallLvCfg>("mallLv", "lv");
        Rows<NameCfg>("names", "id");
        Rows<DailyChallengeCfg>("challengeCfg", "id");
        Rows<PvpLevelConfig>("pvpCfg", "lv");
        Rows<RivalVo>("rivals", "id");
        Rows<EndlessBuffCfg>("cfgEndlessBuff", "buffType");
        Rows<GoodsCfg>("goods", "id");
        Rows<CollectionCfg>("shouji", "id");
        Rows<JiYiPartCfg>("jiyi", "id");
        Rows<GuideCfg>("guide", "id", {"content"});
        Rows<CfgHost>("host", nullptr);
        Whole<std::map<std::string, std::vector<TaskItemVo>>>("taskConfig");
        Whole<std::map<int, PvpMapConfig>>("cfgPvpMap");
        Whole<SupplyCfgVo>("supplyCfg");
        Whole<std::map<std::string, std::string>>("noticeCfg");
        for (const char* costs : {"roleUpgrade", "cardUpgrade", "fuWenUpgrade"}) {
            Whole<std::map<int, std::vector<std::map<int, int>>>>(costs);
        }
        CheckServerRules();
        for (const auto& entry : fs::directory_iterator(content / "texts"))
            if (entry.path().extension() == ".json") CheckTalk("../texts/" + entry.path().stem().string());
    }

  private:
    const Json& Load(const std::string& table) {
        const SourceFile file = SourceFile::Read(File(table), report);
        try {
            // On the same line, so that the lines stay right.
            sources[table] = engine::ParseTemplate("{\"table\":" + file.text + "}", table)["table"];
        } catch (const std::invalid_argument& error) {
            const std::string text = error.what();
            const auto colon = text.find(':');
            report.Error(file.path, std::atoi(text.c_str() + colon + 1), text.substr(text.find(": ") + 2));
            isBroken = true;
        }
        CheckRanges(table, sources[table]);
        return sources[table];
    }

    template <class Record>
    void Rows(const std::string& table, const char* id, const std::set<std::string>& texts = {}) {
        Json& rows = served[table] = Json::array();
        Load(table);
        if (table == "chapterCfg") NumberChapters(sources[table]);
        if (sources[table].is_object()) Error(table, sources[table], "", "this table is a list of rows: [...]");
        if (!sources[table].is_array()) return;
        for (const Json& source : sources[table]) {
            Json row = WithoutPlaces(source);
            for (const std::string& column : texts) {
                const auto found = row.find(column);
                if (found != row.end() && !found->is_string()) *found = found->dump();
            }
            Check<Record>(table, source, row);
            if (id && !ids[table].insert(Key(row.value(id, Json()))).second) {
                Error(table, source, id, std::string(id) + " " + Key(row.value(id, Json())) + " stands here twice");
            }
            rows.push_back(std::move(row));
        }
    }

    template <class Table>
    void Whole(const std::string& table) {
        const Json& source = Load(table);
        served[table] = WithoutPlaces(source);
        CheckWhole<Table>(table, source, served[table]);
        for (const auto& [id, value] : served[table].items()) ids[table].insert(id);
    }

    template <class Table>
    void CheckWhole(const std::string& table, const Json& source, const Json& json) {
        if constexpr (requires { typename Table::mapped_type; }) {
            // One by one, so that the line is that of the entry.
            if (source.is_object()) {
                for (const auto& [id, entry] : json.items())
                    Check<Table>(table, {{id, source[id]}, {engine::linesKey, {{id, engine::PlaceOf(source, id)}}}},
                                 {{id, entry}});
                return;
            }
        }
        Check<Table>(table, source, json);
    }

    // Whatever the column, some numbers are slips of the pen: a price below 0 would pay the player.
    void CheckRanges(const std::string& table, const Json& json) {
        constexpr double most = 1000000;
        // Guides point at things by numbers of up to eight digits.
        static const std::set<std::string> areTargets = {"guide.focus", "guide.next", "guide.posi"};
        // Where -1 stands for none or for all, and what may take away.
        static const std::set<std::string> mayBeNegative = {
            "card.val",           "card.addVal", "card.subType",  "card.count", "card.mainType",
            "challengeCfg.score", "talk.time",   "guide.chapter", "guide.time", "mallConfig.promotion"};
        const std::string kind = table.starts_with("../texts/") ? "talk" : table;
        EachObject(json, [&](const Json& object) {
            for (const auto& [name, value] : object.items()) {
                if (name == engine::linesKey) continue;
                const double least = mayBeNegative.contains(kind + "." + name) ? -most : 0;
                const double highest = areTargets.contains(kind + "." + name) ? most * 100 : most;
                EachNumber(value, [&, &name = name](const Json& number) {
                    if (number < least || number > highest)
                        Error(table, object, name, name + ": " + number.dump() + " is out of range");
                });
            }
        });
    }
    // Those of a member itself, not those of the objects in it.
    template <class Visit>
    static void EachNumber(const Json& value, const Visit& visit) {
        if (value.is_number()) visit(value);
        if (value.is_array())
            for (const Json& item : value) EachNumber(item, visit);
    }

    // What somebody says, step by step.
    void CheckTalk(const std::string& file) {
        const Json& steps = Load(file);
        if (!steps.is_array()) return Error(file, steps, "", "a talk is a list of steps");
        for (const Json& step : steps) Check<GuideVo>(file, step, WithoutPlaces(step));
    }

    // They stay a file of the server, which has a usual value for all but these.
    void CheckServerRules() {
        const std::string file = "../server";
        const Json& rules = Load(file);
        if (isBroken) return;
        for (const char* part : {"zones", "newPlayer"})
            if (In(rules, part).is_null()) Error(file, rules, "", std::string("\"") + part + "\" is missing");
        Check<ServerRules>(file, rules, WithoutPlaces(rules));
    }

    static void NumberChapters(Json& chapters) {
        for (Json& chapter : chapters) {
            const Json id = chapter.value("chapterId", Json(0));
            for (std::size_t n = 0; n < chapter["nodes"].size(); ++n) {
                Json& node = chapter["nodes"][n];
                node["chapterId"] = id;
                node["no"] = n + 1;
                for (Json& difficulty : node["lvArray"]) {
                    for (std::size_t l = 0; l < difficulty.size(); ++l) {
                        difficulty[l]["chapterId"] = id;
                        difficulty[l]["chapterNodeId"] = n + 1;
                        difficulty[l]["lv"] = l + 1;
                    }
                }
            }
            for (std::size_t f = 0; f < chapter["endless"].size(); ++f) {
                chapter["endless"][f]["chapterId"] = id;
                chapter["endless"][f]["lvNo"] = f + 1;
            }
        }
    }
};

}  // namespace

Json ReadTables(const fs::path& content, const NamesByKind& names, Report& report) {
    Reader reader(content, names, report);
    reader.Read();
    Json served = std::move(reader.served);
    // With a table that nobody can read, everything that names its rows would be reported instead.
    if (!reader.isBroken) {
        CheckPlayable(reader);
        CheckCodeNames(reader);
        CheckReferences(std::move(reader));
    }
    return served;
}

}  // namespace duskvale::pack
