#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "client/lua/ScriptValues.h"

namespace client {

/// A function of the scripts, remembered. Cheap to copy, never released, and absent again once its state has closed.
class ScriptFunction {
public:
    ScriptFunction() = default;
    explicit operator bool() const;
    bool operator==(const ScriptFunction&) const = default;

private:
    friend class LuaState;
    ScriptFunction(std::uint32_t generation, int reference) : mGeneration(generation), mReference(reference) {}

    /// 0 for none.
    std::uint32_t mGeneration = 0;
    int mReference = 0;
};

/// How a failed call is logged: {0} is the name, {1} the error with the script's trace.
struct FailureLine {
    const char* format;
    std::string_view name;
};

/// As an argument of a call: every element by itself, in order.
template <class T>
struct Spread {
    const std::vector<T>& elements;
};
template <class T>
Spread(const std::vector<T>&) -> Spread<T>;

/// Inside a catch block: what was thrown while native code worked on that state, also by the interpreter itself.
std::string CaughtText(lua_State* state);

/// Owns the Lua state. No script error passes through native code but as a logged failure or a ScriptError, and no
/// native exception reaches the interpreter. Main thread only.
class LuaState {
public:
    /// Gives the bytes of a script by the name that the caller used, or throws.
    using Loader = std::function<std::string(const std::string& name)>;

    /// With the standard libraries open; require, dofile and loadfile read through the loader.
    explicit LuaState(Loader loader);
    ~LuaState();
    LuaState(const LuaState&) = delete;
    LuaState& operator=(const LuaState&) = delete;

    /// The stack to work on now: that of the coroutine whose script is calling us, else the main one.
    lua_State* Current() const { return mCurrent; }

    /// No other state has had this number; 0 once it is retired.
    std::uint32_t Generation() const { return mGeneration; }
    /// From now on all functions of this state count as absent. The state itself stays as long as this object, so that
    /// a running script may cause its own end.
    void Retire();

    /// Scripts reach the library as a global and through require.
    void OpenLibrary(const char* name, lua_CFunction open);
    std::string Load(const std::string& name) const { return mLoader(name); }

    /// Both throw a ScriptError that carries the script's trace.
    void DoFile(const std::string& name) { DoString(Load(name), name); }
    void DoString(std::string_view text, const std::string& chunkName);

    /// A global name, or "Table.Inner.Function". Absent when there is none, or something else than a function.
    ScriptFunction FindFunction(std::string_view name);

    /// Calls with whatever PushValue takes. What the function returns is dropped, the stack is left as it was. A
    /// failure is logged and gives false; an absent function gives false.
    template <class... Arguments>
    bool Call(ScriptFunction function, FailureLine line, const Arguments&... arguments) {
        const auto push = [&] { (PushArgument(mCurrent, arguments), ...); };
        return Invoke(function, line, std::ref(push));
    }

    /// Calls a function that answers a question: true when its first result was true.
    template <class... Arguments>
    bool Ask(ScriptFunction function, FailureLine line, const Arguments&... arguments) {
        const auto push = [&] { (PushArgument(mCurrent, arguments), ...); };
        bool answer = false;
        return Invoke(function, line, std::ref(push), &answer) && answer;
    }

    /// Calls the global function that has this name now, with the values that push leaves on the stack. Throws its
    /// error.
    void CallGlobal(const std::string& name, const std::function<void(lua_State*)>& push);

    /// The trace of the running script; empty when there is none.
    std::string Trace();

    /// Makes the stack of the calling script the current one, as long as a host function runs.
    class Entered {
    public:
        Entered(LuaState& owner, lua_State* state) : mOwner(owner), mBefore(owner.mCurrent) { owner.mCurrent = state; }
        ~Entered() { mOwner.mCurrent = mBefore; }
        Entered(const Entered&) = delete;
        Entered& operator=(const Entered&) = delete;

    private:
        LuaState& mOwner;
        lua_State* mBefore;
    };

private:
    bool Invoke(ScriptFunction function, FailureLine line, const std::function<void()>& push, bool* answer = nullptr);

    template <class T>
    static void PushArgument(lua_State* state, const T& value) {
        PushValue(state, value);
    }
    template <class T>
    static void PushArgument(lua_State* state, Spread<T> spread) {
        ReserveStack(state, static_cast<int>(spread.elements.size()) + LUA_MINSTACK);
        for (const T& element : spread.elements) PushValue(state, element);
    }

    Loader mLoader;
    lua_State* mMain;
    lua_State* mCurrent;
    std::uint32_t mGeneration;
    /// The message handler of all calls.
    int mTracer;
    int mNesting = 0;
    int mCoroutines = 0;
};

}  // namespace client
