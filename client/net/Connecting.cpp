/*
 * Turns the scripts' wishes to connect into calls of NetClient::Connect, and the outcomes into
 * calls of their entry points. Each function hands over actions for success, loss and failure, and
 * Try runs the failure action itself when something throws at once. For the directory server,
 * success starts a coroutine that asks for the version, waits for the record to be done and
 * reports one number. The handle of that coroutine is the only changing state kept here.
 */
#include "client/net/Connecting.h"

#include <regex>

#include "client/core/Define.h"
#include "client/core/Game.h"
#include "client/core/GameSetting.h"
#include "client/core/Logger.h"
#include "client/lua/LuaCall.h"
#include "client/net/CheckVersion.h"
#include "client/net/NetClient.h"
#include "client/platform/PlatformHelper.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/base/Text.h"

namespace client {
namespace {

using Action = NetClient::Action;

Action Tell(LuaFunc function) {
    return [function] { LuaCall::Do(function); };
}
Action Tell(LuaFunc function, int result) {
    return [function, result] { LuaCall::Do(function, result); };
}

void Try(const Action& connect, const Action& fail) {
    try {
        connect();
    } catch (...) {
        engine::LogInfo(engine::CaughtText());
        fail();
    }
}

/// The result for scripts: whether there is a new version, -1 for an error, -2 for no answer.
std::int32_t ResultOf(const VersionCheck& check) {
    if (!check.hasReply) return -2;
    // Both are needed: code 0 without content also counts as an error and gives -1.
    if (check.errorCode == 0 && check.reply) return check.reply->hasNewVersion;
    Logger::Error("{0} {1} {2} {3}", Define::language, Define::platform, Define::channel, Define::bigVersion);
    if (check.errorCode != 0)
        Logger::Error("----SendCheckVersionCoroutine----msg.ErrorCode:{0}", check.errorCode);
    else
        Logger::Error("----SendCheckVersionCoroutine----msg.Response == null");
    return -1;
}

engine::Routine SendCheckVersionCoroutine() {
    const std::shared_ptr<VersionCheck> check = AskForVersion(Define::language, Define::platform, Define::channel,
                                                              Define::bigVersion, PlatformHelper::GetServiceId());
    const auto isDone = [check] { return check->isDone; };
    // isDone is set last, so the rest of the record is complete when the wait ends.
    co_await engine::Until(isDone);
    LuaCall::Do(LuaFunc::OnDirectoryCheck, ResultOf(*check));
}

/// Belongs to the last attempt to connect. A connection that breaks does not end it: the scripts hear that there was no
/// answer, unless they have begun anew by then.
engine::RoutineHandle question;

void CheckVersion() {
    // Keeping the handle lets ConnectToDirectory stop a question that is still open.
    question = engine::Start(Game::Instance, SendCheckVersionCoroutine());
}

/// "host:port"; people also write a semicolon, in Chinese texts a wide one.
Define::Directory ReadGateAddress(const std::string& address) {
    // These are alternatives and not a bracket class, because std::regex compares single chars and
    // the wide semicolon takes several bytes in UTF-8.
    static const std::regex separator(":|;|；");
    const auto parts = engine::Split(std::regex_replace(address, separator, ";"), ';');
    // "gate:80" gives two parts. A further separator, as in an IPv6 address, gives more and is
    // refused.
    if (parts.size() != 2 || parts[0].empty() || parts[1].empty())
        throw std::invalid_argument("Connect GameServer gameServerAddress Info Error " + Define::gameServerAddress);
    const auto port = engine::ParseInt32(parts[1]);
    if (!port)
        throw std::invalid_argument("Connect GameServer gameServerAddress port Error " + Define::gameServerAddress);
    return {parts[0], *port};
}

}  // namespace

void ConnectToGate(const std::string& host, int port) {
    const Action fault = Tell(LuaFunc::OnConnectFault);
    // The same action serves a failure that throws here and one that is reported later.
    Try([&] { NetClient::Connect(host, port, Tell(LuaFunc::OnConneted), Tell(LuaFunc::OnDisconnected), fault); },
        fault);
}

void ConnectToDirectory() {
    if (!GameSetting::Instance->UpdateEnable) {
        // 0 is also what a check gives when there is no new version.
        LuaCall::Do(LuaFunc::OnDirectoryCheck, 0);
        return;
    }
    // The answer to a former attempt must not pass for the answer to this one.
    question.Stop();
    const Action fault = Tell(LuaFunc::OnDirectoryConnectFault);
    Try(
        [&] {
            // The lookup stands inside Try, so that an exception from it reaches the scripts as a
            // fault too.
            const auto [host, port] = Define::GetDirectory(Define::directoryType);
            NetClient::Connect(host, port, CheckVersion, Tell(LuaFunc::OnDirectoryDisconnected), fault);
        },
        fault);
}

void ConnectToServerList() {
    const auto tell = [](int result) { return Tell(LuaFunc::OnDirectoryServerList, result); };
    Try(
        [&] {
            const auto [host, port] = ReadGateAddress(Define::gameVersionAddress);
            // The codes go by position: connected, disconnected, failed. Whatever throws in this
            // block gives -1 instead.
            NetClient::Connect(host, port, tell(0), tell(-3), tell(-2));
        },
        tell(-1));
}

}  // namespace client
