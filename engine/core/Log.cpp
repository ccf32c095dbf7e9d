/*
 * Turns each message into an Entry, remembers the newest ones, prints it to standard error and
 * hands it to the callback for the calling thread. The short functions all end in Write, which
 * does this in that order. One mutex covers the list, the output and the callbacks, while the
 * switches are atomics that are read and set without it.
 */
#include "engine/core/Log.h"

#include "engine/core/RecentLog.h"

#include <atomic>
#include <cstdio>
#include <mutex>
#include <thread>

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

namespace Engine::Log {
namespace {

// Set during static initialisation, so it holds the id of the thread that runs that.
const std::thread::id mainThread = std::this_thread::get_id();

std::mutex mutex;  // guards the callbacks and the newest entries, and keeps lines of different threads whole
Callback mainCallback;
Callback threadCallback;
std::deque<Entry> recent;

// One bit per type: Assert is 1 and Exception is 4, so the mask below starts as 2 | 16 = 18.
constexpr uint32_t BitOf(LogType type) {
    return 1u << static_cast<uint32_t>(type);
}
std::atomic<uint32_t> typesWithStackTrace = BitOf(LogType::Assert) | BitOf(LogType::Exception);
std::atomic<bool> isQuiet = false;
std::atomic<bool> isSilent = false;

const char* Prefix(LogType type) {
    switch (type) {
        case LogType::Error:
            return "error: ";
        case LogType::Assert:
            return "assertion: ";
        case LogType::Warning:
            return "warning: ";
        case LogType::Exception:
            return "exception: ";
        case LogType::Log:
            break;
    }
    return "";
}

std::string StackTrace() {
    void* frames[64];
    const int count = backtrace(frames, 64);
    std::string text;
    for (int i = 3; i < count; ++i) {  // 3: this function and the two that log
        Dl_info symbol;
        if (!dladdr(frames[i], &symbol) || !symbol.dli_sname) continue;
        int status = 0;
        // A name that is not mangled C++, such as main, gives a nonzero status and null; the raw
        // name is used then, and free accepts null.
        char* name = abi::__cxa_demangle(symbol.dli_sname, nullptr, nullptr, &status);
        text += status == 0 ? name : symbol.dli_sname;
        text += '\n';
        std::free(name);
    }
    return text;
}

}  // namespace

void Write(LogType type, std::string_view message) {
    Entry entry{type, std::string(message), {}};
    // Taken before the lock, so that looking up symbols does not hold up other threads. For an
    // exception it shows where it was logged, not where it was thrown.
    if (typesWithStackTrace & BitOf(type)) entry.stackTrace = StackTrace();

    const bool isMainThread = std::this_thread::get_id() == mainThread;
    std::unique_lock lock(mutex);
    constexpr size_t mostRecent = 50;
    recent.push_back(entry);
    if (recent.size() > mostRecent) recent.pop_front();
    if (!isSilent && (type != LogType::Log || !isQuiet))
        std::fprintf(stderr, "%s%s\n", Prefix(type), entry.message.c_str());
    if (isMainThread) {
        // Copied under the lock, so that SetCallback can replace the original while this one runs.
        const Callback callback = mainCallback;
        lock.unlock();  // the callback may log itself
        if (callback) callback(entry);
    } else if (threadCallback) {
        // Runs with the mutex held, which keeps these calls one at a time. The callback must
        // therefore not log or call Recent or a callback setter: the mutex is not recursive.
        threadCallback(entry);
    }
}

void Info(std::string_view message) {
    Write(LogType::Log, message);
}
void Warning(std::string_view message) {
    Write(LogType::Warning, message);
}
void Error(std::string_view message) {
    Write(LogType::Error, message);
}
void Exception(const std::exception& error) {
    Write(LogType::Exception, error.what());
}

void SetCallback(Callback callback) {
    std::lock_guard lock(mutex);
    mainCallback = std::move(callback);
}

void SetThreadCallback(Callback callback) {
    std::lock_guard lock(mutex);
    threadCallback = std::move(callback);
}

std::deque<Entry> Recent() {
    std::lock_guard lock(mutex);
    return recent;
}

void SetStackTrace(LogType type, bool isOn) {
    if (isOn)
        typesWithStackTrace |= BitOf(type);
    else
        typesWithStackTrace &= ~BitOf(type);
}

void SetQuiet(bool quiet) {
    isQuiet = quiet;
}

void SetSilent(bool silent) {
    isSilent = silent;
}

}  // namespace Engine::Log
