/*
 * Keeps a card's tags in a vector and searches it by id, which preserves the order of adding. Set
 * is the way in, also when loading, and it keeps ids unique.
 */
#include "game/rules/tags/TagMap.h"

#include <algorithm>

#include "engine/base/Json.h"
#include "engine/base/JsonMembers.h"
#include "game/rules/tags/BaseTag.h"

namespace duskvale {

TagPtr TagMap::Get(const std::string& tagId) const {
    for (const TagPtr& tag : tags) {
        if (tag->TagId() == tagId) return tag;
    }
    return nullptr;
}

bool TagMap::Has(const std::string& tagId) const {
    return std::any_of(tags.begin(), tags.end(), [&](const TagPtr& tag) { return tag->TagId() == tagId; });
}

// A replacement keeps the old tag's place, so the order of the others stays as it was.
void TagMap::Set(TagPtr tag) {
    for (TagPtr& held : tags) {
        if (held->TagId() == tag->TagId()) {
            held = std::move(tag);
            return;
        }
    }
    tags.push_back(std::move(tag));
}

void TagMap::Remove(const std::string& tagId) {
    std::erase_if(tags, [&tagId](const TagPtr& tag) { return tag->TagId() == tagId; });
}

void to_json(engine::Json& out, const TagMap& tags) {
    out = engine::Json::object();
    for (const TagPtr& tag : tags) out[tag->TagId()] = engine::ToJson(*tag);
}

// Walks the values without using their keys, as each tag knows its own id; an item that yields no
// tag is skipped.
void from_json(const engine::Json& in, TagMap& tags) {
    tags.Clear();
    for (const engine::Json& item : in) {
        if (TagPtr tag = BaseTag::FromJson(item)) tags.Set(std::move(tag));
    }
}

}  // namespace duskvale
