#pragma once
#include <string>
#include <vector>

#include "engine/base/JsonFwd.h"
#include "game/rules/Fwd.h"

namespace duskvale {

// The tags of a card: one for each tag id, in the order in which the ids were added.
class TagMap {
  public:
    auto begin() const { return tags.begin(); }
    auto end() const { return tags.end(); }
    std::size_t size() const { return tags.size(); }
    bool empty() const { return tags.empty(); }
    void Clear() { tags.clear(); }

    // None when the card has no such tag.
    TagPtr Get(const std::string& tagId) const;
    bool Has(const std::string& tagId) const;
    // Takes the place of a tag with the same id.
    void Set(TagPtr tag);
    void Remove(const std::string& tagId);

  private:
    std::vector<TagPtr> tags;
};

// An object of tag id to tag.
void to_json(engine::Json& out, const TagMap& tags);
void from_json(const engine::Json& in, TagMap& tags);

}  // namespace duskvale
