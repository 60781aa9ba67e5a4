/*
 * Turns a tag id into a tag object: the config row names a class, and a fixed table maps that name
 * to a function that builds it. CreateTag adds Init on top of CreateBlank, while a tag read from
 * JSON stays blank until its members are loaded. GetTagId works one step earlier and draws an id
 * from those a selector allows.
 */
#include "game/rules/tags/TagFactory.h"

#include <string_view>

#include "engine/base/Log.h"
#include "game/data/config/CardTables.h"
#include "game/rules/run/CardsOfRun.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/tags/BoardTags.h"
#include "game/rules/tags/ConcealedTag.h"
#include "game/rules/tags/DeathTags.h"
#include "game/rules/tags/MindTags.h"
#include "game/rules/tags/NinjaTags.h"
#include "game/rules/tags/OverTimeTags.h"
#include "game/rules/tags/ShieldTags.h"
#include "game/rules/tags/TimeCapsuleTag.h"

namespace duskvale {
namespace {

// A plain function pointer lets one table hold makers for unrelated tag types, since they all
// return a TagPtr.
struct TagClass {
    std::string_view name;
    TagPtr (*make)(const TagVo& cfg, int turnCount);
};

template <class Tag>
TagPtr Make(const TagVo& cfg, int turnCount) {
    return NewTag<Tag>(cfg, turnCount);
}

// The text must match the config's class name exactly, and it need not equal the C++ name: the
// last row carries a prefix. A new tag class needs a row here before CreateBlank can build it.
constexpr TagClass tagClasses[] = {
    {"BurningTag", Make<BurningTag>},
    {"FreezingTag", Make<FreezingTag>},
    {"BleedingDotTag", Make<BleedingDotTag>},
    {"PoisonDotTag", Make<PoisonDotTag>},
    {"ResumeHotTag", Make<ResumeHotTag>},
    {"LightingTag", Make<LightingTag>},
    {"BleedingTag", Make<BleedingTag>},
    {"BurnTag", Make<BurnTag>},
    {"FreezeTag", Make<FreezeTag>},
    {"PoisonTag", Make<PoisonTag>},
    {"CurseTag", Make<CurseTag>},
    {"CurseDotTag", Make<CurseDotTag>},
    {"CrazyTag", Make<CrazyTag>},
    {"CorrodeTag", Make<CorrodeTag>},
    {"XuanYunTag", Make<XuanYunTag>},
    {"DollTag", Make<DollTag>},
    {"JianShangTag", Make<JianShangTag>},
    {"ReflectTag", Make<ReflectTag>},
    {"DarkShieldTag", Make<DarkShieldTag>},
    {"PoJiaTag", Make<PoJiaTag>},
    {"HuiShangTag", Make<HuiShangTag>},
    {"ChuanTouTag", Make<ChuanTouTag>},
    {"Ninja1Tag", Make<Ninja1Tag>},
    {"Ninja2Tag", Make<Ninja2Tag>},
    {"Ninja3Tag", Make<Ninja3Tag>},
    {"GiantTag", Make<GiantTag>},
    {"HandCardTag", Make<HandCardTag>},
    {"GuWuTag", Make<GuWuTag>},
    {"TimeCapsuleTag", Make<TimeCapsuleTag>},
    {"concealed.CarryingThingTag", Make<CarryingThingTag>},
};

}  // namespace

// An unknown id gives null silently, but a row whose class is not in the table is logged as well,
// so callers must check the result either way.
TagPtr TagFactory::CreateBlank(const std::string& tId, int turnCount) {
    const TagVo* cfg = CardTables::GetTag(tId);
    if (!cfg) return nullptr;
    for (const TagClass& known : tagClasses) {
        if (known.name == cfg->tagClass) return known.make(*cfg, turnCount);
    }
    engine::Log::Error("不存在的词缀类:" + cfg->tagClass);
    return nullptr;
}

TagPtr TagFactory::CreateTag(const std::string& tId, int turnCount, const std::vector<int>& initParams) {
    TagPtr tag = CreateBlank(tId, turnCount);
    if (tag) tag->Init(initParams);
    return tag;
}

std::set<std::string> TagFactory::ClassNames() {
    std::set<std::string> names;
    for (const TagClass& known : tagClasses) names.emplace(known.name);
    return names;
}

// Listed ids are taken as they stand, so an id listed twice is a candidate twice. In the other
// mode each row of the matching type enters once.
std::string TagFactory::GetTagId(const TagSelectorCfg& selector) {
    std::vector<std::string> candidates;
    if (selector.mode == TagSelectorCfg::ByTagId) {
        candidates = selector.tagIds;
    } else {
        for (const auto& [id, row] : CardTables::AllTags()) {
            if (row.tagType == selector.tagType) candidates.push_back(id);
        }
    }
    // Draws with the run's own generator, so each call may advance the state that the run's later
    // draws depend on.
    return RandomTools::RandomOne(candidates, &RunCards().Random);
}

}  // namespace duskvale
