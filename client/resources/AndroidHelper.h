#pragma once

#include <cstdint>
#include <string>

/// The platform's download of the game's resources in the background, for packages that come without all of them.
namespace client::AndroidHelper {

// Callers use Game::openDownload and closeDownload, which also remember the state.
void LBOpenDownload();
void LBCloseDownload();
void LBTwiceLoad();
void LBDownloadFullRes();
/// While the client unpacks what came, nothing new is loaded.
void LBSetResExtracting(bool extracting);
/// Fetches one file.
void LBSingleFileDownload(const std::string& path);
/// The folder of the files that were downloaded.
std::string LBGetResCachePath();
bool LBIsSmallPackage();
/// Also true where the platform downloads nothing.
bool LBIsDownloadFinished();
// In bytes.
std::int64_t LBGetTotalSize();
std::int64_t LBGetCurrentDlSize();

}  // namespace client::AndroidHelper
