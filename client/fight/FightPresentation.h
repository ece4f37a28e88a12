#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "client/fight/FightDefence.h"
#include "client/lua/LuaFunc.h"
#include "client/resources/LoadTicket.h"
#include "client/tables/FightActionData.h"
#include "engine/object/Ref.h"
#include "engine/run/Routine.h"

namespace engine {
class Node;
}

namespace client {

class FightAction;

/// Shows what the lists of an action name for a state of its animator or for a hit. Whatever waits is started with
/// FightAction::Order, so that a reset ends it.
class FightPresentation {
public:
    /// The summoning of characters leaves the pictures out.
    static inline bool isNeedJumpAoYi = false;

    explicit FightPresentation(FightAction& action) : mAction(action) {}

    /// The animator enters a state.
    void OnPlayEffect(const std::string& stateName);
    /// Pictures that come before the first animation; the state does not show them again.
    void OnPlayTexture(const std::string& stateName);
    /// A defender has taken the hit with that number, from 0.
    void OnPlayHit(const FightDefence::Attack& attack, int hit);

    /// Loads what the shakes of the present run name.
    void OnInitShakeCurve();
    /// Loads what the present run brings into the scene. Nobody calls it: such models only wait.
    void OnInitSceneModel();

    void StopSounds();
    void ReleaseSceneModels();
    /// The end of an action: its sounds go on, the scene is as it was.
    void OnInitAttackData();

private:
    /// Nothing while it loads.
    struct GameSceneModelData {
        LoadTicket load;
        engine::Ref<engine::Node> obj;
    };

    void PlayEffect(int id);
    void PlayTexture(int id);
    void PlaySound(int id);
    void PlayShake(const ShakeParentData& shake, const std::shared_ptr<const ShakeCurves>& curves);
    void PlaySkyAndAmbientLight(const SkyAndAmbientLightData& data);
    static void PlayShowMainLight(bool state);
    void ShowSceneModel(const std::string& name, bool state);
    void OnInitSceneModelBack(const std::shared_ptr<engine::Asset>& asset, const std::string& name);

    // What takes time. These hold the player, whose object may go meanwhile.

    using Player = std::shared_ptr<FightAction>;
    static engine::Routine RunTexture(Player action, std::shared_ptr<const FightTextureRecord> row, std::string names);
    static engine::Routine RunSoundHit(Player action, float time);
    static engine::Routine RunShake(ShakeChildData shake, std::shared_ptr<const ShakeCurves> curves);
    static engine::Routine RunACES(ACESData data);
    static engine::Routine RunRadialBlur(RadialBlurData data);
    static engine::Routine RunSlowDown(SlowDownData data);
    static engine::Routine RunShield(Player action, ShieldData data);
    static engine::Routine RunHide(Player action, HidePlayer data);
    static engine::Routine RunCut(LuaFunc cut, float time);
    static engine::Routine RunSceneModel(Player action, SceneModelData data);

    FightAction& mAction;
    std::string startTextureStateName = "null";
    /// By the tags of their plays.
    std::vector<std::uint32_t> SoundTagList;
    LoadTicket mSky;
    /// Until the next action, which mostly needs the same ones.
    std::vector<LoadTicket> mCurves;
    std::map<std::string, GameSceneModelData> sceneModel;
    /// A model that was asked for too early shows when it comes.
    bool isPlayingSceneEffect = false;
};

}  // namespace client
