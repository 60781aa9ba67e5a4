/*
 * Plays whole matches between two simulated devices and checks that both see the same board. No
 * socket is used: a Wire holds each message back until its time on the engine's clock, which
 * PlayOne moves on by 50 ms per frame. A Device talks to Matches through one wire and hears
 * through the other. It plays its own actions at once, corrects its list when the server's order
 * arrives and reports the digest of its board. The fixture watches the log for a digest that
 * differs. Seeds come from round and player, so a failed match can be repeated.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <deque>
#include <random>

#include "game/protocol/Codes.h"
#include "game/protocol/link/Frames.h"
#include "server/matches/Matches.h"
#include "tests/rules/MatchPlayer.h"

namespace duskvale::server {
namespace {

namespace Asked = Constants::SocketSendEvent;
namespace Told = Constants::SocketReceiveEvent;

// Both ends are included: 20 to 600 is 20 plus a remainder from 0 to 580. most must not be less
// than least. It uses the generator's own numbers, which the standard fixes, so a seed gives the
// same match with each library.
int Pick(std::mt19937& luck, int least, int most) {
    return least + static_cast<int>(luck() % static_cast<unsigned>(most - least + 1));
}

// One way of a connection: everything comes late and in order, or, when the connection breaks, not at all.
class Wire {
  public:
    Wire(std::mt19937& luck, std::function<void(const Frame&)> deliver) : luck(luck), deliver(std::move(deliver)) {}

    void Send(int type, const std::string& text) {
        // No message overtakes an earlier one. One sent at 1000 with a delay of 500 is due at
        // 1500; one sent at 1100 with a delay of 50 would be due at 1150 and is moved to 1500 as
        // well, behind the first.
        last = std::max(last, engine::Clock::UnixMs() + Pick(luck, 20, 600));
        coming.emplace_back(last, Frame{static_cast<std::int16_t>(type), text});
    }
    void Cut() { coming.clear(); }
    void Deliver() {
        while (!coming.empty() && coming.front().first <= engine::Clock::UnixMs()) {
            // Taken out of the queue before deliver runs, so a callback may send or cut on this
            // wire without disturbing the loop.
            const Frame frame = std::move(coming.front().second);
            coming.pop_front();
            deliver(frame);
        }
    }

  private:
    std::mt19937& luck;
    std::function<void(const Frame&)> deliver;
    std::deque<std::pair<std::int64_t, Frame>> coming;
    std::int64_t last = 0;
};

// A player's device. It plays at once what he does, whatever becomes of it on the way.
class Device {
  public:
    // Both wires keep callbacks with this, so a Device must not be moved; the fixture holds it by
    // unique_ptr. Seed 3 and player 7 give the number 307, so the two devices of a match draw
    // different luck.
    Device(int player, int seed, bool lies, Matches& matches)
        : player(player),
          lies(lies),
          luck(static_cast<unsigned>(seed * 100 + player)),
          mind(static_cast<std::uint32_t>(seed), 8),
          matches(matches),
          up(luck, [this](const Frame& frame) { this->matches.Said(this->player, frame); }),
          down(luck, [this](const Frame& frame) { Hear(frame); }) {
        up.Send(Asked::Match, R"({"roleId": 1, "cardSet": 1})");
    }

    // The result is what the server believes. While the loss is unnoticed it is true although the
    // text is gone.
    bool Receive(int type, const std::string& text) {
        if (isConnected) down.Send(type, text);
        // The server notices a lost connection only later.
        return isConnected || !isNoticed;
    }
    void Live() {
        const std::int64_t now = engine::Clock::UnixMs();
        if (!isConnected && now >= backAt) Return();
        // One chance in 400 for each frame of 50 ms, so a connection breaks about every 20 seconds
        // of play.
        if (isConnected && isPlaying && Pick(luck, 1, 400) == 1) Break();
        up.Deliver();
        down.Deliver();
        if (isPlaying && !result && now >= actsAt) Act();
    }

    std::optional<UserPvpGameResult> result;
    int reconnects = 0;
    int compared = 0;
    int lied = 0;
    int upgraded = 0;  // cards that he has played

  private:
    template <class Record>
    static Record Read(const std::string& text) {
        return engine::FromJson<Record>(engine::Json::parse(text));
    }
    void Say(const PvpActionVo& action) {
        if (isConnected) up.Send(Asked::Action, engine::ToJson(action).dump());
    }
    Referee::State State() const { return Referee::Play(start, player, actions); }

    void Break() {
        // What is under way in both directions is lost. In half the cases Matches hears of it at
        // once, otherwise only when the player returns.
        up.Cut();
        down.Cut();
        isConnected = false;
        isNoticed = Pick(luck, 0, 1) == 1;
        if (isNoticed) matches.Left(player, true);
        backAt = engine::Clock::UnixMs() + Pick(luck, 500, 20000);
    }
    void Return() {
        // Matches has to hear that he left before it hears that he is back, as when a new
        // connection takes the place of an old one.
        if (!isNoticed) matches.Left(player, true);
        // Set before Arrived, which may send the history at once; Receive would drop it for a
        // device that is not connected.
        isConnected = isNoticed = true;
        ++reconnects;
        matches.Arrived(player);
    }

    void Hear(const Frame& frame) {
        if (frame.type == Told::GameStart) {
            start = Read<GameStartResult>(frame.text);
            actions.clear();
            isPlaying = true;
        } else if (frame.type == Told::GameHistory) {
            const auto match = Read<PvpNetReconnectVo>(frame.text);
            start = match.startResult;
            // The server's list replaces the whole of his own, so actions he played while he was
            // cut off disappear here unless the server knows them.
            actions = match.actions;
            isPlaying = true;
        } else if (frame.type == Told::Action) {
            Take(Read<PvpActionVo>(frame.text));
        } else if (frame.type == Told::GameOver) {
            result = Read<UserPvpGameResult>(frame.text);
        }
        actsAt = engine::Clock::UnixMs() + Pick(luck, 300, 3000);
    }
    void Take(const PvpActionVo& action) {
        // Numbers begin at 1, so action 5 belongs in place 4. A number of 0 would wrap to a huge
        // place and fail the check below.
        const auto place = static_cast<std::size_t>(action.ser - 1);
        ASSERT_LE(place, actions.size()) << "an action is missing";
        // An echo is his own action coming back. It is overwritten with the server's form, and
        // what he has played since stays behind it.
        const bool isEcho = place < actions.size() && actions[place].actionPlayer == action.actionPlayer &&
                            actions[place].type == action.type;
        // Somebody else's action has taken this place, so his own from here on never counted. If
        // he has played a fifth action and the server's fifth is the opponent's, the list is cut
        // to four and the server's is appended.
        if (!isEcho) actions.resize(place);
        if (isEcho) {
            actions[place] = action;
        } else {
            actions.push_back(action);
        }
        // How the board stands after what the server has confirmed. Another board would be logged as a warning.
        PvpActionVo end;
        end.type = PvpActionType::Turn_End;
        end.after = action.ser;
        // Only the first ser actions are played. Later ones of his own are not confirmed, and with
        // them the digest would describe a board that the server does not have yet.
        end.digest = Referee::Play(start, player, {actions.begin(), actions.begin() + action.ser}).digest;
        Say(end);
        ++compared;
    }
    void Act() {
        // Set before the early returns, so that a player who is not next or has nothing to play
        // asks again later and not in each frame.
        actsAt = engine::Clock::UnixMs() + Pick(luck, 300, 3000);
        if (State().nextPlayer != player) return;
        // Now and then he dreams until his turn is over.
        if (Pick(luck, 1, 30) == 1) actsAt += 40000;
        std::optional<PvpActionVo> action = mind.Act(start, player, actions);
        if (!action) return;
        action->ser = static_cast<int>(actions.size()) + 1;
        // Counted before the lie, which may raise the level of a card that was never upgraded.
        upgraded += action->cardLv > 1;
        if (lies && !action->choices.empty()) Lie(*action);
        Say(*action);
        // His own list takes the action before the server has agreed, with the lie in it. The echo
        // puts the server's form in its place.
        actions.push_back(*action);
    }
    void Lie(PvpActionVo& action) {
        constexpr int places = 16;
        enum { Missing, TooFew, Doubled, Foreign, Upgraded };
        // Picks one lie for the whole action. The range goes from the first to the last name
        // above, so a new kind belongs between them.
        const int lie = Pick(luck, Missing, Upgraded);
        if (lie == Upgraded) ++action.cardLv;
        for (std::vector<int>& choice : action.choices) {
            if (lie == TooFew && !choice.empty()) choice.pop_back();
            if (lie == Doubled && !choice.empty()) choice.assign(choice.size() + 1, choice.front());
            // Places from -1 to 16, so both ends can lie outside the sixteen that count from 0.
            for (int& place : choice)
                if (lie == Foreign) place = Pick(luck, -1, places);
        }
        if (lie == Missing) action.choices.clear();
        // These tell it too.
        action.target.resize(action.type == PvpActionType::Player_Use_Card ? 0 : 1);
        ++lied;
    }

    const int player;
    const bool lies;
    // Stands before the wires, which keep a reference to it and draw their delays from it. The
    // order of all draws is thus part of what a seed stands for.
    std::mt19937 luck;
    MatchPlayer mind;
    Matches& matches;
    Wire up, down;
    GameStartResult start;
    std::vector<PvpActionVo> actions;
    bool isPlaying = false, isConnected = true, isNoticed = true;
    std::int64_t backAt = 0, actsAt = 0;
};

// Two players whose connections are slow, break and come back. MATCHES sets how many are played.
class MatchSimulationTest : public testing::Test {
  protected:
    MatchSimulationTest() {
        // The test knows a differing board by these words in the log; if the message is worded
        // otherwise, the differences go unseen.
        engine::Log::SetReceiver([&](engine::LogKind, const std::string& text, const std::string&) {
            if (text.find("another one") != std::string::npos) differences.push_back(text);
        });
    }

    void Play(int usualCount, bool isSecondLying) {
        const char* wanted = std::getenv("MATCHES");
        // std::atoi gives 0 for text that is no number. Then no match is played and the lower
        // bounds below fail.
        count = wanted ? std::atoi(wanted) : usualCount;
        // An ASSERT in PlayOne leaves only that function, so the loop has to ask for the failure
        // itself.
        for (; round < count && !HasFatalFailure(); ++round) PlayOne(isSecondLying);
        if (HasFatalFailure()) return;
        std::printf(
            "%d matches: %d boards compared, %d connections lost, %d rounds, %d upgraded cards played, %d lies\n",
            count, compared, reconnects, rounds, upgraded, lied);
        // Lower bounds that show the matches were hard enough: 15 matches need more than 300
        // boards compared, more than 15 returns and more than 3 upgraded cards.
        EXPECT_GT(compared, 20 * count);
        EXPECT_GT(reconnects, count);
        EXPECT_GT(upgraded, count / 5);
    }

    int count = 0, lied = 0;
    // The deck of both. Without it each match has others.
    std::vector<int> cards;

  private:
    void PlayOne(bool isSecondLying) {
        devices.clear();
        // Round 0 has players 1 and 2, round 3 has 7 and 8. Numbers are not used again, so Matches
        // cannot take a player for one of an earlier round.
        const int ann = 2 * round + 1, bob = ann + 1;
        for (const int player : {ann, bob})
            devices[player] = std::make_unique<Device>(player, round, isSecondLying && player == bob, matches);
        const auto isOver = [&] { return devices[ann]->result && devices[bob]->result; };
        // 40 minutes of game time in frames of 50 ms make 48000 frames, after which a match that
        // has not ended fails.
        constexpr int frame = 50, mostFrames = 40 * 60 * 1000 / frame;
        for (int i = 0; i < mostFrames && !isOver(); ++i) {
            engine::Clock::Advance(frame);
            // Every fifth frame, so Matches looks at the clock each 250 ms.
            if (i % 5 == 0) matches.Tick();
            for (const auto& [player, device] : devices) device->Live();
        }
        ASSERT_TRUE(isOver()) << "match " << round;
        ASSERT_NE(devices[ann]->result->win, devices[bob]->result->win) << "match " << round;
        // Matches must have let go of the match as well, since the next round destroys the devices
        // it sends to.
        ASSERT_EQ(matches.Count(), 0u);
        ASSERT_TRUE(differences.empty()) << "match " << round << ": " << differences.front();
        for (const auto& [player, device] : devices) {
            reconnects += device->reconnects;
            compared += device->compared;
            lied += device->lied;
            upgraded += device->upgraded;
        }
        rounds += devices[ann]->result->rounds;
    }
    Matches::Entrant Entrant(int player) const {
        StartRoleInfo role = RunWorld::Start(1).roleInfos[0];
        role.userId = player;
        // One of them gets cards from her deck now and then, the other is each role in turn.
        constexpr int angela = 3;
        // Player 3 is angela in each round, and so is every odd number; the even ones go through
        // roles 1 to 5 with the rounds.
        role.roleId = player % 2 == 1 ? angela : 1 + round % 5;
        Matches::Entrant entrant{role, {}};
        entrant.deck.cardId = cards;
        // Nine cards from 1 to 25, unless cards is set. For round 0 and player 1 they are 7, 12,
        // 17, 22, 2 and then 7, 12, 17, 22 again.
        for (int i = 0; cards.empty() && i < 9; ++i)
            entrant.deck.cardId.push_back(1 + (round * 7 + player * 31 + i * 5) % 25);
        // Levels run from 1 to 5 and depend on the card, so copies share one: card 7 in round 0
        // for player 1 has 1 + 8 % 5 = 4.
        for (const int card : entrant.deck.cardId) entrant.cardLevels[card] = 1 + (card + round + player) % 5;
        return entrant;
    }

    RunWorld world;
    std::vector<std::string> differences;
    std::map<int, std::unique_ptr<Device>> devices;
    int round = 0, reconnects = 0, compared = 0, rounds = 0, upgraded = 0;
    // Sending goes straight to the device, and at throws for a player without one, so Matches must
    // not speak to anybody from a finished round. Each search is admitted with the entrant made
    // above.
    Matches matches{{[this](int player, std::int16_t type, const std::string& text) {
                         return devices.at(player)->Receive(type, text);
                     },
                     [this](int player, const PvpMatchReq&) -> Matches::Admission { return Entrant(player); },
                     {},
                     [](int) { return UserPvpInfo(); },
                     [](const Matches::Outcome&) { return std::array<UserPvpInfo, 2>(); }},
                    {30000, 5000, 25}};
};

TEST_F(MatchSimulationTest, EndsOnEqualBoardsOverBadConnections) {
    Play(15, false);
}

// A changed game leaves out what its player has chosen, tells what nobody could choose, or has better cards.
TEST_F(MatchSimulationTest, EndsOnEqualBoardsWhateverAPlayerClaims) {
    // Fireballs and grails ask for their targets.
    cards = {69, 69, 69, 69, 69, 69, 69, 50, 50};
    // Only the second player lies, so the honest one shows whether a lie has spoilt the board for
    // both.
    Play(10, true);
    EXPECT_GT(lied, count / 2);
}

}  // namespace
}  // namespace duskvale::server
