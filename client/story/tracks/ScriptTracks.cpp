/*
 * Lets clips call Lua functions, tell the scripts the speed of the game, and start or stop another
 * director. The calls go through each object's own Lua_Click, with the function's name and its
 * arguments.
 */
#include "client/story/tracks/ScriptTracks.h"

#include "client/core/Logger.h"
#include "client/story/CutScene.h"
#include "client/story/TimelineMgr.h"
#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"

namespace client {

using engine::ClipFrame;

void TimelineLuaFuncPlayable::OnPlay(const ClipFrame& frame) {
    // The flag is set by the first call and not reset here, so later calls on the same behaviour
    // do nothing.
    if (std::exchange(isPause, true)) return;
    Logger::Debug("{0}---{1}", luaFuncName, Param);
    const std::string name(engine::Trimmed(luaFuncName));
    Lua_Click.CallOrTell(&frame.director.GetNode(), name, Param);
    // Runs after the script's call, so the objects are bound for the scene that is shown once the
    // function has returned. The trimmed name is compared, so spaces around it do not matter.
    if (const auto scene = name == "Timeline.CallChangeScene" ? TimelineMgr::Shown() : nullptr) scene->BindSceneObj();
}

void TL_SpecialTextureBehaviour::OnPrepare(const ClipFrame& frame) {
    if (luaFuncName == ShowFuncName) {
        // From 0 to 1, at time 0.5 of a clip of 2, alpha is 0.25 and the script gets Param
        // followed by "|0.25".
        const float alpha = engine::Lerp(startAlpha, endAlpha, static_cast<float>(frame.time / frame.duration));
        Lua_Click.CallOrTell(&frame.director.GetNode(), luaFuncName,
                             Param + "|" + engine::FormatArgument(alpha).Text("G7"));
    } else if (luaFuncName == CloseFuncName) {
        Lua_Click.CallOrTell(&frame.director.GetNode(), luaFuncName, Param);
    }
}

void TimeDilationMixerBehaviour::OnProcess(engine::Director&, engine::Ref<engine::Node>,
                                           std::span<const engine::MixerInput> clips) {
    float sum = 0, total = 0;
    ForEach<TimeDilationBehaviour>(clips, [&](const TimeDilationBehaviour& clip, float weight) {
        sum += weight * clip.timeScale;
        total += weight;
    });
    // The weight that the clips leave free goes to the normal speed: a timeScale of 0.5 at weight
    // 0.4 gives 0.2 + 0.6 = 0.8.
    Tell(sum + defaultTimeScale * (1 - total));
    if (total <= 0) Tell(defaultTimeScale);
}

void TL_OperationAudioDirectorBehaviour::Act(const ClipFrame&) {
    const auto other = obj ? obj->Get<engine::Director>() : nullptr;
    // OnceBehaviour has already marked the clip as played, so a missing director is not tried
    // again later.
    if (!other) return;
    obj->SetActive(NeedOpen);
    if (NeedOpen)
        other->Play();
    else
        other->Stop();
}

}  // namespace client
