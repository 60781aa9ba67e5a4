/*
 * Runs a tag made of separate stacks, each counting its own turns. New stacks go to the back, so
 * the front is the oldest, and the tag's own index follows that front stack. Expiry and
 * purification both report each lost stack to OnInvalid, erase it, then let Settle remove the
 * empty tag or refresh the index.
 */
#include "game/rules/tags/StackableTag.h"

#include <algorithm>

#include "game/rules/run/BaseMapData.h"

namespace duskvale {

// A plain maximum: stacks of -1 and 3 turns give 3, so a permanent stack does not outrank a timed
// one.
int StackableTag::GetTurnCount() const {
    if (tags.empty()) return 0;
    return std::max_element(tags.begin(), tags.end(),
                            [](const TagData& a, const TagData& b) { return a.TurnLeft < b.TurnLeft; })
        ->TurnLeft;
}

int StackableTag::GetVal() const {
    int sum = 0;
    for (const TagData& stack : tags) sum += stack.Val;
    return sum;
}

std::string StackableTag::GetName() const {
    const std::string name = BaseTag::GetName();
    return tags.size() < 2 ? name : name + "(" + std::to_string(tags.size()) + ")";
}

// Needs the stack that the constructor put in; its turns are already set there.
void StackableTag::Init(const std::vector<int>& initParam) {
    TagData& first = tags.front();
    first.Val = InitVal(initParam);
    first.Index = index = BaseMapData::NextIdOrNone();
}

CountDown StackableTag::Append(int tagTurnCount, const std::vector<int>& initParam) {
    const int val = InitVal(initParam);
    tags.push_back({tagTurnCount, val, BaseMapData::NextIdOrNone()});
    return OnAppend(tagTurnCount, val);
}

CountDown StackableTag::TurnAdd(int val) {
    for (std::size_t i = 0; i < tags.size();) {
        TagData& stack = tags[i];
        // Permanent stacks skip the addition. With val -1, a stack at 1 reaches 0 and goes, and
        // the next one slides into place i, so i stays.
        if (stack.TurnLeft >= 0 && (stack.TurnLeft += val) <= 0) {
            OnInvalid(0, stack.Val);
            tags.erase(tags.begin() + static_cast<std::ptrdiff_t>(i));
        } else {
            ++i;
        }
    }
    Settle();
    return {};
}

void StackableTag::Purify(bool all) {
    const std::size_t count = all ? tags.size() : std::min<std::size_t>(tags.size(), 1);
    for (std::size_t i = 0; i < count; ++i) OnInvalid(tags[i].TurnLeft, tags[i].Val);
    tags.erase(tags.begin(), tags.begin() + static_cast<std::ptrdiff_t>(count));
    Settle();
}

void StackableTag::Settle() {
    if (tags.empty()) {
        RemoveSelf();
    } else {
        index = tags.front().Index;
    }
}

void StackableTag::OwnMembers(engine::JsonMembers& json) {
    json("a", tags);
}

}  // namespace duskvale
