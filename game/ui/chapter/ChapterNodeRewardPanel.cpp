#include "game/ui/chapter/ChapterNodeRewardPanel.h"

#include "game/data/config/ChapterCfg.h"
#include "game/framework/Extends.h"
#include "game/framework/MonoBind.h"
#include "game/framework/Scroll.h"
#include "game/framework/UIM.h"
#include "game/progression/goods/GameGoods.h"

namespace duskvale {

void ChapterNodeRewardPanel::Parts(MonoBind& bind) {
    bind("scroll", scroll);
}

void ChapterNodeRewardPanel::OnCreated() {
    const auto close = [this] { UIM::CloseWindow(cfg.name); };
    Extends::AddClick(mask->object(), close, false);
    scroll->InitCell();
}

void ChapterNodeRewardPanel::SetData(int chapterId, int nodeNo, int difficulty) {
    scroll->ClearData();
    const ChapterNodeVo* node = ChapterCfgManager::GetChapterNode(chapterId, nodeNo);
    if (!node || difficulty < 0 || difficulty >= static_cast<int>(node->fReward.size())) return;
    for (const RewardItemVo& item : node->fReward[static_cast<std::size_t>(difficulty)])
        scroll->AddData(ScrollData::Of(GameGoods::Create(item)));
}

}  // namespace duskvale
