#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace duskvale {

// The completion token of an operation that may take time: it finishes after a number of Next calls. The next step
// is chained on with End, and may itself return a token:
//
//     card.Fly(cell).End([=] { return card.Strike(); }).End([=] { RefreshHand(); });
//
// A small handle that can be copied freely; all copies are the same token. A default one is finished already, and
// on a finished token the next step runs at once, inside End.
class CountDown {
  public:
    using Continuation = std::function<CountDown()>;

    CountDown() = default;
    // A token that needs `stepCount` Next calls. `key` names it in the log when `debug` is on.
    static CountDown Start(std::int32_t stepCount, std::string key = {}, bool debug = false);
    // A token that finishes when all of `tokens` have.
    static CountDown Start(const std::vector<CountDown>& tokens) { return Start({}, false, tokens); }
    static CountDown Start(std::string key, bool debug, const std::vector<CountDown>& tokens);

    void Next(std::string_view debugKey = {}) const;

    // Returns the token that finishes when the token of the chained step has; at once after a step that returns none.
    template <class F>
    CountDown End(F step) const {
        if constexpr (std::is_void_v<std::invoke_result_t<F&>>) {
            return Chain([step = std::move(step)]() mutable {
                step();
                return CountDown();
            });
        } else {
            return Chain(std::move(step));
        }
    }

    bool IsFinished() const;

  private:
    struct State;
    explicit CountDown(std::shared_ptr<State> state);
    CountDown Chain(Continuation step) const;

    std::shared_ptr<State> state;
};

// The finished token, for operations that complete at once.
struct CallNowCountDown {
    static const CountDown Instance;
};

}  // namespace duskvale
