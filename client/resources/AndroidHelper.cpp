/*
 * Forwards each request about the background download to the platform's plugin as a function name
 * with at most one text argument, and turns the text that comes back into a bool or a number. It
 * keeps no state, so every question goes to the plugin again.
 */
#include "client/resources/AndroidHelper.h"

#include "engine/base/Numbers.h"
#include "engine/platform/Plugin.h"

namespace client::AndroidHelper {
namespace {

std::string Call(std::string_view function, std::string_view argument = {}) {
    return engine::Plugin::Current().Call(engine::PluginCall::Download, function, argument);
}

}  // namespace

void LBOpenDownload() {
    Call("openDownload");
}
void LBCloseDownload() {
    Call("closeDownload");
}
void LBTwiceLoad() {
    Call("twiceLoad");
}
void LBDownloadFullRes() {
    Call("downloadFullRes");
}
void LBSetResExtracting(bool extracting) {
    Call("setResExtracting", extracting ? "true" : "false");
}
void LBSingleFileDownload(const std::string& path) {
    Call("singleFileDownload", path);
}
std::string LBGetResCachePath() {
    return Call("getResCachePath");
}
bool LBIsSmallPackage() {
    return Call("isSmallPkg") == "true";
}
// Tests against "false", where LBIsSmallPackage tests for "true": an unexpected answer counts as
// finished here and as no small package there.
bool LBIsDownloadFinished() {
    return Call("isDownloadFinished") != "false";
}
// Text that is no number gives 0.
std::int64_t LBGetTotalSize() {
    return engine::ParseInteger(Call("getTotalSize")).value_or(0);
}
std::int64_t LBGetCurrentDlSize() {
    return engine::ParseInteger(Call("getCurrentDlSize")).value_or(0);
}

}  // namespace client::AndroidHelper
