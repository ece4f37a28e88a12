#pragma once

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>
#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

/// The client's own constants: its version, the places of its servers and files, and numbers that many parts share.
namespace client::Define {

// The version, empty until it is read.

/// Language and region: "Cn", "CnTest", "Tw", "TwTest", "Jp", "JpTest".
inline std::string language;
inline std::string platform;
inline std::string channel;
/// The version of the package: three numbers with dots between them.
inline std::string bigVersion;
/// The version of the resources, which updates raise.
inline std::string smallVersion;
/// The revision of the sources.
inline std::string svnVersion;

/// Before anything is read of the updates: brings back the files that an update was about to replace when the client
/// was ended.
void UndoUnfinishedUpdate();
/// Reads the version from what the last update left or, when the package is newer, from the package, and then forgets
/// the updates. Without a readable version all fields stay as they are.
void InitGameVersion();
/// Whether there are updates that InitGameVersion will not forget.
bool HasUpdates();
/// Deletes what updates have brought and reads the version of the package.
void DropUpdates();
void SetGameVersion(std::string language, std::string platform, std::string channel, std::string bigVersion,
                    std::string smallVersion, std::string svnVersion);
/// "GameVersion:" and the whole version, as the first screens show it.
std::string VersionText();

// Servers.

enum class DirectoryType : std::int32_t { Test = 0, Official = 1 };
BOOST_DESCRIBE_ENUM(DirectoryType, Test, Official)
inline DirectoryType directoryType = DirectoryType::Test;
/// "host:port", as the directory server names them.
inline std::string gameVersionAddress;
inline std::string gameServerAddress;

/// Where the directory servers of this deployment are.
struct DirectoryAddresses {
    std::string TestDirectoryIP = "127.0.0.1";
    std::string TWOfficialDirectoryIP = "127.0.0.1";
    std::string TWTestDirectoryIP = "127.0.0.1";
    std::string JPOfficialDirectoryIP = "127.0.0.1";
    std::string JPTestDirectoryIP = "127.0.0.1";
    std::string CNOfficialDirectoryIP = "127.0.0.1";
    std::string CNTestDirectoryIP = "127.0.0.1";
    BOOST_DESCRIBE_CLASS(DirectoryAddresses, (),
                         (TestDirectoryIP, TWOfficialDirectoryIP, TWTestDirectoryIP, JPOfficialDirectoryIP,
                          JPTestDirectoryIP, CNOfficialDirectoryIP, CNTestDirectoryIP),
                         (), ())
};
inline DirectoryAddresses directoryAddresses;
inline std::int32_t DirectoryPort = 19000;
/// Builds of this channel start only when the player has accepted the platform's agreement. Empty for none.
inline std::string AgreementChannel;
/// Builds of this channel always ask the test directory.
inline constexpr std::string_view TestChannel = "ZazudIduviz";

struct Directory {
    std::string address;
    std::int32_t port;
};
/// By channel and language. No address and port -1 for an unknown type.
Directory GetDirectory(DirectoryType type);

/// Where builds of the test channel get their updates; others ask the platform.
inline std::string UpdateBase;
/// Without it updates come over "https://" only: they bring scripts that run here.
inline bool IsPlainHttpAllowed = false;
/// Pages that testers open on their device, one after the other.
inline std::vector<std::string> TestAddresses;

// Files.

inline constexpr std::string_view CacheResDir = "temporaryCacheRes";
inline constexpr std::string_view GameVerFileName = "Game.ver";
inline constexpr std::string_view svnFileName = "SVN.ver";
/// The folder for what updates bring. It exists after the call.
std::filesystem::path AutoUpdateDownLoadPath();

// Events that the publisher's platform is told.

enum class SDKLogId : std::int32_t {
    role_item_update = 9,
    role_prop_update = 10,
    role_item_prop_update = 13,
    role_card_prop_update = 14,
    role_income_update = 91,
    role_task = 1001,
    role_stage = 1002,
    role_act = 1003,
    resource_update_start = 4001,
    resource_update_success = 4002,
    resource_update_fail = 4003,
    resource_unzip_start = 4004,
    resource_unzip_success = 4005,
    resource_unzip_fail = 4006
};
extern const std::map<SDKLogId, std::string> SDKLogIdLogKeyDic;

// Shared numbers.

inline constexpr int ResourceThreadCnt = 4;
/// Megabytes of free memory below which PlatformListener reports that it runs low.
inline constexpr int LowMemorySize = 1000;
inline constexpr int MaxModelCountPerFrame = 5;
/// Materials of fight cells and of the arrow.
inline constexpr int CellWhite = 0, CellGreen = 1, CellRed = 2, CellBlue = 3, Arrow = 4;
/// Frames for which touches rest after a pinch.
inline constexpr int ZoomWaitCount = 3;
inline constexpr float GyroscopeXLimit = 5, GyroscopeYLimit = 5;
inline constexpr float GyroscopeXSpeed = 30, GyroscopeYSpeed = 30;

}  // namespace client::Define
