#include "game/ui/summon/ChouKaHelp.h"

#include <algorithm>
#include <cstdio>

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/ui/summon/ChouKaManager.h"

namespace duskvale {

// Without needless zeros: 60%, 2.53%.
static std::string Percent(float value) {
    char text[16];
    std::snprintf(text, sizeof text, "%.3g%%", static_cast<double>(value));
    return text;
}

void ChouKaHelp::Describe(engine::Fields& fields) {
    fields("rate1", rate[0])("rate2", rate[1])("rate3", rate[2])("rate4", rate[3])("rate5", rate[4]);
    fields("closeBtn", closeBtn)("countText", countText)("bestRate", bestRate)("promiseIcon", icon);
}

void ChouKaHelp::OnCreated() {
    CloseWith(*closeBtn, *this);
}

void ChouKaHelp::OpenHelp() {
    const std::vector<float> rates = ChouKaManager::GetRate();
    for (std::size_t i = 0; i < std::min(rate.size(), rates.size()); ++i) rate[i]->SetText(Percent(rates[i]));
    const auto [count, rarity] = ChouKaManager::BiChuShuoMing();
    countText->SetText("*每" + std::to_string(count) + "抽必出");
    icon->sprite = RM::GetSprite(ChouKaManager::TypeToImageName(rarity));
    bestRate->SetText("算上必出，平均" + Percent(ChouKaManager::GetBestRate()));
}

}  // namespace duskvale
