/*
 * Hands each message to the one receiver of the process, or to stderr while none is set. Write is
 * where the paths meet: it copies the shared pointer under the lock, then calls the receiver
 * unlocked, with a stack trace if the kind wants one. Caught first turns the exception being
 * handled into text.
 */
#include "engine/base/Log.h"

#if __has_include(<execinfo.h>)
#include <execinfo.h>
#endif

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <memory>
#include <mutex>

namespace engine {
namespace {

std::mutex receiverLock;
std::shared_ptr<const Log::Receiver> receiver;
thread_local bool isReceiving = false;

std::string StackTrace() {
    std::string trace;
#if __has_include(<execinfo.h>)
    void* frames[32];
    int count = backtrace(frames, 32);
    char** names = backtrace_symbols(frames, count);
    // The first three frames are the log's own.
    for (int i = 3; names && i < count; ++i) trace.append(names[i]).append("\n");
    std::free(names);
#endif
    return trace;
}

bool NeedsTrace(LogKind kind) {
    return kind != LogKind::Plain && kind != LogKind::Assertion;
}

}  // namespace

std::string CaughtText() {
    try {
        throw;
    } catch (const std::exception& e) {
        return e.what();
    } catch (...) {
        return "unknown exception";
    }
}

void Log::Caught(std::string_view text) {
    Write(text.empty() ? LogKind::Exception : LogKind::Error, std::string(text) + CaughtText());
}

void Log::Write(LogKind kind, std::string_view text) {
    std::shared_ptr<const Receiver> current;
    {
        std::lock_guard guard(receiverLock);
        // The copy keeps the receiver alive through the call even if another thread replaces it,
        // and lets the receiver call SetReceiver without a deadlock.
        current = receiver;
    }
    // The flag is per thread, so other threads still reach the receiver meanwhile.
    if (!current || isReceiving) {
        std::fprintf(stderr, "%.*s\n", static_cast<int>(text.size()), text.data());
        return;
    }
    isReceiving = true;
    // What the receiver throws stops here, so that the flag below is still cleared.
    try {
        (*current)(kind, std::string(text), NeedsTrace(kind) ? StackTrace() : std::string());
    } catch (...) {
        std::fprintf(stderr, "log receiver: %s\n", CaughtText().c_str());
    }
    isReceiving = false;
}

void Log::SetReceiver(Receiver newReceiver) {
    std::lock_guard guard(receiverLock);
    receiver = newReceiver ? std::make_shared<const Receiver>(std::move(newReceiver)) : nullptr;
}

}  // namespace engine
