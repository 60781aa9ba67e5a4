#include <gmock/gmock.h>
#include <unistd.h>

#include "engine/base/Json.h"
#include "tools/pack/Packer.h"
#include "tools/pack/Report.h"
#include "tools/pack/Store.h"

namespace duskvale::pack {
namespace {

namespace fs = std::filesystem;
using engine::Json;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class PackerTest : public testing::Test {
  protected:
    PackerTest() {
        Write("glyphs.json",
              R"({"icons": {"disc": {"body": "<circle cx=\"256\" cy=\"256\" r=\"200\" fill=\"currentColor\"/>"}}})");
        Write("content/bundles.json", R"({"ui": {"sprites": ["ui"], "templates": "templates"}})");
        fs::create_directories(folder_ / "content/templates");
        Write("content/art/kinds.json", R"({"plain": {"color": "#ff0000"}})");
        Write("content/art/stencils/box.svg", R"(<rect width="{{w}}" height="{{h}}" fill="{{color}}"/>)");
        Write("content/art/sprites/ui.json",
              R"([{"stencil": "box", "size": [10, 6], "sprites": {"red": {}, "twin": {}}}])");
    }
    ~PackerTest() override { fs::remove_all(folder_); }

    void Write(const std::string& name, const std::string& text) { WriteFile(folder_ / name, text); }
    std::vector<std::string> Pack() {
        Report report;
        PackContent({folder_ / "content", folder_ / "out", folder_ / "glyphs.json"}, report);
        return report.errors();
    }
    Json Index() { return Json::parse(ReadFile(folder_ / "out/bundles/ui/index.json").value()); }

    const fs::path folder_ = fs::temp_directory_path() / ("packer-test-" + std::to_string(getpid()));
};

TEST_F(PackerTest, WritesBundles) {
    Write("content/templates/window.json", R"({"parts": {"Image": {"sprite": "red"}}})");
    Write("content/templates/more/many.json", "{\"templates\": {\n\"small\": {},\n\"large\": {\"use\": \"small\"}}}");
    EXPECT_THAT(Pack(), IsEmpty());
    const Json index = Index();
    const Json& red = index["sprites"]["items"]["red"];
    EXPECT_EQ(red["size"], Json({10, 6}));
    EXPECT_EQ(red["at"][2], 20) << "two pixels a unit";
    EXPECT_EQ(red["at"], index["sprites"]["items"]["twin"]["at"]) << "equal drawings share their place";
    EXPECT_TRUE(fs::exists(folder_ / "out/bundles/ui" / index["sprites"]["pages"][0].get<std::string>()));
    EXPECT_EQ(index["templates"]["window"], "templates/window.json");
    EXPECT_EQ(index["templates"]["small"], "templates/small.json");
    EXPECT_EQ(ReadFile(folder_ / "out/bundles/ui/templates/large.json"), "\n\n{\"use\":\"small\"}");
}

TEST_F(PackerTest, MakesOnlyWhatChanged) {
    EXPECT_THAT(Pack(), IsEmpty());
    const fs::path page = folder_ / "out/bundles/ui/page0.pixels";
    const auto first = fs::last_write_time(page);
    const auto before = ReadFile(page);
    EXPECT_THAT(Pack(), IsEmpty());
    EXPECT_EQ(fs::last_write_time(page), first);
    Write("content/art/kinds.json", R"({"plain": {"color": "#0000ff"}})");
    EXPECT_THAT(Pack(), IsEmpty());
    EXPECT_NE(ReadFile(page), before);
}

TEST_F(PackerTest, ReportsFileAndLine) {
    Write("content/templates/broken.json", "{\n\"a\": }");
    Write("content/templates/wrong.json", "{\n\n\"sprite\": \"rde\"}");
    Write("content/art/sprites/ui.json",
          "[{\"stencil\": \"box\", \"size\": [10, 6], \"sprites\": {\n\"red\": {},\n\"odd\": {\"kind\": \"none\"}}}]");
    EXPECT_THAT(Pack(), ElementsAre(HasSubstr("ui.json:3: sprite \"odd\": no kind is called \"none\""),
                                    HasSubstr("broken.json:2: syntax error"),
                                    HasSubstr("wrong.json:3: no sprite is called \"rde\"")));
}

TEST_F(PackerTest, ReportsSlipsOfThePen) {
    const struct {
        const char *file, *text, *error;
    } cases[] = {
        {"templates/slip.json", "{\n\"atx\": [1, 2]}", "slip.json:2: atx: no such member"},
        {"templates/slip.json", "{\n\"anchor\": \"noSuchThing\"}", "slip.json:2: anchor: needs"},
        {"templates/slip.json", "{\"parts\": {\"Text\": {\n\"size\": \"big\"}}}",
         "slip.json:2: Text.size: needs a number"},
        {"templates/slip.json", "{\"templates\": {\"a\": {},\n\"b\": {\"pivott\": [0, 0]}}}",
         "slip.json:2: pivott: no such"},
        {"templates/slip.json", "{\"children\": [{\"use\": \"piece\",\n\"with\": {\n\"size\": \"big\"}}]}",
         "slip.json:3: Text.size: needs a number"},
        {"art/stencils/box.svg", "<rect/>\n{{if 1}}", "box.svg:2: {{if 1}} without {{end}}"},
        {"art/stencils/box.svg", "<rect/>\n<rect x=1\" y=\"2\"/>\n<rect/>", "box.svg:2: a \" is missing"},
        {"art/stencils/box.svg", "<rect/>\n{{heigth}}", "box.svg:2: nothing is called \"heigth\""},
        {"shaders/materials.json", "{\n\"a\": {\"shader\": \"none\"}}",
         "materials.json:2: material \"a\": there is no shader"},
        {"shaders/materials.json", "{\n\"a\": {\"shader\": \"one\", \"values\": {\"_Stepp\": 1}}}",
         "does not read \"_Stepp\""},
        {"art/sprites/ui.json",
         "[{\"stencil\": \"box\", \"size\": [10, 6], \"sprites\": {\n\"red\": {\"colour\": \"#000000\"}}}]",
         "ui.json:2: sprite \"red\": the stencil \"box\" has no value \"colour\""},
        {"bundles.json", "{\"ui\": {\"sprites\": [\"ui\"],\n\"scale\": 100000}}",
         "bundles.json:2: bundle \"ui\": \"scale\""},
        {"bundles.json", "{\"ui\": {\"sprites\": [\"ui\"],\n\"templats\": \"templates\"}}",
         "bundles.json:2: bundle \"ui\": \"templats\""},
    };
    Write("content/templates/good.json",
          R"({"anchor": "top", "parts": {"Text": {"size": 20}, "ClassOfTheGame": {"a": 1}}})");
    Write("content/templates/piece.json", R"({"params": {"size": 20}, "parts": {"Text": {"size": "$size"}}})");
    Write("content/shaders/one.frag", "uniform float _Step;");
    Write("content/shaders/materials.json", R"({"a": {"shader": "one", "values": {"_Step": 1}}})");
    EXPECT_THAT(Pack(), IsEmpty());
    for (const auto& each : cases) {
        const auto good = ReadFile(folder_ / "content" / each.file);
        Write(std::string("content/") + each.file, each.text);
        EXPECT_THAT(Pack(), ElementsAre(HasSubstr(each.error))) << each.text;
        good ? Write(std::string("content/") + each.file, *good) : void(fs::remove(folder_ / "content" / each.file));
    }
}

}  // namespace
}  // namespace duskvale::pack
