#pragma once
#include <array>
#include <map>
#include <string>
#include <vector>

#include "game/data/config/ChapterCfg.h"
#include "game/data/config/DailyChallengeCfg.h"
#include "game/data/config/MapCfg.h"
#include "game/framework/base/OrderedMap.h"
#include "game/protocol/records/MallGoodVo.h"

namespace duskvale {

struct FuWenData;
struct GoodsCfg;
struct LotteryCfg;

struct AchieveCfg {
    int id = 0;
    std::string name;
    std::string res;
    // Hidden until reached.
    bool hide = false;
    std::string remark;
    // Not from the table: set by the achievement screen.
    mutable bool isUnlock = false;

    int Id() const { return id; }
    void Members(engine::JsonMembers& json) {
        json("id", id);
        json("name", name);
        json("res", res);
        json("hide", engine::Flag{hide});
        json("remark", remark);
    }
};

struct RewardGroupCfg {
    int id = 0;
    std::string res;
    std::string name;
    int level = 0;
    std::string remark;

    int Id() const { return id; }
    void Members(engine::JsonMembers& json) {
        json("id", id);
        json("res", res);
        json("name", name);
        json("level", level);
        json("remark", remark);
    }
};

// A rune's numbers at one quality.
struct FuWenVal {
    int val = 0;
    int cd = 0;
    // A share of 1.
    float pro = 0;
    void Members(engine::JsonMembers& json) {
        json("val", val);
        json("cd", cd);
        json("pro", pro);
    }
};

struct RuneCfg {
    int id = 0;
    std::string name;
    std::string res;
    // A language key; its text holds "{pro}", "{val}" and "{cd}".
    std::string remark;
    std::map<int, FuWenVal> attrs;

    int Id() const { return id; }
    // The description at a quality, whose colour (six hexadecimal digits) the rune screens know.
    std::string GetRemark(int quality, const std::string& colour) const;
    // The description with given numbers, for an owned rune.
    std::string GetRemark(const FuWenVal& values, const std::string& colour) const;
    // The description without numbers.
    std::string GetRemark() const;

    void Members(engine::JsonMembers& json) {
        json("id", id);
        json("name", name);
        json("res", res);
        json("remark", remark);
        json("attrs", attrs);
    }
};

struct AdventureVo {
    int id = 0;
    int bossStep = 0;
    int mapCardConfig = 0;
    int storeConfig = 0;
    int initMonster = 0;
    int star2 = 0;
    int star3 = 0;
    std::vector<std::vector<RewardItemVo>> rewardVos;

    int Id() const { return id; }
    void Members(engine::JsonMembers& json) {
        json("id", id);
        json("bossStep", bossStep);
        json("mapCardConfig", mapCardConfig);
        json("storeConfig", storeConfig);
        json("initMonster", initMonster);
        json("star2", star2);
        json("star3", star3);
        json("rewardVos", rewardVos);
    }
};

struct MallLvCfg {
    int lv = 0;
    int exp = 0;
    int diamond = 0;
    int expTotal = 0;
    std::vector<RewardItemVo> rewards;

    int Id() const { return lv; }
    void Members(engine::JsonMembers& json) {
        json("lv", lv);
        json("exp", exp);
        json("diamond", diamond);
        json("expTotal", expTotal);
        json("rewards", rewards);
    }
};

// One part of a nickname; known by its position in the table, from 1.
struct NameCfg {
    int id = 0;
    std::string name;
    int type = 0;

    int Id() const { return id; }
    void Members(engine::JsonMembers& json) {
        json("id", id);
        json("name", name);
        json("type", type);
    }
};

struct PvpLevelConfig {
    int lv = 0;
    int min = 0;
    int max = 0;
    void Members(engine::JsonMembers& json) {
        json("lv", lv);
        json("min", min);
        json("max", max);
    }
};

enum class EndlessBuffType {
    MaxHp = 0,
    Rune = 1,
    ResumeHp = 2,
    MaxHandCard = 3,
    CardLv = 4,
    ExArmorVal = 5,
    ExWeaponVal = 6,
    ExFoodVal = 7,
    Hurt = 8,
    AddArmor = 9,
};

struct EndlessBuffCfg {
    EndlessBuffType buffType = EndlessBuffType::MaxHp;
    std::string res;
    // The variants: tier (1 to 3) and strength of each.
    std::vector<int> lv;
    std::vector<int> num;
    // With "{num}" and "{name}".
    std::string remark;

    int Id() const { return static_cast<int>(buffType); }
    void Members(engine::JsonMembers& json) {
        json("buffType", buffType);
        json("res", res);
        json("lv", lv);
        json("num", num);
        json("remark", remark);
    }
};

// The general tables. Each is loaded on its first use; an unknown id is answered with null.
class CfgManager {
  public:
    static const RandomPlanCfg* GetPlan(int planId);
    static const MapCardCfg* GetMapCardCfg(int configId);
    // An unknown id is logged and answered with record 1.
    static const MapStoreCfg* GetMapStoreCfg(int configId);
    static const GoodsCfg* GetGameGoods(int goodsId);
    static const ChapterInfoCfg* GetChapterInfo(int chapterId);
    static const OrderedMap<int, AchieveCfg>& GetAllAchieve();
    static const AchieveCfg* GetAchieveCfg(int id);
    static const RewardGroupCfg* GetRewardGroup(int groupId);
    static const RuneCfg* GetFuWenCfg(int runeId);
    static const OrderedMap<int, RuneCfg>& GetAllFuWen();
    static const MallGoodVo* GetMallGoodCfg(int mallGoodsId);
    static const OrderedMap<int, MallGoodVo>& GetAllMallGoods();
    static const LotteryCfg* GetLotteryCfg(int id);
    static const AdventureVo* GetAdventureCfg(int id);
    static const OrderedMap<int, MallLvCfg>& GetAllMallLvCfg();
    static const MallLvCfg* GetMallLvCfg(int level);
    static const std::vector<NameCfg>& GetNames();
    // The nickname of part ids; a part of 0 or less is left out.
    static std::string GetName(const std::vector<int>& partIds);
    // What a stored nickname shows: two part ids joined by "_", or a computer's name as it is.
    static std::string GetName(const std::string& stored);
    // Two zeros when the text does not hold two numbers.
    static std::array<int, 2> ParseName(const std::string& stored);
    static const DailyChallengeCfg* GetChallengeCfg(int id);
    static const PvpLevelConfig* GetPvpCfg(int level);
    static const OrderedMap<int, EndlessBuffCfg>& GetAllEndlessBuffVo();
    static const EndlessBuffCfg* GetEndlessBuffCfg(EndlessBuffType type);
    static const std::map<std::string, std::string>& GetAnnouncementCfg();
};

}  // namespace duskvale
