#pragma once

#include <string>

/// The platform's download of the game's resources in the background, for packages that come without all of them.
namespace client::AndroidHelper {

/// Lets Game::openDownload and closeDownload reach it.
void ConnectDownload();
void LBTwiceLoad();
/// Fetches one file.
void LBSingleFileDownload(const std::string& path);
/// Where the files are that it has loaded.
std::string LBGetResCachePath();
bool LBIsSmallPackage();
bool LBIsDownloadFinished();

}  // namespace client::AndroidHelper
