#pragma once

namespace duskvale {

// The ids of the memory fragments that rules hand out by name, in the table "jiyi".
struct FragmentIds {
    enum Id : int {
        FromQuizMaster = 36,
        FromFurnace = 51,
    };
};

}  // namespace duskvale
