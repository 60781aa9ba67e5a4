/*
 * Checks that ValidUtf8 keeps well-formed text, and puts one U+FFFD for a cut-off character but
 * two for the bad pair C0 80.
 */
#include <gtest/gtest.h>

#include "engine/base/Utf8.h"

namespace engine {
namespace {

TEST(Utf8, KeepsGoodTextAndMendsTheRest) {
    const std::pair<std::string, std::string> cases[] = {
        {"plain", "plain"},
        {"é, 账号, 🃏", "é, 账号, 🃏"},
        {"a\xE8\xB4z", "a\xEF\xBF\xBDz"},
        {"\xC0\x80", "\xEF\xBF\xBD\xEF\xBF\xBD"},
    };
    for (const auto& [given, kept] : cases) EXPECT_EQ(ValidUtf8(given), kept);
}

}  // namespace
}  // namespace engine
