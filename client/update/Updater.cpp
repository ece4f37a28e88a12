/*
 * Takes the client to the newest small version and then hands over to the view's startup(). Begin
 * leads through ConnectDirectory to the version check, whose answer decides between a new
 * application, an update and no update. For an update, a list names the archive, the player agrees
 * to its size, and download, unpacking and the restart of the loader follow. The archive's URL,
 * path, size and MD5 pass between these steps in members, so ReadList and QuerySize must come
 * before BeginDownload. A step that cannot go on shows a box, to try again or to quit.
 */
#include "client/update/Updater.h"

#include "client/core/Define.h"
#include "client/core/Game.h"
#include "client/core/GameSetting.h"
#include "client/core/Logger.h"
#include "client/core/TTF.h"
#include "client/net/CheckVersion.h"
#include "client/net/NetClient.h"
#include "client/net/NetManager.h"
#include "client/platform/GameInfoLog.h"
#include "client/platform/PlatformHelper.h"
#include "client/platform/PlatformListener.h"
#include "client/resources/AndroidHelper.h"
#include "client/resources/MBundleManager.h"
#include "client/resources/vessa/Assets.h"
#include "client/tables/TableHelper.h"
#include "client/update/CdnBases.h"
#include "client/update/DownloadJob.h"
#include "client/update/GameStart.h"
#include "client/update/UnzipJob.h"
#include "client/update/UpdateView.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/base/Replacement.h"
#include "engine/base/Text.h"
#include "engine/platform/Device.h"
#include "engine/platform/WebRequest.h"
#include "engine/run/Loop.h"

namespace client {

using Define::SDKLogId;
using engine::Routine;

namespace {

/// Texts of the dictionary.
enum Text {
    Hint = 671000,
    NotConnected = 671001,
    AskBeforeSize = 671002,
    AskAfterSize = 671004,
    NewApplication = 671005,
    ConnectionLost = 671006,
    CheckFailed = 671007,
    ListFailed = 671008,
    NoServer = 671009,
    DownloadFailed = 671010,
    ArchiveFailed = 671011,
    ArchiveInvalid = 671012,
    Unpacking = 671014,
    StartTip = 671027,
    NoVersion = 671028,
    UnpackingBegins = 671029,
    UnpackingEnds = 671030,
    NoReply = 671031,
    RestComesLater = 810005,
    Connecting = 810006,
    PlatformFailed = 810007,
    RestTitle = 810008
};

// A double, so that dividing a byte count by it keeps the fraction.
constexpr double MegaByte = 1048576;
/// How long the platform may take to name the servers.
constexpr double CdnSeconds = 30;
/// The list is one short line; a web page in its place may have any size.
constexpr std::size_t LongestList = 64 * 1024;

/// Assets without which the next start would fail, and keep the player out.
constexpr const char* NeededToStart[] = {"Scene/Startup.scene", "UI2/AutoUpdate", "UI2/Startup"};

/// A folder of their own: whatever servers call an archive, it cannot replace a file that the client reads.
std::filesystem::path ArchiveFolder() {
    return Define::AutoUpdateDownLoadPath() / ".archive";
}

// An id without a text gives an empty string, so a gap in the dictionary does not stop the
// updater.
std::string TextOf(int id) {
    return TTF::getLocalText(id).value_or("");
}
// A version that is not a number counts as 0, which is lower than any positive version of the
// server and so leads to an update.
std::int64_t LocalVersion() {
    return engine::ParseInteger(Define::smallVersion).value_or(0);
}
// Two decimals, without a unit: 1572864 bytes give 1.50.
std::string MegaBytes(std::int64_t bytes) {
    return engine::Format("{0:F2}", {bytes / MegaByte});
}
void Quit() {
    if (Game::Instance) Game::Instance->QuitGame();
}

void TellFailure(const std::string& url, const std::string& kind) {
    SendGameInfoLog(SDKLogId::resource_update_fail, {"dataPath", "dataCDNIP", "failType", "detail"},
                    {url, CdnBases::UrlToIP(CdnBases::GetCurrentCDNip(url)), kind, "fail"});
}
void Tell(SDKLogId id, const std::string& key, const std::string& value, const std::string& detail) {
    SendGameInfoLog(id, {key, "detail"}, {value, detail});
}

}  // namespace

// The retry goes through WhileAlive, because the player may press the button after the host is
// gone, when this object must not be touched.
void Updater::AskAgain(int title, int content, Action again) {
    mView.MessageBox({.title = TextOf(title),
                      .content = TextOf(content),
                      .type = MessageBoxType::MESSAGEBOX_YES,
                      .yesAction = WhileAlive(again)});
}

// A dead end: the single button leaves the game. Quit uses nothing of this object, so it needs no
// WhileAlive.
void Updater::OnlyQuit(int title, const std::string& content) {
    mView.MessageBox(
        {.title = TextOf(title), .content = content, .type = MessageBoxType::MESSAGEBOX_YES, .yesAction = Quit});
}

// The listener was added under this object's address in Begin, and the same key takes it away.
Updater::~Updater() {
    PlatformListener::onUpdateServers.Remove(this);
}

// The listener is added before anything else, because CheckGetUpdateCDNPath later waits for the
// servers that arrive through it.
void Updater::Begin(bool sdkSuccess) {
    PlatformListener::onUpdateServers.Add(this, CdnBases::SetUpdateCDNPath);
    if (!sdkSuccess) return OnlyQuit(Hint, TextOf(PlatformFailed));
    if (Game::Instance) Game::Instance->openDownload();
    autoUpdate();
    mView.DisplayVersion(Define::VersionText());
}

// Updates are skipped only when the settings exist and turn them off; without settings the client
// asks for the version.
void Updater::autoUpdate() {
    if (GameSetting::Instance && !GameSetting::Instance->UpdateEnable) return OnUpdateFinish();
    ConnectDirectory();
}

void Updater::ConnectDirectory() {
    // The answer to an older question is not wanted any more.
    mCheck.Stop();
    try {
        const Define::Directory directory = Define::GetDirectory(Define::directoryType);
        // No type is given, so the box has the default MESSAGEBOX_NONE; it stays until the next
        // question replaces it.
        mView.MessageBox({.title = TextOf(Hint), .content = TextOf(Connecting)});
        GameStart::SetStartTip(TextOf(StartTip));
        const bool isTest = Define::directoryType == Define::DirectoryType::Test;
        engine::LogInfo(std::string("connect directory type = ") + (isTest ? "Test" : "Official") +
                        " ip = " + directory.address + " port = " + std::to_string(directory.port));
        // The three callbacks are for success, code -1 and code -2. The handle of the version
        // check is kept in mCheck, so that a lost connection or a new attempt can stop it.
        NetClient::Connect(directory.address, directory.port,
                           WhileAlive([this] { mCheck = engine::Start(mHost, SendCheckVersionCoroutine()); }),
                           WhileAlive([this] { OnAutoUpdateEnd(-1); }), WhileAlive([this] { OnAutoUpdateEnd(-2); }));
    } catch (...) {
        Logger::Error("connecting to the directory server: {0}", engine::CaughtText());
        GameStart::SetStartEnable(false);
        AskAgain(Hint, NotConnected, [this] {
            GameStart::SetStartEnable(true);
            ConnectDirectory();
        });
    }
}

// Code 0 returns before the Stop, since the version check itself calls this with 0 from inside its
// routine. Other codes stop the check, along with the list and size steps it awaits. The download
// is started apart from mCheck and so is not stopped here.
void Updater::OnAutoUpdateEnd(int errorCode) {
    if (errorCode == 0) return OnUpdateFinish();
    mCheck.Stop();
    AskAgain(Hint, ConnectionLost, [this] { ConnectDirectory(); });
}

Routine Updater::SendCheckVersionCoroutine() {
    const std::shared_ptr<VersionCheck> check = AskForVersion(Define::language, Define::platform, Define::channel,
                                                              Define::bigVersion, PlatformHelper::GetServiceId());
    // The condition holds its own share of the check, so the object stays alive for as long as it
    // is polled.
    const auto isDone = [check] { return check->isDone; };
    co_await engine::Until(isDone);

    // Two failures are told apart: no reply at all, and below, a reply without a usable version,
    // which shows the error code after its text.
    if (!check->hasReply) {
        OnlyQuit(CheckFailed, TextOf(NoReply));
        co_return;
    }
    // A new application brings its resources itself.
    const bool isOld = check->reply && check->reply->hasNewVersion != 1 && LocalVersion() < check->reply->smallVersion;
    if (!check->reply || (isOld && check->reply->resourceUrls.empty())) {
        OnlyQuit(CheckFailed, TextOf(NoVersion) + std::to_string(check->errorCode));
        co_return;
    }
    const VersionReply reply = *check->reply;
    Define::gameVersionAddress = reply.gateAddress;
    std::string resources;
    for (const std::string& path : reply.resourceUrls) resources += " " + path;
    engine::LogInfo("version check: error " + std::to_string(check->errorCode) + ", small version " +
                    std::to_string(reply.smallVersion) + ", announcement " + reply.announcementUrl + ", resources" +
                    resources + ", new version " + std::to_string(reply.hasNewVersion) + " " + reply.newVersionUrl +
                    ", gate " + reply.gateAddress + ", review " + std::to_string(reply.reviewState) +
                    ", own version is lower: " + (LocalVersion() < reply.smallVersion ? "True" : "False"));
    if (NetManager::Instance) NetManager::Instance->Stop();

    if (reply.hasNewVersion == 1) {
        ShowBigUpdateTip(reply.newVersionUrl);
    } else if (isOld) {
        co_await RequestAutoUpdateList(reply);
    } else {
        // A client that was ended right after its last update has left the archive.
        DropArchives();
        OnAutoUpdateEnd(0);
        GameStart::SetStartEnable(false);
    }
}

// Declining quits, so the client does not go on with the old application. The first action
// captures only the URL and works without this object.
void Updater::ShowBigUpdateTip(const std::string& url) {
    mView.MessageBox({.title = TextOf(Hint),
                      .content = TextOf(NewApplication),
                      .type = MessageBoxType::MESSAGEBOX_YESNO,
                      .yesAction = [url] { engine::OpenAddress(url); },
                      .noAction = Quit});
}

// Leaves the usable servers in CdnBases::resourceURLList. The test channel has one fixed server;
// otherwise the platform is asked and answers through the listener from Begin. After 30 seconds
// the wait ends without an error, and the caller has to look whether the list is empty.
Routine Updater::CheckGetUpdateCDNPath() {
    if (GameSetting::Channel == Define::TestChannel) {
        CdnBases::SetUpdateCDNPath({Define::UpdateBase});
        co_return;
    }
    // Cleared before the platform is asked: a flag left from an earlier attempt would end the wait
    // at once, and clearing it afterwards could lose a quick answer.
    CdnBases::getCDNPath = false;
    CdnBases::resourceURLList.clear();
    PlatformHelper::GetUpdateCDNPath();
    const double end = engine::Time().Real() + CdnSeconds;
    co_await engine::Until([end] { return CdnBases::getCDNPath || engine::Time().Real() > end; });
}

Routine Updater::RequestAutoUpdateList(VersionReply reply) {
    co_await CheckGetUpdateCDNPath();
    // The directory proves its identity to nobody; the servers of updates do.
    CdnBases::DropThoseMisledBy(reply.resourceUrls.front());
    if (CdnBases::resourceURLList.empty()) {
        OnlyQuit(ListFailed, TextOf(NoServer));
        co_return;
    }
    const std::string remote = std::to_string(reply.smallVersion);
    const std::string base = CdnBases::resourceURLList[CdnBases::URLIndex] + reply.resourceUrls.front();
    // The list is specific to the pair of versions: from 12 to 15 the name is md5diff12.15.txt.
    const std::string url = base + "/Md5Diff/md5diff" + std::to_string(LocalVersion()) + "." + remote + ".txt";
    HttpFilePrefix = base + "/Resources/";
    // Must follow the URL above, which needs the old number from LocalVersion. It must also
    // precede the unpacking, since UnzipJob composes its stamp from these values in Define.
    Define::SetGameVersion(Define::language, Define::platform, Define::channel, Define::bigVersion, remote,
                           Define::svnVersion);
    engine::LogInfo("Need update small version updateListURL = " + url + " fileDirURL = " + HttpFilePrefix);
    co_await DowndLoadAutoUpdatList(url);
}

// Tries one server after another until a list can be read. A list that arrives but names no usable
// archive counts as a failure like a broken request, so the next server gets its chance.
Routine Updater::DowndLoadAutoUpdatList(std::string url) {
    for (;;) {
        engine::LogInfo("[AutoUpdate] start DowndLoad AutoUpdat List " + url);
        Tell(SDKLogId::resource_update_start, "dataPath", url, "update");
        const auto request = engine::WebRequest::Start({.address = url, .most = LongestList});
        co_await engine::Until(request);
        std::string failure = request->Error();
        // ReadList runs only when the request had no error. On success it has already set the
        // members for the archive.
        if (failure.empty() && !ReadList(request->Body(), url)) failure = "it names no archive";
        if (failure.empty()) break;
        TellFailure(url, failure);
        // The text goes in as an argument and not as the format, so braces in a URL or a reply are
        // not taken for placeholders.
        Logger::Error("{0}", "[AutoUpdate] OnDownAutoUpdateList Failed Url: " + url + "\n" + failure);
        if (!CdnBases::GetNextUrl(url)) {
            Logger::Error("{0}", "[AutoUpdate] download version error Url:" + url);
            OnlyQuit(ListFailed, TextOf(NoServer));
            co_return;
        }
    }
    co_await QuerySize();
}

// Reads one line with commas, the archive's name first and its MD5 second. Two fields are enough;
// any count but three is logged. Returns false, with the members unchanged, when there are fewer
// than two or the name is refused.
bool Updater::ReadList(const std::string& list, const std::string& url) {
    // Cuts blanks and line ends at the end, which would otherwise stick to the last field. For a
    // list of nothing else, npos + 1 wraps to 0 and the text becomes empty.
    const auto fields = engine::Split(list.substr(0, list.find_last_not_of(" \r\n") + 1), ',');
    if (fields.size() != 3)
        Logger::Error("{0}", "[AutoUpdate] Md5List 文件格式错误, 文件内容: " + list + " Url: " + url);
    if (fields.size() < 2) return false;
    // The name comes from a server, so it has to stay below the archive folder and be a file: a
    // name that ends in a slash or is an existing folder is refused.
    const auto file = engine::PathBelow(ArchiveFolder(), fields[0]);
    if (!file || !file->has_filename() || std::filesystem::is_directory(*file)) {
        Logger::Error("{0}", "[AutoUpdate] The archive may not be named " + fields[0]);
        return false;
    }
    downloadFilePath = *file;
    // Spares a file of the same name: it may be a half download, whose length QuerySize counts as
    // already fetched.
    DropArchives(downloadFilePath);
    downloadFileMD5 = engine::Lower(fields[1]);
    downloadUrl = HttpFilePrefix + fields[0];
    engine::LogInfo("自动更新下载地址: " + downloadUrl);
    engine::LogInfo("自动更新文件保存路径: " + downloadFilePath.string());
    return true;
}

Routine Updater::QuerySize() {
    // AskSize leaves the size alone when it gets no answer, so an old value would end the loop
    // below without a server having replied.
    downloadFileSize = 0;
    for (;;) {
        co_await AskSize();
        if (downloadFileSize > 0) break;
        if (!CdnBases::Change2NextURL(downloadUrl)) {
            OnlyQuit(ListFailed, TextOf(NoServer));
            co_return;
        }
    }
    std::error_code missing;
    // The overload with an error code does not throw; without a file on disk the length counts as
    // 0.
    const auto length = std::filesystem::file_size(downloadFilePath, missing);
    std::int64_t have = missing ? 0 : static_cast<std::int64_t>(length);
    if (have > downloadFileSize) {
        // The server has another archive under that name by now.
        DropArchives();
        have = 0;
    }
    GameStart::SetStartEnable(false);
    ShowUpdateInfo(have, downloadFileSize);
    ShowWifiTip(have, downloadFileSize);
}

// Fetches only the headers. An error or a Content-Length that is not a number leaves the size as
// it was, which QuerySize takes as a reason to change the server.
Routine Updater::AskSize() {
    const auto request = engine::WebRequest::Start({.address = downloadUrl, .onlyHead = true});
    co_await engine::Until(request);
    const auto size = engine::ParseInteger(request->Header("Content-Length"));
    if (!request->Error().empty() || !size) co_return;
    downloadFileSize = *size;
    engine::LogInfo("下载总大小: " + std::to_string(downloadFileSize));
}

// When the size cannot be had, the former one stays and the download is tried with it.
Routine Updater::DownloadAgain() {
    // A wrong size may be why the last attempt failed.
    co_await AskSize();
    co_await BeginDownload();
}

// Asks about what is still to be fetched: with 30 MB on disk out of 100 MB the text says 70.00.
// The download starts only on agreement; refusing quits.
void Updater::ShowWifiTip(std::int64_t fileSize, std::int64_t totalSize) {
    const std::string text = TextOf(AskBeforeSize) + MegaBytes(totalSize - fileSize) + TextOf(AskAfterSize);
    const auto agree = [this] {
        mView.ShowBackground();
        Start(BeginDownload());
    };
    mView.MessageBox({.title = TextOf(Hint),
                      .content = text,
                      .type = MessageBoxType::MESSAGEBOX_YESNO,
                      .yesAction = WhileAlive(agree),
                      .noAction = Quit});
}

// For 30 MB of 100 MB it shows 30.00M/100.00M and a bar at 0.3. A total of 0 counts as done, which
// avoids a division by zero.
void Updater::UpdateUIProgress(std::int64_t downloadSize, std::int64_t totalSize) {
    const float done = totalSize > 0 ? static_cast<float>(downloadSize) / static_cast<float>(totalSize) : 1;
    mView.DisplayProgress(MegaBytes(downloadSize) + "M/" + MegaBytes(totalSize) + "M", done);
}

void Updater::ShowUpdateInfo(std::int64_t downloadSize, std::int64_t totalSize) {
    UpdateUIProgress(downloadSize, totalSize);
    mView.InitCharacterTips();
}

// Runs the download job and follows it frame by frame. A failed transfer leaves the file where it
// is and offers another try; a complete but invalid file goes to RefuseArchive, which deletes it
// first.
Routine Updater::BeginDownload() {
    using State = DownloadJob::EDownloadState;
    std::error_code ignored;
    std::filesystem::create_directories(downloadFilePath.parent_path(), ignored);
    co_await engine::Seconds(0.1);
    // Missing when the disk was full at the start: the next one would drop what is downloaded until then.
    TTF::CopyLuaDatabase(Define::GameVerFileName);

    engine::LogInfo("[AutoUpdate] Begin DowndLoad Url: " + downloadUrl);
    const DownloadOrder order{downloadUrl, downloadFilePath, downloadFileSize, downloadFileMD5};
    std::unique_ptr<DownloadJob> job;
    // A job that cannot be created leaves the pointer null. The loop is then skipped, and the case
    // is handled below like a failed download.
    try {
        job = std::make_unique<DownloadJob>(order);
    } catch (...) {
        Logger::Error("update archive: {0}", engine::CaughtText());
    }
    bool isHalfTold = false;
    while (job && job->State() == State::DOWNLOAD_PROGRESS) {
        UpdateUIProgress(job->FileLength(), downloadFileSize);
        // The flag makes this event go out once per attempt: at a size of 100 bytes, in the first
        // frame that sees 50 or more.
        if (!isHalfTold && job->FileLength() >= downloadFileSize / 2) {
            isHalfTold = true;
            SendCustomEvent("custom_update50");
        }
        co_await engine::EndOfFrame();
    }

    if (!job || job->State() == State::DOWNLOAD_ERROR) {
        Logger::Error("{0}", "[AutoUpdate] DowndLoad Error Url: " + downloadUrl);
        TellFailure(downloadUrl, "DowndLoad Error");
        AskAgain(ArchiveFailed, DownloadFailed, [this] { Start(DownloadAgain()); });
        co_return;
    }
    engine::LogInfo("[AutoUpdate] End DowndLoad Url: " + downloadUrl);
    // Asked only once the job is neither in progress nor in error.
    if (!job->IsValid()) {
        RefuseArchive();
        co_return;
    }
    SendCustomEvent("custom_update100");
    Tell(SDKLogId::resource_update_success, "dataPath", downloadUrl, "success");
    Start(UnzipFile());
}

// With the default empty path nothing is equivalent, so every listed file goes. Errors are
// ignored: a file that cannot be deleted now does not hold up the update.
void Updater::DropArchives(const std::filesystem::path& except) {
    for (const auto& file : TTF::GetFiles(ArchiveFolder(), "*")) {
        std::error_code ignored;
        if (!std::filesystem::equivalent(file, except, ignored)) std::filesystem::remove(file, ignored);
    }
}

// Deletes before it asks, so that the retry cannot build on the bad file.
void Updater::RefuseArchive() {
    DropArchives();
    AskAgain(ArchiveFailed, ArchiveInvalid, [this] { Start(DownloadAgain()); });
}

Routine Updater::UnzipFile() {
    const std::string archive = downloadFilePath.string();
    Tell(SDKLogId::resource_unzip_start, "dataName", archive, "unzip-start");
    mView.DisplayProgress(TextOf(UnpackingBegins), 0);
    // Gives the view a frame to show the text before the job starts.
    co_await engine::EndOfFrame();

    // The job belongs to this routine's frame. If that is destroyed early, the job's destructor
    // cancels the unpacking and waits for its thread.
    const auto job = std::make_unique<UnzipJob>(downloadFilePath);
    for (bool isSeen = false; !isSeen;) {
        // Completion is read before the progress. Once it is seen, the progress shown after it is
        // the final one, and the loop ends after that frame.
        isSeen = job->IsComplete();
        mView.DisplayProgress(TextOf(Unpacking), job->Progress());
        co_await engine::EndOfFrame();
    }
    if (!job->Failure().empty()) {
        Logger::Error("{0}", "[AutoUpdate] " + job->Failure());
        Tell(SDKLogId::resource_unzip_fail, "dataName", archive, "unzip-fail");
        // Whoever has made room may have deleted the archive.
        AskAgain(ArchiveFailed, DownloadFailed, [this] { Start(DownloadAgain()); });
        co_return;
    }
    co_await engine::EndOfFrame();
    mView.DisplayProgress(TextOf(UnpackingEnds), 1);
    co_await engine::EndOfFrame();
    Tell(SDKLogId::resource_unzip_success, "dataName", archive, "unzip-success");
    RestartLoader();
}

// Tries the new files before they are accepted. If the restart fails or a needed asset does not
// load, Keep is not called, so the old files come back with the next start, and the player can
// fetch the archive anew.
void Updater::RestartLoader() {
    const auto fail = [this](const std::string& text) {
        engine::LogError(text);
        RefuseArchive();
    };
    const auto check = [this] {
        for (const char* needed : NeededToStart) {
            // Stays false unless the callback receives an asset, so a failed load counts as
            // damaged.
            bool isThere = false;
            MBundleManager::Instace->LoadSync(needed, [&](const auto& asset) { isThere = asset != nullptr; });
            // Comes before the result is looked at, so the trial load is released in both cases.
            MBundleManager::Instace->Unload(needed);
            if (isThere) continue;
            Logger::Error("The update has a damaged {0}", needed);
            return RefuseArchive();
        }
        UpdateAllOver();
    };
    vessa::Assets::Restart(WhileAlive(check), WhileAlive(fail));
}

// Called once all needed assets have loaded. Keep makes the new files final, and only then may the
// archive go.
void Updater::UpdateAllOver() {
    // Until then the archive spares another download.
    engine::Replacement::Keep(Define::AutoUpdateDownLoadPath());
    DropArchives();
    OnAutoUpdateEnd(0);
}

// The common end, with or without an update. For two languages part of the resources may still be
// loading in the background; the player is then told how much is left. Otherwise the view goes on
// at once.
void Updater::OnUpdateFinish() {
    const bool loadsInBackground = Define::language == "Jp" || Define::language == "Cn";
    if (!loadsInBackground || AndroidHelper::LBIsDownloadFinished()) return mView.startup();
    // What is left, in megabytes: 52428800 bytes in total with 20971520 loaded give 30.
    const auto left = static_cast<float>(
        static_cast<double>(AndroidHelper::LBGetTotalSize() - AndroidHelper::LBGetCurrentDlSize()) / MegaByte);
    engine::LogInfo("mbSize: " + engine::ToText(left));
    const std::array<engine::FormatArgument, 1> arguments{left};
    // Startup waits for the button, and the download of the rest is opened just before it.
    const auto agree = [this] {
        if (Game::Instance) Game::Instance->openDownload();
        mView.startup();
    };
    mView.MessageBox({.title = TextOf(RestTitle),
                      .content = engine::FormatTolerant(TextOf(RestComesLater), arguments),
                      .type = MessageBoxType::MESSAGEBOX_YES,
                      .yesAction = WhileAlive(agree),
                      .yesTitle = "OK"});
}

}  // namespace client
