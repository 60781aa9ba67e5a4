#include "tools/pack/References.h"

#include <algorithm>

#include "game/data/config/CardTables.h"
#include "game/data/config/CfgManager.h"
#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/CardIds.h"
#include "game/data/ids/FragmentIds.h"
#include "game/data/ids/MonsterIds.h"
#include "game/data/ids/RuneIds.h"
#include "tools/pack/Dealt.h"
#include "tools/pack/NamedIds.h"
#include "tools/pack/WrittenTables.h"

namespace duskvale::pack {
namespace {

using engine::Json;

// Calls `visit` with the value, or with each value of a list.
template <class Visit>
void EachValue(const Json& value, const Visit& visit) {
    if (value.is_array()) {
        for (const Json& item : value) EachValue(item, visit);
    } else {
        visit(value);
    }
}

class References : public WrittenTables {
  public:
    explicit References(WrittenTables&& tables) : WrittenTables(std::move(tables)) {}

    void CheckAll() {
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
            {"achieve", "res", "sprite"},
            {"cfgEndlessBuff", "res", "sprite"},
            {"challengeCfg", "banner", "sprite"},
            {"chapterCfg", "bg", "sprite"},
            {"chapterCfg", "cover", "sprite"},
            {"chapterCfg", "fg", "template"},
            {"chapterCfg", "bgm", "sound"},
            {"mallConfig", "res", "sprite"},
            {"rewardGroup", "res", "sprite"},
            {"tag", "res", "sprite"},
        };
        for (const Reference& reference : references) {
            EachObject(sources[reference.table], [&](const Json& object) {
                NeedUnlessNone(reference.table, object, reference.member, reference.target);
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
        CheckCosts("roleUpgrade", "role");
        CheckCosts("cardUpgrade", "card");
        CheckCosts("fuWenUpgrade", "");
        CheckCardsHaveCosts();
        CheckServerRules();
        CheckNames<AchieveIds>("AchieveIds", "achieve");
        CheckNames<FragmentIds>("FragmentIds", "jiyi");
        CheckNames<MonsterIds>("MonsterIds", "monster");
        CheckNames<CardIds>("CardIds", "card");
        CheckNames<RuneIds>("RuneIds", "fuwen");
        CheckRunes();
        const Dealt dealt = Dealt::By(sources);
        CheckDealt("monster", dealt.monsters, monstersOfRules);
        CheckDealt("card", dealt.cards, cardsOfRules);
        CheckTexts();
        CheckPictures();
        // Where many miss the same row, that row is the likelier mistake.
        constexpr int many = 3;
        std::map<std::string, std::string> rows;
        for (const auto& [row, count] : missing)
            if (count >= many && sources.contains(row.first)) rows[row.first] += " " + row.second;
        for (const auto& [table, list] : rows) report.Error(File(table), 1, "other tables miss the rows" + list);
    }

  private:
    void Need(const std::string& table, const Json& object, const char* member, const std::string& target) {
        const auto found = object.find(member);
        if (found == object.end()) return;
        EachValue(*found, [&](const Json& id) { Need(table, object, member, target, Key(id)); });
    }
    void Need(const std::string& table, const Json& object, const std::string& member, const std::string& target,
              const std::string& id) {
        if (ids[target].contains(id)) return;
        Error(table, object, member, member + ": there is no " + target + " " + id);
        ++missing[{target, id}];
    }
    // As Need, for columns in which 0 or an empty text stands for none.
    void NeedUnlessNone(const std::string& table, const Json& object, const char* member, const std::string& target) {
        if (const Json& id = In(object, member); id != 0 && id != "") Need(table, object, member, target);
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

    // A rune does nothing that its code does not do, and has a picture for each quality.
    void CheckRunes() {
        const auto names = NamesOf<RuneIds::Id>();
        for (const Json& rune : sources["fuwen"]) {
            const int id = NumberIn(rune, "id");
            if (!names.contains(id)) Error("fuwen", rune, "id", "rune " + std::to_string(id) + " is not in RuneIds.h");
            for (std::size_t quality = 1; rune.contains("res") && quality <= ids["fuWenUpgrade"].size(); ++quality)
                Need("fuwen", rune, "res", "sprite", Key(rune["res"]) + std::to_string(quality));
        }
    }

    void CheckNode(const std::string& table, const Json& node) {
        static const std::map<int, const char*> targets = {{0, "monster"}, {1, "card"}, {MapCardCfg::PlanType, "plan"}};
        const auto target = targets.find(NumberIn(node, "dataType"));
        if (target != targets.end() && NumberIn(node, "dataId") != -1) Need(table, node, "dataId", target->second);
    }

    // Of what kind the things are that such a reward names.
    static const char* TableOf(RewardType reward) {
        static const std::map<RewardType, const char*> tables = {{RewardType::MemoryFragment, "jiyi"},
                                                                 {RewardType::MonsterSoul, "monster"},
                                                                 {RewardType::Rune, "fuwen"},
                                                                 {RewardType::Group, "rewardGroup"},
                                                                 {RewardType::Role, "role"}};
        const auto found = tables.find(reward);
        return found == tables.end() ? "goods" : found->second;
    }

    void CheckReward(const std::string& table, const Json& reward) {
        const auto type = static_cast<RewardType>(NumberIn(reward, "type"));
        if (type == RewardType::UserAttr) return;
        const std::string target = TableOf(type);
        for (const char* member : {"id", "ids"}) Need(table, reward, member, target);
        if (type == RewardType::Rune && !ids["fuWenUpgrade"].contains(Key(In(reward, "att"))))
            Error(table, reward, "att", "att: there is no quality " + Key(In(reward, "att")));
        if (target != "goods") return;
        const auto checkType = [&](const Json& id) {
            for (const Json& goods : sources["goods"]) {
                if (In(goods, "id") == id && In(goods, "goodsType") != In(reward, "type"))
                    Error(table, reward, "type", "goods " + Key(id) + " are of type " + Key(In(goods, "goodsType")));
            }
        };
        for (const char* member : {"id", "ids"}) EachValue(In(reward, member), checkType);
    }

    void CheckServerRules() {
        const std::string file = "../server";
        const Json& rules = sources[file];
        const Json& settings = In(rules, "settings");
        for (const char* offer : {"hunhuoMallId", "zh1MallId", "zh5MallId"})
            NeedUnlessNone(file, settings, offer, "mallConfig");
        NeedUnlessNone(file, settings, "mallRefreshCostGoodId", "goods");
        const Json& owned = In(rules, "newPlayer");
        for (const auto& [member, table] :
             {std::pair{"goods", "goods"}, {"cards", "card"}, {"roles", "role"}, {"chapters", "chapterCfg"}}) {
            const Json& entries = In(owned, member);
            for (const auto& [id, value] : entries.items())
                if (id != engine::linesKey && !ids[table].contains(id))
                    Error(file, entries, id, std::string("there is no ") + table + " " + id);
        }
        EachObject(In(owned, "cardSets"), [&](const Json& deck) {
            for (const Json& card : In(deck, "cardId"))
                if (!In(owned, "cards").contains(Key(card)))
                    Error(file, deck, "cardId", "a newcomer does not own the card " + Key(card));
        });
        for (const Json& computer : In(In(rules, "matches"), "computers")) Need(file, computer, "decks", "card");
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
            EachValue(In(*attributes, "effectSound"), [&](const Json& sound) {
                if (sound.is_string()) NeedEffectSound(table, *attributes, "effectSound", sound);
            });
            EachValue(In(*attributes, "effectName"), [&](const Json& effect) {
                // This one is no template, and may have a colour.
                if (effect.is_string() && !Key(effect).starts_with("replaceInCard"))
                    Need(table, *attributes, "effectName", "template", effect);
            });
            for (const Json& values : *attributes) {
                if (values.is_array()) EachObject(values, [&](const Json& object) { CheckSetting(table, object); });
            }
        }
    }

    // Tables leave out how the names of effects begin.
    void NeedEffectSound(const std::string& table, const Json& object, const char* member, const std::string& sound) {
        Need(table, object, member, "sound", "effect_" + sound);
    }

    void CheckSetting(const std::string& table, const Json& setting) {
        const Json plain = WithoutPlaces(setting);
        if (setting.contains("tagId")) {
            Check<InitTagVo>(table, setting, plain);
            Need(table, setting, "tagId", "tag");
        } else if (setting.contains("soundName")) {
            Check<SoundPlayCfgVo>(table, setting, plain);
            NeedEffectSound(table, setting, "soundName", Key(setting["soundName"]));
        } else if (setting.contains("changeWay")) {
            Check<ChangeTypeValCfg>(table, setting, plain);
        } else if (setting.contains("groupType")) {
            Check<CardFilterCfg>(table, setting, plain);
        } else if (setting.contains("posType")) {
            Check<PlayParticlesCfg>(table, setting, plain);
            Need(table, setting, "name", "template");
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

    void CheckCardsHaveCosts() {
        for (const Json& card : sources["card"]) {
            if (NumberIn(card, "maxLv") > 1 && !sources["cardUpgrade"].contains(Key(card["id"])))
                Error("card", card, "maxLv", "card " + Key(card["id"]) + " has no costs in cardUpgrade.json");
        }
    }

    // Every name that players see has a text in every language.
    void CheckTexts() {
        for (const char* language : {"zh_cn", "en_us"}) {
            const SourceFile file = SourceFile::Read(content / "texts" / (std::string(language) + ".txt"), report);
            std::set<std::string> keys;
            for (std::size_t begin = 0; begin < file.text.size();) {
                const std::size_t end = std::min(file.text.find('\n', begin), file.text.size());
                const std::string key = file.text.substr(begin, std::min(file.text.find(':', begin), end) - begin);
                if (!key.empty() && !keys.insert(key).second)
                    report.Error(file.path, file.LineAt(begin), key + " stands here twice");
                begin = end + 1;
            }
            const auto check = [&](const std::string& table, const char* member) {
                EachObject(sources[table], [&](const Json& object) {
                    if (!object.contains(member)) return;
                    EachValue(object[member], [&](const Json& key) {
                        if (!keys.contains(Key(key)))
                            Error(table, object, member, Key(key) + " has no text in " + language);
                    });
                });
            };
            for (const char* table : {"card", "monster", "role", "tag"}) check(table, "nameKey");
            check("card", "roastNameKey");
            check("fuwen", "remark");
            check("guide", "text");
            for (const char* member : {"talk", "talkKey"}) check("monster", member);
            for (const auto& [table, source] : sources)
                if (table.starts_with("../texts/")) check(table, "text");
        }
    }

    void CheckPictures() {
        const auto read = [&](const char* file) {
            return SourceFile::Read(content / "art" / file, report).Parse(report);
        };
        const Json bosses = read("bosses.json");
        Json figures = read("figures.json");
        for (const Json& others : {read("monsters.json"), bosses}) {
            if (figures.is_object() && others.is_object()) figures.update(others);
        }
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
                if (node.contains("res") && !bosses.contains(Key(node["res"]))) {
                    Error("chapterCfg", node, "res", "no boss is called \"" + Key(node["res"]) + "\"");
                }
            }
        }
    }

    std::map<std::pair<std::string, std::string>, int> missing;  // table and id, by how many name it
};

}  // namespace

void CheckReferences(WrittenTables&& tables) {
    References(std::move(tables)).CheckAll();
}

}  // namespace duskvale::pack
