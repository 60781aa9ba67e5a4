#include "game/ui/chapter/ChapterNodeRewardPanel.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "game/data/config/ChapterCfg.h"
#include "game/data/goods/GameGoods.h"
#include "game/data/stores/ChapterData.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Scroll.h"
#include "game/framework/window/UIM.h"

namespace duskvale {

void ChapterNodeRewardPanel::Describe(engine::Fields& fields) {
    fields("scroll", scroll)("hint", hint);
}

void ChapterNodeRewardPanel::OnCreated() {
    const auto close = [this] { UIM::Close(*this); };
    Extends::AddClick(mask->object(), close, false).leadsBack = true;
    scroll->InitCell();
}

void ChapterNodeRewardPanel::SetData(int chapterId, int nodeNo, int difficulty) {
    scroll->ClearData();
    const ChapterNodeVo* node = ChapterCfgManager::GetChapterNode(chapterId, nodeNo);
    if (!node || difficulty < 0 || difficulty >= static_cast<int>(node->fReward.size())) return;
    const auto record = ChapterData::Instance->GetUserChapterNode(chapterId, nodeNo, difficulty);
    hint->SetText(record->rewardState == 1 ? "已领取" : "第一次击败首领后即可领取");
    const auto& rewards = node->fReward[static_cast<std::size_t>(difficulty)];
    // A few stand in the middle.
    constexpr float cell = 120;
    const auto count = static_cast<float>(rewards.size());
    const float width = count * (cell + scroll->spaceX) - scroll->spaceX;
    scroll->startX = std::max(0.f, (scroll->object().size().x - width) / 2);
    for (const RewardItemVo& item : rewards) scroll->AddData(ScrollData::Of(GameGoods::Create(item)));
}

}  // namespace duskvale
