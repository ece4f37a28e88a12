#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/resources/LoadTicket.h"
#include "client/tables/FightActionData.h"
#include "engine/object/Ref.h"
#include "engine/run/Routine.h"

namespace engine {
class Node;
}

namespace client {

class FightAction;
class SceneLook;
struct FightRun;

/// Changes that an object's actions make to the scene: the others hidden, another sky and light, models of their own.
class FightScene {
public:
    explicit FightScene(FightAction& action) : mAction(action) {}

    // The others. Scripts hide and show them; meanwhile the action does not end.

    void PlayShield(const ShieldData& data);
    void PlayHide(const HidePlayer& data);
    /// The others show again by themselves.
    bool ShieldWillFall() const;
    /// The boards over all heads.
    void HideBoards(bool hide);

    void PlaySkyAndAmbientLight(const SkyAndAmbientLightData& data);
    void PlayShowMainLight(bool state);

    /// Loads the models that the present run brings into the scene. Nothing calls it, so none of them shows.
    void OnInitSceneModel();
    void PlayShowSceneModel(const SceneModelData& data);
    /// One of them shows.
    bool CheckHaveSceneModelPlay() const;
    void ReleaseSceneModels();

    /// Undoes the changes of this object's actions.
    void GiveBack();

private:
    using Player = std::shared_ptr<FightAction>;
    using Run = std::shared_ptr<FightRun>;

    /// Nothing while it loads.
    struct GameSceneModelData {
        LoadTicket load;
        engine::Ref<engine::Node> obj;
    };

    // Routines that hold the player, whose object may go meanwhile.
    static engine::Routine RunShield(Player action, Run run, ShieldData data);
    static engine::Routine RunHide(Player action, Run run, HidePlayer data);
    static engine::Routine RunSceneModel(Player action, SceneModelData data);

    void AddFall(engine::RoutineHandle fall);
    void ShowSceneModel(const std::string& name, bool state);
    void OnInitSceneModelBack(const std::shared_ptr<engine::Asset>& asset, const std::string& name);

    FightAction& mAction;
    /// Routines that lower a shield or end a hide.
    std::vector<engine::RoutineHandle> mFalls;
    LoadTicket mSky;
    std::map<std::string, GameSceneModelData> sceneModel;
    /// A model that was asked for too early shows when it comes.
    bool isPlayingSceneEffect = false;

    // Changed by this object.

    std::shared_ptr<const SceneLook> mLook;
    bool mIsDark = false, mHasShield = false, mHidesBoards = false;
};

}  // namespace client
