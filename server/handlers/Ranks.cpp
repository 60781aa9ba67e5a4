#include "server/Ranks.h"

#include <algorithm>

#include "game/protocol/Codes.h"
#include "game/protocol/Requests.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Player.h"
#include "server/Sql.h"

namespace duskvale::server {
namespace {

using engine::Json;

struct Competitor {
    RankVo entry;
    RankResults results;
};

// The players of this server, and the computer players of the table.
std::vector<Competitor> Competitors(const Call& call) {
    std::vector<Competitor> all;
    const auto add = [&all](int id, std::string name, int avatar, int border, RankResults results) {
        RankVo entry;
        entry.userId = id;
        entry.nickName = std::move(name);
        entry.avatar = avatar;
        entry.border = border;
        all.push_back({std::move(entry), std::move(results)});
    };
    Statement ids = call.database.Prepare("SELECT player FROM blocks WHERE name = 'user' ORDER BY player");
    while (ids.Step()) {
        const Player player(call.database, static_cast<int>(ids.Integer(0)));
        const Json& user = player.All(Block::User);
        const Json& name = MemberOf(user, "nickName");
        if (!name.is_string() || name.get_ref<const std::string&>().empty()) continue;
        add(player.Id(), name, IntOf(user, "avatar"), IntOf(user, "avatarBorder"), ResultsOf(player, call.catalogue));
    }
    for (const Json& row : call.catalogue.Table("rivals")) {
        const auto rival = engine::FromJson<RivalVo>(row);
        add(-rival.id, rival.nickName, rival.avatar, rival.border, rival.results);
    }
    return all;
}

RankResultInfo Page(const Requests::GetRankData::Piece& piece, const std::vector<Competitor>& competitors, int self) {
    std::vector<RankVo> board;
    for (const Competitor& competitor : competitors) {
        const int score = ScoreOf(competitor.results, static_cast<RankType>(piece.rankType), piece.subType.value_or(0));
        if (score <= 0) continue;
        board.push_back(competitor.entry);
        board.back().score = score;
    }
    std::stable_sort(board.begin(), board.end(), [](const RankVo& a, const RankVo& b) { return a.score > b.score; });

    RankResultInfo page;
    page.rankType = piece.rankType;
    page.subType = piece.subType.value_or(0);
    // The game knows its question again by them.
    page.start = piece.start;
    page.end = piece.end;
    for (int place = 0; place < static_cast<int>(board.size()); ++place) {
        RankVo& entry = board[static_cast<std::size_t>(place)];
        entry.ranking = place;
        if (place >= piece.start && place <= piece.end) page.list.push_back(entry);
        if (entry.userId == self && piece.self != 0) page.self = std::make_shared<RankVo>(entry);
    }
    return page;
}

}  // namespace

void Answer(Call& call, const Requests::GetRankData& request) {
    constexpr std::size_t mostPieces = 10;
    if (request.pieces.empty() || request.pieces.size() > mostPieces) throw BadRequest("排行榜不存在");
    const std::vector<Competitor> competitors = Competitors(call);
    std::vector<RankResultInfo> pages;
    for (const auto& piece : request.pieces) pages.push_back(Page(piece, competitors, call.player->Id()));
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
