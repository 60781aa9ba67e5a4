#include "game/ui/start/GameMain.h"

#include <algorithm>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/Engine.h"
#include "engine/base/Log.h"
#include "game/data/config/GameConfig.h"
#include "game/data/stores/DataManager.h"
#include "game/data/stores/UserInfoData.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/save/GlobalData.h"
#include "game/framework/save/PlayerPrefsTools.h"
#include "game/framework/time/StartTimes.h"
#include "game/framework/window/Confirm.h"
#include "game/framework/window/StartTrouble.h"
#include "game/framework/window/UIM.h"
#include "game/net/NetHost.h"
#include "game/net/NetTables.h"
#include "game/net/SendEventLogic.h"
#include "game/net/ads/AdOffer.h"
#include "game/net/ads/RewardAdManager.h"
#include "game/net/platform/PlatformConfig.h"
#include "game/protocol/Codes.h"
#include "game/protocol/Requests.h"
#include "game/rules/run/GameLogic.h"
#include "game/ui/ads/AdConfirm.h"
#include "game/ui/challenge/ChallengePanel.h"
#include "game/ui/collection/SoulPanel.h"
#include "game/ui/decks/UpgradeConfirm.h"
#include "game/ui/mail/MailManager.h"
#include "game/ui/mall/Purchases.h"
#include "game/ui/pvp/PvpDataCenter.h"
#include "game/ui/pvp/PvpPlayback.h"
#include "game/ui/pvp/PvpReportWindow.h"
#include "game/ui/pvp/PvpResultWindow.h"
#include "game/ui/rank/RankManager.h"
#include "game/ui/run/RunFlow.h"
#include "game/ui/shell/MainUI.h"
#include "game/ui/start/Main.h"
#include "game/ui/start/ScreenHost.h"
#include "game/ui/story/StoryStartPanel.h"
#include "game/ui/summon/ChouKaManager.h"
#include "game/ui/title/AccountWindows.h"
#include "game/ui/title/IndexPanel.h"

namespace duskvale {

namespace {

bool configInitState = false, resInitState = false;
PerPlayer<bool> isWholeAsked;

void LoadDeviceData() {
    constexpr int pauseMs = 100;
    if (GlobalData::Instance) return;
    PlayerPrefsTools::InitSaveNode<GlobalData>("global", pauseMs, PlayerPrefsTools::OftenHandler::SaveInMemory, true);
}

}  // namespace

void GameMain::LoadFiles(const std::vector<ResLoadManager::ResConfig>& group, const std::function<void()>& next,
                         const std::function<void(float)>& progress) {
    ResLoadManager::LoadGroup(
        group,
        [group, next, progress](const ResLoadManager::BundleList& bundles) {
            if (std::find(bundles.begin(), bundles.end(), nullptr) == bundles.end()) return next();
            StartTrouble::Show(StartTrouble::damagedFiles,
                               [group, next, progress] { LoadFiles(group, next, progress); });
        },
        progress);
}

void GameMain::InitRes() {
    configInitState = resInitState = false;
    std::vector<ResLoadManager::ResConfig> groups = {{"prefabs"}};
    for (const char* atlas :
         {"lobby_atlas", "bg_atlas", "com_ui_atlas", "item_atlas", "part_atlas", "achievenment_atlas", "cards_atlas"})
        groups.push_back({atlas, {{atlas}}});
    for (const char* other : {"configs", "audios", "game_cards"}) groups.push_back({other});
    LoadFiles(groups, ResInited, IndexPanel::SetPro);
    InitGameConfig();
}

void GameMain::InitGameConfig() {
    EM::AddOnce<ConfigSynced>({}, OnSyncComplete);
    GameConfig::SyncConfig();
}

void GameMain::ResInited() {
    StartTimes::Passed("assets");
    resInitState = true;
    if (configInitState) GameInit();
}

void GameMain::OnSyncComplete() {
    engine::Log::Info("配置是否本地完成True");
    StartTimes::Passed("configuration");
    configInitState = true;
    if (resInitState) GameInit();
}

void GameMain::GameInit() {
    NetHost::Install(std::make_unique<ScreenHost>());
    namespace Codes = Constants::ReceiveEventCode;
    NetTables::NetInit(Main::main->http, {{Codes::UpgradeCardResult, UpgradeConfirm::CardUpgradeResult},
                                          {Codes::BuyGoodsResult, Purchases::BuyGoodsResult},
                                          {Codes::RankData, RankManager::RankData},
                                          {Codes::TodayChallenge, ChallengePanel::ChallengeUpdate},
                                          {Codes::StoreRefreshResult, RunFlow::StoreRefreshResult},
                                          {Codes::GetSoulReward, SoulPanel::SoulRewardTaken},
                                          {Codes::LotteryData, ChouKaManager::LotteryDataResult},
                                          {Codes::ChouKaReceived, ChouKaManager::ChouKaResult},
                                          {Codes::UserMailList, MailManager::MailList},
                                          {Codes::MailInfo, MailManager::MailDetails},
                                          {Codes::MailRewardResult, MailManager::MailRewardResult},
                                          {Codes::MailDelResult, MailManager::MailDelResult},
                                          {Codes::AdCheckResult, AdOffer::AdCheckResult},
                                          {Codes::PvpReport, PvpReportWindow::UpdatePvpReportData},
                                          {Codes::PvpRecord, PvpPlayback::OnRecord}});
    RewardAdManager::make = [] { return std::make_unique<AdObject>(); };
    GameLogic::Init();
    PvpDataCenter::Init();
    PvpResultWindow::Init();
    LoadDeviceData();
    StartTimes::Passed("services");
    Main::main->EnterGame();
}

void GameMain::Login() {
    LoadDeviceData();
    const std::optional<int>& user = GlobalData::Instance->nowUserId;
    if (!user) return UIM::Open<StartPanel>();
    LoginVo login = SendEventLogic::DeviceLogin();
    login.channelId = PlatformConfig::TapTap;
    login.userId = user;
    SendEventLogic::Ask(Requests::Login{login});
}

void GameMain::TimeOut() {
    const auto answer = [](bool isWaiting) {
        if (!isWaiting) engine::Engine::Get().Quit();
    };
    Confirm::Open("网络请求超时，请检查网络连接，是否继续等待？", answer, true);
}

void GameMain::SyncPlayerDataOver() {
    const auto text = [](bool open) { return std::string(open ? "True" : "False"); };
    const bool isShell = UIM::IsShow<MainUI>(), isStory = UIM::IsShow<StoryStartPanel>();
    if (isShell || isStory) {
        engine::Log::Info("不用重复初始化mainUI:" + text(isShell) + "," + text(isStory));
        return;
    }
    if (!DataManager::IsPlayable()) {
        const auto askAnew = [] { SendEventLogic::SyncPlayerData(true); };
        // What the device holds may be broken, although its versions are those of the server.
        if (!std::exchange(*isWholeAsked, true)) return askAnew();
        return NetHost::Now().StartFailed("玩家数据不完整，暂时无法进入游戏。请稍后重试。", askAnew);
    }
    StartTimes::Passed("player's data");
    UIM::Close<TavikLoginPanel>();
    UIM::Close<TavikTrueName>();
    UIM::Close<TavikShiming>();
    UIM::Close<StartPanel>();
    const bool isNew = !UserInfoData::Instance || UserInfoData::Instance->nickName.empty();
    isNew ? UIM::Open<StoryStartPanel>() : UIM::Open<MainUI>();
}

}  // namespace duskvale
