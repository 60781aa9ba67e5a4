#include "game/ui/collection/CrystalBookPanel.h"

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "engine/ui/ScrollView.h"
#include "game/data/stores/UserLocalData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/rules/cards/RoleCrystalUtils.h"
#include "game/ui/run/CrystalRemark.h"

namespace duskvale {

void CrystalBoolItem::Describe(engine::Fields& fields) {
    fields("crystal1", crystalIcons[0])("crystal2", crystalIcons[1])("crystal3", crystalIcons[2]);
    fields("content", content)("markIcon", markIcon);
}

void CrystalBoolItem::SetData(const std::string& key, const std::string& text, bool isDiscovered) {
    constexpr float unknown = 0.35f;
    for (std::size_t i = 0; i < crystalIcons.size(); ++i)
        crystalIcons[i]->sprite = RM::GetSprite(isDiscovered ? CrystalRemark::Sprite(key[i]) : "crystal_frame");
    object().SetAlpha(isDiscovered ? 1 : unknown);
    content->SetText(isDiscovered ? text : "未知配方");
    markIcon->sprite = RM::GetSprite(isDiscovered ? "icon_correct" : "icon_question");
}

void CrystalBookPanel::Describe(engine::Fields& fields) {
    fields("close", close)("scroll", scroll)("listBox", listBox);
}

void CrystalBookPanel::OnCreated() {
    CloseWith(*close, *this);
}

void CrystalBookPanel::OnOpen() {
    PlaySound(SoundConfig::Effect::pageRoll);
    SetList();
    scroll->JumpToStart();
}

void CrystalBookPanel::SetList() {
    std::size_t row = 0;
    for (const auto& [key, formula] : RoleCrystalUtils::AllFormula) {
        if (row == listItem.size()) {
            auto* made = RM::GetPrefab<CrystalBoolItem>("crystalBoolItem");
            if (!made) return;
            Extends::SetParentInSpriteGroup(made->object(), *listBox);
            listItem.push_back(made);
        }
        listItem[row++]->SetData(key, formula.Remark, UserLocalData::CheckCrystalFormulaGains(formula.Id));
    }
}

}  // namespace duskvale
