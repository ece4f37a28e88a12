/*
 * Creates the Lua state, fills it with native tables and finds the bytes of scripts for it.
 * OnCreate registers the component, InitLua builds the state, OnLate sends GameUpdata and
 * OnDestroy retires the state. The functions remembered by TarvoLua and LuaCall belong to one
 * state, so they are forgotten when it is replaced or ends.
 */
#include "client/lua/LuaManager.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <fstream>
extern "C" {
#include <lua5.1/lua-lpeg.h>
}

#include "client/lua/LuaBinder.h"
#include "client/lua/LuaCall.h"
#include "client/lua/TarvoLua.h"
#include "client/resources/AssetFile.h"
#include "client/resources/vessa/Assets.h"
#include "engine/asset/AssetKinds.h"
#include "engine/base/DateTime.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

void ForgetFunctions() {
    TarvoLua::instance().Forget();
    LuaCall::Forget();
}

std::string LoadFromAssets(const std::string& name) {
    const auto text = ReadText("Lua/" + name + ".bytes");
    if (!text) throw ScriptError("Lua File:" + name + "not found");
    return text->Bytes();
}

/// Why a file cannot be read, in the words of the system.
std::string ProblemOf(const std::filesystem::path& file) {
    // A successful call need not reset errno, so an old value must go first. peek forces a read,
    // since a file can open and still be unreadable.
    errno = 0;
    std::ifstream(file).peek();
    return std::strerror(errno);
}

/// The name as it stands, else with the separators of this system. A loose content tree has its scripts among the
/// assets.
std::string LoadFromFolder(const std::string& name) {
    std::string plain = name;
    std::ranges::replace(plain, '\\', '/');
    const auto folder = engine::AppFolders().working / "Assets/Lua";
    for (const std::string& candidate : {name, plain})
        if (auto bytes = engine::ReadFile(folder / candidate)) return *bytes;
    const std::string asset = "Lua/" + plain + ".bytes";
    if (const auto text = ReadText(asset)) return text->Bytes();
    const auto file = folder / name;
    throw ScriptError((std::filesystem::exists(folder) ? file.string() : asset) + ": " + ProblemOf(file));
}

}  // namespace

LuaState* LuaManager::State() {
    return Instance ? Instance->Lua() : nullptr;
}

void LuaManager::OnCreate() {
    Instance = this;
    Logger::Scripts = this;
}

void LuaManager::InitLua() {
    // The remembered functions go first, since assigning m_Lua below destroys an earlier state.
    ForgetFunctions();
    try {
        m_Lua = std::make_unique<LuaState>(loadLuaFile);
        m_Lua->OpenLibrary("lpeg", luaopen_lpeg);
        LuaBinder::Bind(*m_Lua);
    } catch (...) {
        engine::LogError("InitLua: " + engine::CaughtText());
    }
}

void LuaManager::OnLate() {
    // InitLua doesn't run LuaCall::Init, so a state alone is not enough: frames before Init send
    // nothing.
    if (!m_Lua || !LuaCall::IsInit) return;
    const engine::Clock& time = engine::Time();
    // The argument types must spell "fiifid", hence the cast to float and the plain int zeros;
    // CheckArguments logs other kinds.
    LuaCall::Do(LuaFunc::GameUpdata, static_cast<float>(time.game), 0, 0, time.smoothDelta, 0, GetNowTick());
}

void LuaManager::OnDestroy() {
    if (m_Lua) {
        m_Lua->Retire();
        mClosing = std::move(m_Lua);
        ForgetFunctions();
    }
    Instance = nullptr;
    if (Logger::Scripts == this) Logger::Scripts = nullptr;
}

std::string LuaManager::loadLuaFile(const std::string& fileName) {
    // "Global\Main" becomes "Global\Main.lua", and with bundles the asset
    // "Lua/Global/Main.lua.bytes". A ".lua" anywhere in the name counts, not just at its end.
    std::string name = fileName.find(".lua") == fileName.npos ? fileName + ".lua" : fileName;
    const bool bundles = vessa::Assets::IsBundleMode();
    if (bundles) std::ranges::replace(name, '\\', '/');
    std::string bytes = bundles ? LoadFromAssets(name) : LoadFromFolder(name);
    // An empty script counts as a missing one.
    if (bytes.empty()) throw ScriptError("cannot open " + name + ": No such file or directory");
    return bytes;
}

double LuaManager::GetNowTick() {
    return static_cast<double>(engine::DateTime::UtcNow().Ticks());
}

}  // namespace client
