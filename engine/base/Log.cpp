#include "engine/base/Log.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <exception>
#include <mutex>
#include <unordered_map>
#include <utility>
#include <vector>

namespace engine {
namespace {

struct Subscribers {
    std::mutex mutex;
    std::vector<std::weak_ptr<LogSubscription::Handler>> handlers;
};

Subscribers& AllSubscribers() {
    static Subscribers subscribers;
    return subscribers;
}

/// The first kind that goes to the console.
std::atomic<int> leastOnConsole{0};
constexpr int NothingOnConsole = 4;

/// Counts errors that come without a pause, as from a script that runs in every frame.
class Repetitions {
public:
    /// How often this line has come by now.
    int Count(const std::string& line) {
        constexpr std::chrono::milliseconds pause(500);
        const auto now = std::chrono::steady_clock::now();
        const std::lock_guard lock(mMutex);
        if (mLines.size() > mMost) {
            std::erase_if(mLines, [&](const auto& known) { return now - known.second.last > pause; });
            mMost = std::max<std::size_t>(100, 2 * mLines.size());
        }
        Line& known = mLines[line];
        if (now - std::exchange(known.last, now) > pause) known.times = 0;
        return ++known.times;
    }

private:
    struct Line {
        std::chrono::steady_clock::time_point last;
        int times = 0;
    };
    std::mutex mMutex;
    std::unordered_map<std::string, Line> mLines;
    /// Grows with them: to look through all of them at each line of a flood would take long.
    std::size_t mMost = 100;
};

void Print(const LogEntry& entry) {
    static constexpr const char* marks[] = {"", "warning: ", "error: ", "exception: "};
    const char* mark = marks[static_cast<int>(entry.kind)];
    std::string line = entry.stack.empty() ? entry.text : entry.text + " (" + entry.stack + ")";
    static Repetitions repetitions;
    const int times = entry.kind >= LogKind::Error ? repetitions.Count(line) : 1;
    // Of repetitions only the 10th, 100th, 1000th … are printed.
    if (times > 1) {
        int rest = times;
        while (rest % 10 == 0) rest /= 10;
        if (rest != 1) return;
        line = std::to_string(times) + " times: " + line.substr(0, line.find('\n'));
    }
    std::fprintf(stderr, "%s%s\n", mark, line.c_str());
}

/// Takes the lines of this thread while HoldLog runs.
thread_local std::vector<LogEntry>* held = nullptr;

/// The living handlers, copied, so that a handler may write to the log or subscribe.
std::vector<std::shared_ptr<LogSubscription::Handler>> Living() {
    auto& all = AllSubscribers();
    std::lock_guard lock(all.mutex);
    std::vector<std::shared_ptr<LogSubscription::Handler>> living;
    std::erase_if(all.handlers, [&](const auto& weak) {
        auto handler = weak.lock();
        if (!handler) return true;
        living.push_back(std::move(handler));
        return false;
    });
    return living;
}

}  // namespace

LogSubscription::LogSubscription(Handler handler) : mHandler(std::make_shared<Handler>(std::move(handler))) {
    auto& all = AllSubscribers();
    std::lock_guard lock(all.mutex);
    all.handlers.push_back(mHandler);
}

void LogWrite(LogEntry entry) {
    if (held) return held->push_back(std::move(entry));
    if (static_cast<int>(entry.kind) >= leastOnConsole) Print(entry);
    for (const auto& handler : Living()) {
        try {
            (*handler)(entry);
        } catch (...) {
            // Guards log what they catch, and must not fail at that.
            std::fprintf(stderr, "error: a reader of the log failed: %s\n", CaughtText().c_str());
        }
    }
}

void LogInfo(std::string text) {
    LogWrite({LogKind::Plain, std::move(text), {}});
}
void LogWarning(std::string text) {
    LogWrite({LogKind::Warning, std::move(text), {}});
}
void LogError(std::string text) {
    LogWrite({LogKind::Error, std::move(text), {}});
}

std::string CaughtText() {
    try {
        throw;
    } catch (const std::exception& exception) {
        return exception.what();
    } catch (...) {
        return "unknown exception";
    }
}

void LogCaught(std::string where) {
    LogWrite({LogKind::Exception, CaughtText(), std::move(where)});
}

std::vector<LogEntry> HoldLog(const std::function<void()>& work) {
    std::vector<LogEntry> lines;
    const auto before = std::exchange(held, &lines);
    try {
        work();
    } catch (...) {
        LogError(CaughtText());
    }
    held = before;
    return lines;
}

void SetLogToConsole(bool on) {
    leastOnConsole = on ? 0 : NothingOnConsole;
}
void SetLogToConsole(LogKind least) {
    leastOnConsole = static_cast<int>(least);
}

}  // namespace engine
