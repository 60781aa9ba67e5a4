/*
 * Checks how bundles, templates and materials are loaded from files and turned into objects. Each
 * test writes its own small content into a temporary folder, loads it through Assets, and inspects
 * the result along with the errors caught from the log. Mistakes in the content mostly give a
 * message with file and line plus a visible placeholder. Loading in the background needs repeated
 * calls of Frame before it delivers its result.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/assets/Assets.h"
#include "engine/assets/Components.h"
#include "engine/base/Log.h"
#include "engine/draw/Image.h"
#include "engine/draw/Picture.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Object.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct AssetsTest : testing::Test {
    // The process id keeps test programs that run at the same time out of each other's files.
    const std::filesystem::path root =
        std::filesystem::temp_directory_path() / ("duskvale-assets-" + std::to_string(getpid()));
    std::vector<std::string> errors;
    std::unique_ptr<Assets> assets;

    AssetsTest() {
        std::filesystem::remove_all(root);
        // The receiver is global and holds this, so the destructor takes it away before errors is
        // gone.
        Log::SetReceiver([this](LogKind, const std::string& text, const std::string&) { errors.push_back(text); });
        assets = MakeAssets((root / "content").string(), (root / "data").string());
    }
    ~AssetsTest() override {
        Log::SetReceiver({});
        std::filesystem::remove_all(root);
    }
    void Write(const std::string& file, const std::string& text) {
        std::filesystem::create_directories((root / file).parent_path());
        // The stream is a temporary: it closes at the end of the statement, so the file is
        // complete before anything loads it.
        std::ofstream(root / file, std::ios::binary) << text;
    }
    // A bundle of templates and of one 4 x 2 picture with two sprites.
    std::shared_ptr<Bundle> Load(const std::string& name, const std::map<std::string, std::string>& templates) {
        const std::string folder = "content/bundles/" + name + "/";
        std::string list;
        for (const auto& [each, text] : templates) {
            Write(folder + each + ".json", text);
            // Builds the index entries, for example "a": "a.json", "b": "b.json", with a comma
            // before all but the first.
            list += (list.empty() ? "\"" : ", \"") + each + "\": \"" + each + ".json\"";
        }
        Write(folder + "index.json", R"({"sprites": {"pages": ["page0.png"], "items": {
                  "left": {"at": [0, 0, 2, 2], "size": [20, 20], "border": [1, 2, 3, 4]},
                  "right": {"at": [2, 0, 2, 2], "size": [30, 40]}}}, "templates": {)" +
                                         list + "}}");
        // Four by two pixels of four bytes make the 32 bytes, all 255, which is opaque white.
        EXPECT_TRUE(SavePng({4, 2, std::vector<uint8_t>(32, 255)}, (root / folder / "page0.png").string()));
        return assets->LoadBundleNow(name);
    }
};

TEST_F(AssetsTest, BuildsTemplatesFromPieces) {
    const auto pieces = Load("pieces", {{"panel", R"({
        "params": {"title": "?", "width": 100},
        "size": ["$width", 50],
        "parts": {"Image": {"sprite": "left", "mode": "Sliced"}},
        "children": [{"name": "title_${title}", "at": [0, 5]},
                     {"name": "close", "anchor": "top right", "parts": {"Image": {"sprite": "right"}}}]})"}});
    // The panel comes from the other bundle, and the caller adds to it: the colour joins the
    // sprite and mode already set, the child "close" is changed because the name exists, and
    // "list" is new.
    const auto bundle = Load("windows", {{"shop", R"({
        "children": [{"use": "panel", "name": "box", "with": {"title": "Shop", "width": 300},
                      "parts": {"Image": {"color": "#ff0000"}},
                      "children": [{"name": "close", "active": false}, {"name": "list", "anchor": "fill"}]}]})"}});
    const std::unique_ptr<Object> shop = bundle->MakeTemplate("shop");
    EXPECT_THAT(errors, IsEmpty());
    EXPECT_EQ(shop->name, "shop");
    Object* box = shop->FindPath("box");
    ASSERT_TRUE(box);
    // "$width" puts in the number itself, 300 in place of the default 100, while "${title}" is set
    // into the middle of a text.
    EXPECT_EQ(box->size(), (Vec2{300, 50}));
    EXPECT_EQ(box->Get<Image>()->sprite, pieces->FindSprite("left"));
    EXPECT_EQ(box->Get<Image>()->mode, Image::Mode::Sliced);
    EXPECT_EQ(box->Get<Image>()->color, (Color{1, 0, 0, 1}));
    std::vector<std::string> names;
    for (const auto& child : box->children()) names.push_back(child->name);
    EXPECT_THAT(names, ElementsAre("title_Shop", "close", "list"));
    EXPECT_FALSE(box->FindPath("close")->activeSelf());
    EXPECT_EQ(box->FindPath("close")->size(), (Vec2{30, 40}));  // its picture's
    // The anchor "fill" takes the size of the parent.
    EXPECT_EQ(box->FindPath("list")->size(), (Vec2{300, 50}));
    // A name that isn't in the bundle gives null; the placeholders below are for templates that
    // exist but are faulty.
    EXPECT_EQ(bundle->MakeTemplate("chop"), nullptr);
}

TEST_F(AssetsTest, ReportsMistakesAndShowsPlaceholders) {
    const struct {
        const char *text, *error;
    } cases[] = {
        {"{\n\"parts\": {\n\"Imagge\": {}}}", "templates/t.json:3: no component class \"Imagge\""},
        {"{\n\"parts\": {\"Image\": {\n\"sprite\": \"gone\"}}}",
         "templates/t.json:3: Image.sprite: no sprite \"gone\""},
        {"{\"children\": [\n{\"use\": \"gone\"}]}", "templates/t.json:2: no template \"gone\""},
        {"{\"children\": [\n{\"use\": \"t\"}]}", "templates/t.json:2: the pieces use each other"},
        {"{\n\"a\": 1,}", "templates/t.json:2: "},
        {"", "templates/t.json:1: "},
    };
    // Each message carries the line of the mistake, counted from 1, and that is why the texts have
    // line breaks. A template that uses itself is reported instead of being built without end.
    for (const auto& [text, error] : cases) {
        errors.clear();
        const auto bundle = Load("broken", {{"t", text}});
        const std::unique_ptr<Object> made = bundle->MakeTemplate("t");
        // Even a text that can't be parsed gives an object, so that the mistake shows up on the
        // screen.
        ASSERT_TRUE(made);
        EXPECT_THAT(errors, testing::Contains(HasSubstr(error))) << text;
        const auto images = made->GetAllBelow<Image>();
        ASSERT_FALSE(images.empty()) << text;
        // The placeholder is the last image found. In the second case it is the template's own
        // Image, with the missing sprite put in for "gone".
        EXPECT_EQ(images.back()->sprite, assets->MissingSprite());
        EXPECT_GT(images.back()->object().size().x, 0);
    }
    errors.clear();
    // One template with five mistakes: the first must not hide the others, and all are reported by
    // a single MakeTemplate.
    Load("odd", {{"t", "{\n\"sise\": [1, 2], \"at\": 3, \"children\": [7],\n\"order\": \"x\", \"name\": \"$who\"}"}})
        ->MakeTemplate("t");
    EXPECT_THAT(errors, testing::UnorderedElementsAre(
                            HasSubstr("t.json:2: sise: no such member"), HasSubstr("t.json:2: at: needs [x, y]"),
                            HasSubstr("t.json:2: a child is an object"), HasSubstr("t.json:3: order: "),
                            HasSubstr("t.json:3: no parameter \"who\"")));
}

TEST_F(AssetsTest, MakesNothingThatLacksANeededPart) {
    // The Toggle needs its mark. It is either not given or names no child, as the only one is
    // called "marc".
    for (const char* members : {"{}", R"({"mark": "nowhere"})"}) {
        const auto bundle =
            Load("lacking",
                 {{"t", std::string(R"({"children": [{"name": "marc"}], "parts": {"Toggle": )") + members + "}}"}});
        errors.clear();
        // Here a placeholder won't do, since the component can't work without the part: the
        // mistake is logged once and no object is made.
        EXPECT_THROW(bundle->MakeTemplate("t"), std::invalid_argument);
        EXPECT_THAT(errors, ElementsAre(HasSubstr("t.json:1: Toggle.mark: ")));
    }
}

TEST_F(AssetsTest, LoadsInTheBackgroundAndPrefersTheKeptCopy) {
    Load("b", {});
    const auto load = [&](const std::string& name) {
        // The outer optional tells "not finished" from "finished with null", which is the result
        // for a bundle that doesn't exist.
        std::optional<std::shared_ptr<Bundle>> loaded;
        float last = -1;
        assets->LoadBundle(
            name,
            [&](float part) {
                // The progress may stand still but not fall; beginning at -1 allows a first report
                // of 0.
                EXPECT_GE(part, last);
                last = part;
            },
            [&](std::shared_ptr<Bundle> bundle) { loaded = std::move(bundle); });
        // The result must not come from within LoadBundle, but from a later Frame.
        EXPECT_FALSE(loaded);
        // Waits for at least five seconds in all; if nothing has come by then, value() throws and
        // the test fails instead of hanging.
        for (int i = 0; i < 5000 && !loaded; ++i) {
            assets->Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return loaded.value();
    };
    const auto packed = load("b");
    const SpritePtr sprite = packed->FindSprite("right");
    // The sprite begins at pixel 2 of 4 and is 2 wide, so in parts of the page it is 0.5 and 0.5;
    // its height is the whole page.
    EXPECT_EQ(sprite->uv, (Rect{0.5f, 0, 0.5f, 1}));
    EXPECT_EQ(sprite->texture, packed->FindSprite("left")->texture);
    EXPECT_EQ(packed->FindSprite("left")->bottom, 4);

    EXPECT_EQ(load("none"), nullptr);
    EXPECT_THAT(errors, ElementsAre(HasSubstr("can't read")));

    // A copy in the data folder goes before the packed bundle of the same name. This one has a
    // text and no sprites, which shows which of the two was loaded.
    Write("data/cache/bundles/b/index.json", R"({"texts": {"note": "note.txt"}})");
    Write("data/cache/bundles/b/note.txt", "kept\n");
    const auto kept = load("b");
    ASSERT_TRUE(kept->FindText("note"));
    EXPECT_EQ(*kept->FindText("note"), "kept\n");
    // The index still names the file, so the copy is now incomplete, and the load has to go back
    // to the packed bundle with its sprites.
    std::filesystem::remove(root / "data/cache/bundles/b/note.txt");
    EXPECT_TRUE(load("b")->FindSprite("left")) << "a broken copy must not hide the packed one";
}

TEST_F(AssetsTest, LoadsMaterials) {
    // Loaded for its sprite "left", which the material below refers to by name.
    const auto bundle = Load("b", {});
    Write("content/shaders/materials.json", R"({
        "Burning": {"shader": "burning", "values": {"_Step": 0.5, "_Edge": "#ff000080", "_Size": [1, 2], "_Mask": "left"}},
        "Odd": {"shader": "odd", "values": {"_Mask": "gone"}}})");
    // The path without its last part names the JSON file, and the last part is the key within it.
    const MaterialPtr burning = assets->LoadMaterial("shaders/materials/Burning");
    ASSERT_TRUE(burning);
    EXPECT_EQ(burning->name, "shaders/materials/Burning");
    // The form of the value decides its type: a number is a float, a text with # a colour, a pair
    // a Vec2, and another text the name of a sprite.
    EXPECT_EQ(std::get<float>(burning->values["_Step"]), 0.5f);
    EXPECT_EQ(std::get<Color>(burning->values["_Edge"]).r, 1);
    EXPECT_EQ(std::get<Vec2>(burning->values["_Size"]), (Vec2{1, 2}));
    EXPECT_EQ(std::get<SpritePtr>(burning->values["_Mask"]), bundle->FindSprite("left"));
    // LoadMaterial makes a new material with each call, so its values can be changed for one user;
    // FindMaterial gives the same one again.
    EXPECT_NE(assets->LoadMaterial("shaders/materials/Burning"), burning);
    EXPECT_EQ(assets->FindMaterial("shaders/materials/Burning"), assets->FindMaterial("shaders/materials/Burning"));
    EXPECT_EQ(assets->LoadMaterial("shaders/materials/Gone"), nullptr);
    EXPECT_EQ(assets->LoadMaterial("Gone"), nullptr);
    // A missing sprite doesn't cost the material, it is just logged. The two unknown paths above
    // give null and no message, so this error stays the only one.
    EXPECT_TRUE(assets->LoadMaterial("shaders/materials/Odd"));
    EXPECT_THAT(errors, ElementsAre(HasSubstr("shaders/materials.json:3: no sprite \"gone\"")));
}

}  // namespace
}  // namespace engine
