#include "server/ranks/Ranks.h"

#include <algorithm>

#include "game/protocol/Codes.h"
#include "game/protocol/Requests.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/handlers/RoleInfo.h"
#include "server/matches/Standings.h"
#include "server/store/Player.h"
#include "server/store/Sql.h"

namespace duskvale::server {
namespace {

using engine::Json;

// How a player shows on a leaderboard.
RankVo Entry(const Call& call, RankType board, const Ranked& ranked, int place) {
    RankVo entry;
    entry.userId = ranked.player;
    entry.ranking = place;
    entry.score =
        board == RankType::Match ? MatchScore(ranked.score, call.catalogue, call.now) : static_cast<int>(ranked.score);
    if (ranked.player < 0) {
        const auto& rival = call.catalogue.Row<RivalVo>(-ranked.player);
        entry.nickName = rival.nickName;
        entry.avatar = rival.avatar;
        entry.border = rival.border;
        return entry;
    }
    Statement row = call.database.Prepare("SELECT data FROM blocks WHERE player = ? AND name = 'user'", ranked.player);
    const StartRoleInfo user = row.Step() ? Profile(Json::parse(row.Text(0))) : StartRoleInfo();
    entry.nickName = user.nickName;
    entry.avatar = user.avatar;
    entry.border = user.avatarBorder;
    return entry;
}

RankResultInfo Page(const Call& call, const Requests::GetRankData::Piece& piece) {
    const auto board = static_cast<RankType>(piece.rankType);
    RankResultInfo page;
    page.rankType = piece.rankType;
    page.subType = piece.subType.value_or(0);
    // The game knows its question again by them.
    page.start = piece.start;
    page.end = piece.end;
    // Only the boards of chapters have parts.
    const int part = board == RankType::EndlessChapter ? page.subType : 0;
    constexpr std::int64_t longest = 100;
    const int first = std::max(piece.start, 0);
    const auto count = static_cast<int>(std::clamp<std::int64_t>(std::int64_t{piece.end} - first + 1, 0, longest));
    int place = first;
    for (const Ranked& ranked : PlacesOf(call.database, board, part, first, count))
        page.list.push_back(Entry(call, board, ranked, place++));
    if (piece.self == 0) return page;
    const OwnPlace own = PlaceOf(call.database, board, part, call.player->Id());
    if (own.place >= 0) page.self = std::make_shared<RankVo>(Entry(call, board, own.ranked, own.place));
    return page;
}

}  // namespace

void Answer(Call& call, const Requests::GetRankData& request) {
    constexpr std::size_t mostPieces = 10;
    if (request.pieces.empty() || request.pieces.size() > mostPieces) throw BadRequest("排行榜不存在");
    std::vector<RankResultInfo> pages;
    for (const auto& piece : request.pieces) pages.push_back(Page(call, piece));
    call.reply.Add(Constants::ReceiveEventCode::RankData, engine::ToJson(pages));
}

// The first places of the general boards.
void Answer(Call& call, const Requests::InitRankData&) {
    Requests::GetRankData request;
    for (const RankType board : {RankType::Cards, RankType::Strength, RankType::Endless})
        request.pieces.push_back({static_cast<int>(board), std::nullopt, 0, 9, 1});
    Answer(call, request);
}

}  // namespace duskvale::server
