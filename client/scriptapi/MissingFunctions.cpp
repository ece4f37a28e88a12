#include "client/core/GameSetting.h"
#include "client/lua/HostTable.h"
#include "client/scriptapi/ScriptFunctions.h"

namespace client {
namespace {

/// The part of the client that does this is not there yet.
[[noreturn]] void Missing(const char* service) {
    throw std::logic_error("This client has no " + std::string(service) + " yet.");
}

}  // namespace

const HostTable MissingFunctions = {"EngineFunction",
                                    OnError::Raise,
                                    {
                                        // EngineFunction.OpenDebugMode(mode): 1 shows the developers' overlay
                                        {"OpenDebugMode", Quiet,
                                         [](int mode) {
                                             GameSetting::Instance->IsEnableDebugMode = mode == 1;
                                             if (mode == 1) Missing("debug overlay");
                                         }},
                                    },
                                    /*isLiteral=*/true};

}  // namespace client
