#pragma once

#include <cstdint>
#include <string>

/// The platform's download of the game's resources in the background, for packages that come without all of them.
namespace client::AndroidHelper {

// Game::openDownload and closeDownload also remember it.
void LBOpenDownload();
void LBCloseDownload();
void LBTwiceLoad();
void LBDownloadFullRes();
/// While the client unpacks what came, nothing new is loaded.
void LBSetResExtracting(bool extracting);
/// Fetches one file.
void LBSingleFileDownload(const std::string& path);
/// Where the files are that it has loaded.
std::string LBGetResCachePath();
bool LBIsSmallPackage();
/// Also where nothing is loaded in the background.
bool LBIsDownloadFinished();
// In bytes.
std::int64_t LBGetTotalSize();
std::int64_t LBGetCurrentDlSize();

}  // namespace client::AndroidHelper
