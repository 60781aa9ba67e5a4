#include "server/Routes.h"

#include "game/protocol/RequestText.h"
#include "game/protocol/Requests.h"
#include "server/Call.h"

namespace duskvale::server {

template <class Request>
static Request Read(const Call& call) {
    try {
        return ReadRequest<Request>(call.text, call.query);
    } catch (const std::exception&) {
        throw BadRequest("请求无法识别");
    }
}

// Leads a request to its Answer(Call&, const Request&), which stands in a file of server/handlers.
template <class Request>
static Route To() {
    void Answer(Call&, const Request&);
    return {&Request::at, [](Call& call) { Answer(call, Read<Request>(call)); }};
}

// Every request of the game.
// clang-format off
static const Route routes[] = {
    To<Requests::LoginAccount>(),
    To<Requests::Login>(),
    To<Requests::SyncPlayerData>(),
    To<Requests::LostAnswer>(),
    To<Requests::GetHunHuo>(),
    To<Requests::GetZones>(),
    To<Requests::AchieveData>(),
    To<Requests::GetLotteryData>(),
    To<Requests::UpdateNickname>(),
    To<Requests::UpdateAdornment>(),
    To<Requests::CardScore>(),
    To<Requests::LoginCode>(),
    To<Requests::BindCode>(),
    To<Requests::BindPhoneNo>(),
    To<Requests::PostAge>(),
    To<Requests::GuideComplete>(),
    To<Requests::GuideStepComplete>(),
    To<Requests::GameStart>(),
    To<Requests::GameOver>(),
    To<Requests::RefreshStore>(),
    To<Requests::AchieveComplete>(),
    To<Requests::SoulCollect>(),
    To<Requests::JiYiPartCollect>(),
    To<Requests::ChapterNodeReward>(),
    To<Requests::UnlockRole>(),
    To<Requests::RoleUpgrade>(),
    To<Requests::CardUpgrade>(),
    To<Requests::EditCardSet>(),
    To<Requests::SwitchCardSet>(),
    To<Requests::CollectReward>(),
    To<Requests::GetSoulReward>(),
    To<Requests::SycSoulReward>(),
    To<Requests::FuWenEquip>(),
    To<Requests::FuWenUpgrade>(),
    To<Requests::FuWenHuiShou>(),
    To<Requests::FuWenMerge>(),
    To<Requests::GetMallData>(),
    To<Requests::RefreshMall>(),
    To<Requests::BuyGoods>(),
    To<Requests::ChouKa>(),
    To<Requests::GetMailList>(),
    To<Requests::ReadMail>(),
    To<Requests::GetMailGoods>(),
    To<Requests::DelMail>(),
    To<Requests::AdClick>(),
    To<Requests::AdShow>(),
    To<Requests::AdReward>(),
    To<Requests::RefreshTaskData>(),
    To<Requests::ReceiveTaskReward>(),
    To<Requests::ReceiveActiveReward>(),
    To<Requests::GetUserSupplyRewardData>(),
    To<Requests::GetTodayChallenge>(),
    To<Requests::GetRankData>(),
    To<Requests::InitRankData>(),
    To<Requests::GetPvpReports>(),
    To<Requests::GetPvpRecord>(),
};
// clang-format on

const Route* FindRoute(const std::string& method, const std::string& path) {
    for (const Route& route : routes) {
        const bool isGet = route.at->method == HttpEventConfig::Get;
        if (path == route.at->path && method == (isGet ? "GET" : "POST")) return &route;
    }
    return nullptr;
}

}  // namespace duskvale::server
