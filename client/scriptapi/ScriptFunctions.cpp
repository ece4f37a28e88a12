#include "client/scriptapi/ScriptFunctions.h"

#include <chrono>

#include "client/core/Define.h"
#include "client/core/GameSetting.h"
#include "client/core/Random.h"
#include "client/lua/HostTable.h"
#include "client/resources/AndroidHelper.h"
#include "client/resources/MBundleManager.h"
#include "client/scriptapi/CacheFiles.h"
#include "client/scriptapi/Dates.h"
#include "client/scriptapi/MemberProbe.h"
#include "client/tables/TableDataMangaer.h"
#include "engine/base/Log.h"
#include "engine/platform/Preferences.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

using Int = Strict<int>;
using Real = Strict<double>;
using OptionalText = std::optional<std::string>;

/// The rules of functions about dates. `isCountRaised`: the script gets the error of a wrong number of arguments.
constexpr HostRules Dated(const char* log, bool isCountRaised) {
    return {.count = 1,
            .onError = OnError::Swallow,
            .onWrongCount = isCountRaised ? std::optional(OnError::Raise) : std::nullopt,
            .log = log};
}

}  // namespace

const HostTable GeneralFunctions = {
    "EngineFunction",
    OnError::Raise,
    {
        // milliseconds = EngineFunction.GetTickCount(): since the system started; begins again after 25 days
        {"GetTickCount",
         {.count = 0},
         [] {
             using namespace std::chrono;
             const auto time = steady_clock::now().time_since_epoch();
             return static_cast<std::int32_t>(duration_cast<milliseconds>(time).count());
         }},
        // EngineFunction.SaveData2File(key, text): raises an error when it cannot be saved
        {"SaveData2File",
         {.count = 2},
         [](std::string key, std::string text) {
             engine::Preferences& preferences = engine::Preferences::Current();
             preferences.SetText(key, std::move(text));
             if (!preferences.Save()) throw std::runtime_error("The preferences cannot be saved.");
         }},
        // text = EngineFunction.GetData2File(key)
        {"GetData2File", {.count = 1}, [](std::string key) { return engine::Preferences::Current().Text(key); }},
        // tier = EngineFunction.FirstLoginSetting(): 1 for the best devices, 3 for the weakest
        {"FirstLoginSetting", [] { return GameSetting::CheceGameQuality(); }},
        // year, month, day, hour, minute, second = EngineFunction.CBToDateTime(packed)
        {"CBToDateTime", Dated("CBToDateTime  Ex= {0}", true), [](Real packed) { return Dates::Split(packed); }},
        // seconds = EngineFunction.RealtimeSinceStartup()
        {"RealtimeSinceStartup",
         {.onError = OnError::Swallow, .log = "RealtimeSinceStartup  Ex= {0}"},
         [] { return static_cast<float>(engine::Time().Real()); }},
        // ticks, now, minutes = EngineFunction.GetTimeSynInfo(packed): what the server sent as a packed date, and the
        // present one, both as universal ticks of 100 ns; the local time is so many minutes ahead
        {"GetTimeSynInfo", Dated("GetTimeSynInfo  Ex= {0}", false), [](Real ticks) { return Dates::Compare(ticks); }},
        // packed = EngineFunction.TicksToBinary(ticks)
        {"TicksToBinary", Dated("TicksToBinary  Ex= {0}", false), [](Real ticks) { return Dates::ToPacked(ticks); }},
        // ticks = EngineFunction.BinaryToTicks(packed)
        {"BinaryToTicks", Dated("BinaryToTicks  Ex= {0}", false), [](Real packed) { return Dates::ToTicks(packed); }},
        // year, month, day, hour, minute, second = EngineFunction.SBToDateTime(ticks)
        {"SBToDateTime", Dated("SBToDateTime  Ex= {0}", true),
         [](Real ticks) { return Dates::Split(Dates::ToPacked(Dates::ToTicks(ticks))); }},
        // EngineFunction.GameSettingChange("Reflex", "1"): applies it, and keeps it from one run to the next. The keys
        // stand under "Settings"
        {"GameSettingChange",
         [](std::string key, std::string value) {
             GameSetting::Instance->SetChange(key, value);
             // Saved with all others at the end of the frame. A full disk must not keep the scripts from loading.
             engine::Preferences::Current().SetText(key, std::move(value));
         }},
        // value = EngineFunction.GetGameSetting(key): applies what was kept
        {"GetGameSetting",
         {.count = 1,
          .explain =
              [](const HostCall& call) {
                  if (const auto key = call.Read<OptionalText>(1)) Logger::Error("{0}", *key);
              }},
         [](std::string key) {
             const engine::Preferences& preferences = engine::Preferences::Current();
             const std::string value = preferences.Text(key);
             if (preferences.Has(key)) GameSetting::Instance->SetChange(key, value);
             return value;
         }},
        // language, platform, channel, bigVersion, smallVersion, sourceVersion = EngineFunction.ReadVersionInfo()
        {"ReadVersionInfo",
         {.count = 0},
         [] {
             return std::tuple(Define::language, Define::platform, Define::channel, Define::bigVersion,
                               Define::smallVersion, Define::svnVersion);
         }},
        // EngineFunction.PlayPostEffect(…): does nothing any more
        {"PlayPostEffect", [] {}},
        // EngineFunction.WriteFileData("Notes/Today.lua", text, mode): mode 1 appends. See CacheFiles.h.
        {"WriteFileData",
         [](OptionalText path, std::string text, Int mode) {
             if (path) CacheFiles::Write(*path, text, mode == 1);
         }},
        // text = EngineFunction.ReadFileData("Notes/Today.lua"), or nothing
        {"ReadFileData", [](OptionalText path) { return path ? CacheFiles::Read(*path) : std::nullopt; }},
        // there = EngineFunction.IsLBExistsFile(path): among what the platform has loaded beside the game
        {"IsLBExistsFile",
         [](OptionalText path) {
             const std::string folder = AndroidHelper::LBGetResCachePath();
             engine::LogInfo("LBDir:" + folder);
             return path ? std::optional(CacheFiles::Exists(folder, *path)) : std::nullopt;
         }},
        // count = EngineFunction.GetFilesCount("Notes"): of the scripts there
        {"GetFilesCount",
         [](OptionalText folder) { return folder ? std::optional(CacheFiles::CountScripts(*folder)) : std::nullopt; }},
        // EngineFunction.DeleteDirectoryFiles("Notes")
        {"DeleteDirectoryFiles",
         [](OptionalText folder) {
             if (folder) CacheFiles::DeleteFiles(*folder);
         }},
        // EngineFunction.GetInfoByPath("Object/Child/member"): the answer comes to GetInfoByPathResult
        {"GetInfoByPath", Quiet, [](std::string path) { GetInfoByPath(path); }},
        // settings = EngineFunction.GetGameSettingData()
        {"GetGameSettingData", Quiet,
         [] {
             const GameSetting& settings = *GameSetting::Instance;
             return std::map<std::string, bool>{{"isEnableGuidance", settings.IsEnableGuidance},
                                                {"IsEnableFunctionTip", settings.IsEnableFunctionTip},
                                                {"UpdateEnable", settings.UpdateEnable},
                                                {"IsNetMessageDebug", settings.IsNetMessageDebug}};
         }},
        // EngineFunction.SetMultiTouchEnableState(on): does nothing any more
        {"SetMultiTouchEnableState", Quiet, [](bool) {}},
        // number = EngineFunction.FightSeedRandom(mode, n, [m]): between n and m; without m below n, or with mode 0 a
        // new seed. Always the lowest before the first seed
        {"FightSeedRandom", Quiet,
         [](HostCall& call, int mode, unsigned n) -> std::optional<std::tuple<int>> {
             if (call.Count() < 2) {
                 Logger::Error("获取随机数参数数量不够");
                 return std::nullopt;
             }
             const auto first = static_cast<int>(n);
             if (call.Count() > 2) return RandomSeed::Random(first, call.Read<int>(3));
             if (mode != 0) return RandomSeed::Random(first);
             RandomSeed::SetSeed(n);
             return 0;
         }},
        // channel = EngineFunction.GetChannelData()
        {"GetChannelData", Quiet, [] { return GameSetting::Channel; }},
        // EngineFunction.SyncTransforms(on): nothing, colliders always are where their nodes are
        {"SyncTransforms", Quiet, [](bool) {}},
        // EngineFunction.EngineLog(…): does nothing any more
        {"EngineLog", Quiet, [] {}},
        // EngineFunction.OnSetIosMaskActive(on): nothing on this platform
        {"OnSetIosMaskActive", Quiet, [](bool) {}},
        // EngineFunction.UnloadUnusedAssets()
        {"UnloadUnusedAssets",
         [] {
             if (MBundleManager::Instace) MBundleManager::Instace->UnloadUnusedAssets();
         }},
        // false = EngineFunction.IsEditorPlatform()
        {"IsEditorPlatform", [] { return false; }},
        // row = EngineFunction.GetLuaTable(tableName, id), or nil
        {"GetLuaTable", Quiet,
         [](HostCall& call, std::string tableName, int id) {
             TableDataMangaer::LuaGetValues(call.State(), tableName, id);
             if (lua_gettop(call.State()) == call.Count()) lua_pushnil(call.State());
             return Pushed{1};
         }},
    },
    /*isLiteral=*/true};

}  // namespace client
