/*
 * Passes requests about the background download to the platform's plugin, as a function name and
 * an optional text. ConnectDownload must run before the two game steps can reach it.
 */
#include "client/platform/AndroidHelper.h"

#include "client/core/GameSteps.h"
#include "engine/platform/Plugin.h"

namespace client::AndroidHelper {
namespace {

std::string Call(std::string_view function, std::string_view argument = {}) {
    return engine::Plugin::Current().Call(engine::PluginCall::Download, function, argument);
}

}  // namespace

void ConnectDownload() {
    GameSteps::Set(GameStep::OpenDownload, [](Game&) { Call("openDownload"); });
    GameSteps::Set(GameStep::CloseDownload, [](Game&) { Call("closeDownload"); });
}
void LBTwiceLoad() {
    Call("twiceLoad");
}
void LBSingleFileDownload(const std::string& path) {
    Call("singleFileDownload", path);
}
std::string LBGetResCachePath() {
    return Call("getResCachePath");
}
bool LBIsSmallPackage() {
    // The plugin answers in text, and just the exact word "true" counts; another spelling or an
    // error text means false.
    return Call("isSmallPkg") == "true";
}
bool LBIsDownloadFinished() {
    return Call("isDownloadFinished") == "true";
}

}  // namespace client::AndroidHelper
