#include <gmock/gmock.h>

#include <functional>

#include "engine/scene/Component.h"
#include "engine/scene/Object.h"
#include "engine/scene/PartOf.h"
#include "engine/scene/Scene.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Writes down its hooks, and can be told to do something in one of them.
class Spy : public Component {
  public:
    explicit Spy(std::vector<std::string>& log, std::string id = "") : log_(log), id_(std::move(id)) {}
    ~Spy() override { Note("gone"); }
    void OnCreate() override { Note("create"); }
    void OnEnable() override { Note("enable"); }
    void OnDisable() override { Note("disable"); }
    void OnStart() override { Note("start"); }
    void OnFrame(float) override { Note("frame"); }
    void OnLateFrame(float) override { Note("late"); }
    void OnDestroy() override { Note("destroy"); }
    void OnResize() override { Note("resize"); }
    bool WantsFrames() const override { return true; }

    std::string when;
    std::function<void()> act;

  private:
    void Note(const std::string& hook) {
        log_.push_back(id_ + hook);
        if (hook == when) act();
    }
    std::vector<std::string>& log_;
    std::string id_;
};

struct ObjectTest : testing::Test {
    std::vector<std::string> log;
    Scene scene;
    std::vector<std::string> Take() { return std::exchange(log, {}); }
    static void Near(Vec2 got, Vec2 want) {
        EXPECT_NEAR(got.x, want.x, 0.001f);
        EXPECT_NEAR(got.y, want.y, 0.001f);
    }
};

TEST_F(ObjectTest, RunsHooksInOrderAndOnlyWhileActive) {
    auto made = std::make_unique<Object>("a");
    made->Add<Spy>(log);
    EXPECT_THAT(Take(), IsEmpty());
    Object& parent = scene.root().AddChild("parent");
    parent.SetActive(false);
    Object& object = parent.AddChild(std::move(made));
    scene.Frame(0);
    EXPECT_THAT(Take(), IsEmpty());

    parent.SetActive(true);
    EXPECT_THAT(Take(), ElementsAre("create", "enable"));
    scene.Frame(0);
    EXPECT_THAT(Take(), ElementsAre("start", "frame", "late"));
    parent.SetActive(false);
    scene.Frame(0);
    parent.SetActive(true);
    scene.Frame(0);
    EXPECT_THAT(Take(), ElementsAre("disable", "enable", "frame", "late"));
    object.Get<Spy>()->SetEnabled(false);
    scene.Frame(0);
    EXPECT_THAT(Take(), ElementsAre("disable"));

    const Ref<Object> handle = object;
    const Ref<Component> part = Ref<Spy>(object.Get<Spy>());
    parent.Destroy();
    EXPECT_THAT(Take(), ElementsAre("destroy"));
    EXPECT_FALSE(handle);
    EXPECT_FALSE(part);
    EXPECT_EQ(handle, nullptr);
    scene.Frame(0);
    EXPECT_THAT(Take(), ElementsAre("gone"));
}

// Whatever a hook does to its own object, its parent or its siblings, the others still get their hooks, and nothing is
// freed under a running hook.
TEST_F(ObjectTest, HooksMayDestroyMoveAndHideAnything) {
    const std::vector<std::string> hooks = {"create", "enable", "start", "frame", "late", "disable", "destroy"};
    const std::vector<std::function<void(Object&, Component&)>> acts = {
        [](Object& o, Component&) { o.Destroy(); },
        [](Object& o, Component&) { o.parent()->Destroy(); },
        [](Object& o, Component& c) { o.Remove(c); },
        [](Object& o, Component&) { o.parent()->DestroyChildren(); },
        [](Object& o, Component&) { o.SetActive(!o.activeSelf()); },
        [](Object& o, Component&) { o.parent()->SetActive(false); },
        [](Object& o, Component&) { o.SetParent(o.scene()->root()); },
        [](Object& o, Component&) { o.parent()->AddChild("late").Destroy(); },
    };
    for (const std::string& hook : hooks) {
        for (size_t act = 0; act < acts.size(); ++act) {
            SCOPED_TRACE(hook + " " + std::to_string(act));
            log.clear();
            {
                Scene own;
                Object& neighbour = own.root().AddChild("neighbour");
                auto parent = std::make_unique<Object>("parent");
                Object& object = parent->AddChild("object");
                Spy& spy = object.Add<Spy>(log, "a.");
                object.Add<Spy>(log, "b.");
                parent->AddChild("sibling").Add<Spy>(log, "c.");
                int budget = 1;  // once, or hiding and showing would never end
                spy.when = hook;
                spy.act = [&, act] {
                    if (budget-- > 0) acts[act](object, spy);
                };
                const Ref<Object> alive = own.root().AddChild(std::move(parent));
                own.Frame(0);
                own.Frame(0);
                if (alive) alive->SetActive(false);
                own.Frame(0);
                if (alive) alive->Destroy();
                own.Frame(0);
                EXPECT_FALSE(neighbour.IsDestroyed());
            }
            for (const char* id : {"a.", "b.", "c."}) {
                const auto count = [&](const std::string& what) {
                    return std::count(log.begin(), log.end(), id + what);
                };
                EXPECT_EQ(count("gone"), 1) << id;
                EXPECT_EQ(count("create"), count("destroy")) << id;
                EXPECT_EQ(count("enable"), count("disable")) << id;
                EXPECT_LE(count("start"), 1) << id;
            }
        }
    }
}

TEST_F(ObjectTest, PlacesRectanglesByAnchors) {
    Object& panel = scene.root().AddChild("panel");
    panel.SetSize({200, 100});
    panel.SetAnchoredPosition({50, 20});
    Object& corner = panel.AddChild("corner");
    corner.SetAnchors({1, 1}, {1, 1});
    corner.SetPivot({1, 1});
    corner.SetSize({40, 20});
    corner.SetAnchoredPosition({-10, -5});
    Near(corner.worldPosition(), {50 + 100 - 10, 20 + 50 - 5});
    Near(corner.rect().Min(), {-40, -20});

    Object& bar = panel.AddChild("bar");
    bar.SetAnchors({0, 0}, {1, 0});
    bar.SetSizeDelta({-20, 10});
    Near(bar.size(), {180, 10});
    Near(bar.worldPosition(), {50, -30});
    bar.Add<Spy>(log);
    Take();
    panel.SetSize({300, 200});
    EXPECT_THAT(Take(), ElementsAre("resize"));
    Near(bar.size(), {280, 10});
    Near(bar.worldPosition(), {50, -80});
    Near(corner.worldPosition(), {50 + 150 - 10, 20 + 100 - 5});

    panel.SetScale({2, -1});
    panel.SetRotation(90);
    Near(bar.worldPosition(), {50 - 100, 20});
    Near(bar.ToLocal(bar.ToWorld({3, 4})), {3, 4});
    bar.SetWorldPosition({7, 8});
    Near(bar.worldPosition(), {7, 8});
}

TEST_F(ObjectTest, MovesBetweenParents) {
    Object& a = scene.root().AddChild("a");
    a.SetLocalPosition({100, 0});
    a.SetScale(2);
    Object& b = scene.root().AddChild("b");
    b.SetRotation(90);
    b.SetLocalPosition({0, 50});
    Object& child = a.AddChild("child");
    child.SetLocalPosition({10, 10});
    child.SetScale({-1, 3});
    const Vec2 corner = child.ToWorld({5, 7});
    child.SetParent(b, true);
    Near(child.ToWorld({5, 7}), corner);
    EXPECT_NEAR(child.scale().x, -2, 0.001f);
    child.SetParent(a);
    Near(child.worldPosition(), Vec2{100, 0} + child.localPosition() * 2);

    b.SetParent(child);
    child.SetParent(b);  // would close a ring
    EXPECT_EQ(child.parent(), &a);

    for (const char* name : {"1", "2", "3", "4"}) a.AddChild(name);
    const auto names = [&] {
        std::string all;
        for (const auto& each : a.children()) all += each->name[0];
        return all;
    };
    a.FindPath("1")->MoveToFront();
    EXPECT_EQ(names(), "c2341");
    a.FindPath("4")->MoveToBack();
    a.FindPath("2")->SetSiblingIndex(3);
    EXPECT_EQ(names(), "4c321");
    EXPECT_EQ(a.FindPath("child/b"), &b);
    EXPECT_EQ(&PartOf(a, "child/b"), &b);
    EXPECT_THROW(PartOf(a, "child/d"), std::invalid_argument);
    EXPECT_EQ(scene.root().FindDeep("b"), &b);
    child.SetActive(false);
    EXPECT_EQ(scene.root().FindDeep("b", false), nullptr);
}

TEST_F(ObjectTest, InheritsOrderAndAlpha) {
    Object& a = scene.root().AddChild("a");
    Object& b = a.AddChild("b");
    EXPECT_EQ(b.worldOrder(), 0);
    a.SetOrder(20);
    a.SetAlpha(0.5f);
    b.SetAlpha(0.5f);
    EXPECT_EQ(b.worldOrder(), 20);
    EXPECT_FLOAT_EQ(b.worldAlpha(), 0.25f);
    b.SetOrder(-3);
    EXPECT_EQ(b.worldOrder(), -3);
    a.orderShift = 10;
    EXPECT_EQ(b.worldOrder(), 7);
}

}  // namespace
}  // namespace engine
