#pragma once
#include <functional>
#include <string>
#include <string_view>

namespace engine {

enum class LogKind { Error, Assertion, Warning, Plain, Exception };

// Where every part of the program reports. One receiver takes the messages; without one they go to stderr.
// Callable from any thread. Nothing personal or secret belongs into a message.
class Log {
  public:
    // `stackTrace` is empty for plain messages and assertions.
    using Receiver = std::function<void(LogKind kind, const std::string& text, const std::string& stackTrace)>;

    static void Info(std::string_view text) { Write(LogKind::Plain, text); }
    static void Warning(std::string_view text) { Write(LogKind::Warning, text); }
    static void Error(std::string_view text) { Write(LogKind::Error, text); }
    // For catch blocks: reports the exception being handled, after `text`.
    static void Caught(std::string_view text = {});
    // Runs something that must not take the rest with it: what it throws is reported, after `text`, and stays here.
    template <class F>
    static void Guard(F&& run, std::string_view text = {}) {
        try {
            run();
        } catch (...) {
            Caught(text);
        }
    }
    static void Write(LogKind kind, std::string_view text);

    // Replaces the receiver; an empty one restores stderr. It may log itself, but is not called for that.
    static void SetReceiver(Receiver receiver);
};

// What the exception being handled says. Only for catch blocks.
std::string CaughtText();

}  // namespace engine
