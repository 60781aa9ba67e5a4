#pragma once
#include <vector>

// Special JSON forms of record members (see engine/base/Record.h).
namespace engine {

// A yes-or-no member: true exactly when the JSON value, as text, is "1".
struct Flag {
    bool& value;
};

// A list of integers in one text, separated by ","; what is no number reads as 0.
struct IntText {
    std::vector<int>& value;
};

}  // namespace engine
