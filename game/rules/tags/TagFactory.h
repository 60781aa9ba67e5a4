#pragma once
#include <set>
#include <string>
#include <vector>

#include "game/data/config/AttributeValues.h"
#include "game/rules/tags/BaseTag.h"

namespace duskvale {

class TagFactory {
  public:
    // A new tag without owner; none for an id or a class that nobody knows.
    static TagPtr CreateTag(const std::string& tId, int turnCount, const std::vector<int>& initParams);
    // The same without Init, as it is read from JSON.
    static TagPtr CreateBlank(const std::string& tId, int turnCount);
    // One of the ids that the selector allows, drawn by the run; empty when it allows none.
    static std::string GetTagId(const TagSelectorCfg& selector);
    // Every class that a row of the table "tag" may name.
    static std::set<std::string> ClassNames();
};

}  // namespace duskvale
