/*
 * Supplies the silent base picture, which stands in while none is set, so callers need no null
 * check.
 */
#include "game/rules/border/Picture.h"

#include "game/rules/border/Board.h"
#include "game/rules/run/BaseMapData.h"

namespace duskvale {
namespace {

Picture silent;

}  // namespace

Picture* Picture::used = nullptr;

Picture& Picture::InUse() {
    return used ? *used : silent;
}

// Fast mode silences effects even while a picture is set; InUse ignores that mode.
Picture& Show() {
    return BaseMapData::isFastMode ? silent : Picture::InUse();
}

ViewPtr Picture::NewView(bool /*forRole*/) {
    return std::make_shared<CardView>();
}

std::optional<Pick> Picture::Choose(const std::vector<ViewPtr>& /*candidates*/, int /*count*/, int /*iconType*/,
                                    bool /*places*/) {
    return {};
}

}  // namespace duskvale
