#pragma once

#include <boost/describe/enum.hpp>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

#include "engine/base/Format.h"
#include "engine/base/Signal.h"

namespace client {

/// The client's log: filtered by level, marked with it, and passed on to the engine's log. Errors carry the trace of
/// the running script and are reported to the server. Main thread only.
///
///     Logger::Error("ColorBase.txt no find id:{0}", id);
///
/// Which log a line goes to: a line whose text is fixed, because people or tools look for it, stays in the log that it
/// has always gone to, this one or the engine's own (`engine::LogError`). Every new line of the client goes here, and
/// only from other threads to the engine's.
class Logger {
public:
    enum class LogLevelType : std::int32_t { Debug, Info, Warning, Error, Fatal, None };
    BOOST_DESCRIBE_NESTED_ENUM(LogLevelType, Debug, Info, Warning, Error, Fatal, None)

    static inline LogLevelType LogLevel = LogLevelType::Warning;
    static inline bool IsSendErrorMsgToServer = true;

    /// Knows what the scripts are doing, for the line of an error.
    class ScriptTracer {
    public:
        /// Empty while no script runs. Leaves the script state as it found it.
        virtual std::string Trace() const = 0;

    protected:
        ~ScriptTracer() = default;
    };
    static inline ScriptTracer* Scripts = nullptr;

    /// An error was logged, which the server should know. The text is free of the log's own marks.
    static inline engine::Signal<int, const std::string&> onError;

    template <class... Arguments>
    static void Debug(std::string_view message, const Arguments&... arguments) {
        if (Passes(LogLevelType::Debug)) Write(LogLevelType::Debug, message, {engine::FormatArgument(arguments)...});
    }
    template <class... Arguments>
    static void Info(std::string_view message, const Arguments&... arguments) {
        if (Passes(LogLevelType::Info)) Write(LogLevelType::Info, message, {engine::FormatArgument(arguments)...});
    }
    template <class... Arguments>
    static void Warn(std::string_view message, const Arguments&... arguments) {
        if (Passes(LogLevelType::Warning))
            Write(LogLevelType::Warning, message, {engine::FormatArgument(arguments)...});
    }
    template <class... Arguments>
    static void Error(std::string_view message, const Arguments&... arguments) {
        if (Passes(LogLevelType::Error)) Write(LogLevelType::Error, message, {engine::FormatArgument(arguments)...});
    }
    template <class... Arguments>
    static void Fatal(std::string_view message, const Arguments&... arguments) {
        if (Passes(LogLevelType::Fatal)) Write(LogLevelType::Fatal, message, {engine::FormatArgument(arguments)...});
    }

    /// Tells errors and worse to onError, but none that happens while one is being told.
    static void LogtoServer(int level, const std::string& text);
    /// There is no crash report service: nothing is kept.
    template <class... Arguments>
    static void Log2CrashReport(std::string_view, const Arguments&...) {}

    // Files for tuning, written only while the test log is on.

    /// How long a window took to open.
    static void TestInfo(double seconds, std::string_view window);
    /// How long a round of binding updates took, and how many there were; or a line between them.
    static void RecordUpdateBindingDataCount(double milliseconds, std::size_t count);
    static void RecordUpdateBindingDataCount(std::string_view line);

    // For other files of that kind, whatever the settings say. Both throw when a file cannot be written.

    /// Keeps the text until there are eleven for the same file, and appends them together.
    static void CachesSave(const std::string& fileName, std::string_view content);
    /// Appends the text, and makes the file when it is missing.
    static void WriteFile(const std::string& fileName, std::string_view content);

private:
    static bool Passes(LogLevelType level) { return LogLevel <= level && !IsSilenced(); }
    /// While the settings exist and their test log is off, nothing is logged at all.
    static bool IsSilenced();
    static void Write(LogLevelType level, std::string_view message,
                      std::initializer_list<engine::FormatArgument> arguments);
};

}  // namespace client
