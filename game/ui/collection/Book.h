#pragma once
#include <array>
#include <vector>

#include "game/framework/widget/IScrollCell.h"
#include "game/framework/window/Window.h"

namespace engine {
class ScrollView;
class Text;
class Toggle;
}  // namespace engine

namespace duskvale {

class Scroll;
class UIButton;
struct MonsterVo;

// A monster of the bestiary. One that the player has not met yet is a shadow without a name.
class BookItemCell : public IScrollCell {
  public:
    const MonsterVo* monster = nullptr;

    void RefreshData(const ScrollData& data, int index) override;

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;

  private:
    void SetData(const MonsterVo& shown);

    engine::Ref<engine::Image> border, pic;
    engine::Ref<engine::Object> titleBg;
    engine::Ref<engine::Text> title;
    engine::Ref<UIButton> uiButton;
};

// A monster seen from near: its card comes out of the list, and goes back there.
class BookItemDescribe : public engine::Component {
  public:
    void Open(BookItemCell& cell);
    void Close();
    // At once.
    void Reset();

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;

  private:
    void Fly(engine::Vec2 place, engine::Vec2 scale, std::function<void()> done);

    engine::Ref<engine::Object> mask, content, targetPos;
    engine::Ref<engine::Image> image, border;
    engine::Ref<engine::Text> title, skill, remark;
    engine::Ref<BookItemCell> _nowCell;
    bool canOperate = true;  // the card does not fly
};

// The bestiary: every monster, met or not, with the bosses on a page of their own.
class Book : public Window {
  public:
    static inline const UICfg info{.name = "book", .path = "bookPanel", .resConfigs = Atlases({"cards_atlas"})};

    void ShowDescribe(BookItemCell& cell);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;

  private:
    using Monsters = std::vector<const MonsterVo*>;
    void SetList(int tab);

    engine::Ref<UIButton> buttonBack, formulaBtn;
    std::array<engine::Ref<engine::Toggle>, 2> controller;
    engine::Ref<Scroll> scroll;
    engine::Ref<engine::ScrollView> view;
    engine::Ref<BookItemDescribe> describe;
    std::array<Monsters, 2> monsters;  // of each tab
    int currentIndex = -1;
};

}  // namespace duskvale
