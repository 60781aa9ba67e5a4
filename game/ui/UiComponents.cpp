#include "game/ui/UiComponents.h"

#include "engine/assets/Components.h"
#include "game/ui/ItemTips.h"
#include "game/ui/RewardItem.h"
#include "game/ui/RewardItemCell.h"
#include "game/ui/chapter/ChapterBossItem.h"
#include "game/ui/chapter/ChapterDifficultyBtn.h"
#include "game/ui/chapter/ChapterSelectWindow.h"
#include "game/ui/collection/AchievePanel.h"
#include "game/ui/collection/AchieveTip.h"
#include "game/ui/collection/Book.h"
#include "game/ui/collection/CrystalBookPanel.h"
#include "game/ui/collection/JiyiOriginPanel.h"
#include "game/ui/collection/SJPanel.h"
#include "game/ui/collection/SJRewardCell.h"
#include "game/ui/decks/CardFilter.h"
#include "game/ui/decks/CardGroupList.h"
#include "game/ui/decks/EditCardGroup.h"
#include "game/ui/decks/SelectCardGroup.h"
#include "game/ui/endless/EndlessBuffPanel.h"
#include "game/ui/endless/EndlessSelectWindow.h"
#include "game/ui/endless/GameRewardPanel.h"
#include "game/ui/endless/QianghuaShuxingPanel.h"
#include "game/ui/endless/StepStars.h"
#include "game/ui/guide/Finger.h"
#include "game/ui/guide/OperationGuide.h"
#include "game/ui/lobby/LobbyWindow.h"
#include "game/ui/lobby/NameSelectPanel.h"
#include "game/ui/lobby/ShiBanBtn.h"
#include "game/ui/mail/MailPanel.h"
#include "game/ui/mall/MysteryShop.h"
#include "game/ui/mall/PriceShops.h"
#include "game/ui/pvp/PvpMatchPanels.h"
#include "game/ui/pvp/PvpReportWindow.h"
#include "game/ui/pvp/PvpViews.h"
#include "game/ui/rank/RankPanel.h"
#include "game/ui/role/FuWenBtn.h"
#include "game/ui/role/FuwenEquip.h"
#include "game/ui/role/RoleSelectWindow.h"
#include "game/ui/role/RoleView.h"
#include "game/ui/role/RoleViewContent.h"
#include "game/ui/role/UpgradeRolePanel.h"
#include "game/ui/run/CrystalRemark.h"
#include "game/ui/run/Darkness.h"
#include "game/ui/run/DelCardPanel.h"
#include "game/ui/run/FootPanel.h"
#include "game/ui/run/GameControlAble.h"
#include "game/ui/run/HandCardPanel.h"
#include "game/ui/run/HandCardView.h"
#include "game/ui/run/ListCard.h"
#include "game/ui/run/NewTagTips.h"
#include "game/ui/run/RewardPanel.h"
#include "game/ui/run/RoundCount.h"
#include "game/ui/run/StorePanel.h"
#include "game/ui/run/TimeProBar.h"
#include "game/ui/run/TurnIcon.h"
#include "game/ui/run/UndoButton.h"
#include "game/ui/run/UnlockCardPanel.h"
#include "game/ui/runes/FuWenCell.h"
#include "game/ui/runes/FuWenFastHuiShou.h"
#include "game/ui/runes/FuWenTips.h"
#include "game/ui/settings/AvatarSelectPanel.h"
#include "game/ui/shell/MainUI.h"
#include "game/ui/story/StoryStartPanel.h"
#include "game/ui/summon/ChouKaBuy.h"
#include "game/ui/summon/ChouKaRewardItem.h"
#include "game/ui/tasks/SupplyPass.h"
#include "game/ui/tasks/TaskPanel.h"
#include "game/ui/title/ChangeServerPanel.h"
#include "game/ui/title/IndexPanel.h"
#include "game/ui/title/MonsterAnimation.h"

namespace duskvale {

void AddUiComponents() {
    using engine::Components;
    Components::Add<AchieveItem>("AchieveItem");
    Components::Add<AchieveTip>("AchieveTip");
    Components::Add<BookItemCell>("BookItemCell");
    Components::Add<BookItemDescribe>("BookItemDescribe");
    Components::Add<CardBtn>("CardBtn");
    Components::Add<CardFilter>("CardFilter");
    Components::Add<CardGroupBtn>("CardGroupBtn");
    Components::Add<CardGroupBtn2>("CardGroupBtn2");
    Components::Add<ChapterBossItem>("ChapterBossItem");
    Components::Add<ChapterDifficultyBtn>("ChapterDifficultyBtn");
    Components::Add<ChouKaRewardItem>("ChouKaRewardItem");
    Components::Add<ContinueBtn>("ContinueBtn");
    Components::Add<CrystalBoolItem>("CrystalBoolItem");
    Components::Add<CrystalRemark>("CrystalRemark");
    Components::Add<DiamondCost>("DiamondCost");
    Components::Add<EndlessBuffItem>("EndlessBuffItem");
    Components::Add<EndlessSelectCell>("EndlessSelectCell");
    Components::Add<EndlessLobbyBtn>("EndlessLobbyBtn");
    Components::Add<Darkness>("Darkness");
    Components::Add<Finger>("Finger");
    Components::Add<FootPanel>("FootPanel");
    Components::Add<FuWenBtn>("FuWenBtn");
    Components::Add<FuWenCell>("FuWenCell");
    Components::Add<FuWenFastHuiShou>("FuWenFastHuiShou");
    Components::Add<FuWenTips>("FuWenTips");
    Components::Add<FuwenEquip>("FuwenEquip");
    Components::Add<GameControlAble>("GameControlAble");
    Components::Add<GameRewardPanel>("GameRewardPanel");
    Components::Add<GameServerItem>("GameServerItem");
    Components::Add<HandCardPanel>("HandCardPanel");
    Components::Add<HandCardView>("HandCardView");
    Components::Add<IndexPanel>("IndexPanel");
    Components::Add<ItemTips>("ItemTips");
    Components::Add<JiyiPartCell>("JiyiPartCell");
    Components::Add<ListCard>("ListCard");
    Components::Add<MailItemCell>("MailItemCell");
    Components::Add<MonsterAnimation>("MonsterAnimation");
    Components::Add<MysteryShop>("MysteryShop");
    Components::Add<NameSelectItem>("NameSelectItem");
    Components::Add<NewTagTips>("NewTagTips");
    Components::Add<OperationGuide>("OperationGuide");
    Components::Add<PartPanel>("PartPanel");
    Components::Add<PlayerResSelectCell>("PlayerResSelectCell");
    Components::Add<PurchaseDiamondItem>("PurchaseDiamondItem");
    Components::Add<PurchaseMysteryItem>("PurchaseMysteryItem");
    Components::Add<PurchasePackageItem>("PurchasePackageItem");
    Components::Add<PvpInfoTextBox>("PvpInfoTextBox");
    Components::Add<PvpMatchingPanel>("PvpMatchingPanel");
    Components::Add<PvpMatchSuccessPanel>("PvpMatchSuccessPanel");
    Components::Add<PvpReportItem>("PvpReportItem");
    Components::Add<PvpRoleCardView>("PvpRoleCardView");
    Components::Add<PvpTierView>("PvpTierView");
    Components::Add<QianghuaShuxingCell>("QianghuaShuxingCell");
    Components::Add<RankUserCell>("RankUserCell");
    Components::Add<RewardItem>("RewardItem");
    Components::Add<RewardItemCell>("RewardItemCell");
    Components::Add<RolePanel>("RolePanel");
    Components::Add<RoleView>("RoleView");
    Components::Add<RoleViewContent>("RoleViewContent");
    Components::Add<ShiBanBtn>("ShiBanBtn");
    Components::Add<ShopItem>("ShopItem");
    Components::Add<SJRewardCell>("SJRewardCell");
    Components::Add<StepStars>("StepStars");
    Components::Add<StorePanel>("StorePanel");
    Components::Add<StoryController>("StoryController");
    Components::Add<SupplyRewardItem>("SupplyRewardItem");
    Components::Add<SupplyRewardItemCell>("SupplyRewardItemCell");
    Components::Add<SupplyRewardTab>("SupplyRewardTab");
    Components::Add<TaskCell>("TaskCell");
    Components::Add<TimeProBar>("TimeProBar");
    Components::Add<RoundCount>("RoundCount");
    Components::Add<TurnIcon>("TurnIcon");
    Components::Add<UndoButton>("UndoButton");
    Components::Add<UpgradeItem>("UpgradeItem");
    Components::Add<ZhangjieBtn>("ZhangjieBtn");
}

}  // namespace duskvale
