/*
 * Registers the game's window classes with UIM in one call, which has to come before the first
 * window opens. It is the place where windows from all the separate UI folders meet, so this file
 * includes their headers and the header of UIConfigs needs none of them. The canvasBoard option is
 * read once, during that call, and decides whether the canvas variant of the run window is
 * registered ahead of the regular list.
 */
#include "game/ui/AllWindows.h"

#include "game/board/describe/CardDescribeWindow.h"
#include "game/framework/window/Confirm.h"
#include "game/framework/window/UIM.h"
#include "game/ui/SoulHelp.h"
#include "game/ui/ads/AdConfirm.h"
#include "game/ui/ads/AdWindow.h"
#include "game/ui/challenge/ChallengePanel.h"
#include "game/ui/chapter/ChapterNodeRewardPanel.h"
#include "game/ui/chapter/ChapterSelectWindow.h"
#include "game/ui/collection/AchievePanel.h"
#include "game/ui/collection/Book.h"
#include "game/ui/collection/CrystalBookPanel.h"
#include "game/ui/collection/JiyiOriginPanel.h"
#include "game/ui/collection/SJPanel.h"
#include "game/ui/collection/ShoujiRewardPanel.h"
#include "game/ui/collection/SoulPanel.h"
#include "game/ui/decks/CardGroupList.h"
#include "game/ui/decks/CardGroupRename.h"
#include "game/ui/decks/EditCardGroup.h"
#include "game/ui/decks/LuckyHelp.h"
#include "game/ui/decks/SelectCardGroup.h"
#include "game/ui/decks/UpgradeConfirm.h"
#include "game/ui/endless/EndlessBuffPanel.h"
#include "game/ui/endless/EndlessOverPanel.h"
#include "game/ui/endless/EndlessSelectWindow.h"
#include "game/ui/endless/EndlessStarCompletedPanel.h"
#include "game/ui/endless/QianghuaShuxingPanel.h"
#include "game/ui/guide/GuidePanel.h"
#include "game/ui/guide/MoveGuide.h"
#include "game/ui/lobby/AdventurePanel.h"
#include "game/ui/lobby/LobbyWindow.h"
#include "game/ui/lobby/NameSelectPanel.h"
#include "game/ui/mail/MailInfoPanel.h"
#include "game/ui/mail/MailPanel.h"
#include "game/ui/mall/HunHuoWindow.h"
#include "game/ui/mall/PurchaseWindow.h"
#include "game/ui/pvp/PvpGuidePanel.h"
#include "game/ui/pvp/PvpLevelInfoWindow.h"
#include "game/ui/pvp/PvpReportWindow.h"
#include "game/ui/pvp/PvpResultWindow.h"
#include "game/ui/pvp/PvpWindow.h"
#include "game/ui/rank/RankPanel.h"
#include "game/ui/role/RoleSelectWindow.h"
#include "game/ui/role/UpgradeRolePanel.h"
#include "game/ui/run/CanvasGameWindow.h"
#include "game/ui/run/DelCardPanel.h"
#include "game/ui/run/GameOverPanel.h"
#include "game/ui/run/GameWindow.h"
#include "game/ui/run/QuestionPanel.h"
#include "game/ui/run/RewardPanel.h"
#include "game/ui/run/SettlementWindow.h"
#include "game/ui/run/TaskCheckPanel.h"
#include "game/ui/run/UnlockCardPanel.h"
#include "game/ui/runes/FuWenInfo.h"
#include "game/ui/runes/FuWenMainPanel.h"
#include "game/ui/runes/FuWenUpgrade.h"
#include "game/ui/settings/AvatarSelectPanel.h"
#include "game/ui/settings/BindPanel.h"
#include "game/ui/settings/UserSettingPanel.h"
#include "game/ui/settings/Yinsi.h"
#include "game/ui/shell/MainUI.h"
#include "game/ui/story/StoryStartPanel.h"
#include "game/ui/summon/ChouKaBuy.h"
#include "game/ui/summon/ChouKaHelp.h"
#include "game/ui/summon/ChouKaPanel.h"
#include "game/ui/summon/ChouKaRewardPanel.h"
#include "game/ui/tasks/DayPanel.h"
#include "game/ui/tasks/SupplyPass.h"
#include "game/ui/tasks/TaskPanel.h"
#include "game/ui/title/AccountWindows.h"
#include "game/ui/title/AnnouncementPanel.h"
#include "game/ui/title/ChangeServerPanel.h"

namespace duskvale {

// Set canvasBoard before calling this, as changing it later has no effect on what was registered
// here. The canvas window must stay ahead of the long list: GameWindow is registered in both
// cases, and where two windows share a key the later one does not replace the earlier. Moved below
// the list, the canvas variant would lose to it.
void UIConfigs::InitUICfg() {
    // The first of a key counts.
    if (canvasBoard) UIM::Know<CanvasGameWindow>();
    // A new window needs its header above and its class name in this list; the include alone
    // registers nothing. The names run alphabetically, ignoring case, which makes a gap easy to
    // spot. Some classes have no header of their own name, such as StartPanel, DayMainPanel and
    // OrderSupplyPanel, because a header may declare several windows.
    UIM::Know<AchievePanel, AdConfirm, AdventurePanel, AdWindow, AnnouncementPanel, AvatarSelectPanel, BindPanel, Book,
              CardDescribeWindow, CardGroupList, CardGroupRename, ChallengePanel, ChangeServerPanel,
              ChapterNodeRewardPanel, ChapterSelectWindow, ChouKaBuy, ChouKaHelp, ChouKaPanel, ChouKaRewardPanel,
              Confirm, CrystalBookPanel, DayMainPanel, DayPanel, DelCardPanel, EditCardGroup, EndlessBuffPanel,
              EndlessOverPanel, EndlessSelectWindow, EndlessStarCompletedPanel, FuWenInfo, FuWenMainPanel, FuWenUpgrade,
              GameOverPanel, GameWindow, GuidePanel, HunHuoWindow, JiyiOriginPanel, LobbyWindow, LuckyHelp,
              MailInfoPanel, MailPanel, MainUI, MoveGuide, NameSelectPanel, OrderSupplyPanel, PurchaseWindow,
              PvpGuidePanel, PvpLevelInfoWindow, PvpReportWindow, PvpResultWindow, PvpWindow, QianghuaShuxingPanel,
              QuestionPanel, RankPanel, RewardPanel, RoleSelectWindow, SelectCardGroup, SettlementWindow,
              ShoujiRewardPanel, SJPanel, SoulHelp, SoulPanel, StartPanel, StoryStartPanel, TaskCheckPanel, TaskPanel,
              TavikLoginPanel, TavikShiming, TavikTrueName, UnlockCardPanel, UpgradeConfirm, UpgradeRolePanel,
              UserSettingPanel, Yinsi>();
}

}  // namespace duskvale
