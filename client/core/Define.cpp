/*
 * Works on the global version fields and server addresses. SetGameVersion fills the six fields,
 * VersionText joins them for display, and GetDirectory chooses a server by channel and language,
 * so its answer depends on the version being set first. The event names and the folder for
 * downloaded updates are also here.
 */
#include "client/core/Define.h"

#include <utility>

#include "engine/base/Files.h"

namespace client::Define {

// Each key is the enumerator's name with hyphens for underscores. A new enumerator needs its own
// entry.
const std::map<SDKLogId, std::string> SDKLogIdLogKeyDic = {
    {SDKLogId::role_item_update, "role-item-update"},
    {SDKLogId::role_prop_update, "role-prop-update"},
    {SDKLogId::role_item_prop_update, "role-item-prop-update"},
    {SDKLogId::role_card_prop_update, "role-card-prop-update"},
    {SDKLogId::role_income_update, "role-income-update"},
    {SDKLogId::role_task, "role-task"},
    {SDKLogId::role_stage, "role-stage"},
    {SDKLogId::role_act, "role-act"},
    {SDKLogId::resource_update_start, "resource-update-start"},
    {SDKLogId::resource_update_success, "resource-update-success"},
    {SDKLogId::resource_update_fail, "resource-update-fail"},
    {SDKLogId::resource_unzip_start, "resource-unzip-start"},
    {SDKLogId::resource_unzip_success, "resource-unzip-success"},
    {SDKLogId::resource_unzip_fail, "resource-unzip-fail"},
};

void SetGameVersion(std::string newLanguage, std::string newPlatform, std::string newChannel, std::string newBigVersion,
                    std::string newSmallVersion, std::string newSvnVersion) {
    language = std::move(newLanguage);
    platform = std::move(newPlatform);
    channel = std::move(newChannel);
    bigVersion = std::move(newBigVersion);
    smallVersion = std::move(newSmallVersion);
    svnVersion = std::move(newSvnVersion);
}

// With "Cn", "android", "main", "1.2.0", "15" and "300" this gives
// "GameVersion:Cn.android.main.1.2.0.15.300".
std::string VersionText() {
    return "GameVersion:" + language + "." + platform + "." + channel + "." + bigVersion + "." + smallVersion + "." +
           svnVersion;
}

Directory GetDirectory(DirectoryType type) {
    const DirectoryAddresses& all = directoryAddresses;
    // Checked before the type, so the test channel gets the test directory even when the official
    // one is asked for.
    if (type == DirectoryType::Test || channel == TestChannel) return {all.TestDirectoryIP, DirectoryPort};
    if (type != DirectoryType::Official) return {"", -1};
    // The pairs refer to the global strings and copy none of them; only the chosen address is
    // copied into the result.
    const std::pair<std::string_view, const std::string&> byLanguage[] = {
        {"Tw", all.TWOfficialDirectoryIP}, {"TwTest", all.TWTestDirectoryIP}, {"Jp", all.JPOfficialDirectoryIP},
        {"JpTest", all.JPTestDirectoryIP}, {"Cn", all.CNOfficialDirectoryIP}, {"CnTest", all.CNTestDirectoryIP},
    };
    for (const auto& [code, address] : byLanguage)
        if (code == language) return {address, DirectoryPort};
    // A language that is not in the table, such as the empty one before the version is read, falls
    // back to the test directory.
    return {all.TestDirectoryIP, DirectoryPort};
}

std::filesystem::path AutoUpdateDownLoadPath() {
    const auto folder = engine::AppFolders().persistent / CacheResDir;
    std::error_code ignored;
    // This overload reports failure through the error code and does not throw, and a folder that
    // already exists is no error.
    std::filesystem::create_directories(folder, ignored);
    return folder;
}

}  // namespace client::Define
