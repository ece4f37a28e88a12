#include "client/lua/LuaState.h"

#include <cxxabi.h>
#include <sys/resource.h>

#include <algorithm>
#include <utility>

#include "client/core/Logger.h"
#include "client/lua/Coroutines.h"
#include "engine/base/Log.h"

namespace client {
namespace {

/// The generations of all states that are open and not retired.
std::vector<std::uint32_t> live;

std::string TextAt(lua_State* state, int index) {
    std::size_t size = 0;
    const char* text = lua_tolstring(state, index, &size);
    return text ? std::string(text, size) : std::string("(error object is no text)");
}

/// The message handler of all calls: turns the error value into text and adds the trace.
int AddTrace(lua_State* state) {
    if (!lua_isstring(state, 1) && luaL_callmeta(state, 1, "__tostring")) lua_replace(state, 1);
    luaL_traceback(state, state, lua_isstring(state, 1) ? lua_tostring(state, 1) : "(error object is no text)", 1);
    return 1;
}

/// Counts the calls from native code to scripts that stand inside each other. The interpreter does not, and the native
/// stack would end before its own.
class Nested {
public:
    explicit Nested(int& count) : mCount(count) {
        constexpr int most = 200;
        if (mCount >= most) throw ScriptError("stack overflow: scripts and native code call each other without end");
        ++mCount;
    }
    ~Nested() { --mCount; }

private:
    int& mCount;
};

/// Functions such as string.gsub take 10 KB of the native stack each, and the interpreter lets thousands of them call
/// each other before it gives an error. The main thread's stack grows up to the limit that stands when it gets there.
void AllowDeepCalls() {
    constexpr rlim_t needed = 100 << 20;
    rlimit stack;
    if (getrlimit(RLIMIT_STACK, &stack) != 0 || stack.rlim_cur >= needed) return;
    stack.rlim_cur = std::min(needed, stack.rlim_max);
    setrlimit(RLIMIT_STACK, &stack);
}

bool Compile(lua_State* state, std::string_view bytes, const std::string& chunkName) {
    return luaL_loadbuffer(state, bytes.data(), bytes.size(), chunkName.c_str()) == 0;
}

/// Makes a function that scripts can call. Its exceptions become script errors, once all its objects are gone.
template <int (*Body)(lua_State*, LuaState&, const std::string&)>
int LoaderEntry(lua_State* state) {
    const auto run = [state] {
        try {
            LuaState& owner = *static_cast<LuaState*>(lua_touserdata(state, lua_upvalueindex(1)));
            const LuaState::Entered entered(owner, state);
            if (!lua_isstring(state, 1)) throw ScriptError("the name of a script is expected");
            return Body(state, owner, TextAt(state, 1));
        } catch (...) {
            lua_pushstring(state, CaughtText(state).c_str());
            return -1;
        }
    };
    const int results = run();
    return results < 0 ? lua_error(state) : results;
}

/// Where the script stands that has called require: behind this function and require itself.
std::string CallerOfRequire(lua_State* state) {
    constexpr int Level = 2;
    luaL_where(state, Level);
    std::string place = TextAt(state, -1);
    lua_pop(state, 1);
    return place.substr(0, place.rfind(':'));
}

/// Stands among the loaders of require.
int SearchScript(lua_State* state, LuaState& owner, const std::string& name) {
    std::string script;
    try {
        script = owner.Load(name);
    } catch (const std::exception& error) {
        throw ScriptError(error.what() + (", required at " + CallerOfRequire(state)));
    }
    if (!Compile(state, script, name)) throw ScriptError(TextAt(state, -1));
    return 1;
}

/// dofile: a script that does not compile gives the compiler's message as its result.
int RunScript(lua_State* state, LuaState& owner, const std::string& name) {
    const int top = lua_gettop(state);
    if (!Compile(state, owner.Load(name), name)) return 1;
    if (lua_pcall(state, 0, LUA_MULTRET, 0) != 0) throw ScriptError(TextAt(state, -1));
    return lua_gettop(state) - top;
}

/// loadfile: the chunk, or nil and the compiler's message.
int LoadScript(lua_State* state, LuaState& owner, const std::string& name) {
    if (Compile(state, owner.Load(name), name)) return 1;
    lua_pushnil(state);
    lua_insert(state, -2);
    return 2;
}

/// Pushes the value of a dotted name or nil. Inner tables are read as a script reads them, the last field as it stands.
int FindValue(lua_State* state) {
    std::string_view name = *static_cast<const std::string_view*>(lua_touserdata(state, 1));
    lua_pushvalue(state, LUA_GLOBALSINDEX);
    const bool global = name.find('.') == name.npos;
    while (lua_istable(state, -1)) {
        const auto dot = name.find('.');
        const auto part = name.substr(0, dot);
        lua_pushlstring(state, part.data(), part.size());
        if (dot == name.npos && !global) {
            lua_rawget(state, -2);
            return 1;
        }
        lua_gettable(state, -2);
        if (dot == name.npos) return 1;
        name.remove_prefix(dot + 1);
    }
    return 0;
}

}  // namespace

/// The runtime has no object for a foreign exception and binds the reference to null; nobody reads it.
[[gnu::no_sanitize("null")]] std::string CaughtText(lua_State* state) {
    try {
        throw;
    } catch (const abi::__foreign_exception&) {
        // The interpreter's own errors are no C++ objects: their text lies on the stack.
        return TextAt(state, -1);
    } catch (...) {
        return engine::CaughtText();
    }
}

ScriptFunction::operator bool() const {
    return std::ranges::find(live, mGeneration) != live.end();
}

LuaState::LuaState(Loader loader) : mLoader(std::move(loader)), mMain(luaL_newstate()), mCurrent(mMain) {
    if (!mMain) throw std::bad_alloc();
    static std::uint32_t generations = 0;
    mGeneration = ++generations;
    live.push_back(mGeneration);

    AllowDeepCalls();
    luaL_openlibs(mMain);
    LimitCoroutines(mMain, mCoroutines);
    lua_pushcfunction(mMain, AddTrace);
    mTracer = luaL_ref(mMain, LUA_REGISTRYINDEX);
    const auto push = [this](lua_CFunction function) {
        lua_pushlightuserdata(mMain, this);
        lua_pushcclosure(mMain, function, 1);
    };
    push(LoaderEntry<RunScript>);
    lua_setglobal(mMain, "dofile");
    push(LoaderEntry<LoadScript>);
    lua_setglobal(mMain, "loadfile");

    // Second among the searchers, after the one for preloaded modules.
    lua_getglobal(mMain, "package");
    lua_getfield(mMain, -1, "loaders");
    for (int i = static_cast<int>(lua_objlen(mMain, -1)); i >= 2; --i) {
        lua_rawgeti(mMain, -1, i);
        lua_rawseti(mMain, -2, i + 1);
    }
    push(LoaderEntry<SearchScript>);
    lua_rawseti(mMain, -2, 2);
    lua_settop(mMain, 0);
}

LuaState::~LuaState() {
    Retire();
    lua_close(mMain);
}

void LuaState::Retire() {
    std::erase(live, std::exchange(mGeneration, 0));
}

void LuaState::OpenLibrary(const char* name, lua_CFunction open) {
    const StackGuard guard(mCurrent);
    lua_pushcfunction(mCurrent, open);
    lua_pushstring(mCurrent, name);
    if (lua_pcall(mCurrent, 1, 1, 0) != 0) throw ScriptError(TextAt(mCurrent, -1));
    lua_getfield(mCurrent, LUA_REGISTRYINDEX, "_LOADED");
    lua_pushvalue(mCurrent, -2);
    lua_setfield(mCurrent, -2, name);
    lua_pushvalue(mCurrent, -2);
    lua_setglobal(mCurrent, name);
}

void LuaState::DoString(std::string_view text, const std::string& chunkName) {
    const Nested nested(mNesting);
    const StackGuard guard(mCurrent);
    ReserveStack(mCurrent, LUA_MINSTACK);
    lua_rawgeti(mCurrent, LUA_REGISTRYINDEX, mTracer);
    if (!Compile(mCurrent, text, chunkName) || lua_pcall(mCurrent, 0, 0, -2) != 0)
        throw ScriptError(TextAt(mCurrent, -1));
}

ScriptFunction LuaState::FindFunction(std::string_view name) {
    const StackGuard guard(mCurrent);
    ReserveStack(mCurrent, LUA_MINSTACK);
    lua_pushcfunction(mCurrent, FindValue);
    lua_pushlightuserdata(mCurrent, &name);
    if (lua_pcall(mCurrent, 1, 1, 0) != 0 || !lua_isfunction(mCurrent, -1)) return {};
    return {mGeneration, luaL_ref(mCurrent, LUA_REGISTRYINDEX)};
}

bool LuaState::Invoke(ScriptFunction function, FailureLine line, const std::function<void()>& push, bool* answer) {
    if (function.mGeneration == 0 || function.mGeneration != mGeneration) return false;
    std::string error;
    try {
        const Nested nested(mNesting);
        const StackGuard guard(mCurrent);
        ReserveStack(mCurrent, LUA_MINSTACK);
        lua_rawgeti(mCurrent, LUA_REGISTRYINDEX, mTracer);
        lua_rawgeti(mCurrent, LUA_REGISTRYINDEX, function.mReference);
        const int called = lua_gettop(mCurrent);
        push();
        if (lua_pcall(mCurrent, lua_gettop(mCurrent) - called, answer ? 1 : 0, called - 1) == 0) {
            if (answer) *answer = lua_toboolean(mCurrent, -1);
            return true;
        }
        error = TextAt(mCurrent, -1);
    } catch (...) {
        error = CaughtText(mCurrent);
    }
    Logger::Error(line.format, line.name, error);
    return false;
}

void LuaState::CallGlobal(const std::string& name, const std::function<void(lua_State*)>& push) {
    const Nested nested(mNesting);
    const StackGuard guard(mCurrent);
    ReserveStack(mCurrent, LUA_MINSTACK);
    PushValue(mCurrent, name);
    lua_rawget(mCurrent, LUA_GLOBALSINDEX);
    const int called = lua_gettop(mCurrent);
    push(mCurrent);
    if (lua_pcall(mCurrent, lua_gettop(mCurrent) - called, 0, 0) != 0) throw ScriptError(TextAt(mCurrent, -1));
}

std::string LuaState::Trace() {
    const StackGuard guard(mCurrent);
    lua_Debug running;
    if (!lua_getstack(mCurrent, 0, &running) || !lua_checkstack(mCurrent, LUA_MINSTACK)) return {};
    luaL_traceback(mCurrent, mCurrent, nullptr, 0);
    return TextAt(mCurrent, -1);
}

}  // namespace client
