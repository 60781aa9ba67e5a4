#include "game/rules/run/KillRewards.h"

#include "game/data/config/JiYiCfgManager.h"
#include "game/data/ids/MonsterIds.h"
#include "game/framework/base/EM.h"
#include "game/rules/border/Board.h"
#include "game/rules/cards/CardEvents.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/BaseMapData.h"

namespace duskvale {

void KillRewards::Init() {
    EM::Add<CardDieData>({}, [](const CardDieData& death) {
        if (!BaseMapData::Instance) return;
        const BaseMapData& run = Run();
        if (!run.HasKillRewards()) return;
        if (run.chapterId <= 0 || !death.card->IsMonster()) return;
        if (!death.sourceOwner || death.sourceOwner != RoleCard::Me) return;
        SelfKillMonster(RoleCard::Me, std::static_pointer_cast<BaseMonster>(death.card));
    });
}

void KillRewards::SelfKillMonster(const RolePtr& killer, const MonsterPtr& monster) {
    BaseMapData& run = Run();
    // Taking the blow back and striking again brings nothing new.
    TinyMT32Random luck = run.Aside(*monster);
    if (monster->HasSole() && !run.player.souls.contains(monster->Id())) {
        const double chance = killer->soulPro * (monster->IsBoss() ? 2.0f : 1.0f);
        const double draw = luck.NextDouble();
        // The piglet's soul is certain.
        if ((monster->Id() == MonsterIds::Piglet ? 0 : draw) < chance) run.FoundSoul(monster->Id());
    }
    run.AddExp(monster->GetBaseVal());

    const JiYiPartCfg* part = JiYiCfgManager::GetMonsterPart(monster->Id());
    if (part && !run.player.fragments.contains(part->id) && luck.Next(1, 100) < 5) {
        run.FoundFragment(part->id);
    }
    run.MasterMonsterKilled(*monster, Board().GetCellView(monster->Pos()));
}

}  // namespace duskvale
