#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <random>

#include "engine/base/Json.h"
#include "game/framework/base/Tools.h"
#include "game/framework/text/PackedText.h"
#include "game/framework/text/StringData.h"

namespace duskvale {
namespace {

using engine::Json;

std::string Characters(std::initializer_list<int> indices) {
    std::string text;
    for (int index : indices) text.push_back(StringData::CharArray[index]);
    return text;
}

TEST(StringData, WritesAndReadsValuesBitByBit) {
    StringData written;
    written.Append(5, 2).Append(true).Append(0x3FFFFFFF, 30).Append(77, 0).Append(-1, 3);
    StringData read(written.ToString());
    std::int32_t value;
    bool flag;
    EXPECT_TRUE(read.ReadInt(2, value) && value == 1);
    EXPECT_TRUE(read.ReadBool(flag) && flag);
    EXPECT_TRUE(read.ReadInt(30, value) && value == 0x3FFFFFFF);
    EXPECT_TRUE(read.HasData(2));
    EXPECT_FALSE(read.HasData(3));
    EXPECT_FALSE(read.ReadInt(4, value));
    EXPECT_TRUE(read.ReadInt(3, value) && value == 7);
    EXPECT_FALSE(read.ReadBool(flag));
    EXPECT_THROW(written.Append(1, 31), std::invalid_argument);
    EXPECT_THROW(StringData("!").ReadBool(flag), std::invalid_argument);
}

TEST(PackedText, PlacesTheFlagBeforeTheBytes) {
    EXPECT_EQ(Tools::EncodeStringData(Json::object(), false), Characters({54, 43, 15}));
    EXPECT_EQ(packedtext::Pack("abc", false), Characters({2, 19, 44, 49, 0}));
    EXPECT_EQ(Tools::DecodeStringData(Characters({2, 19, 44, 49, 0})), "abc");
    EXPECT_EQ(Tools::DecodeStringData(""), "");
    EXPECT_EQ(Tools::DecodeStringData(Characters({0})), "");
}

TEST(PackedText, CompressesOnlyLongTextsAndOnlyWhenAsked) {
    for (std::size_t size : {10240u, 10241u}) {
        for (bool autoZip : {false, true}) {
            Json text = std::string(size - 2, 'x');
            std::string packed = Tools::EncodeStringData(text, autoZip);
            EXPECT_EQ(StringData::CharIndex(packed[0]) & 1, autoZip && size > 10240) << size;
            EXPECT_EQ(Tools::DecodeStringDataJson(packed), text);
        }
    }
}

TEST(PackedText, RefusesDamagedTexts) {
    EXPECT_THROW(Tools::DecodeStringData("ab!"), std::exception);
    EXPECT_THROW(Tools::DecodeStringData(packedtext::Pack("not compressed", true)), std::exception);
    EXPECT_THROW(Tools::DecodeStringData(packedtext::Pack("", true)), std::exception);
    std::string zipped = packedtext::Zip(std::string(1000, 'x'));
    EXPECT_EQ(packedtext::Unzip(zipped, 1000), std::string(1000, 'x'));
    EXPECT_THROW(packedtext::Unzip(zipped, 999), std::exception);
    // Broken sequences become replacement characters, as many as a reader would see.
    EXPECT_EQ(Tools::DecodeStringData(packedtext::Pack("a\xE4\xBD!\xC0\xAF\xED\xA0\x80", false)),
              "a\uFFFD!\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD");
}

// Whatever arrives is either decoded or refused. DUSKVALE_FUZZ_SECONDS lets it search longer, DUSKVALE_FUZZ_SEED
// elsewhere.
TEST(PackedText, SurvivesAnyDamage) {
    const char* seconds = std::getenv("DUSKVALE_FUZZ_SECONDS");
    const char* seed = std::getenv("DUSKVALE_FUZZ_SEED");
    std::mt19937 random(seed ? static_cast<unsigned>(std::atoi(seed)) : 1);
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds ? std::atoi(seconds) : 2);

    Json record = {{"id", 17}, {"name", "暮色谷"}, {"list", {1, 2.5, nullptr, true, "x"}}};
    Json table = Json::array();
    for (int i = 0; i < 400; ++i) table.push_back(record);
    const std::string samples[] = {Tools::EncodeStringData(record, false), Tools::EncodeStringData(table, true)};

    long decoded = 0, refused = 0;
    while (std::chrono::steady_clock::now() < end) {
        std::string text = samples[random() % 2];
        for (unsigned edits = 1 + random() % 4; edits > 0; --edits) {
            std::size_t at = random() % (text.size() + 1);
            switch (random() % 4) {
                case 0:
                    text.resize(at);
                    break;
                case 1:
                    text.insert(at, 1, StringData::CharArray[random() % 64]);
                    break;
                case 2:
                    text.erase(at, random() % 8);
                    break;
                case 3:
                    if (at < text.size())
                        text[at] = random() % 8 ? StringData::CharArray[random() % 64] : static_cast<char>(random());
                    break;
            }
        }
        std::string json;
        try {
            json = Tools::DecodeStringData(text);
        } catch (const std::exception&) {
            ++refused;
            continue;
        }
        ++decoded;
        // What comes out is valid text, so it can always be packed again.
        ASSERT_EQ(Tools::DecodeStringData(packedtext::Pack(json, false)), json);
        EXPECT_NO_THROW(Json(json).dump());
    }
    EXPECT_GT(decoded, 0);
    EXPECT_GT(refused, 0);
}

}  // namespace
}  // namespace duskvale
