#include "game/data/goods/GameGoods.h"

#include <array>
#include <charconv>
#include <cstdio>
#include <stdexcept>

#include "game/data/LangTools.h"
#include "game/data/config/CardTables.h"
#include "game/data/config/CfgManager.h"
#include "game/data/config/Enums.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/config/JiYiCfgManager.h"
#include "game/data/goods/HunHuoManager.h"
#include "game/data/stores/UserFuWenData.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/data/stores/UserJiYiPartData.h"
#include "game/data/stores/UserMonsterData.h"
#include "game/protocol/records/RewardItemVo.h"

namespace duskvale {
namespace {

constexpr const char* white = "FFFFFF";

GameGoods Unknown() {
    GameGoods goods;
    goods.name = "未知物品";
    goods.remark = "也许这出现了一个什么bug";
    goods.count = 0;
    goods.getNowCount = [] { return -1; };
    return goods;
}

std::string GradeText(int quality, int stars) {
    return std::to_string(quality) + "_" + std::to_string(stars);
}

GameGoods Rune(const RuneCfg& cfg, int quality, int stars) {
    GameGoods goods;
    goods.type = GoodsType::Rune;
    goods.exData = GradeText(quality, stars);
    goods.name = cfg.name;
    goods.res = cfg.res + std::to_string(quality + 1);
    goods.color = RuneGrade::TextColor(quality);
    goods.border = true;
    return goods;
}

}  // namespace

const GameGoods GameGoods::UnknownGoods = Unknown();

RuneGrade RuneGrade::Of(const std::string& exData) {
    RuneGrade grade;
    std::sscanf(exData.c_str(), "%d_%d", &grade.quality, &grade.stars);
    return grade;
}

const char* RuneGrade::StarSprite() const {
    static constexpr std::array sprites = {"icon_fuwen_star_lan", "icon_fuwen_star_zi", "icon_fuwen_star_huang",
                                           "icon_fuwen_star_hong", "icon_fuwen_star_cai"};
    return quality >= 0 && quality < 5 ? sprites[static_cast<std::size_t>(quality)] : sprites[0];
}

const char* RuneGrade::Color(int quality) {
    static constexpr std::array colors = {"00FAFF", "9901FF", "E6DE02", "DB361A", "E633B2"};
    return quality >= 0 && quality < 5 ? colors[static_cast<std::size_t>(quality)] : colors[0];
}

const char* RuneGrade::TextColor(int quality) {
    static constexpr std::array colors = {"00FAFF", "C77DFF", "E6DE02", "FF7A61", "F472CB"};
    return quality >= 0 && quality < 5 ? colors[static_cast<std::size_t>(quality)] : colors[0];
}

GameGoods GameGoods::Create(const RewardItemVo& item) {
    GameGoods goods;
    switch (item.type) {
        case RewardType::Currency:
        case RewardType::Stamina:
        case RewardType::UpgradeMaterial:
        case RewardType::RoleFragment:
        case RewardType::CardFragment:
        case RewardType::Avatar:
        case RewardType::Border:
        case RewardType::RoleBorder: {
            const GoodsCfg* cfg = GoodsManager::GetGameGoods(item.id);
            goods = cfg ? Create(*cfg, item.num) : UnknownGoods;
            break;
        }
        case RewardType::MemoryFragment:
            goods = CreateJyPart(item.id);
            break;
        case RewardType::MonsterSoul:
            goods = CreateMonsterSoul(item.id);
            break;
        case RewardType::Rune: {
            int quality = 0;
            std::from_chars(item.att.data(), item.att.data() + item.att.size(), quality);
            goods = item.isPre ? CreateByFuWenId(item.id, quality, item.num) : CreateByFuWenData(item.id);
            break;
        }
        case RewardType::TaskScore:
            goods = CreateTaskScore(item.id, item.num);
            break;
        case RewardType::Group:
            goods = CreateGroup(item.id, item.num);
            break;
        case RewardType::UserAttr:
            goods = CreateUserProperties(item.id, item.num);
            break;
        case RewardType::Role:
            goods = CreateRole(item.id);
            break;
        default:
            throw std::out_of_range("unknown kind of reward " + std::to_string(static_cast<int>(item.type)));
    }
    goods.isEx = item.isEx;
    return goods;
}

GameGoods GameGoods::Create(const GoodsCfg& cfg, int count) {
    GameGoods goods;
    goods.type = cfg.goodsType;
    goods.subType = cfg.subType;
    goods.goodsId = cfg.id;
    goods.name = cfg.goodsName;
    goods.remark = cfg.remark;
    goods.res = cfg.goodsType == GoodsType::CardFragment ? CardTables::GetCard(cfg.subType).res : cfg.res;
    goods.color = white;
    goods.border = true;
    goods.count = count;
    goods.getNowCount = [id = cfg.id] {
        return id == GoodsManager::HunHuo ? HunHuoManager::count : UserGoodsData::GetGoodsNum(id);
    };
    return goods;
}

GameGoods GameGoods::CreateTaskScore(int goodsId, int count) {
    const GoodsCfg* cfg = GoodsManager::GetGameGoods(goodsId);
    return cfg ? Create(*cfg, count) : UnknownGoods;
}

GameGoods GameGoods::CreateJyPart(int partId) {
    const JiYiPartCfg* part = JiYiCfgManager::GetCfg(partId);
    if (!part) return UnknownGoods;
    GameGoods goods;
    goods.type = GoodsType::MemoryFragment;
    goods.subType = goods.goodsId = partId;
    goods.name = "记忆碎片#" + std::to_string(partId);
    goods.remark = "爱丽丝的记忆碎片，可以解锁碎片奖励";
    goods.res = part->res;
    goods.color = white;
    goods.getNowCount = [partId] { return UserJiYiPartData::CheckState(partId) ? 1 : 0; };
    return goods;
}

GameGoods GameGoods::CreateMonsterSoul(int monsterId) {
    const MonsterVo* monster = CardTables::GetMonster(monsterId);
    const bool isNamed = monster && !monster->nameKey.empty();
    GameGoods goods;
    goods.type = GoodsType::MonsterSoul;
    goods.subType = goods.goodsId = monsterId;
    goods.name = LangTools::GetLocalString(isNamed ? monster->nameKey : "unknown") + "之魂";
    goods.remark = "怪物之魂会产出各种材料，记得经常去怪物之魂界面收获";
    goods.res = "daoju_guanwuzhihun";
    goods.color = white;
    goods.border = true;
    goods.count = 1;
    goods.getNowCount = [monsterId] { return UserMonsterData::GetSoul(monsterId); };
    return goods;
}

GameGoods GameGoods::CreateByFuWenId(int runeId, int quality, int count) {
    const RuneCfg* cfg = CfgManager::GetFuWenCfg(runeId);
    if (!cfg) return UnknownGoods;
    GameGoods goods = Rune(*cfg, quality, 0);
    goods.subType = runeId;
    goods.remark = cfg->GetRemark(quality, goods.color);
    goods.count = count;
    goods.getNowCount = [runeId] {
        return UserFuWenData::Count([runeId](const FuWenData& rune) { return rune.fuWenCfgId == runeId; });
    };
    return goods;
}

GameGoods GameGoods::CreateByFuWenData(int itemId) {
    const UserFuWenData::Rune rune = UserFuWenData::GetRuneData(itemId);
    const RuneCfg* cfg = rune ? CfgManager::GetFuWenCfg(rune->fuWenCfgId) : nullptr;
    if (!cfg) return UnknownGoods;
    GameGoods goods = Rune(*cfg, rune->quality, rune->star);
    goods.goodsId = itemId;
    const FuWenVal* values = rune->Value();
    goods.remark = values ? cfg->GetRemark(*values, goods.color) : cfg->GetRemark();
    goods.count = 1;
    goods.getNowCount = [] { return 1; };
    return goods;
}

GameGoods GameGoods::CreateGroup(int groupId, int count) {
    const RewardGroupCfg* cfg = CfgManager::GetRewardGroup(groupId);
    if (!cfg) return UnknownGoods;
    GameGoods goods;
    goods.subType = goods.goodsId = groupId;
    goods.name = cfg->name;
    goods.remark = cfg->remark;
    goods.res = cfg->res;
    goods.color = white;
    goods.border = true;
    goods.count = count;
    goods.level = cfg->level;
    return goods;
}

GameGoods GameGoods::CreateUserProperties(int id, int count) {
    static constexpr struct {
        const char *name, *remark, *res;
    } properties[] = {{"生命上限", "增加所有角色初始生命和上限", "daoju_chushixueliang"},
                      {"初始防御", "增加所有角色初始护甲", "daoju_chushihujia"},
                      {"初始手牌上限", "增加所有角色手牌上限", ""}};
    if (id < 1 || id > 3) throw std::out_of_range("unknown property " + std::to_string(id));
    const auto& property = properties[id - 1];
    GameGoods goods;
    goods.subType = goods.goodsId = id;
    goods.name = property.name;
    goods.remark = property.remark;
    goods.res = property.res;
    goods.color = "FFF000";
    goods.border = true;
    goods.count = count;
    return goods;
}

GameGoods GameGoods::CreateRole(int roleId) {
    const RoleVo* role = CardTables::GetRole(roleId);
    if (!role) return UnknownGoods;
    GameGoods goods;
    goods.subType = goods.goodsId = roleId;
    goods.res = role->res;
    goods.color = white;
    return goods;
}

int GameGoods::Level() const {
    if (level != 0) return level;
    switch (type) {
        case GoodsType::None:
            // Their ids are not those of goods.
            return 0;
        case GoodsType::MonsterSoul: {
            const MonsterVo* monster = CardTables::GetMonster(subType);
            return monster && monster->bossType == MonsterType::Boss ? 5 : 4;
        }
        case GoodsType::TaskScore:
            return 2;
        case GoodsType::Rune:
            return RuneGrade::Of(exData).quality + 1;
        default:
            return GoodsManager::GetGoodsLv(goodsId);
    }
}

}  // namespace duskvale
