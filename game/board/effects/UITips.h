#pragma once

namespace duskvale {

// One line of advice under a lost run.
class UITips {
  public:
    // Another one each time, or the same by chance.
    static void Open();
    static void Close();
};

}  // namespace duskvale
