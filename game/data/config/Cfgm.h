#pragma once
#include <string>
#include <vector>

#include "game/framework/base/OrderedMap.h"
#include "game/protocol/records/RewardItemVo.h"

namespace duskvale {

struct GuideVo;

struct TaskItemVo {
    // The weekly activity score.
    static constexpr int ActivityScore = 8;

    int id = 0;
    // What the task counts.
    int targetType = 0;
    int targetValue = 0;
    // With the placeholder "{num}".
    std::string remark;
    std::vector<RewardItemVo> rewards;

    std::string GetRemark() const;
    void Members(engine::JsonMembers& json) {
        json("id", id);
        json("targetType", targetType);
        json("targetValue", targetValue);
        json("remark", remark);
        json("rewards", rewards);
    }
};

// The supply pass.
struct SupplyCfgVo {
    int price = 0;
    int month = 0;  // 0: every month has its pass
    std::string remark;
    std::vector<RewardItemVo> rewards;
    // The mall goods that buys it.
    int goodId = 0;
    void Members(engine::JsonMembers& json) {
        json("price", price);
        json("month", month);
        json("remark", remark);
        json("rewards", rewards);
        json("goodId", goodId);
    }
};

// The server's state of a player's supply pass.
struct SupplyRewardVo {
    int cfgActiveId = 0;
    int point = 0;
    int receivePoint = 0;
    int superiorStatus = 0;
    int superiorReceivePoint = 0;
    void Members(engine::JsonMembers& json) {
        json("cfgActiveId", cfgActiveId);
        json("point", point);
        json("receivePoint", receivePoint);
        json("superiorStatus", superiorStatus);
        json("superiorReceivePoint", superiorReceivePoint);
    }
};

struct PvpMapConfig {
    int id = 0;
    std::string initMonster;
    int mapCardCfg = 0;
    void Members(engine::JsonMembers& json) {
        json("id", id);
        json("initMonster", initMonster);
        json("mapCardCfg", mapCardCfg);
    }
};

struct CfgHost {
    static constexpr int Pvp = 1;
    std::string ip;
    int port = 0;
    int serverType = 0;
    // The name on the server's certificate; without one the connection is not encrypted.
    std::string tlsName;
    void Members(engine::JsonMembers& json) {
        json("ip", ip);
        json("port", port);
        json("serverType", serverType);
        json("tlsName", tlsName);
    }
};

// One entry of the server's zone list.
struct ZoneStatusVo {
    int zoneId = 0;
    std::string name;
    int status = 0;
    int recommendType = 0;
    int avatar = 0;
    int avatarBorder = 0;
    bool isCurrent = false;
    std::string tips;
    // Seconds until a closed zone opens.
    long long openTime = 0;
    void Members(engine::JsonMembers& json) {
        json("zoneId", zoneId);
        json("name", name);
        json("status", status);
        json("recommendType", recommendType);
        json("avatar", avatar);
        json("avatarBorder", avatarBorder);
        json("isCurrent", engine::Flag{isCurrent});
        json("tips", tips);
        json("openTime", openTime);
    }
};

// Tasks, the supply pass, match boards, hosts and bosses' talks.
class Cfgm {
  public:
    // Used when the table names no match server.
    static std::string defaultSocketHost;

    // The steps in a text asset; null while the asset is not loaded.
    static const std::vector<GuideVo>* GetGuideCfg(const std::string& assetName);
    static const std::vector<TaskItemVo>& GetTaskDay();
    static const std::vector<TaskItemVo>& GetWeekTasksConfig();
    static const std::vector<TaskItemVo>& GetTaskActive();
    static const std::vector<TaskItemVo>& GetLoginTaskCfg();
    // The weekly activity steps, lowest target first.
    static std::vector<TaskItemVo> GetHuoYueCfg();
    static const SupplyCfgVo* GetSupplyCfgVo();
    // Null when there is none.
    static const PvpMapConfig* GetPvpMap(int id);
    static CfgHost GetSocketHost();
};

}  // namespace duskvale
