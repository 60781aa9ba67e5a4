/*
 * Tests how data objects are kept as files: LocalData, which saves with a delay, and LocalTool,
 * which reads and writes with checks and encryption on or off. Each test has its own folder and a
 * held clock, so two minutes pass by advancing it, and FM::Update stands for a frame. Errors that
 * get logged are gathered for the tests to count.
 */
#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/framework/base/Global.h"
#include "game/framework/base/Session.h"
#include "game/framework/save/FileUtil.h"
#include "game/framework/spare/LocalData.h"
#include "game/framework/spare/LocalTool.h"
#include "game/framework/text/Des.h"
#include "game/framework/time/FM.h"
#include "tests/framework/TestFolder.h"

namespace duskvale {
namespace {

struct Notes : LocalData {
    Notes() : LocalData("notes") {}
    // One list of members serves both writing and reading; the base class adds its own first.
    void Members(engine::JsonMembers& json) override {
        LocalData::Members(json);
        json("text", text);
    }
    std::string text;
};

class LocalDataTest : public testing::Test {
  protected:
    void SetUp() override {
        Session::EndGame();
        engine::Clock::Hold(1'700'000'000'000);
        Global::savePath = folder.path;
        // The receiver captures this fixture, so TearDown has to take it away again before the
        // fixture is gone.
        engine::Log::SetReceiver([this](engine::LogKind kind, const std::string& text, const std::string&) {
            if (kind == engine::LogKind::Error) errors.push_back(text);
        });
    }
    void TearDown() override {
        Session::EndGame();
        engine::Clock::Reset();
        engine::Log::SetReceiver(nullptr);
        // These settings are shared by the whole program, and the next test would otherwise start
        // with them on.
        LocalTool::isEncrypt = LocalTool::isCheck = false;
    }
    static std::string Stored() {
        const auto read = LocalTool::GetObj<Notes>("notes");
        return read ? read->text : "none";
    }
    // The file must exist and contain from; otherwise value() or replace throws and the test
    // fails.
    void Spoil(const std::string& file, const std::string& from, const std::string& to) const {
        std::string text = FileUtil::ReadFile(folder.path + file).value();
        FileUtil::SaveFile(folder.path, file, text.replace(text.find(from), from.size(), to));
    }

    TestFolder folder;
    std::vector<std::string> errors;
};

TEST_F(LocalDataTest, WritesWhatWaitsEveryTwoMinutesAndAtTheEnd) {
    {
        const auto notes = std::make_shared<Notes>();
        notes->text = "first";
        notes->Save();
        notes->Save();
    }
    // Save merely puts the object on a waiting list, so the file does not exist before the first
    // Update.
    EXPECT_EQ(Stored(), "none");
    FM::Update();
    EXPECT_EQ(Stored(), "first") << "though nobody else holds it any more";
    const auto notes = std::make_shared<Notes>();
    notes->text = "second";
    notes->Save();
    // One second short of the two minutes, so this Update must not write yet; SaveAll does not
    // wait for the time.
    engine::Clock::Advance(119'000);
    FM::Update();
    EXPECT_EQ(Stored(), "first");
    LocalData::SaveAll();
    EXPECT_EQ(Stored(), "second");
}

TEST_F(LocalDataTest, KnowsWhatWasChangedByHand) {
    Notes notes;
    notes.text = "honest";
    LocalTool::SetObj("notes", notes);
    // Both words have six letters, so the file keeps its length and just the content can give the
    // change away. It is accepted until isCheck is on.
    Spoil("data/notes.dat", "honest", "forged");
    EXPECT_EQ(Stored(), "forged");
    LocalTool::isCheck = true;
    EXPECT_EQ(Stored(), "none");
    LocalTool::SetObj("notes", notes);
    EXPECT_EQ(Stored(), "honest");
    LocalTool::DeleteKey("notes");
    EXPECT_EQ(Stored(), "none");
    // A plain string under the same key must read as no object instead of failing.
    LocalTool::SetString("notes", "no object");
    EXPECT_EQ(Stored(), "none");

    LocalTool::isEncrypt = true;
    LocalTool::SetObj("notes", notes);
    EXPECT_EQ(Stored(), "honest");
    // With encryption the file is named by the first 8 letters of a hash of key and salt, and its
    // content no longer begins like plain JSON.
    EXPECT_FALSE(
        FileUtil::ReadFile(folder.path + "data/" + Des::Md5("notes" + LocalTool::saltText).substr(0, 8) + ".dat")
            .value()
            .starts_with('{'));
}

TEST_F(LocalDataTest, ADamagedFileGivesANewObject) {
    Notes notes;
    notes.text = "kept";
    EXPECT_EQ(LocalTool::ReadData<Notes>("more")->text, "");
    // A file that does not exist is no error; one that cannot be read is, and logs exactly one.
    EXPECT_TRUE(errors.empty());
    LocalTool::Save("more", notes);
    EXPECT_EQ(LocalTool::ReadData<Notes>("more")->text, "kept");
    const std::string stored = FileUtil::ReadFile(folder.path + "more.dat").value();
    // Replaces the four characters from position 8 on, so the length stays and the damage lies
    // inside the stored data.
    FileUtil::SaveFile(folder.path, "more.dat", stored.substr(0, 8) + "AAAA" + stored.substr(12));
    EXPECT_EQ(LocalTool::ReadData<Notes>("more")->text, "");
    EXPECT_EQ(errors.size(), 1u);
}

}  // namespace
}  // namespace duskvale
