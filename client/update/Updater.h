#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>

#include "engine/run/Routine.h"

namespace client {

class UpdateView;
struct VersionReply;

/// Brings the client up to date: asks the directory server for the newest version, asks the player, fetches and unpacks
/// the archive, restarts the loader on the new files, and gives way to the start of the game. Belongs to a component,
/// and works only as long as that lives.
class Updater {
public:
    Updater(engine::Ref<engine::Component> host, UpdateView& view) : mHost(host), mView(view) {}
    ~Updater();

    /// `sdkSuccess`: the platform has started.
    void Begin(bool sdkSuccess);

private:
    using Action = std::function<void()>;

    // The version.

    void autoUpdate();
    void ConnectDirectory();
    /// 0: there is nothing to do; -1: the connection is lost; -2: there was none.
    void OnAutoUpdateEnd(int errorCode);
    engine::Routine SendCheckVersionCoroutine();
    engine::Routine CheckGetUpdateCDNPath();
    void ShowBigUpdateTip(const std::string& url);

    // The archive.

    engine::Routine RequestAutoUpdateList(VersionReply reply);
    engine::Routine DowndLoadAutoUpdatList(std::string url);
    bool ReadList(const std::string& list, const std::string& url);
    engine::Routine QuerySize();
    void ShowWifiTip(std::int64_t fileSize, std::int64_t totalSize);
    /// Asks for the archive's size. Without an answer downloadFileSize stays as it was.
    engine::Routine AskSize();
    engine::Routine BeginDownload();
    engine::Routine DownloadAgain();
    void UpdateUIProgress(std::int64_t downloadSize, std::int64_t totalSize);
    void ShowUpdateInfo(std::int64_t downloadSize, std::int64_t totalSize);
    /// Deletes archives that are done with, and the half ones of earlier versions.
    void DropArchives(const std::filesystem::path& except = {});
    /// Offers to fetch it anew from its beginning.
    void RefuseArchive();

    // The new files.

    engine::Routine UnzipFile();
    void RestartLoader();
    void UpdateAllOver();
    void OnUpdateFinish();

    // Questions to the player.

    void AskAgain(int title, int content, Action again);
    void OnlyQuit(int title, const std::string& content);

    void Start(engine::Routine routine) { engine::Start(mHost, std::move(routine)); }
    /// Does nothing once the host is gone.
    template <class Work>
    auto WhileAlive(Work work) {
        return [host = mHost, work](auto&&... arguments) {
            if (host) work(arguments...);
        };
    }

    engine::Ref<engine::Component> mHost;
    UpdateView& mView;
    engine::RoutineHandle mCheck;

    /// Where archives are: a server with the path of the resources on it.
    std::string HttpFilePrefix;
    std::string downloadUrl;
    std::string downloadFileMD5;
    std::filesystem::path downloadFilePath;
    std::int64_t downloadFileSize = 0;
};

}  // namespace client
