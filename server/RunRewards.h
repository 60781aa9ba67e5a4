#pragma once
#include "engine/base/Json.h"

namespace duskvale {
struct GameOverReq;
struct GameStartResult;
}  // namespace duskvale

namespace duskvale::server {

struct Call;

// What a run through a chapter's levels is worth: otherworld cards, experience, and growth for what was played, that is
// fragments and dust for a card of the deck and, after a victory, a fragment of the role.
engine::Json ChapterRunRewards(const Call& call, const GameStartResult& start, const GameOverReq& report, int passed,
                               int levels);

// What an endless run comes to. The steps are as reported, within reason; the stars and all that they bring follow from
// them, and so does how much loot the masters can have had.
struct EndlessResult {
    int steps = 0;
    int stars = 0;
    engine::Json rewards;
};
EndlessResult EndlessRunResult(const Call& call, const GameStartResult& start, const GameOverReq& report);

}  // namespace duskvale::server
