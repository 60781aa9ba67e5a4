#include <fcntl.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>

#include "game/framework/base/EM.h"
#include "game/net/LocalServer.h"
#include "game/net/pvp/PvpEvents.h"
#include "game/net/pvp/PvpManagement.h"
#include "game/net/pvp/SocketClient.h"
#include "game/rules/border/PvpLink.h"
#include "game/rules/match/PvpMessages.h"
#include "game/rules/modes/PvpMapData.h"
#include "game/ui/pvp/PvpWindow.h"
#include "tests/journeys/MatchPace.h"
#include "tests/journeys/RunPlayer.h"

// Live matches between two real programs with one server between them. Both play by finger.

extern char** environ;

using namespace duskvale;

namespace {

constexpr const char* partnerServer = "DUSKVALE_PARTNER_SERVER";
constexpr const char* partnerMatches = "DUSKVALE_PARTNER_MATCHES";

// Notes how the board stands at each end of a turn, as it is told to the server.
class Witness : public PvpLink {
  public:
    ~Witness() override { PvpLink::Use(nullptr); }
    // Each match has a relay of its own.
    void Watch() {
        if (&PvpLink::Now() == this || !BaseMapData::InMatch()) return;
        relay = &PvpLink::Now();
        PvpLink::Use(this);
    }
    void StarNewGame() override { relay->StarNewGame(); }
    void SendOperation(const PvpActionVo& action) override { relay->SendOperation(action); }
    void SendTurnEnd() override {
        const PvpMapData& run = *PvpMapData::Instance();
        boards[std::to_string(run.gameId) + "/" + std::to_string(run.lastAction)] = MatchDigest();
        relay->SendTurnEnd();
    }
    void SendGameOver() override { relay->SendGameOver(); }

    std::map<std::string, std::string> boards;

  private:
    PvpLink* relay = nullptr;
};

class MatchPlayer {
  public:
    MatchPlayer(Game& game, int seed) : game(game), finger(game, static_cast<std::uint32_t>(seed)) {
        game.Expect("回退");
        constexpr int quick = 3;
        matchFrameMs = quick;
        EM::Add<PvpMatchFound>(life, [this](const PvpMatchFound& found) { start = found.start; });
        EM::Add<PvpMatchOver>(life, [this](const PvpMatchOver& over) { result = over.result; });
        EM::Add<PvpMatchResumed>(life, [this] { resumed = true; });
        Arrive(game);
        PvpManagement::UpdateRoleId(1);
    }

    void Begin() {
        start.reset();
        result.reset();
        turns = 0;
        UIM::Switch<PvpWindow>();
        game.WaitUntil(PvpManagement::IsConnected, "the login");
        game.Wait(0.5);
        game.Tap("开始匹配");
        game.WaitUntil([this] { return start.has_value(); }, "an opponent", 600);
        game.WaitFor("handCardPanel");
    }
    bool IsMyTurn() const { return !result && TurnFlow::CanOperate() && SceneMap::ActionCount() == 0; }
    // False when the match has ended.
    bool WaitForTurn(double atMost = 1200) {
        game.WaitUntil(
            [this] {
                witness.Watch();
                return result || IsMyTurn();
            },
            "the turn", atMost);
        return !result;
    }
    // False when a choice is to be left open and the board asks for one.
    bool Act(bool chooses = true) {
        // Careful players live long.
        constexpr int careful = 12;
        auto action = ++turns < careful ? mind.Choose() : Reckless();
        if (!chooses) action = WayTo(fireball).value_or(*action);
        const int before = PvpMapData::Instance()->lastAction;
        if (action->kind == PlayerAction::Kind::HandCard)
            finger.PlayHandCard(static_cast<std::size_t>(action->card.place));
        else
            finger.Drag(action->dir);
        for (int i = 0; i < 300 && !result && PvpMapData::Instance()->lastAction == before; ++i) {
            if (SceneMap::IsOpenSelectCard() && !chooses) return false;
            if (SceneMap::IsOpenSelectCard()) Choose();
            game.Wait(1.0 / 60);
        }
        return true;
    }
    // Until the board asks him for targets.
    bool PlayUntilAsked() {
        while (WaitForTurn())
            if (!Act(false)) return true;
        return false;
    }
    // The connection breaks; the game finds out and comes back.
    void LoseLink() {
        const auto lost = SocketClient::Instance->OnClose;
        SocketClient::Instance->Close();
        lost();
        resumed = false;
        game.WaitUntil([this] { return resumed; }, "the match to be back", 60);
    }
    void Play() {
        while (WaitForTurn()) Act();
        game.WaitUntil([] { return BaseMapData::Instance->IsOver(); }, "the end");
        EXPECT_EQ(BaseMapData::Instance->gameStatus == GameStatus::Suc, result->win);
    }
    void Choose() {
        // The opponent may be a target too.
        std::vector<ViewPtr> views = Board().GetCards();
        for (const ViewPtr& view : Board().RoleViews())
            if (view->c != RoleCard::Me) views.push_back(view);
        for (const ViewPtr& view : views)
            if (SceneMap::IsOpenSelectCard()) game.TapAt(BoardPicture::Of(view)->WorldPos());
        game.Wait(0.5);
    }

    Witness witness;
    std::optional<UserPvpGameResult> result;
    std::optional<GameStartResult> start;
    static constexpr int fireball = 69;

  private:
    static std::optional<PlayerAction> WayTo(int card) {
        for (MoveDir dir : {MoveDir::Up, MoveDir::Right, MoveDir::Down, MoveDir::Left}) {
            const CardPtr target = BaseMapData::Instance->CheckMove(*RoleCard::Me, dir);
            if (target && !target->IsMonster() && target->Id() == card) return PlayerAction::Move(*RoleCard::Me, dir);
        }
        return std::nullopt;
    }
    // Into the strongest monster.
    static std::optional<PlayerAction> Reckless() {
        std::optional<PlayerAction> best;
        int most = -1;
        for (MoveDir dir : {MoveDir::Up, MoveDir::Right, MoveDir::Down, MoveDir::Left}) {
            const CardPtr target = BaseMapData::Instance->CheckMove(*RoleCard::Me, dir);
            const int hurt = target ? (target->IsMonster() ? target->GetFinalVal() : 0) : -1;
            if (hurt > most) best = PlayerAction::Move(*RoleCard::Me, dir);
            most = std::max(most, hurt);
        }
        return best;
    }

    Game& game;
    RunPlayer finger;
    ComputerPlayer mind{3};
    int turns = 0;
    bool resumed = false;
    Lifetime life;
};

// The other program. It plays as many matches as it is told and leaves what it has seen in a file.
class Partner {
  public:
    Partner(const std::string& server, int matches) : folder("journey-saves/partner") {
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
        setenv(partnerServer, server.c_str(), 1);
        setenv(partnerMatches, std::to_string(matches).c_str(), 1);
        std::string words[] = {"/proc/self/exe", "--gtest_filter=MatchPartner.*", "--gtest_also_run_disabled_tests"};
        char* arguments[] = {words[0].data(), words[1].data(), words[2].data(), nullptr};
        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        posix_spawn_file_actions_addopen(&actions, 1, (folder + "/output").c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0644);
        posix_spawn_file_actions_adddup2(&actions, 1, 2);
        posix_spawn(&process, words[0].c_str(), &actions, nullptr, arguments, environ);
        posix_spawn_file_actions_destroy(&actions);
    }
    ~Partner() {
        if (process) kill(process, SIGKILL), waitpid(process, nullptr, 0);
    }
    std::map<std::string, std::string> Finish() {
        int status = 0;
        waitpid(std::exchange(process, 0), &status, 0);
        EXPECT_EQ(status, 0) << "see " << folder << "/output";
        std::map<std::string, std::string> boards;
        std::ifstream file(folder + "/boards");
        for (std::string key, board; std::getline(file, key) && std::getline(file, board);) boards[key] = board;
        return boards;
    }

  private:
    std::string folder;
    pid_t process = 0;
};

int CompareBoards(const std::map<std::string, std::string>& mine, const std::map<std::string, std::string>& theirs) {
    int compared = 0;
    for (const auto& [when, board] : mine) {
        const auto found = theirs.find(when);
        if (found == theirs.end()) continue;
        EXPECT_EQ(found->second, board) << "match/action " << when;
        ++compared;
    }
    return compared;
}

}  // namespace

// Only for Partner.
TEST(MatchPartner, DISABLED_Plays) {
    Game game("journey-saves/partner", std::getenv(partnerServer));
    MatchPlayer player(game, 2);
    for (int match = std::atoi(std::getenv(partnerMatches)); match > 0; --match) {
        player.Begin();
        player.Play();
        game.Wait(1);
    }
    std::ofstream file("journey-saves/partner/boards");
    for (const auto& [when, board] : player.witness.boards) file << when << '\n' << board << '\n';
}

// MATCHES=20 plays that many.
TEST(Match, TwoProgramsPlayToTheEndAndSeeTheSame) {
    const char* wanted = std::getenv("MATCHES");
    const int matches = wanted ? std::atoi(wanted) : 1;
    Game game;
    Partner partner(game.ServerAddress(), matches);
    MatchPlayer player(game, 1);
    int won = 0;
    for (int match = 0; match < matches; ++match) {
        player.Begin();
        player.Play();
        won += player.result->win;
        if (match == 0) game.Picture("match-over");
        game.Wait(1);
    }
    const int compared = CompareBoards(player.witness.boards, partner.Finish());
    EXPECT_GT(compared, matches * 3);
    std::cout << matches << " matches, " << won << " won, " << compared << " ends of turns compared\n";
}

// Every board has fireballs, which ask for their targets.
TEST(Match, GoesOnAfterLostLinksAndATurnThatRanOut) {
    const std::string folder = "journey-saves/Match.Links/";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    engine::Json tables = engine::Json::parse(std::ifstream("content/config.json"));
    for (engine::Json& board : tables["mapCardCfg"]) {
        if (board["id"] != 90001) continue;
        board["randomPlans"].push_back(
            {{"dataType", 1}, {"dataId", MatchPlayer::fireball}, {"dataLv", 0}, {"max", 4}, {"score", 30}});
    }
    std::ofstream(folder + "config.json") << tables;
    // One turn is left to run out.
    engine::Json rules = engine::Json::parse(std::ifstream("content/server.json"));
    rules["matches"]["turnSeconds"] = 8;
    std::ofstream(folder + "server.json") << rules;
    LocalServer server({"./duskvale-server", folder + "players.db", folder + "config.json", folder + "server.json",
                        folder + "server.log"});
    Game game(folder, server.Address());
    Partner partner(server.Address(), 1);
    MatchPlayer player(game, 1);
    player.Begin();

    ASSERT_TRUE(player.WaitForTurn());
    player.LoseLink();
    ASSERT_TRUE(player.WaitForTurn()) << "his own turn goes on";
    player.Act();
    player.LoseLink();
    ASSERT_TRUE(player.WaitForTurn()) << "the other one has had his turn";
    game.Picture("match-caught-up");
    ASSERT_TRUE(player.PlayUntilAsked());
    game.Picture("match-choice");
    player.LoseLink();
    EXPECT_FALSE(SceneMap::IsOpenSelectCard());
    ASSERT_TRUE(player.PlayUntilAsked());
    const int health = RoleCard::Me->nowHp;
    game.WaitUntil([] { return !SceneMap::IsOpenSelectCard(); }, "the clock", 1200);
    ASSERT_TRUE(player.WaitForTurn());
    EXPECT_LT(RoleCard::Me->nowHp, health);
    player.Play();
    EXPECT_GT(CompareBoards(player.witness.boards, partner.Finish()), 3);
}
