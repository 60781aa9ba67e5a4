#pragma once
#include <array>
#include <optional>
#include <string>

#include "game/data/config/CfgManager.h"

namespace duskvale {

// A buff of an endless run, offered or taken.
struct EndlessBuffVo {
    EndlessBuffType type = EndlessBuffType::MaxHp;
    // Its strength.
    int num = 0;
    // The tier in which it is drawn, 1 to 3; 0 for a taken one.
    int lv = 0;
    // The card or the rune that it improves.
    int cId = 0;
    int fuWenCfgId = 0;

    const EndlessBuffCfg* Cfg() const { return CfgManager::GetEndlessBuffCfg(type); }
    std::string GetRemark() const;

    void Members(engine::JsonMembers& json) {
        json("type", type);
        json("num", num);
        json("lv", lv);
        json("cId", cId);
        json("fuWenCfgId", fuWenCfgId);
    }
};

struct EndlessBuffChanged {
    static constexpr const char* Name = "endlessBuffChange";
    EndlessBuffVo buff;
};

// What an endless run can offer: a pool of buffs, from which four are drawn each time.
class EndlessBuffLogic {
  public:
    using Offers = std::array<std::optional<EndlessBuffVo>, 4>;

    // An endless run starts.
    static void Init();
    // Four offers of different kinds, fewer when the pool runs out.
    static Offers RandomBuff();
    // Whether the offer keeps within what a role may have.
    static bool CheckMax(const EndlessBuffVo& offer);

    // Under which a taken buff is kept: buffs with the same key add up.
    static std::string GetBuffKey(const EndlessBuffVo& offer);
    static std::string GetCardLvBuffKey(int cardId);

    // Of the rune of that kind that the role carries, as the buffs have raised it. The first quality is 0; below it
    // there is no rune, so that the first buff brings one.
    static int RuneQuality(int runeId);

    // The energy that the next buff card takes.
    static int GetNextEnergy(int buffLevel);
};

}  // namespace duskvale
