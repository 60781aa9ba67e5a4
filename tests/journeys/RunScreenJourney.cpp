#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/draw/DrawList.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Scene.h"
#include "game/data/config/CardTables.h"
#include "game/data/config/JiYiCfgManager.h"
#include "game/data/ids/CardIds.h"
#include "game/data/stores/UserJiYiPartData.h"
#include "game/rules/border/Board.h"
#include "game/rules/items/BaseFood.h"
#include "game/rules/run/Sight.h"
#include "game/rules/tags/TagIds.h"
#include "game/ui/run/ListCard.h"
#include "tests/journeys/Memory.h"
#include "tests/journeys/RunPlayer.h"
#include "tests/rules/StateText.h"

TEST(RunScreen, IsWholeOnEveryScreen) {
    const struct {
        const char* name;
        int width, height;
    } screens[] = {{"run", 750, 1334},
                   {"run-320", 320, 570},
                   {"run-1080", 1080, 1920},
                   {"run-4to3", 750, 1000},
                   {"run-21to9", 750, 1750}};
    for (const auto& screen : screens) {
        Game game(screen.width, screen.height);
        Arrive(game);
        RunPlayer player(game);
        player.StartAgain(5, 2);
        player.TakeCards({17, 42, 37, 7, 4});
        game.Wait(1);
        EXPECT_EQ(game.Count("SceneCardView") + game.Count("SceneRoleCardView"), 21);
        EXPECT_EQ(game.Read("hcText"), "5/5");
        EXPECT_TRUE(game.Shows("20 / 20"));
        game.Picture(screen.name);
    }
}

// How often the screen's area is coloured in a frame.
static float Fill(Game& game) {
    engine::DrawList list;
    list.canvas = game.engine().canvas();
    list.Collect(game.engine().scene().root());
    return list.Fill();
}

TEST(RunScreen, IsLight) {
    Game game;
    Arrive(game);
    EXPECT_LE(Fill(game), 3) << "in the lobby";
    RunPlayer player(game);
    player.StartAgain(5, 2);
    player.TakeCards({17, 42, 37, 7, 4});
    constexpr int boar = 25;
    RunPlayer::PutNext(duskvale::CardFactory::CreateMonster(boar));  // bosses shine
    ASSERT_TRUE(player.WaitForTurn());
    game.Wait(12);  // until every particle system has been full once
    engine::Engine& engine = game.engine();
    for (int i = 0; i < 30; ++i) engine.Frame(1 / 60.0);  // the first pictures also prepare the shaders
    EXPECT_LE(engine.renderer()->lastFrame.drawCalls, 40);
    EXPECT_LE(Fill(game), 3);
    EXPECT_FALSE(engine.renderer()->lastFrame.isCopied);
    // The driver may still prepare a shader for something that only now comes into view.
    std::int64_t taken = 1;
    for (int tries = 0; taken > 0 && tries < 3; ++tries) {
        const std::int64_t before = Memory::Taken();
        for (int i = 0; i < 60; ++i) engine.Frame(1 / 60.0);
        taken = Memory::Taken() - before;
    }
    EXPECT_EQ(taken, 0) << "allocations in 60 steady frames";
}

TEST(RunScreen, DarkCreaturesLeaveOnlyACircleOfLight) {
    using namespace duskvale;
    Game game;
    Arrive(game);
    RunPlayer player(game);
    player.StartAgain(5, 2);
    ASSERT_TRUE(player.WaitForTurn());
    EXPECT_FALSE(Sight::Of(*RoleCard::Me));
    int dark = 0;
    for (const auto& [id, monster] : CardTables::AllMonsters())
        if (monster.groupId == 6 && dark == 0) dark = id;
    const CardPtr creature = CardFactory::CreateMonster(dark);
    BaseMapData& run = RunPlayer::Run();
    run.ReplaceCard(run.GetMonsters().front(), creature);
    Board().Refresh(0, true);
    game.Wait(1.5);
    EXPECT_EQ(Sight::Of(*RoleCard::Me), 0) << "without a torch";
    const engine::Object* light = game.engine().scene().root().FindDeep("darknessBox");
    ASSERT_TRUE(light && light->activeInScene());
    const engine::Vec2 role = BoardPicture::Of(Board().GetRoleCardView(RoleCard::Me))->WorldPos();
    EXPECT_NEAR(light->worldPosition().x, role.x, 1);
    EXPECT_NEAR(light->worldPosition().y, role.y, 1);

    game.Picture("darkness");
    game.TapAt(BoardPicture::Of(Board().GetCellView(creature->Pos()))->WorldPos());
    game.WaitFor("太黑了，我什么都看不见");

    run.RemoveCard(creature);
    Board().Refresh(0, true);
    game.Wait(1.5);
    EXPECT_FALSE(Sight::Of(*RoleCard::Me));
}

TEST(RunScreen, AButtonTakesAStepBack) {
    using namespace duskvale;
    Game game;
    game.Expect("回退1步");
    Arrive(game);
    RunPlayer player(game);
    player.StartAgain(5, 2);
    game.Tap("recoverBtn");
    game.WaitFor("还没有可以撤回的步骤");
    player.TakeCards({17, 42});
    const MoveDir way = RunPlayer::PutNext(CardFactory::CreateMonster(1, 3));
    game.Wait(0.5);
    const std::string before = StateText();
    const std::string health = game.Read("hpText");
    const engine::Vec2 held = player.HandPlace(0);
    player.Drag(way);
    ASSERT_TRUE(player.WaitForTurn());
    ASSERT_NE(StateText(), before);
    game.Picture("undo-after-step");

    // The regret may come while the step still shows.
    auto busy = Board().HoldMovie();
    game.Tap("recoverBtn");
    game.Wait(0.5);
    busy.Release();
    game.WaitUntil([&] { return StateText() == before; }, "the step to be taken back");
    EXPECT_LT((player.HandPlace(0) - held).Length(), 1) << "the hand was not dealt anew";
    ASSERT_TRUE(player.WaitForTurn());
    game.Picture("undo");
    EXPECT_EQ(StateText(), before);
    EXPECT_EQ(game.Read("hpText"), health);
    for (const CardPtr& card : RunPlayer::Run().GetBaseData())
        EXPECT_EQ(Board().GetCardView(card)->c, card) << card->GetName();
    game.Tap("recoverBtn");
    game.WaitFor("本关的撤回机会已经用完");
    game.Picture("undo-used");
}

TEST(RunScreen, AStepIsNotTakenBackWhileItsTargetIsChosen) {
    using namespace duskvale;
    constexpr int fireball = 69;
    Game game;
    game.Expect("回退1步");
    Arrive(game);
    RunPlayer player(game);
    player.StartAgain(5, 2);
    player.StepOnto(CardFactory::CreateCard(17));
    ASSERT_TRUE(player.WaitForTurn());
    player.TakeCards({fireball});
    const std::string before = StateText();
    player.PlayHandCard(0);
    game.WaitUntil(SceneMap::IsOpenSelectCard, "the choice");
    game.Tap("recoverBtn");
    game.WaitFor("先选好目标，再撤回");
    game.Wait(0.5);
    game.Picture("undo-choice");
    ASSERT_TRUE(player.WaitForTurn());
    game.Wait(0.5);
    EXPECT_NE(StateText(), before) << "the fireball has flown";
    game.Tap("recoverBtn");
    game.WaitUntil([&] { return StateText() == before; }, "the step to be taken back");
}

TEST(RunScreen, TheSpiderQueenGivesACrystalWhileSheTalks) {
    using namespace duskvale;
    Game game;
    Arrive(game);
    RunPlayer player(game);
    player.StartAgain(1, 5);
    player.GoToBoss();
    game.WaitFor("GuidePanel");
    game.Wait(0.5);
    game.Picture("run-queen-talks");
    ASSERT_TRUE(player.WaitForTurn());
    game.Wait(1);
    game.Picture("run-queen-crystal");
    EXPECT_EQ(RoleCard::Me->Crystals().size(), 1u);
}

TEST(RunScreen, TheApeKingShowsHisPeople) {
    using namespace duskvale;
    Game game;
    Arrive(game);
    RunPlayer player(game);
    player.StartAgain(1, 1, 60, 2);
    player.GoToBoss();
    for (int lines = 0; lines < 2; ++lines) {
        game.WaitFor("GuidePanel");
        game.Wait(0.5);
        game.TapAt({0, -600});
    }
    game.WaitFor("守护墩墩王，吼～吼～吼～");
    game.Wait(0.5);
    game.Picture("run-king-talks");
    EXPECT_TRUE(player.WaitForTurn());
}

TEST(RunScreen, FragmentsLieOnTheBoardOrBesideIt) {
    using namespace duskvale;
    Game game;
    Arrive(game);
    RunPlayer player(game);
    for (const bool onBoard : {false, true}) {
        player.StartAgain(5);
        LevelMapData::Instance()->JumpLevel(onBoard ? 2 : 1);
        ASSERT_TRUE(player.WaitForTurn());
        BaseMapData& run = RunPlayer::Run();
        auto& fragment = const_cast<JiYiPartCfg&>(*JiYiCfgManager::GetPart(run.chapterId, run.nodeNo, run.mapLevel));
        const std::optional<int> grid = fragment.grid;
        const Cell cell{*grid / BaseMapData::ColCount, *grid % BaseMapData::ColCount};
        if (onBoard) {
            const CardPtr card = run.GetBaseData(cell);
            ASSERT_FALSE(card->IsRole());
            run.RemoveCard(card);
        } else {
            // As a table might have it.
            fragment.grid.reset();
        }
        Board().Refresh(0, true);
        RoleCard::Me->AddTag(TagIds::BiHu, 9, true, {6});
        game.Wait(1);
        game.Picture(onBoard ? "run-fragment" : "run-fragment-beside");
        game.TapAt(game.Find("partUI").worldPosition());
        game.WaitFor("获得" + fragment.Name());
        game.WaitUntil([&] { return UserJiYiPartData::CheckState(fragment.id); }, "the fragment is the player's");
        game.WaitUntilGone("partUI");
        fragment.grid = grid;
        RunFlow::LeaveWithoutResult();
        game.WaitFor("lobby");
    }
}

TEST(RunScreen, FoodIsRoastedInTheHand) {
    using namespace duskvale;
    Game game;
    Arrive(game);
    RunPlayer player(game);
    player.StartAgain(5);
    int food = 0;
    for (const auto& [id, card] : CardTables::AllCards())
        if (const auto made = std::dynamic_pointer_cast<BaseFood>(CardManager::CreateCard(id, 1)))
            if (made->CanRoast() && food == 0) food = id;
    player.TakeCards({food, 7});
    const engine::Image& figure = *game.Find("handCardView").FindDeep("picUI")->Get<engine::Image>();
    const engine::SpritePtr raw = figure.sprite;
    std::static_pointer_cast<BaseFood>(RoleCard::Me->handCards.front())->Roast(RoleCard::Me);
    game.Wait(0.5);
    game.Picture("run-roast");
    EXPECT_NE(figure.sprite, raw);
    EXPECT_NE(figure.material, nullptr) << "the raw one burns away";
    game.Wait(1.5);
    EXPECT_EQ(figure.material, nullptr);
}

TEST(RunScreen, NotesOfNewTagsWaitWhileDetailsAreRead) {
    using namespace duskvale;
    constexpr const char* note = "新词缀:庇护";
    Game game;
    Arrive(game);
    RunPlayer player(game);
    player.StartAgain(5);
    RoleCard::Me->AddTag(TagIds::BiHu, 9, true, {6});
    game.WaitFor(note);
    game.TapAt(RunPlayer::RolePlace());
    game.Wait(8);
    game.Picture("run-new-tag-details");
    EXPECT_FALSE(game.Shows(note));
    game.TapAt({0, -640});
    game.WaitFor(note);
    game.WaitUntilGone(note);
}

TEST(RunScreen, CardsTellTheirLevelInTheHandAndFromNear) {
    using namespace duskvale;
    constexpr int sword = 7;
    Game game;
    Arrive(game);
    RunPlayer player(game);
    player.StartAgain(5);
    const auto hold = [&](int level) {
        Board().AddHandCard(RoleCard::Me, CardFactory::CreateCard(sword, level), Spot::Middle());
        game.Wait(0.7);
    };
    hold(3);
    EXPECT_EQ(game.Read("lvBadge"), "Lv3");
    hold(CardTables::GetCard(sword).maxLv);
    EXPECT_EQ(game.Count("满级"), 1);
    const CardPtr lying = CardFactory::CreateCard(sword, 4);
    player.PutNext(lying);
    game.Wait(0.7);
    game.TapAt(RunPlayer::PlaceOf(lying->Pos()));
    game.Wait(0.7);
    EXPECT_THAT(game.Read("CardDescribeWindow"), testing::HasSubstr("Lv4"));
}

TEST(RunScreen, AMimicIsItselfInLists) {
    using namespace duskvale;
    Game game;
    Arrive(game);
    RunPlayer player(game);
    player.StartAgain(5);
    const NormalCardPtr mimic = CardFactory::CreateCard(CardIds::WuXuPai);
    ASSERT_NE(mimic->RealEffectCard(), mimic);
    ListCard* shown = ListCard::Create(mimic, UIM::Layer(1));
    shown->Show(CardDisplayType::None);
    game.Wait(0.5);
    EXPECT_EQ(game.Read("cardView"), "无序牌");
    EXPECT_EQ(shown->card(), mimic);
    shown->Back();
}

TEST(RunScreen, ACardGlittersWhereItCanBePlayed) {
    using namespace duskvale;
    Game game;
    Arrive(game);
    RunPlayer player(game);
    player.StartAgain(5);
    player.TakeCards({17});
    const engine::Vec2 home = RunPlayer::HandPlace(0);
    engine::Input& input = game.engine().input();
    input.Post({engine::Input::Kind::Down, game.ToScreen(home)});
    game.Wait(0.5);
    EXPECT_FALSE(game.Shows("particleGlitter"));
    input.Post({engine::Input::Kind::Move, game.ToScreen({0, 0})});
    game.Wait(0.5);
    EXPECT_TRUE(game.Shows("particleGlitter"));
    game.Picture("run-held-card");
    input.Post({engine::Input::Kind::Up, game.ToScreen({0, 0})});
    game.WaitUntilGone("particleGlitter");
}
