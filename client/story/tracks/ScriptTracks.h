#pragma once

#include <string>

#include "client/lua/ProxyLuaCall.h"
#include "client/story/tracks/Clips.h"

// Clips that call scripts, and clips that change the speed of the cut-scene or of the game.
namespace client {

/// Calls a script function with a text, once for each playing of the director.
class TimelineLuaFuncPlayable : public engine::ClipBehaviour {
public:
    /// Name of the function, with a "." in it for one of a table.
    std::string luaFuncName;
    std::string Param;

    void OnPlay(const engine::ClipFrame&) override;

private:
    bool isPause = false;
    ProxyLuaCall Lua_Click;

    BOOST_DESCRIBE_CLASS(TimelineLuaFuncPlayable, (), (luaFuncName, Param), (), ())
};
using TimelineLuaFuncShot = ClipOf<TimelineLuaFuncPlayable>;

/// Lets the scripts show a picture that fades, or close it: in each frame.
class TL_SpecialTextureBehaviour : public engine::ClipBehaviour {
public:
    float startAlpha = 0;
    float endAlpha = 1;
    /// The script function to call: one of the two below.
    std::string luaFuncName;
    /// The picture to show.
    std::string Param;

    static constexpr const char* ShowFuncName = "Timeline.ShowTextureByType";
    static constexpr const char* CloseFuncName = "Timeline.CloseTextureByType";

    void OnPrepare(const engine::ClipFrame& frame) override;

private:
    ProxyLuaCall Lua_Click;

    BOOST_DESCRIBE_CLASS(TL_SpecialTextureBehaviour, (), (startAlpha, endAlpha, luaFuncName, Param), (), ())
};
using TL_SpecialTextureClip = ClipOf<TL_SpecialTextureBehaviour>;

class TL_SpecialTextureTrack : public engine::Track {
    BOOST_DESCRIBE_CLASS(TL_SpecialTextureTrack, (Track), (), (), ())
};

/// The speed of the game. 0 would hold the cut-scene, too.
struct TimeDilationBehaviour : engine::ClipBehaviour {
    float timeScale = 1;
    BOOST_DESCRIBE_CLASS(TimeDilationBehaviour, (), (timeScale), (), ())
};
using TimeDilationClip = ClipOf<TimeDilationBehaviour, true>;

/// Tells the scripts the factor, in each frame.
class TimeDilationMixerBehaviour : public engine::TrackMixer {
public:
    void OnProcess(engine::Director&, engine::Ref<engine::Node>, std::span<const engine::MixerInput> clips) override;
    void OnStop() override { Tell(defaultTimeScale); }

private:
    void Tell(float factor) { Lua_Click.CallOrTell(nullptr, "Timeline.TimeScale", factor); }

    static constexpr float defaultTimeScale = 1;
    ProxyLuaCall Lua_Click;
};
using TimeDilationTrack = TrackWith<TimeDilationMixerBehaviour>;

/// At its end the director goes back to its first second: for music that goes round.
class TL_AudioLoopBehaviour : public engine::ClipBehaviour {
public:
    void OnStop(const engine::ClipFrame& frame) override { frame.director.SetPlayTime(1); }

private:
    BOOST_DESCRIBE_CLASS(TL_AudioLoopBehaviour, (), (), (), ())
};
using TL_AudioLoopClip = ClipOf<TL_AudioLoopBehaviour>;

class TL_AudioLoopTrack : public engine::Track {
    BOOST_DESCRIBE_CLASS(TL_AudioLoopTrack, (Track), (), (), ())
};

/// Begins or ends another director, such as one with music.
class TL_OperationAudioDirectorBehaviour : public OnceBehaviour {
public:
    engine::Ref<engine::Node> obj;
    bool NeedOpen = false;

protected:
    void Act(const engine::ClipFrame&) override;

private:
    BOOST_DESCRIBE_CLASS(TL_OperationAudioDirectorBehaviour, (), (obj, NeedOpen), (), ())
};
using TL_OperationAudioDirectorClip = ClipOf<TL_OperationAudioDirectorBehaviour>;

class TL_OperationAudioDirectorTrack : public engine::Track {
    BOOST_DESCRIBE_CLASS(TL_OperationAudioDirectorTrack, (Track), (), (), ())
};

}  // namespace client
