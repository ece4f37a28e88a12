#pragma once

#include <map>
#include <string>
#include <utility>

#include "client/field/VirCamObj.h"
#include "client/resources/LoadTicket.h"
#include "engine/math/Types.h"
#include "engine/object/Component.h"
#include "engine/run/Routine.h"

namespace engine {
class VirtualCamera;
}

namespace client {

/// The cameras of the phases of a fight, by the names of their nodes.
struct FIGHTVCAM {
    static constexpr const char* DEFULT = "DefaultVirtualCam";
    static constexpr const char* READY = "FightReadyVirtualCam";
    static constexpr const char* OPERATE = "OperateVirtualCam";
    static constexpr const char* WIN = "WinVirtualCam";
    static constexpr const char* ChooseEnemy = "SkillCastCam";
    static constexpr const char* LastHit = "LastHitCam";
};

/// The virtual cameras of fights: those of the phases, which stay, and those of actions, which come from the content
/// when they are needed. Its children are there from the start.
class VirCamManager : public engine::Component {
public:
    static inline engine::Ref<VirCamManager> Instance;

    // Cameras by name. The nodes are inactive until they show.

    /// Null when there is none, or while it is still loading (`sync` false).
    engine::Ref<engine::Node> GetVirCam(const std::string& name, bool sync) { return Load(name, false, sync); }
    /// Null when it was never loaded.
    engine::Ref<engine::Node> OnGetVirCameraObj(const std::string& name) const;
    void OnDeleteVirCamera(const std::string& name) { VirtualCams.erase(name); }
    engine::Ref<engine::Node> GetCurVirCam() const { return virCamOne.Current(); }
    bool IsDefaultCam() const { return EqualCam(FIGHTVCAM::DEFULT); }
    /// True also while no camera shows.
    bool EqualCam(const std::string& name) const { return !virCamOne.Current() || virCamOne.Shows(name); }
    /// Whether a camera of the phases below shows, other than that of the last hit.
    bool CheckCurIsBaseCame() const { return virCamOne.CheckCurIsBaseCame(); }
    /// Whether that camera shows, or will when its delay is over.
    bool IsPlaying(const std::string& name) const { return virCamOne.Shows(name) || virCamOne.Waits(name); }
    /// Runs once, when the default camera shows the next time.
    void AddAction(std::function<void()> action) { virCamOne.AddAction(std::move(action)); }
    /// Something to look at: an empty node at (x, 0, z), turned by y degrees when it was first asked for. The place
    /// (-9999, -9999) is the middle of the field.
    engine::Ref<engine::Node> GetCellGameObj(float x, float z, float y);

    // Switching.

    /// The blend is a style and the seconds, such as "6;0.3"; the style -1 is the usual blend. `bStart` is for the one
    /// that introduces a fight.
    void Play(const std::string& name, float delay, const std::string& blend, bool bStart, VirCamType type);
    void PlayeDefaultVirtualCam();
    void PlayFightOperateCam(int nType);
    /// The fight camera returns to its start, too.
    void HidDefaultVirtualCamera();
    void HideSecondVirtualCam() { virCamTwo.Stop(); }

    // The phases of a fight. Most of them begin where the scene camera stands.

    void InitFightReady();
    /// Plays that introduction first, if there is a name.
    void StartBeforeReadyCam(const std::string& name);
    void OnStartReady();
    void SetFightStartCam() { PlaceAtSceneCamera(FIGHTVCAM::DEFULT); }
    void InitFightStart();
    void InitFightOperate() { PlaceAtSceneCamera(FIGHTVCAM::OPERATE); }
    void InitFightWin();
    /// The default camera goes to a new place, and the picture follows a moment later.
    void InitFightLastCameraParam(glm::vec3 targetPos, glm::vec3 targetRot, int fov);
    void ChangeCameraFov(float value);

    // The last hit is seen from near.

    void OpenLastHit(float fovFactor, glm::vec3 target);
    void CloseLastHit();
    bool OnGetIsLastHitStateValue() const { return IsLastHitState; }
    void OnSetIsLastHitStateValue(bool value) { IsLastHitState = value; }
    glm::vec3 GetLastHitPos() const { return LastHitPos; }

    /// All but the phases' cameras go, with what was loaded for them.
    void ChangeScnenClean();

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    engine::Ref<engine::Node> Load(const std::string& name, bool bStart, bool sync);
    engine::Ref<engine::Node> Register(const std::string& name, const std::shared_ptr<engine::Asset>& asset);
    void Place(engine::Node& camera, bool bStart);
    engine::Ref<engine::Node> PlaceAtSceneCamera(const std::string& name);
    /// Gives a virtual camera the field of view of the fight camera.
    static void TakeFov(const engine::Node& camera);
    engine::Routine PlayDelay(std::string blend);
    void SetCurVirFov(const engine::Node& camera);

    std::map<std::string, engine::Ref<engine::Node>> VirtualCams;
    /// Kept until the scene changes, so that the next use finds them loaded.
    std::map<std::string, LoadTicket> mLoads;
    VirCamObj virCamOne{*this, VirCamType::ONE}, virCamTwo{*this, VirCamType::TWO};
    std::map<std::pair<float, float>, engine::Ref<engine::Node>> CellGameobjs;

    bool IsLastHitState = false;
    float LastHitFov = 0;
    glm::vec3 LastHitPos{0};
    /// Original fields of view of the cameras that the last hit brought nearer.
    std::map<engine::Ref<engine::VirtualCamera>, float> mFovsBefore;

    BOOST_DESCRIBE_CLASS(VirCamManager, (Component), (), (), ())
};

}  // namespace client
