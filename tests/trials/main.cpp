#include <gtest/gtest.h>

#include <cstring>

int PlayUntilKilled(const char* folder, unsigned seed);

// "trials play FOLDER SEED" is the player whom the trials of KillTrial.cpp end by force.
int main(int count, char** words) {
    if (count == 4 && std::strcmp(words[1], "play") == 0) {
        return PlayUntilKilled(words[2], static_cast<unsigned>(std::stoul(words[3])));
    }
    testing::InitGoogleTest(&count, words);
    return RUN_ALL_TESTS();
}
