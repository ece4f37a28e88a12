/*
 * Turns a log call that has passed the level filter into one line of text and hands it on twice.
 * Write formats the message, then LogtoServer offers the bare text to the listeners of onError,
 * and last the engine's log gets it with the prefix of its level. The settings decide through
 * IsSilenced whether anything gets that far.
 */
#include "client/core/Logger.h"

#include <algorithm>

#include "client/core/GameSetting.h"
#include "engine/base/Log.h"

namespace client {
namespace {

struct Style {
    const char* prefix;
    engine::LogKind kind;
};

Style StyleOf(Logger::LogLevelType level) {
    switch (level) {
        case Logger::LogLevelType::Info:
            return {"[Info] ", engine::LogKind::Plain};
        case Logger::LogLevelType::Warning:
            return {"[Warning] ", engine::LogKind::Warning};
        case Logger::LogLevelType::Error:
            return {"[Error] ", engine::LogKind::Error};
        case Logger::LogLevelType::Fatal:
            return {"[Fatal] ", engine::LogKind::Error};
        default:
            return {"", engine::LogKind::Plain};
    }
}

}  // namespace

// Until the settings exist nothing is silenced, so lines from early in the start still pass.
bool Logger::IsSilenced() {
    return GameSetting::Instance && !GameSetting::Instance->IsPrintTestLog;
}

void Logger::Write(LogLevelType level, std::string_view message,
                   std::initializer_list<engine::FormatArgument> arguments) {
    Style style = StyleOf(level);
    std::string text;
    // A missing argument leaves the message unformatted, placeholders included, and lowers the
    // line to a plain one in the engine's log. The level itself stays, so such an error is still
    // reported to the server.
    if (std::ranges::any_of(arguments, &engine::FormatArgument::IsMissing)) {
        text = std::string(message) + ", some of the args is null.";
        style.kind = engine::LogKind::Plain;
    } else {
        text = engine::FormatTolerant(message, {arguments.begin(), arguments.size()});
        // Only Error asks for the script trace; Fatal does not.
        if (level == LogLevelType::Error && Scripts)
            if (const std::string trace = Scripts->Trace(); !trace.empty()) text += "\n" + trace;
    }
    LogtoServer(static_cast<int>(level), text);
    engine::LogWrite({style.kind, style.prefix + text, {}});
}

void Logger::LogtoServer(int level, const std::string& text) {
    static bool telling = false;
    // The flag stops a loop: a listener of onError that logs an error itself would otherwise be
    // called again for that one.
    if (level <= static_cast<int>(LogLevelType::Warning) || !IsSendErrorMsgToServer || telling) return;
    telling = true;
    onError(level, text);
    telling = false;
}

}  // namespace client
