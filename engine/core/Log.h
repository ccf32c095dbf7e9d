#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

namespace Engine {

enum class LogType { Error, Assert, Warning, Log, Exception };

/// The program's log. Everything logged goes to standard error and to the callbacks.
/// May be used from any thread.
namespace Log {

struct Entry {
    LogType type;
    std::string message;
    std::string stackTrace;  ///< one function per line, innermost first; empty where the type has none
};

using Callback = std::function<void(const Entry&)>;

void Info(std::string_view message);
void Warning(std::string_view message);
void Error(std::string_view message);
void Exception(const std::exception& error);
void Write(LogType type, std::string_view message);

/// Called for entries that the main thread logs, on the main thread. An empty function removes it.
void SetCallback(Callback callback);

/// Called for entries that other threads log, on those threads, one at a time.
void SetThreadCallback(Callback callback);

/// Whether entries of this type carry a stack trace: at first exceptions and asserts do.
void SetStackTrace(LogType type, bool isOn);

/// Entries below warnings are left out of standard error; callbacks still get them.
void SetQuiet(bool isQuiet);

/// All entries are left out of standard error; callbacks still get them.
void SetSilent(bool isSilent);

}  // namespace Log
}  // namespace Engine
