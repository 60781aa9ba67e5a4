#include "engine/draw/Text.h"
#include "game/framework/spare/ImageFont.h"
#include "game/framework/spare/YJKNum.h"
#include "tests/framework/scene/Stage.h"

namespace duskvale {
namespace {

using engine::Object;

struct NumbersTest : Stage {
    std::shared_ptr<CodeBundle> bundle = AddBundle("prefabs");
};

TEST_F(NumbersTest, AnImageFontWritesWithPictures) {
    for (const char* name : {"goldtext_1", "goldtext_2", "goldtext_10"}) {
        const auto sprite = std::make_shared<engine::Sprite>();
        sprite->name = name;
        sprite->size = {20, 30};
        bundle->sprites[name] = sprite;
    }
    RM::AddAtlas(bundle);
    ImageFont& font = Root().AddChild("number").Add<ImageFont>();
    const auto shown = [&font] {
        std::string names;
        for (const auto& child : font.object().children())
            if (child->activeSelf()) names += child->Get<engine::Image>()->sprite->name + " ";
        return names;
    };
    font.SetFont("+12", 2);
    EXPECT_EQ(shown(), "goldtext_10 goldtext_1 goldtext_2 ");
    EXPECT_EQ(font.object().scale().x, 0.75f * 0.75f);
    Frames();
    const auto& pictures = font.object().children();
    EXPECT_EQ(pictures[0]->size(), (engine::Vec2{40, 60}));
    EXPECT_EQ(pictures[1]->localPosition().x - pictures[0]->localPosition().x, 38) << "they overlap a little";

    font.SetFont("2");
    EXPECT_EQ(shown(), "goldtext_2 ");
    EXPECT_EQ(font.object().scale().x, 1);
    font.Clear();
    EXPECT_EQ(shown(), "");
    EXPECT_EQ(ImageFontManagement::GetFontSpriteName(ImageFontName::CardNumber, 'x'), "goldtext_-1");
}

TEST_F(NumbersTest, ANumberRisesAndIsUsedAgain) {
    bundle->templates["yjkNum"] = [](Object& object) { object.Add<YJKNum>(); };
    Object& place = Root().AddChild("place");
    YJKNum::Open({10, 20}, "+5", place);
    ASSERT_EQ(place.children().size(), 1u);
    Object& number = *place.children()[0];
    EXPECT_EQ(number.localPosition(), (engine::Vec2{10, 20}));
    EXPECT_EQ(number.Get<engine::Text>()->text(), "+5");
    Frames(12);
    EXPECT_GT(number.localPosition().y, 30);
    Frames(20);
    EXPECT_TRUE(place.children().empty());
    YJKNum::Open({0, 0}, "+7", place);
    EXPECT_EQ(place.children()[0].get(), &number);
}

}  // namespace
}  // namespace duskvale
