/*
 * Holds the shipped tables against the classes, sounds and descriptions that belong to them, so
 * that a row without code, or code without a row, fails here. Each test makes a RunWorld first and
 * then walks whole tables, so new rows are covered without a change here. Some tests also create
 * the cards, monsters or tags by their ids, and two of them start a game before they do.
 */
#include <gmock/gmock.h>

#include <fstream>
#include <regex>
#include <set>
#include <string>

#include "engine/base/Json.h"
#include "game/data/LangTools.h"
#include "game/data/config/CardTables.h"
#include "game/data/config/CfgManager.h"
#include "game/data/goods/RuneBonus.h"
#include "game/data/ids/RuneIds.h"
#include "game/rules/cards/CardClasses.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/tags/TagFactory.h"
#include "tests/rules/RunFixture.h"

namespace duskvale {
namespace {

using Names = std::set<std::string>;

// A set drops duplicates: two types of the same name count as one.
template <class Classes>
Names NamesIn(const Classes& classes) {
    Names names;
    for (const auto& type : classes) names.emplace(type.name);
    return names;
}

// Every class that the tables name exists, and every class has a row.
TEST(ShippedClassesTest, AreThoseOfTheTables) {
    const RunWorld world;
    Names cards, monsters, roles, tags;
    for (const auto& [id, row] : CardTables::AllCards()) cards.insert(row.className);
    for (const auto& [id, row] : CardTables::AllMonsters()) monsters.insert(row.className);
    for (const auto& [id, row] : CardTables::AllRoles()) roles.insert(row.className);
    for (const auto& [id, row] : CardTables::AllTags()) tags.insert(row.tagClass);

    Names cardClasses = NamesIn(GenericCardClasses());
    // A name that is in both lists stays behind in the temporary and is lost with it, which does
    // no harm to a comparison of sets.
    cardClasses.merge(NamesIn(ItemClasses()));
    // No tag has this class.
    EXPECT_TRUE(tags.insert("concealed.CarryingThingTag").second);

    // Equality checks both directions at once: a row that names an unknown class fails, and so
    // does a class that no row names.
    EXPECT_EQ(cards, cardClasses);
    EXPECT_EQ(monsters, NamesIn(MonsterClasses()));
    EXPECT_EQ(roles, NamesIn(RoleClasses()));
    EXPECT_EQ(tags, TagFactory::ClassNames());
}

TEST(ShippedClassesTest, CardsAndMonstersPlaySoundsThatThereAre) {
    const RunWorld world;
    std::string attributes;
    for (const auto& [id, row] : CardTables::AllCards()) attributes += row.lvConfig.text;
    for (const auto& [id, row] : CardTables::AllMonsters()) attributes += row.attrConfig.text;
    Names known, played;
    // The path is relative, so the test has to be started from the directory that holds content.
    const auto sounds = engine::Json::parse(std::ifstream("content/bundles/audios/index.json"))["sounds"];
    for (const auto& [name, file] : sounds.items()) known.insert(name);
    // Searches the raw text, at whatever depth the key stands, and captures only the name:
    // "soundName": "hit" asks for effect_hit in the index.
    const std::regex sound(R"re("soundName" *: *"(\w+)")re");
    for (std::sregex_iterator found(attributes.begin(), attributes.end(), sound), end; found != end; ++found) {
        played.insert("effect_" + (*found)[1].str());
    }
    // The empty set is a subset of any other, so without this check a pattern that matches nothing
    // would pass below.
    EXPECT_THAT(played, testing::Not(testing::IsEmpty()));
    EXPECT_THAT(known, testing::IsSupersetOf(played));
}

// Who pays for a level gets something for it, and can read what.
TEST(ShippedClassesTest, TellWhatEachLevelBrings) {
    const RunWorld world;
    for (const auto& [id, row] : CardTables::AllCards()) {
        // Neighbours are compared, 1 with 2, then 2 with 3. A card with a single level has nothing
        // to compare.
        for (int level = 2; level <= row.maxLv; ++level) {
            const std::string before = LangTools::GetLocalSkillRemark(*CardFactory::CreateCard(id, level - 1));
            const std::string now = LangTools::GetLocalSkillRemark(*CardFactory::CreateCard(id, level));
            EXPECT_NE(before, now) << row.cardName << " at level " << level;
        }
    }
}

// Also a role that has little life is worth more by each quality of the rune.
TEST(ShippedClassesTest, RunesOfLifeHelpEveryRole) {
    const RunWorld world;
    const RuneCfg& rune = *CfgManager::GetFuWenCfg(RuneIds::Life);
    for (const auto& [id, role] : CardTables::AllRoles()) {
        int before = 0;
        for (const auto& [quality, worth] : rune.attrs) {
            RuneBonus bonus;
            bonus.Add(RuneIds::Life, worth.val);
            // This is what the rune adds, not the whole life. Shares are cut to whole numbers:
            // with 20 life, 10 and 14 per cent both add 2, which would fail here unless something
            // else makes the difference. As before starts at 0, the first quality must add at
            // least 1.
            const int life = bonus.MaxHp(role.GetMaxHp(1));
            EXPECT_GT(life, before) << "role " << id << ", quality " << quality;
            before = life;
        }
    }
}

// A campfire promises to burn away what makes monsters stronger.
TEST(ShippedClassesTest, WhatStrengthensAMonsterCanBeTakenFromIt) {
    const RunWorld world;
    GameLogic::StartNewGame(RunWorld::Start(1));
    int found = 0;
    for (const auto& [id, row] : CardTables::AllMonsters()) {
        const MonsterPtr monster = CardFactory::CreateMonster(id);
        for (const TagPtr& tag : monster->tags) {
            if (tag->GetTagType() != TagType::Buff) continue;
            ++found;
            EXPECT_TRUE(tag->CanPurify()) << row.monsterName << " " << tag->TagId();
        }
    }
    // Without a single Buff the loop above would check nothing and still pass.
    EXPECT_GT(found, 0);
}

// A colour around nothing shows as a gap in the sentence.
TEST(ShippedClassesTest, DescribeThemselvesWithoutGaps) {
    const RunWorld world;
    GameLogic::StartNewGame(RunWorld::Start(1));
    const auto expectWhole = [](const std::string& name, const ColorTexts& text) {
        // Only a coloured piece may not be empty; an empty one without colour is let through.
        for (const ColorText& piece : text) EXPECT_FALSE(piece.Color && piece.Val.empty()) << name;
    };
    for (const auto& [id, row] : CardTables::AllCards())
        expectWhole(row.cardName, CardFactory::CreateCard(id)->GetSkillRemark_ZH_CN());
    for (const auto& [id, row] : CardTables::AllMonsters())
        expectWhole(row.monsterName, CardFactory::CreateMonster(id)->GetSkillRemark_ZH_CN());
    for (const auto& [id, row] : CardTables::AllTags())
        expectWhole(id, TagFactory::CreateTag(id, 0, {})->GetRemark_ZH_CN());
}

}  // namespace
}  // namespace duskvale
