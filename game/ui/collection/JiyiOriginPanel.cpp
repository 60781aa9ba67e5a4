#include "game/ui/collection/JiyiOriginPanel.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "engine/ui/ScrollView.h"
#include "game/data/LangTools.h"
#include "game/data/config/CardTables.h"
#include "game/data/config/JiYiCfgManager.h"
#include "game/data/stores/UserJiYiPartData.h"
#include "game/data/stores/UserMonsterData.h"
#include "game/framework/widget/Scroll.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"

namespace duskvale {

void JiyiPartCell::Describe(engine::Fields& fields) {
    fields("jiyiName", jiyiName)("origin", origin)("state", state);
}

void JiyiPartCell::RefreshData(const ScrollData& data, int index) {
    constexpr float missing = 0.7f;
    IScrollCell::RefreshData(data, index);
    const auto* shown = data.As<Data>();
    if (!shown) return;
    jiyiName->SetText(shown->name);
    origin->SetText(shown->origin);
    state->SetActive(shown->isComplete);
    jiyiName->color.a = origin->color.a = shown->isComplete ? 1 : missing;
}

void JiyiOriginPanel::Describe(engine::Fields& fields) {
    fields("scroll", scroll)("scroll", view)("closeBtn", closeBtn);
}

void JiyiOriginPanel::OnCreated() {
    CloseWith(*closeBtn, *this);
}

void JiyiOriginPanel::OpenOrigin(int group) {
    std::vector<JiyiPartCell::Data> fragments;
    for (const JiYiPartCfg* part : JiYiCfgManager::GetAllByGroup(group))
        fragments.push_back({part->Name(), "来源: " + part->originRemark, UserJiYiPartData::CheckState(part->id)});
    Show(fragments);
}

void JiyiOriginPanel::OpenOrigin() {
    std::vector<const MonsterVo*> monsters;
    for (const auto& [id, monster] : CardTables::AllMonsters())
        if (monster.hasSoul) monsters.push_back(&monster);
    std::ranges::sort(monsters, {}, &MonsterVo::id);
    std::vector<JiyiPartCell::Data> souls;
    for (const MonsterVo* monster : monsters) {
        const std::string name = LangTools::GetLocalString(monster->nameKey);
        souls.push_back({name + "之魂", "战胜" + name + "有概率获得", UserMonsterData::GetSoul(monster->id) > 0});
    }
    Show(souls);
}

void JiyiOriginPanel::Show(const std::vector<JiyiPartCell::Data>& list) {
    scroll->ClearData();
    std::vector<ScrollData> rows;
    for (const auto& each : list) rows.push_back(ScrollData::Of(each));
    scroll->AddDataList(rows);
    view->JumpToStart();
}

}  // namespace duskvale
