#include <gtest/gtest.h>

#include <vector>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/protocol/link/Frames.h"
#include "game/protocol/records/PvpRecords.h"

namespace duskvale {
namespace {

class FramesTest : public testing::Test {
  protected:
    FramesTest() {
        engine::Log::SetReceiver(
            [this](engine::LogKind, const std::string& text, const std::string&) { log.push_back(text); });
    }
    ~FramesTest() override { engine::Log::SetReceiver({}); }

    // What comes of a stream that arrives in parts of that size.
    static std::vector<std::string> Read(const std::string& stream, std::size_t part) {
        FrameReader reader(5000);
        std::vector<std::string> read;
        for (std::size_t at = 0; at < stream.size(); at += part) {
            reader.Add(std::string_view(stream).substr(at, part));
            while (const auto frame = reader.Next()) read.push_back(std::to_string(frame->type) + ":" + frame->text);
        }
        return read;
    }
    std::vector<std::string> log;
};

TEST_F(FramesTest, CarryWhatTheyAreGivenHoweverTheyAreSplit) {
    EXPECT_EQ(Frame::Pack(0x0102, "暮"), std::string("@@\x01\x02\0\0\0\x03", 8) + "暮");
    const std::string longText(3000, 'x');
    const std::string stream =
        Frame::Pack(603, longText) + Frame::Pack(-1, "") + Frame::Pack(1, "@@暮谷") + Frame::Pack(101, "token");
    for (const std::size_t part : {1u, 3u, 7u, 8u, 1024u, 9000u}) {
        EXPECT_EQ(Read(stream, part), (std::vector<std::string>{"603:" + longText, "-1:", "1:@@暮谷", "101:token"}))
            << part;
    }
}

TEST_F(FramesTest, RubbishIsSkippedUntilTheNextFrame) {
    const std::string part = "AB" + Frame::Pack(1, "good");
    EXPECT_EQ(Read(part + part, 5), (std::vector<std::string>{"1:good", "1:good"}));
    EXPECT_EQ(log, std::vector<std::string>{"Invalid header data: 41-42"});
}

TEST_F(FramesTest, AStreamThatCannotBeFollowedIsGivenUp) {
    for (const std::string& broken :
         {std::string("@@\0\x01\xFF\xFF\xFF\xFF", 8), std::string("@@\0\x01\x7F\xFF\xFF\xFF", 8),
          std::string("@@\0\x01\0\0\x13\x89", 8), std::string(2000, 'x')}) {
        EXPECT_THROW(Read(broken, 4096), std::runtime_error);
    }
}

TEST_F(FramesTest, OnlyEndsAreSentWithoutAListOfCells) {
    const auto target = [](PvpActionType type) {
        PvpActionVo action;
        action.type = type;
        return engine::ToJson(action)["target"].dump();
    };
    EXPECT_EQ(target(PvpActionType::Player_Use_Card), "[]");
    EXPECT_EQ(target(PvpActionType::Turn_End), "null");
    EXPECT_EQ(target(PvpActionType::Game_Over), "null");
    const auto read = engine::FromJson<PvpActionVo>(engine::Json::parse(R"({"type": 1, "target": [[2, 3]]})"));
    EXPECT_EQ(read.target, (PvpActionVo::Cells{{2, 3}}));
}

}  // namespace
}  // namespace duskvale
