#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/JsonMembers.h"

namespace duskvale {

// One step of a tutorial guide. The guide manager gives the members their meaning.
struct GuideVo {
    struct RoleInfo {
        int id = 0;
        int level = -1;
        int exp = -1;
        int fuwen1 = -1;
        int fuwen2 = -1;
        int fuwen3 = -1;
        int upgrade = -1;
        void Members(engine::JsonMembers& json) {
            json("id", id);
            json("level", level);
            json("exp", exp);
            json("fuwen1", fuwen1);
            json("fuwen2", fuwen2);
            json("fuwen3", fuwen3);
            json("upgrade", upgrade);
        }
    };
    struct FuwenInfo {
        int type = -1;
        int count = -1;
        void Members(engine::JsonMembers& json) {
            json("type", type);
            json("count", count);
        }
    };
    struct SuccessChapter {
        int boss = 0;
        int chapter = 0;
        int mode = 0;
        void Members(engine::JsonMembers& json) {
            json("boss", boss);
            json("chapter", chapter);
            json("mode", mode);
        }
    };

    int type = 0;
    std::string evt;
    std::string completeEvent;
    std::string startEvent;
    int gameMode = 0;
    std::string prvTask;
    std::vector<std::string> prvTasks;
    std::string nextTask;
    std::shared_ptr<RoleInfo> role;
    std::shared_ptr<FuwenInfo> fuwen;
    int loginTask = -1;
    int chapter = -1;
    int level = -1;
    int level2 = -1;
    int gameState = -1;
    int mapNo = -1;
    int posi = 0;
    std::string text;
    std::string audio;
    std::vector<int> focus;
    int time = -1;
    int next = 0;
    int dir = 0;
    int ox = 0;
    int oy = 0;
    int arrowOx = 0;
    int arrowOy = 0;
    int arrowDirection = 0;
    int canTouch = 0;
    std::string callFunName;
    int fun = 0;
    int reward = 0;
    std::vector<int> rewardCard;
    int finger = 0;
    int fingerDir = 0;
    bool notSave = false;
    bool reset = false;
    bool saveStep = false;
    bool resetLayer = true;
    bool isComplete = false;
    int success = 0;
    int firstReward1 = 0;
    int chouka = -1;
    std::shared_ptr<SuccessChapter> successChapter;
    int isContinue = 0;

    void Members(engine::JsonMembers& json) {
        json("type", type);
        json("evt", evt);
        json("completeEvent", completeEvent);
        json("startEvent", startEvent);
        json("gameMode", gameMode);
        json("prvTask", prvTask);
        json("prvTasks", prvTasks);
        json("nextTask", nextTask);
        json("role", role);
        json("fuwen", fuwen);
        json("loginTask", loginTask);
        json("chapter", chapter);
        json("level", level);
        json("level2", level2);
        json("gameState", gameState);
        json("mapNo", mapNo);
        json("posi", posi);
        json("text", text);
        json("audio", audio);
        json("focus", focus);
        json("time", time);
        json("next", next);
        json("dir", dir);
        json("ox", ox);
        json("oy", oy);
        json("arrowOx", arrowOx);
        json("arrowOy", arrowOy);
        json("arrowDirection", arrowDirection);
        json("canTouch", canTouch);
        json("callFunName", callFunName);
        json("fun", fun);
        json("reward", reward);
        json("rewardCard", rewardCard);
        json("finger", finger);
        json("fingerDir", fingerDir);
        json("notSave", notSave);
        json("reset", reset);
        json("saveStep", saveStep);
        json("resetLayer", resetLayer);
        json("isComplete", isComplete);
        json("success", success);
        json("firstReward1", firstReward1);
        json("chouka", chouka);
        json("successChapter", successChapter);
        json("isContinue", isContinue);
    }
};

// A guide of the table "guide".
struct GuideCfg {
    int id = 0;
    std::string guideKey;
    // JSON text: a list of GuideVo.
    std::string content;

    int Id() const { return id; }
    std::vector<GuideVo> Vos() const;

    void Members(engine::JsonMembers& json) {
        json("id", id);
        json("guideKey", guideKey);
        json("content", content);
    }
};

}  // namespace duskvale
