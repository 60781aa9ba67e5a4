#pragma once
#include <cstddef>
#include <vector>

namespace duskvale {

// A statement that is true or false.
struct Question {
    // What it is worth to the sage.
    int point = 0;
    const char* content = "";
    bool answer = false;
    // For who did not know.
    const char* description = "";
};

// The questions of the quiz. What they tell of cards and monsters is held to the tables by a test.
class QuestionManage {
  public:
    // Their places are noted in the logs of runs: new ones come last.
    static const std::vector<Question> List;

    // The place of the next question: none comes again before all others have been asked, in this run or a later one.
    static std::size_t GetQuestion();
    // Deals all of them anew.
    static void RefreshList();
};

}  // namespace duskvale
