#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

enum class LogKind { Plain, Warning, Error, Exception };

struct LogEntry {
    LogKind kind;
    std::string text;
    /// The source, as far as known: a component's name, or the file that was read.
    std::string stack;
};

/// The engine's own log. Safe from any thread; subscribers are told on the thread that wrote.
void LogInfo(std::string text);
void LogWarning(std::string text);
void LogError(std::string text);
/// The message of the exception that is being handled.
std::string CaughtText();
/// For a catch-all: logs what was caught, and `where` as its source.
void LogCaught(std::string where);
void LogWrite(LogEntry entry);

/// Does the work and gives back what it wrote to the log, and what it threw, for another thread to write in its turn.
std::vector<LogEntry> HoldLog(const std::function<void()>& work);

/// Hears every line of the log for as long as it lives.
class LogSubscription {
public:
    using Handler = std::function<void(const LogEntry&)>;

    LogSubscription() = default;
    explicit LogSubscription(Handler handler);

private:
    std::shared_ptr<Handler> mHandler;
};

/// Lines go to the standard error stream unless switched off. There an error that comes in every frame is printed once,
/// and then how often it has come.
void SetLogToConsole(bool on);
/// Prints lines of this kind and of graver ones.
void SetLogToConsole(LogKind least);

}  // namespace engine
