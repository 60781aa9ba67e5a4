#include <gmock/gmock.h>

#include "engine/assets/Fields.h"
#include "engine/assets/NamedAssets.h"
#include "engine/assets/TemplateText.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/scene/Component.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

enum class Side { Left, Right };

struct Lamp : Component {
    bool on = true;
    int watts = 40;
    float angle = 1;
    std::string label = "old";
    Vec2 at;
    Color color;
    Side side = Side::Left;
    std::vector<float> steps;
    std::vector<Ref<Object>> objects;
    Ref<Lamp> twin;
    SpritePtr sprite;

    void Describe(Fields& f) override {
        f("on", on)("watts", watts)("angle", angle)("label", label)("at", at)("color", color);
        f("side", side, {"left", "right"})("steps", steps)("objects", objects)("sprite", sprite);
        f("double", [this](const Json& json) { watts = 2 * json.get<int>(); })("twin", twin);
    }
};

struct FewAssets : NamedAssets {
    SpritePtr known = std::make_shared<Sprite>(), missing = std::make_shared<Sprite>();
    SpritePtr FindSprite(std::string_view name) override { return name == "known" ? known : nullptr; }
    MaterialPtr FindMaterial(std::string_view) override { return nullptr; }
    SpritePtr MissingSprite() override { return missing; }
};

struct FieldsTest : testing::Test {
    FewAssets assets;
    Object root{"root"};
    Object& box = root.AddChild("box");
    Lamp& lamp = box.AddChild("lamp").Add<Lamp>();
    Lamp& other = root.AddChild("other").AddChild("lamp").Add<Lamp>();

    std::vector<std::string> Read(const char* text) {
        const Json json = ParseTemplate(text, "lamp.json");
        Fields fields(lamp.object(), json, &assets);
        std::vector<std::string> problems;
        try {
            lamp.Describe(fields);
        } catch (const std::invalid_argument& error) {
            problems.emplace_back(error.what());
        }
        for (const auto& problem : fields.Problems())
            problems.push_back(PlaceOf(json, problem.member) + ": " + problem.member + ": " + problem.text);
        return problems;
    }
};

TEST_F(FieldsTest, ReadsEveryKindOfMember) {
    EXPECT_THAT(Read(R"({"on": false, "angle": 2, "label": "new", "at": [1, -2], "color": "#ff000080", "side": "right",
        "steps": [1, 2.5], "objects": ["lamp", "."], "twin": "other/lamp", "sprite": "known", "double": 21})"),
                ElementsAre());
    EXPECT_FALSE(lamp.on);
    EXPECT_EQ(lamp.watts, 42);
    EXPECT_EQ(lamp.label, "new");
    EXPECT_EQ(lamp.at, (Vec2{1, -2}));
    EXPECT_EQ(lamp.color, (Color{1, 0, 0, 128 / 255.f}));
    EXPECT_EQ(lamp.side, Side::Right);
    EXPECT_THAT(lamp.steps, ElementsAre(1, 2.5f));
    // The nearest "lamp" is the one beside, not the one in "other".
    EXPECT_THAT(lamp.objects, ElementsAre(Ref<Object>(lamp.object()), Ref<Object>(lamp.object())));
    EXPECT_EQ(lamp.twin, &other);
    EXPECT_EQ(lamp.sprite, assets.known);
}

TEST_F(FieldsTest, ReportsWrongMembersWithTheirPlaceAndKeepsTheOldValue) {
    EXPECT_THAT(Read(R"({
        "wats": 1,
        "watts": 1.5, "color": "red",  // two on one line

        "side": "up", "twin": ".", "label": 7,
        "steps": [1, "x"], "sprite": "gone"})"),
                testing::UnorderedElementsAre(
                    HasSubstr("lamp.json:2: wats: no such member"), HasSubstr("lamp.json:3: watts: needs a whole"),
                    HasSubstr("lamp.json:3: color: needs a colour"), HasSubstr("lamp.json:5: side: needs one of left"),
                    HasSubstr("lamp.json:5: label"), HasSubstr("lamp.json:6: steps"),
                    HasSubstr("lamp.json:6: sprite: no sprite \"gone\"")));
    EXPECT_EQ(lamp.watts, 40);
    EXPECT_EQ(lamp.label, "old");
    EXPECT_TRUE(lamp.steps.empty());
    EXPECT_EQ(lamp.sprite, assets.missing);
    lamp.twin = nullptr;
    EXPECT_THAT(Read(R"({"twin": "box"})"),
                ElementsAre("\"lamp\" lacks the part \"twin\"", HasSubstr("twin: the object \"box\" lacks")));
}

TEST_F(FieldsTest, FindsPartsByTheNamesOfTheirMembers) {
    box.AddChild("twin");  // no lamp
    Lamp& twin = box.AddChild("shelf").AddChild("twin").Add<Lamp>();
    Lamp& table = box.Add<Lamp>();
    const Json none = Json::object();
    Fields fields(box, none, &assets);
    table.Describe(fields);
    EXPECT_EQ(table.twin, &twin);

    Ref<Lamp> gone, rare;
    fields.Optional("rare", rare);
    EXPECT_FALSE(rare);
    EXPECT_THROW(fields("gone", gone), std::invalid_argument) << "nobody uses what is not there";
    ASSERT_EQ(fields.Problems().size(), 1u);
    EXPECT_EQ(fields.Problems()[0].member, "gone");

    std::string log;
    Log::SetReceiver([&](LogKind, const std::string& text, const std::string&) { log = text; });
    Fields all(root);
    EXPECT_THROW(all("twin", table.twin)("gone", gone), std::invalid_argument);
    Log::SetReceiver({});
    EXPECT_THAT(log, testing::MatchesRegex("root gone .*Lamp 没找到属性"));
}

TEST_F(FieldsTest, ReportsTextThatIsNoJson) {
    const std::pair<const char*, const char*> cases[] = {{"{\n\"a\": 1,\n\"b\" 2}", "t.json:3"},
                                                         {"{\"a\": 1,\n\"a\": 2}", "t.json:2: \"a\" stands here twice"},
                                                         {"[]", "t.json:1"},
                                                         {"", "t.json:1"},
                                                         {"{", "t.json"}};
    for (const auto& [text, message] : cases) {
        try {
            ParseTemplate(text, "t.json");
            ADD_FAILURE() << text;
        } catch (const std::invalid_argument& e) {
            EXPECT_THAT(e.what(), HasSubstr(message));
        }
    }
}

}  // namespace
}  // namespace engine
