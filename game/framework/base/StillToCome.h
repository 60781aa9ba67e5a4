#pragma once
#include <string_view>

namespace duskvale {

// Features that other parts of the game already lead to, and that are not built yet.
class StillToCome {
  public:
    // For what says itself that it is still to come.
    static void Note(std::string_view feature);
    // Somebody has asked for a feature that nothing answers: "answer 10008", "run OpenQuiz".
    // One of the list is only noted. Anything else is a mistake, and its error fails the journeys.
    static void Missing(std::string_view feature);
    static bool Knows(std::string_view feature);
};

}  // namespace duskvale
