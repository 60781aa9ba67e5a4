#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/JsonMembers.h"
#include "game/data/config/Enums.h"

// Values inside the per-level attributes of cards, monsters and roles: what a card does, told as data.
namespace duskvale {

// A tag that a card starts with or gives.
struct InitTagVo {
    std::string tagId;
    // 0 or -1: for good.
    int tagTurn = 0;
    // Add it at once, even to a role that is moving.
    bool addNow = false;
    // The tag's parameters as decimal integers, separated by ",".
    std::string _params;
    // Shown in place of the tag's own name.
    std::string remark;

    // The parameters; throws when one is no integer.
    std::vector<int> InitParam() const;
    std::string GetTagDisplayName() const;

    void Members(engine::JsonMembers& json) {
        json("tagId", tagId);
        json("turnCount", tagTurn);
        json("addNow", addNow);
        json("initParam", _params);
        json("remark", remark);
    }
};

// Which cards of the board an effect reaches.
struct CardFilterCfg {
    TargetGroupSelectorType groupType = TargetGroupSelectorType::Default;
    // A CardDataType.
    int dataType = 0;
    CardType mainType = CardType::Role;
    int subType = 0;
    // 1 includes bosses.
    int includeBoss = 0;
    std::string remark;
    // One certain card or monster id when positive.
    int targetID = 0;

    void Members(engine::JsonMembers& json) {
        json("groupType", groupType);
        json("dataType", dataType);
        json("mainType", mainType);
        json("subType", subType);
        json("includeBoss", includeBoss);
        json("remark", remark);
        json("targetID", targetID);
    }
};

// What an effect creates.
struct CardGenCfg {
    // 0 the generator's next monster, 1 the monster `id`, 2 the generator's next card, 3 the card `id`,
    // 4 a member of the plan `id`; others the next card for the board or the hand.
    int randomType = 0;
    int id = 0;
    std::string remark;

    void Members(engine::JsonMembers& json) {
        json("randomType", randomType);
        json("id", id);
        json("remark", remark);
    }
};

// A value change that an effect applies to the cards of a filter.
struct ChangeTypeValCfg {
    CardFilterCfg filter;
    ChangeType changeType = ChangeType::Physical;
    NatureType natureType = NatureType::None;
    ChangeWay changeWay = ChangeWay::Move;
    // Negative damages, positive raises.
    int val = 0;

    void Members(engine::JsonMembers& json) {
        json("filter", filter);
        json("changeType", changeType);
        json("natureType", natureType);
        json("changeWay", changeWay);
        json("val", val);
    }
};

// Which tags of a card an effect picks.
struct TagSelectorCfg {
    enum Mode { ByTagType = 0, ByTagId = 1 };
    int mode = ByTagType;
    TagType tagType = TagType::Nerf;
    std::vector<std::string> tagIds;
    // How many of them at random; 0 for all.
    int count = 0;
    std::string remark;

    void Members(engine::JsonMembers& json) {
        json("mode", mode);
        json("tagType", tagType);
        json("tagIds", tagIds);
        json("count", count);
        json("remark", remark);
    }
};

// A particle effect to play.
struct PlayParticlesCfg {
    // The effect template's name.
    std::string name;
    // 1: whatever follows waits for the end of the effect.
    int needWait = 0;
    // Where it plays, and where it moves to: 0 the target card, 1 the acting card, 2 the player's role.
    int posType = 0;
    std::optional<int> toPos;
    // Sorting layer; 0 means 19.
    int layer = 0;
    // Seconds; 0 means 2.
    float during = 0;
    std::optional<float> angle;

    void Members(engine::JsonMembers& json) {
        json("name", name);
        json("needWait", needWait);
        json("posType", posType);
        json("toPos", toPos);
        json("layer", layer);
        json("during", during);
        json("angle", angle);
    }
};

// A sound to play: an effect's name, without its "effect_".
struct SoundPlayCfgVo {
    std::string soundName;
    // Seconds.
    float delay = 0;
    bool isFade = false;

    void Members(engine::JsonMembers& json) {
        json("soundName", soundName);
        json("delay", delay);
        json("isFade", engine::Flag{isFade});
    }
};

}  // namespace duskvale
