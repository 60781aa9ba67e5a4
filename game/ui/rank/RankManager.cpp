#include "game/ui/rank/RankManager.h"

#include <algorithm>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "game/data/stores/UserInfoData.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/save/GlobalData.h"
#include "game/framework/time/TimeUtil.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/framework/window/UIWait.h"
#include "game/net/NetEvents.h"
#include "game/net/Payload.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/ui/rank/RankPanel.h"

namespace duskvale {
namespace {

constexpr int lastOfFirstPage = 9;

// One board, as far as it is known.
struct RankInfo {
    double lastTime = 0;
    int day = 0;  // the clock above stands still while the device sleeps
    int end = 0;
    std::map<int, RankVo> rankList;
    std::shared_ptr<const RankVo> self;
};

// Who waits for an answer, by the pages that it must hold.
struct WaitInfo {
    std::string msgId;
    std::function<void()> callback;
};

struct Boards {
    std::map<int, RankInfo> ranks;
    std::vector<WaitInfo> waitList;
    // The window waits for the general boards.
    bool isOpening = false;
    Lifetime life;

    Boards() {
        EM::Add<RequestFailed>(life, [this](const RequestFailed& request) {
            if (request.at == &Requests::GetRankData::at) Fail();
        });
    }
    // Whoever waits looks again, and finds nothing.
    void Fail() {
        for (const WaitInfo& wait : std::exchange(waitList, {})) wait.callback();
    }
    void Answered(const std::string& msgId) {
        const auto answered = std::stable_partition(waitList.begin(), waitList.end(),
                                                    [&](const WaitInfo& wait) { return wait.msgId != msgId; });
        const std::vector<WaitInfo> ready(answered, waitList.end());
        waitList.erase(answered, waitList.end());
        for (const WaitInfo& wait : ready) wait.callback();
    }
    // False when the same is on its way already.
    bool Wait(const std::string& msgId, std::function<void()> callback) {
        const bool isNew =
            std::none_of(waitList.begin(), waitList.end(), [&](const WaitInfo& wait) { return wait.msgId == msgId; });
        waitList.push_back({msgId, std::move(callback)});
        return isNew;
    }
};
PerPlayer<Boards> boards;

RankVo WithProfile(RankVo entry) {
    if (const auto& user = UserInfoData::Instance) {
        entry.nickName = user->nickName;
        entry.avatar = user->avatar;
        entry.border = user->avatarBorder;
    }
    return entry;
}

RankVo OwnEntry(int key) {
    const auto board = boards->ranks.find(key);
    if (board != boards->ranks.end() && board->second.self) return WithProfile(*board->second.self);
    RankVo none;
    none.userId = GlobalData::Instance->nowUserId.value_or(0);
    none.ranking = none.score = -1;
    return WithProfile(none);
}

std::optional<std::vector<RankVo>> GetCacheRank(int key, int start, int end) {
    constexpr double freshSeconds = 1800;
    const auto board = boards->ranks.find(key);
    if (board == boards->ranks.end() || board->second.end < end) return std::nullopt;
    const RankInfo& info = board->second;
    if (info.day != TimeUtil::GetNowDay()) return std::nullopt;
    if (engine::Clock::MonotonicMs() / 1000.0 - info.lastTime > freshSeconds) return std::nullopt;
    std::vector<RankVo> list;
    for (auto entry = info.rankList.lower_bound(start); entry != info.rankList.end() && entry->first <= end; ++entry)
        list.push_back(entry->second);
    return list;
}

std::string MsgId(int key, int start, int end) {
    return std::to_string(key) + "_" + std::to_string(start) + "_" + std::to_string(end);
}

void Keep(RankInfo& board, const RankResultInfo& page) {
    // The board may have changed since the last page.
    if (page.start == 0) board.rankList.clear();
    board.end = page.start == 0 ? page.end : std::max(board.end, page.end);
    board.lastTime = page.createTime;
    board.day = TimeUtil::GetNowDay();
    board.self = page.self;
    for (const RankVo& entry : page.list)
        board.rankList[entry.ranking] = GlobalData::IsNowUser(entry.userId) ? WithProfile(entry) : entry;
}

void OpenPanel(GameRankType type, int chapter = 0, int floor = 0) {
    UIM::Open<RankPanel>([=](RankPanel& panel) { panel.SetType(type, chapter, floor); });
}

}  // namespace

void RankManager::GetRankData(int board, const Receiver& callback, int start, int end, GameRankType type) {
    const int key = KeyOf(board, type);
    const auto answer = [=] {
        const auto list = GetCacheRank(key, start, end);
        callback(list ? &*list : nullptr, OwnEntry(key));
    };
    if (GetCacheRank(key, start, end)) return answer();
    if (!boards->Wait(MsgId(key, start, end), answer)) return;
    type == GameRankType::Endless ? SendEventLogic::GetEndlessRankData({board, start, end})
                                  : SendEventLogic::GetRankData({board, start, end});
}

void RankManager::SetRankOld(int key) {
    boards->ranks.erase(key);
}

bool RankManager::CheckEnd(int key, int end) {
    const auto board = boards->ranks.find(key);
    return board != boards->ranks.end() && !board->second.rankList.contains(std::min(board->second.end, end));
}

void RankManager::OpenRank() {
    constexpr int seconds = 10;
    static constexpr int general[] = {1, 2, 3};
    const auto isKnown = [](int board) { return GetCacheRank(board, 0, lastOfFirstPage).has_value(); };
    if (std::all_of(std::begin(general), std::end(general), isKnown)) return OpenPanel(GameRankType::Default);
    if (std::exchange(boards->isOpening, true)) return;
    const auto fail = [] {
        boards->isOpening = false;
        GameTips::Open("数据请求失败，请重试");
    };
    UIWait::Open(seconds, "正在准备数据，请稍后...", {boards->life, fail});
    const auto answer = [=] {
        // Too late: the player does something else by now.
        if (!boards->isOpening) return;
        UIWait::Close();
        if (!std::all_of(std::begin(general), std::end(general), isKnown)) return fail();
        boards->isOpening = false;
        OpenPanel(GameRankType::Default);
    };
    if (!boards->Wait("1_2_3_", answer)) return;
    std::vector<int> triples;
    for (const int board : general) triples.insert(triples.end(), {board, 0, lastOfFirstPage});
    SendEventLogic::GetRankData(triples);
}

void RankManager::OpenLevelRankPanel(int chapter, int floor) {
    OpenPanel(GameRankType::Endless, chapter, floor);
}

void RankManager::OpenPvpRankPanel() {
    OpenPanel(GameRankType::Pvp);
}

std::pair<int, int> RankManager::GetPvpTierAndStar(int score) {
    constexpr int perTier = 1000, highest = 5;
    if (score > highest * perTier) return {highest, score - highest * perTier};
    return {score / perTier, score % perTier};
}

void RankManager::RankData(const NetEventData& event) {
    const auto pages = PayloadOf<std::vector<RankResultInfo>>(event);
    if (!pages) return boards->Fail();
    std::string all;
    for (const RankResultInfo& page : *pages) {
        const bool isEndless = page.rankType == static_cast<int>(RankType::EndlessChapter);
        const int key = isEndless ? EndlessKey(page.subType) : page.rankType;
        all += std::to_string(key) + "_";
        Keep(boards->ranks[key], page);
        boards->Answered(MsgId(key, page.start, page.end));
    }
    boards->Answered(all);
}

}  // namespace duskvale
