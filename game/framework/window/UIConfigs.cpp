#include "game/framework/window/UIConfigs.h"

#include <string>
#include <vector>

#include "game/framework/window/UIM.h"

namespace duskvale {
namespace {

using Open = WindowOpenMovie;
using Close = WindowCloseMovie;

struct Row {
    const char* name;
    const char* path;
    int layer;
    Open openMovie = Open::None;
    Close closeMovie = Close::None;
    std::vector<std::string> groups = {};  // bundles that the window shows sprites of
};

// Layer 0 has the full screens, 1 to 3 panels and popups, 4 what guides and warns, 5 the questions before all others.
// clang-format off
const std::vector<Row> rows = {
    {"MainUi", "mainUI", 0},
    {"lobby", "lobbyWindow", 0, Open::None, Close::None, {"role_atlas", "bg_atlas"}},
    {"AchievePanel", "achievePanel", 0},
    {"upgradeWindow", "upgradeStoreWindow", 0, Open::None, Close::None, {"upgrade_store_atlas", "cards_atlas"}},
    {"UpgradeConfirm", "upgradeConfirm", 3, Open::Scale},
    {"book", "bookPanel", 0, Open::None, Close::None, {"cards_atlas"}},
    {"SoulPanel", "SoulPanel", 2, Open::None, Close::None, {"shouji_atlas"}},
    {"SoulHelpPanel", "SoulHelpPanel", 3, Open::Scale, Close::Scale},
    {"LuckyHelp", "luckyHelpPanel", 3, Open::Scale, Close::Scale},
    {"SJPanel", "shoujiPanel", 2, Open::None, Close::None, {"shouji_atlas"}},
    {"JiyiOriginPanel", "partOriginPanel", 3, Open::None, Close::None, {"shouji_atlas"}},
    {"SJRewardPanel", "shoujiRewardPanel", 3, Open::None, Close::None, {"shouji_atlas"}},
    {"AdConfirm", "adConfirm", 3, Open::Scale, Close::None, {"ad_atlas"}},
    {"Confirm", "confirm", 5, Open::Scale},
    {"UserSettingPanel", "userSettingPanel", 1, Open::Scale, Close::Scale, {"setting_panel_atlas", "role_atlas"}},
    {"AvatarSelectPanel", "avatarSelectPanel", 2, Open::Scale, Close::Scale, {"setting_panel_atlas", "role_atlas"}},
    {"RewardPanel", "rewardPanel", 3, Open::None, Close::None, {"reward_panel_atlas"}},
    {"AdWindow", "AdWindow", 3, Open::Scale, Close::Scale},
    {"HunHuoWindow", "hunHuoWindow", 3, Open::Scale, Close::Scale},
    {"QuestionPanel", "questionPanel", 1, Open::Scale, Close::Scale, {"question_atlas"}},
    {"DelCardPanel", "delCardPanel", 2, Open::Scale},
    {"TavikShiming", "Shiming", 4, Open::Scale},
    {"ChapterSelectWindow", "chapterSelectWindow", 0, Open::None, Close::None, {"zhuxian_atlas", "cards_atlas"}},
    {"roleSelect", "roleSelectWindow", 0, Open::None, Close::None, {"role_panel_atlas", "role_atlas", "card_group_atlas"}},
    {"UpgradeRolePanel", "UpgradeRolePanel", 1, Open::Scale, Close::Scale, {"role_panel_atlas", "role_atlas", "shouji_atlas"}},
    {"game", "gameWindow", 0, Open::None, Close::None, {"game_atlas", "cards_atlas", "store_atlas", "role_atlas", "effect_atlas"}},
    {"eop", "endlessOverPanel", 3},
    {"SettlmentWindow", "SettlementWindow", 1},
    {"GameOverPanel", "gameOverPanel", 2},
    {"CardDescribeWindow", "windowCardDescribe", 2},
    {"GuidePanel", "guidePanel", 4},
    {"MoveGuide", "moveGuide", 3},
    {"CrystalBookPanel", "crystalBookPanel", 1},
    {"StoryStartPanel", "StoryStartPanel", 0, Open::None, Close::None, {"cg_start_atlas"}},
    {"FuwenPanel", "fuwenMainPanel", 1, Open::None, Close::None, {"fuwen_atlas"}},
    {"FuwenInfo", "fuwenInfo", 2, Open::Scale, Close::Scale, {"shouji_atlas"}},
    {"FuwenUpgrade", "fuwenUpgrade", 2, Open::Scale, Close::Scale, {"shouji_atlas"}},
    {"endlessBuffPanel", "endlessBuffPanel", 1, Open::Scale},
    {"QianghuaShuxingPanel", "QianghuaShuxing", 1},
    {"EndlessStarCompletedPanel", "endlessLevelStartCompleted", 2, Open::None, Close::Scale},
    {"EndlessSelectWindow", "endlessSelectWindow", 0, Open::None, Close::None, {"endless_atlas", "game_atlas"}},
    {"RankPanel", "rankPanel", 2, Open::None, Close::None, {"rank_atlas"}},
    {"ChallengePanel", "challengePanel", 2, Open::Scale, Close::Scale, {"tiaozhan_atlas"}},
    {"TaskCheckPanel", "taskCheckPanel", 1, Open::None, Close::None, {"crystal_atlas"}},
    {"Yinsi", "yinsi", 5},
    {"UnlockCardPanel", "unlockCardPanel", 1, Open::Scale, Close::Scale},
    {"DayMainPanel", "dayMainPanel", 1, Open::Scale},
    {"TaskPanel", "taskPanel", 1, Open::None, Close::None, {"day_atlas", "shouji_atlas"}},
    {"DayPanel", "dayPanel", 1, Open::Scale, Close::Scale, {"day_atlas", "shouji_atlas"}},
    {"OrderSupplyPanel", "orderSupplyPanel", 2, Open::Scale, Close::Scale, {"day_atlas", "shouji_atlas"}},
    {"StartPanel", "startPanel", 1},
    {"TavikLogin", "login", 2, Open::Scale},
    {"TavikTrueName", "trueName", 2, Open::Scale},
    {"PhoneNoBindPanel", "bindPanel", 2, Open::Scale},
    {"nameSelectPanel", "nameSelectPanel", 2, Open::None, Close::None, {"name_atlas"}},
    {"PurchaseWindow", "purchaseWindow", 3, Open::None, Close::None, {"shangcheng_atlas"}},
    {"CardGroupWindow", "cardGroupList", 2, Open::None, Close::None, {"card_group_atlas", "upgrade_store_atlas", "cards_atlas"}},
    {"CardGroupEditWindow", "cardGroupEdit", 2},
    {"CardGroupRename", "cardGroupRename", 3, Open::Scale, Close::Scale},
    {"CardGroupSelectList", "cardGroupSelectList", 3, Open::Scale, Close::Scale, {"card_group_atlas", "upgrade_store_atlas", "cards_atlas"}},
    {"chpaterNodeReward", "chapterNodeRewardPanel", 2},
    {"ChouKaPanel", "choukaPanel", 2, Open::None, Close::None, {"chouka_atlas"}},
    {"ChouKaRewardPanel", "choukaRewardPanel", 3, Open::None, Close::None, {"chouka_atlas"}},
    {"ChouKaBuy", "choukaBuy", 2, Open::Scale, Close::Scale, {"chouka_atlas"}},
    {"ChouKaHelp", "choukaHelpPanel", 3, Open::Scale, Close::Scale},
    {"MailPanel", "mailPanel", 2, Open::Scale, Close::Scale, {"mail_atlas", "shouji_atlas", "day_atlas"}},
    {"MailInfoPanel", "mailInfoPanel", 3, Open::Scale, Close::Scale},
    {"PvpWindow", "pvpWindow", 1, Open::None, Close::None, {"pvp_window_atlas", "role_panel_atlas"}},
    {"PvpLevelInfoWindow", "pvpLevelInfoWindow", 2, Open::Scale, Close::Scale, {"pvp_window_atlas"}},
    {"PvpReportWindow", "pvpReportWindow", 2, Open::Scale, Close::Scale, {"pvp_window_atlas"}},
    {"PvpResultWindow", "pvpResultWindow", 2, Open::None, Close::None, {"pvp_window_atlas"}},
    {"AdventurePanel", "adventurePanel", 1, Open::None, Close::None, {"adventure_atlas"}},
    {"PvpGuideWindow", "pvpGuide", 2, Open::None, Close::None, {"game_atlas"}},
    {"ChangeServerPanel", "changeServerPanel", 3, Open::None, Close::None, {"role_atlas"}},
    {"AnnouncementPanel", "announcementPanel", 3},
};
// clang-format on

}  // namespace

void UIConfigs::InitUICfg() {
    for (const Row& row : rows) {
        UICfg cfg;
        cfg.name = row.name;
        cfg.path = row.path;
        cfg.isBase = cfg.name == "MainUi";
        cfg.layer = row.layer;
        cfg.openMovie = row.openMovie;
        cfg.closeMovie = row.closeMovie;
        for (const std::string& group : row.groups) cfg.resConfigs.push_back({group, {{group}}});
        UIM::Config(std::move(cfg));
    }
}

}  // namespace duskvale
