#include "tools/pack/Tables.h"

#include <functional>
#include <map>
#include <set>
#include <string>

#include "engine/assets/TemplateText.h"
#include "engine/base/Json.h"
#include "game/data/config/CardTables.h"
#include "game/data/config/CfgManager.h"
#include "game/data/config/Cfgm.h"
#include "game/data/config/CollectionCfgManager.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/config/GuideVo.h"
#include "game/data/config/JiYiCfgManager.h"
#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/CardIds.h"
#include "game/data/ids/FragmentIds.h"
#include "game/data/ids/MonsterIds.h"
#include "game/protocol/LotteryCfg.h"
#include "game/protocol/records/DuskvaleGameConfig.h"
#include "game/protocol/records/RankRecords.h"
#include "tools/pack/Dealt.h"
#include "tools/pack/NamedIds.h"
#include "tools/pack/Report.h"

namespace duskvale::pack {
namespace {

namespace fs = std::filesystem;
using engine::Json;

Json WithoutPlaces(const Json& json) {
    if (json.is_array()) {
        Json list = Json::array();
        for (const Json& item : json) list.push_back(WithoutPlaces(item));
        return list;
    }
    if (!json.is_object()) return json;
    Json object = Json::object();
    for (const auto& [name, member] : json.items()) {
        if (name != engine::linesKey) object[name] = WithoutPlaces(member);
    }
    return object;
}

template <class Visit>
void EachObject(const Json& json, const Visit& visit) {
    if (json.is_object()) visit(json);
    if (!json.is_structured()) return;
    for (const auto& [name, member] : json.items()) {
        if (name != engine::linesKey) EachObject(member, visit);
    }
}

// Calls `visit` with the value, or with each value of a list.
template <class Visit>
void EachValue(const Json& value, const Visit& visit) {
    if (value.is_array()) {
        for (const Json& item : value) EachValue(item, visit);
    } else {
        visit(value);
    }
}

std::string Key(const Json& id) {
    return id.is_string() ? id.get<std::string>() : id.dump();
}

// The member, or null.
const Json& In(const Json& object, const char* member) {
    static const Json none;
    if (!object.is_object()) return none;
    const auto found = object.find(member);
    return found == object.end() ? none : *found;
}

int NumberIn(const Json& object, const char* member) {
    const Json& value = In(object, member);
    return value.is_number_integer() ? value.get<int>() : 0;
}

class Tables {
  public:
    Tables(const fs::path& content, Report& report) : content(content), report(report) {}

    Json Read() {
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
        // With a table that nobody can read, everything that names its rows would be reported instead.
        if (!isBroken) CheckReferences();
        return std::move(served);
    }

  private:
    // Reports at the line where the member was written.
    void Error(const std::string& table, const Json& object, const std::string& member, const std::string& what) {
        std::string place = engine::PlaceOf(object, member);
        if (place.empty()) place = FirstPlace(object);
        const auto colon = place.rfind(':');
        report.Error(File(table), colon == std::string::npos ? 1 : std::stoi(place.substr(colon + 1)), what);
    }

    static std::string FirstPlace(const Json& json) {
        if (!json.is_structured()) return "";
        if (const auto lines = json.find(engine::linesKey); json.is_object() && lines != json.end())
            return lines->front();
        for (const Json& member : json)
            if (std::string place = FirstPlace(member); !place.empty()) return place;
        return "";
    }

    // Other files of the content are named by their place beside the tables.
    fs::path File(const std::string& table) const {
        return (content / "tables" / (table + ".json")).lexically_normal();
    }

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

    // Whether the game can read it, and reads all of it.
    template <class Record>
    void Check(const std::string& table, const Json& source, const Json& json) {
        try {
            const Record record = engine::FromJson<Record>(json);
            CheckColumns(table, source, engine::ToJson(record));
        } catch (const std::exception& error) {
            const std::string what = error.what();
            Error(table, source, what.substr(0, what.find_first_of(":. ")), what);
        }
    }

    // The written record has every column there is, so that whatever else the source holds is a slip of the pen.
    void CheckColumns(const std::string& table, const Json& source, const Json& written) {
        if (source.is_array() && written.is_array()) {
            for (std::size_t i = 0; i < source.size() && i < written.size(); ++i) {
                CheckColumns(table, source[i], written[i]);
            }
        }
        if (!source.is_object() || !written.is_object()) return;
        for (const auto& [name, member] : source.items()) {
            if (name == engine::linesKey || member.is_null()) continue;
            const auto found = written.find(name);
            if (found == written.end()) {
                Error(table, source, name, "there is no column \"" + name + "\"");
            } else {
                CheckColumns(table, member, *found);
            }
        }
    }

    // What somebody says, step by step.
    void CheckTalk(const std::string& file) {
        const Json& steps = Load(file);
        if (!steps.is_array()) return Error(file, steps, "", "a talk is a list of steps");
        for (const Json& step : steps) Check<GuideVo>(file, step, WithoutPlaces(step));
    }

    // They stay a file of the server, which reads as absent whatever is not there or of the wrong kind.
    void CheckServerRules() {
        const std::string file = "../server";
        const Json& rules = Load(file);
        if (isBroken) return;
        for (const char* part : {"staminaMax", "settings", "zones", "newPlayer", "run"})
            if (In(rules, part).is_null()) Error(file, rules, "", std::string("\"") + part + "\" is missing");
        const Json& run = In(rules, "run");
        for (const auto& [name, value] : run.items())
            if (name != engine::linesKey && !value.is_number()) Error(file, run, name, name + " needs a number");
        if (!In(rules, "staminaMax").is_number()) Error(file, rules, "staminaMax", "staminaMax needs a number");
        const Json& settings = In(rules, "settings");
        Check<DuskvaleGameConfig>(file, settings, WithoutPlaces(settings));
        for (const char* offer : {"hunhuoMallId", "zh1MallId", "zh5MallId"})
            NeedUnlessZero(file, settings, offer, "mallConfig");
        NeedUnlessZero(file, settings, "mallRefreshCostGoodId", "goods");
        for (const Json& zone : In(rules, "zones")) Check<ZoneStatusVo>(file, zone, WithoutPlaces(zone));
        const Json& owned = In(rules, "newPlayer");
        for (const auto& [member, table] :
             {std::pair{"goods", "goods"}, {"cards", "card"}, {"roles", "role"}, {"chapters", "chapterCfg"}}) {
            const Json& entries = In(owned, member);
            for (const auto& [id, value] : entries.items())
                if (id != engine::linesKey && !ids[table].contains(id))
                    Error(file, entries, id, std::string("there is no ") + table + " " + id);
        }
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

    void Need(const std::string& table, const Json& object, const char* member, const std::string& target) {
        const auto found = object.find(member);
        if (found == object.end()) return;
        EachValue(*found, [&](const Json& id) {
            if (!ids[target].contains(Key(id))) {
                Error(table, object, member, std::string(member) + ": there is no " + target + " " + Key(id));
                ++missing[{target, Key(id)}];
            }
        });
    }
    // As Need, for columns in which 0 stands for none.
    void NeedUnlessZero(const std::string& table, const Json& object, const char* member, const std::string& target) {
        if (In(object, member) != 0) Need(table, object, member, target);
    }

    void CheckReferences() {
        struct Reference {
            const char* table;
            const char* member;
            const char* target;
        };
        static const Reference references[] = {
            {"chapterCfg", "mapCardCfg", "mapCardCfg"},
            {"chapterCfg", "storeCfg", "mapStoreCfg"},
            {"chapterCfg", "mapCardConfig", "mapCardCfg"},
            {"chapterCfg", "storeConfig", "mapStoreCfg"},
            {"chapterCfg", "cardId", "card"},
            {"adventure", "mapCardConfig", "mapCardCfg"},
            {"adventure", "storeConfig", "mapStoreCfg"},
            {"cfgPvpMap", "mapCardCfg", "mapCardCfg"},
            {"monster", "monsterGroup", "monsterGroup"},
            {"monster", "growId", "monster"},
            {"monster", "mId", "monster"},
            {"monster", "cardId", "card"},
            {"monster", "applyCardId", "card"},
            {"monsterGroup", "immuneTags", "tag"},
            {"card", "planId", "plan"},
            {"mallConfig", "goodId", "goods"},
            {"supplyCfg", "goodId", "mallConfig"},
            {"challengeCfg", "roleId", "role"},
            {"challengeCfg", "achieveId", "achieve"},
        };
        for (const Reference& reference : references) {
            EachObject(sources[reference.table], [&](const Json& object) {
                NeedUnlessZero(reference.table, object, reference.member, reference.target);
            });
        }
        for (const auto& [table, source] : sources) {
            EachObject(source, [&, &table = table](const Json& object) {
                if (object.contains("dataType")) CheckNode(table, object);
                if (object.contains("type") && object.contains("num") && !object.contains("comparer") &&
                    !object.contains("reward")) {
                    CheckReward(table, object);
                }
            });
        }
        for (const Json& plan : sources["plan"]) {
            for (const Json& node : In(plan, "nodes")) {
                Need("plan", node, "cardId", NumberIn(plan, "planType") == 0 ? "monster" : "card");
            }
        }
        for (const char* table : {"card", "monster", "role"}) CheckAttributes(table);
        CheckLotteries();
        CheckCosts("roleUpgrade", "role");
        CheckCosts("cardUpgrade", "card");
        CheckCosts("fuWenUpgrade", "");
        CheckNames<AchieveIds>("AchieveIds", "achieve");
        CheckNames<FragmentIds>("FragmentIds", "jiyi");
        CheckNames<MonsterIds>("MonsterIds", "monster");
        CheckNames<CardIds>("CardIds", "card");
        const Dealt dealt = Dealt::By(sources);
        CheckDealt("monster", dealt.monsters, monstersOfRules);
        CheckDealt("card", dealt.cards, cardsOfRules);
        CheckTexts();
        CheckPictures();
        // Where many miss the same row, that row is the likelier mistake.
        constexpr int many = 3;
        std::map<std::string, std::string> rows;
        for (const auto& [row, count] : missing)
            if (count >= many) rows[row.first] += " " + row.second;
        for (const auto& [table, list] : rows) report.Error(File(table), 1, "other tables miss the rows" + list);
    }

    // Nothing has rules for nobody to meet.
    void CheckDealt(const std::string& table, const std::set<int>& dealt, const std::set<int>& ofRules) {
        for (const Json& row : sources[table]) {
            const int id = NumberIn(row, "id");
            if (dealt.contains(id) == ofRules.contains(id)) {
                const char* what =
                    dealt.contains(id) ? " is dealt, and needs no exception in Dealt.h" : " is met nowhere";
                Error(table, row, "id", table + " " + std::to_string(id) + what);
            }
        }
    }

    // Every id that the game names has its row.
    template <class Ids>
    void CheckNames(const std::string& list, const std::string& table) {
        for (const auto& [id, name] : NamesOf<typename Ids::Id>()) {
            if (ids[table].contains(std::to_string(id))) continue;
            report.Error("game/data/ids/" + list + ".h", 1,
                         name + ": " + table + " " + std::to_string(id) + " has no row");
        }
    }

    void CheckNode(const std::string& table, const Json& node) {
        static const std::map<int, const char*> targets = {{0, "monster"}, {1, "card"}, {MapCardCfg::PlanType, "plan"}};
        const auto target = targets.find(NumberIn(node, "dataType"));
        if (target != targets.end() && NumberIn(node, "dataId") != -1) Need(table, node, "dataId", target->second);
    }

    void CheckReward(const std::string& table, const Json& reward) {
        const auto type = static_cast<RewardType>(NumberIn(reward, "type"));
        switch (type) {
            case RewardType::MemoryFragment:
                return Need(table, reward, "id", "jiyi");
            case RewardType::MonsterSoul:
                return Need(table, reward, "id", "monster");
            case RewardType::Rune:
                return Need(table, reward, "id", "fuwen");
            case RewardType::Group:
                return Need(table, reward, "id", "rewardGroup");
            case RewardType::Role:
                return Need(table, reward, "id", "role");
            case RewardType::UserAttr:
                return;
            default:
                break;
        }
        Need(table, reward, "id", "goods");
        for (const Json& goods : sources["goods"]) {
            if (In(goods, "id") == In(reward, "id") && In(goods, "goodsType") != In(reward, "type")) {
                Error(table, reward, "type",
                      "goods " + Key(In(reward, "id")) + " are of type " + Key(In(goods, "goodsType")));
            }
        }
    }

    // Attributes are lists of one value per level. Their records are told apart by the member that only they have.
    void CheckAttributes(const std::string& table) {
        static const std::map<std::string, const char*> columns = {
            {"card", "lvConfig"}, {"monster", "attrConfig"}, {"role", "attrJson"}};
        for (const Json& row : sources[table]) {
            const auto attributes = row.find(columns.at(table));
            if (attributes == row.end()) continue;
            for (const auto& [name, values] : attributes->items()) {
                if (name != engine::linesKey && !values.is_array()) {
                    Error(table, *attributes, name, "\"" + name + "\" needs a list of one value per level");
                }
            }
            for (const Json& values : *attributes) {
                if (values.is_array()) EachObject(values, [&](const Json& object) { CheckSetting(table, object); });
            }
        }
    }

    void CheckSetting(const std::string& table, const Json& setting) {
        const Json plain = WithoutPlaces(setting);
        if (setting.contains("tagId")) {
            Check<InitTagVo>(table, setting, plain);
            Need(table, setting, "tagId", "tag");
        } else if (setting.contains("soundName")) {
            Check<SoundPlayCfgVo>(table, setting, plain);
        } else if (setting.contains("changeWay")) {
            Check<ChangeTypeValCfg>(table, setting, plain);
        } else if (setting.contains("groupType")) {
            Check<CardFilterCfg>(table, setting, plain);
        } else if (setting.contains("posType")) {
            Check<PlayParticlesCfg>(table, setting, plain);
        } else if (setting.contains("mode")) {
            Check<TagSelectorCfg>(table, setting, plain);
            Need(table, setting, "tagIds", "tag");
        } else if (setting.contains("randomType")) {
            Check<CardGenCfg>(table, setting, plain);
            static const std::map<int, const char*> targets = {{1, "monster"}, {3, "card"}, {4, "plan"}};
            const auto target = targets.find(NumberIn(setting, "randomType"));
            if (target != targets.end()) Need(table, setting, "id", target->second);
        } else {
            Error(table, setting, "", "nobody knows this kind of setting: " + plain.dump());
        }
    }

    // A prize of each rarity that the help page names can be drawn.
    void CheckLotteries() {
        constexpr std::size_t rarities = 5;
        for (const Json& lottery : sources["lottery"]) {
            const Json& tiers = In(lottery, "tiers");
            if (tiers.size() != rarities) Error("lottery", lottery, "tiers", "a lottery has 5 tiers");
            for (const Json& tier : tiers) {
                if (In(tier, "prizes").empty()) Error("lottery", tier, "prizes", "a tier needs prizes");
                if (NumberIn(tier, "weight") <= 0) Error("lottery", tier, "weight", "a tier needs a weight");
            }
        }
    }

    void CheckCosts(const std::string& table, const std::string& owner) {
        for (const auto& [id, steps] : sources[table].items()) {
            if (id == engine::linesKey) continue;
            if (!owner.empty() && !ids[owner].contains(id)) {
                Error(table, sources[table], id, "there is no " + owner + " " + id);
            }
            for (const Json& step : steps) {
                for (const auto& [goods, count] : step.items()) {
                    if (goods != engine::linesKey && !ids["goods"].contains(goods)) {
                        Error(table, step, goods, "there is no goods " + goods);
                    }
                }
            }
        }
    }

    // Every name that players see has a text in every language.
    void CheckTexts() {
        for (const char* language : {"zh_cn", "en_us"}) {
            const SourceFile file = SourceFile::Read(content / "texts" / (std::string(language) + ".txt"), report);
            std::set<std::string> keys;
            for (std::size_t begin = 0; begin < file.text.size();) {
                const std::size_t end = std::min(file.text.find('\n', begin), file.text.size());
                keys.insert(file.text.substr(begin, std::min(file.text.find(':', begin), end) - begin));
                begin = end + 1;
            }
            const auto check = [&](const std::string& table, const char* member) {
                EachObject(sources[table], [&](const Json& object) {
                    if (object.contains(member) && !keys.contains(Key(object[member]))) {
                        Error(table, object, member, Key(object[member]) + " has no text in " + language);
                    }
                });
            };
            for (const char* table : {"card", "monster", "role", "tag"}) check(table, "nameKey");
            check("card", "roastNameKey");
            check("fuwen", "remark");
            check("guide", "text");
        }
    }

    void CheckPictures() {
        const Json figures = SourceFile::Read(content / "art" / "figures.json", report).Parse(report);
        for (const char* table : {"card", "monster", "role", "goods", "jiyi"}) {
            EachObject(sources[table], [&](const Json& object) {
                for (const char* member : {"res", "roastRes"}) {
                    // Floors are all frame.
                    if (!object.contains(member) || Key(object[member]).starts_with("cardbg_")) continue;
                    if (!figures.contains(Key(object[member]))) {
                        Error(table, object, member, "no figure is called \"" + Key(object[member]) + "\"");
                    }
                }
            });
        }
        for (const Json& chapter : sources["chapterCfg"]) {
            for (const Json& node : In(chapter, "nodes")) {
                const std::string boss = "gk_" + Key(In(node, "res"));
                for (const std::string& icon : {boss, boss + "_H"}) {
                    if (node.contains("res") && !figures.contains(icon)) {
                        Error("chapterCfg", node, "res", "no figure is called \"" + icon + "\"");
                    }
                }
            }
        }
    }

    const fs::path& content;
    Report& report;
    bool isBroken = false;
    std::map<std::pair<std::string, std::string>, int> missing;  // table and id, by how many name it
    std::map<std::string, Json> sources;                         // as written, with their lines
    std::map<std::string, std::set<std::string>> ids;
    Json served = Json::object();
};

}  // namespace

Json ReadTables(const fs::path& content, Report& report) {
    return Tables(content, report).Read();
}

}  // namespace duskvale::pack
