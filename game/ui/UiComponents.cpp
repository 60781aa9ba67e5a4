#include "game/ui/UiComponents.h"

#include "engine/assets/Components.h"
#include "game/ui/ItemTips.h"
#include "game/ui/RewardItem.h"
#include "game/ui/RewardItemCell.h"
#include "game/ui/chapter/ChapterBossItem.h"
#include "game/ui/chapter/ChapterDifficultyBtn.h"
#include "game/ui/chapter/ChapterNodeRewardPanel.h"
#include "game/ui/chapter/ChapterSelectWindow.h"
#include "game/ui/decks/CardFilter.h"
#include "game/ui/decks/CardGroupList.h"
#include "game/ui/decks/CardGroupRename.h"
#include "game/ui/decks/EditCardGroup.h"
#include "game/ui/decks/UpgradeConfirm.h"
#include "game/ui/lobby/AdventurePanel.h"
#include "game/ui/lobby/LobbyWindow.h"
#include "game/ui/lobby/MainUI.h"
#include "game/ui/lobby/NameSelectPanel.h"
#include "game/ui/lobby/ShiBanBtn.h"
#include "game/ui/role/FuWenBtn.h"
#include "game/ui/role/RoleSelectWindow.h"
#include "game/ui/role/RoleView.h"
#include "game/ui/role/RoleViewContent.h"
#include "game/ui/role/UpgradeRolePanel.h"
#include "game/ui/run/DelCardPanel.h"
#include "game/ui/run/FirstSteps.h"
#include "game/ui/run/FootPanel.h"
#include "game/ui/run/GameOverPanel.h"
#include "game/ui/run/GameWindow.h"
#include "game/ui/run/ListCard.h"
#include "game/ui/run/NewTagTips.h"
#include "game/ui/run/RewardPanel.h"
#include "game/ui/run/SettlementWindow.h"
#include "game/ui/run/TaskCheckPanel.h"
#include "game/ui/run/UnlockCardPanel.h"
#include "game/ui/story/StoryStartPanel.h"
#include "game/ui/title/AccountWindows.h"
#include "game/ui/title/ChangeServerPanel.h"
#include "game/ui/title/IndexPanel.h"
#include "game/ui/title/SoulHelp.h"

namespace duskvale {

void AddUiComponents() {
    using engine::Components;
    Components::Add<AdventurePanel>("AdventurePanel");
    Components::Add<CardFilter>("CardFilter");
    Components::Add<CardGroupBtn>("CardGroupBtn");
    Components::Add<CardGroupList>("CardGroupList");
    Components::Add<CardGroupRename>("CardGroupRename");
    Components::Add<ChangeServerPanel>("ChangeServerPanel");
    Components::Add<ChapterBossItem>("ChapterBossItem");
    Components::Add<ChapterDifficultyBtn>("ChapterDifficultyBtn");
    Components::Add<ChapterNodeRewardPanel>("ChapterNodeRewardPanel");
    Components::Add<ChapterSelectWindow>("ChapterSelectWindow");
    Components::Add<DelCardPanel>("DelCardPanel");
    Components::Add<EditCardGroup>("EditCardGroup");
    Components::Add<EndlessLobbyBtn>("EndlessLobbyBtn");
    Components::Add<FirstSteps>("FirstSteps");
    Components::Add<FootPanel>("FootPanel");
    Components::Add<FuWenBtn>("FuWenBtn");
    Components::Add<GameControlAble>("GameControlAble");
    Components::Add<GameOverPanel>("GameOverPanel");
    Components::Add<GameServerItem>("GameServerItem");
    Components::Add<GameWindow>("GameWindow");
    Components::Add<HandCardPanel>("HandCardPanel");
    Components::Add<HandCardView>("HandCardView");
    Components::Add<IndexPanel>("IndexPanel");
    Components::Add<ItemTips>("ItemTips");
    Components::Add<ListCard>("ListCard");
    Components::Add<LobbyWindow>("LobbyWindow");
    Components::Add<MainUI>("MainUI");
    Components::Add<NameSelectItem>("NameSelectItem");
    Components::Add<NameSelectPanel>("NameSelectPanel");
    Components::Add<NewTagTips>("NewTagTips");
    Components::Add<RewardItem>("RewardItem");
    Components::Add<RewardItemCell>("RewardItemCell");
    Components::Add<RewardPanel>("RewardPanel");
    Components::Add<RolePanel>("RolePanel");
    Components::Add<RoleSelectWindow>("RoleSelectWindow");
    Components::Add<RoleView>("RoleView");
    Components::Add<RoleViewContent>("RoleViewContent");
    Components::Add<SettlementWindow>("SettlementWindow");
    Components::Add<ShiBanBtn>("ShiBanBtn");
    Components::Add<ShopItem>("ShopItem");
    Components::Add<SoulHelp>("SoulHelp");
    Components::Add<StartPanel>("StartPanel");
    Components::Add<StorePanel>("StorePanel");
    Components::Add<StoryController>("StoryController");
    Components::Add<StoryStartPanel>("StoryStartPanel");
    Components::Add<TaskCheckPanel>("TaskCheckPanel");
    Components::Add<TavikLoginPanel>("TavikLoginPanel");
    Components::Add<TavikShiming>("TavikShiming");
    Components::Add<TavikTrueName>("TavikTrueName");
    Components::Add<UnlockCardPanel>("UnlockCardPanel");
    Components::Add<UpgradeConfirm>("UpgradeConfirm");
    Components::Add<UpgradeItem>("UpgradeItem");
    Components::Add<UpgradeRolePanel>("UpgradeRolePanel");
}

}  // namespace duskvale
