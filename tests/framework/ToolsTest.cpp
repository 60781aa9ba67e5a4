/*
 * Checks the framework's small helpers against fixed answers: texts and numbers, wrapping
 * integers, dates, ciphers, files, logs, colours, curves and easings. Many tests walk through a
 * table of inputs and expected results, often with a second loop for malformed input. The time
 * zone and the clock belong to the whole process, so tests that set them put them back at the end.
 * Tests that write files do so in a folder of their own, which goes with the test.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <set>
#include <thread>

#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "engine/base/JsonMembers.h"
#include "engine/base/Log.h"
#include "game/framework/base/BaseLogger.h"
#include "game/framework/base/GameColors.h"
#include "game/framework/base/Integer.h"
#include "game/framework/base/Session.h"
#include "game/framework/base/Tools.h"
#include "game/framework/save/FileUtil.h"
#include "game/framework/save/PathUtil.h"
#include "game/framework/save/SerializeUtils.h"
#include "game/framework/spare/GameDictionary.h"
#include "game/framework/spare/GameEase.h"
#include "game/framework/text/Des.h"
#include "game/framework/time/FM.h"
#include "game/framework/time/TimeUtil.h"
#include "game/framework/widget/ColorUtil.h"
#include "tests/framework/TestFolder.h"

namespace duskvale {
namespace {

using engine::Color;
using engine::Json;
using engine::Vec2;

TEST(Tools, WritesShortCounters) {
    // Surplus digits are cut and never rounded up: 1999 is 1.99K, and 999999 stays 999.9K instead
    // of becoming 1M. Two decimals are left below ten units and one above, and zeros at the end
    // go, so 100000 is 100K.
    const std::pair<int, const char*> cases[] = {
        {0, "0"},           {999, "999"},       {1000, "1K"},       {1999, "1.99K"},
        {12345, "12.3K"},   {123456, "123.4K"}, {999999, "999.9K"}, {1000000, "1M"},
        {1234567, "1.23M"}, {2000000000, "2B"}, {100000, "100K"},   {-5, "-5"},
    };
    for (auto [number, text] : cases) EXPECT_EQ(Tools::GetNumStr(number), text);
}

TEST(Tools, ReadsVersions) {
    // Each part weighs a hundred times the next one: (2 * 100 + 4) * 100 + 0 = 20400. The number
    // of parts is not fixed, so a lone "10" stays 10.
    EXPECT_EQ(Tools::VersionToInt("2.4.0"), 20400);
    EXPECT_EQ(Tools::VersionToInt("10"), 10);
    EXPECT_EQ(Tools::VersionToInt(""), 0);
    for (const char* bad : {"1.x", "1..2", "1.", "a"}) EXPECT_THROW(Tools::VersionToInt(bad), std::exception) << bad;
}

TEST(Tools, CutsTextsByCharacters) {
    EXPECT_EQ(Tools::FilterName("一二三四五六七八"), "一二三四五六七八");
    // The limit counts characters, not the three bytes that each of these takes in UTF-8. Eight
    // fit; of nine, six are kept to make room for the dots.
    EXPECT_EQ(Tools::FilterName("一二三四五六七八九"), "一二三四五六...");
    // Two Chinese characters and "ab" make the first piece of four, and the last piece may be
    // shorter.
    EXPECT_EQ(Tools::SplitString("灵魂abcdefgh", 4), (std::vector<std::string>{"灵魂ab", "cdef", "gh"}));
    EXPECT_TRUE(Tools::SplitString("", 4).empty());
}

TEST(Tools, GivesEachUserAKeyOfHisOwn) {
    const std::string key = Tools::GenDesKey(12);
    // DES takes a key of exactly eight bytes.
    EXPECT_EQ(key.size(), 8u);
    EXPECT_NE(Tools::GenDesKey(13), key);
    // The key depends on the number alone, so it can be made again whenever it is needed.
    EXPECT_EQ(Tools::GenDesKey(12), key);
}

TEST(ColorUtil, FillsATextureWithSoftNoise) {
    // Without a renderer a texture shows no more than its shape.
    const engine::TexturePtr noise = ColorUtil::RandomTexture(40, 20);
    EXPECT_EQ(noise->width(), 40);
    EXPECT_EQ(noise->height(), 20);
    EXPECT_EQ(noise->AlphaAt({0.5f, 0.5f}), 1);
}

TEST(Tools, ShufflesEveryIndexOnce) {
    std::set<std::vector<std::int32_t>> orders;
    for (int i = 0; i < 50; ++i) {
        std::vector<std::int32_t> order = Tools::GetRandomIndexArray(6);
        // Kept before the sort below, which would turn every order into the same one.
        orders.insert(order);
        std::sort(order.begin(), order.end());
        EXPECT_EQ(order, (std::vector<std::int32_t>{0, 1, 2, 3, 4, 5}));
    }
    // Six indices have 720 orders, so 50 draws give more than ten different ones all but surely,
    // while a shuffle that did nothing would give one.
    EXPECT_GT(orders.size(), 10u);
}

TEST(Integer, NeverFailsToCalculate) {
    constexpr std::int32_t least = std::numeric_limits<std::int32_t>::min();
    Integer seven = 7, zero;
    // Division by zero gives 0 and the remainder gives the left side, so quotient * divisor +
    // remainder is still the number: 0 * 0 + 7 = 7.
    EXPECT_EQ(seven / zero, 0);
    EXPECT_EQ(seven % 0, 7);
    // Rounds towards zero as plain int does: -7 / 2 is -3 with a remainder of -1, and -3 * 2 - 1 =
    // -7.
    EXPECT_EQ((seven - 14) / 2, -3);
    EXPECT_EQ((seven - 14) % 2, -1);
    // The true result, 2147483648, does not fit into 32 bits and wraps round to the least value.
    // With plain int this division is undefined and may end the program.
    EXPECT_EQ(Integer(least) / -1, least);
    EXPECT_EQ(Integer(least) % -1, 0);
    EXPECT_EQ(Integer(2147483647) + 1, least);
    // The rule also holds when a plain int stands on the left.
    EXPECT_EQ(5 / (zero + 0), 0);
    // A fractional factor leaves the integers, so nothing is cut off.
    EXPECT_EQ(seven * 0.5, 3.5);
    seven += 3;
    seven /= 0;
    EXPECT_EQ(seven, zero);
    EXPECT_EQ(IntegerTool::Sum(std::vector<Integer>{2147483647, 1}), least);
}

TEST(Integer, TravelsAsAPlainNumber) {
    EXPECT_EQ(engine::ToJson(Integer(-7)).dump(), "-7");
    // A number in quotes is read as well.
    for (const char* twelve : {"12", "\"12\""}) EXPECT_EQ(engine::FromJson<Integer>(Json::parse(twelve)), 12);
    EXPECT_EQ(engine::FromJson<Integer>(Json()), 0);
    // A fraction, a number one above the 32-bit maximum and a word are refused instead of being
    // cut or wrapped.
    for (const char* bad : {"1.5", "2147483648", "\"x\""}) {
        EXPECT_THROW(engine::FromJson<Integer>(Json::parse(bad)), std::exception) << bad;
    }
}

TEST(GameDictionary, ReadsAbsentKeysWithoutAddingThem) {
    GameDictionary<int, int> numbers;
    // Unlike std::map, reading an absent key gives a default value and adds nothing.
    EXPECT_EQ(numbers[5], 0);
    EXPECT_EQ(numbers.GetOrDefault(5, 9), 9);
    EXPECT_TRUE(numbers.empty());

    GameDictionary<std::string, std::shared_ptr<int>> objects;
    objects.Set("empty", nullptr);
    int made = 0;
    auto make = [&made](const std::string&) { return std::make_shared<int>(++made); };
    // A key that holds null is present, so the default is not used.
    EXPECT_EQ(objects.GetOrDefault("empty", std::make_shared<int>(1)), nullptr);
    // The last argument says whether the made object is kept. Here it is not, so the next call
    // makes number 2 and stores it; the third finds that one, and made stays at 2.
    EXPECT_EQ(*objects.GetOrDefault("a", make, false), 1);
    EXPECT_FALSE(objects.contains("a"));
    auto kept = objects.GetOrDefault("a", make, true);
    EXPECT_EQ(objects.GetOrDefault("a", make, true), kept);
    EXPECT_EQ(made, 2);
}

class TimeTest : public testing::Test {
  protected:
    // A fixed zone keeps the expected dates independent of the machine that runs the test.
    void SetUp() override { SetZone("Asia/Shanghai"); }
    void TearDown() override {
        unsetenv("TZ");
        tzset();
        engine::Clock::Reset();
    }
    static void SetZone(const char* zone) {
        setenv("TZ", zone, 1);
        // The C library goes by a changed TZ for certain only after this call.
        tzset();
    }
    // Reads the time in the zone set at that moment, so SetZone has to come first.
    static void GoTo(const DateTime& time) { engine::Clock::Hold(TimeUtil::LocalTimeToUtcLong(time)); }
};

TEST_F(TimeTest, CountsDaysByTheLocalCalendar) {
    for (const char* zone : {"Asia/Shanghai", "America/New_York"}) {
        SetZone(zone);
        GoTo({2022, 7, 5, 12});
        // Days count from 0 on 4 July 2022, at local midnight.
        EXPECT_EQ(TimeUtil::GetNowDay(), 1);
        // The clocks of New York have changed in between.
        GoTo({2023, 1, 2, 0, 0, 1});
        // 4 July to 2 January are 182 days, which are exactly 26 weeks.
        EXPECT_EQ(TimeUtil::GetNowDay(), 182);
        EXPECT_EQ(TimeUtil::GetNowWeek(), 26);
    }
    // The days of a server in another zone are the player's, as long as he is logged in there.
    constexpr std::int64_t hourMs = 3'600'000;
    GoTo({2022, 7, 4, 13});
    // The zone is still New York from the loop, four hours behind UTC in July. 13:00 on the 4th is
    // 17:00 UTC, and eight hours more make 01:00 on the 5th at the server, hence day 1. Ending the
    // player takes the offset back, and the same moment falls on day 0 again.
    TimeUtil::serverOffset = 8 * hourMs;
    EXPECT_EQ(TimeUtil::GetNowDay(), 1);
    EXPECT_EQ(TimeUtil::LocalTimeToUtcLong({2022, 7, 5, 1}), TimeUtil::GetNowTime());
    Session::EndPlayer();
    EXPECT_EQ(TimeUtil::GetNowDay(), 0);
}

TEST_F(TimeTest, WritesCountdowns) {
    EXPECT_EQ(TimeUtil::ConvertTime(307000), "05:07");
    // Milliseconds are cut off, so the last instant before the hour still reads 59:59.
    EXPECT_EQ(TimeUtil::ConvertTime(3599999), "59:59");
    EXPECT_EQ(TimeUtil::ConvertTime(3600000), "01:00:00");
    EXPECT_EQ(TimeUtil::FormatTime(59000), "00:59");
    // The hour has no leading zero here, unlike in ConvertTime.
    EXPECT_EQ(TimeUtil::FormatTime(3600000), "1:00:00");
    EXPECT_EQ(TimeUtil::FormatTime(90061000), "1:01:01");
}

TEST_F(TimeTest, RegrowsWholeIntervalsAndKeepsTheRest) {
    constexpr std::int64_t minute = 60000, now = 1'700'000'000'000;
    engine::Clock::Hold(now);
    // When the last unit was gained, the time one unit takes, the units due now, and the moment
    // from which the next one counts.
    struct Case {
        std::int64_t last, interval;
        std::int32_t regained;
        std::int64_t next;
    };
    // Of 25 minutes at 10 a unit, two units are paid out and the 5 minutes begun are kept, so the
    // new start is now - 5. A start of 0 or in the future gives nothing and begins again now. An
    // interval of 0 gives nothing and leaves the start alone. The last case would be due about 1.7
    // trillion units and is held at the 32-bit maximum.
    const Case cases[] = {
        {now - 25 * minute, 10 * minute, 2, now - 5 * minute},
        {now - 5 * minute, 10 * minute, 0, now - 5 * minute},
        {0, minute, 0, now},
        {now + minute, minute, 0, now},
        {now - minute, 0, 0, now - minute},
        {1, 1, 2147483647, now},
    };
    for (const Case& c : cases) {
        std::int64_t next;
        EXPECT_EQ(TimeUtil::CalRecoverNum(c.last, c.interval, 1, next), c.regained);
        EXPECT_EQ(next, c.next);
    }
}

TEST_F(TimeTest, KnowsAgesAndTimesOfDay) {
    GoTo({2024, 5, 9});
    // One day before the eighteenth birthday; the birthday itself already counts as 18.
    EXPECT_EQ(TimeUtil::GetAge({2006, 5, 10}), 17);
    GoTo({2024, 5, 10});
    EXPECT_EQ(TimeUtil::GetAge({2006, 5, 10}), 18);
    DateTime evening{2024, 5, 10, 19, 59};
    // The sign is that of the given date against the text: negative while the time of day is still
    // to come, positive once it has passed.
    EXPECT_LT(TimeUtil::CompareTimeStringWithHourAndMinute("20:00", evening), 0);
    EXPECT_EQ(TimeUtil::CompareTimeStringWithHourAndMinute("19:59", evening), 0);
    EXPECT_GT(TimeUtil::CompareTimeStringWithHourAndMinute("09:00", evening), 0);
    // Hours need two digits, and nothing may follow the minutes. Malformed text gives -1, the same
    // sign as a time still to come.
    for (const char* bad : {"24:00", "9:00", "12:60", "12:00 ", ""}) {
        EXPECT_EQ(TimeUtil::CompareTimeStringWithHourAndMinute(bad, evening), -1) << bad;
    }
}

TEST_F(TimeTest, ReadsDatesOfSavesAndPeers) {
    // One instant written in three ways: local time, UTC, and two hours ahead of UTC. 22:05 at
    // +02:00 is 20:05 UTC, which is 04:05 on the next day in Shanghai.
    for (const char* text : {"2001-02-03T04:05:06.007", "2001-02-02T20:05:06.007Z", "2001-02-02T22:05:06.007+02:00"}) {
        EXPECT_EQ(DateTime::Parse(text), (DateTime{2001, 2, 3, 4, 5, 6, 7})) << text;
    }
    EXPECT_EQ(DateTime::Parse("2001-02-03").ToString(), "2001-02-03T00:00:00");
    // 30 February is well formed but no day of the calendar, and is refused rather than carried
    // over into March.
    for (const char* bad : {"", "2001-02-30", "2001-02-03T25:00", "yesterday"}) {
        EXPECT_THROW(DateTime::Parse(bad), std::exception) << bad;
    }
}

TEST(Des, DigestsAndEnciphers) {
    EXPECT_EQ(Des::Md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
    std::string key = Des::GetKeyMd5Hash("key");
    // DES works in blocks of eight bytes, so the texts include one shorter than a block, one that
    // fills it exactly and one of several bytes a character.
    for (const char* text : {"", "a", "12345678", "暮色谷的守夜人"}) {
        std::string secret = Des::DesEncrypt(text, key);
        EXPECT_EQ(Des::DesDecrypt(secret, key), text);
        EXPECT_THROW(Des::DesDecrypt(secret + "!", key), std::exception);
    }
    EXPECT_THROW(Des::DesDecrypt("", key), std::exception);

    // A fixed pair pins the format down. A round trip alone would also pass if both directions
    // changed together.
    EXPECT_EQ(SerializeUtils::DesEncryption("gold 15", "12345678"), "YioDq1ylizs=");
    EXPECT_EQ(SerializeUtils::DesDecode("YioDq1ylizs=", "12345678"), "gold 15");
    // Seven bytes are no DES key, and the short key is refused rather than filled up.
    EXPECT_THROW(SerializeUtils::DesDecode("YioDq1ylizs=", "1234567"), std::exception);
}

TEST(SerializeUtils, ChangesWhatATextNamesAndPacksObjects) {
    struct Deck {
        std::string name;
        std::vector<int> cards;
        // This one list of members serves both writing and reading.
        void Members(engine::JsonMembers& json) {
            json("name", name);
            json("cards", cards);
        }
    };
    Deck deck{"暮色", {1, 2}};
    // Only what the text names is changed: the name stays, the cards are replaced and not added
    // to, and the unknown "other" is passed over.
    SerializeUtils::JsonPopulate(R"({"cards": [3], "other": 0})", deck);
    const std::string packed = SerializeUtils::BinarySerialize(deck);
    const auto read = SerializeUtils::BinaryDeserialize<Deck>(packed);
    EXPECT_EQ(read.name, "暮色");
    EXPECT_EQ(read.cards, std::vector<int>{3});
    // The packed bytes carry a mark of their class, so reading them as another one fails instead
    // of giving nonsense.
    EXPECT_THROW(SerializeUtils::BinaryDeserialize<int>(packed), std::exception) << "another class";
    EXPECT_THROW(SerializeUtils::BinaryDeserialize<Deck>(packed.substr(4)), std::exception);
}

TEST(FileUtil, ReplacesWholeFilesAndToleratesMissingOnes) {
    TestFolder folder;
    std::string path = folder.path + "a/b/file";
    // A missing file gives an empty result and is no error, unlike the folder at the end of this
    // test, which exists but cannot be read as a file.
    EXPECT_FALSE(FileUtil::ReadFile(path));
    // The folders on the way are created as needed.
    FileUtil::SaveFile(folder.path + "a/b/", "file", "a longer text");
    // Shorter than what is there, so a tail of the old text would show if the file were only
    // written over.
    FileUtil::SaveFile(folder.path + "a/b/", "file", "short");
    EXPECT_EQ(FileUtil::ReadFile(path), "short");
    // The three bytes are the UTF-8 byte order mark, which reading takes off.
    FileUtil::SaveFile(folder.path, "bom", "\xEF\xBB\xBFx");
    EXPECT_EQ(FileUtil::ReadFile(folder.path + "bom"), "x");
    FileUtil::DelFile(path);
    // Deleting what is already gone is no error, for files as for folders.
    FileUtil::DelFile(path);
    FileUtil::DelDirectory(folder.path + "a");
    FileUtil::DelDirectory(folder.path + "a");
    EXPECT_FALSE(std::filesystem::exists(folder.path + "a"));
    EXPECT_THROW(FileUtil::ReadFile(folder.path), std::exception);
}

TEST(BaseLogger, NumbersAndStampsEachLineAndKeepsThoseOfThisRun) {
    TestFolder folder;
    // The logger has to start the file afresh, so this text must not be in what is read back.
    FileUtil::SaveFile(folder.path, "log.txt", "an earlier run");
    engine::Clock::Hold(TimeUtil::LocalTimeToUtcLong({2024, 5, 10, 15, 4, 5, 7}));
    BaseLogger::Init(std::make_shared<FileLogger>(folder.path + "log.txt"));
    engine::Log::Info("plain");
    // Joined at once, so the worker's line has a settled place among the others and shares their
    // numbering.
    std::thread([] { engine::Log::Info("from a worker"); }).join();
    FM::Update();
    std::string before = *FileUtil::ReadFile(folder.path + "log.txt");
    engine::Log::Warning("w");
    // Read without a frame in between, so a warning has to be in the file as soon as it is logged.
    std::string after = *FileUtil::ReadFile(folder.path + "log.txt");
    Session::EndGame();
    engine::Clock::Reset();
    EXPECT_EQ(before, "0 [03:04:5:007]日志初始化\n1 [03:04:5:007]plain\n2 [03:04:5:007]from a worker\n");
    EXPECT_TRUE(after.starts_with(before + "3 [03:04:5:007]w\n"));
    // The trace differs from build to build, so only its length is checked.
    EXPECT_GT(after.size(), before.size() + 30) << "the stack trace is missing";
}

TEST(BaseLogger, KeepsAFewMegabytesOfARunThatLastsForWeeks) {
    TestFolder folder;
    FileLogger log(folder.path + "log.txt");
    // One megabyte a line, so the loop logs twenty in all, well beyond what may be kept.
    const std::string line(1 << 20, 'x');
    for (int i = 0; i < 20; ++i) log.Log(std::to_string(i) + line, engine::LogKind::Plain);
    std::uintmax_t size = 0;
    // Counts the whole folder, because the limit is for everything the logger keeps and not for
    // log.txt alone.
    for (const auto& file : std::filesystem::directory_iterator(folder.path)) size += file.file_size();
    EXPECT_LT(size, 12u << 20);
    EXPECT_GT(size, 4u << 20) << "what came before is still there";
    // The newest line must be in the file with the original name.
    EXPECT_NE(FileUtil::ReadFile(folder.path + "log.txt")->find("19x"), std::string::npos);
}

TEST(ColorUtil, ReadsCodesAndConvertsHues) {
    // Each pair of hex digits is divided by 256 and not by 255, so FF gives 0.99609375 and 80
    // exactly 0.5. Without a fourth pair the colour is opaque, and the # may be left out.
    EXPECT_EQ(ColorUtil::FormString("#FF8000"), (Color{0.99609375f, 0.5f, 0, 1}));
    EXPECT_EQ(ColorUtil::FormString("80808080"), (Color{0.5f, 0.5f, 0.5f, 0.5f}));
    // A wrong length or a sign among the digits gives fully transparent black instead of an
    // exception.
    for (const char* bad : {"", "#FFF", "#GG0000", "#-10000"}) {
        EXPECT_EQ(ColorUtil::FormString(bad), (Color{0, 0, 0, 0})) << bad;
    }
    // White and black have no hue, and black no saturation either. The way there and back must
    // survive these cases too, and alpha must come through unchanged.
    for (Color color : {GameColors::white, GameColors::red, GameColors::tan, GameColors::deepSkyBlue,
                        GameColors::violet, GameColors::springGreen, GameColors::transparentBlack}) {
        Color back = ColorUtil::HSVToRGB(ColorUtil::RGBToHSV(color));
        EXPECT_NEAR(back.r, color.r, 1e-5);
        EXPECT_NEAR(back.g, color.g, 1e-5);
        EXPECT_NEAR(back.b, color.b, 1e-5);
        EXPECT_EQ(back.a, color.a);
    }
    // Hues run from 0 to 1 and not in degrees: blue lies at 240 / 360.
    EXPECT_NEAR(ColorUtil::RGBToHSV({0, 0, 1, 1}).h, 2 / 3.0, 1e-6);
    EXPECT_EQ(GameColors::aliceBlue, (Color{0.94f, 0.97f, 1, 1}));
    EXPECT_EQ(GameColors::orange, (Color{1, 0.65f, 0, 1}));
}

void ExpectNear(Vec2 a, Vec2 b) {
    EXPECT_LT((a - b).Length(), 1e-4f) << a.x << ", " << a.y;
}

TEST(PathUtil, DrawsCurvesToTheirEnd) {
    // The points stand at t = 1/4, 2/4, 3/4 and 1, so the path leaves out its start and ends on
    // its last point. The curve has one control point: half-way y is 2 * 0.5 * 0.5 * 10 = 5.
    PathUtil::Path path = PathUtil::GetCubicBezierPath(4, {0, 0}, {5, 10}, {10, 0});
    ASSERT_EQ(path.size(), 4u);
    ExpectNear(path[1], {5, 5});
    ExpectNear(path[3], {10, 0});
    // With two control points, half-way x is (0 + 3 * 0 + 3 * 8 + 8) / 8 = 4 and y is (0 + 3 * 8 +
    // 3 * 8 + 0) / 8 = 6.
    ExpectNear(PathUtil::CalculateCubicBezierPoint(0.5f, {0, 0}, {0, 8}, {8, 8}, {8, 0}), {4, 6});
    EXPECT_TRUE(PathUtil::GetCubicBezierPath(0, {0, 0}, {5, 10}, {10, 0}).empty());
    // After 1 of 2 time units x is 5, and the height there is -0.1 * (5 - 0) * (5 - 10) = 2.5.
    ExpectNear(PathUtil::MoveParabola({0, 0}, {10, 0}, 1, 2, -0.1f), {5, 2.5f});
    // Start and end share one x, so no parabola over x exists and the way is a straight line.
    ExpectNear(PathUtil::MoveParabola({3, 0}, {3, 8}, 1, 2, -0.1f), {3, 4});
    // Angles are in degrees, with 90 pointing along +y.
    ExpectNear(PathUtil::GetCirclePoint({1, 1}, 2, 90), {1, 3});
    EXPECT_FLOAT_EQ(MathUtil::GetAngle({0, 0}, {0, 1}), 90);
    ExpectNear(MathUtil::GetPointByAngle({0, 0}, {1, 0}, 90), {0, 1});
}

TEST(GameEase, EveryCurveLeadsFromStartToEnd) {
    for (int name = 0; name < 32; ++name) {
        GameEase::Function ease = GameEase::GetEasingFunction(static_cast<EaseName>(name));
        // The tolerance lets a curve pass that comes close to its ends without meeting them
        // exactly.
        EXPECT_NEAR(ease(2, 6, 0), 2, 0.005) << name;
        EXPECT_NEAR(ease(2, 6, 1), 6, 0.005) << name;
    }
    // A number past the last name gives a null pointer, so callers with unchecked names have to
    // test for it.
    EXPECT_EQ(GameEase::GetEasingFunction(static_cast<EaseName>(32)), nullptr);
    // Linear holds the time between 0 and 1, but EaseOutCubic does not: at 1.5 it gives 0.5 cubed
    // + 1 = 1.125.
    EXPECT_EQ(GameEase::Linear(0, 10, 1.5f), 10);
    EXPECT_EQ(GameEase::Linear(0, 10, -1), 0);
    EXPECT_FLOAT_EQ(GameEase::EaseOutCubic(0, 1, 1.5f), 1.125f);
    EXPECT_FLOAT_EQ(GameEase::EaseOutCubic(0, 13, 15 / 30.0f), 11.375f);

    // Half-way values, worked out from the curves' formulas.
    const std::pair<EaseName, float> cases[] = {
        {EaseName::EaseInQuint, 0.03125f},     {EaseName::EaseOutQuad, 0.75f},
        {EaseName::EaseInExpo, 0.03125f},      {EaseName::EaseOutCirc, 0.8660254f},
        {EaseName::EaseOutBounce, 0.765625f},  {EaseName::EaseInBack, -0.0876975f},
        {EaseName::EaseOutElastic, 1.015625f}, {EaseName::EaseInOutSine, 0.5f},
    };
    // EaseInBack falls below its start and EaseOutElastic passes its end, so results must not be
    // clamped to the range.
    for (auto [name, half] : cases) {
        EXPECT_NEAR(GameEase::GetEasingFunction(name)(0, 1, 0.5f), half, 1e-5) << static_cast<int>(name);
    }
    // The slope of 2 + 4 * t * t is 8 * t, which is 2 at 0.25.
    EXPECT_NEAR(GameEase::EaseInQuadD(2, 6, 0.25f), 2, 1e-3);
    EXPECT_NEAR(GameEase::GetEasingFunctionDerivative(EaseName::EaseOutSine)(0, 1, 0), 1.5708f, 1e-3);
    // Past the end Linear stands still, so its slope is 0 there.
    EXPECT_EQ(GameEase::LinearD(0, 10, 2), 0);
}

}  // namespace
}  // namespace duskvale
