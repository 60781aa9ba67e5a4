#include "server/Ranks.h"

#include <algorithm>
#include <numeric>

#include "server/Catalogue.h"
#include "server/Player.h"
#include "server/matches/Standings.h"

namespace duskvale::server {
namespace {

using engine::Json;

// What the player's cards are worth together, the better and higher the more.
int CardScore(const Player& player, const Catalogue& catalogue) {
    int score = 0;
    for (const auto& [card, level] : player.All(Block::Cards).items())
        score += IntOf(catalogue.Row("card", std::stoi(card)), "evaluate") * level.get<int>();
    return score;
}

int Strength(const Player& player) {
    constexpr int perAchievement = 50, perFragment = 30, perSoul = 20, perUpgrade = 10;
    const int achievements = static_cast<int>(player.All(Block::Achievements).size());
    const int fragments = static_cast<int>(player.All(Block::Fragments).size());
    int souls = 0, upgrades = 0;
    for (const Json& flags : player.All(Block::Monsters)) souls += (flags.get<int>() & soulFlag) != 0;
    for (const Json& level : player.All(Block::Cards)) upgrades += std::max(level.get<int>() - 1, 0);
    return perAchievement * achievements + perFragment * fragments + perSoul * souls + perUpgrade * upgrades;
}

}  // namespace

RankResults ResultsOf(const Player& player, const Catalogue& catalogue) {
    RankResults results;
    results.cards = CardScore(player, catalogue);
    results.strength = Strength(player);
    for (const auto& [chapter, record] : player.All(Block::Chapters).items())
        engine::FromJson(MemberOf(record, "sp"), results.steps[std::stoi(chapter)]);
    results.match = MatchScore(player, catalogue, engine::Clock::UnixMs());
    return results;
}

int ScoreOf(const RankResults& results, RankType board, int subType) {
    const auto sum = [](const std::vector<int>& floors) { return std::accumulate(floors.begin(), floors.end(), 0); };
    switch (board) {
        case RankType::Cards:
            return results.cards;
        case RankType::Strength:
            return results.strength;
        case RankType::Endless:
            return std::accumulate(results.steps.begin(), results.steps.end(), 0,
                                   [&](int all, const auto& chapter) { return all + sum(chapter.second); });
        case RankType::EndlessChapter: {
            const auto chapter = results.steps.find(subType);
            if (chapter == results.steps.end() || chapter->second.empty()) return 0;
            return *std::max_element(chapter->second.begin(), chapter->second.end());
        }
        case RankType::Match:
            return results.match;
    }
    return 0;
}

}  // namespace duskvale::server
