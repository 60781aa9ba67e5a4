/*
 * Checks how instances, sprites, texts and bundles are found, loaded and given back, and how long
 * a cache keeps its objects. Loading tests write tiny bundles into the test's folder, ask for them
 * and let frames pass until the callbacks have written to a log, which shows both the order of the
 * groups and the places that failed. ResLoadManager and Loader each keep account of what is
 * loaded, so both have to be told when a bundle is unloaded.
 */
#include <chrono>
#include <thread>

#include "engine/base/Clock.h"
#include "game/framework/assets/RM.h"
#include "game/framework/spare/AssetPaths.h"
#include "game/framework/spare/Cache.h"
#include "game/framework/spare/Loader.h"
#include "tests/framework/scene/Stage.h"

namespace duskvale {
namespace {

using engine::Object;
using engine::Ref;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// --- Instances

struct RMTest : Stage {
    std::shared_ptr<CodeBundle> bundle = AddBundle("prefabs");
    RMTest() {
        // Builds an instance in code, so the prefab needs no file.
        bundle->templates["card"] = [](Object& object) { object.Add<engine::Image>(); };
    }
};

TEST_F(RMTest, HandsOutTheLastInstanceThatCameBack) {
    EXPECT_EQ(RM::GetPrefab("gone"), nullptr);
    // Hands out only what has come back and makes nothing new, unlike GetPrefab.
    EXPECT_EQ(RM::GetByCache("card"), nullptr);
    Object* a = RM::GetPrefab("card");
    // Takes an instance through its component and never gives it back; the count at the end of
    // this test includes it.
    Object* b = RM::GetPrefab<engine::Image>("card")->object().parent() ? RM::GetPrefab("card") : nullptr;
    ASSERT_TRUE(a && b && a != b);
    EXPECT_FALSE(a->activeInScene());
    a->SetParent(Root());
    // Goes empty when the instance is given back, although the object lives on, so an earlier
    // holder cannot reach into its next use.
    const Ref<Object> held = *a;
    RM::BackToCache("card", *a);
    RM::BackToCache("card", *b);
    RM::BackToCache("card", *b);  // twice: must not get two owners
    EXPECT_FALSE(held);
    EXPECT_FALSE(a->activeInScene());
    // The last one returned comes first: b, then a, then nothing, so the repeated return of b left
    // no second entry.
    EXPECT_EQ(RM::GetPrefab("card"), b);
    EXPECT_EQ(RM::GetByCache("card"), a);
    EXPECT_EQ(RM::GetByCache("card"), nullptr);

    RM::BackToCache("card", *a);
    RM::BackToCache("card", *b);
    // Destroyed while it waits, so the next request must skip it and find a.
    b->Destroy();
    EXPECT_EQ(RM::GetByCache("card"), a);

    RM::CreateCache("card", 3);
    const Ref<Object> waiting = RM::GetByCache("card");
    RM::BackToCache("card", *waiting);
    RM::RemoveBundle("prefabs");
    EXPECT_EQ(RM::GetPrefab("card"), nullptr);
    Frames();
    // These are a and the instance taken through its component. The waiting ones went with the
    // bundle, and b was destroyed before.
    EXPECT_EQ(RM::cacheCon().children().size(), 2u);  // those that their takers still have
}

TEST_F(RMTest, FindsSpritesAndTextsByName) {
    const auto sprite = [] { return std::make_shared<engine::Sprite>(); };
    auto first = std::make_shared<CodeBundle>("first"), second = std::make_shared<CodeBundle>("second");
    first->sprites["a"] = sprite();
    second->sprites["a"] = sprite();
    second->sprites["b"] = sprite();
    RM::AddAtlas(first);
    RM::AddAtlas(second);
    // Both atlases have an "a", and the one added first wins.
    EXPECT_EQ(RM::GetSprite("a"), first->sprites["a"]);
    EXPECT_EQ(RM::GetSprite("b"), second->sprites["b"]);
    EXPECT_EQ(RM::GetSprite(""), nullptr);
    EXPECT_THAT(complaints, IsEmpty());
    EXPECT_EQ(RM::GetSprite("c"), nullptr);
    EXPECT_THAT(complaints, ElementsAre("c sprite null"));
    // With false the sprites can still be found; with true the search moves on to the second
    // atlas.
    RM::RemoveAtlas("first", false);
    EXPECT_EQ(RM::GetSprite("a"), first->sprites["a"]);
    RM::RemoveAtlas("first", true);
    EXPECT_EQ(RM::GetSprite("a"), second->sprites["a"]);

    // Texts are looked for in the bundle "configs", so one of the same name elsewhere is not
    // found.
    bundle->texts["zh_cn"] = "no";
    EXPECT_EQ(RM::GetText("zh_cn"), nullptr);
    AddBundle("configs")->texts["zh_cn"] = "yes";
    EXPECT_EQ(*RM::GetText("zh_cn"), "yes");
}

// --- Groups of bundles

struct ResLoadTest : Stage {
    std::vector<std::string> log;

    ResLoadTest() {
        // There is no folder for "x", which the tests use as the bundle that fails to load.
        for (const char* name : {"a", "b", "c"}) Write(std::string("bundles/") + name + "/index.json", "{}");
    }

    void Load(const std::string& key, const std::string& names) {
        std::vector<ResLoadManager::ResConfig> group;
        // Each letter stands for one bundle, so "bxc" asks for b, x and c.
        for (char name : names) group.push_back({std::string(1, name), {{std::string(1, name)}}});
        ResLoadManager::LoadGroup(group, [this, key](const ResLoadManager::BundleList& bundles) {
            std::string got = key + ":";
            // A failed bundle leaves a null in its place, so results match the request position by
            // position.
            for (const auto& bundle : bundles) got += bundle ? bundle->name() : "-";
            log.push_back(got);
        });
    }
    void Wait(size_t count) {
        // Gives up after 5000 rounds, so a load that never ends fails the test instead of hanging
        // it.
        for (int i = 0; i < 5000 && log.size() < count; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            Frames();
        }
    }
};

TEST_F(ResLoadTest, LoadsGroupsInTheirOrder) {
    EXPECT_TRUE(ResLoadManager::CheckList({}));
    Load("1", "ab");
    // Asked for while the first group is still loading, and shares b with it. The groups still
    // complete in the order of the requests.
    Load("2", "bxc");
    EXPECT_FALSE(ResLoadManager::CheckList({{"a", {}}}));
    EXPECT_THAT(log, IsEmpty());
    Wait(2);
    EXPECT_THAT(log, ElementsAre("1:ab", "2:b-c"));
    EXPECT_TRUE(RM::GetBundle("c"));
    EXPECT_TRUE(ResLoadManager::CheckList({{"a", {}}, {"c", {}}}));
    EXPECT_FALSE(ResLoadManager::CheckList({{"x", {}}})) << "a failure is no success";
    EXPECT_THAT(complaints, testing::Contains(HasSubstr("ab加载失败,name:x")));
    EXPECT_THROW(ResLoadManager::LoadGroup({}, {}), std::invalid_argument);

    // What is loaded needs no file any more, but still a frame.
    std::filesystem::remove_all(folder.path + "bundles");
    Load("3", "cab");
    // The callback does not run inside LoadGroup, even when everything is there already.
    EXPECT_EQ(log.size(), 2u);
    Frames(2);
    EXPECT_EQ(log.back(), "3:cab");
    // Makes the manager forget the bundle, so the next request goes to the files, which are gone
    // by now.
    ResLoadManager::Unloaded("a");
    Load("4", "a");
    Wait(4);
    EXPECT_EQ(log.back(), "4:-");
}

TEST_F(ResLoadTest, ALoaderKeepsItsOwnAccount) {
    const auto load = [this](const std::string& key, std::vector<Loader::ResConfig> cfgs) {
        // OnComplete is set only after LoadGroup has returned, so the load must not complete
        // within the call.
        Loader::LoadGroup(std::move(cfgs))->OnComplete = [this, key](const auto& group, const auto& bundles) {
            std::string got = key + ":";
            for (std::size_t i = 0; i < group.size(); ++i) got += bundles[i] ? group[i].path : "-";
            log.push_back(got);
        };
    };
    load("1", {{"a"}, {"x"}});
    load("2", {{"b"}, {"a"}});
    Wait(2);
    // The second group gets no bundle for "a", which the first one has loaded, although CheckList
    // counts it as loaded. After Unloaded it can be loaded again.
    EXPECT_THAT(log, ElementsAre("1:a-", "2:b-"));
    EXPECT_TRUE(Loader::CheckList({{"a"}, {"b"}}));
    EXPECT_FALSE(Loader::CheckList({{"x"}}));
    Loader::Unloaded("a");
    load("3", {{"a"}});
    Wait(3);
    EXPECT_EQ(log.back(), "3:a");
}

TEST_F(ResLoadTest, BundlesCanBeHadWithoutTheRegistry) {
    std::vector<float> progress;
    AssetsBundleUtil::LoadAssetBundlesAsync(
        {"a", "x", "b"},
        [this](const std::vector<AssetsBundleUtil::BundlePtr>& bundles) {
            for (const auto& bundle : bundles) log.push_back(bundle ? bundle->name() : "-");
        },
        [&progress](float part) { progress.push_back(part); });
    Wait(3);
    EXPECT_THAT(log, ElementsAre("a", "-", "b"));
    // Progress never falls, and it reaches 1 even though one of the bundles failed.
    EXPECT_TRUE(std::is_sorted(progress.begin(), progress.end()));
    EXPECT_EQ(progress.back(), 1);
    EXPECT_FALSE(RM::GetBundle("a"));
    EXPECT_TRUE(AssetsBundleUtil::LoadAssetBundle("c"));
}

// --- Objects that wait for some time

TEST(CacheTest, KeepsObjectsUntilTheyExpire) {
    Session::EndGame();
    engine::Clock::Hold(1'700'000'000'000);
    std::vector<int> destroyed;
    // The 10 is the lifetime in seconds, and the function is told of each object that the cache
    // drops.
    Cache<int> cache(false, 10, [&destroyed](const std::shared_ptr<int>& object) { destroyed.push_back(*object); });
    const auto pass = [](int seconds) {
        // Moves on second by second with an update each, so the cache sees time pass as in a
        // running game.
        for (; seconds > 0; --seconds) {
            engine::Clock::Advance(1000);
            FM::Update();
        }
    };
    cache.Add(std::make_shared<int>(1), "a");
    pass(8);
    const auto third = std::make_shared<int>(3);
    cache.Add(std::make_shared<int>(2), "a");
    cache.Add(third, "b");
    EXPECT_EQ(cache.GetCount("a"), 2);
    pass(8);
    // After 16 seconds object 1 is past its 10, while 2 and 3 were added at 8 and are only 8
    // seconds old.
    EXPECT_THAT(destroyed, ElementsAre(1));
    // Does not wait for the object's time to run out: it is dropped by the next second.
    cache.RemoveCache(third);
    pass(1);
    EXPECT_THAT(destroyed, ElementsAre(1, 3));
    // Get takes the object out, so the second call finds nothing.
    EXPECT_EQ(*cache.Get("a"), 2);
    EXPECT_FALSE(cache.Get("a"));
    // With true, the cache makes an object when it has none to give.
    EXPECT_TRUE(Cache<int>(true).Get("a"));
    Session::EndGame();
    engine::Clock::Reset();
}

}  // namespace
}  // namespace duskvale
