#pragma once
#include <string>
#include <vector>

namespace duskvale {

// One small number for each id, as the server sends whole blocks of marks: a bare bit stream with `bitsPerId` bits for
// each id from 0 on.
class FlagText {
  public:
    // Every number up to the text's end, the padding of the last character included. Throws for a damaged text.
    static std::vector<int> Read(const std::string& text, int bitsPerId = 1);
    static std::string Write(const std::vector<int>& values, int bitsPerId = 1);
};

}  // namespace duskvale
