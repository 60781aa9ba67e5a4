/*
 * Supplies the small configuration on which tests of single rules run, as one JSON text in the
 * layout of the game's tables. The tags are built in code, because their entries differ in only
 * four values, while the other tables are parsed from a literal; both are joined at the end. Ids
 * tie the tables together: a monster names its group, a group names the tags it is immune to, and
 * cards name what they create. Tests refer to these ids and numbers directly, so a changed value
 * can break tests far from here.
 */
#pragma once
#include <string>

#include "engine/base/Json.h"
#include "game/data/config/Enums.h"

namespace duskvale {

// The tables of RulesTest.
inline std::string RunTables() {
    engine::Json tags = engine::Json::array();
    // Appends one entry. canPurify is 1 for each of them, so no tag of these tables is exempt by
    // its configuration.
    auto tag = [&](const char* id, const char* type, TagType kind, int callSort) {
        tags.push_back(
            {{"tagId", id}, {"tagClass", type}, {"tagType", kind}, {"callSort", callSort}, {"canPurify", 1}});
    };
    // The first argument is the id by which other tables name the tag, as group 5 does with
    // ZhongDu; the second is the name of the class behind it.
    tag("RanShao", "BurningTag", TagType::Nerf, 1);
    tag("DongShang", "FreezingTag", TagType::Nerf, 1);
    tag("LiuXue", "BleedingDotTag", TagType::Nerf, 1);
    tag("ZhongDu", "PoisonDotTag", TagType::Nerf, 1);
    tag("HuiFu", "ResumeHotTag", TagType::Buff, 1);
    tag("FaGuang", "LightingTag", TagType::Buff, 1);
    tag("ZuZhou", "CurseDotTag", TagType::Nerf, 1);
    tag("XuanYun", "XuanYunTag", TagType::Nerf, 1);
    tag("DianKuang", "CrazyTag", TagType::Nerf, 1);
    tag("QinShi", "CorrodeTag", TagType::Nerf, 1);
    tag("BiHu", "DollTag", TagType::Buff, 1);
    tag("JianShang", "JianShangTag", TagType::Buff, 1);
    tag("FanShe", "ReflectTag", TagType::Buff, 1);
    tag("FaDun", "DarkShieldTag", TagType::Buff, 1);
    tag("ChuanTou", "ChuanTouTag", TagType::Buff, 1);
    tag("RenShuPo", "Ninja1Tag", TagType::Buff, 1);
    tag("RenShuJi", "Ninja3Tag", TagType::Buff, 1);
    tag("GuWu", "GuWuTag", TagType::Buff, 1);
    // The one entry with callSort 0. The others share 1, so the number gives no order among those.
    tag("ShiJianJiaoNang", "TimeCapsuleTag", TagType::Other, 0);
    tag("Bleeding", "BleedingTag", TagType::Other, 1);
    tag("Burn", "BurnTag", TagType::Other, 1);
    tag("Curse", "CurseTag", TagType::Other, 1);
    // The class name has a prefix before the dot, as equip.SwordCard has among the cards.
    tag("Carrying", "concealed.CarryingThingTag", TagType::Other, 1);
    tag("Nobody", "NobodysTag", TagType::Other, 1);

    // attrConfig, natureConfig, attrJson and lvConfig are strings that hold JSON themselves, hence
    // the escaped quotes; a slip inside them is not noticed by this parse. Entries often come in
    // pairs that differ in one point: roles 1 and 6 share a class but have pro 0 and 1, and
    // monsters 15 and 16 have different values of invalidAttackType. Cards 101 and 102 have two
    // levels with opposite kinds of numbers, such as turn 2 and -2. Cards 38, 42 and 48 share a
    // class and an empty lvConfig, and differ only in id and cardType.
    engine::Json tables = engine::Json::parse(R"({
        "monsterGroup": [{"id": 3}, {"id": 4}, {"id": 5, "immuneTags": ["ZhongDu"],
                          "natureConfig": "{\"Fire\": {\"hurt\": 2, \"resume\": 0.5}}"}],
        "monster": [
            {"id": 1, "className": "NormalMonster", "attrConfig": "{\"val\": [10]}"},
            {"id": 2, "className": "NormalMonster", "bossType": 1, "attrConfig": "{\"val\": [30]}"},
            {"id": 13, "className": "NormalMonster", "monsterGroup": 3, "attrConfig": "{\"val\": [10]}"},
            {"id": 14, "className": "NormalMonster", "monsterGroup": 4, "attrConfig": "{\"val\": [10]}"},
            {"id": 15, "className": "NormalMonster", "monsterGroup": 5, "invalidAttackType": 3,
             "attrConfig": "{\"val\": [10]}"},
            {"id": 16, "className": "NormalMonster", "invalidAttackType": 4, "attrConfig": "{\"val\": [10]}"}],
        "role": [
            {"id": 1, "className": "DouglasCard", "attrJson": "{\"pro\": [0]}"},
            {"id": 2, "className": "SimoneCard", "attrJson": "{\"addPro\": [1]}"},
            {"id": 3, "className": "UpandoCard", "attrJson": "{\"immunePro\": [1]}"},
            {"id": 4, "className": "AngelaCard", "attrJson": "{\"handCardStep\": [3], \"handCardPro\": [0]}"},
            {"id": 5, "className": "JohnCard", "attrJson": "{\"pro\": [1]}"},
            {"id": 6, "className": "DouglasCard", "attrJson": "{\"pro\": [1]}"}],
        "card": [
            {"id": 1, "className": "CoinCard", "cardType": 6, "maxLv": 5, "evaluate": 100, "canInHand": "1",
             "lvConfig": "{\"val\": [2, 3], \"coinCount\": [1]}"},
            {"id": 38, "className": "AddMaxHpCard", "cardType": 3, "maxLv": 5, "lvConfig": "{}"},
            {"id": 42, "className": "AddMaxHpCard", "cardType": 2, "maxLv": 5, "lvConfig": "{}"},
            {"id": 48, "className": "AddMaxHpCard", "cardType": 3, "maxLv": 5, "lvConfig": "{}"},
            {"id": 100, "className": "ValChangeCard", "cardType": 5, "maxLv": 1, "lvConfig":
             "{\"changeCfg\": [[{\"filter\": {\"dataType\": 0, \"subType\": -1, \"includeBoss\": 1}, \"changeType\": 1, \"changeWay\": 3, \"val\": -4}]]}"},
            {"id": 101, "className": "TransCard", "cardType": 5, "maxLv": 2, "lvConfig":
             "{\"count\": [-1, 2], \"from\": [[{\"dataType\": 0, \"subType\": -1}]], \"to\": [[{\"randomType\": 3, \"id\": 1}]]}"},
            {"id": 102, "className": "AddTagTurnCard", "cardType": 5, "maxLv": 2, "lvConfig":
             "{\"turn\": [2, -2], \"tags\": [{\"mode\": 0, \"tagType\": 0, \"remark\": \"D\"}]}"},
            {"id": 103, "className": "AddHandCard", "cardType": 5, "maxLv": 1, "lvConfig":
             "{\"count\": [2], \"pro\": [0], \"gen\": [{\"randomType\": 3, \"id\": 1}]}"},
            {"id": 104, "className": "equip.SwordCard", "cardType": 4, "maxLv": 1, "lvConfig": "{\"val\": [5]}"}]
    })");
    // The tags join last, since the literal above does not contain them. They are moved, so tags
    // must not be used after this.
    tables["tag"] = std::move(tags);
    return tables.dump();
}

}  // namespace duskvale
