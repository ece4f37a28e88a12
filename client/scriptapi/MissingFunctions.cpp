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
                                        // EngineFunction.ShowGuidNode(index, cellIndex, stepId, animateHit)
                                        {"ShowGuidNode", Quiet, [](int, int, int, int) { Missing("tutorial guide"); }},
                                        {"ShowGuidTip", Quiet, [] { Missing("tutorial guide"); }},
                                        {"ShowImageGuide", Quiet, [] { Missing("tutorial guide"); }},
                                        {"CloseGuidCell", Quiet, [] { Missing("tutorial guide"); }},
                                        {"ExcuteGuidBtn", Quiet, [] { Missing("tutorial guide"); }},
                                        {"CloseGuidNode", Quiet, [] { Missing("tutorial guide"); }},
                                        // EngineFunction.CloseSubGuidNode(index)
                                        {"CloseSubGuidNode", Quiet, [](int) { Missing("tutorial guide"); }},
                                        // EngineFunction.SetNodeDic(index, shown)
                                        {"SetNodeDic", Quiet, [](int, bool) { Missing("tutorial guide"); }},
                                        // EngineFunction.SetNodeActiveTrue(index, shown)
                                        {"SetNodeActiveTrue", Quiet, [](int, bool) { Missing("tutorial guide"); }},
                                        // EngineFunction.SendSailLine(routes)
                                        {"SendSailLine", Quiet, [](std::string) { Missing("sailing"); }},
                                        // EngineFunction.SendBoat(command)
                                        {"SendBoat", Quiet, [](std::string) { Missing("sailing"); }},
                                        // EngineFunction.SendWorlDMapMove(allowed)
                                        {"SendWorlDMapMove", Quiet, [](bool) { Missing("world map"); }},
                                        // EngineFunction.SetKnightCarema(on): drags move the camera of the knight list
                                        {"SetKnightCarema", Quiet, [](bool) { Missing("gesture input"); }},
                                        // EngineFunction.OpenDebugMode(mode): 1 shows the developers' overlay
                                        {"OpenDebugMode", Quiet,
                                         [](int mode) {
                                             GameSetting::Instance->IsEnableDebugMode = mode == 1;
                                             if (mode == 1) Missing("debug overlay");
                                         }},
                                    },
                                    /*isLiteral=*/true};

}  // namespace client
