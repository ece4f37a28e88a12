#include "engine/base/Log.h"

#include <atomic>
#include <cstdio>
#include <exception>
#include <mutex>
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

/// Where the lines of this thread wait, if they do.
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
    if (static_cast<int>(entry.kind) >= leastOnConsole) {
        static constexpr const char* marks[] = {"", "warning: ", "error: ", "exception: "};
        const char* mark = marks[static_cast<int>(entry.kind)];
        if (entry.stack.empty())
            std::fprintf(stderr, "%s%s\n", mark, entry.text.c_str());
        else
            std::fprintf(stderr, "%s%s (%s)\n", mark, entry.text.c_str(), entry.stack.c_str());
    }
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
