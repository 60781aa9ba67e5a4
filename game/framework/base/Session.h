#pragma once
#include <atomic>
#include <functional>
#include <type_traits>

namespace duskvale {

class Lifetime;

// Whatever lasts as long as a game, as long as one player is logged in, or as long as one run says so where it is
// defined. No other list names it.
//
//     PerGame<State> state;                      // state->...: made on its first use, destroyed when the game ends
//     PerPlayer<State> state;                    // the same, but destroyed when the player leaves
//     PerRun<State> state;                       // or when the run ends
//
//     int Score::now = 0;                        // variables that others use as they are
//     const ResetWithPlayer reset(Score::now);   // get their first values back; the same with ResetWithGame and -Run
//
// Variables go back first, while every state is still there; then the states end, the latest first. One that needs
// another until its own end uses it in its constructor. A state that is used while others end is made anew, and ends in
// its turn.
class Session {
  public:
    // Its window has closed, or another run begins. What it has come to stays in its model, for the screens that tell
    // of it.
    static void EndRun();
    // The run in play: who waits for a part of it waits no longer than this.
    static const Lifetime& RunLife();
    // Once none of his screens shows any more. His run ends too.
    static void EndPlayer();
    // The player's things end too. The screens go before it, since they may ask for anything while they go.
    static void EndGame();
};

// What lasts less long ends with what lasts longer.
enum class Lasts { Run, Player, Game };

class LastingState {
  public:
    LastingState(const LastingState&) = delete;
    LastingState& operator=(const LastingState&) = delete;
    // Ends it before its time; the next use begins anew.
    virtual void End() = 0;

  protected:
    explicit LastingState(Lasts lasts) : lasts(lasts) {}
    ~LastingState() = default;
    // `make` answers false if another thread has been faster.
    void Begin(const std::function<bool()>& make);
    void Forget();

  private:
    const Lasts lasts;
};

template <class State, Lasts until>
class Lasting final : public LastingState {
  public:
    Lasting() : LastingState(until) {}
    ~Lasting() { End(); }

    State* operator->() { return &**this; }
    State& operator*() {
        if (!state.load(std::memory_order_acquire)) {
            Begin([this] {
                if (state.load()) return false;
                state.store(new State(), std::memory_order_release);
                return true;
            });
        }
        return *state.load(std::memory_order_relaxed);
    }
    void End() override {
        // Taken out first: whatever its end sets going finds a new one.
        State* ended = state.exchange(nullptr);
        if (!ended) return;
        Forget();
        delete ended;
    }

  private:
    std::atomic<State*> state = nullptr;
};
template <class State>
using PerGame = Lasting<State, Lasts::Game>;
template <class State>
using PerPlayer = Lasting<State, Lasts::Player>;
template <class State>
using PerRun = Lasting<State, Lasts::Run>;

template <Lasts lasts>
class ResetWith {
  public:
    template <class... Variables>
    explicit ResetWith(Variables&... variables) {
        (Add(Reset(variables)), ...);
    }

  private:
    template <class Variable>
    static std::function<void()> Reset(Variable& variable) {
        if constexpr (std::is_copy_constructible_v<Variable>) {
            return [&variable, first = variable] { variable = first; };
        } else {
            return [&variable] { variable = {}; };
        }
    }
    static void Add(std::function<void()> reset);
};
using ResetWithGame = ResetWith<Lasts::Game>;
using ResetWithPlayer = ResetWith<Lasts::Player>;
using ResetWithRun = ResetWith<Lasts::Run>;

}  // namespace duskvale
