/*
 * Builds the table of native functions that Lua scripts call by name. An entry joins a name,
 * optional rules for argument count and errors, and a lambda whose parameters are filled from the
 * script's arguments in order; most lambdas hand these on to an instance such as UIRootLua,
 * LoadingLogic or PlatformHelper. Network calls pass through Encode, which turns a Lua table into
 * bytes, and then Send. Settings pass through Keep into the preferences, from where GetGameSetting
 * applies them again. Entries that use an Instance without testing it need that object to exist
 * before scripts call them. ConnectScriptApi offers the finished table to LuaBinder.
 */
#include "client/scriptapi/EngineFunction.h"

#include <chrono>

#include "client/codec/ScriptMessages.h"
#include "client/codec/TarvoProtocol.h"
#include "client/core/Define.h"
#include "client/core/Game.h"
#include "client/core/GameLayer.h"
#include "client/core/GameSetting.h"
#include "client/core/Random.h"
#include "client/core/TimeDispatcher.h"
#include "client/loading/LoadingLogic.h"
#include "client/lua/HostTable.h"
#include "client/lua/LuaBinder.h"
#include "client/lua/LuaCall.h"
#include "client/lua/LuaDLLEx.h"
#include "client/lua/TarvoLua.h"
#include "client/net/NetManager.h"
#include "client/net/contracts/Contract.h"
#include "client/platform/GameInfoLog.h"
#include "client/platform/PlatformHelper.h"
#include "client/resources/AndroidHelper.h"
#include "client/resources/MBundleManager.h"
#include "client/scriptapi/CacheFiles.h"
#include "client/scriptapi/Connecting.h"
#include "client/scriptapi/Dates.h"
#include "client/scriptapi/MemberProbe.h"
#include "client/tables/TableDataMangaer.h"
#include "client/tables/TableHelper.h"
#include "client/ui/UIRootLua.h"
#include "client/ui/binding/LuaBindManager.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/platform/Device.h"
#include "engine/platform/Preferences.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetCamera.h"

namespace client {
namespace {

using Text = Strict<std::string>;
using Int = Strict<int>;
using Real = Strict<double>;
using OptionalText = std::optional<std::string>;
using Texts = std::vector<std::string>;
using Ints = std::vector<int>;

// Takes the place of the table's OnError::Raise in entries whose failure, such as the throw in
// Missing, is not to interrupt the calling script.
constexpr HostRules Quiet{.onError = OnError::Swallow};

/// The part of the client that does this is not there yet.
[[noreturn]] void Missing(const char* service) {
    // Thrown instead of returned, so that the rules of the entry decide what the script notices:
    // under Quiet it is swallowed, while ReplayGameClear has no rules of its own and falls under
    // the table's Raise.
    throw std::logic_error("This client has no " + std::string(service) + " yet.");
}

// Messages.

std::string Encode(const std::string& className, TableValue table) {
    // TableValue carries a Lua state and a stack index, not a copy of the contents, so this has to
    // run while the table still lies at that index, that is during the host call.
    const TarvoProtocol& protocol = TarvoProtocol::Instance();
    // The schema must be found before the table is read, because luaGetTable2 takes it to read the
    // Lua values. The same class name then goes to TestLua3, so one name governs both steps.
    const ProtocolRecord* schema = protocol.GetProtoBufType(className);
    return protocol.TestLua3(className, LuaDLLEx::luaGetTable2(table.state, table.index, schema));
}

// The payload is taken by value and moved into the message, so a caller that passes a temporary,
// as NewNetCall does, causes no copy of the bytes here.
void Send(unsigned packetId, unsigned funcId, int serviceType, std::string payload) {
    // Without a network manager the message is dropped without an error, and nothing is queued for
    // later.
    if (!NetManager::Instance) return;
    // The two ids have the same type and stand in the other order in the parameter list, so naming
    // the members is what keeps them from being exchanged unnoticed.
    NetManager::Instance->SendMessage({.Type = ServiceBase::CS,
                                       .ServiceType = serviceType,
                                       .FuncId = funcId,
                                       .PacketId = packetId,
                                       .Data = std::move(payload)});
}

/// As far as the arguments could be read.
void LogFailedCall(const HostCall& call) {
    // Arguments are numbered from 1, as in NewNetCall: 2 is the function id, 3 the service type, 4
    // the class name. lua_type tells a real number from a text that merely looks like one, and the
    // class name is read only if the service type before it was a number.
    const bool hasService = lua_type(call.State(), 3) == LUA_TNUMBER;
    // NewNetCall(7, 1203, 2, "Bag", t) is logged as FuncId=1203 type=Bag; with a text as third
    // argument the type stays empty.
    Logger::Error("NewNetCall Error! FuncId={0} type={1}", call.Read<unsigned>(2),
                  hasService ? call.Read<std::string>(4) : "");
}

// Scripts and settings.

void Include(const std::string& names, bool force) {
    // The scripts run from left to right, so one may rely on those named before it. An exception
    // from one of them leaves the loop and the rest are not run.
    for (const std::string& name : engine::Split(names, '|')) TarvoLua::instance().IncludeLua(name, force);
}

// Shared by SaveData2File and GameSettingChange, so both write into the same set of keys: a script
// that saves data under the name of a setting replaces what is kept for that setting.
void Keep(const std::string& key, const std::string& value) {
    engine::Preferences& preferences = engine::Preferences::Current();
    preferences.SetText(key, value);
    // Save reports failure only by its result. The exception makes it visible to the script, but
    // the SetText before it is not undone.
    if (!preferences.Save()) throw std::runtime_error("The preferences cannot be saved.");
}

// Windows.

/// Widgets alone, or everything else as well as before.
void LetWidgetsHearTouches(bool heard) {
    const auto camera = UIRootLua::Instance->UiCamera->Get<engine::WidgetCamera>();
    const std::uint32_t widgets = GAMELAYER::Mask(GAMELAYER::UI);
    // The two cases are not mirror images: true replaces the whole mask, false only clears the
    // widget bits. If the widget mask were 0x20 and the camera had 0x120, false would leave 0x100
    // and true would give 0x20.
    camera->eventReceiverMask = heard ? widgets : camera->eventReceiverMask & ~widgets;
}

/// Does nothing without a UI root.
template <class... Parameters, class... Arguments>
void OnUiRoot(void (UIRootLua::*operation)(Parameters...), Arguments... arguments) {
    // Parameters and Arguments are deduced separately, so that a value from a script may still
    // convert to the type the operation declares. Dereferencing first and then using .* works for
    // a plain pointer and also for a smart pointer without an operator ->*.
    if (const auto root = UIRootLua::Instance) ((*root).*operation)(arguments...);
}

// The platform.

constexpr int UserCenterText = 671200, GiftCodeText = 671202;

/// One channel has no screens of its own: there the game shows a text, if it has one.
bool TellInTipWindow(int textId) {
    const auto text = TTF::getLocalText(textId);
    // Both conditions have to hold. False tells UserCenter and CheckGiftCode to go on to the
    // platform's own screen, which therefore also happens on this channel when the text is
    // missing.
    if (!text || GameSetting::Channel != "ZazudIduviz") return false;
    LuaCall::Do(LuaFunc::UICommonTipsWindowFunction, *text);
    return true;
}

// For the entries that convert a single time value. Exceptions, such as the one Dates::Split
// throws beyond year 9999, are swallowed and reported with the given log text. The two entries
// that return six date parts pass true, so that a wrong number of arguments is raised in the
// script all the same; for the others std::nullopt sets no separate rule.
constexpr HostRules Dated(const char* log, bool isCountRaised) {
    return {.count = 1,
            .onError = OnError::Swallow,
            .onWrongCount = isCountRaised ? std::optional(OnError::Raise) : std::nullopt,
            .log = log};
}

}  // namespace

// The names are a contract with the scripts: correcting a spelling such as CpoyText or
// ExcuteGuidBtn would break the scripts that call it. The order of a lambda's parameters is
// equally binding, which is why arguments that are no longer used remain as unnamed parameters.
const HostTable EngineFunction = {
    "EngineFunction",
    OnError::Raise,
    {
        // EngineFunction.SetChanges({[bindingId] = value, …})
        {"SetChanges", Quiet,
         [](TableValue changes) {
             // The whole Lua table is read into a list before the bindings see any of it, so an
             // error while reading leaves them all unchanged.
             LuaBindManager::SetChanges(LuaDLLEx::luaGetDicIntObjList(changes.state, changes.index));
         }},
        // EngineFunction.LuaBindErrors(bindingId): logs what is known of it
        {"LuaBindErrors", Quiet, [](Int bindingId) { LuaBindManager::PushLogGuid(bindingId); }},

        // EngineFunction.IncludeLua("Logic/Bag|Logic/Shop"): runs these scripts
        {"IncludeLua", {.count = 1}, [](Text names) { Include(names, false); }},
        {"ForceIncludeLua", {.count = 1}, [](Text names) { Include(names, true); }},

        // EngineFunction.ConnectToGate(host, port)
        {"ConnectToGate", {.count = 2}, [](Text host, Int port) { ConnectToGate(host, port); }},
        // EngineFunction.ConnectToDirectory()
        {"ConnectToDirectory", [] { ConnectToDirectory(); }},
        // EngineFunction.ConnectToServerList()
        {"ConnectToServerList", [] { ConnectToServerList(); }},
        // EngineFunction.StopToGate()
        {"StopToGate", {.count = 0},
         [] {
             // Scripts may ask for this before a network manager exists; then there is nothing to
             // stop and no error is raised.
             if (NetManager::Instance) NetManager::Instance->Stop();
         }},
        // EngineFunction.SendMessage(frame): one that came through RecvMessage
        {"SendMessage", {.count = 1},
         [](std::shared_ptr<MessageFrame> frame) {
             // Unlike NewNetCall this encodes nothing, as the frame already holds its data. The
             // frame is shared with the script, which may keep it, so it is passed on without
             // being moved from.
             if (NetManager::Instance) NetManager::Instance->SendMessage(*frame);
         }},

        // EngineFunction.ShowUI(name, x, y, z, swallow, layer, showBackground, hideSceneCamera, uiId)
        {"ShowUI",
         [](Text name, Int x, Int y, Int z, Int swallow, Int layer, Int showBackground, Int hideSceneCamera, Int uiId) {
             // The layer is the script's sixth argument but goes first here, while the others keep
             // their order. Take care when changing this: with so many whole numbers side by side
             // the compiler cannot notice an exchange.
             UIRootLua::Instance->ShowUiByType(layer, name, x, y, z, swallow, showBackground, hideSceneCamera, uiId);
         }},
        // EngineFunction.CloseUI(name, layer, cleanResources, hideSceneCamera, cameraName)
        {"CloseUI", {.count = 5},
         [](Text name, Int layer, Int cleanResources, Int hideSceneCamera, Text cameraName) {
             // The arguments go on in the script's order, unlike in ShowUI, where the layer
             // changes its place.
             UIRootLua::Instance->CloseUI(name, layer, cleanResources, hideSceneCamera, cameraName);
         }},

        // EngineFunction.FightStartPreLoad(animations, soundIds, effects, functionWhenDone)
        {"FightStartPreLoad",
         [](Texts animations, Ints, Texts, std::string functionWhenDone) {
             // Only the animations and the callback name are passed on. The two unnamed lists,
             // sound ids and effects, hold their places so that functionWhenDone remains the
             // fourth argument.
             LoadingLogic::Instance->FightStartPreLoad(animations, functionWhenDone);
         }},
        // EngineFunction.FightEndUnLoad()
        {"FightEndUnLoad", [] { LoadingLogic::Instance->FightEndUnLoad(); }},
        // EngineFunction.PreLoadCallCavalier(animations, models, actions)
        {"PreLoadCallCavalier",
         [](Texts animations, Texts models, Texts actions) {
             LoadingLogic::Instance->PreLoadCallCavalier(animations, models, actions);
         }},
        // EngineFunction.UnLoadCallCavalier(animations, models, actions)
        {"UnLoadCallCavalier",
         [](Texts animations, Texts models, Texts actions) {
             // Takes the same three lists in the same order as PreLoadCallCavalier, so a script
             // can pass again what it had loaded.
             LoadingLogic::Instance->UnLoadCallCavalier(animations, models, actions);
         }},
        // EngineFunction.ShowLoadingNormalMode(picture, tipTextId, showBar)
        {"ShowLoadingNormalMode",
         [](std::string picture, int tipTextId, int) {
             // The third argument, showBar, is accepted but has no influence on the screen.
             if (const auto loading = LoadingLogic::Instance) loading->ShowLoadingNormalMode(picture, tipTextId);
         }},
        // EngineFunction.ShowLoadingCharacterMode(switchCharacter, isLeft, portrait, name, introduction, voiceActor,
        //                                         typeIcon, qualityIcon, scale, x, y)
        {"ShowLoadingCharacterMode",
         [](bool switchCharacter, bool isLeft, std::string portrait, std::string name, std::string introduction,
            std::string voiceActor, int typeIcon, int qualityIcon, Real scale, Real x, Real y) {
             const auto loading = LoadingLogic::Instance;
             if (!loading) return;
             // The script's long argument list is gathered into named members here, so that the
             // neighbouring texts and icon numbers cannot change places. Depth is fixed at 0, as
             // scripts give only x and y. The scale needs the cast because an initializer in
             // braces does not allow narrowing from double to float.
             loading->ShowLoadingCharacterMode(switchCharacter, {.isLeft = isLeft,
                                                                 .portrait = portrait,
                                                                 .position = {x, y, 0},
                                                                 .scale = static_cast<float>(scale),
                                                                 .name = name,
                                                                 .introduction = introduction,
                                                                 .cvName = voiceActor,
                                                                 .typeIcon = typeIcon,
                                                                 .qualityIcon = qualityIcon});
         }},
        // EngineFunction.SetPreLoad(models, animations, [soundIds, effects,
        //                           reservedModels, reservedAnimations, reservedSoundIds, reservedEffects])
        {"SetPreLoad",
         [](HostCall& call, Texts models, Texts animations) {
             // Gives an empty list for a position the script left out. The second parameter only
             // serves to deduce the type to read. With two arguments Count() is 2 and positions 5
             // to 8 all come out empty; with six arguments 5 and 6 are read, and 7 and 8 are
             // empty.
             const auto reserved = [&]<class List>(int position, List) {
                 return position <= call.Count() ? call.Read<List>(position) : List();
             };
             // Scripts name the models first, but this call takes the animations first. Both are
             // lists of texts, so an exchange would compile. Positions 3 and 4, the sound ids and
             // effects, are not read at all.
             if (const auto loading = LoadingLogic::Instance)
                 loading->SetPreLoad(animations, models, reserved(5, Texts()), reserved(6, Texts()),
                                     reserved(7, Ints()), reserved(8, Texts()));
         }},
        // EngineFunction.HideLoading()
        {"HideLoading", [] { LoadingLogic::Instance->HideLoading(); }},

        // EngineFunction.CreateTrigger(seconds, "", functionName, id): calls functionName(id) after that time
        {"CreateTrigger", {.count = 4},
         [](Int seconds, Text, Text functionName, Int id) {
             // Name and id are copied into the closure because it runs long after this host call
             // and its arguments are gone. The name reaches CallLua only when the time is up, so
             // the Lua function has to exist then, not when the trigger is created.
             const auto call = [name = functionName.value, id = id.value] { TarvoLua::instance().CallLua(name, id); };
             // The delay comes in as an int, so scripts can ask for whole seconds only, although
             // the dispatcher is given a duration in double.
             TimeInstance::instance().RegisterTimedEvent(std::chrono::duration<double>(seconds), call);
         }},
        // number = EngineFunction.GetInt(fourBytes)
        {"GetInt", {.count = 1}, [](Text bytes) { return BaseTypeByte::ReadInt(bytes.value, 0); }},
        // milliseconds = EngineFunction.GetTickCount(): since the system started; begins again after 25 days
        {"GetTickCount", {.count = 0},
         [] {
             using namespace std::chrono;
             // A steady clock is not moved when the user or the network sets the time of day, so
             // differences between two readings stay meaningful.
             const auto time = steady_clock::now().time_since_epoch();
             // The cast keeps the low 32 bits. After 2147483647 ms, which is 24 days, 20 hours and
             // 31 minutes, the next value is -2147483648, and it climbs from there through 0
             // again. Scripts must therefore expect negative values and must not assume that a
             // later reading is the larger one.
             return static_cast<std::int32_t>(duration_cast<milliseconds>(time).count());
         }},

        // EngineFunction.SaveData2File(key, text)
        {"SaveData2File", {.count = 2}, [](std::string key, std::string text) { Keep(key, text); }},
        // text = EngineFunction.GetData2File(key)
        {"GetData2File", {.count = 1}, [](std::string key) { return engine::Preferences::Current().Text(key); }},
        // tier = EngineFunction.FirstLoginSetting(): 1 for the best devices, 3 for the weakest
        {"FirstLoginSetting", [] { return GameSetting::CheceGameQuality(); }},

        // year, month, day, hour, minute, second = EngineFunction.CBToDateTime(packed)
        {"CBToDateTime", Dated("CBToDateTime  Ex= {0}", true), [](Real packed) { return Dates::Split(packed); }},
        // seconds = EngineFunction.RealtimeSinceStartup()
        {"RealtimeSinceStartup", {.onError = OnError::Swallow, .log = "RealtimeSinceStartup  Ex= {0}"},
         [] { return static_cast<float>(engine::Time().Real()); }},
        // ticks, universalNow, minutesAhead = EngineFunction.GetTimeSynInfo(ticks)
        {"GetTimeSynInfo", Dated("GetTimeSynInfo  Ex= {0}", false), [](Real ticks) { return Dates::Compare(ticks); }},
        // packed = EngineFunction.TicksToBinary(ticks)
        {"TicksToBinary", Dated("TicksToBinary  Ex= {0}", false), [](Real ticks) { return Dates::ToPacked(ticks); }},
        // ticks = EngineFunction.BinaryToTicks(packed)
        {"BinaryToTicks", Dated("BinaryToTicks  Ex= {0}", false), [](Real packed) { return Dates::ToTicks(packed); }},
        // year, month, day, hour, minute, second = EngineFunction.SBToDateTime(ticks)
        {"SBToDateTime", Dated("SBToDateTime  Ex= {0}", true),
         [](Real ticks) { return Dates::Split(Dates::ToPacked(Dates::ToTicks(ticks))); }},

        // EngineFunction.DoString(script)
        {"DoString", {.count = 1},
         [](HostCall& call, std::string script) {
             // An empty text is not run at all. Others run through the owner of this call, not
             // through TarvoLua::instance() as IncludeLua does.
             if (!script.empty()) call.Owner().DoString(script, "DoString");
         }},
        // EngineFunction.GameSettingChange(key, value): applies and keeps it
        {"GameSettingChange",
         [](std::string key, std::string value) {
             // Applied first and kept second: if SetChange throws, the value is not written and
             // GetGameSetting cannot bring it back later. If saving fails instead, the setting is
             // already in effect when the script gets the error.
             GameSetting::Instance->SetChange(key, value);
             Keep(key, value);
         }},
        // value = EngineFunction.GetGameSetting(key): applies what was kept
        {"GetGameSetting",
         {.count = 1,
          .explain =
              [](const HostCall& call) {
                  // The key is read as optional because the argument itself may be what made the
                  // call fail. It is logged through "{0}" and not as the format, so braces inside
                  // a key do no harm.
                  if (const auto key = call.Read<OptionalText>(1)) Logger::Error("{0}", *key);
              }},
         [](std::string key) {
             const engine::Preferences& preferences = engine::Preferences::Current();
             const std::string value = preferences.Text(key);
             // Reading has a side effect: this is where a setting kept in an earlier session takes
             // effect again. Has tells a kept value from a key that was never written, for which
             // Text still returns a string; such a key leaves the current setting alone.
             if (preferences.Has(key)) GameSetting::Instance->SetChange(key, value);
             return value;
         }},

        // EngineFunction.ProtoBufSerialize(className, table): calls ProtoBuftoTest(className, theSameTable)
        {"ProtoBufSerialize", Quiet,
         [](std::string className, TableValue table) {
             // The bytes are not returned to the caller but arrive as the second argument of the
             // Lua function ProtoBuftoTest. Encode finishes first, so that function is not called
             // for a table that cannot be encoded.
             PushFunction2Lua("ProtoBuftoTest", className, Encode(className, table));
         }},
        // EngineFunction.NewNetCall(packetId, functionId, serviceType, className, table)
        {"NewNetCall", {.onError = OnError::Swallow, .explain = LogFailedCall},
         [](unsigned packetId, unsigned functionId, Int serviceType, std::string className, TableValue table) {
             // Encoding happens before Send looks for a network manager, so a bad table is logged
             // even when nothing could be sent, and no incomplete message goes out.
             Send(packetId, functionId, serviceType, Encode(className, table));
         }},
        // EngineFunction.NewNetCallChat(packetId, functionId, serviceType, className, table): with what was recorded
        {"NewNetCallChat", Quiet,
         [](unsigned, unsigned, Int, std::string, TableValue) { Missing("voice recorder"); }},
        // EngineFunction.SetLogSendServer(1): from now on errors are told to the server
        {"SetLogSendServer", Quiet, [](unsigned on) { Logger::IsSendErrorMsgToServer = on == 1; }},
        // EngineFunction.LuaToProtoBuff(mode, className, table): tries the encoding, with mode 1 as a list of numbers
        {"LuaToProtoBuff", {.count = 3},
         [](int mode, std::string className, TableValue table) {
             // The script gets no result; what counts is whether encoding throws. Mode 1 also
             // decodes the bytes as Int32Array whatever className says, so it suits only tables
             // encoded in that form.
             const std::string bytes = Encode(className, table);
             if (mode == 1) Contract::Decode("Int32Array", bytes);
         }},

        // language, platform, channel, bigVersion, smallVersion, sourceVersion = EngineFunction.ReadVersionInfo()
        {"ReadVersionInfo", {.count = 0},
         [] {
             // The members of the tuple become separate results that scripts take by position. A
             // further value belongs at the end, or existing scripts would read the wrong ones.
             return std::tuple(Define::language, Define::platform, Define::channel, Define::bigVersion,
                               Define::smallVersion, Define::svnVersion);
         }},
        // EngineFunction.PlayPostEffect(…): nothing any more
        {"PlayPostEffect", [] {}},
        // EngineFunction.ReplayGameClear()
        {"ReplayGameClear", [] { Missing("scene objects"); }},

        // EngineFunction.WriteFileData("Notes/Today.lua", text, mode): mode 1 appends. See CacheFiles.h.
        {"WriteFileData",
         [](OptionalText path, std::string text, Int mode) {
             // Without a path nothing is written and no error is raised. Every mode other than 1
             // arrives as false, not just 0.
             if (path) CacheFiles::Write(*path, text, mode == 1);
         }},
        // text = EngineFunction.ReadFileData("Notes/Today.lua"), or nothing
        {"ReadFileData", [](OptionalText path) { return path ? CacheFiles::Read(*path) : std::nullopt; }},
        // there = EngineFunction.IsLBExistsFile(path): among what the platform has loaded beside the game
        {"IsLBExistsFile",
         [](OptionalText path) {
             // The folder is asked for and logged on every call, even when the script gave no
             // path.
             const std::string folder = AndroidHelper::LBGetResCachePath();
             engine::LogInfo("LBDir:" + folder);
             // Three outcomes are possible: true, false, or no value when the path is missing. The
             // optional gives both branches one type.
             return path ? std::optional(CacheFiles::Exists(folder, *path)) : std::nullopt;
         }},
        // count = EngineFunction.GetFilesCount("Notes"): of the scripts there
        {"GetFilesCount",
         [](OptionalText folder) { return folder ? std::optional(CacheFiles::CountScripts(*folder)) : std::nullopt; }},
        // EngineFunction.DeleteDirectoryFiles("Notes")
        {"DeleteDirectoryFiles",
         [](OptionalText folder) {
             // A missing folder is kept apart from an empty name, so a script that passes nil by
             // mistake deletes nothing.
             if (folder) CacheFiles::DeleteFiles(*folder);
         }},

        // EngineFunction.ShowGuidNode(index, cellIndex, stepId, animateHit)
        {"ShowGuidNode", Quiet, [](int, int, int, int) { Missing("tutorial guide"); }},
        {"ShowGuidTip", Quiet, [] { Missing("tutorial guide"); }},
        {"ShowImageGuide", Quiet, [] { Missing("tutorial guide"); }},
        {"CloseGuidCell", Quiet, [] { Missing("tutorial guide"); }},
        {"ExcuteGuidBtn", Quiet, [] { Missing("tutorial guide"); }},
        {"CloseGuidNode", Quiet, [] { Missing("tutorial guide"); }},
        // EngineFunction.CloseSubGuidNode(index)
        {"CloseSubGuidNode", Quiet, [](int) { Missing("tutorial guide"); }},
        // EngineFunction.SetNodeDic(index, shown)
        {"SetNodeDic", Quiet, [](int, bool) { Missing("tutorial guide"); }},
        // EngineFunction.SetNodeActiveTrue(index, shown)
        {"SetNodeActiveTrue", Quiet, [](int, bool) { Missing("tutorial guide"); }},
        // EngineFunction.SetOnlyDragObj(on): only objects of the scene hear touches, or only widgets
        {"SetOnlyDragObj", Quiet, [](bool on) { LetWidgetsHearTouches(!on); }},

        // EngineFunction.SendSailLine(routes)
        {"SendSailLine", Quiet, [](std::string) { Missing("sailing"); }},
        // EngineFunction.SendBoat(command)
        {"SendBoat", Quiet, [](std::string) { Missing("sailing"); }},
        // EngineFunction.SendWorlDMapMove(allowed)
        {"SendWorlDMapMove", Quiet, [](bool) { Missing("world map"); }},
        // EngineFunction.CpoyText(text)
        {"CpoyText", Quiet,
         [](std::string text) {
             // Logged before the platform is asked, so the request can be seen in the log even if
             // the copying fails.
             engine::LogInfo("__1__CpoyText____str = " + text);
             PlatformHelper::CopyText(text);
         }},
        {"UserCenter", Quiet,
         [] {
             // The tip window and the platform's screen exclude each other: the platform is asked
             // only when no tip was shown.
             if (!TellInTipWindow(UserCenterText)) PlatformHelper::UserCenter();
         }},
        {"StopLip", Quiet, [] { Missing("lip sync"); }},
        // EngineFunction.GetInfoByPath("Object/Child/member"): the answer comes to GetInfoByPathResult
        {"GetInfoByPath", Quiet, [](std::string path) { GetInfoByPath(path); }},
        // settings = EngineFunction.GetGameSettingData()
        {"GetGameSettingData", Quiet,
         [] {
             const GameSetting& settings = *GameSetting::Instance;
             // The values are copies, so changing the returned table does not change the settings.
             // Scripts must use these exact keys: the first begins with a small letter, the others
             // with a capital, and Lua gives nil for a misspelt key, which counts as false.
             return std::map<std::string, bool>{{"isEnableGuidance", settings.IsEnableGuidance},
                                                {"IsEnableFunctionTip", settings.IsEnableFunctionTip},
                                                {"UpdateEnable", settings.UpdateEnable},
                                                {"IsNetMessageDebug", settings.IsNetMessageDebug}};
         }},
        // EngineFunction.OpenDebugMode(mode): 1 shows the developers' overlay
        {"OpenDebugMode", Quiet,
         [](int mode) {
             // Set before Missing can throw, so with mode 1 the flag stays on although no overlay
             // appears. Any other mode merely clears it.
             GameSetting::Instance->IsEnableDebugMode = mode == 1;
             if (mode == 1) Missing("debug overlay");
         }},
        // EngineFunction.SetKnightCarema(on): drags move the camera of the knight list
        {"SetKnightCarema", Quiet, [](bool) { Missing("gesture input"); }},
        {"UserLogin", Quiet, [] { PlatformHelper::UserLogin(); }},
        {"UserLogout", Quiet, [] { PlatformHelper::UserLogout(); }},
        {"GameNotice", Quiet, [] { PlatformHelper::GameNotice(); }},
        // EngineFunction.CheckGiftCode(code, extra)
        {"CheckGiftCode", Quiet,
         [](std::string code, std::string extra) {
             // When the tip window is shown, the code and the extra text go nowhere.
             if (!TellInTipWindow(GiftCodeText)) PlatformHelper::CheckGiftCode(code, extra);
         }},
        // EngineFunction.UploadPlayerInfo(last, first, second)
        {"UploadPlayerInfo", Quiet, 
         [](std::string last, std::string first, std::string second) {
             // The part that ends the text is the script's first argument: UploadPlayerInfo("c",
             // "a", "b") sends "a_b_c".
             PlatformHelper::UploadPlayerInfo(first + "_" + second + "_" + last);
         }},
        {"EnterGameSuccessHideSDKData", Quiet, [] { PlatformHelper::EnterGameSuccessHideSDKData(); }},
        // EngineFunction.OpenURL(address)
        {"OpenURL", Quiet, [](std::string address) { engine::OpenAddress(address); }},
        {"ScreenShotTextureSave", Quiet, [] { Missing("screenshots"); }},
        // EngineFunction.SetMultiTouchEnableState(on): nothing any more
        {"SetMultiTouchEnableState", Quiet, [](bool) {}},

        // number = EngineFunction.FightSeedRandom(mode, n, [m]): between n and m; without m below n, or with mode 0 a new
        // seed
        {"FightSeedRandom", Quiet,
         [](HostCall& call, int mode, unsigned n) -> std::optional<std::tuple<int>> {
             // Checked before n is used, so that a call with mode alone neither draws a number nor
             // plants a seed. It logs an error and gives the script no value.
             if (call.Count() < 2) {
                 Logger::Error("获取随机数参数数量不够");
                 return std::nullopt;
             }
             // n is read as unsigned because it may be a seed. As a bound it becomes an int, so
             // 4294967295 would turn into -1.
             const auto first = static_cast<int>(n);
             // The number of arguments is decided before the mode: (0, 5, 9) draws between 5 and 9
             // and leaves the seed alone. (1, 10) draws below 10, and (0, 42) plants the seed 42
             // and returns 0.
             if (call.Count() > 2) return RandomSeed::Random(first, call.Read<int>(3));
             if (mode != 0) return RandomSeed::Random(first);
             RandomSeed::SetSeed(n);
             return 0;
         }},
        // row = EngineFunction.GetLuaTable(tableName, id), or nil
        {"GetLuaTable", Quiet,
         [](HostCall& call, std::string tableName, int id) {
             TableDataMangaer::LuaGetValues(call.State(), tableName, id);
             // LuaGetValues leaves the row on the Lua stack. If the height still equals the number
             // of arguments, it pushed nothing, and nil takes the place of the row, so that
             // Pushed{1} is true in both cases.
             if (lua_gettop(call.State()) == call.Count()) lua_pushnil(call.State());
             return Pushed{1};
         }},

        // size = EngineFunction.GetScreenSize(): {width, height} in the units of windows
        {"GetScreenSize", Quiet,
         [] {
             const auto root = UIRootLua::Instance;
             // The return type is deduced, so both returns must have the same one; a bare
             // std::nullopt would not compile here.
             if (!root) return std::optional<Ints>();
             // Conversion to whole numbers cuts off any fraction: 1279.5 would become 1279.
             const glm::ivec2 size(root->ScreenSize());
             return std::optional(Ints{size.x, size.y});
         }},
        // EngineFunction.OpenKnightSceneSwitchTween(state): 0 covers the screen, else uncovers it
        {"OpenKnightSceneSwitchTween", Quiet, [](int state) { OnUiRoot(&UIRootLua::BeginKnightSceneSwitch, state); }},
        {"StopKnightSceneSwitchTween", Quiet, [] { OnUiRoot(&UIRootLua::StopKnightSceneSwitch); }},
        {"ImmediatelyBeginKnightSceneSwitch", Quiet, [] { OnUiRoot(&UIRootLua::ImmediatelyBeginKnightSceneSwitch); }},
        // EngineFunction.UpLoadToSDK(a, b): the same as UserLogin
        {"UpLoadToSDK", Quiet, [](int, int) { PlatformHelper::UserLogin(); }},
        // channel = EngineFunction.GetChannelData()
        {"GetChannelData", Quiet, [] { return GameSetting::Channel; }},
        // EngineFunction.SyncTransforms(on): nothing, colliders always are where their nodes are
        {"SyncTransforms", Quiet, [](bool) {}},
        // EngineFunction.EngineLog(…): nothing any more
        {"EngineLog", Quiet, [] {}},
        // EngineFunction.UpLoadGameInfo(eventId, eventName, keys, values, logType, serverId)
        {"UpLoadGameInfo", Quiet,
         [](double eventId, std::string eventName, Texts keys, Texts values, std::string logType,
            std::string serverId) {
             // The event id is read as a double, which holds whole numbers exactly up to 2^53 and
             // so goes well beyond an int, and is turned into text for the upload.
             MakeDataForUploadSDK(engine::ToText(eventId), eventName, keys, values, logType, serverId);
         }},
        // EngineFunction.OnSetIosMaskActive(on): nothing on this platform
        {"OnSetIosMaskActive", Quiet, [](bool) {}},

        // EngineFunction.UnLoadLoadHandBook()
        {"UnLoadLoadHandBook", [] { LoadingLogic::Instance->UnLoadLoadHandBook(); }},
        // EngineFunction.PreLoadHandBook(animations, models, functionWhenDone)
        {"PreLoadHandBook",
         [](Texts animations, Texts models, std::string functionWhenDone) {
             // Here the script names the animations before the models, the reverse of SetPreLoad.
             // Both are lists of texts, so a mix-up is not caught.
             LoadingLogic::Instance->PreLoadHandBook(animations, models, functionWhenDone);
         }},
        {"CloseTouchEffect", [] { OnUiRoot(&UIRootLua::CloseTouchEffect); }},
        // EngineFunction.UnloadUnusedAssets()
        {"UnloadUnusedAssets",
         [] {
             // Without a bundle manager the request is ignored.
             if (MBundleManager::Instace) MBundleManager::Instace->UnloadUnusedAssets();
         }},

        // The platform's download of resources beside the game.
        {"LBOpenDownload", [] { Game::Instance->openDownload(); }},
        {"LBCloseDownload", [] { Game::Instance->closeDownload(); }},
        {"LBIsOpenDownload", [] { return Game::Instance->isOpenDownloading(); }},
        {"LBTwiceLoad", [] { AndroidHelper::LBTwiceLoad(); }},
        // 2 = EngineFunction.LBSingleDownload(path)
        {"LBSingleDownload",
         [](std::string path) {
             AndroidHelper::LBSingleFileDownload(path);
             // The answer is the same whatever becomes of the download, so scripts cannot read
             // success from it.
             return 2;
         }},
        {"LBIsSmallPackage", [] { return AndroidHelper::LBIsSmallPackage(); }},
        {"LBIsDownloadFinished", [] { return AndroidHelper::LBIsDownloadFinished(); }},
        // kind = EngineFunction.GetNetworkType(): 1 carrier, 2 local network, 0 none
        {"GetNetworkType", {.onError = OnError::Swallow, .answer = 0},
         [] { return static_cast<int>(engine::ThisDevice().network()); }},
        // false = EngineFunction.IsEditorPlatform()
        {"IsEditorPlatform", [] { return false; }},
    },
    /*isLiteral=*/true};

void ConnectScriptApi() {
    // Nothing reaches Lua yet: Register runs only when LuaBinder calls this function with a Lua
    // state. The table has static storage, so it is still there at that time.
    LuaBinder::Provide("EngineFunction", [](LuaState& scripts) { Register(scripts, EngineFunction); });
}

}  // namespace client
